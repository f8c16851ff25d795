#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/data/fields.h"

namespace zr {

class MapDataConfig;
struct LevelConfigTemplate;
struct MapLevelConfigTemplate;

enum class ELevelPassType { Coin = 0, Dish = 1, Happy = 2, Combo = 3, ComboCount = 4 };
ENGINE_ENUM(ELevelPassType, Coin, Dish, Happy, Combo, ComboCount)
enum class ELevelFailedType { undefined = -1, None = 0, Drop = 1, Burnt = 2, Leave = 3 };
ENGINE_ENUM(ELevelFailedType, undefined, None, Drop, Burnt, Leave)

/// The rules of one level: its target, its end, what makes it fail, and how its customers come. Shared by all who deal
/// with the level; only the last two fields change after the load.
class LevelConfig {
public:
    std::string originMapId;  ///< the map that the level belongs to
    std::string levelId;
    std::string mapId;  ///< the map whose kitchen it uses, nearly always the same
    int unlockFragment = 0, shuffleTimeline = 0, overlappedDefaultPatience = 0;
    int levelPassType = 0, levelPassValue = 0;  ///< an `ELevelPassType` and how much of it
    int newFoodId = 0, bonusDiamond = 0, levelFailType = 0;
    std::vector<std::string> levelFailTypes;  ///< each `ELevelFailedType` as decimal text
    int timeout = 0;                          ///< seconds; 0: the level ends with its last customer
    int isHard = 0, customerCount = 0;
    float maxDensity = 0, maxSpawn = 0, minSpawn = 0, handSpeed = 0;
    std::string foodWeightFix;
    float minDensity = 0;
    int chefChallenge = 0, partyCoins = 0, localThreshold = 0, localSize = 0, subId = 0;
    std::string cookerType, cookerLevel;
    int lvNum = 0;
    std::string lockedFoods, overlappedRangePatience;
    int vipProbability = 0;
    int refLevelId = 0;
    bool shuffleCustomer = false;
    int minPatience = 0, maxPatience = 0;  ///< `maxPatience` −1: always `minPatience`
    bool _refMapOnly = false;
    engine::OrderedMap<std::string, std::string> upgradeLevelMap;  ///< upgrade levels that the level itself fixes
    int logLevelId = 0;
    bool multipleFail = false, disableAfterProps = false;
    std::vector<std::string> dynamicFoodweightTryTimes, dynamicFoodweightWeights;

    int displayId = 0;                              ///< the number that players see, the same for all stars of a slot
    bool isCookingSceneFail2GuideBoostPop = false;  ///< the level-begin popup has pointed at a boost after a failure

    void unmarshal(const LevelConfigTemplate& row);
    void unmarshal(const MapLevelConfigTemplate& row);

    bool isReferenceLevel() const;
    bool isPartlyReferenceLevel() const { return mapId != originMapId && refLevelId <= 0; }
    bool useReferenceMapFood() const { return isReferenceLevel() && _refMapOnly; }
    int getPatience() const;  ///< drawn anew for each customer
    bool hasLevelFailType(ELevelFailedType type) const;
    ELevelPassType passType() const { return ELevelPassType(levelPassType); }
    bool countsDishesOrLikes() const {
        return passType() == ELevelPassType::Dish || passType() == ELevelPassType::Happy;
    }
    /// The map whose settings say how customers come.
    const std::string& spawnMapId() const { return isPartlyReferenceLevel() ? originMapId : mapId; }
    float density() const { return minDensity > 0 ? minDensity : maxDensity; }  ///< foods per generated customer
    bool isLimitedTime() const { return timeout != 0; }
    void SendTovLevelEnter() const;

    std::shared_ptr<MapDataConfig> getMapDataConfig() const;
    std::vector<std::shared_ptr<LevelConfig>> getSubLevels() const;  ///< all stars of this slot
    bool isMustPlay() const;  ///< at or before the star of this slot that holds the key

private:
    void readCommon(const std::string& key, const std::string& patienceRange);  ///< after the columns
    void addFailType();
};

}
