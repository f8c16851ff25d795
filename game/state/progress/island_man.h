#pragma once
#include "game/config/config_man.h"
#include "game/foundation/singletons.h"

namespace zr {

enum class EnterMainSceneReason;

/// What a recommendation looks at.
struct LevelSearch {
    bool ignoreIslandAndRound = false;  ///< a level now, also when a new round or island should come first
    bool ignoreOptionalLevel = false;   ///< nothing when all that the way needs is won
    bool showChefChallenge = false;     ///< there are none
    bool IsPink = true;                 ///< also levels that are to be played again
    bool IsNormalLevel = false;         ///< also the last open one, on an island's last round
};

/// The world: which island and map the player looks at, what lies where, and what to play next. The structure itself is
/// the configuration's. Unknown ids give none.
class IslandMan : public ZRMonoSingleton<IslandMan, endsWithSave(19)> {
public:
    using Level = std::shared_ptr<LevelConfig>;

    // The structure; ids are decimal texts
    const auto& islandMap() const { return ConfigMan::getInstance()->islandMap; }
    const auto& mapIsland() const { return ConfigMan::getInstance()->mapIslandMap; }
    const auto& mapConfig() const { return ConfigMan::getInstance()->mapCommonConfigMap; }
    const auto& islandConfigMap() const { return ConfigMan::getInstance()->islandConfigMap; }
    const auto& mapDataConfigMap() const { return ConfigMan::getInstance()->mapDataConfigMap; }
    const auto& levelsMap() const { return ConfigMan::getInstance()->islandLevelMap; }
    const auto& mapIdOrders() const { return ConfigMan::getInstance()->mapIdOrders; }

    std::shared_ptr<IslandConfig> getIslandConfig(int islandId) const;
    std::shared_ptr<IslandConfig> getCurrentIslandConfig() const;
    std::shared_ptr<IslandConfig> getIslandConfigByMapId(const std::string& mapId) const;
    std::shared_ptr<MapDataConfig> getMapInfo(const std::string& mapId) const;
    std::shared_ptr<MapCommonConfig> getMapConfig(const std::string& mapId) const;
    Level getLevelConfig(int levelId) const;
    int getMapId(int levelId) const;     ///< the first map for no level
    int getIslandId(int levelId) const;  ///< the first island when the map is on none
    std::vector<Level> getTotalLevelList(const std::string& islandId) const;  ///< the first star of each slot
    Level GetMaxDisplayidLevel(const std::string& islandId) const;
    std::vector<std::shared_ptr<MapConfig>> getMapViewConfig(const std::string& islandId);
    void refreshMapViewConfigOfActivityIsland(const std::string& islandId);  ///< an activity brings its own
    int getTotalLevelCount(int islandId) const;                              ///< stars of all slots
    int getPassedCount(int islandId) const;
    static bool is3StarLevel(int levelId) { return levelId % 10 == 3; }
    bool isLevelReopen(const std::string& levelId) const;

    // Where the player is
    std::shared_ptr<MapDataConfig> currentMap;
    Level currentLevelConfig;
    Ref<engine::Component> mapView;  ///< the island's view, while the main page shows one

    int getCurrentIslandID() const;
    void clear();  ///< back to the first island
    void setCurrentIslandID(int islandId);
    int getLastIslandId() const;  ///< the last ordinary island that was chosen, over restarts
    static std::string getLastIslandIdKey() { return "lastIslandId"; }
    int getMaxIslandId() const;   ///< of the newest map
    int getHighestMapId() const;  ///< the newest map
    bool isMapUsable(int mapId) const;
    void setMapUsable(int mapId, bool usable, int lastMapId);
    void setCurrentMap(const std::string& mapId) { currentMap = getMapInfo(mapId); }
    std::shared_ptr<MapDataConfig> getCurrentMap() const { return currentMap; }
    void setCurrentLevelConfig(const Level& level) { currentLevelConfig = level; }
    Level getCurrentLevelConfig() const { return currentLevelConfig; }
    void setMapView(const Ref<engine::Component>& view) { mapView = view; }
    bool getAlreadyShowUnlockIslandAni(int islandId) const;
    /// Leaves for another island; there the begin popup of `popLevelid` opens.
    static void Move2OtherIsland(int index, EnterMainSceneReason reason, const std::string& popLevelid = "");

    // Names of a level
    std::string getDisplayId(const std::string& levelId, bool noSubLevel = false) const;  ///< "12-3" or "12"
    std::string getLevelShortDisplayName(const LevelConfig* level) const;
    std::string getLevelFullDisplayName(const LevelConfig* level) const;

    // The order of the world: below 0 when the first comes earlier
    int compareLevel(const std::string& level1Id, const std::string& level2Id) const;
    int compareMap(int mapId1, int mapId2) const;

    // What to play
    struct Recommendation {
        Level level;
        std::string tag;  ///< "new-round" or "new-world": that comes next, not a level
    };
    Recommendation getRecommendedResult(const MapDataConfig& map, bool ignoreIslandAndRound, bool ignoreOptionalLevel,
                                        bool showChefChallenge, bool isAutoPop, bool IsPink, bool IsNormalLevel) const;
    /// After the world's last box it finds the stars that are left.
    Recommendation getRecommendedResult(const MapDataConfig& map, const LevelSearch& search = {}) const;
    Level getPassedIslandRecommendedResult(const MapDataConfig& map) const;
    Level SearchNotFinishLevel(int island, int startMap) const;
    std::string getHighestLevelId(bool passed) const;
    int getNextLevelId(int levelId) const;  ///< -1 after the last one
    bool isAllFragLevelsCompleted();

    // Replays: one completed slot of a map may be played again for its third star
    void checkRefreshReunlockLevel(int mapId, int excludeLevelId);
    void refreshReunlockLevel(int mapId, int excludeLevelId);
    bool finishReunlockLevel(const std::string& levelId);

    std::string beginnerRefineGroup;  ///< of a trial that nobody takes part in
    bool isBeginnerRefineGroup() const { return beginnerRefineGroup == "b" || beginnerRefineGroup == "d"; }

protected:
    void Initialize() override;

private:
    void initIslandConfigs();
    void initMapViewConfig();
    int compareMapsOfIsland(const std::string& mapId1, const std::string& mapId2) const;
    int currentIslandId = 0;
    int fragmentCountOfLastRound = -1;
    engine::OrderedMap<std::string, std::vector<std::shared_ptr<MapConfig>>> mapViewConfig;
};

}
