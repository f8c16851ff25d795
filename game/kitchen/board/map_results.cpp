// The board's side of a level's end: the result, the popups that show it, the offers before it and the replay after it.
#include "engine/ui/input.h"
#include "game/activities/activity_man.h"
#include "game/activities/activity_window_factory.h"
#include "game/config/map_data_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/once.h"
#include "game/foundation/util/ad_checks.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/popups/popup_bill_win.h"
#include "game/level/popups/popup_level_lost.h"
#include "game/level/popups/popup_level_task_lost_ads.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/level/states/logic_zr_impl.h"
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

template <class... Numbers>
std::string commaList(Numbers... numbers) {
    const std::string texts[] = {engine::toText(numbers)...};
    return engine::joinTexts(texts, ",");
}

void stopCookingSounds() {
    SoundManager::ExecuteEvent("P000Cooking_CountDown_Stop");
    SoundManager::ExecuteEvent("Stopall_SFX");
}

void trackLevelEnd(const Map& board, int outcome, const std::string& failReason, const LevelResult& result) {
    BrightmoorHelper::TrackJust(GameWorld::BMlevelEnd, {BMUtils::getInstance()->playminigametime(), outcome, failReason,
                                                        board.GetLevelInfo(), board.GetLevelInfo2(result)});
}

void leaveForIsland(const std::string& levelId) {
    Timer::getInstance()->pause();
    GameMan::getInstance()->setTipGroup(Util::toId(levelId));
    GameMan::getInstance()->switchToIslandScene();
}

void leaveWonLevel(Map& board) {
    PBase::SetSceneTouchEnable(false);
    InputManager::SetTouchEnable(false);
    engine::delay(0.5, &board, [levelId = board.levelConfig->levelId] {
        GameMan::getInstance()->lastLevelId = levelId;
        GameMan::getInstance()->lastLevelIsSuccess = true;
        leaveForIsland(levelId);
    });
}

void showWinPopup(Map& board, const LevelResult& result) {
    dispatch<HIDE_COOKINGTASK>();
    engine::logError("LevelWinController");
    trackLevelEnd(board, kEndedWon, "", result);

    const Once<> leave(&board, [board = Ref(&board)] { leaveWonLevel(*board); });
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
    if (!popup || !board.fsm) return;
    popup->initWith(result, board.levelConfig, board.fsm->shared_from_this());
    popup->Show();
    popup->actionRetry = engine::Handler<>(&board, &Map::onReplay);
}

/// A player who loses the level that teaches combos is told about them again first, once.
void showLoseGuideOrPopup(Map& board, const LevelResult& result) {
    const auto guide = GuiderMan::getInstance();
    if (board.levelConfig->levelId != FTEMan::getInstance()->getComboFTELevel() ||
        guide->isFinished(GuiderStep::COMBO_LEVEL_FAIL))
        return showLosePopup(board, result);

    const Once<> goOn(&board, [board = Ref(&board), result] {
        GuiderMan::getInstance()->hideAll();
        GuiderMan::getInstance()->registerFTETouchCallback({});
        if (board) showLosePopup(*board, result);
    });
    guide->registerFTETouchCallback([goOn] {
        if (GuiderMan::getInstance()->isTutorialPoping) return;
        GuiderMan::getInstance()->saveStep(GuiderStep::COMBO_LEVEL_FAIL);
        goOn();
    });
    guide->hideAll();
    guide->showDark(false);
    guide->showTutorial(int(GuiderStep::COMBO_LEVEL_FAIL));
}

/// An offer that cannot be shown, or that ends without an answer, counts as refused.
void showOffer(Map& board, BoostType kind, ELevelFailedType failType, std::function<void(bool used, bool byAd)> cb) {
    engine::logError("BuyBoostsController");
    const Once<bool, bool> answer(&board, std::move(cb));
    const Ref<PopupLevelTaskLost> popup = GameUtil::IsShowFaildAd(kind)
                                              ? PopupWindowFactory::Create<PopupLevelTaskLostAds>()
                                              : PopupWindowFactory::Create<PopupLevelTaskLost>();
    if (!popup) return;
    popup->InitData(kind, failType, board.levelConfig, &board);
    popup->Show();
    popup->CloseAction = [answer] { answer(false, false); };
    popup->DiamondAction = [answer] { answer(true, false); };
    if (const auto withVideo = engine::as<PopupLevelTaskLostAds>(popup))
        withVideo->AdCallback = [answer] { answer(true, true); };
}

