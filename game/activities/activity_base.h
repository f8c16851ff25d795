#pragma once
#include "game/activities/i_activity.h"

namespace zr {

/// What all kinds of activities share.
class ActivityBase : public IActivity {
public:
    int _activityId = -1, _localId = -1, _isHoliday = 0;
    std::string _instanceId = "-1", _activityName, _activityIslandName, _islandId, _mapId;

    int getActivityId() const override { return _activityId; }
    int getActivityLocalId() const override { return _localId; }
    std::string getActivityName() const override { return _activityName; }
    // TODO: the seconds from now to its effective end.
    int64_t getLeftTime() const override { return 0; }
    std::string getStorageKey() const override { return _instanceId; }
    int isHoliday() const override { return _isHoliday; }
    // TODO: open within its window, once the player has reached its level.
    bool isOpen() const override { return false; }

    std::string islandId() const override { return _islandId; }
    std::string getActivityIslandName() const override { return _activityIslandName; }
    bool isActivityIsland(const std::string& id) const override { return !id.empty() && islandId() == id; }
    bool isActivityMap(const std::string& id) const override { return !id.empty() && _mapId == id; }
    bool isMapDataAsCommon() const override { return false; }
    std::vector<std::shared_ptr<MapConfig>> mapViewConfigs() const override { return {}; }
    bool isActivityLevelEx(const std::string&) const override { return false; }
    std::string getLevelShortDisplayName(const LevelConfig&) const override { return ""; }
    std::string getLevelFullDisplayName(const LevelConfig&) const override { return ""; }
    bool havePrefixForLevelPanel() const override { return true; }

    void onLevelStart(const std::shared_ptr<GameFSM>&) override {}
    void onAbortGame(int) override {}
    void onJudgePink(const LevelConfig&, const LevelResult&) override {}
    void onLevelPassed(const LevelConfig&, const LevelResult&) override {}
    void onLevelFailed(const LevelConfig&, bool, const LevelResult&) override {}
    std::string getExitConfirmController(bool) const override { return ""; }

    bool shouldShowEntranceIcon() const override { return true; }
    bool isEntranceVisibleOnlyWhenOpen() const override { return true; }
    void SetIconShow() override {}
    bool playAnimation() override { return false; }
    bool checkPopupNotice() const override { return false; }
    bool ForceQuit() const override { return false; }
    bool autoPopup(Callback, const std::string&) override { return false; }
};

}
