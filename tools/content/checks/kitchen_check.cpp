/*
 * Checks that the tables describe kitchens that can be played: that the foods, formulas, areas,
 * upgrades and orders of a map fit together. Columns that hold numbers as text are tested first
 * for all maps, and a fault there ends the run, because later steps work with the numbers. Then
 * each map gets a checker with a menu that has no upgrades and no locked foods. It goes from foods
 * and formulas to areas, art, upgrades and levels. For a level it works out what can be made from
 * the areas that are open and compares this with the orders. Faults go into a shared report, so
 * one run can show many.
 */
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
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm_config.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::concat;
using engine::toText;

/// Whether an area is open in a level, without upgrades.
bool isOpen(const zr::MapDataConfig& map, int area, int levelId) {
    // An area without a rule is open from the start.
    const auto rule = map.getAreaUnlockConfig(area);
    if (!rule) return true;
    const std::vector<std::string>& range = rule->levelRange;
    // Two conditions must hold. The first "level" entry, if there is one, must be 0, as anything
    // else asks for an upgrade. The level must also lie in the range, both ends included:
    // [3005,3010] admits 3005 to 3010, and [3005] alone has no upper end.
    return (rule->level.empty() || zr::intOf(rule->level[0]) == 0) &&
           (range.empty() || zr::intOf(range[0]) <= levelId) && (range.size() < 2 || levelId <= zr::intOf(range[1]));
}

bool contains(const std::vector<std::string>& list, const std::string& entry) {
    return std::ranges::find(list, entry) != list.end();
}

/// Columns that are texts in the tables and numbers in the game.
template <class Table, class Row = typename Table::Row>
class NumberCheck {
public:
    explicit NumberCheck(Report& report) : report_(report) {}

    // Accepts a single number such as "3" or a list such as "[1,2,3]". A text that is no number
    // becomes -1 and fails. How many entries a list needs is not judged here but in cooker().
    void counts(const char* name, std::string Row::*column) {
        check(column, concat("\"", name, "\" holds whole numbers from 0"), [](const std::string& text) {
            const auto isCount = [](const std::string& entry) { return engine::tryParseInt(entry).value_or(-1) >= 0; };
            return text.starts_with('[') ? std::ranges::all_of(zr::bracketList(text), isCount) : isCount(text);
        });
    }
    // Zero is refused, and so is text that is no number, since it is read as 0. Unlike counts(), a
    // list without entries fails, because all_of alone would let it pass.
    void times(const char* name, std::string Row::*column) {
        check(column, concat("\"", name, "\" is a list of seconds above 0"), [](const std::string& text) {
            const auto isTime = [](const std::string& entry) { return engine::tryParseFloat(entry).value_or(0) > 0; };
            return !zr::bracketList(text).empty() && std::ranges::all_of(zr::bracketList(text), isTime);
        });
    }

private:
    // `fits` is a plain function pointer, so the lambdas handed in must not capture anything.
    void check(std::string Row::*column, const std::string& expected, bool (*fits)(const std::string&)) {
        // Empty columns are passed over. Whether one may be empty can depend on its neighbours, as
        // with "phaseTime2", and cooker() decides that.
        for (const Row* row : Table::Lis())
            if (!(row->*column).empty() && !fits(row->*column))
                report_.error(placeOf(Table::kName, row->key), expected);
    }
    Report& report_;
};

// Reads whole tables and not one map's rows, so it runs once, ahead of the checkers for the single
// maps.
void checkNumbers(Report& report) {
    using Cooker = zr::CookAreaConfigTemplate;
    NumberCheck<zr::CookAreaConfigTemplateByte> cookers(report);
    cookers.times("phaseTime1", &Cooker::phaseTime1);
    cookers.times("phaseTime2", &Cooker::phaseTime2);
    cookers.counts("autoGatherCount", &Cooker::autoGatherCount);
    cookers.counts("gatherCount", &Cooker::gatherCount);
    cookers.counts("cookTypeParam", &Cooker::cookTypeParam);
    NumberCheck<zr::FormulaConfigTemplateByte> formulas(report);
    formulas.counts("priority", &zr::FormulaConfigTemplate::priority);
    formulas.counts("priceWeights", &zr::FormulaConfigTemplate::priceWeights);
    NumberCheck<zr::FoodConfigTemplateByte>(report).counts("price", &zr::FoodConfigTemplate::price);
    NumberCheck<zr::TrayAreaConfigTemplateByte>(report).counts("destroyTime", &zr::TrayAreaConfigTemplate::destroyTime);
    NumberCheck<zr::AnimAreaConfigTemplateByte>(report).times("animTimes", &zr::AnimAreaConfigTemplate::animTimes);
}

