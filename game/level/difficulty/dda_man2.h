#pragma once
#include "game/level/difficulty/dda_man_base.h"

namespace zr {

/// Difficulty by try counts. A player who finished the maps so far in few tries gets shorter times: patience, combo,
/// scorching and gaps shrink by one scale, and counts, limits and targets are worked out anew to fit.
class DDAMan2 : public DDAManBase {
public:
    void init(std::shared_ptr<const DDAConfig> tables, bool isEnabled) override;
    bool isValid() const override { return valid || hasDeveloperMark("force_dda2"); }
    void refreshMap() { refreshScale(); }  ///< a new map has opened, so the one before it is finished
    void refreshScale();

    int getSpawnMode(const LevelConfig& level, int originMode) override;
    int getComboTime(const LevelConfig& level, int originTime) override;
    int getScorchTime(const LevelConfig& level, int originTime) override;
    int getLevelTimeOut(const LevelConfig& level) override;
    float getLevelDifficulty2(const LevelConfig&) override { return difficulty; }
    bool getAdjustedLevelDifficulty2(const LevelConfig& level) override { return isValid() && adjusts(level); }
    float getCustomerPatience(const LevelConfig& level) override;
    Timeline adjustCustomerTimes(const LevelConfig& level, Timeline timeline) override;
    int getLevelPassValue(const LevelConfig& level) override;
    int getLevelCustomerCount(const LevelConfig& level, int originCount) override;
    int getCustomerCountOfDynamicTimeline(const LevelConfig& level, int originCount) override;
    std::string getDescription() const override;

private:
    float _getMapDifficulty(int mapId, int tryTimes) const;
    float _computeDifficulty() const;
    bool adjustsMapOf(const LevelConfig& level) const;
    bool adjusts(const LevelConfig& level) { return adjustsMapOf(level) && _isLevelValid(level); }
    bool _isLevelValid(const LevelConfig& level);
    int generatedCount(const LevelConfig& level) const;

    float difficulty = 0, scale = 1;
    bool _levelValid = false;  // of the level that was asked about last
};

}
