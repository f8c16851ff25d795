#pragma once
#include "game/config/item_types.h"
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class ScrollView;
}

namespace zr {

/// Tells what each boost does.
class BoosterHelpWindow : public PopupWindow::PopupWindowBase {
public:
    void Init(std::span<const BoostType> boosts);  ///< fills the list and shows the popup

    ObjectRef m_closeBtn, m_content;
    ObjectRef m_temp;  ///< the inactive row that is copied, with "name", "description" and "icon"
    Ref<engine::ScrollView> m_scrollRect;
    void fields(engine::Fields& f) override;
};

}
