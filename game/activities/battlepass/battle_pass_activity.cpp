/*
 * Runs the battle pass: notices when it opens, answers questions on stages and rewards, times the
 * double points and saves its state. isOpen compares the calendar with `isOpening` and, on a
 * change, calls onOpenChanged, which refreshes the level and may start double points. Round events
 * lead to the same refresh. The state lives in members, which marshal copies into one record and
 * flushStorage stores under `_instanceId`.
 */
#include "game/activities/battlepass/battle_pass_activity.h"

#include "game/config/config_man.h"
#include "game/config/tables/activities.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"

namespace zr {

void BattlePassActivity::onInit() {
    subscribe({on<ROUND_REFRESHED>(this, &BattlePassActivity::onRoundRefreshed)});
    subscribe({on<CHEF_CHALLENGE_UNLOCK>([this] {
        // With `playing` above 0 the event is dropped, not put off.
        if (playing <= 0) onRoundRefreshed();
    })});
    _instanceId = "BattlePass";
}

bool BattlePassActivity::isOpen() {
    // While `unlock` is 0 the pass counts as closed, whatever the calendar says.
    const bool open = unlock != 0 && ActivityBase::isOpen();
    // Nothing announces that the calendar window opens: the pass learns of it when it is asked.
    if (open != isOpening) onOpenChanged(open);
    return open;
}

void BattlePassActivity::onOpenChanged(bool open) {
    // Set any later, a nested `isOpen` would see the same change again and recurse without end.
    isOpening = open;  // first: what follows asks `isOpen` again
    if (unlock == 0) return;
    refreshLevel();
    checkOpenedDoubleTime();
}

void BattlePassActivity::tryToUnlock(const std::string&) {
    if (unlock == 0 && isOpen()) findLevel();
}

bool BattlePassActivity::canUnlock() {
    if (isOpen()) findLevel();
    return false;
}

void BattlePassActivity::onRoundRefreshed() {
    const bool wasLocked = unlock == 0;
    tryToUnlock("");
    if (wasLocked && unlock == 1)
        RoundsMan::getInstance()->setAfterUnlock([](const Callback& goOn) {
            if (goOn) goOn();
        });
    refreshLevel();
}

// Stages and rewards

const BattlePassActivity::StageRow* BattlePassActivity::getStageConfig(int level) const {
    const auto found = std::ranges::find(stageList, level, &StageRow::level);
    return found == stageList.end() ? nullptr : *found;
}

int BattlePassActivity::getScoreForNextLevel(int level) const {
    const StageRow* row = getStageConfig(level);
    // The row of the last stage holds -1, so a caller can get that as well as the 0 for an unknown
    // level.
    return row ? row->pointToNextLevel : 0;
}

int BattlePassActivity::getMaxStage() {
    // A result of 0 does not count as cached, so a stage list that is filled later is still
    // searched. The row with -1 points to go marks the last stage.
    if (maxStage > 0) return maxStage;
    const auto last = std::ranges::find(stageList, -1, &StageRow::pointToNextLevel);
    maxStage = last == stageList.end() ? 0 : (*last)->level;
    return maxStage;
}

bool BattlePassActivity::canClaimReward(int index, bool isPass, int reachedStage) const {
    const StageRow* row = getStageConfig(index);
    // Free rewards need no pass. For index 3 a reached stage of 3 is enough, while 2 is not.
    if (reachedStage < index || !row || (isPass && !haveBattlePass())) return false;
    return !(isPass ? row->passReward : row->freeReward).empty() && !getRewardClaimed(index, isPass);
}

bool BattlePassActivity::getRewardClaimed(int index, bool isPass) const {
    const auto& claimed = isPass ? passRewardClaimState : freeRewardClaimState;
    // Flags are indexed by the level itself, and a list too short to hold it means not claimed.
    return index >= 0 && index < std::ssize(claimed) && claimed[size_t(index)];
}

const std::string& BattlePassActivity::getPointName() {
    if (pointName.empty())
        if (const auto point = RewardsMan::getInstance()->getRewardCfg(engine::toText(pointId)))
            pointName = point->title;
    return pointName;
}

// The pass

int BattlePassActivity::getItemId() const { return benefitConfig ? std::max(benefitConfig->itemId, 0) : 0; }
// Without `benefitConfig` these getters answer with 0 or an empty text, so the pass adds nothing.
int BattlePassActivity::getExtraEnergyLimit() const { return benefitConfig ? benefitConfig->energyUpperNum : 0; }
int BattlePassActivity::getBattlePassShopId() const { return benefitConfig ? benefitConfig->shopId : 0; }
std::string BattlePassActivity::getExtraBonus() const { return benefitConfig ? benefitConfig->bonus : ""; }

// Double points

bool BattlePassActivity::mayHaveDoublePoints() {
    return isProgressing() && doublePointsTime != kNoDoublePoints && !isOnLastStage();
}

void BattlePassActivity::checkOpenedDoubleTime() {
    // An end other than 0 means that the window was set before, so it is not restarted or
    // extended.
    if (!mayHaveDoublePoints() || endTimeDouble != 0) return;
    beginTimeDouble = GameUtil::GetTimeStampL();
    // Cut off at the activity's own end: opened at 1000 with 3600 to run and the activity ending
    // at 3000, double points stop at 3000.
    endTimeDouble = std::min(_endTimeInUTCSeconds, beginTimeDouble + doublePointsTime);
    flushStorage();
}

bool BattlePassActivity::getIsOpenDoublePoints() {
    const int64_t now = GameUtil::GetTimeStampL();
    // At `endTimeDouble` itself the time is over, and an unset window from 0 to 0 does not count
    // as open.
    return mayHaveDoublePoints() && beginTimeDouble <= now && now < endTimeDouble;
}

// Levels

void BattlePassActivity::refreshLevel() {
    // Cleared even when no search follows, so a closed pass keeps no old level. The event below is
    // sent either way.
    nextLevelIsland = recommendState = nextLevel = 0;
    if (isProgressing() && actPassed == 0) findLevel();
    dispatch<SKINNED_LEVEL_ENTRANCE_REFRESHED>();
}

std::shared_ptr<LevelConfig> BattlePassActivity::findLevel() {
    if (const auto round = RoundsMan::getInstance()->getCurrentRoundConfig()) {
        ConfigMan::getInstance()->loadIslandLevelConfigsByIslands({round->islandId});
        ConfigMan::getInstance()->loadMapDataConfig(round->mapId);
    }
    recommendState = 0;
    return nullptr;
}

void BattlePassActivity::clickToPlayForMainController() {
    if (nextLevelIsland == IslandMan::getInstance()->getCurrentIslandID()) recommend();
}

// Saving

void BattlePassActivity::setLastTimePopBuy(int64_t nTime) {
    lastTimePopBuy = nTime;
    flushStorage();
}

void BattlePassActivity::setLastOpenStageAndScore(int shownStage, int shownScore) {
    if (lastOpenStage == shownStage && lastOpenScore == shownScore) return;
    lastOpenStage = shownStage;
    lastOpenScore = shownScore;
    flushStorage();
}

void BattlePassActivity::setMainUIOpend() {
    // The exchange sets the flag and hands back the old value, so only the first call writes to
    // storage.
    if (std::exchange(mainOpened, 1) != 1) flushStorage();
}

// The stored record is replaced as a whole, so a member left out here falls back to its default in
// the save. A new member that must be saved needs its own line.
ActivityDataJson BattlePassActivity::marshal() const {
    ActivityDataJson record;
    record.unlock = unlock;
    record.actPassed = actPassed;
    record.playing = playing;
    record.currentLevelTryTime = currentLevelTryTime;
    record.stage = stage;
    record.score = score;
    record.totalScore = totalScore;
    record.lastOpenStage = lastOpenStage;
    record.lastOpenScore = lastOpenScore;
    record.freeRewardClaimState = freeRewardClaimState;
    record.passRewardClaimState = passRewardClaimState;
    record.passCount = passCount;
    record.lastTimePopBuy = lastTimePopBuy;
    record.mainOpened = mainOpened;
    record.beginTimeDouble = beginTimeDouble;
    record.endTimeDouble = endTimeDouble;
    record.popedDoublePoints = popedDoublePoints;
    return record;
}

void BattlePassActivity::flushStorage() const { storage().setActivityData(_instanceId, marshal()); }

}
