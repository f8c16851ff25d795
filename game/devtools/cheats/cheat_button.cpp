/*
 * Names its object so that the panel can find and remove it by that name, and on each touch plays
 * a short effect and shows a newly created CheatSystem popup.
 */
#include "game/devtools/cheats/cheat_button.h"

#include "game/devtools/cheats/cheat_system.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void CheatButton::onFirstFrame() {
    object()->setName(kName);
    Ex::Extensions::AddTouchEvent(object(), [this](auto&&...) {
        Interaction::PlayQAction(object(), 1.2f, 0.4f);
        if (const auto panel = PopupWindow::PopupWindowFactory::Create<CheatSystem>()) panel->Show();
    });
}

}
