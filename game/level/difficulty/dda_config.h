#pragma once
#include <vector>

namespace zr {

/// The three tables that both difficulty schemes read.
struct DDAConfig {
    /// The exponents of the hand-speed ratio for one kind of level; 0 leaves a number as it is.
    struct Coefficient {
        int isTimeLimited = 0, passType = 0;
        float passValue = 0, patience = 0, customerTime = 0;
    };

    struct Common {
        // By hand speed
        int referredMapCount = 0;   ///< maps before a map that stand for it, unless it names its own
        int minHandSpeedCount = 0;  ///< fewer samples cannot make a map easier
        float speedRatioLowerBound = 0;
        std::vector<int> invalidMaps;  ///< never adjusted
        int defaultStandardSpeed = 0;
        float defaultRatioThreshold = 0;
        int maxCustomerTime = 0;  ///< seconds to which a gap may grow
        // By try counts
        std::vector<float> difficultyUpThreshold, difficultyDownThreshold;
        int levelDifficultyMin = 0, levelDifficultyMax = 0;
        float difficultyAdjustRatio = 0;  ///< by how much each step of difficulty shortens all times
    };

    struct Map {
        int mapId = 0;
        std::vector<int> referredMaps;
        float standardSpeed = 0;
        float ratioThreshold = 0;  ///< faster players play the map as it is
        int standardTryTimes = 0;  ///< the table has no column for it, so try counts change nothing
        int adjustDifficulty = 0;  ///< 1: try counts may change its levels
        std::vector<float> roundStandardTryTimes;
    };

    std::vector<Coefficient> coefficient;
    std::vector<Common> common;  ///< the first row counts
    std::vector<Map> map;

    static DDAConfig fromTables();
};

}
