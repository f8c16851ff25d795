#pragma once
#include "game/foundation/singletons.h"

namespace zr {

class CustomerLevelConfig;
class DDAMan;
class DDAMan2;
class DDAManBase;
class LevelConfig;
struct DDAConfig;

/// The numbers of a level as this player gets them. Asks the difficulty scheme that the player's A/B group enables;
/// without one, each answer is the level's own.
class PlayerMan : public ZRMonoSingleton<PlayerMan, endsWithSave(35)> {
public:
    std::string group;                       ///< of the difficulty test; "b" and "d" go by tries
    const std::unique_ptr<DDAMan> ddaMan;    ///< by hand speed
    const std::unique_ptr<DDAMan2> ddaMan2;  ///< by try counts

    PlayerMan();
    ~PlayerMan() override;
    void init();  ///< reads the tables and enables one scheme for the rest of the run
    void refreshMap();
    void setGroup(std::string value) { group = std::move(value); }
    std::shared_ptr<const DDAConfig> getConfig() const { return config; }
    DDAManBase* getValidDDA() const;

    int getSpawnMode(const LevelConfig& levelConfig, int originMode);
    int getComboTime(const LevelConfig& levelConfig, int originTime);
    int getScorchTime(const LevelConfig& levelConfig, int originTime);
    int getLevelTimeOut(const LevelConfig& levelConfig);  ///< seconds; 0: no limit
    int getLevelPassValue(const LevelConfig& levelConfig);
    float getCustomerPatience(const LevelConfig& levelConfig);
    std::shared_ptr<CustomerLevelConfig> adjustCustomerTimes(const LevelConfig& levelConfig,
                                                             std::shared_ptr<CustomerLevelConfig> timeline);
    int getLevelCustomerCount(const LevelConfig& levelConfig);
    int getCustomerOriginCount(const LevelConfig& levelConfig);  ///< before any adjustment
    int getCustomerCountOfDynamicTimeline(const LevelConfig& levelConfig);

    // For the level's statistics
    float getLevelDifficulty(const LevelConfig& levelConfig);   ///< the hand-speed ratio
    float getLevelDifficulty2(const LevelConfig& levelConfig);  ///< the try-count difficulty
    bool getAdjustedLevelDifficulty2(const LevelConfig& levelConfig);
    std::string getDescription() const;

protected:
    void Initialize() override {}

private:
    void _loadConfig();
    DDAManBase& scheme() const;

    std::shared_ptr<const DDAConfig> config;
    const std::unique_ptr<DDAManBase> unadjusted_;
};

}
