// Lantern Wharf as a player meets it: on the cooking page, with a finger.
#include "tests/support/level/test_restaurant.h"

#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer_man.h"
#include "tests/support/level/test_guide.h"

using namespace zr;
using enum TestWharf::Area;
using enum TestWharf::Dish;

namespace {

/// Guests come only when the test calls them, and never lose patience.
struct Boat {
    explicit Boat(int levelId = TestWharf::kWholeMenu, int upgradeLevel = 0)
        : game(TestWharf::options(levelId, upgradeLevel)) {
        wharf.customers().pauseQueue();
        wharf.customers().pauseCustomerPatience();
    }
    static int ordered(int dish) { return TestLevel::customers().queryCustomersFoodOrder(dish).requireCount; }
    static int served() { return TestLevel::customers().getCustomerFinishedFoodCount(); }
    static int drumsticks() {
        const MapSupplyArea& platter = *TestLevel::fsm().map->findAreaById(kPlatter);
        return static_cast<const DishAreaComponent*>(platter.areaComponents.front())->count;
    }
    void fillSpots() {
        wharf.customers().resumeQueue();
        wharf.waitForOrders(4);
        wharf.customers().pauseQueue();
    }

    TestGame game;
    TestWharf wharf{game};
};

}

TEST(Wharf, EveryDishIsMadeByItsTaps) {
    struct {
        TestWharf::Dish dish;
        std::vector<int> taps;
        TestWharf::Area place;
    } cases[] = {{kDumpling, {kWraps}, kSteamer},
                 {kSoup, {kPot, kPot, kTureen}, kBowl},
                 {kFried, {kBoiler}, kWok},
                 {kEggSoup, {kPot, kPot, kPoacher, kTureen}, kBowl},
                 {kHenSoup, {kPot, kPot, kTureen, kPlatter}, kBowl},
                 {kFeast, {kPot, kPot, kTureen, kPlatter, kPoacher}, kBowl},
                 {kFeast, {kPot, kPot, kTureen, kPoacher, kPoacher, kPlatter}, kBowl}};
    for (const auto& c : cases) {
        Boat boat;
        boat.game.advance(1);
        boat.wharf.play(c.taps);
        boat.game.advance(4);
        EXPECT_EQ(TestWharf::foodIn(c.place), c.dish);
    }
}

TEST(Wharf, OneWrapFillsEverySteamerThatWasBought) {
    Boat boat(TestWharf::kWholeMenu, 1);
    boat.wharf.play({kWraps});
    boat.wharf.waitFor(kSecondSteamer);
    EXPECT_EQ(TestWharf::foodIn(kSteamer), kDumpling);
    EXPECT_EQ(TestWharf::foodIn(kSecondSteamer), kDumpling);
    EXPECT_FALSE(TestLevel::fsm().map->findAreaById(kThirdSteamer));
}

TEST(Wharf, SoupSinksAndRunsOutUnlessMoreIsPouredWhileDrumsticksStay) {
    Boat boat;
    const ObjectRef soup = engine::find("Cookers")->findDeep("soup");
    boat.wharf.play({kPot});
    boat.wharf.waitFor(kPot);
    boat.wharf.tapArea(kPot);
    boat.game.until([] { return TestWharf::foodIn(kTureen) == kSoup; }, 2);
    EXPECT_GT(soup->localScale().x, 0.9f) << "full from its first frame on";
    boat.wharf.play({kTureen, kTureen, kPot});
    EXPECT_EQ(TestWharf::foodIn(kSecondBowl), kSoup);
    EXPECT_EQ(Boat::drumsticks(), 2);
    boat.game.advance(10);
    EXPECT_LT(soup->localScale().x, 0.6f);

    boat.wharf.play({kPot});
    EXPECT_GT(soup->localScale().x, 0.9f);
    boat.game.advance(14);
    EXPECT_EQ(TestWharf::foodIn(kTureen), kSoup);
    boat.game.advance(1.5);
    EXPECT_EQ(TestWharf::foodIn(kTureen), 0);
    EXPECT_EQ(Boat::drumsticks(), 4);
}

TEST(Wharf, AnEggIsLostWithoutSoupAndMakesNoFeastBeforeItsTime) {
    Boat boat(4241);
    boat.wharf.play({kPoacher, kPot, kPot, kTureen});
    EXPECT_EQ(TestWharf::foodIn(kBowl), kSoup);
    boat.wharf.play({kPlatter, kPoacher});
    boat.game.advance(4);
    EXPECT_EQ(TestWharf::foodIn(kBowl), kHenSoup);
    EXPECT_EQ(TestWharf::foodIn(kPoacher), 0);
}

TEST(Wharf, TheGongFillsTheDrawerAndThenServesWhatIsReady) {
    Boat boat;
    boat.game.advance(1);
    boat.wharf.play({kWraps, kBoiler});
    boat.wharf.waitFor(kWok);
    boat.wharf.strikeGong();
    EXPECT_EQ(TestWharf::foodIn(kWok), 0);
    const MapSupplyArea& drawer = *TestLevel::fsm().map->findAreaById(kDrawer);
    for (const BasicAreaComponent* place : drawer.areaComponents) EXPECT_EQ(place->currentOutput(), kFried);
    const ObjectRef shown = ZRAreaView::of(drawer)->getViewRect();
    EXPECT_TRUE(shown->findDeep("second")->isActive());

    boat.fillSpots();
    const int wanted = std::min(Boat::ordered(kDumpling), 1) + std::min(Boat::ordered(kFried), 2);
    ASSERT_TRUE(Boat::ordered(kDumpling) && Boat::ordered(kFried));
    for (int strikes = 0; strikes < 5; ++strikes) boat.wharf.strikeGong();
    EXPECT_EQ(Boat::served(), wanted);
    EXPECT_FALSE(shown->findDeep("second")->isActive());
    EXPECT_EQ(TestLevel::customers().getCustomerDropNormalFoodCount(), 0);
}

TEST(Wharf, NoLessonTrapsAPlayerWhoTakesLongOverEveryStep) {
    for (const int level : {4011, 4031, 4081, 4131, 4181, 4231}) {
        TestGame game(TestRestaurant::withLessons(level));
        TestGuide::followLesson(game, [&] {
            if (TestGuide::hand()) game.advance(17);  // longer than soup keeps and noodles take to burn
        });
        TestLevel(game).cookUntil([] { return Boat::served() > 0; });
        EXPECT_GT(Boat::served(), 0) << level;
        EXPECT_EQ(TestLevel::customers().getCustomerFailedCount(), 0) << level;
    }
}
