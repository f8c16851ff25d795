/*
 * Builds one restaurant from the config tables and answers lookups on it. `unmarshal` picks the
 * map's rows, and once all lists are filled the bake steps add what the tables leave open: missing
 * formulas, the mark on cooked formulas and the level from which each upgrade is on offer. For
 * play, `resetWithUnlockLevel` settles the upgrade levels, which `getFoodLevelMap` and
 * `getAreaLevelMap` then spread over foods and areas. `buildReferTo` exchanges the kitchen lists
 * for those of another map until `restoreOwn`; the records in them are shared, not copied.
 */
#include "game/config/map_data_config.h"

#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/config/tables/world_rows.h"
#include "game/kitchen/areas/area_config.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

// Has to lie above every real level id: `std::min` then drops it as soon as a real level turns up,
// and `refreshUpgradeUnlock` leaves an item with it locked.
constexpr int kNeverUnlocked = 9999999;

// Lists of ids stay texts in their records. Reading them once here makes a row with a wrong one fail as it is loaded.
void requireNumbers(const std::vector<std::string>& ids) {
    for (const std::string& id : ids) intOf(id);
}
// Taken for records that have no overload of their own below; an exact non-template match wins
// over this one.
void checkIds(const auto&) {}
void checkIds(const FoodConfig& food) {
    intOf(food.id);
    requireNumbers(food.level);
}
void checkIds(const UpgradeConfig& upgrade) {
    requireNumbers(upgrade.foodIds);
    requireNumbers(upgrade.areaIds);
}

/// The rows of a kitchen table that belong to a map, each as a record of its own.
template <class TableClass, class Record, class... Lists>
void collect(const std::string& mapId, std::vector<std::shared_ptr<Record>>& into, Lists&... alsoInto) {
    forEachRow<TableClass>([&](const typename TableClass::Row& row) {
        if (row.mapId != mapId) return;
        auto record = std::make_shared<Record>();
        record->unmarshal(row);
        checkIds(*record);
        (alsoInto.push_back(record), ...);
        // The move comes last because the lists before it still copy the pointer. All of them hold
        // the same record, so a change made through one list shows in the others.
        into.push_back(std::move(record));
    });
}

template <class Record>
std::vector<std::shared_ptr<Record>> ofArea(const std::vector<std::shared_ptr<Record>>& all, int areaId) {
    std::vector<std::shared_ptr<Record>> found;
    std::ranges::copy_if(all, std::back_inserter(found), [&](auto& component) { return component->areaId == areaId; });
    return found;
}

template <class Record>
std::shared_ptr<Record> withId(const std::vector<std::shared_ptr<Record>>& all, const std::string& id) {
    // The projection returns a reference, which spares a string copy per record. Of several
    // records with the same id the first one counts.
    const auto found = std::ranges::find(all, id, [](auto& record) -> const std::string& { return record->id; });
    return found == all.end() ? nullptr : *found;
}

/// Spreads the levels of upgrades over what each improves; where several do, the highest counts.
LevelMap spread(const engine::OrderedMap<int, std::shared_ptr<UpgradeConfigBundle>>& items, const LevelMap& levels,
                const std::vector<std::string> UpgradeConfig::*improved) {
    LevelMap result;
    for (const auto& [id, item] : items) {
        if (item->upgradeConfigList.empty()) continue;
        // The lowest level of an item says what it improves, as the lists are sorted by level;
        // targets named only by higher levels are not seen here.
        const UpgradeConfig& base = *item->upgradeConfigList.front();
        const std::string* level = levels.find(engine::toText(base.id));
        // An upgrade that is missing from `levels` adds nothing, so a target without any listed
        // upgrade is absent from the result rather than at level 0.
        if (!level) continue;
        for (const std::string& target : base.*improved) {
            const std::string* held = result.find(target);
            // Compared as numbers, since as texts "10" would sort before "9". Two upgrades of one
            // food at "2" and "10" give "10".
            if (!held || intOf(*held) < intOf(*level)) result.set(target, *level);
        }
    }
    return result;
}

}

