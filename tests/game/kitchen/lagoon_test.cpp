// Rainbow Lagoon as a player meets it: on the cooking page, with a finger.
#include <set>

#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer_man.h"
#include "game/level/difficulty/time_line_man.h"
#include "tests/support/level/test_restaurant.h"

using namespace zr;
using enum TestLagoon::Area;

namespace {

// What foodIn() reports for a lone fruit in a jug: 3101 for a mango, 3102 for a cherry. kMango and
// kCherry are the areas to tap, not foods.
enum Fruit { kMangoFruit = 3101, kCherryFruit };
// Keep the numbers consecutive and in this order. LagoonOrders compares dishes with >= and counts
// kinds by subtracting ids.
enum Dish { kOrange = 3201, kJade, kViolet, kSnow, kOrangeCone, kJadeCone, kVioletCone };

/// No guest comes.
class Lagoon : public testing::Test {
protected:
    // The queue is paused in the body, when both members are built and the level is there to be
    // paused.
    explicit Lagoon(int levelId = 3101) : game(TestLagoon::options(levelId)) { TestLevel::customers().pauseQueue(); }

    // Must stay above lagoon, whose initialiser takes the game.
    TestGame game;
    TestLagoon lagoon{game};
};

class LagoonBeforeCones : public Lagoon {
protected:
    LagoonBeforeCones() : Lagoon(3061) {}
};

/// The foods of one more try at the level that is being played, in the order of their guests.
std::vector<int> deal() {
    GameFSM& level = TestLevel::fsm();
    // Generates a new timeline at each call, so calling deal() twice gives two tries to compare.
    const auto timeline =
        TimeLineMan::getInstance()->generateAndToCustomerLevel(*level.getLevelConfig(), level.foodMan);
    std::vector<int> foods;
    // Strings the orders of all guests together; where one guest ends and the next begins is lost.
    for (const auto& guest : timeline->customerList)
        std::ranges::copy(guest->_timeLineConfig.foods, std::back_inserter(foods));
    return foods;
}

}

TEST_F(Lagoon, EveryDishIsMadeByItsTaps) {
    const struct {
        Dish dish;
        TestLagoon::Area place;
        int price;
        // The first two rows differ in the order of the fruits alone, and the last row picks its
        // fruits before the ice: neither changes the dish.
        std::vector<int> taps;
    } cases[] = {{kOrange, kBlender, 20, {kMango, kCherry}},
                 {kOrange, kBlender, 20, {kCherry, kMango}},
                 {kJade, kBlender, 20, {kBlueberry, kMango}},
                 {kViolet, kBlender, 20, {kCherry, kBlueberry}},
                 {kSnow, kCup, 14, {kShaver}},
                 {kOrangeCone, kCup, 54, {kShaver, kMango, kCherry, kBlender}},
                 {kJadeCone, kCup, 54, {kShaver, kMango, kBlueberry, kBlender}},
                 {kVioletCone, kCup, 54, {kBlueberry, kCherry, kShaver, kBlender}}};
    for (const auto& c : cases) {
        lagoon.play(c.taps);
        game.advance(3);
        EXPECT_EQ(lagoon.foodIn(c.place), c.dish);
        EXPECT_EQ(TestLevel::fsm().foodMan->getFoodPrice(c.dish), c.price);
        lagoon.throwAway(c.place);
        // The next row is played on the same board, so a leftover would spoil it; hence ASSERT.
        // Food ids are positive, so a sum of 0 means that all three places are empty.
        ASSERT_EQ(lagoon.foodIn(kJug) + lagoon.foodIn(kBlender) + lagoon.foodIn(kCup), 0) << c.dish;
    }
}

TEST_F(Lagoon, AJugWaitsForItsBlenderAndAFruitJoinsOneThatWaits) {
    lagoon.play({kMango, kCherry, kCherry});
    EXPECT_EQ(lagoon.foodIn(kJug), 0);
    EXPECT_EQ(lagoon.foodIn(kSecondJug), kCherryFruit);

    game.advance(3);
    lagoon.throwAway(kBlender);
    lagoon.play({kBlueberry, kMango, kBlueberry, kMango});  // the first jug is empty, and is passed over
    game.advance(3);
    // A violet needs a cherry, and the one left over in the second jug is the last that was
    // tapped. So this shows that a blueberry joined the waiting fruit.
    EXPECT_EQ(lagoon.foodIn(kBlender), kViolet);
    EXPECT_EQ(lagoon.foodIn(kSecondBlender), kJade);
    EXPECT_EQ(lagoon.foodIn(kJug) + lagoon.foodIn(kSecondJug), 0);

    lagoon.throwAway(kSecondBlender);
    // The first blender still holds its violet while the second has just been emptied, and the
    // mango goes to the second jug.
    lagoon.play({kMango});
    EXPECT_EQ(lagoon.foodIn(kSecondJug), kMangoFruit);
    lagoon.throwAway(kSecondJug);
    EXPECT_EQ(lagoon.foodIn(kSecondJug), 0);
}

TEST_F(Lagoon, TheFlashOfInstantCookEndsThoughTheShaverRestsAtOnce) {
    lagoon.restartWith({BoostType::INSTANT_COOK});
    const ObjectRef shaver = ZRAreaView::of(TestLagoon::area(kShaver))->getViewRect();
    // Searched for anew at each call, as the object comes and goes; the result is null when there
    // is no flash.
    const auto flash = [&] { return shaver->findDeep("instant_cook"); };
    lagoon.tapArea(kShaver);
    // The flash has to be awaited first, since the check below would also hold if none had come
    // yet.
    game.until([&] { return bool(flash()); }, 1);
    game.advance(2);
    EXPECT_FALSE(flash());
}

TEST_F(LagoonBeforeCones, IceTakesNoJuice) {
    // The same taps make an orange cone at level 3101. Here the ice turns to snow and the juice
    // stays in its blender.
    lagoon.play({kShaver, kMango, kCherry, kBlender});
    EXPECT_EQ(lagoon.foodIn(kCup), kSnow);
    EXPECT_EQ(lagoon.foodIn(kBlender), kOrange);
}

TEST(LagoonOrders, DifferAtEveryTryAndAskOnlyForWhatCanBeMade) {
    const struct {
        // The level that is played, and how far the player has come. Level 3021 ends with violet
        // at first, but asks for snow too once 3101 is reached.
        int level, reached;
        Dish lastDish;
    } cases[] = {{3021, 3021, kViolet}, {3021, 3101, kSnow}, {3091, 3091, kVioletCone}};
    for (const auto& c : cases) {
        TestGame game({.level = engine::toText(c.level), .prepare = TestLevel::reach(c.reached)});
        TestLagoon lagoon(game);
        const std::vector<int> foods = deal();
        EXPECT_NE(foods, deal());
        EXPECT_EQ(std::ranges::max(foods), c.lastDish) << c.level << " after " << c.reached;
        // Counts the different dishes: with kSnow as the last, 3204 - 3201 + 1 = 4 kinds must turn
        // up.
        EXPECT_EQ(std::ssize(std::set(foods.begin(), foods.end())), c.lastDish - kOrange + 1);
        EXPECT_EQ(TestLevel::fsm().map->findAreaById(kShaver) != nullptr, c.lastDish >= kSnow);
    }
}
