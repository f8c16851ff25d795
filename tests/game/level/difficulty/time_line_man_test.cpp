#include "game/level/difficulty/time_line_man.h"

#include "game/config/tables/kitchen.h"
#include "tests/game/level/bare_level.h"

using namespace zr;
using Sequence = TimeLineMan::Sequence;

namespace {

/// The diner as if it generated its timelines: three burgers of two kinds to one cola.
class TimeLineManTest : public BareLevel {
protected:
    TimeLineManTest() {
        map().commonConfig->dynamicTimeLine = true;
        map().foodGroup = {&rows[0], &rows[1], &rows[2]};
        for (const int id : {5011, 5051}) {
            rulesOf(id).customerCount = 10;
            rulesOf(id).minDensity = 1.6f;
            rulesOf(id).minSpawn = 4;
            rulesOf(id).maxSpawn = 6;
        }
    }
    static MapDataConfig& map() { return *IslandMan::getInstance()->getMapInfo("5"); }
    static TimeLineMan& generator() { return *TimeLineMan::getInstance(); }
    /// How often each food is ordered.
    static std::map<int, int> generate(const LevelConfig& level) {
        std::map<int, int> foods;
        const auto timeline = generator().generateAndToCustomerLevel(level, nullptr);
        EXPECT_EQ(int(timeline->customerList.size()), level.customerCount);
        for (const auto& entry : timeline->customerList) {
            const auto& [gap, order] = entry->_timeLineConfig;
            EXPECT_TRUE(gap >= level.minSpawn && gap <= level.maxSpawn) << gap;
            EXPECT_TRUE(order.size() >= 1 && order.size() <= 3) << order.size();
            for (const int food : order) ++foods[food];
        }
        return foods;
    }
    static int sumOf(const std::map<int, int>& foods) {
        int sum = 0;
        for (const auto& [food, count] : foods) sum += count;
        return sum;
    }

    const FoodGroupConfigTemplate rows[3] = {
        {.groupName = "1", .groupWeight = 3, .id = kBurger, .name = "burger", .weight = 1},
        {.groupName = "1", .groupWeight = 3, .id = kDeluxe, .name = "burger_deluxe", .weight = 1},
        {.groupName = "2", .groupWeight = 1, .id = kCola, .name = "cola", .weight = 1}};
};

TEST_F(TimeLineManTest, TheFoodsFillThePlacesExactlyWhateverChanceDoes) {
    const std::pair<float, int> densities[] = {{1, 10}, {1.25f, 12}, {1.35f, 14}, {1.5f, 15}, {2.3f, 23}, {3, 30}};
    for (const auto& [density, foodCount] : densities) {
        SCOPED_TRACE(density);
        rulesOf(5051).minDensity = density;
        for (int run = 0; run < 20; ++run) EXPECT_EQ(sumOf(generate(rulesOf(5051))), foodCount);
        for (const double extreme : {0.0, 1.0}) {
            engine::random().script = [extreme] { return extreme; };
            EXPECT_EQ(sumOf(generate(rulesOf(5051))), foodCount);
        }
        engine::random().script = nullptr;
    }
}

TEST_F(TimeLineManTest, OrdersFollowTheWeightsTheFixAndTheNewestMenu) {
    using Foods = std::map<int, int>;
    EXPECT_EQ(generate(rulesOf(5051)), (Foods{{kBurger, 6}, {kDeluxe, 6}, {kCola, 4}}));
    rulesOf(5051).foodWeightFix = "2,2#burger,2#nonsense";
    EXPECT_EQ(generate(rulesOf(5051)), (Foods{{kBurger, 6}, {kDeluxe, 2}, {kCola, 8}}));

    EXPECT_EQ(generate(rulesOf(5011)), (Foods{{kBurger, 16}}));
    win("5031");
    EXPECT_EQ(generate(rulesOf(5011)), (Foods{{kBurger, 8}, {kDeluxe, 8}}));
}

TEST_F(TimeLineManTest, ALevelWhoseNumbersAllowNoTimelinePlaysItsAuthoredOne) {
    author(5051, Timeline(3, {5, {kCola}}));
    start(5051);
    EXPECT_TRUE(generator().isUsingDTL);
    EXPECT_EQ(customers().getRemainCustomerCount(), 10);
    waitForOrders();
    EXPECT_LT(customers().getRealTotalElapseTime(), 2) << "the first does not wait for a gap";

    const LevelConfig sound = rulesOf(5051);
    const std::pair<const char*, Callback> faults[] = {{"no customer count", [] { rulesOf(5051).customerCount = 0; }},
                                                       {"no density", [] { rulesOf(5051).minDensity = 0; }},
                                                       {"error density", [] { rulesOf(5051).minDensity = 0.5f; }},
                                                       {"error spawn", [] { rulesOf(5051).minSpawn = 0; }},
                                                       {"no foods", [] { map().foodGroup.clear(); }}};
    for (const auto& [cause, spoil] : faults) {
        rulesOf(5051) = sound;
        spoil();
        start(5051);
        EXPECT_EQ(customers().getRemainCustomerCount(), 3) << cause;
        EXPECT_FALSE(generator().isUsingDTL) << cause;
        EXPECT_TRUE(game.hasLogged(engine::concat("dynamic timeline-> ", cause))) << cause;
    }
}

TEST_F(TimeLineManTest, FailuresChooseAnotherMix) {
    rulesOf(5051).dynamicFoodweightTryTimes = {"1", "3"};
    rulesOf(5051).dynamicFoodweightWeights = {"2,2", "1,-3"};
    start(5051);
    const std::pair<int, int> colasByFailures[] = {{0, 0}, {1, 8}, {2, 0}, {3, 16}, {9, 16}};
    for (const auto& [failures, colas] : colasByFailures) {
        const Sequence foods =
            generator().generateAlternateFoodList(rulesOf(5051), fsm().foodMan, failures, timelineOf(5051));
        EXPECT_EQ(foods.size(), colas ? 16u : 0u) << failures;
        EXPECT_EQ(std::ranges::count(foods, "5106"), colas) << failures;
    }
}

TEST_F(TimeLineManTest, TutorialFoodsComeFirstAndGroupsAreSpread) {
    generator().foodGroup = map().foodGroup;
    const RetFoodWeights weights = generator().getFoodWeights(map().foodConfigs, "");
    EXPECT_EQ(weights.normalFoodWeight.get("burger"), 0.375f);
    const Sequence taught = TimeLineMan::genFoods(map().foodConfigs, weights, 15, {"7", "8", "9"}, false, 5, 5, {});
    ASSERT_EQ(taught.size(), 15u);
    EXPECT_EQ(Sequence(taught.begin(), taught.begin() + 3), (Sequence{"7", "8", "9"}));

    const RetFoodWeights even = generator().getFoodWeights(map().foodConfigs, "2,2#burger_deluxe,-1");
    for (int run = 0; run < 30; ++run) {
        const Sequence foods = TimeLineMan::genFoods(map().foodConfigs, even, 10, /*fteFoods=*/{},
                                                     /*isFoodRandom=*/false, 4, 4, /*basicGroups=*/{});
        EXPECT_LT(TimeLineMan::getMaxLocalDensity(foods, 4), 4);
    }
    EXPECT_EQ(TimeLineMan::getMaxLocalDensity({"a", "b", "a", "a", "b"}, 4), 3);
    EXPECT_EQ(TimeLineMan::getMaxLocalDensityMixed({"b", "b", "a", "b"}, {"a", "a", "b", "c"}, 5), 4);
}

}
