#include <set>

#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/config/tables/world_rows.h"
#include "game/kitchen/areas/area_config.h"
#include "tools/content/checks/greedy_cook.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::concat;
using engine::toText;

constexpr double kGoodTap = 0.6, kSlowTap = 1.6;  ///< seconds between two taps
constexpr int kFirstSlots = 5;                    ///< whose first stars everybody wins

bool contains(const std::vector<std::string>& list, const std::string& entry) {
    return std::ranges::find(list, entry) != list.end();
}

class KitchenCheck {
public:
    KitchenCheck(Report& report, const std::string& mapId)
        : report_(report), man_(zr::ConfigMan::getInstance()), map_(*man_->loadMapDataConfig(mapId)) {}

    void run(bool isFirstMap) {
        foods();
        formulas();
        areas();
        checkKitchenArt(report_, toText(map_.mapId));
        upgrades();
        if (isFirstMap) firstPurchase();
        if (map_.commonConfig->dynamicTimeLine) foodGroups();
        for (const auto& level : map_.levelConfigs) play(*level, isFirstMap);
    }

private:
    template <class T>
    void fault(std::string_view key, std::string_view text) {
        report_.error(placeOf(T::kName, key), text);
    }

    void foods() {
        for (const auto& food : map_.foodConfigs) {
            const auto wrong = [&](std::string_view text) { fault<zr::FoodConfigTemplateByte>(food->id, text); };
            if (food->image.empty() || !food->image[0].starts_with('#')) wrong("\"image\" is a list like [#bun]");
            if (food->scaleInTray <= 0) wrong("\"scaleInTray\" must be above 0");
            if (food->canServeCustomer() && price(food->id) <= 0)
                wrong("it is served but has no price, and neither has what is in it");
            if (food->useCombineImage && std::ranges::none_of(map_.combineNameTable, [&](auto& row) {
                    return toText(row->outputId) == food->id;
                }))
                wrong("with \"useCombineImage\" it needs a CombineName row");
            if (!food->formulaId.empty() && !map_.getFormulaById(food->formulaId))
                wrong("its formula belongs to another map");
        }
    }

    /// The food's own price, or that of its ingredients; −1 when it is made of itself.
    int price(const std::string& id, int depth = 0) const {
        const auto food = map_.getFoodById(id);
        if (!food || depth > 10) return -1;
        if (const int own = food->getPrice(0); own > 0) return own;
        int sum = 0;
        for (const auto& formula : map_.formulaConfigs) {
            if (toText(formula->output) != id || !formula->autoApply) continue;
            for (const std::string& ingredient : formula->ingredients) {
                const int part = price(ingredient, depth + 1);
                if (part < 0) return -1;
                sum += part;
            }
            break;
        }
        return sum;
    }

    bool isMadeOfItself(const std::string& id, const std::string& part, int depth = 0) const {
        if (depth > 10) return true;
        for (const auto& formula : map_.formulaConfigs) {
            if (toText(formula->output) != part) continue;
            for (const std::string& ingredient : formula->ingredients) {
                const bool machine = ingredient == part && formula->ingredients.size() == 1 && !formula->autoApply &&
                                     map_.getFoodById(part) && map_.getFoodById(part)->getPrice(0) > 0;
                if (!machine && (ingredient == id || isMadeOfItself(id, ingredient, depth + 1))) return true;
            }
        }
        return false;
    }

    void formulas() {
        std::set<std::pair<bool, std::vector<std::string>>> orders;
        for (const auto& formula : map_.formulaConfigs) {
            const auto wrong = [&](std::string_view text) { fault<zr::FormulaConfigTemplateByte>(formula->id, text); };
            const std::string output = toText(formula->output);
            if (!map_.getFoodById(output)) wrong("its output belongs to another map");
            for (const std::string& ingredient : formula->ingredients)
                if (!map_.getFoodById(ingredient)) wrong(concat("food ", ingredient, " belongs to another map"));
            if (!formula->priority.empty() && formula->priority.size() != formula->ingredients.size())
                wrong("\"priority\" is empty or has one number for each ingredient");
            if (isMadeOfItself(output, output)) wrong("the food is made of itself");
            for (const std::vector<std::string>& order : formula->patterns)
                if (!orders.insert({formula->autoApply, order}).second) {
                    wrong("another formula begins with the same ingredients in the same order");
                    break;
                }
            if (formula->autoApply) stages(*formula);
        }
    }

