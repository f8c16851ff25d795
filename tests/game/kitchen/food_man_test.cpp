/*
 * Builds a small menu in memory and checks what FoodMan makes of it: combinations, recipes,
 * prices, the foods of a level, pictures and the handling of bad rows. The fixture lays down nine
 * foods and four formulas; a test changes them and then calls build(), which loads the menu into a
 * new FoodMan under given upgrade levels and locks. Changes therefore belong before build(), and
 * what it returns is valid only until the next call.
 */
#include "game/kitchen/foods/food_man.h"
#include <gtest/gtest.h>

#include "tests/support/test_engine.h"

using namespace zr;
using Ids = FoodMan::Ids;

namespace {

/// 101 + 102 = 201; 101 + 102 + 103 = 301, with 202 as its stage without 102; 301 and 104 become 401 by hand; 102 is
/// cooked from 105.
class FoodManTest : public testing::Test {
protected:
    FoodManTest() {
        for (const char* id : {"101", "102", "103", "104", "105", "201", "202", "301", "401"})
            menu.foods.push_back(std::make_shared<FoodConfig>(FoodConfig{.id = id, .mapId = "1"}));
        formula({"101", "102"}, {"2", "1"}, 201).autoApply = true;
        formula({"101", "102", "103"}, {"2", "1", "1"}, 301).autoApply = true;
        formula({"301", "104"}, {}, 401);
        formula({"105"}, {}, 102).isCookFormula = true;
        // Formula ids count up in the order in which they are added, so "2" is the formula for
        // 301. Another formula put in front would make this point to the wrong one.
        food("202").formulaId = "2";
        food("202").ingredients = {"101", "103"};
        food("301").ingredients = {"101", "102", "103"};
    }
    // The id must be one of the menu's foods, as the result of the search is used unchecked.
    FoodConfig& food(const std::string& id) { return **std::ranges::find(menu.foods, id, &FoodConfig::id); }
    // The reference stays valid when more formulas are added, because the list holds pointers and
    // only these move.
    FormulaConfig& formula(Ids ingredients, Ids priority, int output) {
        FormulaConfig& added = *menu.formulas.emplace_back(std::make_shared<FormulaConfig>());
        added.id = engine::toText(int(menu.formulas.size()));
        added.mapId = "1";
        added.ingredients = std::move(ingredients);
        added.priority = std::move(priority);
        added.output = output;
        return added;
    }
    const FoodMan& build(const LevelMap& levels = {}, const std::string& locked = "", bool levelsFixed = false) {
        // Replaces the previous FoodMan, so references and pointers taken from it end here.
        built = std::make_unique<FoodMan>();
        built->resetWithConfig(menu, levels, {}, levelsFixed, locked, "1", nullptr);
        return *built;
    }

    TestEngine game;
    MenuConfig menu;
    std::unique_ptr<FoodMan> built;
};

}

TEST_F(FoodManTest, KnowsWhatComesTogether) {
    const FoodMan& foods = build();
    // The priorities decide the order: 101 has 2 and 102 has 1, so 102 can join 101 but not the
    // other way round. 201 counts as 101 and 102, which leaves only 103 missing for 301.
    const struct {
        const char* what;
        Ids held;
        int added, result;
    } cases[] = {{"in order", {"101"}, 102, 201},
                 {"against the order", {"102"}, 101, 0},
                 {"a made food stands for its ingredients", {"201"}, 103, 301},
                 {"a stage on the way", {"101"}, 103, 202},
                 {"on from that stage", {"202"}, 102, 301},
                 {"twice the same", {"201"}, 102, 0},
                 {"only by hand", {"301"}, 104, 0},
                 {"only cooked", {"105"}, 0, 0},
                 {"nothing held", {}, 101, 0}};
    for (const auto& c : cases) EXPECT_EQ(foods.getCombineOutput(c.held, c.added), c.result) << c.what;
    EXPECT_EQ(foods.getFoodChangeOutput({"104", "301"}), 401);
    EXPECT_EQ(foods.getFoodChangeOutput({"105"}), 0);
    // The way leads through the stage 202, which is 101 and 103, so 102 comes last.
    EXPECT_EQ(foods.getCombineFormulaForOutput(301), (Ids{"101", "103", "102"}));
    // 105 is put in just before 102, which is cooked from it.
    EXPECT_EQ(foods.getMakeProcedureForFood("301"), (Ids{"101", "105", "102", "103"}));
    EXPECT_EQ(foods.getViewFormulaForOutput(401), Ids());
}

TEST_F(FoodManTest, TakesAMadeFoodAsAnAddition) {
    // 201 brings 101 and 102 in one step, and with the 104 already held the formula is complete.
    formula({"104", "101", "102"}, {"3", "2", "1"}, 401).autoApply = true;
    EXPECT_EQ(build().getCombineOutput({"104"}, 201), 401);
}

