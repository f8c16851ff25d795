#pragma once
#include "game/activities/activity_save.h"
#include "game/activities/i_activity.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

struct BeginnerActivity2ConfigTemlate;

/// What all kinds of activities share: who they are, when they are open, and how often their popup opens by itself.
/// Always held by a shared pointer.
class ActivityBase : public IActivity, public engine::Tracked, public std::enable_shared_from_this<ActivityBase> {
public:
    int _activityId = -1, _localId = -1, _isHoliday = 0;
    std::string _instanceId = "-1";  ///< key of its saved record
    std::string _storageKey, _activityName, _activityType, _activityIslandName, _islandId, _mapId;
    int64_t _beginTimeInUTCSeconds = -1, _endTimeInUTCSeconds = -1;
    int64_t _displayEndTimeUTCSeconds = -1;  ///< negative without a display phase
    int _duration = -1;                      ///< seconds, for a window that starts with the unlock
    int openLevel = -1;                      ///< must be passed first; negative for none
    std::vector<std::string> compatibleActivities;
    bool _needUnlock = false, _unlockAfterLevel = false, _isStashed = false, _isMapDataAsCommon = false;
    bool _hasEntranceControllerClicked = false, _hasAllActivitiesReady = false, useClientTime = false;
    std::vector<std::shared_ptr<MapConfig>> _mapViewConfigs;
    const EventConfigTemlate* _commonActivityConfig = nullptr;
    const BeginnerActivity2ConfigTemlate* _activityConfig = nullptr;

    // Its life
    void loadServerConfig(const ActivitySeverDataJson& serverConfigData) override;
    void loadLocalCommon(const EventConfigTemlate& eventConfig) override;
    /// Takes kind, name and gate from the record; returns false and leaves them alone when an event row gave them.
    bool loadLocalConfig(const ActivityDataJson& o) override;
    void setStashed(bool b) override { _isStashed = b; }
    virtual bool isStashed() const { return _isStashed; }
    void onInit() override {}
    void onStorageDataReady() override {}
    bool needUnlock() const override { return _needUnlock; }
    bool unlockAfterLevel() const override { return _unlockAfterLevel; }
    virtual void unlockAfterLevel(bool value) { _unlockAfterLevel = value; }
    void tryToUnlock(const std::string&) override {}
    bool hasAllActivitiesReady() const override { return _hasAllActivitiesReady; }
    void onAllActivitiesReady() override {}
    void onEnterIsland() override {}
    bool isActivityDone() const override { return false; }
    void onDestroy() override;  ///< ends its subscriptions; overrides call it

    // What it is
    int getActivityId() const override { return _activityId; }
    int getActivityLocalId() const override { return _localId; }
    std::string getActivityName() const override { return _activityName; }
    std::string getStorageKey() const override { return _instanceId; }
    virtual std::string getInstanceId() const { return _instanceId; }
    std::string idText() const;  ///< kind and variant as analytics name them: "10_7"
    int isHoliday() const override { return _isHoliday; }
    bool isCollectionActivity() const override { return false; }
    bool isEndlessActivity() const override { return false; }

    // Its time
    bool isOpen() override;
    bool isDisplay() const override;
    bool isProgressing() override { return isOpen() && !isDisplay(); }
    bool isAllLevelPassed() const override { return false; }
    virtual bool hasReachedLevel() const;
    int64_t getBeginUTCSeconds() const override { return _beginTimeInUTCSeconds; }
    virtual int64_t getEndUTCSeconds() const { return _endTimeInUTCSeconds; }
    virtual int64_t getDisplayEndUTCSeconds() const { return _displayEndTimeUTCSeconds; }
    virtual int64_t JudgeGetEndUTCSeconds() const;  ///< the end of the display phase, or else of play
    int64_t getLeftTime() const override;
    std::string getLeftTimeInStr() const override;

    // New players
    bool isBeginnerActivity() const override { return false; }
    bool isBeginnerVisible() const override { return false; }
    bool isAboutToUnlock() const override { return false; }
    std::string getUnlockTipShort() const override { return ""; }
    int64_t getFinishTime() const override { return 0; }

    // Its island, map and levels
    std::string islandId() const override { return _islandId; }
    std::string mapId() const override { return _mapId; }
    std::string getActivityIslandName() const override { return _activityIslandName; }
    bool isActivityIsland(const std::string& id) const override { return !id.empty() && islandId() == id; }
    bool isActivityMap(const std::string& id) const override { return !id.empty() && mapId() == id; }
    bool isMapDataAsCommon() const override { return _isMapDataAsCommon; }
    std::vector<std::shared_ptr<MapConfig>> mapViewConfigs() const override { return _mapViewConfigs; }
    bool isActivityLevel(const std::string& levelId) const override;
    bool isActivityLevelEx(const std::string&) const override { return false; }
    bool isPassedActivityLevel(const std::string&) const override { return false; }
    virtual std::shared_ptr<LevelConfig> findLevel() { return nullptr; }  ///< the level that it asks for next
    std::string getLevelShortDisplayName(const LevelConfig&) const override { return ""; }
    std::string getLevelFullDisplayName(const LevelConfig&) const override { return ""; }
    bool havePrefixForLevelPanel() const override { return true; }
    std::string getIconPic() const override { return ""; }
    std::string getIconPath() const override { return ""; }

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>&) override {}
    void onAbortGame(int) override {}
    void onJudgePink(const LevelConfig&, const LevelResult&) override {}
    void onLevelPassed(const LevelConfig&, const LevelResult&) override {}
    void onLevelFailed(const LevelConfig&, bool, const LevelResult&) override {}
    bool needExitConfirm(const std::string&, bool) override { return false; }
    std::string getExitConfirmController(bool) const override { return ""; }

    // The main page
    bool shouldShowEntranceIcon() const override { return true; }
    bool isEntranceVisibleOnlyWhenOpen() const override { return true; }
    void SetIconShow() override {}
    bool hasEntranceControllerClicked() const override { return _hasEntranceControllerClicked; }
    virtual void hasEntranceControllerClicked(bool value) { _hasEntranceControllerClicked = value; }
    void onEntranceControllerClicked() override {}
    bool playAnimation() override { return false; }
    bool checkPopupNotice() const override { return false; }
    bool ForceQuit() const override { return false; }
    bool autoPopup(Callback, const std::string&) override { return false; }
    virtual bool needShowNotice() const { return !isAllLevelPassed(); }
    virtual void showMain(bool /*visible*/) {}

    /// Opens the popup of class `Controller` when one is due, and returns whether it did. Its close callback moves the
    /// arrival chain on, unless it is given true.
    bool doNoticeOrMainPopup(const std::string& interval, const std::string& Controller, bool isMain,
                             const std::string& key, const std::string& path);
    /// Intervals: "life" (once for the kind), "activity" and "day" (once a local day), "login" (once a run).
    bool checkPopupInterval(const std::string& key, const std::string& interval) const;
    void recordPopup(const std::string& key, const std::string& interval);
    static std::string _getRecord(const std::string& key);

protected:
    /// Hears events of the bus until `onDestroy`, or until the activity itself is gone; by lambdas too.
    void subscribe(const Subscriptions& all);
    const ActivityDataJson* findSavedRecord() const;  ///< null when the save has none of this instance

private:
    std::string recordKey(const std::string& key, const std::string& interval) const;

    Subscriptions subscriptions_;
};

}
