// The diner as a player meets it: on the cooking page, with a finger.
#include "engine/draw/camera.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/state/economy/boosts_man.h"
#include "tests/support/level/test_level.h"

using namespace zr;

namespace {

// The values count up from the first and must equal the ids in the game's data, so a name put in
// the middle shifts all ids behind it: kShelf is 50009.
enum Area { kBuns = 50001, kPatties, kTray, kPan, kSecondTray, kSecondPan, kLettuces, kMachine, kShelf };
enum Food { kBun = 5101, kRaw, kPatty, kBurnt, kLettuce, kCola, kBurger = 5201, kDeluxe, kBunWithLettuce };

/// The first level with the whole menu; guests come only when the test calls them.
class DinerPlay : public testing::Test {
protected:
    // The members below are built before this body runs, so the level is already there when its
    // queue and the patience of its guests are stopped.
    DinerPlay() {
        TestLevel::customers().pauseQueue();
        TestLevel::customers().pauseCustomerPatience();
    }
    static MapSupplyArea& area(Area id) { return *TestLevel::fsm().map->findAreaById(id); }
    // Looks at the first component only; 0 means that it holds no finished food.
    static int foodOn(Area id) { return area(id).areaComponents[0]->currentOutput(); }

    /// The level's own guests, until one wants this food.
    void waitForOrder(Food food) {
        // Guests who want something else may come first and stay. Stopping the queue again keeps
        // further ones away.
        TestLevel::customers().resumeQueue();
        game.until([&] { return TestLevel::customers().queryCustomersFoodOrder(food).requireCount > 0; }, 60);
        TestLevel::customers().pauseQueue();
    }
    void tap(std::initializer_list<Area> areas) {
        for (const Area id : areas) level.tapArea(id);
    }
    void waitFor(Area id, Food food) {
        game.until([&] { return foodOn(id) == food; }, 20);
    }

    // The game must stay declared before the level, which is built from it.
    TestGame game{{.level = "5051", .prepare = TestLevel::reach(5051)}};
    TestLevel level{game};
};

}

TEST_F(DinerPlay, ColaDeluxeBurgerAndBurgerAreMadeAndServed) {
    waitForOrder(kCola);
    waitFor(kShelf, kCola);
    tap({kShelf});
    EXPECT_EQ(TestLevel::customers().queryCustomersFoodOrder(kCola).requireCount, 0);

    // The first lettuce has no bun to lie on and is refused; the second joins the bun on the first
    // tray. The last bun therefore starts the second tray, which stays plain.
    tap({kPatties, kPatties, kLettuces, kBuns, kLettuces, kBuns});
    EXPECT_EQ(foodOn(kTray), kBunWithLettuce);
    // The second pan was filled last, so the first is done by then as well.
    waitFor(kSecondPan, kPatty);
    tap({kPan, kSecondPan});
    EXPECT_EQ(foodOn(kTray), kDeluxe);
    EXPECT_EQ(foodOn(kSecondTray), kBurger);

    waitForOrder(kDeluxe);
    tap({kTray});
    waitForOrder(kBurger);
    tap({kSecondTray});
    game.until([] { return TestLevel::customers().getCustomerSuccessCount() == 3; }, 5);
    EXPECT_EQ(foodOn(kTray) + foodOn(kSecondTray), 0);
    EXPECT_GE(TestLevel::score()._coinCount, 10 + 28 + 20);
}

TEST_F(DinerPlay, BurntAndUnwantedFoodsAreThrownAwayByTwoTaps) {
    tap({kPatties});
    waitFor(kPan, kBurnt);
    // A single tap on the burnt pan changes nothing, but it counts as the first of two: one more
    // tap below empties the pan, while the bun needs both of its own.
    tap({kBuns, kPan});
    EXPECT_EQ(foodOn(kPan), kBurnt);
    EXPECT_EQ(foodOn(kTray), kBun);
    tap({kPan, kTray, kTray});
    EXPECT_EQ(foodOn(kPan) + foodOn(kTray), 0);
    EXPECT_EQ(TestLevel::customers().getCustomerDropBurntFoodCount(), 1);
    EXPECT_EQ(TestLevel::customers().getCustomerDropNormalFoodCount(), 1);
}

TEST_F(DinerPlay, TwoFingersOnDifferentAreasBothCount) {
    const auto spot = [](Area id) {
        return engine::Camera::main()->worldToScreen(area(id).view().getCenterPosition());
    };
    // Neither finger is lifted, so the second press arrives while the first is still down.
    game.engine().press(spot(kBuns), 0);
    game.engine().press(spot(kPatties), 1);
    EXPECT_EQ(foodOn(kTray), kBun);
    EXPECT_FALSE(area(kPan).isIdle());
}

TEST_F(DinerPlay, AutoServeHandsOverWithoutATap) {
    BoostsMan::getInstance()->addBoost(BoostType::AUTO_SERVE, 1);
    BoostsMan::getInstance()->setBoostInUse(BoostType::AUTO_SERVE, true);
    TestLevel::customers().resumeQueue();
    game.until([] { return TestLevel::customers().getCustomerSuccessCount() == 1; }, 15);  // who wanted a cola
}
