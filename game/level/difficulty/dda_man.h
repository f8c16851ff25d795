#pragma once
#include "game/level/difficulty/dda_man_base.h"

namespace zr {

/// Difficulty by hand speed. The speed in the maps before a map, against their standard, gives a ratio; below the map's
/// threshold, powers of that ratio lengthen patience and gaps and lower the target.
class DDAMan : public DDAManBase {
public:
    bool isValid() const override { return valid && !hasDeveloperMark("force_dda"); }
    float getLevelDifficulty(const LevelConfig& level) override;
    float getCustomerPatience(const LevelConfig& level) override;
    Timeline adjustCustomerTimes(const LevelConfig& level, Timeline timeline) override;
    int getLevelPassValue(const LevelConfig& level) override;
    std::string getDescription() const override { return timeDescription + valueDescription + patienceDescription; }

    DDAConfig::Coefficient getAdjustCoefficient(bool isTimeLimited, int levelPassType) const;  ///< all 0 without a row
    std::vector<int> getReferredMaps(int mapId) const;

private:
    DDAConfig::Coefficient exponentsOf(const LevelConfig& level);  // all 0 unless its map qualifies
    float lengthened(float seconds, float exponent) const;
    bool _calculateMapQualified(int mapId);
    void _setQualifiedAndSpeedRatio(int mapId, bool qualified, float ratio);
    float _calculateSpeedRatio(int mapId) const;
    float passedSpeedRatio(int mapId) const;
    float standardSpeed(int mapId) const;
    float ratioThreshold(int mapId) const;

    int currentMapId = 0;  // the map that the next two describe
    bool isQualified = false;
    float speedRatio = 1;
    std::string patienceDescription, timeDescription, valueDescription;
};

}
