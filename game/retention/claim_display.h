#pragma once
#include "game/prelude.h"

/// What the popups that hand something out have in common on the screen.
namespace zr::claim_display {

// One counter of the currency bar comes in for a reward that flies, over a popup that shows none.
void showGemCounter();
void showCoinCounter(int island);
void putCounterAway();  ///< not when a popup that opened meanwhile has taken the bar over

/// Sparkles on a button that offers a video, `order` above the popup that it belongs to.
void lightVideoButton(const ObjectRef& button, const engine::Canvas& popup, int order);

}