// A 0 marks an unused output: 3012, 0, 3013, 0 gives {3012, 3013}. The result is empty for a
// formula that makes nothing, such as one for cleaning.
std::vector<int> outputsOf(const zr::FormulaConfig& formula) {
    std::vector outputs{formula.output, formula.output2, formula.output3, formula.output4};
    std::erase(outputs, 0);
    return outputs;
}

// True without ingredients, and also when the one ingredient is the output itself: a machine whose
// formula turns 3012 into 3012 draws on nothing else.
bool needsNoInput(const zr::FormulaConfig& formula) {
    return formula.ingredients.empty() || formula.ingredients == std::vector{toText(formula.output)};
}

class KitchenCheck {
public:
    KitchenCheck(Report& report, const std::string& mapId)
        : report_(report), man_(zr::ConfigMan::getInstance()), map_(*man_->loadMapDataConfig(mapId)) {
        // No food is locked and no upgrade is owned in this menu, so prices and formulas are
        // judged as a new player meets them.
        const zr::MenuConfig menu{map_.foodConfigs, map_.formulaConfigs, map_.combineNameTable};
        menu_.resetWithConfig(menu, /*foodLevelMap=*/{}, /*upgradeLevelMap=*/{}, /*upgradeLevelsSpecified=*/false,
                              /*lockedFoods=*/"", mapId, /*map=*/nullptr);
    }

    // The lesson about the first purchase belongs to the first map alone, and food groups matter
    // only where orders are generated. Levels come last, one by one.
    void run(bool isFirstMap) {
        foods();
        formulas();
        areas();
        checkKitchenArt(report_, toText(map_.mapId));
        upgrades();
        if (isFirstMap) firstPurchase();
        if (map_.commonConfig->dynamicTimeLine) foodGroups();
        for (const auto& level : map_.levelConfigs) orders(*level);
    }

private:
    // T is the class of a table; its kName and the key of the row together tell where the fault
    // lies.
    template <class T>
    void fault(std::string_view key, std::string_view text) {
        report_.error(placeOf(T::kName, key), text);
    }

    void foods() {
        for (const auto& food : map_.foodConfigs) {
            const auto wrong = [&](std::string_view text) { fault<zr::FoodConfigTemplateByte>(food->id, text); };
            if (food->image.empty() || !food->image[0].starts_with('#')) wrong("\"image\" is a list like [#bun]");
            if (food->scaleInTray <= 0) wrong("\"scaleInTray\" must be above 0");
            // The menu is asked for the price and not the row, so a food without a price of its
            // own passes when its ingredients bring one.
            if (food->canServeCustomer() && menu_.getFoodPrice(zr::intOf(food->id)) <= 0)
                wrong("it is served but has no price, and neither has what is in it");
            if (food->useCombineImage && std::ranges::none_of(map_.combineNameTable, [&](auto& row) {
                    return toText(row->outputId) == food->id;
                }))
                wrong("with \"useCombineImage\" it needs a CombineName row");
            if (!food->formulaId.empty() && !map_.getFormulaById(food->formulaId))
                wrong("its formula belongs to another map");
            // The formula "0" on the menu's copy of a food is taken as the sign that its
            // ingredients did not fit the formula.
            if (const auto* built = menu_.getFoodById(zr::intOf(food->id)); built && built->formulaId == "0")
                wrong("its \"ingredients\" are some of its formula's, in the same order");
        }
    }

    // Follows the formulas backwards from `part` and looks for `id` among the ingredients. If 1 is
    // made of 2 and 2 of 1, the call for (1, 1) meets 2, goes on with (1, 2), meets 1 there and
    // returns true.
    bool isMadeOfItself(const std::string& id, const std::string& part, int depth = 0) const {
        // Stops the search when it runs round a circle that does not contain `id`. A chain this
        // long therefore counts as a circle too, even if it would end.
        if (depth > 10) return true;
        for (const auto& formula : map_.formulaConfigs) {
            if (toText(formula->output) != part) continue;
            for (const std::string& ingredient : formula->ingredients) {
                // A priced food made by hand or in a cooker from nothing but itself is a machine
                // that dispenses it. That is allowed, so this ingredient is not followed.
                const bool machine = ingredient == part && formula->ingredients.size() == 1 && !formula->autoApply &&
                                     map_.getFoodById(part) && map_.getFoodById(part)->getPrice(0) > 0;
                if (!machine && (ingredient == id || isMadeOfItself(id, ingredient, depth + 1))) return true;
            }
        }
        return false;
    }