void MapDataConfig::unmarshal(const std::string& id) {
    mapId = intOf(id);
    collect<FoodConfigTemplateByte>(id, foodConfigs);
    collect<FormulaConfigTemplateByte>(id, formulaConfigs);
    // These rows are not filtered by map, so each map holds the full table.
    forEachRow<CombineNameConfigTemplateByte>([this](const CombineNameConfigTemplate& row) {
        combineNameTable.emplace_back(std::make_shared<CombineNameConfig>())->unmarshal(row);
    });
    // The order of these five calls is the order of `areaConfigs`, and so of what `getAreaConfigs`
    // and `getUnlockAreaList` return.
    collect<TrayAreaConfigTemplateByte>(id, trayAreaConfigs, areaConfigs);
    collect<DishAreaConfigTemplateByte>(id, dishAreaConfigs, areaConfigs);
    collect<CookAreaConfigTemplateByte>(id, cookAreaConfigs, areaConfigs);
    collect<AnimAreaConfigTemplateByte>(id, animAreaConfigs, areaConfigs);
    collect<SpareAreaConfigTemplateByte>(id, spareAreaConfigs, areaConfigs);

    forEachRow<LevelConfigTemplateByte>([&](const LevelConfigTemplate& row) {
        const int levelId = intOf(row.key);
        // The map is read from the key: 12031 / 1000 is 12.
        if (levelId / 1000 != mapId) return;
        auto level = std::make_shared<LevelConfig>();
        level->unmarshal(row);
        // A side effect of the load: the hand speed of each level of the map is also put into the
        // storage, under its level id.
        storage().handSpeed.set(level->levelId, level->handSpeed);
        levelConfigs.push_back(level);
        if (isStar1Level(levelId)) star1LevelConfigs.push_back(level);
        if (isStar3Level(levelId)) star3LevelConfigs.push_back(level);
        // Levels 12031, 12032 and 12033 all land in slot 1203, in table order. This is the last
        // use of `level`, hence the move.
        subLevelMap[getMainLevelId(levelId)].push_back(std::move(level));
    });
    if (!levelConfigs.empty()) commonConfig = ConfigMan::getInstance()->getMapCommonConfig(id);

    forEachRow<RegionUnlockConfigTemplateByte>([&](const RegionUnlockConfigTemplate& row) {
        if (row.mapId != id) return;
        auto rule = std::make_shared<RegionUnlockConfig>();
        rule->unmarshal(row);
        regionUnlockConfigs.set(rule->id, rule);
    });
    forEachRow<UpgradeConfigTemplateByte>([this](const UpgradeConfigTemplate& row) {
        if (row.mapid != mapId) return;
        auto config = std::make_shared<UpgradeConfig>();
        config->unmarshal(row);
        checkIds(*config);
        // A reference into the map, so the assignment below fills the entry itself. The first row
        // met for an id sets up the bundle; its `unlockLevel` is provisional and is set again by
        // `_bakeUpgradeUnlockLevel`.
        std::shared_ptr<UpgradeConfigBundle>& item = upgradeConfigs[row.id];
        if (!item) {
            item = std::make_shared<UpgradeConfigBundle>();
            item->type = config->type;
            item->unlockLevel = config->unlockLevelId;
            item->id = config->id;
        }
        item->upgradeConfigList.push_back(std::move(config));
    });
    // Others rely on this order: the front is the base level, the second entry the first purchase,
    // the back the highest level. Rows of equal level keep their table order.
    for (auto& [upgradeId, item] : upgradeConfigs)
        std::ranges::stable_sort(item->upgradeConfigList, {}, [](auto& config) { return config->level; });
    forEachRow<DecorationBindConfigTemplateByte>([this](const DecorationBindConfigTemplate& row) {
        if (row.mapId != mapId) return;
        auto bind = std::make_shared<MapDecorationBindConfig>();
        bind->unmarshal(row);
        mapDecorationBindConfigs.set(bind->decorationId, bind);
    });
    forEachRow<LevelUnlockConfigTemplateByte>([this](const LevelUnlockConfigTemplate& row) {
        // Taken for all maps; `resetWithUnlockLevel` selects by level id later.
        levelUnlockConfigs.emplace_back(std::make_shared<LevelUnlockConfig>())->unmarshal(row);
    });
    forEachRow<FoodGroupConfigTemplateByte>([&](const FoodGroupConfigTemplate& row) {
        // Keeps the address of the table's row, not a copy, so the rows must stay in memory for as
        // long as this config is used.
        if (row.mapId == id) foodGroup.push_back(&row);
    });

    // The bake steps search foods, formulas, areas and upgrades, so they have to follow all the
    // loading above.
    _bakeMissingFormulaForFood();
    _bakeFormulaCookInfomation();
    _bakeUpgradeUnlockLevel();
}

