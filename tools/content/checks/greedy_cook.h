#pragma once
#include "game/level/customers/customer_config.h"
#include "game/level/states/game_fsm_config.h"

namespace content {

/// What came of one level.
struct Outcome {
    int coins = 0, dishes = 0, likes = 0, comboCoins = 0, combos = 0;
    int left = 0, burnt = 0;  ///< customers who lost patience; foods that nobody took off in time
    double seconds = 0;

    int passCount(int levelPassType) const;
    bool wins(const zr::LevelConfig& level) const;
};

/// Whether an area is open in a level, without upgrades.
bool isOpen(const zr::MapDataConfig& map, int area, int levelId);

/// Plays a level with a kitchen that was never upgraded: a cook who taps once every `tapSeconds`, always on what seems
/// most urgent, and who uses neither boosts nor foresight. Close enough to real play to tell whether a level is fair.
Outcome playLevel(const zr::GameFSMConfig& config, double tapSeconds);

}
