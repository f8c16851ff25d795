#include "game/ui/popup_neighbours.h"

#include "game/state/coin_man.h"
#include "game/state/island_man.h"
#include "game/ui/common_ui.h"

namespace zr::neighbours {

void applyCurrencyState(const PopupWindow::CurrencyState& state) {
    if (const auto bar = CurrencyUi::getInstance())
        bar->SetActiveCurrency(state.isCoinActive, state.isDiamondActive, state.isPowerActive, state.isUIMove,
                               state.isCanClick, !state.isUIMove, state.islandId);
}
void resetCurrencyBar() {
    if (*CurrencyUi::Instance)
        (*CurrencyUi::Instance)->ResetPosX();
    else
        CoinMan::Instance()->coinIslandId = IslandMan::Instance()->getCurrentIslandID();
}
void moveHudOut(float time, bool withCurrency) { CommonUI::LeaveScreen(time, withCurrency); }
void moveHudIn(float time) { CommonUI::EnterScreen(time); }

void openCustomerSupport(SupportEntrance) {}

}