    void formulas() {
        // Shared by all formulas of the map. The flag is part of the entry, so a formula that
        // applies by itself may have the same order as one that does not.
        std::set<std::pair<bool, std::vector<std::string>>> orders;
        for (const auto& formula : map_.formulaConfigs) {
            const auto wrong = [&](std::string_view text) { fault<zr::FormulaConfigTemplateByte>(formula->id, text); };
            const std::string output = toText(formula->output);
            for (const int made : outputsOf(*formula))
                if (!menu_.getFoodById(made)) wrong("its output belongs to another map");
            for (const std::string& ingredient : formula->ingredients)
                if (!map_.getFoodById(ingredient)) wrong(concat("food ", ingredient, " belongs to another map"));
            // Priorities must match the ingredients one to one when given, while "priceWeights"
            // below may be shorter than the list of ingredients.
            if (!formula->priority.empty() && formula->priority.size() != formula->ingredients.size())
                wrong("\"priority\" is empty or has one number for each ingredient");
            if (formula->priceWeights.size() > formula->ingredients.size())
                wrong("it has more \"priceWeights\" than ingredients");
            if (isMadeOfItself(output, output)) wrong("the food is made of itself");
            // insert() reports false when the order is already taken, by which a clash shows up at
            // the later of two formulas.
            for (const std::vector<std::string>& order : formula->patterns)
                if (!order.empty() && !orders.insert({formula->autoApply, order}).second) {
                    // One report for a formula is enough, so its remaining orders are neither
                    // compared nor entered.
                    wrong("another formula begins with the same ingredients in the same order");
                    break;
                }
            // A formula that is completed inside a cooker does not build up on a tray, so its
            // stages need no foods of their own.
            if (formula->autoApply && !joinsInCooker(*formula)) stages(*formula);
            if (!formula->autoApply && !formula->isCookFormula && !changesOnTray(*formula))
                wrong("no cooker names it, and as a change by hand it needs a tray for its one food and the result");
        }
    }

    /// An ingredient is added to a food that waits in a cooker, and another cooker of that area goes on with both.
    bool joinsInCooker(const zr::FormulaConfig& formula) const {
        // `second` takes the finished mixture; `first` stands in the same area, has "recook" and
        // makes one of the ingredients. If 3011 waits in the first and 3011 with 3012 gives 3013,
        // the second must have 3013 as its "supplyMaterial".
        return std::ranges::any_of(map_.cookAreaConfigs, [&](auto& second) {
            return second->supplyMaterial == formula.output &&
                   std::ranges::any_of(map_.getCookComponentsForArea(second->areaId), [&](auto& first) {
                       const auto made = formulaOf(*first);
                       return first->recook && made && contains(formula.ingredients, toText(made->output));
                   });
        });
    }
    bool changesOnTray(const zr::FormulaConfig& formula) const {
        // The same tray must accept the food before and after the change, because it stays where
        // it is.
        return formula.ingredients.size() == 1 && std::ranges::any_of(map_.trayAreaConfigs, [&](auto& tray) {
                   return contains(tray->supplyMaterials, formula.ingredients[0]) &&
                          contains(tray->supplyMaterials, toText(formula.output));
               });
    }
    // Looks at the first phase alone; a second one makes the burnt food. Null when there is no
    // phase or its formula is not of this map, so callers test the result.
    std::shared_ptr<zr::FormulaConfig> formulaOf(const zr::CookComponentConfig& cooker) const {
        return cooker.phases.empty() ? nullptr : map_.getFormulaById(toText(cooker.phases[0].formulaId));
    }

    /// On its way to a dish, a tray shows every stage as a food, and has to be allowed to hold it.
    void stages(const zr::FormulaConfig& formula) {
        const auto wrong = [&](std::string_view text) { fault<zr::FormulaConfigTemplateByte>(formula.id, text); };
        for (const std::vector<std::string>& order : formula.patterns) {
            // For the order a, b, c the stages are a, then a + b, then a + b + c. The last one is
            // the finished dish and must be allowed on a tray as well.
            for (size_t length = 1; length <= order.size(); ++length) {
                const std::string stage = stageOf({order.begin(), order.begin() + ptrdiff_t(length)});
                if (stage.empty())
                    wrong(concat("no food stands for ", engine::joinTexts(std::span(order).first(length), " + ")));
                else if (std::ranges::none_of(map_.trayAreaConfigs,
                                              [&](auto& t) { return contains(t->supplyMaterials, stage); }))
                    wrong(concat("no tray may hold food ", stage));
            }
            for (const std::string& later : std::span(order).subspan(1)) {
                // Being added later is no harm if the food also begins some formula that applies
                // by itself: then it can lie on a tray first and still lead to something.
                const bool beginsSomething = std::ranges::any_of(map_.formulaConfigs, [&](auto& f) {
                    return f->autoApply && std::ranges::any_of(f->patterns, [&](auto& p) { return p[0] == later; });
                });
                // Ends with the first food that would be stuck, while the stages above are
                // reported one by one until then.
                for (const auto& tray : map_.trayAreaConfigs)
                    if (!beginsSomething && contains(tray->supplyMaterials, later))
                        return wrong(concat("food ", later, " is only added later: alone on a tray it would be stuck"));
            }
        }
    }
    // Finds the food that stands for these ingredients in whatever order they came. A single one
    // stands for itself; an empty text means that there is none.
    std::string stageOf(std::vector<std::string> together) const {
        if (together.size() == 1) return together[0];
        const auto same = [&](std::vector<std::string> others) {
            std::ranges::sort(others);
            return others == together;
        };
        // `same` sees `together` by reference and sorts only the other side, so this must happen
        // before its first use.
        std::ranges::sort(together);
        // Formulas that apply by themselves go first; a food that merely lists these ingredients
        // is the second choice.
        for (const auto& formula : map_.formulaConfigs)
            if (formula->autoApply && same(formula->ingredients)) return toText(formula->output);
        for (const auto& food : map_.foodConfigs)
            if (same(food->ingredients)) return food->id;
        return "";
    }