    /// On its way to a dish, a tray shows every stage as a food, and has to be allowed to hold it.
    void stages(const zr::FormulaConfig& formula) {
        const auto wrong = [&](std::string_view text) { fault<zr::FormulaConfigTemplateByte>(formula.id, text); };
        for (const std::vector<std::string>& order : formula.patterns) {
            for (size_t length = 1; length <= order.size(); ++length) {
                const std::string stage = stageOf({order.begin(), order.begin() + ptrdiff_t(length)});
                if (stage.empty())
                    wrong(concat("no food stands for ", engine::joinTexts(std::span(order).first(length), " + ")));
                else if (std::ranges::none_of(map_.trayAreaConfigs,
                                              [&](auto& t) { return contains(t->supplyMaterials, stage); }))
                    wrong(concat("no tray may hold food ", stage));
            }
            for (const std::string& later : std::span(order).subspan(1)) {
                const bool beginsSomething = std::ranges::any_of(map_.formulaConfigs, [&](auto& f) {
                    return f->autoApply && std::ranges::any_of(f->patterns, [&](auto& p) { return p[0] == later; });
                });
                for (const auto& tray : map_.trayAreaConfigs)
                    if (!beginsSomething && contains(tray->supplyMaterials, later))
                        return wrong(concat("food ", later, " is only added later: alone on a tray it would be stuck"));
            }
        }
    }
    std::string stageOf(std::vector<std::string> together) const {
        if (together.size() == 1) return together[0];
        const auto same = [&](std::vector<std::string> others) {
            std::ranges::sort(others);
            return others == together;
        };
        std::ranges::sort(together);
        for (const auto& formula : map_.formulaConfigs)
            if (formula->autoApply && same(formula->ingredients)) return toText(formula->output);
        for (const auto& food : map_.foodConfigs)
            if (same(food->ingredients)) return food->id;
        return "";
    }

    void areas() {
        for (const auto& area : man_->loadMapConfig(toText(map_.mapId))->supplyAreas)
            if (map_.getAreaConfigs(toText(area->areaId)).empty())
                fault<zr::MapSupplyConfigTemplateByte>(toText(area->areaId),
                                                       "no cooker, tray, stack or slot stands there");

        for (const auto* row : zr::CookAreaConfigTemplateByte::Lis()) {
            if (row->mapId != toText(map_.mapId)) continue;
            const auto wrong = [&](std::string_view text) { fault<zr::CookAreaConfigTemplateByte>(row->key, text); };
            for (const std::string* count : {&row->autoGatherCount, &row->gatherCount, &row->cookTypeParam})
                if (count->find(',') != std::string::npos && zr::bracketList(*count).size() != 3)
                    wrong("a count is one number, or a list with one for each of the three area levels");
            if (!row->audioWork.empty() && row->audioWorkStop.empty()) wrong("a looping sound needs \"audioWorkStop\"");
            if (row->cookType != 0 && row->cookType != 1) wrong("cookers are plain (0) or need cleaning (1)");
            const auto burnt = map_.getFormulaById(toText(row->phaseFormulaId2));
            const auto food = burnt ? map_.getFoodById(toText(burnt->output)) : nullptr;
            if (row->phaseFormulaId2 > 0 && (!food || !food->isScorched()))
                wrong("phase 2 makes a burnt food, of type d");
            if ((row->phaseFormulaId2 > 0) != !row->phaseTime2.empty())
                wrong("phase 2 needs a time and a formula, or neither");
            if (row->autoStart && row->supplyMaterial.empty())
                wrong("a machine starts again only when it has a \"supplyMaterial\"");
        }
        for (const auto* row : zr::DishAreaConfigTemplateByte::Lis()) {
            if (row->mapId != toText(map_.mapId)) continue;
            const bool filled = std::ranges::any_of(
                map_.cookAreaConfigs, [&](auto& cooker) { return contains(cooker->bindDishAreas, row->areaId); });
            if (filled ? row->limit < 1 : row->limit != -1 || row->duration)
                fault<zr::DishAreaConfigTemplateByte>(
                    row->key, "a bin has limit -1 and no duration; a shelf that a machine fills has a limit");
        }
    }

