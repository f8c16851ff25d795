#include "game/activities/marathon/marathon_activity.h"

#include "game/activities/activity_man.h"
#include "game/activities/marathon/marathon_choice_controller.h"
#include "game/activities/marathon/marathon_entrance_controller.h"
#include "game/activities/marathon/marathon_exit_confirm_controller.h"
#include "game/activities/marathon/marathon_notice_controller.h"
#include "game/config/level_config.h"
#include "game/config/tables/activities.h"
#include "game/level/states/level_result.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/analytics_names.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;
using enum MarathonForceQuitEnum;

namespace {

void moveChainOn() { dispatch<ISLAND_CHECK_NEXT>(); }

bool showMainPopup(Callback closeCallback, bool showBoxAnimation, Callback popupChooseFunc) {
    const auto popup = PopupWindowFactory::Create<MarathonNoticeController>(true);
    if (!popup) return false;
    popup->createAndPopup2(std::move(closeCallback), showBoxAnimation, std::move(popupChooseFunc));
    popup->Show();
    return true;
}

}

std::shared_ptr<MarathonActivity> MarathonActivity::find() {
    return ActivityMan::getInstance()->getActivity<MarathonActivity>(ActivityId::MARATHON);
}

bool MarathonActivity::loadLocalConfig(const ActivityDataJson&) {
    _needUnlock = true;
    const auto* row = MarathonConfigTemplateByte::Tem({engine::toText(_localId)});
    if (!row) return false;
    for (const std::string& step : bracketList(row->steps)) steps.push_back(intOf(step));
    for (const std::string& reward : {row->reward1, row->reward2, row->reward3})
        rewards.emplace_back().unmarshal(reward);
    loadDesignRow(*row);
    showsChefChallenge_ = row->pinkLevelInvalid == 0;
    return true;
}

void MarathonActivity::onInit() {
    StreakActivity::onInit();
    itemChangeReason = ItemChangeReason::MARATHON_REWARD;
    subscribe({on<CHEF_CHALLENGE_UNLOCK>([this] {
        if (playing == 0) onRoundRefreshed();
    })});
    subscribe({on<RESET_COLLECT_GUIDE>(this, &MarathonActivity::resetGuide)});
    subscribe({on<ACTIVITY_TIME_END>([this] { track(kTimeOver, {"", passed, PinkNum}); })});
}

void BeginnerMarathonActivity::onInit() {
    MarathonActivity::onInit();
    itemChangeReason = ItemChangeReason::BEGINNER_MARATHON_REWARD;
}

/// The player waits only at a box that is there: a damaged save, or other boxes since the last visit, must not hold them.
void MarathonActivity::unmarshal(const ActivityDataJson& record) {
    StreakActivity::unmarshal(record);
    if (passed < 0 || passed > getLength()) passed = 0;
    choice = getCurrentStep() == 0   ? kRunning
             : passed == getLength() ? kBoxDue
                                     : std::clamp<int>(record.choice, kChoosing, kBoxDue);
    claimed = record.claimed;
    PinkNum = record.PinkNum;
    isIconShow = record.isIconShow;
}

ActivityDataJson MarathonActivity::marshal() const {
    ActivityDataJson record = StreakActivity::marshal();
    record.choice = choice;
    record.claimed = claimed;
    record.PinkNum = PinkNum;
    record.isIconShow = isIconShow;
    return record;
}

void MarathonActivity::SetIconShow() {
    if (!std::exchange(isIconShow, true)) flushStorage();
}

void MarathonActivity::resetGuide() { PlayerPrefsEx::SetInt("FirstMarathonStart", 0); }

// The run

int MarathonActivity::getCurrentStep() const {
    const auto step = std::ranges::find(steps, passed);
    return step == steps.end() ? 0 : int(step - steps.begin()) + 1;
}

int MarathonActivity::getCurrentStepDUNL() const {
    return std::min(int(std::ranges::lower_bound(steps, passed) - steps.begin()) + 1, 3);
}

void MarathonActivity::select(bool claim) {
    if (getLeftTime() <= 0) return;  // the end report pays the box that the run stands at
    choice = claim ? kBoxDue : kRunning;
    flushStorage();
    if (claim) {
        popupReward({}, true);
    } else {
        refreshLevel();
        dispatch<MARATHON_CONTINUE>();
    }
}

void MarathonActivity::claimReward(int, Callback callback) {
    if (const int step = getCurrentStep())
        RewardsMan::getInstance()->addRewardsWithAnimation(getReward(step).rewards, itemChangeReason,
                                                           ResourcesFromType::none,
                                                           {.landed = std::move(callback), .onlyAni = true});
}

void MarathonActivity::onRewardClaimed() {
    is_claiming_reward = false;
    claimed = 1;
    flushStorage();
    refreshLevel();
}

void MarathonActivity::play() {
    refreshLevel();
    if (nextLevel == 0) {  // the map leads to the round's box, or to the next island
        nextLevelIsland = IslandMan::getInstance()->getCurrentIslandID();
        recommendState = 1;
    }
    showRecommendation();
}

// A level

void MarathonActivity::onLevelStart(const std::shared_ptr<GameFSM>& fsm) {
    back = false;
    if (!startLevel(fsm)) return;
    SetForceQuitState(Enter);
    flushStorage();
}

