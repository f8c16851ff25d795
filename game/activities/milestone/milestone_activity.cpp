#include "game/activities/milestone/milestone_activity.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/level/states/game_fsm.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

bool MilestoneActivity::isOpen() { return (ActivityBase::isOpen() && !isAllLevelPassed()) || isOnItsIsland(); }

bool MilestoneActivity::isOnItsIsland() const {
    return isActivityIsland(engine::toText(IslandMan::getInstance()->getCurrentIslandID()));
}

// Levels

int MilestoneActivity::mapNumber() const { return _mapId.empty() ? -1 : Util::toId(_mapId); }

int MilestoneActivity::toProgressIndex(int levelId) const {
    const int position = getLevelDisplayIndex(levelId) % kGroupSize;
    return position == 0 ? kGroupSize : position;
}

int MilestoneActivity::getMilestoneStartDisplayId(int levelId) const {
    return getLevelDisplayIndex(levelId) - toProgressIndex(levelId);
}

std::string MilestoneActivity::getLevelShortDisplayName(const LevelConfig& level) const {
    return engine::toText(level.displayId);
}

std::string MilestoneActivity::getLevelFullDisplayName(const LevelConfig& level) const {
    return getLevelShortDisplayName(level);
}

std::vector<std::shared_ptr<LevelConfig>> MilestoneActivity::getAllLevelCfgsInIsland() const {
    std::vector<std::shared_ptr<LevelConfig>> levels;
    for (const auto& branch : branches)
        for (const Milestone& milestone : branch)
            for (int id = milestone.startLevel; id <= milestone.endLevel; id = getNext(id))
                if (auto level = IslandMan::getInstance()->getLevelConfig(id)) levels.push_back(std::move(level));
    return levels;
}

bool MilestoneActivity::isActivityLevelEx(const std::string& levelId) const {
    return getOwnedMilestone(Util::toId(levelId)) != nullptr;
}

// Milestones

std::optional<MilestoneLocation> MilestoneActivity::getBranchLocation(int mId) const {
    int branch = 0;
    for (const auto& milestones : branches) {
        if (mId <= std::ssize(milestones)) return MilestoneLocation{branch, mId - 1};
        mId -= int(milestones.size());
        ++branch;
    }
    return std::nullopt;
}

const Milestone* MilestoneActivity::getMilestoneById(int mId) const {
    const auto place = getBranchLocation(mId);
    return place && place->index >= 0 ? &branches[size_t(place->branch)][size_t(place->index)] : nullptr;
}

const Milestone* MilestoneActivity::findMilestone(const std::function<bool(const Milestone&)>& fits) const {
    for (const auto& branch : branches)
        for (const Milestone& milestone : branch)
            if (fits(milestone)) return &milestone;
    return nullptr;
}

const Milestone* MilestoneActivity::getOwnedMilestone(int levelId) const {
    return findMilestone([=](const Milestone& one) { return one.startLevel <= levelId && levelId <= one.endLevel; });
}

const Milestone* MilestoneActivity::findUnclaimedMilestone() const {
    return findMilestone([this](const Milestone& one) { return canClaimReward(one); });
}

bool MilestoneActivity::isMileRewardClaimed(int mId) const {
    const auto place = getBranchLocation(mId);
    return place && claimedCountOfBranches.get(place->branch) > place->index;
}

bool MilestoneActivity::canClaimReward(const Milestone& milestone) const {
    return LevelHelper::isLevelPass(engine::toText(milestone.endLevel)) && !isMileRewardClaimed(milestone.id);
}

bool MilestoneActivity::isMilestoneUnlocked(int mId) const {
    const auto place = getBranchLocation(mId);
    if (!place) return false;
    if (place->index == 0) return isBranchUnlocked(place->branch);
    return claimedCountOfBranches.get(place->branch) >= place->index;
}

bool MilestoneActivity::isBranchUnlocked(int b) const {
    if (b == 0) return true;
    if (b < 0 || b >= std::ssize(branches) || branches[size_t(b)].empty()) return false;
    return std::ranges::any_of(branches[size_t(b)].front().precondition,
                               [this](int id) { return isMileRewardClaimed(id); });
}

int MilestoneActivity::getMilestoneCount() const {
    int count = 0;
    for (const auto& branch : branches) count += int(branch.size());
    return count;
}

int MilestoneActivity::getPassedMilestoneCount() const {
    int count = 0;
    for (const auto& [branch, claimed] : claimedCountOfBranches) count += claimed;
    return count;
}

void MilestoneActivity::finishMilestone(const Milestone* milestone) {
    if (!milestone || !canClaimReward(*milestone))
        return engine::logError("milestone activity: cannot find unclaimed milestone");
    if (const auto place = getBranchLocation(milestone->id))
        ++claimedCountOfBranches[place->branch];
    else
        engine::logError("milestone activity: location error");
    flushStorage();
    onMilestoneFinish(milestone->id);
}

void MilestoneActivity::checkAutoFinishMilestone() {
    const Milestone* milestone = findUnclaimedMilestone();
    if (milestone && !milestone->reward) finishMilestone(milestone);
}