    /// The upgrade popup shows two figures of a kitchen item besides its time: each changes at both steps or at
    /// neither.
    void upgrades() {
        for (const auto& [id, item] : map_.upgradeConfigs) {
            if (item->type != zr::UpgradeType::COOK) continue;
            int cookers = 0, portions[3] = {}, open[3] = {};
            for (const std::string& area : item->getConfig(0)->areaIds) {
                const auto rule = map_.getAreaUnlockConfig(zr::intOf(area));
                const int from = rule && !rule->level.empty() ? zr::intOf(rule->level[0]) : 0;
                for (int level = 0; level < 3; ++level) open[level] += from <= level;
                for (const auto& cooker : map_.getCookComponentsForArea(zr::intOf(area))) {
                    ++cookers;
                    for (int level = 0; level < 3; ++level)
                        portions[level] += cooker->getGatherCount(level) + cooker->getAutoGatherCount(level);
                }
            }
            const auto even = [](const int(&figure)[3]) {
                return (figure[0] != figure[1]) == (figure[1] != figure[2]);
            };
            if (!cookers) report_.error(itemPlace(id), "a kitchen item improves a cooker");
            if (!even(portions) || !even(open))
                report_.error(itemPlace(id), "its portions, and its open areas, change at both steps or at neither");
        }
    }
    static std::string itemPlace(int id) {
        for (const auto* row : zr::UpgradeConfigTemplateByte::Lis())
            if (row->id == id) return placeOf(zr::UpgradeConfigTemplateByte::kName, row->key);
        return "Upgrade";
    }

    /// After the fourth slot the market teaches to buy its 7th item and points at the 6th. A player may own no more
    /// than what the first stars up to there bring.
    void firstPurchase() {
        const int slot = map_.mapId * 1000 + 41;
        std::vector<std::shared_ptr<zr::UpgradeConfigBundle>> items;
        for (const auto& [id, item] : map_.upgradeConfigs) items.push_back(item);
        std::ranges::stable_sort(items, {}, [](auto& item) { return item->getConfig(0)->showPriority; });
        if (items.size() < 7) return report_.error("Upgrade", "the first market needs at least 7 items");
        int coins = 0;
        for (const auto& level : map_.star1LevelConfigs)
            if (zr::intOf(level->levelId) <= slot)
                coins += level->levelPassType == 0 ? level->levelPassValue : 10 * level->levelPassValue;
        for (const size_t place : {6, 5}) {
            if (items[place]->unlockLevel > slot)
                report_.error(itemPlace(items[place]->id), concat("it must be open from level ", slot));
            coins -= items[place]->getConfig(1)->cash;
        }
        if (coins < 0)
            report_.error(itemPlace(items[6]->id),
                          concat("the first levels bring ", -coins, " coins too few for the first lesson"));
    }

    /// Generated orders choose by these groups.
    void foodGroups() {
        for (const auto& food : map_.foodConfigs) {
            if (!food->canServeCustomer() && food->type.find('e') == std::string::npos) continue;
            if (std::ranges::none_of(map_.foodGroup, [&](auto* row) {
                    return toText(row->id) == food->id && row->name == food->name && row->weight > 0 &&
                           row->groupWeight > 0;
                }))
                fault<zr::FoodConfigTemplateByte>(food->id,
                                                  "it needs a FoodGroup row with its name and weights above 0");
        }
    }

