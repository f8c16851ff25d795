/*
 * Handles what surrounds play on the `Map` that sits on the same object: offers before a loss, the
 * reports at the end, the win or lose popup and the dialog for another try. endPlay() stops sounds
 * and reports a loss, while showWin() and showLoss() bring up their popups, at once or after a
 * wait. Answers come back through callbacks: closing the win popup leads to the island, retrying
 * leads to Map::onReplay(). Callbacks that outlive a call copy the result and are tied to the
 * board or the stage.
 */
#include "game/level/page/cooking_stage.h"

#include "engine/ui/input.h"
#include "game/activities/activity_man.h"
#include "game/activities/activity_window_factory.h"
#include "game/config/level_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/ad_checks.h"
#include "game/kitchen/board/map.h"
#include "game/level/popups/popup_bill_win.h"
#include "game/level/popups/popup_level_lost.h"
#include "game/level/popups/popup_level_task_lost_ads.h"
#include "game/level/states/game_fsm.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {
constexpr float kWinPopupDelayMs = 1000;
constexpr int kEndedWon = 1, kEndedLost = 3;  // in the analytics event of a level's end

void trackLevelEnd(const Map& board, int outcome, const std::string& failReason, const LevelResult& result) {
    BrightmoorHelper::TrackJust(GameWorld::BMlevelEnd, {BMUtils::getInstance()->playminigametime(), outcome, failReason,
                                                        board.GetLevelInfo(), board.GetLevelInfo2(result)});
}

void leaveForIsland(const std::string& levelId) {
    // The timer is stopped and the tips are chosen by level before the switch, so that both hold
    // during the change of scene.
    Timer::getInstance()->pause();
    GameMan::getInstance()->setTipGroup(Util::toId(levelId));
    GameMan::getInstance()->switchToIslandScene();
}

void leaveWonLevel(Map& board) {
    // Both touch switches go off for the half second before leaving, so no further press can act
    // on the won level.
    PBase::SetSceneTouchEnable(false);
    InputManager::SetTouchEnable(false);
    // The id is copied now, so the delayed step does not read the board's config. What the island
    // scene may ask about the last level is set before the switch.
    engine::delay(0.5, &board, [levelId = board.levelConfig->levelId] {
        GameMan::getInstance()->lastLevelId = levelId;
        GameMan::getInstance()->lastLevelIsSuccess = true;
        leaveForIsland(levelId);
    });
}

void showWinPopup(Map& board, const LevelResult& result) {
    dispatch<HIDE_COOKINGTASK>();
    engine::logError("LevelWinController");
    // Reported before the popup is created, so the win counts in the analytics even if no popup
    // comes up.
    trackLevelEnd(board, kEndedWon, "", result);

    const Once<> leave(&board, [board = Ref(&board)] { leaveWonLevel(*board); });
    // A non-empty answer means that an activity owns the level, which then gets the activity's
    // form of the win popup.
    const bool isActivityLevel = !ActivityMan::getInstance()->IsActivityLevel(board.levelConfig->levelId, true).empty();
    const Ref<PopupBillWin> popup = isActivityLevel ? PopupWindowFactory::Create<PopupBillWinActivity>()
                                                    : PopupWindowFactory::Create<PopupBillWin>();
    if (!popup) return;
    popup->InitWith(board.levelConfig, result);
    popup->Show();
    popup->CloseAction = leave;
}

void showLosePopup(Map& board, const LevelResult& result) {
    engine::logError("LevelFailController");
    const auto popup = PopupWindowFactory::Create<PopupLevelLost>();
    // The popup needs the state machine for its setup, so without one it is not shown.
    if (!popup || !board.fsm) return;
    popup->initWith(result, board.levelConfig, board.fsm->shared_from_this());
    popup->Show();
    // The popup does not restart anything itself; a retry goes back to the board.
    popup->actionRetry = engine::Handler<>(&board, &Map::onReplay);
}

/// A player who loses the level that teaches combos is told about them again first, once.
void showLoseGuideOrPopup(Map& board, const LevelResult& result) {
    const auto guide = GuiderMan::getInstance();
    // Any other level, or a guide step already saved, goes straight to the popup.
    if (board.levelConfig->levelId != FTEMan::getInstance()->getComboFTELevel() ||
        guide->isFinished(GuiderStep::COMBO_LEVEL_FAIL))
        return showLosePopup(board, result);

    // Shared by the touch callback through a copy. It takes the guide down and clears that
    // callback before the popup opens, so later touches do not reach the guide. The board is
    // tested because it may be gone by the time the player taps.
    const Once<> goOn(&board, [board = Ref(&board), result] {
        GuiderMan::getInstance()->hideAll();
        GuiderMan::getInstance()->registerFTETouchCallback({});
        if (board) showLosePopup(*board, result);
    });
    guide->registerFTETouchCallback([goOn] {
        // A touch while the tutorial is still coming up is ignored, so it cannot be dismissed
        // before it is seen.
        if (GuiderMan::getInstance()->isTutorialPoping) return;
        // Saving the step makes the next loss of this level skip the guide.
        GuiderMan::getInstance()->saveStep(GuiderStep::COMBO_LEVEL_FAIL);
        goOn();
    });
    // The touch callback is already in place when the tutorial appears. Earlier guides are hidden
    // first.
    guide->hideAll();
    guide->showDark(false);
    guide->showTutorial(int(GuiderStep::COMBO_LEVEL_FAIL));
}
}

