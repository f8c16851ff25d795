/*
 * Settles a finished or aborted level with the rest of the game. `saveLevelResult` takes the
 * result through a fixed sequence: win counters, opening the next level, first-pass gems, coins,
 * the save entry and at last the listeners such as activities and the piggy bank. `abortGame` ends
 * a run early and returns to the island scene. The remaining methods are thin links to tasks,
 * achievements, guides and preferences, and the state itself lives in the managers that they call.
 */
#include "game/level/states/logic_zr_impl.h"

#include "game/activities/activity_man.h"
#include "game/level/states/game_fsm.h"
#include "game/levelentry/market.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

namespace {
// Where coins and gems came from, as the analytics number it
constexpr int kFromWin = 1, kFromLoss = 2, kFromDoubleProfit = 6;

// Raises the winning streak task, which `tellOfLoss` and `abortGame` reset. The energy cost of the
// level is credited through both `EnergyMan` calls with the same amount.
void countWin() {
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::PASS, 1);
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::CONTINUE_WIN, 1);
    const int entryCost = GameMan::getInstance()->levelCostEnergy;
    EnergyMan::getInstance()->addEnergyActual(entryCost);
    EnergyMan::getInstance()->addEnergy(entryCost);
    const MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig("1");
    // Wins count here only while market "1" has a config and is unlocked; a loss sets the count to
    // 0 in either case.
    if (market && market->IsUnlock()) ++GameWorld::getInstance()->successCount;
}

// Opening a level means storing a result of false for it. The check for an open level comes first
// because that write would otherwise replace the entry of a level already passed. Without progress
// data for the map nothing is written.
void openLevel(const std::string& mapId, int levelId) {
    const MapUpgradeData* progress = storage().getMapUpgradeData(mapId, true);
    if (progress && !progress->isLevelOpen(engine::toText(levelId)))
        storage().setLevelResultForMapUpgradeData(mapId, levelId, false);
}

void grantFirstPass(const LevelConfig& level) {
    // With the box visible and a must-play level, no gems are added or tracked here. The fragment
    // below is handled either way.
    const bool gemsWaitInTheBox = RoundsMan::getInstance()->isRewardBoxVisible() && level.isMustPlay();
    if (!gemsWaitInTheBox) {
        DunlinTrackHelper::SendReourceGetEvent(&level, CoinType::Diamond, ResourcesFromType::get_lv,
                                               level.bonusDiamond);
        // Added before the tracking call, which reads the balance afresh and so reports it with
        // the bonus included.
        DiamondMan::getInstance()->addDiamond(level.bonusDiamond);
        DiamondMan::getInstance()->setDiamondForLastLevel(level.bonusDiamond);
        BrightmoorHelper::Track(GameWorld::BMgetDiamond, {kFromWin, level.bonusDiamond,
                                                          GameDataManager::GetCoinNumberActual(CoinType::Diamond)});
    }
    if (level.unlockFragment > 0) {
        FragmentMan::getInstance()->setCollectingLevel(level.levelId);
        NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::FRAGMENT, 1);
    }
}

// Expects the coins to be credited already, since it reads the balance as the final one. With
// double profit in use the sum is split into two events: 100 coins and a balance of 500 give 50 at
// balance 450 under `source`, then 50 at balance 500 under `kFromDoubleProfit`.
void trackCoins(int coins, int source) {
    const int balance = GameDataManager::GetCoinNumberActual(CoinType::CoinType1);
    const int island = IslandMan::getInstance()->getCurrentIslandID();
    if (!BoostsMan::getInstance()->isBoostInUse(BoostType::DOUBLE_PROFIT))
        return BrightmoorHelper::Track(GameWorld::BMgetCoin, {source, coins, balance, island});
    const int half = coins / 2;
    BrightmoorHelper::Track(GameWorld::BMgetCoin, {source, half, balance - half, island});
    BrightmoorHelper::Track(GameWorld::BMgetCoin, {kFromDoubleProfit, half, balance, island});
}

/// A lost level pays its coins too.
void grantCoins(const LevelConfig& level, const LevelResult& result) {
    const auto coins = CoinMan::getInstance();
    DunlinTrackHelper::SendReourceGetEvent(&level, CoinType::CoinType1, ResourcesFromType::get_lv, result.rewardCoins);
    // Must come before `trackCoins`, which derives its reported balances from the state after the
    // payment.
    coins->addCoin(result.rewardCoins);
    coins->setCoinAndIslandIdForLastLevel(result.rewardCoins, Util::toId(coins->_mapToIsland(level.mapId)));
    trackCoins(result.rewardCoins, result.isSuccess ? kFromWin : kFromLoss);
    if (result.isSuccess) AdJustHelper::StarPassLv(level.displayId, LevelHelper::levelIdToSubIndex(level.levelId));
}

void refreshReplays(const std::string& wonLevelId) {
    const int id = Util::toId(wonLevelId);
    // Levels that are not 3-star levels take no part in replays.
    if (!IslandMan::is3StarLevel(id)) return;
    const bool wasReplay = IslandMan::getInstance()->finishReunlockLevel(wonLevelId);
    // The id of the won level is passed on when it was a replay, and 0 when it was not.
    IslandMan::getInstance()->checkRefreshReunlockLevel(Util::convertToMapId(wonLevelId), wasReplay ? id : 0);
}

