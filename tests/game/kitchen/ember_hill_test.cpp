// Ember Hill as a player meets it: on the cooking page, with a finger.
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/skeleton_controller.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "tests/support/level/test_restaurant.h"

using namespace zr;
using enum TestBakehouse::Area;

namespace {

// These ids must match the restaurant's data. Unset ones count on from the one before: kSauced is
// 2153, and kFunghi is set because 2203 is skipped.
enum Food { kBase = 2151, kOiled, kSauced, kChar = 2160 };
enum Dish { kBread = 2201, kPizza, kFunghi = 2204, kCalzone, kGreen, kBoxed };

/// No guest comes unless the test lets them.
class EmberHill : public testing::Test {
protected:
    // The game is built for this level first, then the bakehouse on it, and only then can the
    // guests be stopped.
    explicit EmberHill(int levelId = 2401) : game(TestBakehouse::options(levelId)) {
        TestLevel::customers().pauseQueue();
        TestLevel::customers().pauseCustomerPatience();
    }
    /// The hang points that show something.
    static std::vector<std::string> layersIn(TestBakehouse::Area area) {
        // Collects the active direct children of each skeleton in the area's picture. The names
        // come in the order of the children, not in that of the taps: cheese before sauce still
        // reads base, sauce, cheese.
        const ObjectRef art = ZRAreaView::of(*TestLevel::fsm().map->findAreaById(area))->getViewRect();
        std::vector<std::string> names;
        for (const auto& food : art->getAllInChildren<SkeletonController>(false))
            for (const ObjectRef& point : food->object()->children())
                if (point->isActive()) names.push_back(point->name());
        return names;
    }

    TestGame game;
    TestBakehouse bakehouse{game};
};

class EmberHillBeforeBoxes : public EmberHill {
protected:
    // An earlier level of the same restaurant, in which a basil pizza cannot be boxed yet.
    EmberHillBeforeBoxes() : EmberHill(2331) {}
};

}

TEST_F(EmberHill, EveryDishIsMadeByItsTaps) {
    // Each list goes on from a rolled base. The calzone needs one more tap on the board than the
    // others before it is in the oven.
    const struct {
        Dish dish;
        std::vector<int> afterRolling;
    } cases[] = {{kPizza, {kSauce, kCheese, kBoard, kOven}},
                 {kPizza, {kCheese, kSauce, kBoard, kOven}},
                 {kFunghi, {kCheese, kSauce, kMushrooms, kBoard, kOven}},
                 {kCalzone, {kHam, kBoard, kBoard, kOven}},
                 {kGreen, {kSauce, kCheese, kBoard, kOven, kBasil}},
                 {kBoxed, {kSauce, kCheese, kBoard, kOven, kBasil, kPlate}},
                 {kBread, {kOil, kBoard, kOven}}};
    for (const auto& c : cases) {
        bakehouse.play({kDough, kBoard});
        bakehouse.play(c.afterRolling);
        EXPECT_EQ(bakehouse.foodIn(kPlate), c.dish);
        // Bread comes in two portions, and only the first plate is cleared below. Its row has to
        // stay last, or the next one would find bread on the second plate.
        EXPECT_EQ(bakehouse.foodIn(kSecondPlate), c.dish == kBread ? kBread : 0) << c.dish;
        EXPECT_EQ(bakehouse.foodIn(kBoard) + bakehouse.foodIn(kOven), 0) << c.dish;
        bakehouse.throwAway(kPlate);
        // Ends the test here, because a plate that is still full would make the following rows
        // fail for a wrong reason.
        ASSERT_EQ(bakehouse.foodIn(kPlate), 0) << c.dish;
    }
}

