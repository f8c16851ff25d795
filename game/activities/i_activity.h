#pragma once
#include "game/prelude.h"

namespace zr {

class GameFSM;
class LevelConfig;
class MapConfig;
struct ActivityDataJson;
struct ActivitySeverDataJson;
struct EventConfigTemlate;
struct LevelResult;

/// A live activity as the rest of the game sees it. Times are Unix seconds.
class IActivity {
public:
    virtual ~IActivity() = default;

    // Its life, in the order of the manager's calls
    virtual void loadServerConfig(const ActivitySeverDataJson& serverConfigData) = 0;
    virtual void loadLocalCommon(const EventConfigTemlate& eventConfig) = 0;
    /// The manager hands over an empty record, and drops an activity that returns false.
    virtual bool loadLocalConfig(const ActivityDataJson& o) = 0;
    virtual void setStashed(bool b) = 0;
    virtual void onInit() = 0;
    virtual void onStorageDataReady() = 0;  ///< reads its saved record; called again with every new main page
    virtual bool needUnlock() const = 0;
    virtual bool unlockAfterLevel() const = 0;  ///< also asked to unlock right after a win
    virtual void tryToUnlock(const std::string& passedLevel) = 0;
    virtual bool hasAllActivitiesReady() const = 0;  ///< it wants `onAllActivitiesReady`
    virtual void onAllActivitiesReady() = 0;
    virtual void onEnterIsland() = 0;
    virtual bool isActivityDone() const = 0;  ///< it makes room for the next of its kind
    virtual void onDestroy() = 0;

    // What it is
    virtual int getActivityId() const = 0;       ///< an `ActivityId`
    virtual int getActivityLocalId() const = 0;  ///< the variant of that kind
    virtual std::string getActivityName() const = 0;
    virtual std::string getStorageKey() const = 0;
    virtual int isHoliday() const = 0;
    virtual bool isCollectionActivity() const = 0;
    virtual bool isEndlessActivity() const = 0;

    // Its time
    virtual bool isOpen() = 0;
    virtual bool isDisplay() const = 0;  ///< play is over, the results are still shown
    virtual bool isProgressing() = 0;    ///< open for play
    virtual bool isAllLevelPassed() const = 0;
    virtual int64_t getBeginUTCSeconds() const = 0;
    virtual int64_t getLeftTime() const = 0;  ///< seconds, never below 0
    virtual std::string getLeftTimeInStr() const = 0;

    // New players
    virtual bool isBeginnerActivity() const = 0;
    virtual bool isBeginnerVisible() const = 0;  ///< may open before the beginner activities are over
    virtual bool isAboutToUnlock() const = 0;
    virtual std::string getUnlockTipShort() const = 0;
    virtual int64_t getFinishTime() const = 0;

    // Its island, map and levels
    virtual std::string islandId() const = 0;
    virtual std::string mapId() const = 0;  ///< "" without a map of its own
    virtual std::string getActivityIslandName() const = 0;
    virtual bool isActivityIsland(const std::string& id) const = 0;
    virtual bool isActivityMap(const std::string& id) const = 0;
    virtual bool isMapDataAsCommon() const = 0;  ///< its progress is saved with the ordinary maps
    virtual std::vector<std::shared_ptr<MapConfig>> mapViewConfigs() const = 0;
    virtual bool isActivityLevel(const std::string& levelId) const = 0;    ///< the level is on its map
    virtual bool isActivityLevelEx(const std::string& levelId) const = 0;  ///< the level counts for it
    virtual bool isPassedActivityLevel(const std::string& levelId) const = 0;
    virtual std::string getLevelShortDisplayName(const LevelConfig& level) const = 0;  ///< "" when it has none
    virtual std::string getLevelFullDisplayName(const LevelConfig& level) const = 0;
    virtual bool havePrefixForLevelPanel() const = 0;
    virtual std::string getIconPic() const = 0;   ///< sprite of its tag on a level's popups; "" for no tag
    virtual std::string getIconPath() const = 0;  ///< atlas of that sprite

    // A level
    virtual void onLevelStart(const std::shared_ptr<GameFSM>& fsm) = 0;
    virtual void onAbortGame(int levelId) = 0;
    virtual void onJudgePink(const LevelConfig& level, const LevelResult& result) = 0;
    virtual void onLevelPassed(const LevelConfig& level, const LevelResult& result) = 0;
    virtual void onLevelFailed(const LevelConfig& level, bool keepProgress, const LevelResult& result) = 0;
    virtual bool needExitConfirm(const std::string& levelId, bool isAbortGame) = 0;
    virtual std::string getExitConfirmController(bool isAbortGame) const = 0;  ///< class of the popup that asks

    // The main page
    virtual bool shouldShowEntranceIcon() const = 0;
    virtual bool isEntranceVisibleOnlyWhenOpen() const = 0;
    virtual void SetIconShow() = 0;
    virtual bool hasEntranceControllerClicked() const = 0;  ///< it handles taps on its icon itself
    virtual void onEntranceControllerClicked() = 0;
    virtual bool playAnimation() = 0;           ///< on its icon; false when there is nothing to play
    virtual bool checkPopupNotice() const = 0;  ///< it has something to hand out
    virtual bool ForceQuit() const = 0;         ///< the game was closed in one of its levels
    /// True when it opens a popup, which moves the arrival chain on.
    virtual bool autoPopup(Callback callback, const std::string& type) = 0;
};

}
