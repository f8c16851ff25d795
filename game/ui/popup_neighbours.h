#pragma once
#include "game/ui/hud/currency_state.h"

/// What popups ask of the currency bar, the main page's HUD and customer support. The last is not built yet.
namespace zr::neighbours {

void applyCurrencyState(const PopupWindow::CurrencyState& state);  ///< a bar is made when there is none
void resetCurrencyBar();                                           ///< to its default place; none is made
void moveHudOut(float time, bool withCurrency);
void moveHudIn(float time);

enum class SupportEntrance { contactBtn, rateUs, blockAccount };
void openCustomerSupport(SupportEntrance entrance);

}
