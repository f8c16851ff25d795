#pragma once
#include "game/foundation/util/data_manager.h"

namespace zr {

/// The stored progress of one map. Maps are text to value; the keys are ids in decimal text.
struct MapUpgradeDataJson {
    std::string mapid;
    std::vector<int> levelProgress;  ///< by level index: -1 closed, 0 open, 1 to 3 the highest passed sub-level
    DictionaryEx<std::string, std::string> upgradeLevels;  ///< market item to its level
    DictionaryEx<std::string, bool> foodGuide;             ///< foods whose tutorial was shown
    DictionaryEx<std::string, int> levelEnterTime, failCount;
    FIELDS(mapid, levelProgress, upgradeLevels, foodGuide, levelEnterTime, failCount)
};

/// How far the player got in one map. Its upgrade levels are a copy of what the map's market says.
class MapUpgradeData : public MapUpgradeDataJson {
public:
    explicit MapUpgradeData(std::string mapId = "-1") { mapid = std::move(mapId); }
    /// All but the upgrade levels: those of the market follow with `reloadUpgradeLevels`.
    void unmarshal(const MapUpgradeDataJson& saved) { static_cast<MapUpgradeDataJson&>(*this) = saved; }
    void reloadUpgradeLevels();
    void adjustMapId(int mapId);  ///< "05" becomes "5"

    int getLevelProgressValue(const std::string& levelId) const;  ///< -1: not open
    bool isLevelOpen(const std::string& levelId) const;
    bool isLevelPass(const std::string& levelId) const;
    int getPassedCount() const;  ///< of sub-levels
    /// The result of a level. A failure opens the level and takes a pass of this sub-level back.
    void setLevelProgressInData(const std::string& levelId, bool passed);
    // For developers; neither saves, and a level that is not open yet must follow directly on the last one.
    void AddLevelProgressValue(const std::string& levelId);
    void SetLevelProgressValue(const std::string& levelId, int progress);

    int GetLevelFialCount(const std::string& levelId) const { return failCount.get(levelId); }
    void AddLevelFialCount(const std::string& levelId);
    int getLevelEnterTime(const std::string& levelId) const { return levelEnterTime.get(levelId); }
    void addLastEnterTime(const std::string& levelId);
    bool isFoodGuided(const std::string& foodId) const { return foodGuide.get(foodId); }
    void setFoodGuided(const std::string& foodId);
    int getUpgradeLevel(const std::string& itemId) const;
};

/// The progress of all maps that the player has reached.
class UpgradeData {
public:
    std::vector<int> mapUnlockOrder;  ///< each map once
    engine::OrderedMap<std::string, MapUpgradeData> mapUpgradeData;

    UpgradeData();                            ///< the first map alone
    void unmarshal(const std::string& text);  ///< all but the upgrade levels, which follow from the markets
    void reloadUpgradeLevels();
    std::string marshal() const;
    void addMapUnlock(int mapId);
    /// The record stays where it is for the whole run. A missing one is made and saved, or none.
    MapUpgradeData* getMapUpgradeData(const std::string& mapId, bool noAutoCreate);

private:
    void openFirstLevel();
};

}
