/*
 * Builds the typed configuration from tables and caches it by id. Islands, common rules, bonus
 * levels and tutorials are loaded together, either at once through _Initialize or a part per frame
 * through PreLoadDataCor. Map data is loaded later, map by map, with its map and customer
 * configurations. _getGameFSMConfig finally joins these parts for one level, and it expects the
 * level's own map to have been loaded before.
 */
#include "game/config/config_man.h"

#include "game/config/auto_config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/customers.h"
#include "game/config/tables/reward_rows.h"
#include "game/config/tables/world_rows.h"
#include "game/level/states/game_fsm_config.h"
#include "game/tutorials/fte_config.h"

namespace zr {

void CommonConfig::unmarshal() {
    commonCustomer = std::make_shared<CustomerCommonConfig>();
    // Only the first row is used. With an empty table the customer rules keep their defaults, and
    // the combo rules are still read.
    if (const auto rules = CustomerCommonConfigTemplateByte::Lis(); !rules.empty())
        commonCustomer->unmarshalCustomer(*rules.front());
    commonCustomer->unmarshalCombo();
    forEachRow<BoostsConfigTemplateByte>([this](const BoostsConfigTemplate& row) {
        auto config = std::make_shared<RewardCfg>();
        config->unmarshal(row);
        rewardConfigMap.set(config->id, config);
    });
}

void ConfigMan::_Initialize() {
    if (_isInitPreLoadData) return;
    // Set before the loading, because loadCommon and loadBonusLevelConfig call _Initialize
    // themselves and would otherwise recurse without end.
    _isInitPreLoadData = true;
    loadIslands();
    loadCommon();
    loadBonusLevelConfig();
    loadTutorials();
}

engine::Routine ConfigMan::PreLoadDataCor() {
    const Ref<ConfigMan> self(this);  // a full reload may end the manager between two frames
    // From here on _Initialize does nothing, so a getter called between two frames returns what
    // has arrived so far: getCommonConfig gives null until the second step. The flag is not tested
    // here, so call this before anything else triggers the loading; a second loadIslands would
    // append to mapIdOrders again.
    _isInitPreLoadData = true;
    loadIslands();
    co_await engine::nextFrame();
    if (self) loadCommon();
    co_await engine::nextFrame();
    if (self) loadBonusLevelConfig();
    co_await engine::nextFrame();
    if (self) loadTutorials();
}

void ConfigMan::loadIslands() {
    forEachRow<IslandConfigTemplateByte>([this](const IslandConfigTemplate& row) {
        auto island = std::make_shared<IslandConfig>();
        island->unmarshal(row);
        island->initIslandMapConfig(MapCommonConfigTemplateByte::Lis({"island" + row.key}));
        // Leaves only this row's lambda. A debug island enters none of the maps, so lookups by its
        // id find nothing.
        if (island->debug != 0) return;
        std::vector<std::shared_ptr<MapCommonConfig>>& maps = islandMap[row.key];
        maps.clear();
        islandConfigMap.set(row.key, island);
        for (const std::shared_ptr<MapCommonConfig>& map : island->mapCommonConfigs) {
            mapCommonConfigMap.set(map->mapId, map);
            maps.push_back(map);
            mapIslandMap.set(map->mapId, row.key);
            // Maps of an activity island can be found by id but stay out of the world's opening
            // order. The highest island id below follows the same rule.
            if (island->activity == 0) mapIdOrders.push_back(map->mapId);
        }
        if (island->activity == 0) maxIslandId = std::max(maxIslandId, intOf(row.key));
    });
}

void ConfigMan::loadCommon() {
    // On a first direct call this loads everything, and the lines below then build the common part
    // once more. Each call replaces the object, while holders of the former one keep it.
    _Initialize();
    commonConfig = std::make_shared<CommonConfig>();
    commonConfig->unmarshal();
}

void ConfigMan::loadBonusLevelConfig() {
    _Initialize();
    // BonusLevelMan works on copies, so it sees a new object only after its next loadLocalConfig.
    bonusLevelConfig = std::make_shared<BonusLevelConfig>();
    bonusLevelConfig->unmarshal();
}

// Unlike its neighbours it does not call _Initialize; both loading paths set the flag before they
// come here.
void ConfigMan::loadTutorials() {
    fteConfigScheme = std::make_shared<FTEConfigScheme>();
    fteConfigScheme->unmarshal();
}

std::shared_ptr<IslandConfig> ConfigMan::getIslandDataConfig(const std::string& id) {
    _Initialize();
    return islandConfigMap.get(id);
}

std::shared_ptr<MapCommonConfig> ConfigMan::getMapCommonConfig(const std::string& mapId) {
    _Initialize();
    return mapCommonConfigMap.get(mapId);
}

std::shared_ptr<CommonConfig> ConfigMan::getCommonConfig() {
    _Initialize();
    return commonConfig;
}

std::shared_ptr<BonusLevelConfig> ConfigMan::getBonusLevelConfig() {
    _Initialize();
    return bonusLevelConfig;
}

std::shared_ptr<FTEConfigScheme> ConfigMan::getFTEConfigTheme() {
    _Initialize();
    return fteConfigScheme;
}

std::shared_ptr<MapDataConfig> ConfigMan::loadMapDataConfigJSON(const std::string& id) {
    _Initialize();
    auto map = std::make_shared<MapDataConfig>();
    map->unmarshal(id);
    return map;
}

std::shared_ptr<MapDataConfig> ConfigMan::loadMapDataConfig(const std::string& id) {
    _Initialize();
    // Later calls return the same shared object, so a change to it reaches everyone who holds that
    // map. Use loadMapDataConfigJSON for a separate one.
    if (const auto* known = mapDataConfigMap.find(id)) return *known;
    const std::shared_ptr<MapDataConfig> map = loadMapDataConfigJSON(id);
    mapDataConfigMap.set(id, map);
    mapDataConfigList.push_back(map);
    // Fills the other two caches as well, so getMapConfig and getCustomerMapConfig answer for this
    // id afterwards.
    loadMapConfig(id);
    loadCustomerMapConfig(id);
    return map;
}

std::shared_ptr<MapDataConfig> ConfigMan::getMapDataConfig(const std::string& id) {
    _Initialize();
    return mapDataConfigMap.get(id);
}

std::shared_ptr<MapConfig> ConfigMan::loadMapConfig(const std::string& id) {
    _Initialize();
    if (const auto* known = mapConfigMap.find(id)) return *known;
    auto map = std::make_shared<MapConfig>(id);
    // A map without a row is cached too, with nothing but its id, and the table is not searched
    // again.
    if (const MapConfigTemplate* row = MapConfigTemplateByte::Tem({id})) map->unmarshal(*row);
    return mapConfigMap.set(id, map);
}

std::shared_ptr<MapConfig> ConfigMan::getMapConfig(const std::string& id) {
    _Initialize();
    return mapConfigMap.get(id);
}

std::shared_ptr<CustomerMapConfig> ConfigMan::loadCustomerMapConfig(const std::string& mapId) {
    _Initialize();
    if (const auto* known = customerMapConfigMap.find(mapId)) return *known;
    auto customers = std::make_shared<CustomerMapConfig>();
    customers->unmarshalMapDataConfig(mapId);
    return customerMapConfigMap.set(mapId, customers);
}

std::shared_ptr<CustomerMapConfig> ConfigMan::getCustomerMapConfig(const std::string& mapId) {
    _Initialize();
    return customerMapConfigMap.get(mapId);
}

void ConfigMan::loadIslandLevelConfigsByIslands(const std::vector<std::string>& islandIds) {
    _Initialize();
    for (const std::string& islandId : islandIds) {
        const auto* maps = islandMap.find(islandId);
        // Unknown islands are skipped, and so are those already listed.
        if (!maps || islandLevelMap.contains(islandId)) continue;
        // With 90 levels before the island, its first level shows 91. The count then runs on
        // through the island's maps in their stored order.
        int displayId = AutoConfigMan::getInstance()->getStartLevelCountByIslandId(islandId);
        std::vector<std::shared_ptr<LevelConfig>> levels;
        for (const std::shared_ptr<MapCommonConfig>& common : *maps) {
            const std::shared_ptr<MapDataConfig> map = loadMapDataConfig(common->mapId);
            for (const std::shared_ptr<LevelConfig>& level : map->star1LevelConfigs) {
                ++displayId;
                // All stars of a level share one number, so a level with three stars moves the
                // count by one, not three. The number is written into the shared level objects.
                for (const auto& star : map->getSubLevels(map->getMainLevelId(intOf(level->levelId))))
                    star->displayId = displayId;
                levels.push_back(level);
            }
        }
        islandLevelMap.set(islandId, std::move(levels));
    }
}

std::shared_ptr<GameFSMConfig> ConfigMan::getLevelGameConfig(const std::string& levelId) {
    // The map is the thousands part of the level id: "5012" belongs to map "5".
    return _getGameFSMConfig(engine::toText(intOf(levelId) / 1000), levelId);
}

std::shared_ptr<GameFSMConfig> ConfigMan::_getGameFSMConfig(const std::string& mapId, const std::string& levelId) {
    _Initialize();
    std::shared_ptr<MapConfig> map = getMapConfig(mapId);
    const std::shared_ptr<MapDataConfig> mapData = getMapDataConfig(mapId);
    std::shared_ptr<CustomerMapConfig> customers = getCustomerMapConfig(mapId);
    // mapData is the shared cached object, and buildReferTo below may have been applied to it for
    // an earlier level. Restoring comes first so that each request starts from the map's own data.
    if (mapData) mapData->restoreOwn();

    std::shared_ptr<LevelConfig> level;
    if (mapData && intOf(levelId) > 0) level = mapData->getLevelConfig(levelId);
    if (level && level->isReferenceLevel()) {  // played in the kitchen of another map
        // The host map is loaded on demand here, unlike the level's own map, which is only looked
        // up.
        mapData->buildReferTo(*loadMapDataConfig(level->mapId));
        map = loadMapConfig(level->mapId);
        if (customers) {
            // A new object, so the cached customers of the level's own map stay unchanged. It
            // reads the host's map configuration first and then the own map's data.
            customers = std::make_shared<CustomerMapConfig>();
            customers->unmarshalMapConfig(*map);
            customers->unmarshalMapDataConfig(engine::toText(mapData->mapId));
        }
    }

    auto menu = std::make_shared<MenuConfig>();
    // Has to come after the reference step, so that the menu is taken from the map data as that
    // step left it. Without map data the menu stays empty.
    if (mapData) *menu = {mapData->foodConfigs, mapData->formulaConfigs, mapData->combineNameTable};
    auto config = std::make_shared<GameFSMConfig>();
    // Parts that were not found are passed on as null.
    config->init(customers, commonConfig ? commonConfig->commonCustomer : nullptr, level, map, mapData, menu);
    return config;
}

}
