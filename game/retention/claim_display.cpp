#include "game/retention/claim_display.h"

#include "game/foundation/effects/particle_util.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr::claim_display {

void showGemCounter() { CurrencyUi::getInstance()->SetActiveCurrency({.isDiamondActive = true, .isCanClick = false}); }

void showCoinCounter(int island) {
    CurrencyUi::getInstance()->SetActiveCurrency({.isCoinActive = true, .isCanClick = false, .islandId = island});
}

void putCounterAway() {
    const auto& states = *PopupWindow::PopupWindowBase::windowCurrencyStates;
    if (!states.empty() && states.back().isLeft) return;
    if (const Ref<CurrencyUi> bar = *CurrencyUi::Instance) bar->ResetPosX();
}

void lightVideoButton(const ObjectRef& button, const engine::Canvas& popup, int order) {
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/newMain/RV_light_width", button, {}, /*scale=*/1,
                                       std::string(popup.sortingLayer()), popup.sortingOrder() + order,
                                       /*autoDestroy=*/false);
}

}
