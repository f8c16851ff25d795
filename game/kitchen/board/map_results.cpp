// The board's side of a level's end: the result and how it is saved, and what is asked of the page around it.
#include "game/config/map_data_config.h"
#include "game/kitchen/board/level_stage.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
template <class... Numbers>
std::string commaList(Numbers... numbers) {
    const std::string texts[] = {engine::toText(numbers)...};
    return engine::joinTexts(texts, ",");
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

LevelStage& Map::stage() { return *object()->getOrAdd<LevelStage>(); }

void Map::showGameWin(const LevelResult& result) {
    isPlaySoundSFX = true;
    _isGameOver = true;
    stage().endPlay(result);
    GameMan::getInstance()->clearLevelFailData(levelConfig->levelId);
    GameMan::getInstance()->resetContinuousFailCount();
    stage().showWin(result);
}

void Map::showGameFailed(const LevelResult& result) {
    isPlaySoundSFX = false;
    stage().endPlay(result);
    const LevelDataMan& score = *fsm->levelDataMan;
    GameMan::getInstance()->addContinuousFailCount(Util::toId(levelConfig->levelId), result.isTriggerFailedType);
    GameMan::getInstance()->setLevelFailData(result.levelId, result.isTriggerFailedType,
                                             score.getLevelStatisticData().getUsedBoosts(),
                                             score.getTriggeredFailedType());
    stage().showLoss(result);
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

void Map::onReplay() { stage().replay(); }

void Map::showLevelBegin(const std::shared_ptr<LevelConfig>& level, int levelIndex,
                         const std::shared_ptr<MapDataConfig>& currentMap, bool bRestart) {
    stage().showLevelBegin(level, levelIndex, currentMap, bRestart);
}

// Offers

void Map::showSecondChanceRequest(std::function<void(bool)> cb, ELevelFailedType triggeredType) {
    const auto onAnswer = [cb = std::move(cb)](bool accepted, bool) {
        cb(accepted);
        if (!accepted) dispatch<ALL_EXTRA_CUSTOMER_LEAVE>();
    };
    stage().offer(BoostType::SECOND_CHANCE, triggeredType, {this, onAnswer});
}

void Map::showMoreTimeRequest(int, std::function<void(bool, bool)> cb) {
    stage().offer(BoostType::ADD_TIME, ELevelFailedType::None, {this, std::move(cb)});
}

void Map::showMoreCustomerRequest(int, std::function<void(bool, bool)> cb) {
    stage().offer(BoostType::ADD_CUSTOMER, ELevelFailedType::None, {this, std::move(cb)});
}

void Map::showMoreTimeOrCusotmerEffect(BoostType boostType, Callback cb) {
    if (_gameStatusController)
        _gameStatusController->showMoreTimeAnimation(boostType, std::move(cb));
    else if (cb)
        cb();
}

void Map::showActivityConfirmExitRequest(std::function<void(bool)> cb) { stage().confirmExit({this, std::move(cb)}); }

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