    void areas() {
        // Looks from the board to the tables: each area on the map needs something that stands in
        // it. eachRow() tests the other direction.
        for (const auto& area : man_->loadMapConfig(toText(map_.mapId))->supplyAreas)
            if (map_.getAreaConfigs(toText(area->areaId)).empty())
                fault<zr::MapSupplyConfigTemplateByte>(toText(area->areaId),
                                                       "no cooker, tray, stack or slot stands there");

        eachRow<zr::CookAreaConfigTemplateByte>(&KitchenCheck::cooker);
        eachRow<zr::DishAreaConfigTemplateByte>(&KitchenCheck::stack);
        eachRow<zr::TrayAreaConfigTemplateByte>(&KitchenCheck::tray);
        eachRow<zr::SpareAreaConfigTemplateByte>(&KitchenCheck::spare);
        eachRow<zr::AnimAreaConfigTemplateByte>(&KitchenCheck::worker);
    }

    using Wrong = std::function<void(std::string_view)>;
    // Runs one check over the rows of a table that belong to this map. `wrong` already knows table
    // and key, so the checks need only say what is amiss. A row in a foreign area is reported and
    // then still checked.
    template <class Table>
    void eachRow(void (KitchenCheck::*check)(const typename Table::Row&, const Wrong&) const) {
        for (const auto* row : Table::Lis()) {
            if (row->mapId != toText(map_.mapId)) continue;
            const Wrong wrong = [&](std::string_view text) { fault<Table>(row->key, text); };
            const auto& board = man_->loadMapConfig(row->mapId)->supplyAreas;
            if (std::ranges::none_of(board, [&](auto& area) { return toText(area->areaId) == row->areaId; }))
                wrong("its area belongs to another map");
            (this->*check)(*row, wrong);
        }
    }

