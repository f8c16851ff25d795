#include "game/ui/popup_neighbours.h"

#include "game/state/economy/coin_man.h"
#include "game/state/progress/island_man.h"
#include "game/ui/hud/common_ui.h"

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
        CoinMan::getInstance()->coinIslandId = IslandMan::getInstance()->getCurrentIslandID();
}
void moveHudOut(float time, bool withCurrency) { CommonUI::LeaveScreen(time, withCurrency); }
void moveHudIn(float time) { CommonUI::EnterScreen(time); }

void openCustomerSupport(SupportEntrance) {}

}