    bool canBeMade(const std::string& food, int level, int depth = 0) const {
        const auto open = [&](const zr::BasicAreaConfig& area) { return isOpen(map_, area.areaId, level); };
        if (depth > 10) return false;
        for (const auto& bin : map_.dishAreaConfigs)
            if (toText(bin->supplyMaterial) == food && bin->limit < 0 && open(*bin)) return true;
        for (const auto& cooker : map_.cookAreaConfigs) {
            if (cooker->phases.empty() || !open(*cooker)) continue;
            const auto formula = map_.getFormulaById(toText(cooker->phases[0].formulaId));
            const std::string input = toText(cooker->supplyMaterial);
            if (formula && toText(formula->output) == food && (input == food || canBeMade(input, level, depth + 1)))
                return true;
        }
        for (const auto& formula : map_.formulaConfigs)
            if (formula->autoApply && toText(formula->output) == food &&
                std::ranges::all_of(formula->ingredients,
                                    [&](auto& part) { return canBeMade(part, level, depth + 1); }))
                return true;
        return false;
    }

    void play(const zr::LevelConfig& level, bool isFirstMap) {
        const auto wrong = [&](std::string_view text) { fault<zr::LevelConfigTemplateByte>(level.levelId, text); };
        const auto config = man_->getLevelGameConfig(level.levelId);
        if (!config->customerLevel || config->customerLevel->customerList.empty()) {
            if (!map_.commonConfig->dynamicTimeLine) return wrong("no customers come: it has no row in TimeLines");
            const float density = level.minDensity > 0 ? level.minDensity : level.maxDensity;
            if (density < 1 || density > 3 || level.minSpawn <= 0 || level.maxSpawn < level.minSpawn ||
                level.customerCount < 1)
                wrong("generated customers need a count, a density from 1 to 3 and the shortest and longest gap");
            return;
        }
        const int id = zr::intOf(level.levelId);
        if (level.timeout == 0 && level.customerCount != int(config->customerLevel->customerList.size()))
            wrong(
                concat("\"customerCount\" must be ", config->customerLevel->customerList.size(), ", as in TimeLines"));
        for (const auto& customer : config->customerLevel->customerList) {
            if (customer->_timeLineConfig.foods.size() > 3) return wrong("a customer orders 1 to 3 foods");
            for (const int ordered : customer->_timeLineConfig.foods) {
                const auto food = map_.getFoodById(toText(ordered));
                if (!food || !food->canServeCustomer())
                    return wrong(concat("food ", ordered, " cannot be served here"));
                if (!food->level.empty() && zr::intOf(food->level[0]) > id)
                    return wrong(concat("food ", ordered, " comes later"));
                if (!canBeMade(food->id, id))
                    return wrong(concat("food ", ordered, " cannot be made with what is open"));
            }
        }
        const bool isFirst = isFirstMap && id % 10 == 1 && id % 1000 / 10 <= kFirstSlots;
        for (const double tap : {kGoodTap, kSlowTap})
            if (const Outcome outcome = playLevel(*config, tap); (tap == kGoodTap || isFirst) && !outcome.wins(level))
                wrong(concat("a player who taps every ", tap, " s reaches ", outcome.passCount(level.levelPassType),
                             " of ", level.levelPassValue, ", with ", outcome.burnt, " burnt and ", outcome.left,
                             " lost"));
    }

    Report& report_;
    const engine::Ref<zr::ConfigMan> man_;
    const zr::MapDataConfig& map_;
};

}

void checkKitchens(Report& report) {
    size_t digits = 0;
    for (const auto* food : zr::FoodConfigTemplateByte::Lis()) {  // locked foods are found by their digits
        if (digits && food->key.size() != digits)
            report.error(placeOf(zr::FoodConfigTemplateByte::kName, food->key),
                         "all food ids have the same number of digits");
        digits = food->key.size();
    }
    const std::vector<std::string> maps = zr::ConfigMan::getInstance()->mapIdOrders;
    for (const std::string& map : maps) KitchenCheck(report, map).run(map == maps.front());
}

}