// Before a loss

void CookingStage::offer(BoostType kind, ELevelFailedType failType, Once<bool, bool> answer) {
    engine::logError("BuyBoostsController");
    // The kind of boost decides whether the popup with a video is used; it is handled as the plain
    // one except for its extra button.
    const Ref<PopupLevelTaskLost> popup = GameUtil::IsShowFaildAd(kind)
                                              ? PopupWindowFactory::Create<PopupLevelTaskLostAds>()
                                              : PopupWindowFactory::Create<PopupLevelTaskLost>();
    if (!popup) return;
    const auto board = get<Map>();
    popup->InitData(kind, failType, board->levelConfig, board);
    popup->Show();
    // The first value tells whether the offer was taken and the second whether a video paid for
    // it: closing gives (false, false), diamonds (true, false), the video (true, true).
    popup->CloseAction = [answer] { answer(false, false); };
    popup->DiamondAction = [answer] { answer(true, false); };
    if (const auto withVideo = engine::as<PopupLevelTaskLostAds>(popup))
        withVideo->AdCallback = [answer] { answer(true, true); };
}

void CookingStage::confirmExit(Once<bool> keepPlaying) {
    engine::logError("showActivityConfirmExitRequest");
    const auto board = get<Map>();
    const auto activity = ActivityMan::getInstance()->getMaxPriorityExitConfirm(board->levelConfig->levelId, false);
    // Without an activity the window gets an empty controller name and a null activity. The
    // player's choice goes to `keepPlaying`, which is passed on untouched.
    ActivityWindowFactory::ShowActivityExitConfirmWindows(activity ? activity->getExitConfirmController(false) : "",
                                                          activity, board->levelConfig, board->fsm->shared_from_this(),
                                                          false, keepPlaying, {});
}

// The end

void CookingStage::endPlay(const LevelResult& result) {
    engine::input().multiTouch = false;
    SoundManager::ExecuteEvent("P000Cooking_CountDown_Stop");
    SoundManager::ExecuteEvent("Stopall_SFX");
    BMUtils::getInstance()->EndMiniGame(GameUtil::GetPageName(PageNumber::P001));
    if (result.isSuccess) return;  // a win is reported with its popup
    const Map& board = *get<Map>();
    // The loss is reported here, before any advert or popup, so it does not depend on how the
    // player goes on.
    trackLevelEnd(board, kEndedLost, board._getGameFailReason(), result);
    dispatch<HIDE_COOKINGTASK>();
}

void CookingStage::showWin(const LevelResult& result) {
    // `result` is copied because the popup opens a second later, when the caller's reference may
    // no longer hold.
    const auto showPopup = [this, result] { showWinPopup(*get<Map>(), result); };
    // This timer counts in milliseconds, unlike engine::delay(), which takes seconds.
    Timer::getInstance()->addTimer(kWinPopupDelayMs, showPopup, this);
}

void CookingStage::showLoss(const LevelResult& result) {
    const auto adverts = AdControlMan::getInstance();
    // With no advert ready the guide or popup comes at once. Otherwise the advert is started first
    // and the popup follows one second later.
    if (!adverts->isAdReadyAtPlace(AdPlace::FAIL_AND_RETRY)) return showLoseGuideOrPopup(*get<Map>(), result);
    adverts->failAndRetryShowAd();
    engine::delay(1, this, [this, result] { showLoseGuideOrPopup(*get<Map>(), result); });
}

// Another try

void CookingStage::replay() {
    SoundManager::ExecuteEvent("P000Cooking_CountDown_Stop");
    BMUtils::getInstance()->SetBMLevelStartSource(BMLevelStartSource::FailWindowClickReplay);
    // The clock stands still while the start dialog is open. If the level has no config, no dialog
    // follows.
    Timer::getInstance()->pause();
    if (const auto level = IslandMan::getInstance()->getLevelConfig(GameMan::getInstance()->levelId))
        showLevelBegin(level, 0, IslandMan::getInstance()->currentMap, true);
}

void CookingStage::showLevelBegin(const std::shared_ptr<LevelConfig>& level, int levelIndex,
                                  const std::shared_ptr<MapDataConfig>& currentMap, bool bRestart) {
    const auto popup = LevelBeginController::createAndPop(engine::find("PopupUI"), false);
    if (!popup) return;
    const auto board = get<Map>();
    // A board whose start was refused for lack of energy has neither a level nor a state machine yet.
    const auto onAnswer = [levelId = (board->levelConfig ? board->levelConfig : level)->levelId](bool isStarted) {
        // Declining the dialog leaves for the island, also after a lost level. Starting sets the
        // two flags for a new try.
        if (!isStarted) return leaveForIsland(levelId);
        GameUtil::SetIsShowPopupFail(false);
        GameUtil::SetIsRetryLevel(true);
    };
    // The board's state machine is handed over if there is one; null tells the dialog that no
    // level has run on this board.
    popup->initWithLevelConfig(level, levelIndex, currentMap, bRestart, onAnswer,
                               board->fsm ? board->fsm->shared_from_this() : nullptr);
}

}
