#include "game/ui/dialogs/three_star_tip.h"

#include "engine/ui/graphic.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

void ThreeStarLevelTipUIView::OnBeginShow() {  // without the base's work: the tip hears taps at once
    BindCloseButton("close");
    if (!leadsOn) btn->find("label")->get<engine::Text>()->setText("UI_button_ok");  // translated in the first frame
    GameUtil::AddClickButtonEvent(btn, [this](auto&, auto&) {
        if (_state != WindowState::ShowComplete) return;
        Hide();
        dispatch<FIND_SIBLING_REOPEN>();
    });
}

void ThreeStarLevelTipUIView::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    InputManager::SetTouchEnable(true);
}

}
