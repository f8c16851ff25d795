/*
 * Shows what the pass adds and offers it to a player who has none. `createAndPopup` hands over the
 * activity, `OnBeginShow` fills the labels from it, and `close` runs the callback and hides the
 * popup. The close button and the BATTLE_PASS_BUY_ANI_FINISH event both end in `close`, so they
 * share one way out.
 */
#include "game/activities/battlepass/battle_pass_benefit_controller.h"

#include "game/activities/battlepass/battle_pass_activity.h"
#include "game/activities/battlepass/battle_pass_list.h"
#include "game/activities/battlepass/battle_pass_main_controller.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using GameUtil::GetLocalText;

void BattlePassBenefitController::open(const std::shared_ptr<BattlePassActivity>& pass) {
    const auto popup = PopupWindow::PopupWindowFactory::Create<BattlePassBenefitController>();
    if (!popup) return;
    // The activity must be in place before `Show`: `OnBeginShow` neither subscribes nor fills a
    // label while it is null.
    popup->createAndPopup({}, pass);
    popup->Show();
}

void BattlePassBenefitController::createAndPopup(Callback onClosed, std::shared_ptr<BattlePassActivity> pass) {
    closeCallback = std::move(onClosed);
    activity = std::move(pass);
}

void BattlePassBenefitController::onAwake() {
    BindCloseButton("close", whenOpen([this] { close(); }));
}

void BattlePassBenefitController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    if (!activity) return;
    subscribe({on<BATTLE_PASS_BUY_ANI_FINISH>(this, &BattlePassBenefitController::close)});
    // Renewed on every showing with an activity, also for a player who holds the pass already.
    activity->setLastTimePopBuy(GameUtil::GetTimeStampL());
    showBenefits();
    ndBuy->setActive(!activity->haveBattlePass());
    lbBought->setActive(activity->haveBattlePass());
    BindButton(ndBuy, whenOpen([this] { onClickBuy(); }));
}

void BattlePassBenefitController::showBenefits() {
    // If the bonus text yields no reward, the icon and the count are left untouched.
    if (auto bonus = RewardsMan::getInstance()->getRewardByStr(activity->getExtraBonus())) {
        GameUtil::SetDynImage(ndBonusExtra, bonus->getRewardCfg()->imagePath, bonus->getRewardCfg()->image);
        lbBonusExtra->setText(engine::concat("X", bonus->count));
    }
    const int extra = std::max(activity->getExtraEnergyLimit(), 0);
    // The maximum is taken to include the extra once the pass is held, so it is added only before
    // that. With an extra of 5, a maximum of 30 without the pass and one of 35 with it both show
    // 30 to 35.
    const int withPass = EnergyMan::getInstance()->getMaxEnergy() + (activity->haveBattlePass() ? 0 : extra);
    lbEnergyStart->setText(engine::toText(withPass - extra));
    lbEnergyEnd->setText(engine::toText(withPass));
    lbUpperEnergy->setText(
        engine::replaceAll(GetLocalText("UI_battle_pass_buy_main_energy"), "{1}", engine::toText(withPass)));
    lbDes->setText(engine::replaceAll(GetLocalText("UI_battle_pass_buy_main_privilege_desc"), "{1}",
                                      GetLocalText(activity->getTitleTheme())));
}

void BattlePassBenefitController::onClickBuy() const {
    if (!activity->isProgressing() && !activity->haveBattlePass())
        Util::addMoveTips(GetLocalText("UI_battle_pass_benefit_event_end"), 1, {});
}

void BattlePassBenefitController::close() {
    // The callback is emptied before it runs, so a second `close`, by tap or by event, cannot run
    // it again.
    if (const auto closed = std::exchange(closeCallback, nullptr)) closed();
    Hide();
}

void BattlePassBenefitController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    // Must name the same event and method as the subscription in `OnBeginShow`.
    unsubscribe({on<BATTLE_PASS_BUY_ANI_FINISH>(this, &BattlePassBenefitController::close)});
}

void BattlePassBenefitController::CleanOnDestroy() {
    // A reward list below this popup still needs its rows.
    if (!engine::findFirst<BattlePassMainController>()) BattlePassData::instance().itemDataList.clear();
}

}
