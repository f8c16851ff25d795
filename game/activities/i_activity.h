#pragma once
#include "game/prelude.h"

namespace zr {

class GameFSM;
class LevelConfig;
class MapConfig;
struct LevelResult;

/// A live activity as the rest of the game sees it.
class IActivity {
public:
    virtual ~IActivity() = default;

    // What it is
    virtual int getActivityId() const = 0;       ///< an `ActivityId`
    virtual int getActivityLocalId() const = 0;  ///< the variant of that kind
    virtual std::string getActivityName() const = 0;
    virtual std::string getStorageKey() const = 0;
    virtual int isHoliday() const = 0;
    virtual bool isOpen() const = 0;
    virtual int64_t getLeftTime() const = 0;  ///< seconds, never below 0

    // Its island, map and levels
    virtual std::string islandId() const = 0;
    virtual std::string getActivityIslandName() const = 0;
    virtual bool isActivityIsland(const std::string& id) const = 0;
    virtual bool isActivityMap(const std::string& id) const = 0;
    virtual bool isMapDataAsCommon() const = 0;  ///< its progress is saved with the ordinary maps
    virtual std::vector<std::shared_ptr<MapConfig>> mapViewConfigs() const = 0;
    virtual bool isActivityLevelEx(const std::string& levelId) const = 0;
    virtual std::string getLevelShortDisplayName(const LevelConfig& level) const = 0;  ///< "" when it has none
    virtual std::string getLevelFullDisplayName(const LevelConfig& level) const = 0;
    virtual bool havePrefixForLevelPanel() const = 0;

    // A level
    virtual void onLevelStart(const std::shared_ptr<GameFSM>& fsm) = 0;
    virtual void onAbortGame(int levelId) = 0;
    virtual void onJudgePink(const LevelConfig& level, const LevelResult& result) = 0;
    virtual void onLevelPassed(const LevelConfig& level, const LevelResult& result) = 0;
    virtual void onLevelFailed(const LevelConfig& level, bool keepProgress, const LevelResult& result) = 0;
    virtual std::string getExitConfirmController(bool isAbortGame) const = 0;  ///< class of the popup that asks

    // The main page
    virtual bool shouldShowEntranceIcon() const = 0;
    virtual bool isEntranceVisibleOnlyWhenOpen() const = 0;
    virtual void SetIconShow() = 0;
    virtual bool playAnimation() = 0;           ///< on its icon; false when there is nothing to play
    virtual bool checkPopupNotice() const = 0;  ///< it has something to hand out
    virtual bool ForceQuit() const = 0;         ///< the game was closed in one of its levels
    /// True when it opens a popup, which moves the arrival chain on.
    virtual bool autoPopup(Callback callback, const std::string& type) = 0;
};

}