void MarathonActivity::onJudgePink(const LevelConfig& level, const LevelResult& result) {
    if (!result.isSuccess || !LevelHelper::hasSiblingReopen(level)) return;
    engine::logInfo("pinkNum++");
    engine::logInfo("PinkNum : ", ++PinkNum);
}

void MarathonActivity::onLevelPassed(const LevelConfig& level, const LevelResult&) {
    if (!isActivityLevelEx(level.levelId)) return;
    ++passed;
    if (getCurrentStep() != 0) choice = passed == getLength() ? kBoxDue : kChoosing;
    SetForceQuitState(NormalQuit);
    winLevel();
}

void MarathonActivity::onLevelFailed(const LevelConfig& level, bool, const LevelResult&) {
    if (isActivityLevelEx(level.levelId)) loseRun();
}

void MarathonActivity::onAbortGame(int levelId) {
    if (levelId != nextLevel) return;
    track(kLost, {"", passed, PinkNum});
    SetForceQuitState(NormalQuit);
    trackBehaviour("failed_quit");  // with the stage that was given up
    resetProgress();
}

void MarathonActivity::loseRun() {
    track(kLost, {"", passed, PinkNum});
    resetProgress();
    SetForceQuitState(NormalQuit);
    trackBehaviour("failed_quit");
}

void MarathonActivity::resetProgress() {
    if (playing != 1) return;
    back = passed > 0;
    passed = PinkNum = playing = 0;
    flushStorage();
    refreshLevel();
}

// A level in which the game was closed

MarathonForceQuitEnum MarathonActivity::GetForceQuitState() {
    return MarathonForceQuitEnum(PlayerPrefsEx::GetInt(kForceQuitKey));
}

void MarathonActivity::SetForceQuitState(MarathonForceQuitEnum state) {
    PlayerPrefsEx::SetInt(kForceQuitKey, int(state));
}

void MarathonActivity::CheckForceQuit() {
    if (GetForceQuitState() == NormalQuit || passed <= 0) return;
    engine::logInfo("MarathonPause2");
    if (!isOpen()) return;
    loseRun();
    MarathonEntranceController::refreshShown();
    engine::logInfo("MarathonPause3");
    SetForceQuitState(QuitPopupFail);
}

/// The arrival chain looks too, but it may have run before the calendar came.
void MarathonActivity::onLevelLeftUnfinished() {
    CheckForceQuit();
    resetProgress();
}

// The main page

bool MarathonActivity::autoPopup(Callback, const std::string&) {
    return doChoosePopup() || doRewardPopup() || doFailNoticePopup() ||
           doNoticeOrMainPopup("activity", "MarathonNoticeController", true, "main_poped_", "");
}

bool MarathonActivity::doChoosePopup() { return choice == kChoosing && popupChoice(moveChainOn); }
bool MarathonActivity::doRewardPopup() { return choice == kBoxDue && popupReward(moveChainOn, false); }

bool MarathonActivity::doFailNoticePopup() {
    if (!back && !ForceQuit()) return false;
    if (PBase::isMainPage()) SetForceQuitState(NormalQuit);
    back = false;
    const auto popup = PopupWindowFactory::Create<MarathonExitConfirmController>();
    if (!popup) return false;
    popup->createAndPopup(shared_from_this(), /*levelConfig=*/nullptr, /*fsm=*/nullptr, /*abort=*/false,
                          [](bool) { moveChainOn(); }, /*GoOn=*/{});
    popup->Show();
    SoundManager::ExecuteEvent("Common_PopupNormal");
    return true;
}

bool MarathonActivity::popupChoice(Callback closeCallback) {
    return showMainPopup(std::move(closeCallback), false, [] {
        const auto popup = PopupWindowFactory::Create<MarathonChoiceController>();
        if (!popup) return;
        popup->createAndPopup(find());
        popup->Show();
        SoundManager::ExecuteEvent("Common_PopupNormal");
    });
}

bool MarathonActivity::popupReward(Callback callback, bool isSelected) {
    if (claimed == 1 || std::exchange(is_claiming_reward, true)) return false;
    if (isSelected) {
        dispatch<MARATHON_OPEN_BOX>();
        return false;
    }
    is_claiming_reward = showMainPopup(std::move(callback), true, {});
    if (is_claiming_reward) SoundManager::ExecuteEvent("Common_PopupNormal");
    return is_claiming_reward;
}

/// The main popup cannot be closed at a box, so it brings the choice or the reward along however it is opened.
void MarathonActivity::popupNotice(Callback closeCallback) {
    const bool isShown = choice == kChoosing ? popupChoice(closeCallback)
                         : choice == kBoxDue ? popupReward(closeCallback, false)
                                             : showMainPopup(closeCallback, false, {});
    if (!isShown && closeCallback) closeCallback();
}

bool MarathonActivity::showCollectAnimation() {
    if (!isProgressing()) return false;
    if (const auto icon = MarathonEntranceController::find()) icon->showProgressAppearAnim();
    return true;
}

// Analytics

void MarathonActivity::track(Action action, std::vector<engine::Any> details) const {
    details.insert(details.begin(), {int(action), idText()});
    BrightmoorHelper::Track("continuity", details);
}

void MarathonActivity::trackBehaviour(const std::string& what) const {
    const auto level = nextLevel != 0 ? IslandMan::getInstance()->getLevelConfig(nextLevel) : nullptr;
    DunlinTrackHelper::SendMarathon((level ? level : GameWorld::getInstance()->newestLevel).get(), what);
}

}
