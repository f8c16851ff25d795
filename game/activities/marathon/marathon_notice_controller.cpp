#include "game/activities/marathon/marathon_notice_controller.h"

#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/marathon/marathon_entrance_controller.h"
#include "game/activities/marathon/marathon_progress_controller.h"
#include "game/activities/marathon/marathon_reward_box_controller.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

std::string textWithWins(const std::string& key, int wins) {
    return engine::replaceAll(GameUtil::GetLocalText(key), "{0}", engine::toText(wins));
}

}

void MarathonNoticeController::fields(engine::Fields& f) {
    StreakPopup::fields(f);
    f("ccbProgress", ccbProgress)("TittleTipText", TittleTipText);
}

void MarathonNoticeController::createAndPopup(const std::shared_ptr<IActivity>&, const std::shared_ptr<LevelConfig>&,
                                              const std::shared_ptr<GameFSM>&, bool,
                                              std::function<void(bool)> funClosed, Callback) {
    closeCallbackB = std::move(funClosed);
}

void MarathonNoticeController::createAndPopup2(Callback onClose, bool boxAnimation, Callback chooseFunc) {
    closeCallback = std::move(onClose);
    showBoxAnimation = boxAnimation;
    popupChooseFunc = std::move(chooseFunc);
}

void MarathonNoticeController::onFirstFrame() {
    StreakPopup::onFirstFrame();
    activity = MarathonActivity::find();
    if (!activity) return;
    if (!activity->isUIOpened()) {
        showHelp();
        activity->setUIOpened();
    }
    subscribe({on<MARATHON_OPEN_BOX>(this, &MarathonNoticeController::openBox),
               on<MARATHON_CONTINUE>(this, &MarathonNoticeController::goOn)});
    showRun();
    BrightmoorHelper::Track("enter", {8, activity->idText()});
    TittleTipText->setText(textWithWins("UI_marathon_main02", activity->getLength()));
}

void MarathonNoticeController::showRun() {
    if (popupChooseFunc) return ccbProgress->playIncreaseProgressAnim(whenOpen(popupChooseFunc), this);
    if (showBoxAnimation) {
        engine::delay(1.4, ccbProgress, [this] { ccbProgress->liftLid(activity->getCurrentStep()); });  // on arrival
        return ccbProgress->playIncreaseProgressAnim([this] { openBox(); }, this);
    }
    ccbProgress->ProgressAnim();
    ccbProgress->setProgress(this);
}

void MarathonNoticeController::update() {
    if (activity && showTimeLeft(activity->getLeftTime()) && !ignoreClick) close();
}

void MarathonNoticeController::CleanOnDestroy() {
    StreakPopup::CleanOnDestroy();
    if (activity) activity->is_claiming_reward = false;  // a box that it did not get to open is offered again
}

// At a box

void MarathonNoticeController::openBox() {
    const int step = activity->getCurrentStep();
    if (ignoreClick || step == 0 || activity->getLeftTime() <= 0) return;  // after the end, its report pays
    ignoreClick = true;
    ccbProgress->openBox(step, [this, step, tell = std::exchange(closeCallback, nullptr)] { grant(step, tell); });
}

void MarathonNoticeController::grant(int step, const Callback& afterFlight) {
    std::vector<RewardData> goods;
    for (Reward reward : activity->getReward(step).rewards)
        if (const auto config = reward.getRewardCfg()) goods.push_back({config, reward.count});

    activity->track(MarathonActivity::kBoxOpened, {step, "", activity->PinkNum});
    activity->trackBehaviour("end_again");
    BMUtils::getInstance()->activityId = activity->idText();
    RewardsMan::getInstance()->AddRewardsData(goods, "marathon_Reward", ResourcesFromType::get_marathon);
    activity->onRewardClaimed();  // takes the goods and the mark to the disk together

    const Callback fly = [marathon = activity, step, afterFlight] {
        MarathonEntranceController::refreshShown();
        marathon->claimReward(step, afterFlight);
    };
    Hide();
    const auto received = PopupWindow::PopupWindowFactory::Create<StoreCongratulationGet>();
    if (!received) return fly();
    received->Init(goods, fly, /*delayHideTime=*/0, /*isquit=*/false, "UI_marathon_main01",
                   textWithWins(step >= 3 ? "UI_marathon_reward02" : "UI_marathon_reward01", activity->passed),
                   /*startWithParticle=*/false, "Common_PopupSpecial");
}

void MarathonNoticeController::goOn() {
    const int step = activity->getCurrentStep();
    ccbProgress->hideRewardAndShowIndicator(step, [this, step] { ccbProgress->unlockBox(step); });
}

// Leaving

bool MarathonNoticeController::isHeld() const { return ignoreClick || (activity && activity->checkPopupNotice()); }

void MarathonNoticeController::onClickClose() {
    if (!isHeld()) close();
}

void MarathonNoticeController::onClickPlay() {
    if (isHeld() || !activity) return;
    if (activity->IsContinueStart) {
        activity->trackBehaviour("continue_start");
    } else if (PlayerPrefsEx::GetInt("FirstMarathonStart") == 0) {
        PlayerPrefsEx::SetInt("FirstMarathonStart", 1);
        activity->trackBehaviour("start");
    }
    closeCallback = nullptr;
    activity->play();  // first: when it opens a level, the arrival chain ends
    close();
}

void MarathonNoticeController::close() {
    for (const auto& box : object()->getAllInChildren<MarathonRewardBoxController>(true))
        if (box->particleObj) engine::destroy(box->particleObj);
    if (activity) activity->IsContinueStart = false;
    Hide();
    if (const auto tell = std::exchange(closeCallback, nullptr)) tell();
    if (const auto tell = std::exchange(closeCallbackB, nullptr)) tell(false);
}

}
