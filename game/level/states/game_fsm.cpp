/*
 * Takes one level from building its board to settling its result. `start` prepares the foods, the
 * score and the board, enters play and then adds the customer, serving and smart managers;
 * `restart` resets the score, the board and those managers and enters play again. While the level
 * is played, the in-game state drives `updateLogic` on each tick. `onLevelEnd` moves on to the
 * calculate state, `finishGameStatistic` settles the run, and `dispose` shuts the level down.
 */
#include "game/level/states/game_fsm.h"

#include "game/activities/activity_man.h"
#include "game/config/map_data_config.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/auto_serve_man.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/calculate_state.h"
#include "game/level/states/end_states.h"
#include "game/level/states/in_game_state.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

namespace {
void trackFirstMarathonLevel(const LevelConfig& level) {
    const auto marathon = ActivityMan::getInstance()->getActivity(ActivityId::MARATHON);
    if (!marathon || !marathon->isActivityLevelEx(level.levelId)) return;
    // The stored flag lets the event out once: it is set before the tracking call, and a later
    // marathon level stops here.
    if (PlayerPrefsEx::GetInt("FirstMarathonBlue") != 0) return;
    PlayerPrefsEx::SetInt("FirstMarathonBlue", 1);
    DunlinTrackHelper::SendMarathon(&level, "start_blue");
}

/// The code under which the statistics know this end.
int starsOf(GameEndType endtype, const LevelResult& result) {
    switch (endtype) {
        // A fired fail rule outranks the score: with 120 points of a needed 100 and a rule fired,
        // `isSuccess` is already false, so the code is -2 and not 1. A target that was merely
        // missed gives 0.
        case GameEndType::PlayThrough: return result.isSuccess ? 1 : result.isTriggerFailedType ? -2 : 0;
        case GameEndType::Interrupted: return -1;
        case GameEndType::Restart: return 2;
    }
    return 0;
}
}

void GameFSM::start(std::shared_ptr<GameFSMConfig> levelGameConfig, LevelMap upgradeLevels, const Ref<Map>& board) {
    map = board;
    config = std::move(levelGameConfig);
    const LevelConfig& level = *config->levelConfig;
    const MapDataConfig& mapData = *config->mapDataConfig;

    const bool upgradeLevelsSpecified = !level.upgradeLevelMap.empty();
    // A positive `refLevelId` makes the unlocks follow that other level: 12 gives "12", while 0
    // keeps the level's own id.
    const std::string unlockLevel = level.refLevelId > 0 ? engine::toText(level.refLevelId) : level.levelId;
    // Upgrade levels written in the level's config replace the ones passed in altogether; the two
    // are not merged.
    upgradeLevelMap = upgradeLevelsSpecified ? level.upgradeLevelMap
                                             : mapData.resetWithUnlockLevel(std::move(upgradeLevels), unlockLevel);
    foodMan = std::make_shared<FoodMan>();
    foodMan->resetWithConfig(*config->menu, mapData.getFoodLevelMap(upgradeLevelMap), upgradeLevelMap,
                             upgradeLevelsSpecified, level.lockedFoods, level.mapId, map);
    levelDataMan = createLevelDataMan(*config);
    map->init(*this, config->mapConfig, config->mapDataConfig, config->levelConfig, upgradeLevelsSpecified);
    FTEMan::getInstance()->registerGameFSM(*this);
    switchStateNow(std::make_shared<InGameState>(this));
    startExtra();

    // `startExtra` has dispatched LEVEL_BEGIN by now, so on the first run its listeners find these
    // managers null, while on a replay they exist already.
    customerMan = std::make_unique<CustomerMan>(this, *config, map->_customerOutRefList, map->_customerParent,
                                                map->_customerRefList);
    autoServeveMan = std::make_unique<AutoServeMan>(*this);
    smartMan = std::make_unique<SmartMan>(*this);
}

std::unique_ptr<LevelDataMan> GameFSM::createLevelDataMan(const GameFSMConfig& levelGameConfig) {
    return std::make_unique<LevelDataMan>(this, levelGameConfig);
}