/// Foods that name no formula take the first one that makes them.
void MapDataConfig::_bakeMissingFormulaForFood() {
    for (const std::shared_ptr<FoodConfig>& food : foodConfigs) {
        if (!food->formulaId.empty()) continue;
        // Formula outputs are numbers while food ids are texts, hence the conversion. A food that
        // no formula makes is left without one.
        const auto formula =
            std::ranges::find(formulaConfigs, intOf(food->id), [](auto& config) { return config->output; });
        if (formula == formulaConfigs.end()) continue;
        food->formulaId = (*formula)->id;
        // The ingredients must come from the same formula as the id, because `getFoodPrice` walks
        // them against it.
        food->ingredients = (*formula)->ingredients;
    }
}

void MapDataConfig::_bakeFormulaCookInfomation() {
    // Marks each formula that some phase of a cooker carries out. Phases with an id of 0 or less
    // have no formula, and ids that are not in the list are passed over.
    for (const std::shared_ptr<CookComponentConfig>& cooker : cookAreaConfigs)
        for (const Phase& phase : cooker->phases)
            if (phase.formulaId > 0)
                if (const auto formula = getFormulaById(engine::toText(phase.formulaId))) formula->isCookFormula = true;
}

/// An item can be bought from the level on that brings the first food which it has to do with.
void MapDataConfig::_bakeUpgradeUnlockLevel() {
    engine::OrderedMap<std::string, int> foodLevels;  // by id and by name
    for (const std::shared_ptr<FoodConfig>& food : foodConfigs) {
        // Only the first level of a food counts; a food without levels is taken as there from the
        // start, at 0.
        const int level = food->level.empty() ? 0 : intOf(food->level.front());
        foodLevels.set(food->name, level);
        foodLevels.set(food->id, level);
    }
    const auto firstLevel = [&](const std::string& food) { return foodLevels.get(food, kNeverUnlocked); };

    engine::OrderedMap<int, int> areaLevels;  // of several components in one area the last one decides
    // The earliest food decides: materials from levels 12051 and 12011 give 12011. An empty list
    // or unknown foods give `kNeverUnlocked`.
    const auto firstOf = [&](const std::vector<std::string>& foods) {
        int level = kNeverUnlocked;
        for (const std::string& food : foods) level = std::min(level, firstLevel(food));
        return level;
    };
    for (const auto& tray : trayAreaConfigs) areaLevels.set(tray->areaId, firstOf(tray->supplyMaterials));
    // A cooker is rated by what its formulas make, not by its own `supplyMaterial`.
    for (const auto& cooker : cookAreaConfigs) {
        std::vector<std::string> outputs;
        for (const Phase& phase : cooker->phases)
            if (const auto formula = getFormulaById(engine::toText(phase.formulaId)); formula && formula->output > 0)
                outputs.push_back(engine::toText(formula->output));
        areaLevels.set(cooker->areaId, firstOf(outputs));
    }
    for (const auto& dish : dishAreaConfigs)
        areaLevels.set(dish->areaId,
                       dish->supplyMaterial > 0 ? firstLevel(engine::toText(dish->supplyMaterial)) : kNeverUnlocked);
    for (const auto& spare : spareAreaConfigs) areaLevels.set(spare->areaId, firstOf(spare->supplyMaterials));

    for (auto& [id, item] : upgradeConfigs) {
        const std::vector<std::shared_ptr<UpgradeConfig>>& levels = item->upgradeConfigList;
        const UpgradeConfig& first = *levels[levels.size() > 1 ? 1 : 0];  // the first that has to be bought
        item->unlockLevel = first.unlockLevelId;
        // A level named in the row wins over one worked out from foods and areas. Items with a
        // single entry have nothing to buy and keep their column, even if it is 0.
        if (first.unlockLevelId > 0 || levels.size() < 2) continue;
        item->unlockLevel = kNeverUnlocked;
        // The trip through a number brings the id into the plain form that the keys have, so "012"
        // finds "12". Foods and areas then compete for the lowest level: a food from 12051 and an
        // area from 12011 give 12011.
        for (const std::string& food : first.foodIds)
            item->unlockLevel = std::min(item->unlockLevel, firstLevel(engine::toText(intOf(food))));
        for (const std::string& area : first.areaIds)
            item->unlockLevel = std::min(item->unlockLevel, areaLevels.get(intOf(area)));
    }
}

MapDataConfig::Kitchen MapDataConfig::kitchen() const {
    // Copies the lists but not the records, which both maps then share while one borrows from the
    // other.
    return {foodConfigs, formulaConfigs, combineNameTable, regionUnlockConfigs, mapDecorationBindConfigs,
            areaConfigs, upgradeConfigs};
}

