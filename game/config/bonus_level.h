/*
 * Holds the rules, rewards and levels of the bonus game in two layers. The configuration is filled
 * from tables, and the manager keeps working copies beside a play record of its own.
 */
#pragma once
#include "game/foundation/singletons.h"
#include "game/level/customers/customer_config.h"

namespace zr {

class LevelConfig;

struct BonusLevelItem {
    int rewardDiamond = 0, scoreLimit = 0;
    void unmarshal(int diamonds) { rewardDiamond = diamonds; }
};

// loadLocalConfig puts this record back to zeros.
struct BonusLevelData {
    int lastUTCZeroTime = 0, playedCount = 0;
};

/// The bonus levels of all maps: level id % 1000 is 999.
class BonusLevelConfig {
public:
    // unmarshal does not touch these values, so the defaults written here are the ones that reach
    // the manager.
    int needCoins = 3000, playerMinLevel = 4351, needCoinsOffset = 0, refreshInterval = 86400, maxPlayTime = 2;
    std::vector<BonusLevelItem> bonusList;
    engine::OrderedMap<int, std::shared_ptr<CustomerLevelConfig>> customerLevelMap;  ///< by map id
    engine::OrderedMap<std::string, std::shared_ptr<LevelConfig>> levelConfigMap;    ///< by map id

    void unmarshal();
};

class BonusLevelMan : public ZRMonoSingleton<BonusLevelMan, endsWithSave(37)> {
public:
    static constexpr int BONUS_LEVEL = 999;
    // All zero until loadLocalConfig copies the real limits.
    int needCoins = 0, playerMinLevel = 0, needCoinsOffset = 0, refreshInterval = 0, maxPlayTime = 0;
    std::vector<BonusLevelItem> bonusList;
    engine::OrderedMap<int, std::shared_ptr<CustomerLevelConfig>> customerLevelMap;
    std::shared_ptr<BonusLevelConfig> bonusLevelConfig;
    engine::OrderedMap<std::string, std::shared_ptr<LevelConfig>> levelConfigMap;
    BonusLevelData bonusLevelData;

    bool isBonusLevel(const std::string& levelId) const;
    void loadLocalConfig();
    int getLevelId(const std::string& mapId) const;  ///< −1: the map has no bonus level

protected:
    // Creating the manager loads nothing; loadLocalConfig has to be called separately.
    void Initialize() override {}
};

}
