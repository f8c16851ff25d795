#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Text;
}

namespace zr {

class LevelConfig;

/// Offers to look for a level that still has stars to win.
class ThreeStarLevelTipUIView : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnShowComplete() override;

    const std::shared_ptr<LevelConfig>& data() const { return m_data; }
    void data(std::shared_ptr<LevelConfig> level) { m_data = std::move(level); }

    Ref<engine::Text> title;
    ObjectRef btn;
    FIELDS_OF(PopupWindowBase, title, btn)

private:
    std::shared_ptr<LevelConfig> m_data;
};

}