void MapDataConfig::use(Kitchen kitchen) {
    foodConfigs = std::move(kitchen.foodConfigs);
    formulaConfigs = std::move(kitchen.formulaConfigs);
    combineNameTable = std::move(kitchen.combineNameTable);
    regionUnlockConfigs = std::move(kitchen.regionUnlockConfigs);
    mapDecorationBindConfigs = std::move(kitchen.mapDecorationBindConfigs);
    areaConfigs = std::move(kitchen.areaConfigs);
    upgradeConfigs = std::move(kitchen.upgradeConfigs);
}

void MapDataConfig::buildReferTo(const MapDataConfig& other) {
    // Saved only on the first switch. A second call without `restoreOwn` between them would
    // otherwise store the borrowed kitchen as the own one.
    if (!own_) own_ = kitchen();
    // If the other map is itself borrowing at the moment, its own kitchen is taken, not the one it
    // has on loan.
    use(other.own_ ? *other.own_ : other.kitchen());
}

void MapDataConfig::restoreOwn() {
    if (own_) use(std::move(*own_));
    // Moving out of an optional leaves it engaged. Without the reset the next `buildReferTo` would
    // save nothing, and the next restore would bring back moved-from lists.
    own_.reset();
}

std::shared_ptr<LevelConfig> MapDataConfig::getLevelConfig(const std::string& levelId) const {
    const auto level =
        std::ranges::find(levelConfigs, levelId, [](auto& l) -> const std::string& { return l->levelId; });
    return level == levelConfigs.end() ? nullptr : *level;
}

std::shared_ptr<FoodConfig> MapDataConfig::getFoodById(const std::string& id) const { return withId(foodConfigs, id); }
std::shared_ptr<FormulaConfig> MapDataConfig::getFormulaById(const std::string& id) const {
    return withId(formulaConfigs, id);
}

std::vector<std::string> MapDataConfig::getIngredientsOrder(const std::string& output) const {
    const std::shared_ptr<FoodConfig> food = getFoodById(output);
    return food ? food->ingredients_order : std::vector<std::string>();
}

int MapDataConfig::_getFoodInstantPrice(const std::string& id, int level) const {
    const std::shared_ptr<FoodConfig> food = getFoodById(id);
    return food ? food->getPrice(level) : 0;
}

int MapDataConfig::getFoodPrice(const std::string& id, const LevelMap& levelMap) const {
    // A price of its own above zero settles it. Otherwise the price comes from the ingredients by
    // recursion, which ends at priced foods or at foods without a formula, so formulas must not
    // lead back to themselves.
    if (const int price = _getFoodInstantPrice(id, intOf(levelMap.get(id))); price > 0) return price;
    const std::shared_ptr<FoodConfig> food = getFoodById(id);
    const std::shared_ptr<FormulaConfig> formula = food ? getFormulaById(food->formulaId) : nullptr;
    if (!formula) return 0;
    // The unnamed third parameter is the value so far. As it is ignored, ingredients priced 3 and
    // then 5 give 5 and not 8.
    const auto priceOf = [&](const std::string& ingredient, int position, int) {  // the last one counts, on purpose
        if (position >= 0) return getFoodPrice(ingredient, levelMap);
        engine::logError("MapDataConfig.prototype.getFoodPrice ---- ingredient ", ingredient,
                         " is not exists in formula ", food->formulaId, " when calculate price for food ", position);
        return 0;
    };
    return formula->walkIngredients(food->ingredients, priceOf, 0);
}

std::vector<std::shared_ptr<BasicAreaConfig>> MapDataConfig::getAreaConfigs(const std::string& areaId) const {
    // Components of every kind in the area, unlike the getters below, which each search the list
    // of one kind.
    return ofArea(areaConfigs, intOf(areaId));
}
std::vector<std::shared_ptr<TrayComponentConfig>> MapDataConfig::getTrayComponentsForArea(int areaId) const {
    return ofArea(trayAreaConfigs, areaId);
}
std::vector<std::shared_ptr<CookComponentConfig>> MapDataConfig::getCookComponentsForArea(int areaId) const {
    return ofArea(cookAreaConfigs, areaId);
}
std::vector<std::shared_ptr<DishComponentConfig>> MapDataConfig::getDishComponentsForArea(int areaId) const {
    return ofArea(dishAreaConfigs, areaId);
}
std::vector<std::shared_ptr<SpareComponentConfig>> MapDataConfig::getSpareComponentsForArea(int areaId) const {
    return ofArea(spareAreaConfigs, areaId);
}

