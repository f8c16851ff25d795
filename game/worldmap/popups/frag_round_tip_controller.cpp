#include "game/worldmap/popups/frag_round_tip_controller.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/rounds_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

std::vector<const engine::TypeInfo*> FragRoundTipController::mutuallyExclusiveList() {
    return {&engine::typeInfo<LevelBeginController>(), &engine::typeInfo<FragRoundTipController>(),
            &engine::typeInfo<MarketUIView>()};
}

Ref<FragRoundTipController> FragRoundTipController::createAndPop(const ObjectRef&) {
    Ref<FragRoundTipController> popup;
    if (PopupWindow::PopupWindowFactory::TryCreate("mutuallyExclusiveList", popup) && popup) popup->Show();
    return popup;
}

void FragRoundTipController::onAwake() {
    const auto rounds = RoundsMan::getInstance();
    lblCountReward->setText(engine::toText(rounds->getDiamondSum()));
    lbTotalFragment->setText(engine::format(lbTotalFragment->text(), FragmentMan::getInstance()->getFragmentCount(),
                                            rounds->getCurrentRoundConfig()->unlockFragmentCount));
    GameUtil::PlayBreathAction(bubble, 0.9f, 1);
    GameUtil::AddClickButtonEvent(close, [this](auto&, auto&) { Hide(); });
    GameUtil::AddClickButtonEvent(findBtn, [this](auto&, auto&) {
        if (_state == WindowState::ShowComplete && lbFind->object()->activeSelf()) onFindFragment();
    });
}

void FragRoundTipController::onFirstFrame() {
    GameUtil::playEffect("Particles/Partical_Prefab/Main/unlockbox_flash", parParent, sortingName, _sortingOrder + 12);
    lblOpen->object()->setActive(false);
    lbFind->object()->setActive(true);
}

void FragRoundTipController::onFindFragment() {
    dispatch<FIND_LATEST_FRAGMENT>();
    Hide();
}

}
