#pragma once
#include "game/activities/activity_base.h"
#include "game/activities/shared/activity_reward.h"
#include "game/state/analytics_names.h"

namespace zr {

/// A run of levels that ends in a reward box.
struct Milestone {
    int id = 0;  ///< from 1, over all branches
    int levelId = 0, startLevel = 0, endLevel = 0;
    std::vector<int> precondition;  ///< of a branch's first milestone: claiming one of these opens the branch
    int boxAvatar = 0, hiddenBeforeUnlock = 0;
    std::optional<ActivityReward> reward;
    int extraReward = 0, AvatarReward = 0;
};

struct MilestoneLocation {
    int branch = 0, index = 0;
    bool operator==(const MilestoneLocation&) const = default;
};

struct MilestoneJson {
    int extraReward = -1, AvatarReward = -1;
};
struct ExtraRewardCfg {};

/// An activity on a map of its own, whose levels are divided into milestones. A lost level takes the player back to the
/// start of its milestone. Whoever creates it sets `_mapId` and fills `branches`.
class MilestoneActivity : public ActivityBase {
public:
    static constexpr int kGroupSize = 5;

    std::vector<std::vector<Milestone>> branches;
    DictionaryEx<int, int> claimedCountOfBranches;  ///< a branch is claimed from its start, without gaps
    bool hasBranches = true, isMilestoneActivity = true, _noRollback = false, is_claiming_reward = false;
    std::string itemChangeReason = ItemChangeReason::EVENT_REWARD;
    int playingLevel = 0;
    int realMapId = 0;          ///< the map that is played; 0 until it is chosen
    int alterMapId = -1;        ///< played in place of `_mapId` by a player whose own map is too close to that one
    std::string mapOrderRange;  ///< "-1,2": those maps, by their place in the world's order relative to `_mapId`

    void onInit() override { itemChangeReason = ItemChangeReason::EVENT_REWARD; }
    void onStorageDataReady() override;
    bool isOpen() override;  ///< also for as long as the player is on its island
    bool isDisplay() const override { return false; }
    bool isBeginnerVisible() const override { return true; }
    bool isAllLevelPassed() const override { return getPassedMilestoneCount() >= getMilestoneCount(); }
    virtual bool isCheckRealMapId() const { return false; }

    // Levels are numbered from 1 and come in groups of five
    int toLevelId(int index) const { return toLevelIdByMap(index, mapNumber()); }
    static int toLevelIdByMap(int index, int mapId) { return mapId * 1000 + index * 10 + 1; }
    int getLevelDisplayIndex(int levelId) const { return (levelId - toLevelId(0)) / 10; }
    int toProgressIndex(int levelId) const;             ///< its place in its group, 1 to 5
    int getMilestoneStartDisplayId(int levelId) const;  ///< the number before the first of its group
    static int getNext(int levelId) { return levelId + 10; }
    std::string getLevelShortDisplayName(const LevelConfig& level) const override;
    std::string getLevelFullDisplayName(const LevelConfig& level) const override;
    std::vector<std::shared_ptr<LevelConfig>> getAllLevelCfgsInIsland() const;
    bool isActivityLevelEx(const std::string& levelId) const override;

    // Milestones; what is not found is null
    std::optional<MilestoneLocation> getBranchLocation(int mId) const;
    const Milestone* getMilestoneById(int mId) const;
    const Milestone* getOwnedMilestone(int levelId) const;
    const Milestone* findUnclaimedMilestone() const;
    bool isMileRewardClaimed(int mId) const;
    bool canClaimReward(const Milestone& milestone) const;
    bool isMilestoneUnlocked(int mId) const;
    bool isBranchUnlocked(int b) const;
    int getMilestoneCount() const;
    int getPassedMilestoneCount() const;
    void finishMilestone(const Milestone* milestone);
    void checkAutoFinishMilestone();  ///< one without a reward needs no claim
    void onMilestoneFinish(int mId);
    void startBranch(int index, const Milestone& milestone);
    void rollbackProgress(const Milestone& milestone);

    // Its views
    bool isClaimingReward() const { return is_claiming_reward; }
    void tryPopClaimRewardDlg(const Milestone&) { is_claiming_reward = true; }
    std::string getExitConfirmCCB() const { return "ui/activity_ui/rollback_opt/rollback_level_exit_confirm.ccbi"; }
    std::string getRewardBoxCCB() const { return ""; }
    std::string getFinalRewardBoxCCB() const { return ""; }
    bool hideBoxForLevelStart() const { return false; }

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm) override;
    void onLevelPassed(const LevelConfig& level, const LevelResult& result) override;
    void onLevelFailed(const LevelConfig& level, bool keepProgress, const LevelResult& result) override;
    bool needExitConfirm(const std::string& levelId, bool isAbortGame) override;
    std::string getExitConfirmController(bool) const override { return "RollbackExitConfirmController"; }

    void flushStorage() const;

private:
    int mapNumber() const;  ///< -1 without a map
    bool isOnItsIsland() const;
    const Milestone* findMilestone(const std::function<bool(const Milestone&)>& fits) const;
    void loadStorageData();
    void unmarshal(const MilestoneActivityDataJson& record);
    void checkAndChooseMapId();
    void chooseMapId();
    bool isPlayerNearMap() const;
    void refreshLevelId();

    bool _storageReady = false;
};

}