TEST_F(FoodManTest, PricesThroughWeightedFormulas) {
    food("101").price = {"10", "12"};
    food("103").price = {"3"};
    food("105").price = {"5"};
    food("201").price = {"99"};
    // Index 1 is the formula for 301. It has three ingredients but two weights, so 103 counts
    // once.
    menu.formulas[1]->priceWeights = {"2", "3"};
    // Level 7 lies beyond the two prices of 101, so the last one, 12, holds.
    const FoodMan& foods = build({{"101", "7"}});
    // 102 has no price and takes the 5 of 105, from which it is cooked: 24 + 15 + 3 = 42. Without
    // levels 101 costs 10, which gives 38.
    EXPECT_EQ(foods.getFoodPrice(301), 2 * 12 + 3 * 5 + 3);
    EXPECT_EQ(foods.getFoodPrice(301, {}), 2 * 10 + 3 * 5 + 3);
    EXPECT_EQ(foods.getFoodPrice(202), 2 * 12 + 3);
    // Its own price wins over the sum of its ingredients, which would be 12 + 5.
    EXPECT_EQ(foods.getFoodPrice(201), 99);
    EXPECT_EQ(foods.getFoodPrice(401), 0) << "a change by hand prices nothing";
}

TEST_F(FoodManTest, LosesWhatNeedsALockedFood) {
    for (const bool byLevel : {false, true}) {
        // 103 can be locked by a level of -1 or by the list of locked foods. Both must also remove
        // 202 and 301, which contain it, and leave 201 alone.
        const FoodMan& foods = byLevel ? build({{"103", "-1"}}, "", true) : build({}, "[103]");
        EXPECT_FALSE(foods.getFoodById(103) || foods.getFoodById(202) || foods.getFoodById(301));
        EXPECT_EQ(foods.getCombineOutput({"201"}, 103), 0);
        EXPECT_EQ(foods.getCombineOutput({"101"}, 102), 201);
    }
}

TEST_F(FoodManTest, OffersAFoodInItsLevelsOnly) {
    // Two numbers are the first and last level, both included; a single one has no end, so 104 is
    // still offered in 1051.
    food("103").level = {"1021", "1043"};
    food("104").level = {"1021"};
    const FoodMan& foods = build();
    std::string offered;
    for (const int level : {1013, 1021, 1043, 1051})
        for (const int id : {103, 104})
            if (foods.isFoodExistsInLevel(id, level)) offered += engine::concat(level, ":", id, " ");
    EXPECT_EQ(offered, "1021:103 1021:104 1043:103 1043:104 1051:104 ");
}

TEST_F(FoodManTest, ChoosesPicturesByUpgradeLevels) {
    // The picture is chosen by the food's level: 0 takes the first, 1 the second. A name without
    // an ending gets .png, one with .prefab stays as it is.
    food("101").image = {"#bun", "#bun.prefab"};
    food("101").scaleInTray = 2;
    food("201").useCombineImage = true;
    // Adds one row for each level of 101. With 101 at level 1 the middle row fits and gives #b1;
    // the second pair, 9 and -1, does not keep it from matching.
    for (const int level : {0, 1, 2})
        menu.combineNameTable.push_back(
            std::make_shared<CombineNameConfig>(CombineNameConfig{.outputId = 201,
                                                                  .outputImage = engine::concat("#b", level),
                                                                  .inputLevelList = {level, 9},
                                                                  .inputIdList = {101, -1}}));
    // A copy, because the item belongs to a FoodMan that the next build() replaces.
    const TrayItem plain = *build().getTrayItemConfig(101);
    EXPECT_EQ(plain.ccbOrderImage, "#bun.png");
    EXPECT_EQ(plain.image2, "");
    EXPECT_EQ(plain.scaleInOrder, 2);

    const FoodMan& upgraded = build({{"101", "1"}});
    EXPECT_EQ(upgraded.getTrayItemConfig(101)->image, "#bun.prefab");
    EXPECT_EQ(upgraded.getTrayItemConfig(201)->orderImage, "#b1.png");
}

TEST_F(FoodManTest, LogsBadRowsAndGoesOn) {
    // 202 holds its ingredients in the wrong order, so it loses its formula but stays a food. 104,
    // whose price is no number, is dropped altogether.
    food("202").ingredients = {"103", "101"};
    food("104").price = {"cheap"};
    // 102 is already cooked from 105, so this closes a circle. Price and recipe must still come to
    // an end: the price is 0 and the recipe is not empty.
    formula({"102"}, {}, 105).isCookFormula = true;
    const FoodMan& foods = build();
    EXPECT_EQ(foods.getFoodById(202)->formulaId, "0");
    EXPECT_TRUE(game.hasLogged("the ingredient 101 of foods 202 is not found"));
    EXPECT_FALSE(foods.getFoodById(104));
    EXPECT_TRUE(game.hasLogged("\"cheap\" is no whole number"));
    EXPECT_EQ(foods.getFoodPrice(102), 0);
    EXPECT_FALSE(foods.getMakeProcedureForFood("102").empty());
    EXPECT_TRUE(game.hasLogged("made of itself"));
    EXPECT_EQ(foods.getCombineOutput({"101"}, 102), 201);
}