    void cooker(const zr::CookAreaConfigTemplate& row, const Wrong& wrong) const {
        // "3" and "[1,2,3]" pass, "[1,2]" does not: with a comma there must be a number for each
        // area level. Texts without a comma were already judged by checkNumbers().
        for (const std::string* count : {&row.autoGatherCount, &row.gatherCount, &row.cookTypeParam})
            if (count->find(',') != std::string::npos && zr::bracketList(*count).size() != 3)
                wrong("a count is one number, or a list with one for each of the three area levels");
        if (!row.audioWork.empty() && row.audioWorkStop.empty()) wrong("a looping sound needs \"audioWorkStop\"");
        if (row.cookType != 0 && row.cookType != 1) wrong("cookers are plain (0) or need cleaning (1)");
        // The lookup may come back null, also for the id 0 of a cooker that never burns. The
        // result counts only when an id is set.
        const auto burnt = map_.getFormulaById(toText(row.phaseFormulaId2));
        if (row.phaseFormulaId2 > 0 && !(burnt && menu_.isFoodScorched(burnt->output)))
            wrong("phase 2 makes a burnt food, of type d");
        // Unequal when just one of the two is given. Both together or none at all make the sides
        // equal.
        if ((row.phaseFormulaId2 > 0) != !row.phaseTime2.empty())
            wrong("phase 2 needs a time and a formula, or neither");

        // The row is turned into the game's own form, so phases and counts are read below as the
        // game reads them.
        zr::CookComponentConfig config;
        config.unmarshal(row);
        const auto formula = formulaOf(config);
        if (row.cookType == int(zr::CookSubType::CLEAN)) {
            if (config.phases.empty() || config.getCookTypeParam(0) < 1)
                wrong("cleaning has a \"phaseTime1\" and at least 1 use in \"cookTypeParam\"");
            // A formula is optional for cleaning. If there is one, it must have an ingredient to
            // show but no output.
            if (formula && (!outputsOf(*formula).empty() || needsNoInput(*formula)))
                wrong("a formula for cleaning makes nothing: its ingredient is what the cooker shows meanwhile");
            // A single level with locked foods anywhere on the map is enough, since the cooker and
            // its formula are shared by all levels.
            if (formula &&
                std::ranges::any_of(map_.levelConfigs, [](auto& level) { return !level->lockedFoods.empty(); }))
                wrong("a level with \"lockedFoods\" drops every formula that makes nothing, and so that for cleaning");
            // front() is the row that comes first in this area, maybe this one itself.
            if (map_.getCookComponentsForArea(zr::intOf(row.areaId)).front()->cookType != row.cookType)
                wrong("cleaning is the first row of its area, or the tap would go to a cooker");
            // The rest is about making and handing out food, which cleaning does not do.
            return;
        }
        // Returns because the tests that follow read from the formula.
        if (!formula) return wrong("phase 1 needs a time and a formula of this map");
        if (row.autoStart && row.supplyMaterial.empty())
            wrong("a machine starts again only when it has a \"supplyMaterial\"");
        // A cooker takes in one food: the ingredients must be exactly the list [supplyMaterial],
        // unless the formula needs nothing from outside.
        if (!needsNoInput(*formula) && formula->ingredients != std::vector{row.supplyMaterial})
            wrong("\"supplyMaterial\" is the one ingredient of its first formula");
        // Index 0 is the count before any upgrade, so the cooker has to work with that.
        if (config.getGatherCount(0) < 1) wrong("with a \"gatherCount\" of 0 its food could never be taken");
        if (row.recook) recook(config, *formula, wrong);
        delivery(config, *formula, wrong);
    }

    void recook(const zr::CookComponentConfig& first, const zr::FormulaConfig& formula, const Wrong& wrong) const {
        if (first.phases.size() > 1) wrong("a food that waits for a second cooker does not burn");
        // The next cooker may take the food as it is or a mixture that contains it. With 3011
        // waiting, a "supplyMaterial" of 3011 fits, and so does 3013 if it combines from 3011 and
        // 3012.
        const auto goesOn = [&](const auto& second) {
            return second->supplyMaterial == formula.output ||
                   contains(menu_.getCombineFormulaForOutput(second->supplyMaterial), toText(formula.output));
        };
        if (std::ranges::none_of(map_.getCookComponentsForArea(first.areaId), goesOn))
            wrong("with \"recook\" another cooker of its area must go on with its food");
    }

    void delivery(const zr::CookComponentConfig& cooker, const zr::FormulaConfig& formula, const Wrong& wrong) const {
        // Both must hold: a stack keeps this food, and the cooker is bound to the area of that
        // stack.
        const auto hasStackFor = [&](int food) {
            return std::ranges::any_of(map_.dishAreaConfigs, [&](auto& stack) {
                return stack->supplyMaterial == food && contains(cooker.bindDishAreas, toText(stack->areaId));
            });
        };
        const bool gathers = cooker.getAutoGatherCount(0) > 0, hasStacks = !cooker.bindDishAreas.empty();
        // Being bound to stacks, or being allowed to deliver nowhere else, asks for a stack for
        // each output, as the food could not leave otherwise.
        if ((hasStacks || cooker.foodToDishOnly) && !std::ranges::all_of(outputsOf(formula), hasStackFor))
            wrong("\"bindDishAreas\" names a stack for each of its outputs");
        // A tap does not bring out the second to fourth output, so several outputs need a way to
        // leave without one.
        if (outputsOf(formula).size() > 1 && !gathers && !cooker.foodToDishOnly)
            wrong("further outputs leave it only with \"foodToDishOnly\" or an \"autoGatherCount\"");
        // Such a machine waits for its stack to run low, so the stack of just this food has to be
        // among those it is bound to.
        if (cooker.autoStart && gathers && needsNoInput(formula) && !hasStackFor(cooker.supplyMaterial))
            wrong("a machine that empties itself starts again only when its own stack of \"supplyMaterial\" runs out");
    }