void tellOfWin(const LevelConfig& level, const LevelResult& result) {
    PiggyBankMan::getInstance()->onLevelSuccess(&result, level);
    DunlinTrackHelper::GetLevelResult(&level, "success", &result);
    DunlinTrackHelper::LevelReSultUserSet(&level, "success");
    ActivityMan::getInstance()->onJudgePink(level, result);  // while the level still counts as a replay
    refreshReplays(level.levelId);
    // Told after the replays are refreshed, unlike `onJudgePink`, so activities see the new set
    // here.
    ActivityMan::getInstance()->onLevelPassed(level, result);
}

void tellOfLoss(const LevelConfig& level, const LevelResult& result) {
    ActivityMan::getInstance()->onJudgePink(level, result);
    ActivityMan::getInstance()->onLevelFailed(level, result);
    // Breaks the streak that `countWin` builds up.
    NewDailyTaskMan::getInstance()->resetTaskProgress(NewDailyTaskType::CONTINUE_WIN);
}
}

void LogicZRImpl::saveLevelResult(const std::string& mapId, const std::shared_ptr<LevelConfig>& levelConfig,
                                  const LevelResult& levelResult, int nextLevelId) {
    const LevelConfig& level = *levelConfig;
    // The level's origin map owns the progress if its id is above 0; otherwise the map given by
    // the caller does.
    const std::string& ownMapId = Util::toId(level.originMapId) > 0 ? level.originMapId : mapId;
    const auto map = ConfigMan::getInstance()->getMapCommonConfig(ownMapId);
    // Read before anything is stored. After the save below, a first win could no longer be told
    // from a repeated one, and the first-pass reward depends on that.
    const bool passedBefore = LevelHelper::isLevelPass(level.levelId);

    if (levelResult.isSuccess)
        countWin();
    else
        GameWorld::getInstance()->successCount = 0;
    // Success is not checked here: a positive id is opened after a loss too, so the caller decides
    // by passing -1.
    if (nextLevelId > 0) openLevel(ownMapId, nextLevelId);
    if (levelResult.isSuccess && !passedBefore) grantFirstPass(level);
    // Maps marked as activity maps pay no coins here. A map without a config counts as an ordinary
    // one and pays.
    if (levelResult.rewardCoins > 0 && !(map && map->activity)) grantCoins(level, levelResult);
    // A pass is never taken back: losing a level that was passed before still stores true, and
    // false is stored only if it has not been won yet.
    storage().setLevelResultForMapUpgradeData(ownMapId, Util::toId(level.levelId),
                                              passedBefore || levelResult.isSuccess);
    if (levelResult.isSuccess)
        tellOfWin(level, levelResult);
    else
        tellOfLoss(level, levelResult);
    // Saved last, so that progress made by the calls above is included.
    AchievementMan::getInstance()->save();
}

// Counts as a broken streak for the daily task, like a loss. The statistics are closed as
// `Interrupted` only if a state machine exists. The playing level id is emptied at the end, after
// the calls that still need `levelId`.
void LogicZRImpl::abortGame() {
    const auto flow = GameMan::getInstance();
    ActivityMan::getInstance()->onAbortGame(flow->levelId);
    NewDailyTaskMan::getInstance()->resetTaskProgress(NewDailyTaskType::CONTINUE_WIN);
    if (flow->fsm) flow->fsm->finishGameStatistic(GameEndType::Interrupted);
    flow->setTipGroup(flow->levelId);
    flow->switchToIslandScene();
    flow->lastLevelIsSuccess = flow->willStartNextLeveWhenUpgrade = false;
    flow->setPlayingLevelId("");
}

void LogicZRImpl::clear() {
    if (const auto tutorials = FTEMan::getInstance()) tutorials->clear();
}

void LogicZRImpl::incDropFailedCount() {
    // Failed drops are counted only until the guide step for discarding is finished; the count is
    // kept in the preferences.
    if (GuiderMan::getInstance()->isFinished(GuiderStep::TRIBLE_CLICK_DISCARD)) return;
    PlayerPrefsEx::SetInt("drop_fail_count", PlayerPrefsEx::GetInt("drop_fail_count") + 1);
}

void LogicZRImpl::incNewTaskProgress(NewDailyTaskType type, int delta) {
    NewDailyTaskMan::getInstance()->incTaskProgress(type, delta);
}

void LogicZRImpl::addAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2,
                                         int delta) {
    AchievementMan::getInstance()->addAchievementProgress(type, arg1, arg2, delta);
}

bool LogicZRImpl::isDynamicFoodWeight() const { return GameMan::getInstance()->isDynamicFoodWeight(); }
bool LogicZRImpl::isNewLikeMode() const { return GameMan::getInstance()->isNewLikeMode; }

// Stores the enter count of the level for `getFailCountBefore`, so it has to run before that value
// is wanted. Without progress data for the map the count is 0.
void LogicZRImpl::cacheFailCountBefore(const std::string& levelId) {
    const MapUpgradeData* progress = storage().getMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), true);
    // A reopened level has a count of its own, under its id with "1" appended: "120" is looked up
    // as "1201".
    const std::string key = LevelHelper::isLevelReopen(levelId) ? levelId + "1" : levelId;
    failCountBefore = progress ? progress->getLevelEnterTime(key) : 0;
}

}