std::vector<int> MapDataConfig::getUnlockAreaList(const std::string& levelId) const {
    const auto supplies = [](const BasicAreaConfig& area, const std::string& food) {
        const auto holds = [&](const std::vector<std::string>& foods) {
            return std::ranges::find(foods, food) != foods.end();
        };
        // The casts hold only while `type` matches the class of the record. Cookers and dishes
        // supply one material, trays and spares a list; animations supply none.
        switch (area.type) {
            case AreaComponentType::COOK:
                return engine::toText(static_cast<const CookComponentConfig&>(area).supplyMaterial) == food;
            case AreaComponentType::DISH:
                return engine::toText(static_cast<const DishComponentConfig&>(area).supplyMaterial) == food;
            case AreaComponentType::TRAY: return holds(static_cast<const TrayComponentConfig&>(area).supplyMaterials);
            case AreaComponentType::SPARE: return holds(static_cast<const SpareComponentConfig&>(area).supplyMaterials);
            default: return false;
        }
    };
    std::vector<int> areas;
    for (const std::shared_ptr<FoodConfig>& food : foodConfigs) {
        // A food is new on the first level of its list only; later entries do not open areas.
        if (food->level.empty() || food->level.front() != levelId) continue;
        for (const std::shared_ptr<BasicAreaConfig>& area : areaConfigs)
            if (supplies(*area, food->id) && std::ranges::find(areas, area->areaId) == areas.end())
                areas.push_back(area->areaId);
    }
    std::erase_if(areas, [this](int area) {  // those that an upgrade opens
        // Areas without a rule, without levels in it, or with a first level of 0 stay in the
        // result.
        const std::shared_ptr<RegionUnlockConfig> rule = getAreaUnlockConfig(area);
        return rule && !rule->level.empty() && intOf(rule->level.front()) != 0;
    });
    return areas;
}

int MapDataConfig::getUpgradeMaxLevel(int id) const {
    const std::shared_ptr<UpgradeConfigBundle> item = upgradeConfigs.get(id);
    // The list is sorted, so the last entry is the highest. An unknown id gives 0.
    return item && !item->upgradeConfigList.empty() ? item->upgradeConfigList.back()->level : 0;
}

LevelMap MapDataConfig::getFoodLevelMap(const LevelMap& upgradeLevelMap) const {
    return spread(upgradeConfigs, upgradeLevelMap, &UpgradeConfig::foodIds);
}
LevelMap MapDataConfig::getAreaLevelMap(const LevelMap& upgradeLevelMap) const {
    return spread(upgradeConfigs, upgradeLevelMap, &UpgradeConfig::areaIds);
}

// Works on a copy, so the caller's map stays as it was. Every rule up to the given level applies,
// and an imposed level replaces a higher one too: with upgrade 7 at 3 and a rule that sets it to 1
// from 12011 on, level 12021 is played with 1. Among rules for the same upgrade the later row
// wins.
LevelMap MapDataConfig::resetWithUnlockLevel(LevelMap upgradeMap, const std::string& levelId) const {
    for (const std::shared_ptr<LevelUnlockConfig>& imposed : levelUnlockConfigs)
        if (imposed->levelId <= intOf(levelId))
            upgradeMap.set(engine::toText(imposed->upgradeId), engine::toText(imposed->level));
    return upgradeMap;
}

void MapDataConfig::refreshUpgradeUnlock(int newestLevel) {
    // Rebuilt from nothing on each call, so items that no longer qualify are locked again. It
    // reflects the `upgradeConfigs` held at that moment.
    upgradeUnlockState.clear();
    for (const auto& [id, item] : upgradeConfigs)
        if (item->unlockLevel <= newestLevel) upgradeUnlockState.set(id, true);
}

int MapDataConfig::_getTotalUpgradeLevel(UpgradeType type, bool onlyUnlocked) const {
    int total = 0;
    for (const auto& [id, item] : upgradeConfigs) {
        const std::shared_ptr<UpgradeConfig> base = item->getConfig(0);
        // Adds up the highest levels that can be reached, not those bought. Items with maxima of 3
        // and 5 give 8, or 3 if the second is locked and `onlyUnlocked` is set. That filter
        // depends on the last `refreshUpgradeUnlock`.
        if (base && base->type == type && (!onlyUnlocked || isUpgradeUnlocked(id))) total += getUpgradeMaxLevel(id);
    }
    return total;
}

}