    void stack(const zr::DishAreaConfigTemplate& row, const Wrong& wrong) const {
        const bool filled = std::ranges::any_of(
            map_.cookAreaConfigs, [&](auto& cooker) { return contains(cooker->bindDishAreas, row.areaId); });
        // Two rules in one: a stack that a cooker fills needs a limit or a duration of at least 1,
        // so limit 3 with duration 0 passes; one that nobody fills needs exactly -1 and 0.
        // makeableFoods() knows a bin by a negative limit without duration.
        if (filled ? row.limit < 1 && row.duration < 1 : row.limit != -1 || row.duration)
            wrong("a bin has limit -1 and no duration; a shelf that a machine fills has a limit or a duration");
        // A limit of -1 means no limit, so only positive ones are compared.
        if (row.limit > 0 && row.originalCount > row.limit) wrong("it begins with more than its limit");
        ownFoods({toText(row.supplyMaterial)}, wrong);
    }

    void tray(const zr::TrayAreaConfigTemplate& row, const Wrong& wrong) const {
        ownFoods(zr::bracketList(row.supplyMaterials), wrong);
        cookerAreas(zr::bracketList(row.bindCookAreas), wrong);
        const std::vector<std::string> held = zr::bracketList(row.supplyMaterials);
        // Asks the menu what this one food turns into by itself; no output means that the column
        // has no effect to name.
        if (!row.combineOneMaterial.empty() && !menu_.getCombineOutput({row.combineOneMaterial}, 0))
            wrong("\"combineOneMaterial\" needs a formula that applies by itself to this one food");
        if (!row.combineOneMaterial.empty() && !contains(held, row.combineOneMaterial))
            wrong("its \"combineOneMaterial\" is one of its \"supplyMaterials\"");
        // The foods on the tray have to match the bound cookers only if it hands them on by
        // itself.
        if (row.autoToCook) handsOn(held, zr::bracketList(row.bindCookAreas), wrong);
    }

    /// A tray hands a food on only at the moment in which it is made, so a cooker must be free for it then.
    void handsOn(const std::vector<std::string>& held, const std::vector<std::string>& bound,
                 const Wrong& wrong) const {
        if (bound.empty()) return wrong("with \"autoToCook\" it needs \"bindCookAreas\" to wait for");
        for (const auto& cooker : map_.cookAreaConfigs) {
            // Goes through the cookers of the whole map, not just the bound ones. If the tray
            // holds 3011 and some cooker takes it, one of the bound areas must have a cooker that
            // takes 3011 too.
            const auto takesIt = [&](auto& other) {
                return other->supplyMaterial == cooker->supplyMaterial && contains(bound, toText(other->areaId));
            };
            const std::string food = toText(cooker->supplyMaterial);
            if (contains(held, food) && std::ranges::none_of(map_.cookAreaConfigs, takesIt))
                return wrong(concat("none of its \"bindCookAreas\" takes food ", food));
        }
    }

    void spare(const zr::SpareAreaConfigTemplate& row, const Wrong& wrong) const {
        ownFoods(zr::bracketList(row.supplyMaterials), wrong);
    }

    void worker(const zr::AnimAreaConfigTemplate& row, const Wrong& wrong) const {
        cookerAreas(zr::bracketList(row.supplyAreaIds), wrong);
    }

    // The list must not be empty here, whereas cookerAreas() lets an empty one pass: a tray may be
    // bound to no cooker but has to hold something.
    void ownFoods(const std::vector<std::string>& ids, const Wrong& wrong) const {
        if (ids.empty()) wrong("it holds no food");
        for (const std::string& id : ids)
            if (!map_.getFoodById(id)) wrong(concat("food ", id, " is not of this map"));
    }
    void cookerAreas(const std::vector<std::string>& ids, const Wrong& wrong) const {
        for (const std::string& id : ids)
            if (map_.getCookComponentsForArea(zr::intOf(id)).empty()) wrong(concat("area ", id, " has no cooker"));
    }

    /// The upgrade popup shows two figures of a kitchen item besides its time: each changes at both steps or at
    /// neither.
    void upgrades() {
        for (const auto& [id, item] : map_.upgradeConfigs) {
            if (item->type != zr::UpgradeType::COOK) continue;
            // The index is the upgrade level, from 0 for none to 2. `portions` adds up what the
            // item's cookers give and `open` counts the areas that are open.
            int cookers = 0, portions[3] = {}, open[3] = {};
            for (const std::string& area : item->getConfig(0)->areaIds) {
                const auto rule = map_.getAreaUnlockConfig(zr::intOf(area));
                // An area without a rule, or with a rule that names no level, counts as open from
                // 0.
                const int from = rule && !rule->level.empty() ? zr::intOf(rule->level[0]) : 0;
                // Adds 1 for each level at which the area is open: one that opens at 1 adds 0, 1,
                // 1.
                for (int level = 0; level < 3; ++level) open[level] += from <= level;
                for (const auto& cooker : map_.getCookComponentsForArea(zr::intOf(area))) {
                    ++cookers;
                    for (int level = 0; level < 3; ++level)
                        portions[level] += cooker->getGatherCount(level) + cooker->getAutoGatherCount(level);
                }
            }
            // Compares whether the first step changes something with whether the second does. 1,
            // 2, 3 and 2, 2, 2 are even; 1, 2, 2 is not, as the second step would show no gain.
            const auto even = [](const int(&figure)[3]) {
                return (figure[0] != figure[1]) == (figure[1] != figure[2]);
            };
            if (!cookers) report_.error(itemPlace(id), "a kitchen item improves a cooker");
            if (!even(portions) || !even(open))
                report_.error(itemPlace(id), "its portions, and its open areas, change at both steps or at neither");
        }
    }
    // The first row with this id stands for the item. The name of the table alone is the answer
    // when no row has it.
    static std::string itemPlace(int id) {
        for (const auto* row : zr::UpgradeConfigTemplateByte::Lis())
            if (row->id == id) return placeOf(zr::UpgradeConfigTemplateByte::kName, row->key);
        return "Upgrade";
    }

