#pragma once
#include "game/config/bonus_level.h"
#include "game/config/rewards.h"
#include "game/config/world_config.h"
#include "game/foundation/singletons.h"
#include "game/level/states/game_fsm_config.h"

namespace zr {

class FTEConfigScheme;
class LevelConfig;
class MapDataConfig;

/// What holds in every level, and the catalogue of everything that can be granted.
class CommonConfig {
public:
    std::shared_ptr<CustomerCommonConfig> commonCustomer;
    engine::OrderedMap<std::string, std::shared_ptr<RewardCfg>> rewardConfigMap;  ///< by reward id

    void unmarshal();
};

/// The typed configuration: islands, maps, levels. Loads itself on first use, or over four frames at launch. All ids
/// are decimal texts. What it hands out is shared and may be kept: a full reload drops the manager, not the records.
class ConfigMan : public ZRMonoSingleton<ConfigMan, endsWithSave(15)> {
public:
    std::vector<std::string> isLandList{"1", "2", "3"};
    int maxIslandId = 0;  ///< activity islands do not count
    engine::OrderedMap<std::string, std::vector<std::shared_ptr<MapCommonConfig>>> islandMap;
    engine::OrderedMap<std::string, std::shared_ptr<IslandConfig>> islandConfigMap;
    engine::OrderedMap<std::string, std::shared_ptr<MapCommonConfig>> mapCommonConfigMap;
    engine::OrderedMap<std::string, std::string> mapIslandMap;  ///< map id → island id
    std::vector<std::string> mapIdOrders;                       ///< the order in which the world opens
    std::shared_ptr<CommonConfig> commonConfig;
    std::shared_ptr<BonusLevelConfig> bonusLevelConfig;
    std::shared_ptr<FTEConfigScheme> fteConfigScheme;

    engine::OrderedMap<std::string, std::shared_ptr<MapDataConfig>> mapDataConfigMap;
    std::vector<std::shared_ptr<MapDataConfig>> mapDataConfigList;
    engine::OrderedMap<std::string, std::vector<std::shared_ptr<LevelConfig>>> islandLevelMap;  ///< first stars only
    engine::OrderedMap<std::string, std::shared_ptr<MapConfig>> mapConfigMap;
    engine::OrderedMap<std::string, std::shared_ptr<CustomerMapConfig>> customerMapConfigMap;

    engine::Routine PreLoadDataCor();

    std::shared_ptr<IslandConfig> getIslandDataConfig(const std::string& id);
    std::shared_ptr<MapCommonConfig> getMapCommonConfig(const std::string& mapId);
    std::shared_ptr<CommonConfig> getCommonConfig();
    std::shared_ptr<BonusLevelConfig> getBonusLevelConfig();
    std::shared_ptr<FTEConfigScheme> getFTEConfigTheme();
    void loadCommon();
    void loadBonusLevelConfig();

    // `load…` builds what is not there yet, `get…` answers none for a map that nobody loaded.
    std::shared_ptr<MapDataConfig> loadMapDataConfig(const std::string& id);
    std::shared_ptr<MapDataConfig> loadMapDataConfigJSON(const std::string& id);  ///< a new one of the caller's own
    std::shared_ptr<MapDataConfig> getMapDataConfig(const std::string& id);
    std::shared_ptr<MapConfig> loadMapConfig(const std::string& id);
    std::shared_ptr<MapConfig> getMapConfig(const std::string& id);
    std::shared_ptr<CustomerMapConfig> loadCustomerMapConfig(const std::string& mapId);
    std::shared_ptr<CustomerMapConfig> getCustomerMapConfig(const std::string& mapId);

    /// The level lists of these islands with their display numbers, which run on from island to island.
    void loadIslandLevelConfigsByIslands(const std::vector<std::string>& islandIds);
    std::shared_ptr<GameFSMConfig> getLevelGameConfig(const std::string& levelId);
    std::shared_ptr<GameFSMConfig> _getGameFSMConfig(const std::string& mapId, const std::string& levelId);
    void _Initialize();  ///< loads everything at once unless that has begun

protected:
    void Initialize() override {}

private:
    void loadIslands();
    void loadTutorials();
    bool _isInitPreLoadData = false;
};

}