TEST_F(EmberHill, ABoardRefusesToppingsOutOfTurnAndKeepsItsFoodUntilAnOvenIsFree) {
    // Sauce does not go on unrolled dough, and neither mushrooms nor basil on a bare base.
    bakehouse.play({kDough, kSauce, kBoard, kMushrooms, kBasil});
    EXPECT_EQ(bakehouse.foodIn(kBoard), kBase);
    bakehouse.play({kSauce, kMushrooms, kOil, kHam});
    bakehouse.throwAway(kBoard);
    EXPECT_EQ(bakehouse.foodIn(kBoard), kSauced);

    // The pizza and the first oiled base take the ovens. The last tap on the board finds none
    // free, so the second oiled base stays until a finished dish is taken out.
    bakehouse.play({kCheese, kBoard, kDough, kBoard, kOil, kBoard, kDough, kBoard, kOil, kBoard});
    EXPECT_EQ(bakehouse.foodIn(kBoard), kOiled);
    bakehouse.play({kOven, kBoard});
    EXPECT_EQ(bakehouse.foodIn(kBoard), 0);
}

TEST_F(EmberHill, ACalzoneRisesBakesAndBurnsUntouchedAndTheOvenBakesOn) {
    // One tap folds the ham base and the next sends it to the oven. Unfinished food reads as 0, so
    // the calzone is done between 7 and 8.
    bakehouse.play({kDough, kBoard, kHam, kBoard, kBoard});
    game.advance(7);
    EXPECT_EQ(bakehouse.foodIn(kOven), 0);
    game.advance(1);
    EXPECT_EQ(bakehouse.foodIn(kOven), kCalzone);
    game.until([&] { return bakehouse.foodIn(kOven) == kChar; }, 15);
    bakehouse.throwAway(kOven);
    bakehouse.play({kDough, kBoard, kOil, kBoard, kOven});
    EXPECT_EQ(bakehouse.foodIn(kPlate), kBread);
}

TEST_F(EmberHill, APizzaShowsWhatIsOnIt) {
    using Names = std::vector<std::string>;
    bakehouse.play({kDough, kBoard, kCheese});
    EXPECT_EQ(layersIn(kBoard), (Names{"base", "cheese"}));
    bakehouse.play({kSauce, kMushrooms, kBoard});
    EXPECT_EQ(layersIn(kOven), (Names{"base", "sauce", "cheese", "mushroom"}));
    // The mushroom pizza is taken out first, so that the layers read next belong to the new one.
    bakehouse.play({kOven, kDough, kBoard, kSauce, kCheese, kBoard});
    game.until([&] { return bakehouse.foodIn(kOven) == kPizza; }, 10);
    EXPECT_EQ(layersIn(kOven), (Names{"base", "sauce", "cheese", "baked"}));
    game.until([&] { return bakehouse.foodIn(kOven) == kChar; }, 15);
    // The burnt layer must be the last child, behind the toppings.
    EXPECT_EQ(layersIn(kOven).back(), "burnt");
}

TEST_F(EmberHill, LemonadeGoesFlatAndIsPouredAgain) {
    const auto& glasses =
        static_cast<DishAreaComponent&>(*TestLevel::fsm().map->findAreaById(kGlasses)->areaComponents[0]);
    game.until([&] { return glasses.count == 3; }, 6);
    // The three glasses last between 14.5 and 15.5 and vanish together; 4 more are enough to pour
    // all three again.
    game.advance(14.5);
    EXPECT_EQ(glasses.count, 3);
    game.advance(1);
    EXPECT_EQ(glasses.count, 0);
    game.advance(4);
    EXPECT_EQ(glasses.count, 3);
}

TEST_F(EmberHill, TheChimneyBurnsBlueInEveryTryWithSuperCookAndInNoOther) {
    const ObjectRef chimney = engine::find("DecorationParent")->find("201");
    // Tells the picture by the start of its name; at() fails the test if the chimney has no child
    // at all.
    const auto isBlue = [&] { return chimney->children().at(0)->name().starts_with("chimney_super"); };
    bakehouse.restartWith({BoostType::SUPER_COOK});
    EXPECT_TRUE(isBlue());
    bakehouse.restartWith({});
    EXPECT_FALSE(isBlue());
    // A restart must replace the picture: one that was added beside the old would leave two
    // children.
    EXPECT_EQ(chimney->children().size(), 1u);
}

TEST_F(EmberHillBeforeBoxes, ABasilPizzaStaysOpen) {
    // The last tap on the plate is the one that boxes the pizza in the later level; here it
    // changes nothing.
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kBoard, kOven, kBasil, kPlate});
    EXPECT_EQ(bakehouse.foodIn(kPlate), kGreen);
}
