#pragma once
#include "game/state/progress/map_upgrade_data.h"
#include "game/state/save/save_part.h"

namespace zr {

class LevelConfig;

/// The kitchen areas whose opening was shown in the newest map.
struct C_UnlockAreaAnim {
    int mapId = 0;
    std::string levelId;
    std::vector<int> areaList;
    FIELDS(mapId, levelId, areaList)
};

/// How far the player came on the islands.
class ProgressSave : public SavePart {
public:
    UpgradeData upgradeData;
    std::string toClaimRoundId = "0";  ///< the round whose box is claimed next
    int maxUnlockRoundId = 0;          ///< the current round
    std::string lastLevel, lastDisplayId;
    std::vector<std::string> reunlockLevelIds;  ///< passed levels that are open for a replay
    double reunlockExpireTime = 0;
    DictionaryEx<int, int> mapTryTimes;  ///< 0, -1, -2 … while a map is unfinished, then positive
    DictionaryEx<std::string, C_UnlockAreaAnim> unlockAreaAnim;  ///< by instance

    void setToClaimRoundId(const std::string& roundId);
    void setMaxUnlockRoundId(int roundId);
    void setLastLevel(const std::string& levelId, const std::string& displayId);
    void setReunlockLevel(std::vector<std::string> levelIds, double expireTime);
    void updateMapUnlockOrderForUpgradeData(const std::string& mapId);
    const DictionaryEx<int, int>& getMapTryTimes() const { return mapTryTimes; }
    void initMapTryTimes(int mapId);
    void addMapTryTimes(const LevelConfig& level);
    void finishMapTryTimes(int mapId);
    C_UnlockAreaAnim& getUnlockAreaAnim(const std::string& instanceId, const std::string& levelId);
    void checkInitUnlockAreaAnim(const std::string& instanceId, const std::string& levelId);
    void updateUnlockAreaAnim(const std::string& instanceId, const std::string& levelId,
                              const std::vector<int>& areaIds);

    static SaveRows<ProgressSave> rows();
};

}