// Shared by the first start and each replay, so a replay is counted as another entry and another
// try.
void GameFSM::startExtra() {
    const LevelConfig& level = *config->levelConfig;
    GameUtil::SetIsRetryLevel(false);
    trackFirstMarathonLevel(level);
    BMUtils::getInstance()->StartMiniGame(GameUtil::GetPageName(PageNumber::P001));
    map->inputInitFTEEvent(config->levelConfig);
    StorageMan::getInstance()->addLevelEnterTimes(level.levelId);
    storage().addMapTryTimes(level);
    dispatch<LEVEL_BEGIN>(this);
    BrightmoorHelper::Track(GameWorld::BMlevelStart, {int(BMUtils::getInstance()->GetBMLevelStartSource())});
    level.SendTovLevelEnter();
    engine::logError("---------------------levelStart");
}

void GameFSM::onEnter() {
    // The callback can come after the level is gone, so it holds a `Ref` and gives up if the
    // object no longer exists or has been disposed of.
    map->showLevelTarget([self = Ref(this)] {
        if (!self || self->disposed) return;
        GuiderMan::getInstance()->Init();
        if (self->map) self->map->checkUnlockAnim();
        self->inputFTEEvent(FTEEventType::StartLevel);
        dispatch<BACKGAME_ENBALE_EVENT>(true);
    });
}

void GameFSM::restart() {
    // Has to come before `levelDataMan->reset`, which reads the boosts in use for the coin
    // multiplier and the statistics. Applied later, a double-profit boost would leave the
    // multiplier at 1.
    BoostsMan::getInstance()->checkAndUsePreChooseBoosts();
    levelDataMan->reset();
    customerMan->clearDataBeforeRestart();
    customerMan->initView(map->_customerOutRefList, map->_customerParent, map->_customerRefList);
    map->reset();
    customerMan->reset();
    smartMan->reset();
    switchStateNow(std::make_shared<InGameState>(this));
    startExtra();
    autoServeveMan->reset();
    inGameTime = 0;
    buySecondChanceTimes = buyCustomerTimes = 0;
    isExtraGame = false;
    onEnter();
}

// The managers that are asked for may be gone already: the game also ends in the middle of a level.
void GameFSM::dispose(bool clearobject) {
    // The flag is raised before anything is torn down, so a second call, even one made from inside
    // this one, does nothing.
    if (std::exchange(disposed, true)) return;
    if (customerMan) customerMan->dispose();
    if (map) map->dispose(clearobject);
    if (const auto clock = Timer::getInstance()) clock->stop();
    if (const auto keeper = LogicZRImpl::getInstance()) keeper->clear();
    if (autoServeveMan) autoServeveMan->dispose();
}

void GameFSM::updateLogic(float dt) {
    if (smartMan) smartMan->update(dt);
    if (customerMan) customerMan->update(dt, false);
    if (map) map->update(dt);
    // Stands still once an extra is bought: after 90 seconds of play it stays at 90 until
    // `restart` clears both fields.
    if (!isExtraGame) inGameTime += dt;
}

void GameFSM::updateFinishedLogic(float dt) {
    if (customerMan) customerMan->update(dt, true);
}

bool GameFSM::isLevelEnded() const { return isInState(WinState::kName) || isInState(FailState::kName); }

void GameFSM::onLevelEnd() {
    // Several events can ask for the end, such as the last customer leaving and a fail rule
    // firing. Those that come while the result is calculated or after it is known are ignored, so
    // the level is not calculated again.
    if (!isInState(CalculateState::kName) && !isLevelEnded()) switchStateNow(std::make_shared<CalculateState>(this));
}

void GameFSM::finishGameStatistic(GameEndType endtype) {
    // Kept in a pointer of its own, since a restart gives `levelDataMan` a new statistics object;
    // the events below must still carry those of the run that ended.
    const std::shared_ptr<LevelStatisticsData> statistics = levelDataMan->_statisticData;
    if (statistics->ended) return;
    const LevelResult result = levelDataMan->generateLevelResult(levelDataMan->isSuccess());
    const int entries = StorageMan::getInstance()->getLevelEnterTimes(config->levelConfig->levelId);
    // `startExtra` has already counted this run, so an entry count of 1 means a win at the first
    // attempt.
    statistics->setLevelResult(entries, starsOf(endtype, result), result.isSuccess && entries == 1, result);
    dispatch<LEVEL_END>(this);  // first: a listener of the result may begin the next run
    dispatch<LEVEL_RESULT_SETTLED>(CInputEvent{.result = result, .statistic = statistics});
}

void GameFSM::inputFTEEvent(FTEEventType type, const engine::Any& param1, const engine::Any& param2) {
    if (map) map->inputFTEEvent(type, param1, param2);
}

void GameFSM::sendGameLog(const LevelStatisticsData& data) { LogicZRImpl::getInstance()->sendGameLog(data); }

}
