#pragma once
#include "game/config/map_data_config.h"
#include "game/foundation/singletons.h"

namespace zr {

class MapMarketItemData;

/// One kind of effect of a kitchen upgrade, in numbers that a player can compare.
class UpgradeProfit {
public:
    enum class ProfitType { Unknown, CookArea, CookTime, DishArea, FoodPrice, CookBurnTime, CookGatherCount };
    ProfitType type = ProfitType::Unknown;
    std::vector<std::string> target_ids;  ///< kitchen areas, or foods for `FoodPrice`
    int foodId = 0;                       ///< what the areas cook or hold

    int getValueAtLevel(const std::string& mapId, int level) const;
    static std::vector<UpgradeProfit> createFromUpgrade(const UpgradeConfig& upgrade, const MapDataConfig& map);
};

/// One shown change.
struct UpgradeItemData {
    UpgradeProfit profit;
    UpgradeProfit::ProfitType type = UpgradeProfit::ProfitType::Unknown;
    int fromCount = 0, toCount = 0;
};

/// What an upgrade of a map's market does.
class UpgradeMan : public ZRMonoSingleton<UpgradeMan, endsWithSave(1)> {
public:
    std::shared_ptr<MapDataConfig> mapDataConfig;  ///< the map whose upgrades are meant

    std::vector<std::string> GetItemData(const MapMarketItemData* item);     ///< its counts at the levels 0, 1 and 2
    std::shared_ptr<UpgradeConfig> getUpgradeInfo(int id, int level) const;  ///< of that level, or the next lower one
    std::vector<UpgradeItemData> getItemsData(const UpgradeConfig& upgrade) const;
    std::optional<UpgradeProfit> getUpgradeProfit(const UpgradeConfig& upgrade, UpgradeProfit::ProfitType type) const;

protected:
    void Initialize() override {}
};

}