void MilestoneActivity::onMilestoneFinish(int mId) {
    if (!getBranchLocation(mId)) return;
    for (size_t b = 0; b < branches.size(); ++b)
        if (!branches[b].empty() && std::ranges::count(branches[b].front().precondition, mId) > 0)
            startBranch(int(b), branches[b].front());
}

void MilestoneActivity::startBranch(int, const Milestone& milestone) {
    if (milestone.startLevel != 0 && !MapHelper::isActivityLevelOpen(engine::toText(milestone.startLevel), _instanceId))
        storage().setLevelResultForActivityMap(_instanceId, milestone.startLevel, false);
}

void MilestoneActivity::rollbackProgress(const Milestone& milestone) {
    constexpr int kClosed = -1;
    MapUpgradeData* map = storage().getActivityMapUpgradeData(_instanceId);
    if (!map) return;
    for (int id = getNext(milestone.startLevel); id <= milestone.endLevel; id = getNext(id)) {
        const auto slot = size_t(LevelHelper::levelIdToIndex(engine::toText(id)));
        if (slot < map->levelProgress.size()) map->levelProgress[slot] = kClosed;
    }
    storage().setLevelResultForActivityMap(_instanceId, milestone.startLevel, false);
}

// A level

void MilestoneActivity::onLevelStart(const std::shared_ptr<GameFSM>& fsm) {
    if (fsm && fsm->getLevelConfig()) playingLevel = Util::toId(fsm->getLevelConfig()->levelId);
    flushStorage();
}

void MilestoneActivity::onLevelPassed(const LevelConfig&, const LevelResult&) {
    playingLevel = 0;
    checkAutoFinishMilestone();
    flushStorage();
}

void MilestoneActivity::onLevelFailed(const LevelConfig& level, bool keepProgress, const LevelResult&) {
    if (!keepProgress && !_noRollback && isActivityMap(level.originMapId)) {
        const int levelId = Util::toId(level.levelId), position = toProgressIndex(levelId);
        if (position == 2 || position == 3) storage().addRollbackLevel23FailCount();
        if (const Milestone* milestone = getOwnedMilestone(levelId)) rollbackProgress(*milestone);
    }
    playingLevel = 0;
    flushStorage();
}

bool MilestoneActivity::needExitConfirm(const std::string& levelId, bool) {
    return isActivityLevel(levelId) && isOnItsIsland();
}

// The saved record

void MilestoneActivity::onStorageDataReady() {
    _storageReady = true;
    loadStorageData();
    if (!branches.empty() && !branches.front().empty()) startBranch(0, branches.front().front());
    onMilestoneFinish(0);
    if (isCheckRealMapId()) checkAndChooseMapId();
}

void MilestoneActivity::loadStorageData() {
    const auto* saved = findSavedRecord();
    unmarshal(saved ? *saved : MilestoneActivityDataJson());
}

void MilestoneActivity::unmarshal(const MilestoneActivityDataJson& record) {
    claimedCountOfBranches = record.claimed2;
    if (claimedCountOfBranches.empty())
        for (int b = 0; b < std::ssize(branches); ++b) claimedCountOfBranches.set(b, 0);
    playingLevel = record.playingLevel;
    realMapId = record.realMapId;
}

void MilestoneActivity::flushStorage() const {
    if (!_storageReady || isStashed()) return;
    MilestoneActivityDataJson record;
    record.claimed2 = claimedCountOfBranches;
    record.playingLevel = playingLevel;
    record.realMapId = realMapId;
    storage().setActivityData(_instanceId, record);
}

// Which map is played

void MilestoneActivity::checkAndChooseMapId() {
    if (realMapId == 0) {
        const MapUpgradeData* map = storage().getActivityMapUpgradeData(_instanceId);
        if (map && !map->levelEnterTime.empty()) {
            realMapId = mapNumber();
        } else {
            chooseMapId();
            flushStorage();
        }
    }
    if (realMapId != mapNumber()) refreshLevelId();
}

void MilestoneActivity::chooseMapId() { realMapId = alterMapId != -1 && isPlayerNearMap() ? alterMapId : mapNumber(); }

bool MilestoneActivity::isPlayerNearMap() const {
    const auto range = engine::split(mapOrderRange, ",");
    if (range.size() < 2) return false;
    const auto map = ConfigMan::getInstance()->loadMapDataConfig(_mapId);
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    if (!map || map->levelConfigs.empty() || !round) return false;
    const auto& order = ConfigMan::getInstance()->mapIdOrders;
    const auto kitchen = std::ranges::find(order, map->levelConfigs.front()->mapId);
    const auto player = std::ranges::find(order, round->mapId);
    if (kitchen == order.end() || player == order.end()) return false;
    return Util::toId(range[0]) <= player - kitchen && player - kitchen <= Util::toId(range[1]);
}

/// Moves the activity and all its milestones to `realMapId`.
void MilestoneActivity::refreshLevelId() {
    for (auto& branch : branches)
        for (Milestone& milestone : branch)
            for (int* level : {&milestone.startLevel, &milestone.endLevel})
                *level = toLevelIdByMap(getLevelDisplayIndex(*level), realMapId);
    _mapId = engine::toText(realMapId);
}

}
