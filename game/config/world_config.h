#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/kitchen/areas/area_config.h"
#include "game/kitchen/foods/food_config.h"
#include "game/level/customers/customer_config.h"

namespace zr {

struct IslandConfigTemplate;
struct MapCommonConfigTemplate;
struct MapConfigTemplate;
struct DecorationConfigTemplate;
struct DecorationBindConfigTemplate;
struct RoundConfigTemplate;

enum class MapDecorationLimitType {
    None = 0,
    LevelUnlock = 1,
    LevelBeyond = 2,
    LevelBehind = 3,
    BindArea = 4,
    BindAreaInverse = 5,
    BindAreaComponent = 6,
    BindAreaWithZOrder = 7,
};
enum class MapDecorationBindType {
    None = 0,
    AreaSuper = 1,
    AreaUpgrade = 2,
    SideCurtain = 3,
    CommonPic = 4,
    Food = 5,
    ClickArea = 999,
    LevelBeyond = 1000,
};

/// What holds for all levels of one map.
class MapCommonConfig {
public:
    std::string mapId, mapImage, mapMusic;
    int priority = 0;  ///< place among the island's maps
    std::string upgradeImage;
    bool activity = false;
    int noConfig = 0;
    bool dynamicTimeLine = false;  ///< levels may use generated orders
    bool spawnMode = false;        ///< customers come as the difficulty asks, not one by one

    void unmarshal(const MapCommonConfigTemplate& row);
};

class IslandConfig {
public:
    std::string islandId, islandName, islandIcon;
    int initiallyUnlocked = 0;
    std::string unlockImage;
    int debug = 0, centerLocked = 0, activity = 0;
    std::string islandMusic;
    int coinEffect = 0;
    std::string imagpath;
    std::vector<std::shared_ptr<MapCommonConfig>> mapCommonConfigs;  ///< in the order in which they open

    void unmarshal(const IslandConfigTemplate& row);
    void initIslandMapConfig(const std::vector<const MapCommonConfigTemplate*>& rows);
    bool hasMapId(const std::string& mapId) const;
    std::shared_ptr<MapCommonConfig> GetNextMap(const std::string& mapId) const;  ///< none after the last one
};

/// One decoration of a kitchen with its pictures by display state.
class MapDecorationConfig {
public:
    int decorationId = 0;
    std::vector<std::string> srcList;

    void unmarshal(const DecorationConfigTemplate& row);
};

/// When a decoration is there and which state it shows.
class MapDecorationBindConfig {
public:
    int decorationId = 0;
    MapDecorationLimitType limitType = MapDecorationLimitType::None;
    int limitValue = 0;
    MapDecorationBindType bindType = MapDecorationBindType::None;
    std::vector<std::string> bindValue;
    int bindAreaVisible = 0;

    void unmarshal(const DecorationBindConfigTemplate& row);
};

/// A map's slots on the island page and the layout of its kitchen.
class MapConfig {
public:
    std::string id, islandId;
    int levelCount = 0;
    std::string levelBegin, levelEnd;
    int width = 0, posX = 0;
    std::string ccbiName, textureName;
    std::string mapId;
    std::vector<std::shared_ptr<MapSupplyConfig>> supplyAreas;  ///< in board order
    std::vector<coord> customerEntrances{{0, 3.9f}, {1.35f, 3.9f}};
    std::vector<coord> takeoutAreas{{3.22f, 3.9f}, {5.32f, 3.9f}, {7.42f, 3.9f}, {9.37f, 3.9f}};
    std::vector<std::shared_ptr<MapDecorationConfig>> decorationList;

    /// `mapId` chooses the areas and decorations; with "" there will be none.
    explicit MapConfig(std::string mapId) : mapId(std::move(mapId)) {}
    void unmarshal(const MapConfigTemplate& row);
};

/// A round: a run of levels whose keys open the box behind it.
class RoundConfig {
public:
    std::string id;
    std::vector<std::string> levelRegion;  ///< first and last level id
    int unlockFragmentCount = 0;
    std::string mapId, islandId;
    int totalLevelCount = 0;
    std::string roundboxReward;

    void unmarshal(const RoundConfigTemplate& row);
    bool isInRound(const std::string& levelId) const;
    bool isFirstLevel(const std::string& levelId) const;
    std::string getFirstLevel() const;  ///< "" without a region
    std::string getLastLevel() const;   ///< "-1" without a region
    int getCountDiamondRoundBox() const;
};

}
