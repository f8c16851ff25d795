// Sunrise Porch with a finger: every cooker there wants a second tap.
#include "engine/draw/renderer.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

using namespace zr;
using enum TestPorch::Area;

namespace {

// Foods that are no dish for a guest, numbered as foodIn() reports them; kBurntPancake follows as
// 1103.
enum Food { kHalf = 1102, kBurntPancake, kBurntOmelette = 1111 };
enum Dish { kPancake = 1201, kSweet, kCoffee, kTower, kEgg, kOmelette, kBerryCake, kBerryTower };

/// One guest waits for ever, and wants what the test says.
class PorchKitchen : public testing::Test {
protected:
    // The whole menu is open, so any dish can be asked for. The body waits for a guest before it
    // stops the queue, because guestWants() needs one to be there.
    explicit PorchKitchen(int upgradeLevel = 0) : game(TestPorch::options(TestPorch::kWholeMenu, upgradeLevel)) {
        porch.waitForOrders();
        porch.customers().pauseQueue();
        porch.customers().pauseCustomerPatience();
        guestWants({});
    }
    void guestWants(std::vector<int> dishes) {
        dishes.push_back(kHalf);  // which never comes, so the guest stays
        // Replaces the whole order, so wishes of an earlier call are gone. The at(0) throws if
        // nobody waits.
        porch.customers().getWaitingCustomers().at(0)->_foodList = std::move(dishes);
    }
    // True while the order book still counts the dish, so it turns false once the dish is served.
    bool isWanted(Dish dish) { return porch.customers().queryCustomersFoodOrder(dish).requireCount > 0; }
    static ObjectRef part(TestPorch::Area id, const std::string& name) {
        return ZRAreaView::of(TestPorch::area(id))->getViewRect()->findDeep(name);
    }

    /// Serves coffee until a tap on the urn makes none.
    int cupsBeforeRinse() {
        // Ten rounds are the limit; an urn that makes coffee in all of them gives -1, which no
        // test expects.
        for (int cups = 0; cups < 10; ++cups) {
            guestWants({kCoffee});
            porch.play({kUrn});
            // Read while the urn is still at work, since the picture tells coffee from rinsing
            // before the result is there.
            const auto shown = part(kUrn, "replacable_0_0")->get<engine::SpriteRenderer>()->sprite()->name();
            porch.waitFor(kUrn);
            EXPECT_EQ(shown.starts_with("soap"), porch.foodIn(kUrn) == 0) << "the urn showed " << shown;
            // A run that leaves no food was the rinse. It is not counted, and the next call starts
            // with a rinsed urn.
            if (porch.foodIn(kUrn) == 0) return cups;
            porch.play({kUrn});
        }
        return -1;
    }

    TestGame game;
    TestPorch porch{game};
};

class FinestPorchKitchen : public PorchKitchen {
protected:
    FinestPorchKitchen() : PorchKitchen(2) {}
};

}

TEST_F(PorchKitchen, EveryDishIsServedByTheLastOfItsTaps) {
    const struct {
        Dish dish;
        std::vector<int> making;
        TestPorch::Area servedFrom;
    } menu[] = {
        {kPancake, {kBatter, kGriddle, kGriddle}, kPlate},
        {kSweet, {kBatter, kGriddle, kGriddle, kSyrup}, kPlate},
        {kBerryCake, {kBatter, kGriddle, kGriddle, kSyrup, kBerries}, kPlate},
        {kTower, {kBatter, kGriddle, kGriddle, kCream, kBatter, kGriddle, kGriddle}, kPlate},
        {kBerryTower, {kBatter, kBatter, kGriddle, kSecondGriddle, kGriddle, kCream, kSecondGriddle, kBerries}, kPlate},
        {kCoffee, {kUrn}, kUrn},
        {kEgg, {kSkillet}, kSkillet}};
    for (const auto& [dish, making, servedFrom] : menu) {
        guestWants({dish});
        // All taps but the serving one. The dish must still be wanted after them, or it was served
        // too early. Every row leaves the places empty for the next.
        porch.play(making);
        EXPECT_TRUE(isWanted(dish)) << dish;
        porch.play({servedFrom});
        EXPECT_FALSE(isWanted(dish)) << dish;
    }
}

TEST_F(PorchKitchen, APancakeWaitsForItsFlipAndBurnsOnlyAfterIt) {
    // The second round shows that the toss and the burning work again on a griddle that has been
    // used.
    for (int pancake = 0; pancake < 2; ++pancake) {
        porch.play({kBatter});
        // Long enough to burn a flipped pancake, yet the half-done one stays as it is.
        game.advance(15);
        EXPECT_EQ(porch.foodIn(kGriddle), kHalf);
        porch.tapArea(kGriddle);
        game.advance(0.2);
        EXPECT_GT(part(kGriddle, "replacable_0_1")->localPosition().y, 0.5f) << "each one is tossed";
        game.advance(11);
        EXPECT_EQ(porch.foodIn(kGriddle), kBurntPancake);
        // Two quick taps throw the burnt pancake away, which the count below records.
        for (int tap = 0; tap < 2; ++tap) porch.tapArea(kGriddle);
        EXPECT_EQ(porch.customers().getCustomerDropBurntFoodCount(), pancake + 1);
    }
}

TEST_F(PorchKitchen, CheeseTurnsOnlyADoneEggIntoAnOmelette) {
    // Cheese is offered to the empty skillet and again right after the start, and both times has
    // no effect. The finished egg does not burn in 15 s either.
    porch.play({kCheese, kSkillet, kCheese});
    game.advance(15);
    EXPECT_EQ(porch.foodIn(kSkillet), kEgg);

    guestWants({kOmelette});
    porch.play({kCheese, kSkillet});
    EXPECT_FALSE(isWanted(kOmelette));

    // A new egg, this time left in the skillet with its cheese: the omelette, unlike the plain
    // egg, burns.
    porch.play({kSkillet});
    porch.waitFor(kSkillet);
    porch.play({kCheese});
    game.advance(13);
    EXPECT_EQ(porch.foodIn(kSkillet), kBurntOmelette);
}

TEST_F(PorchKitchen, TheUrnIsRinsedAfterEveryThreeCups) {
    EXPECT_EQ(cupsBeforeRinse(), 3);
    // The count starts anew after a rinse.
    EXPECT_EQ(cupsBeforeRinse(), 3);
}

TEST_F(FinestPorchKitchen, TheUrnLastsFiveCups) { EXPECT_EQ(cupsBeforeRinse(), 5); }

TEST(PorchLessons, EachLeadsToItsDishAndGivesTheLevelBack) {
    for (const int id : {1011, 1031, 1061, 1101, 1191, 1221}) {
        SCOPED_TRACE(id);
        TestGame game(TestRestaurant::withLessons(id));
        TestGuide::followLesson(game);
        // The lesson may have stopped patience; it must be running again when the lesson is over.
        EXPECT_FALSE(TestLevel::customers().isPauseCustomerPatience());
        TestLevel level(game);
        level.cookUntil([] { return TestLevel::customers().getCustomerSuccessCount() > 0; });
        EXPECT_GT(level.customers().getCustomerSuccessCount(), 0);
        // Two guests with orders show that the queue runs again as well.
        level.waitForOrders(2);
    }
}
