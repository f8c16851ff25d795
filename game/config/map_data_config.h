#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/config/upgrades.h"
#include "game/config/world_config.h"
#include "game/kitchen/areas/area_config.h"
#include "game/kitchen/foods/food_config.h"

namespace zr {

class LevelConfig;
struct FoodGroupConfigTemplate;

/// Everything about one restaurant: foods, formulas, kitchen areas, levels and upgrades. Built once per map and shared.
class MapDataConfig {
public:
    int mapId = 0;
    std::vector<std::shared_ptr<LevelConfig>> levelConfigs, star1LevelConfigs, star3LevelConfigs;
    std::vector<std::shared_ptr<FoodConfig>> foodConfigs;
    std::vector<std::shared_ptr<FormulaConfig>> formulaConfigs;
    std::vector<std::shared_ptr<CombineNameConfig>> combineNameTable;
    engine::OrderedMap<int, std::vector<std::shared_ptr<LevelConfig>>> subLevelMap;  ///< by level id / 10
    engine::OrderedMap<int, std::shared_ptr<UpgradeConfigBundle>> upgradeConfigs;
    std::shared_ptr<MapCommonConfig> commonConfig;  ///< none for a map without levels
    std::vector<std::shared_ptr<LevelUnlockConfig>> levelUnlockConfigs;
    engine::OrderedMap<int, std::shared_ptr<RegionUnlockConfig>> regionUnlockConfigs;  ///< by area id
    std::vector<std::shared_ptr<DishComponentConfig>> dishAreaConfigs;
    std::vector<std::shared_ptr<TrayComponentConfig>> trayAreaConfigs;
    std::vector<std::shared_ptr<CookComponentConfig>> cookAreaConfigs;
    std::vector<std::shared_ptr<AnimComponentConfig>> animAreaConfigs;
    std::vector<std::shared_ptr<SpareComponentConfig>> spareAreaConfigs;
    std::vector<std::shared_ptr<BasicAreaConfig>> areaConfigs;  ///< trays, dishes, cookers, animations, spares
    std::vector<const FoodGroupConfigTemplate*> foodGroup;
    engine::OrderedMap<int, std::shared_ptr<MapDecorationBindConfig>> mapDecorationBindConfigs;
    engine::OrderedMap<int, bool> upgradeUnlockState;

    void unmarshal(const std::string& mapId);
    /// Uses the kitchen of another map, for a level that is played there; levels stay its own. `restoreOwn` ends that.
    void buildReferTo(const MapDataConfig& other);
    void restoreOwn();

    bool isStar1Level(int levelId) const { return levelId % 10 == 1; }
    bool isStar3Level(int levelId) const { return levelId % 10 == 3; }
    int getMainLevelId(int levelId) const { return levelId / 10; }
    std::vector<std::shared_ptr<LevelConfig>> getSubLevels(int mainLevelId) const {
        return subLevelMap.get(mainLevelId);
    }
    std::shared_ptr<LevelConfig> getLevelConfig(const std::string& levelId) const;

    std::shared_ptr<FoodConfig> getFoodById(const std::string& id) const;
    std::shared_ptr<FormulaConfig> getFormulaById(const std::string& id) const;
    std::vector<std::string> getIngredientsOrder(const std::string& output) const;
    int getFoodPrice(const std::string& id, const LevelMap& levelMap) const;
    int _getFoodInstantPrice(const std::string& id, int level) const;

    std::vector<std::shared_ptr<BasicAreaConfig>> getAreaConfigs(const std::string& areaId) const;
    std::vector<std::shared_ptr<TrayComponentConfig>> getTrayComponentsForArea(int areaId) const;
    std::vector<std::shared_ptr<CookComponentConfig>> getCookComponentsForArea(int areaId) const;
    std::vector<std::shared_ptr<DishComponentConfig>> getDishComponentsForArea(int areaId) const;
    std::vector<std::shared_ptr<SpareComponentConfig>> getSpareComponentsForArea(int areaId) const;
    std::shared_ptr<RegionUnlockConfig> getAreaUnlockConfig(int areaId) const {
        return regionUnlockConfigs.get(areaId);
    }
    /// Areas that open with the level's new food.
    std::vector<int> getUnlockAreaList(const std::string& levelId) const;
    std::shared_ptr<MapDecorationBindConfig> getMapDecorationBindConfig(int decorationId) const {
        return mapDecorationBindConfigs.get(decorationId);
    }

    int getUpgradeMaxLevel(int id) const;
    LevelMap getFoodLevelMap(const LevelMap& upgradeLevelMap) const;  ///< by food id; the best upgrade counts
    LevelMap getAreaLevelMap(const LevelMap& upgradeLevelMap) const;  ///< by area id
    /// The upgrade levels to play with: those given, with the ones that the level imposes put over them.
    LevelMap resetWithUnlockLevel(LevelMap upgradeMap, const std::string& levelId) const;
    void refreshUpgradeUnlock(int newestLevel);
    bool isUpgradeUnlocked(int id) const { return upgradeUnlockState.get(id); }
    int getTotalFoodUpgradeLevel(bool onlyUnlocked) const {
        return _getTotalUpgradeLevel(UpgradeType::DISH, onlyUnlocked);
    }
    int getTotalKitchenUpgradeLevel(bool onlyUnlocked) const {
        return _getTotalUpgradeLevel(UpgradeType::COOK, onlyUnlocked);
    }
    int _getTotalUpgradeLevel(UpgradeType type, bool onlyUnlocked) const;

private:
    /// What `buildReferTo` replaces.
    struct Kitchen {
        decltype(MapDataConfig::foodConfigs) foodConfigs;
        decltype(MapDataConfig::formulaConfigs) formulaConfigs;
        decltype(MapDataConfig::combineNameTable) combineNameTable;
        decltype(MapDataConfig::regionUnlockConfigs) regionUnlockConfigs;
        decltype(MapDataConfig::mapDecorationBindConfigs) mapDecorationBindConfigs;
        decltype(MapDataConfig::areaConfigs) areaConfigs;
        decltype(MapDataConfig::upgradeConfigs) upgradeConfigs;
    };
    Kitchen kitchen() const;
    void use(Kitchen kitchen);
    void _bakeMissingFormulaForFood();
    void _bakeFormulaCookInfomation();
    void _bakeUpgradeUnlockLevel();

    std::optional<Kitchen> own_;  ///< while another map's kitchen is in use
};

/// A food group's slot in a weighted choice of groups: weights up to and with this one.
struct GroupRandomSumMap {
    std::string name;
    int sum = 0;
};

/// The weighted foods of one group.
struct GroupFoodMap {
    float foodWeightSum = 0;
    std::vector<FoodMap> foodMap;
};

}
