#pragma once
#include "game/config/world_config.h"
#include "game/foundation/singletons.h"

namespace zr {

/// The rounds: runs of levels, each closed by a box that opens with enough fragments and leads to the next round.
class RoundsMan : public ZRMonoSingleton<RoundsMan, endsWithSave(42)> {
public:
    using Round = std::shared_ptr<RoundConfig>;
    std::vector<Round> roundConfigList;
    engine::OrderedMap<std::string, Round> roundConfigMap;  ///< by id

    int getCurrentRoundId() const;
    Round getCurrentRoundConfig() const { return getRoundConfig(getCurrentRoundId()); }
    Round getNextRoundConfig() const;                        ///< none in the last round
    Round getRoundConfig(int roundId) const;                 ///< the last round for an unknown id
    Round getRoundConfig(const std::string& levelId) const;  ///< of a level; none for a level outside
    bool isLevelRoundUnlocked(const std::string& levelId) const;
    int getRoundLastLevel(const std::string& roundId) const;  ///< -1 for an unknown round
    bool isNextRoundFirstLevel(const std::string& levelId) const;
    /// The first star of each slot of a round, then the first level of the round after the current one; "" when there
    /// is none.
    std::vector<std::string> GetLevelByRound(int round) const;
    std::vector<std::string> GetLevelsIDByRound(int maxround) const;

    // The box
    bool hasEnoughFragments() const;
    bool isRewardBoxVisible() const;
    void claimBox();
    int getDiamondSum() const;  ///< gems in it
    /// With enough fragments the box opens. An entrance of a map asks with its id and always gets "no".
    bool tryToUnlockFragment(const std::string& mapId, bool notFindLatest = false);

    /// What the main page does after a round was opened; it goes on by calling what it is given.
    void setAfterUnlock(std::function<void(Callback)> hook) { afterUnlock = std::move(hook); }
    void runAfterUnlock();

    // Maps and islands
    int GetmapStartRound(int mapId) const;
    int getTotalFragmentCount(int mapId) const;
    int getObtainTotalFragmentCount(int mapId) const;
    int getIslandNeedFragmentCount(const std::string& islandId) const;
    Round getLastConfigOfIsland(const std::string& islandId) const;
    int getFirstMapId(const std::string& islandId) const;  ///< -1 when the island has no round
    bool isIslandLeveledUp(const std::string& islandId) const;
    void doIslandLevelUp(const std::string& islandId);
    // Maps and islands have no levels of their own
    bool canLevelUp(const std::string& /*mapId*/) const { return false; }
    bool canIslandLevelUp(const std::string& /*islandId*/) const { return false; }
    bool isFirstRoundOfMap(int /*roundId*/) const { return false; }

    const std::string& getRewardCutdownGroup() const { return _rewardCutdownGroup; }
    void setRewardCutdownGroup(const std::string& group) { _rewardCutdownGroup = group; }

protected:
    void Initialize() override { reloadData(); }

private:
    void reloadData();
    void appendSlots(std::vector<std::string>& levels, const RoundConfig& round) const;
    std::string firstLevelAfterCurrent() const;
    std::string _rewardCutdownGroup = "b";
    std::function<void(Callback)> afterUnlock;
};

/// The fragments of the current round: levels that carry one, and those that were passed.
class FragmentMan : public ZRMonoSingleton<FragmentMan, endsWithSave(5)> {
public:
    std::string collectingLevel;  ///< the level whose fragment is on its way; "" for none

    void setCollectingLevel(const std::string& levelId) { collectingLevel = levelId; }
    const std::string& getCollectingLevel() const { return collectingLevel; }
    void updateFragmentCount();
    int getFragmentCount() const { return cacheFragmentCount; }
    int getGrandTotalFragmentCount() const;      ///< collected in all rounds
    int getTotalFragmentCount() const;           ///< needed in the rounds 1 to the current one
    int getTotalFragmentCount(int mapId) const;  ///< needed to reach the map
    int getIslandTotalFragmentCount(const IslandConfig& island) const;
    int getObtainIslandTotalFragmentCount(const IslandConfig& island) const;
    bool hasCollectedAllOfIsland(int islandId) const;
    int getTotalFragment() const;

protected:
    void Initialize() override { updateFragmentCount(); }

private:
    int cacheFragmentCount = -1, cacheRoundId = -1;
    std::vector<std::string> cacheFragLevels;
};

}
