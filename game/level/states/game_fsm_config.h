/*
 * Bundles the configs that the level, its board, its customers and its score are built from.
 */
#pragma once
#include "game/level/customers/customer_config.h"

namespace zr {

class MapDataConfig;
class MenuConfig;

enum class LevelType { NORMAL = 0, BONUS = 1 };

/// Everything that one level runs on.
class GameFSMConfig {
public:
    std::shared_ptr<MapConfig> mapConfig;
    std::shared_ptr<LevelConfig> levelConfig;
    std::shared_ptr<MapDataConfig> mapDataConfig;
    std::shared_ptr<CustomerMapConfig> customerMap;
    std::shared_ptr<CustomerLevelConfig> customerLevel;  ///< none: the timeline is generated
    std::shared_ptr<CustomerCommonConfig> customerCommon;
    std::shared_ptr<MenuConfig> menu;
    // `init` does not touch it, so it stays NORMAL unless set separately.
    LevelType levelType = LevelType::NORMAL;

    // `level`, `mapData` and `menuConfig` must not be null by the time the level starts, because
    // `GameFSM::start` dereferences them.
    void init(std::shared_ptr<CustomerMapConfig> customerMapConfig,
              std::shared_ptr<CustomerCommonConfig> commonCustomer, std::shared_ptr<LevelConfig> level,
              std::shared_ptr<MapConfig> map, std::shared_ptr<MapDataConfig> mapData,
              std::shared_ptr<MenuConfig> menuConfig);
};

}
