#pragma once
#include "game/foundation/singletons.h"
#include "game/state/events/timer.h"

namespace zr {

class GameFSM;
class GameFSMConfig;
class Map;
class MarketUIView;
class Robot2Man;
enum class ELevelFailedType;
struct LevelStatisticsData_boosts;

/// What surrounds the running level.
struct GameEnvironment {
    Ref<Timer> timer;
};

/// Leads into a level and out of it: checks and spends the energy, starts and drives the level's state machine, and
/// brings the player back to the main page.
class GameMan : public ZRMonoSingleton<GameMan, endsWithSave(22)>, public UpdateHandler {
public:
    std::shared_ptr<GameFSM> fsm;  ///< the running level
    GameEnvironment env;
    int levelId = -1;
    std::string lastLevelId, currentRequestingMapId;
    bool isBonusLevel = false;
    int levelCostEnergy = 1;  ///< what the last entry cost
    int lastEnterUpgradeMapId = 1;
    bool lastLevelIsSuccess = false, willStartNextLeveWhenUpgrade = false, isNewLikeMode = false;

    void start();  ///< by every page
    void onGameReady();

    // The strategy robot; a release has none
    std::shared_ptr<Robot2Man> robot2Man;
    void stop();
    void pause();
    void resume();

    // Into a level
    bool checkLevelEnergy(const std::string& levelId);
    void requestStartLevel(const std::string& levelId);
    bool validateEnterGame(const std::string& levelId);  ///< spends the energy, or opens the energy popup
    /// False: there is no such level, or too little energy. Then nothing was spent or stored.
    bool startLevel(const std::string& levelId, const Ref<Map>& board);
    void startGameLevel(const std::shared_ptr<GameFSMConfig>& config, const Ref<Map>& board);
    bool restartLevel();
    void setPlayingLevelId(const std::string& levelId);
    void update(double elapsed, double dtMs) override;

    // Out of it
    void exitLevel();
    void switchToIslandScene();
    void startTargetIsland(const std::string& islandId);
    void clearFocusIslandId() {}  ///< the main page always looks at the current island
    Ref<MarketUIView> requestUpgradeScene(const std::string& mapId);

    // Failures
    void setLevelFailData(const std::string& levelId, bool isTriggerFailedType,
                          const LevelStatisticsData_boosts& boosts, ELevelFailedType failedType);
    void clearLevelFailData(const std::string& levelId);
    void addContinuousFailCount(int levelId, bool subTargetFailed);
    void resetContinuousFailCount() { continuousFailCount = 0; }

    bool canClaimDailyBonusToday();
    bool getTribleClickMode() const;
    bool isIosInReview() const { return false; }
    bool isDynamicFoodWeight() const { return false; }
    void setTipGroup(int levelId);
    bool IsSceneFinishedLoad() const { return _isSceneFinishedLoad; }  ///< kitchen sounds play only then
    void IsSceneFinishedLoad(bool finished) { _isSceneFinishedLoad = finished; }
    bool isRobot2Open() const { return _robot2Opening; }
    void setRobot2Open(bool open) { _robot2Opening = open; }

protected:
    void Initialize() override {}
    void onDestroy() override {}  ///< in place of the base's: this manager may be made again at once

private:
    void announceLevelStart();
    void disposeLevel(bool clear);
    bool bStarted = false, _isSceneFinishedLoad = false, _robot2Opening = false;
    int tipGroup = 0, continuousFailCount = 0;
};

}
