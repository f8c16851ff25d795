#pragma once
#include "game/config/level_config.h"
#include "game/level/difficulty/dda_config.h"

namespace zr {

class CustomerLevelConfig;

/// A way to bend the numbers of a level to the player. The base itself bends nothing: a scheme overrides the answers
/// that it changes. Only `PlayerMan` asks a scheme.
class DDAManBase {
public:
    using Timeline = std::shared_ptr<CustomerLevelConfig>;

    virtual ~DDAManBase() = default;
    virtual void init(std::shared_ptr<const DDAConfig> tables, bool isEnabled);
    virtual bool isValid() const { return valid; }

    virtual int getSpawnMode(const LevelConfig&, int originMode) { return originMode; }
    virtual int getComboTime(const LevelConfig&, int originTime) { return originTime; }
    virtual int getScorchTime(const LevelConfig&, int originTime) { return originTime; }
    virtual int getLevelTimeOut(const LevelConfig& level) { return level.timeout; }
    virtual float getLevelDifficulty(const LevelConfig&) { return 1; }
    virtual float getLevelDifficulty2(const LevelConfig&) { return 0; }
    virtual bool getAdjustedLevelDifficulty2(const LevelConfig&) { return false; }
    virtual float getCustomerPatience(const LevelConfig& level) { return float(level.getPatience()); }
    /// The timeline to play; the given one is never changed.
    virtual Timeline adjustCustomerTimes(const LevelConfig&, Timeline timeline) { return timeline; }
    virtual int getLevelPassValue(const LevelConfig& level) { return level.levelPassValue; }
    virtual int getLevelCustomerCount(const LevelConfig&, int originCount) { return originCount; }
    virtual int getCustomerCountOfDynamicTimeline(const LevelConfig&, int originCount) { return originCount; }
    virtual std::string getDescription() const { return "未启动动态难度"; }

    std::shared_ptr<const DDAConfig> getConfig() const { return config; }
    const DDAConfig::Common* getCommonConfig() const;  ///< null: the scheme changes nothing
    const DDAConfig::Map* getMapConfig(int mapId) const;

    static Timeline findAuthoredTimeline(const LevelConfig& level);

protected:
    static bool hasDeveloperMark(const std::string& name);
    static int placeInPlayOrder(int mapId);  ///< -1 for a map outside it

    bool valid = false;  ///< the player's A/B group enables it
    std::shared_ptr<const DDAConfig> config = std::make_shared<DDAConfig>();
};

}
