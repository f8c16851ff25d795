#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Text;
}

namespace zr {

class LevelConfig;

/// Tells that a level has no star left to win, and leads to one that can be replayed.
class ThreeStarLevelTipUIView : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnShowComplete() override;

    const std::shared_ptr<LevelConfig>& data() const { return m_data; }
    void data(std::shared_ptr<LevelConfig> level) { m_data = std::move(level); }

    bool leadsOn = true;  ///< whether there is such a level: otherwise the button just says OK; set it before `Show`
    Ref<engine::Text> title;
    ObjectRef btn;
    FIELDS_OF(PopupWindowBase, title, btn)

private:
    std::shared_ptr<LevelConfig> m_data;
};

}