void showAndSave(Map& board, const LevelResult& result) {
    if (result.isSuccess)
        board.showGameWin(result);
    else
        board.showGameFailed(result);
    board.saveLevelResult(result);
}

void endForDeveloper(Map& board, bool isSuccess) {
    if (!board.fsm || board.fsm->levelDataMan->getLevelStatisticData().ended) return;  // a run has one result
    showAndSave(board, board.fsm->levelDataMan->TestGenerateLevelResult(isSuccess));
    board.fsm->customerMan->pauseQueue();
    board.fsm->customerMan->pauseCustomerPatience();
    board.pause();
    board.fsm->finishGameStatistic(GameEndType::PlayThrough);
}
}

// Winning and losing

void Map::onGameWin() { showAndSave(*this, fsm->levelDataMan->generateLevelResult(true)); }
void Map::onGameFailed() { showAndSave(*this, fsm->levelDataMan->generateLevelResult(false)); }
void Map::TestPass() { endForDeveloper(*this, true); }
void Map::TestFail() { endForDeveloper(*this, false); }

void Map::saveLevelResult(const LevelResult& levelResult) {
    const auto& levels = mapDataConfig->levelConfigs;
    size_t next = 0;
    for (size_t i = 0; i < levels.size(); ++i)
        if (levels[i]->levelId == levelConfig->levelId) next = i + 1;
    const int nextLevelId = levelResult.isSuccess && next < levels.size() ? Util::toId(levels[next]->levelId) : -1;
    LogicZRImpl::getInstance()->saveLevelResult(mapConfig->mapId, levelConfig, levelResult, nextLevelId);
    GameMan::getInstance()->setPlayingLevelId("");
}

void Map::showGameWin(const LevelResult& result) {
    engine::input().multiTouch = false;
    isPlaySoundSFX = true;
    _isGameOver = true;
    stopCookingSounds();
    BMUtils::getInstance()->EndMiniGame(GameUtil::GetPageName(PageNumber::P001));
    GameMan::getInstance()->clearLevelFailData(levelConfig->levelId);
    GameMan::getInstance()->resetContinuousFailCount();
    const auto showPopup = [this, result] { showWinPopup(*this, result); };
    Timer::getInstance()->addTimer(kWinPopupDelayMs, showPopup, this);
}

void Map::showGameFailed(const LevelResult& result) {
    engine::input().multiTouch = false;
    isPlaySoundSFX = false;
    stopCookingSounds();
    BMUtils::getInstance()->EndMiniGame(GameUtil::GetPageName(PageNumber::P001));
    trackLevelEnd(*this, kEndedLost, _getGameFailReason(), result);
    dispatch<HIDE_COOKINGTASK>();

    const LevelDataMan& score = *fsm->levelDataMan;
    GameMan::getInstance()->addContinuousFailCount(Util::toId(levelConfig->levelId), result.isTriggerFailedType);
    GameMan::getInstance()->setLevelFailData(result.levelId, result.isTriggerFailedType,
                                             score.getLevelStatisticData().getUsedBoosts(),
                                             score.getTriggeredFailedType());

    if (!AdControlMan::getInstance()->isAdReadyAtPlace(AdPlace::FAIL_AND_RETRY))
        return showLoseGuideOrPopup(*this, result);
    AdControlMan::getInstance()->failAndRetryShowAd();
    engine::delay(1, this, [this, result] { showLoseGuideOrPopup(*this, result); });
}

// Starting, and starting again

void Map::showLevelTarget(Callback cb) {
    if (_gameStatusController)
        _gameStatusController->showTargetPanel(std::move(cb));
    else if (cb)
        cb();
}

// The energy popups ask for a replay once the player has energy again.
void Map::onAwake() { subscribe({on<SHOW_LEVEL_TARGET_POPUP>(this, &Map::onReplayMsg)}); }

void Map::onDestroy() { unsubscribe({on<SHOW_LEVEL_TARGET_POPUP>(this, &Map::onReplayMsg)}); }

void Map::onReplayMsg() { onReplay(); }

void Map::onReplay() {
    SoundManager::ExecuteEvent("P000Cooking_CountDown_Stop");
    BMUtils::getInstance()->SetBMLevelStartSource(BMLevelStartSource::FailWindowClickReplay);
    Timer::getInstance()->pause();
    if (const auto level = IslandMan::getInstance()->getLevelConfig(GameMan::getInstance()->levelId))
        showLevelBegin(level, 0, IslandMan::getInstance()->currentMap, true);
}