    /// After the fourth slot the market teaches to buy its 7th item and points at the 6th. A player may own no more
    /// than what the first stars up to there bring.
    void firstPurchase() {
        // The last level that may bring coins before the lesson, 1041 for map 1.
        const int slot = map_.mapId * 1000 + 41;
        std::vector<std::shared_ptr<zr::UpgradeConfigBundle>> items;
        for (const auto& [id, item] : map_.upgradeConfigs) items.push_back(item);
        // The market shows items by their priority. The sort is stable, so equal priorities keep
        // the order of the configuration, and the places 6 and 5 below always mean the same items.
        std::ranges::stable_sort(items, {}, [](auto& item) { return item->getConfig(0)->showPriority; });
        if (items.size() < 7) return report_.error("Upgrade", "the first market needs at least 7 items");
        int coins = 0;
        // A pass type of 0 gives its value in coins. For the others ten coins are counted for each
        // unit, so a value of 12 adds 120.
        for (const auto& level : map_.star1LevelConfigs)
            if (zr::intOf(level->levelId) <= slot)
                coins += level->levelPassType == 0 ? level->levelPassValue : 10 * level->levelPassValue;
        // Counted from 0, these are the 7th and the 6th item. Both must be open, and the coins
        // must pay for the first step of both together.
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
            // Passes over foods that are not served, unless their type contains an "e".
            if (!food->canServeCustomer() && food->type.find('e') == std::string::npos) continue;
            // One row must meet all four conditions; a matching name in one row and good weights
            // in another do not add up.
            if (std::ranges::none_of(map_.foodGroup, [&](auto* row) {
                    return toText(row->id) == food->id && row->name == food->name && row->weight > 0 &&
                           row->groupWeight > 0;
                }))
                fault<zr::FoodConfigTemplateByte>(food->id,
                                                  "it needs a FoodGroup row with its name and weights above 0");
        }
    }

    /// All that the open bins and cookers of a level lead to.
    std::set<int> makeableFoods(int level) const {
        std::set<int> foods;
        std::vector<std::shared_ptr<zr::FormulaConfig>> usable;
        // The starting stock: bins without limit or duration. Shelves are left out, as their food
        // must first come from a cooker.
        for (const auto& bin : map_.dishAreaConfigs)
            if (bin->limit < 0 && !bin->duration && isOpen(map_, bin->areaId, level)) foods.insert(bin->supplyMaterial);
        for (const auto& cooker : map_.cookAreaConfigs)
            if (formulaOf(*cooker) && isOpen(map_, cooker->areaId, level)) usable.push_back(formulaOf(*cooker));
        // Formulas that apply by themselves or by hand need no cooker, so no area has to be open
        // for them.
        for (const auto& formula : map_.formulaConfigs)
            if (formula->autoApply || !formula->isCookFormula) usable.push_back(formula);

        const auto isThere = [&](const std::string& food) { return foods.contains(zr::intOf(food)); };
        // Repeats until a round adds nothing. exchange() hands out the old flag and clears it, so
        // just a new food starts another round. With 3001 in a bin, 3001 to 3002 and then 3002 to
        // 3003 are both found, whatever order the formulas have.
        for (bool grew = true; std::exchange(grew, false);)
            for (const auto& formula : usable) {
                if (!needsNoInput(*formula) && !std::ranges::all_of(formula->ingredients, isThere)) continue;
                // A food that does not exist yet at this level is left out, and with it what could
                // only be made from it.
                for (const int output : outputsOf(*formula))
                    if (menu_.isFoodExistsInLevel(output, level)) grew |= foods.insert(output).second;
            }
        return foods;
    }

    /// Any dish of the level's menu may be dealt.
    void generatedOrders(const zr::LevelConfig& level, const Wrong& wrong) const {
        const int id = zr::intOf(level.levelId);
        const std::set<int> makeable = makeableFoods(id);
        // foodGroup is what orders are drawn from, so each of its foods that exists at this level
        // must be makeable. The first that is not ends the check.
        for (const auto* row : map_.foodGroup)
            if (menu_.isFoodExistsInLevel(row->id, id) && !makeable.contains(row->id))
                return wrong(concat("food ", row->id, " cannot be made with what is open"));
        // "snow,2#3,-1" gives the pieces "snow,2" and "3,-1". Each needs the name of a food or
        // group and a whole number, which may be negative. An empty column yields an empty piece,
        // which passes.
        for (const std::string& fix : engine::split(level.foodWeightFix, "#")) {
            const std::vector<std::string> parts = engine::split(fix, ",");
            const auto isNamed = [&](auto* row) { return row->name == parts[0] || row->groupName == parts[0]; };
            if (!fix.empty() &&
                (parts.size() != 2 || !engine::tryParseInt(parts[1]) || std::ranges::none_of(map_.foodGroup, isNamed)))
                wrong("\"foodWeightFix\" adds numbers to foods and groups of FoodGroup, like \"snow,2#3,-1\"");
        }
    }

    void orders(const zr::LevelConfig& level) {
        const auto wrong = [&](std::string_view text) { fault<zr::LevelConfigTemplateByte>(level.levelId, text); };
        const auto config = man_->getLevelGameConfig(level.levelId);
        // Without written customers the level depends on generated ones, which only a map with
        // "dynamicTimeLine" has.
        if (!config->customerLevel || config->customerLevel->customerList.empty()) {
            if (!map_.commonConfig->dynamicTimeLine) return wrong("no customers come: it has no row in TimeLines");
            // The longest density stands in when no shortest one is given.
            const float density = level.minDensity > 0 ? level.minDensity : level.maxDensity;
            if (density < 1 || density > 3 || level.minSpawn <= 0 || level.maxSpawn < level.minSpawn ||
                level.customerCount < 1)
                wrong("generated customers need a count, a density from 1 to 3 and the shortest and longest gap");
            return generatedOrders(level, wrong);
        }
        const int id = zr::intOf(level.levelId);
        // The count is compared only without a timeout; a level that runs against the clock may
        // name another number.
        if (level.timeout == 0 && level.customerCount != int(config->customerLevel->customerList.size()))
            wrong(
                concat("\"customerCount\" must be ", config->customerLevel->customerList.size(), ", as in TimeLines"));
        // Worked out once for the level, as it is the same for all its customers.
        const std::set<int> makeable = makeableFoods(id);
        for (const auto& customer : config->customerLevel->customerList) {
            if (customer->_timeLineConfig.foods.size() > 3) return wrong("a customer orders 1 to 3 foods");
            // The tests go from the plain to the involved: known and served here, not of a later
            // level, makeable. The first fault ends the level, so the report names the nearest
            // cause.
            for (const int ordered : customer->_timeLineConfig.foods) {
                const auto food = map_.getFoodById(toText(ordered));
                if (!food || !food->canServeCustomer())
                    return wrong(concat("food ", ordered, " cannot be served here"));
                if (!food->level.empty() && zr::intOf(food->level[0]) > id)
                    return wrong(concat("food ", ordered, " comes later"));
                if (!makeable.contains(ordered))
                    return wrong(concat("food ", ordered, " cannot be made with what is open"));
            }
        }
    }

    Report& report_;
    // Declared before map_, which is loaded through it: members are set up in this order, whatever
    // the constructor's list says.
    const engine::Ref<zr::ConfigMan> man_;
    const zr::MapDataConfig& map_;
    zr::FoodMan menu_;  // without upgrades, nothing locked
};

}

void checkKitchens(Report& report) {
    // The report may already hold errors of other checks, so the count is compared with this one
    // and not with 0.
    const auto before = report.errors();
    checkNumbers(report);
    if (report.errors() > before) return;
    size_t digits = 0;
    for (const auto* food : zr::FoodConfigTemplateByte::Lis()) {  // locked foods are found by their digits
        if (digits && food->key.size() != digits)
            report.error(placeOf(zr::FoodConfigTemplateByte::kName, food->key),
                         "all food ids have the same number of digits");
        // Each key is measured against the one before it. The starting 0 spares the first: after
        // 3001, a 30010 is reported.
        digits = food->key.size();
    }
    const std::vector<std::string> maps = zr::ConfigMan::getInstance()->mapIdOrders;
    // A fresh checker for each map keeps menus apart; the first in the order is the one with the
    // lesson in the market.
    for (const std::string& map : maps) KitchenCheck(report, map).run(map == maps.front());
}

}
