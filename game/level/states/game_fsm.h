#pragma once
#include "game/level/states/finate_state_machine.h"
#include "game/level/states/game_fsm_config.h"

namespace zr {

class FoodMan;
class LevelStatisticsData;
using LevelMap = engine::OrderedMap<std::string, std::string>;

/// One level from its start to its result; `GameMan` makes it, drives it and disposes of it.
///
///     in game ──► calculate ──► win or fail ──(restart)──► in game
///        ▲────────────┘ an offer was taken
class GameFSM : public FinateStateMachine, public std::enable_shared_from_this<GameFSM> {
public:
    std::shared_ptr<FoodMan> foodMan;
    LevelMap upgradeLevelMap;  ///< the kitchen's upgrade levels in this level, by item id
    bool disposed = false;

    void start(std::shared_ptr<GameFSMConfig> levelGameConfig, LevelMap upgradeLevels, const Ref<Map>& board);
    std::unique_ptr<LevelDataMan> createLevelDataMan(const GameFSMConfig& levelGameConfig);
    const std::shared_ptr<LevelConfig>& getLevelConfig() const { return config->levelConfig; }
    void onEnter();  ///< the page is visible: shows the target, and play begins
    void restart();
    void dispose(bool clearobject);
    bool isLevelEnded() const;  ///< won or lost
    void sendGameLog(const LevelStatisticsData& data);

    void updateLogic(float dt) override;
    void updateFinishedLogic(float dt) override;  ///< only the customers still move
    void onLevelEnd() override;
    void finishGameStatistic(GameEndType endtype) override;  ///< once in each run
    void inputFTEEvent(FTEEventType type, const engine::Any& param1 = {}, const engine::Any& param2 = {}) override;

private:
    void startExtra();
};

}
