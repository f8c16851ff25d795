#pragma once
#include "game/foundation/singletons.h"
#include "game/state/save/storage_by_key.h"

namespace zr {

/// Owns the save record. There is no moment of saving: every part is written as soon as it changes.
class StorageMan : public ZRMonoSingleton<StorageMan, endsWithSave(17)>, public StorageByKey {
public:
    void addGuiderStep(GuiderStep step);  ///< not written yet: see `StorageData::saveGuiderStep`

    int getLevelEnterTimes(const std::string& levelId) const;
    void addLevelEnterTimes(const std::string& levelId);
    int GetIslandEnterCount(int islandId) const;
    void SetIslandEnterCount(int islandId, int count);
    void AddIslandEnterCount(int islandId);
    int GetIslandEnterVersionCount(int islandId) const;  ///< since this version of the game was installed
    void SetIslandEnterVersionCount(int islandId, int count);
    void AddIslandEnterVersionCount(int islandId);

    TurnTableSaveData& getTurnTableData();  ///< of today: a new day begins with a new record
    void setTurnTableData(const TurnTableSaveData& record);
    AdCountSave GetAdCountData() const;  ///< of today as well
    void SaveAdCountData(const AdCountSave& record) const;

    /// Adds to the counters stored under a name.
    void saveCacheLocalData(const std::string& name, const engine::OrderedMap<int, int>& counts);
    void tryFixClientTime() {}

protected:
    void Initialize() override;
};

/// The save record of the running game.
StorageData& storage();

}
