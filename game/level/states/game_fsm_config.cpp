/*
 * Gathers the configs of one level in a single object and finds the level's customer config on the
 * way.
 */
#include "game/level/states/game_fsm_config.h"

#include "game/config/level_config.h"

namespace zr {

void GameFSMConfig::init(std::shared_ptr<CustomerMapConfig> customerMapConfig,
                         std::shared_ptr<CustomerCommonConfig> commonCustomer, std::shared_ptr<LevelConfig> level,
                         std::shared_ptr<MapConfig> map, std::shared_ptr<MapDataConfig> mapData,
                         std::shared_ptr<MenuConfig> menuConfig) {
    // Looked up first, while both parameters still hold their pointers; the moves below empty
    // them.
    customerLevel = customerMapConfig && level ? customerMapConfig->getCustomerLevelConfig(level->levelId) : nullptr;
    customerMap = std::move(customerMapConfig);
    customerCommon = std::move(commonCustomer);
    levelConfig = std::move(level);
    mapConfig = std::move(map);
    mapDataConfig = std::move(mapData);
    menu = std::move(menuConfig);
}

}
