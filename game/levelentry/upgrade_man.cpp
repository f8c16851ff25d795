#include "game/levelentry/upgrade_man.h"

#include "game/config/config_man.h"
#include "game/kitchen/areas/area_config.h"
#include "game/levelentry/market.h"
#include "game/state/util.h"

namespace zr {

namespace {
using enum UpgradeProfit::ProfitType;

bool isOpenAt(const MapDataConfig& map, const std::string& area, int level) {
    const auto unlock = map.getAreaUnlockConfig(Util::toId(area));
    return !unlock || unlock->level.empty() || Util::toId(unlock->level.front()) <= level;
}
int openAreas(const MapDataConfig& map, const std::vector<std::string>& areas, int level) {
    return int(std::ranges::count_if(areas, [&](auto& area) { return isOpenAt(map, area, level); }));
}
std::shared_ptr<CookComponentConfig> firstCooker(const MapDataConfig& map, const std::string& area) {
    const auto cookers = map.getCookComponentsForArea(Util::toId(area));
    return cookers.empty() ? nullptr : cookers.front();
}
int outputOf(const MapDataConfig& map, const Phase& phase) {
    const auto formula = map.getFormulaById(engine::toText(phase.formulaId));
    return formula ? formula->output : 0;
}
bool canBurn(const MapDataConfig& map, const CookComponentConfig& cooker) {
    for (const Phase& phase : cooker.phases | std::views::reverse) {
        if (phase.formulaId < 0) continue;
        const auto food = map.getFoodById(engine::toText(outputOf(map, phase)));
        return food && food->isScorched();
    }
    return false;
}
}

int UpgradeProfit::getValueAtLevel(const std::string& mapId, int level) const {
    const auto map = ConfigMan::getInstance()->getMapDataConfig(mapId);
    if (!map || target_ids.empty()) return 0;
    if (type == CookArea || type == DishArea) return openAreas(*map, target_ids, level);
    if (type == FoodPrice) {
        LevelMap levels;
        for (const std::string& food : target_ids) levels.set(food, engine::toText(level));
        return map->getFoodPrice(target_ids.front(), levels);
    }
    const auto cooker = firstCooker(*map, target_ids.front());
    if (!cooker) return 0;
    if (type == CookGatherCount) {
        const int automatic = cooker->getAutoGatherCount(level);
        return automatic > 0 ? automatic : cooker->getGatherCount(level);
    }
    if (cooker->phases.empty()) return 0;
    if (type == CookTime) return engine::toInt(cooker->phases.front().getPhaseTime(level));
    if (type == CookBurnTime) return engine::toInt(cooker->phases.back().getPhaseTime(level));
    return 0;
}

std::vector<UpgradeProfit> UpgradeProfit::createFromUpgrade(const UpgradeConfig& upgrade, const MapDataConfig& map) {
    std::vector<UpgradeProfit> profits;
    const auto find = [&](ProfitType type) { return std::ranges::find(profits, type, &UpgradeProfit::type); };
    // Areas count together as long as they make or hold the same food; 0 takes every area.
    const auto count = [&](ProfitType type, const std::string& area, int food, bool anyFood) {
        if (find(type) == profits.end()) profits.push_back({type, {}, anyFood ? 0 : food});
        if (const auto profit = find(type); anyFood || profit->foodId == food) profit->target_ids.push_back(area);
    };
    // Times are measured on the first cooker alone.
    const auto measure = [&](ProfitType type, const std::string& area) {
        if (find(type) == profits.end()) profits.push_back({type, {area}, 0});
    };

    if (!upgrade.foodIds.empty()) profits.push_back({FoodPrice, upgrade.foodIds, 0});
    for (const std::string& area : upgrade.areaIds) {
        const int id = Util::toId(area);
        if (!map.getTrayComponentsForArea(id).empty() || !map.getSpareComponentsForArea(id).empty()) {
            count(DishArea, area, 0, true);
            continue;
        }
        if (const auto cooker = firstCooker(map, area)) {
            count(CookArea, area, cooker->phases.empty() ? 0 : outputOf(map, cooker->phases.front()), false);
            if (canBurn(map, *cooker)) measure(CookBurnTime, area);
            measure(CookTime, area);
            measure(CookGatherCount, area);
        }
        if (const auto dishes = map.getDishComponentsForArea(id); !dishes.empty())
            count(DishArea, area, dishes.front()->supplyMaterial, false);
    }
    return profits;
}

std::shared_ptr<UpgradeConfig> UpgradeMan::getUpgradeInfo(int id, int level) const {
    if (!mapDataConfig) return nullptr;
    for (auto& [key, bundle] : mapDataConfig->upgradeConfigs) {
        if (bundle->id != id) continue;
        for (; level >= 0; --level)
            if (auto config = bundle->getConfig(level)) return config;
        break;
    }
    return nullptr;
}

std::optional<UpgradeProfit> UpgradeMan::getUpgradeProfit(const UpgradeConfig& upgrade,
                                                          UpgradeProfit::ProfitType type) const {
    if (!mapDataConfig) return std::nullopt;
    for (const UpgradeProfit& profit : UpgradeProfit::createFromUpgrade(upgrade, *mapDataConfig))
        if (profit.type == type) return profit;
    return std::nullopt;
}

std::vector<UpgradeItemData> UpgradeMan::getItemsData(const UpgradeConfig& upgrade) const {
    std::vector<UpgradeItemData> changes;
    const auto plain = upgrade.type == UpgradeType::DISH ? FoodPrice : CookTime;
    if (const auto profit = getUpgradeProfit(upgrade, plain)) changes.push_back({*profit, plain});
    if (upgrade.type == UpgradeType::DISH) return changes;

    const std::string map = engine::toText(upgrade.mapId);
    const int before = upgrade.level > 1 ? upgrade.level - 1 : upgrade.level;
    for (const auto type : {CookArea, DishArea, CookGatherCount}) {
        const auto profit = getUpgradeProfit(upgrade, type);
        if (!profit) continue;
        const int from = profit->getValueAtLevel(map, before), to = profit->getValueAtLevel(map, before + 1);
        if (from == to) continue;
        changes.push_back({*profit, type, from, to});
        break;
    }
    return changes;
}

std::vector<std::string> UpgradeMan::GetItemData(const MapMarketItemData* item) {
    if (!item) return {};
    mapDataConfig = ConfigMan::getInstance()->getMapDataConfig(item->mapID);
    std::vector<int> counts;
    if (const auto base = getUpgradeInfo(item->id, 0))
        if (const auto changes = getItemsData(*base); !changes.empty())
            counts = {changes.back().fromCount, changes.back().toCount};
    if (const auto first = getUpgradeInfo(item->id, 1))
        if (const auto changes = getItemsData(*first); !changes.empty()) counts.push_back(changes.back().toCount);

    std::vector<std::string> shown;
    if (!counts.empty() && std::ranges::max(counts) > 0)
        for (const int count : counts) shown.push_back(engine::toText(count));
    return shown;
}

}