void Map::showLevelBegin(const std::shared_ptr<LevelConfig>& level, int levelIndex,
                         const std::shared_ptr<MapDataConfig>& currentMap, bool bRestart) {
    const auto popup = LevelBeginController::createAndPop(engine::find("PopupUI"), false);
    if (!popup) return;
    // A board whose start was refused for lack of energy has neither a level nor a state machine yet.
    const auto onAnswer = [levelId = (levelConfig ? levelConfig : level)->levelId](bool isStarted) {
        if (!isStarted) return leaveForIsland(levelId);
        GameUtil::SetIsShowPopupFail(false);
        GameUtil::SetIsRetryLevel(true);
    };
    popup->initWithLevelConfig(level, levelIndex, currentMap, bRestart, onAnswer,
                               fsm ? fsm->shared_from_this() : nullptr);
}

// Offers

void Map::showSecondChanceRequest(std::function<void(bool)> cb, ELevelFailedType triggeredType) {
    showOffer(*this, BoostType::SECOND_CHANCE, triggeredType, [cb = std::move(cb)](bool accepted, bool) {
        cb(accepted);
        if (!accepted) dispatch<ALL_EXTRA_CUSTOMER_LEAVE>();
    });
}

void Map::showMoreTimeRequest(int, std::function<void(bool, bool)> cb) {
    showOffer(*this, BoostType::ADD_TIME, ELevelFailedType::None, std::move(cb));
}

void Map::showMoreCustomerRequest(int, std::function<void(bool, bool)> cb) {
    showOffer(*this, BoostType::ADD_CUSTOMER, ELevelFailedType::None, std::move(cb));
}

void Map::showMoreTimeOrCusotmerEffect(BoostType boostType, Callback cb) {
    if (_gameStatusController)
        _gameStatusController->showMoreTimeAnimation(boostType, std::move(cb));
    else if (cb)
        cb();
}

void Map::showActivityConfirmExitRequest(std::function<void(bool)> cb) {
    engine::logError("showActivityConfirmExitRequest");
    const auto activity = ActivityMan::getInstance()->getMaxPriorityExitConfirm(levelConfig->levelId, false);
    ActivityWindowFactory::ShowActivityExitConfirmWindows(activity ? activity->getExitConfirmController(false) : "",
                                                          activity, levelConfig, fsm->shared_from_this(), false,
                                                          Once<bool>(this, std::move(cb)), {});
}

void Map::showAdForBoostRequest(BoostType, int, const std::string&, std::function<void(const std::string&)>) {
    engine::logError("AdForBoostController");
}

// Texts for the analytics

std::string Map::GetLevelInfo() const {
    const CustomerMan& customers = *fsm->customerMan;
    return commaList(customers.getCustomerHappyCount(), customers.getCustomerFinishedFoodCount(),
                     customers.getCustomerSuccessCount(), customers.getCustomerBurntFoodCount(),
                     customers.getCustomerDropBurntFoodCount(), customers.getCustomerDropNormalFoodCount(),
                     customers.getCustomerFailedCount());
}

std::string Map::GetLevelInfo2(const LevelResult& result) const {
    const bool isMustPlay = levelConfig->isMustPlay();
    const int diamonds = result.isSuccess && !isMustPlay ? std::max(result.rewardDiamond, 0) : 0;
    const int fragments = result.isSuccess && isMustPlay ? std::max(result.rewardFragment, 0) : 0;
    return commaList(result.rewardCoins, result.comboScore, diamonds, fragments);
}

std::string Map::_getGameFailReason() const {
    constexpr int kOutOfCustomers = 7, kOutOfTime = 8;
    const CustomerMan& customers = *fsm->customerMan;
    const int missedTarget = fsm->levelDataMan->getPassType();
    int reason = 0;
    if (missedTarget != 0 && levelConfig->timeout > 0)
        reason = customers._queue->isTimeout() ? kOutOfTime : 0;
    else if (missedTarget != 0 && !customers._queue->_hasNextCustomer() && customers.getCustomerWaitingCount() == 0)
        reason = kOutOfCustomers;
    return commaList(missedTarget, _getFailType(), reason);
}

int Map::_getFailType() const {
    switch (fsm->levelDataMan->getTriggeredFailedType()) {
        case ELevelFailedType::Leave: return 4;
        case ELevelFailedType::Burnt: return 5;
        case ELevelFailedType::Drop: return 6;
        default: return 0;
    }
}

}
