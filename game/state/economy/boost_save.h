#pragma once
#include "game/config/item_types.h"
#include "game/state/save/save_part.h"

namespace zr {

/// A time in which a boost costs nothing. All in UTC seconds.
struct UnlimitBoostData {
    int64_t start = 0, end = 0;
    int64_t waiting2time = 0;  ///< seconds that are granted but not running yet
    FIELDS(start, end, waiting2time)

    UnlimitBoostData() = default;
    explicit UnlimitBoostData(int64_t seconds) : waiting2time(seconds) {}
    void AddRealTimne(int64_t now);  ///< lets what waits run
    void ClearTime() { waiting2time = 0; }
    bool isRunning(int64_t now) const { return start > 0 && start <= now && end > 0 && end >= now; }
};

/// The player's boosts.
class BoostSave : public SavePart {
public:
    DictionaryEx<BoostType, int> boostsData, boostsBuyData;  ///< owned now; bought ever
    DictionaryEx<BoostType, UnlimitBoostData> unlimitBoostData;

    bool hasBoostInStorageData(BoostType boost) const { return boostsData.contains(boost); }
    int GetBoostDataCount(BoostType boost) const { return boostsData.get(boost); }
    void setBoostData(BoostType boost, int count, bool report);  ///< `report`: analytics hear of it
    void addBoostBuyCount(BoostType boost, int count);
    UnlimitBoostData* getUnlimitBoostData(BoostType boost) { return unlimitBoostData.find(boost); }
    const auto& getAllUnlimitBoostData() const { return unlimitBoostData; }

    static SaveRows<BoostSave> rows();
};

}
