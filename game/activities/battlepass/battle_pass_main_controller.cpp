/*
 * Drives the main popup of the pass and its progress bar. `createAndPopup` supplies the activity,
 * `OnBeginShow` hands it on to the bar and draws everything, and `update` then refreshes the times
 * every few frames until the activity closes. On hiding, the stage and score are stored as last
 * seen, and the next opening compares them with the current ones. The close callback waits until
 * the hiding is complete.
 */
#include "game/activities/battlepass/battle_pass_main_controller.h"

#include "game/activities/battlepass/battle_pass_activity.h"
#include "game/activities/battlepass/battle_pass_benefit_controller.h"
#include "game/activities/battlepass/battle_pass_list.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"

namespace zr {

using GameUtil::GetLocalText;

namespace {

constexpr int kFramesBetweenRefreshes = 30;

void showRewardIcon(const ObjectRef& icon, int rewardId) {
    if (const auto look = RewardsMan::getInstance()->getRewardCfg(engine::toText(rewardId)))
        GameUtil::SetDynImage(icon, look->imagePath, look->image);
}

}

// The progress bar

void BattlePassMainProgressController::initBattlePassMain(const Ref<BattlePassMainController>& main) {
    // Must run before `initProgress` and `updateTick`, which use the activity without a null
    // check.
    battlePassMain = main;
    activity = main->activity;
}

void BattlePassMainProgressController::onFirstFrame() {
    if (!activity) return;
    showRewardIcon(spIcon, activity->pointId);
    ndDoublePoint->setActive(activity->getIsOpenDoublePoints());
}

void BattlePassMainProgressController::initProgress() {
    // If no stage was gained since the popup last closed, the bar shows the current score at once.
    // Otherwise it begins at the stage and score the player saw then.
    if (activity->stage == activity->lastOpenStage) return setProgress(activity->stage, activity->score);
    setProgress(activity->lastOpenStage, activity->lastOpenScore);
    showUpgradeAni(activity->lastOpenStage, activity->lastOpenScore);
}

void BattlePassMainProgressController::setProgress(int stage, int score) {
    // The last stage has no next one to fill up to, so the bar is full and the label shows the
    // stage itself.
    if (stage == activity->getMaxStage()) {
        lbPercent->setText(GetLocalText("UI_battle_pass_upgrade_full"));
        lbStage->setText(engine::toText(stage));
        progressTimer->setFillAmount(1);
        return;
    }
    const int needed = activity->getScoreForNextLevel(stage);
    lbPercent->setText(engine::concat(score, "/", needed));
    // Below the last stage the label names the stage being worked towards. Stage 2 with 30 of 120
    // points shows "30/120", the label 3 and a quarter of the bar.
    lbStage->setText(engine::toText(stage + 1));
    // A requirement of 0 gives an empty bar instead of a division by zero.
    progressTimer->setFillAmount(needed > 0 ? float(score) / float(needed) : 0);
}

void BattlePassMainProgressController::showUpgradeAni(int stage, int) {
    if (stage == activity->getMaxStage())
        setProgress(stage, 0);
    else if (stage < activity->stage)
        curStage = stage;
}

void BattlePassMainProgressController::updateTick() {
    if (!activity->isOpen()) return;
    // Once double points end, the node is hidden and the countdown is left alone.
    if (!activity->getIsOpenDoublePoints()) return ndDoublePoint->setActive(false);
    lblCountdown->setText(Util::getLetterTime(activity->getEndTimeDoublePoints() - GameUtil::GetTimeStampL()));
}

// The popup

void BattlePassMainController::onAwake() {
    BindCloseButton("close");
    BindButton(btnPlay, whenOpen([this] { onClickPlay(); }));
    BindButton(ndBuy, whenOpen([this] { showBenefitView(); }));
}

void BattlePassMainController::createAndPopup(Callback onClosed, std::shared_ptr<BattlePassActivity> pass) {
    closeCallback = std::move(onClosed);
    activity = std::move(pass);
}

void BattlePassMainController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    if (!activity) return;
    // The same pairs must appear in `OnBeginHide`.
    subscribe({on<BATTLE_PASS_BUY>(this, &BattlePassMainController::refreshView),
               on<BATTLE_PASS_REFRESH_BIG_REWARD>(this, &BattlePassMainController::refreshBigRewardView)});
    isOpen = true;
    activity->setMainUIOpend();

    refreshView();
    lbDesCollect->setText(engine::replaceAll(GetLocalText("UI_battle_pass_get_point_tips"), "{1}",
                                             GetLocalText(activity->getPointName())));
    showRewardIcon(spIconPass, activity->getItemId());
    btnPlay->setActive(!activity->isOnLastStage());
    // The order matters: the bar needs its activity before it can draw, and `showTime` ticks the
    // bar as well.
    ndProgress->initBattlePassMain(this);
    ndProgress->initProgress();
    showTime();
}

void BattlePassMainController::refreshView() {
    ndBuy->setActive(!activity->haveBattlePass());
    lbBought->setActive(activity->haveBattlePass());
}

void BattlePassMainController::showTime() {
    lbTime->setText(Util::getLetterTime(activity->getLeftTime()));
    ndProgress->updateTick();
}

void BattlePassMainController::update() {
    // Nothing is counted while the popup is closed. Calls 1 to 30 only count, and the 31st does
    // the work and starts again from 0.
    if (!isOpen || ++refreshTimes <= kFramesBetweenRefreshes) return;
    refreshTimes = 0;
    if (activity->isOpen())
        showTime();
    else
        Hide();
}

void BattlePassMainController::showBenefitView() { BattlePassBenefitController::open(activity); }

void BattlePassMainController::onClickPlay() {
    // Dropped before hiding, so `OnHideComplete` finds nothing to run when the player leaves for a
    // level.
    closeCallback = nullptr;
    Hide();
    if (activity) activity->clickToPlayForMainController();
}

void BattlePassMainController::showBtnSwallow() {
    // Counted, so overlapping callers can block taps independently: after two calls, one
    // `hideBtnSwallow` still leaves the taps blocked.
    ++refMaskBtn;
    btnSwallow->setActive(true);
}

void BattlePassMainController::hideBtnSwallow() {
    // Held at 0, so a surplus call cannot cancel out a later `showBtnSwallow`.
    refMaskBtn = std::max(refMaskBtn - 1, 0);
    if (refMaskBtn == 0) btnSwallow->setActive(false);
}

void BattlePassMainController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    if (!activity) return;
    unsubscribe({on<BATTLE_PASS_BUY>(this, &BattlePassMainController::refreshView),
                 on<BATTLE_PASS_REFRESH_BIG_REWARD>(this, &BattlePassMainController::refreshBigRewardView)});
    // Stored before the event goes out, so its listeners already find the new values.
    activity->setLastOpenStageAndScore(activity->stage, activity->score);
    dispatch<BATTLE_PASS_UPDATE_RED_POINT>();
    isOpen = false;
}

void BattlePassMainController::OnHideComplete() {
    // Emptied before the call, so the callback runs once even if it opens or closes popups itself.
    if (const auto closed = std::exchange(closeCallback, nullptr)) closed();
}

// `AddItemData` rejects keys that are still present, so the rows must be gone before the list is
// filled again.
void BattlePassMainController::CleanOnDestroy() { BattlePassData::instance().itemDataList.clear(); }

}
