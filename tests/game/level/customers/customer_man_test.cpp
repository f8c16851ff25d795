#include "game/state/economy/boosts_man.h"
#include "tests/game/level/bare_level.h"

using namespace zr;

namespace {

class CustomerManTest : public BareLevel {
protected:
    /// These customers stand at the counter from the left, and their patience moves only when the test moves it.
    CustomerMan::Customers seat(int levelId, const std::vector<std::vector<int>>& orders) {
        Timeline timeline;
        for (const std::vector<int>& foods : orders) timeline.push_back({100, foods});
        timeline.push_back({100, {kBurger}});  // keeps the level going
        start(levelId, timeline);
        customers().addCustomerImmediate(int(orders.size()));
        customers().pauseCustomerPatience();
        return customers().getWaitingCustomers();
    }
    static void setPatience(const Ref<Customer>& customer, float fraction) {
        customer->_curPatience = customer->_maxPatience * fraction;
    }
};

TEST_F(CustomerManTest, AFoodGoesToTheMostImpatientWhoWantsIt) {
    const auto guests = seat(5051, {{kBurger}, {kBurger}, {kBurger}, {kCola}});
    setPatience(guests[2], 0.5f);
    setPatience(guests[3], 0.1f);
    const CustomerQueryResult demand = customers().queryCustomersFoodOrder(kBurger);
    EXPECT_EQ(demand.requireCount, 3);
    EXPECT_EQ(demand.minPatience, int(guests[2]->_curPatience));

    for (const int next : {2, 0, 1}) {
        EXPECT_FALSE(guests[next]->_foodList.empty());
        EXPECT_TRUE(customers().provideFood(kBurger, nullptr));
        EXPECT_TRUE(guests[next]->_foodList.empty()) << next;
    }
    EXPECT_FALSE(customers().provideFood(kBurger, nullptr));
}

TEST_F(CustomerManTest, BillsFollowPatienceTargetAndDoubleProfit) {
    common().tipFactor = 0.5f;
    const struct {
        const char* name;
        int levelId;
        float patience;
        bool doubleProfit;
        int coins, likes;
    } cases[] = {{"a tip of 2.5 is rounded up", 5061, 0.5f, false, 13, 0},
                 {"double profit doubles the tip too", 5061, 0.5f, true, 26, 0},
                 {"a like at full patience", 5061, 1, false, 15, 1},
                 {"no tips where dishes count", 5051, 1, false, 10, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        BoostsMan::getInstance()->setBoostInUse(BoostType::DOUBLE_PROFIT, c.doubleProfit);
        setPatience(seat(c.levelId, {{kCola}}).front(), c.patience);
        ASSERT_EQ(priceOf(kCola), 10);
        serve(kCola);
        EXPECT_EQ(score()._coinCount, c.coins);
        EXPECT_EQ(score()._praiseCount, c.likes);
    }
}

TEST_F(CustomerManTest, HalfAnOrderIsPaidWithoutTipWhenPatienceOrTimeRunsOut) {
    const auto guests = seat(5061, {{kCola, kBurger}, {kDeluxe, kDeluxe, kBurger}});
    serve(kCola);
    setPatience(guests[0], 0);
    game.step();
    EXPECT_EQ(score()._coinCount, priceOf(kCola));
    EXPECT_EQ(statistics().customer_leaving_count, 1);

    serve(kDeluxe);
    serve(kDeluxe);
    fsm().inputEvent({.type = GameFSMEventType::CustomerFinished});
    EXPECT_EQ(score()._coinCount - score()._comboCoinCount, priceOf(kCola) + 2 * priceOf(kDeluxe));
    const int finalCoins = score()._coinCount;
    playToTheEnd();
    EXPECT_EQ(score()._coinCount, finalCoins) << "nobody pays twice";
}

TEST_F(CustomerManTest, AComboClimbsFiveStagesBeginsAgainAndRunsOut) {
    seat(5061, {{kCola, kCola, kCola}, {kCola, kCola, kCola}, {kCola}});
    for (const int stage : {1, 2, 3, 4, 5, 1}) {
        game.advance(common().comboTime - 0.5);
        serve(kCola);
        EXPECT_EQ(customers().getComboStage(), stage);
    }
    EXPECT_EQ(score()._comboCoinCount, 4 + 6 + 10);
    EXPECT_EQ(score()._comboCount, 3);

    customers().setComboPaused(true);
    game.advance(common().comboTime * 3);
    EXPECT_EQ(customers().getComboStage(), 1) << "a lesson holds it";
    customers().setComboPaused(false);
    customers().onInGameUseBoosts({BoostType::COMBO_DELAY});
    game.advance(common().comboTime * 1.5);
    EXPECT_EQ(customers().getComboStage(), 1) << "the boost stretches the running stage";
    game.advance(common().comboTime * 0.5);
    EXPECT_EQ(customers().getComboStage(), 0);
    EXPECT_EQ(statistics().max_combo, 5);
    EXPECT_EQ(statistics().combo_count.get(1), 2);
    EXPECT_EQ(statistics().combo_interrupt_count, 1);
}

TEST_F(CustomerManTest, PatienceStandsWhileAFoodFliesAndGrowsWhenItLands) {
    const Ref<Customer> guest = seat(5061, {{kCola, kCola, kBurger}}).front();
    customers().resumeCustomerPatience();
    setPatience(guest, 0.2f);
    const float before = guest->_curPatience;
    customers().provideFood(kCola, nullptr);
    game.advance(0.15);
    EXPECT_EQ(guest->_curPatience, before);
    EXPECT_EQ(guest->getPatienceStage(), 0);
    game.advance(0.1);
    EXPECT_NEAR(guest->_curPatience, before + float(common().recoverPatience), 0.1);
    EXPECT_EQ(guest->getPatienceStage(), 1);
    setPatience(guest, 1);
    serve(kCola);
    EXPECT_LE(guest->getPatiencePercentage(), 1);
}

TEST_F(CustomerManTest, ACupcakeHelpsTheMostImpatientAndAPuddingHoldsAllForItsTime) {
    const auto guests = seat(5061, {{kCola}, {kCola}});
    EXPECT_FALSE(customers().canRecoverCustomers(true));
    setPatience(guests[0], 0.6f);
    setPatience(guests[1], 0.3f);
    customers().recoverCustomerPatience(false, customers().getRecoverCustomers(false), BoostType::CUPCAKE, false);
    EXPECT_FLOAT_EQ(guests[0]->getPatiencePercentage(), 0.6f);
    EXPECT_EQ(guests[1]->getPatiencePercentage(), 1);

    customers().resumeCustomerPatience();
    customers().recoverCustomerPatience(/*isFixed=*/true, /*customer=*/{}, BoostType::PUDDING, /*isPlayParticle=*/true);
    guests[0]->pauseReducePatience(true);
    guests[0]->resumeReducePatienceAfter(10);
    guests[0]->resumeReducePatience();  // a cupcake from before wears off
    game.advance(9.5);
    EXPECT_EQ(guests[0]->getPatiencePercentage(), 1);
    game.advance(1);
    EXPECT_LT(guests[0]->getPatiencePercentage(), 1);
    EXPECT_FALSE(guests[0]->isInPuddingEffect());
    EXPECT_EQ(statistics().cupcake_used * 10 + statistics().pudding_used, 11);
}

TEST_F(CustomerManTest, CustomersPlacedAtOnceTakeTheLeftmostFreeSpotWhileEntriesLast) {
    start(5051, {{100, {kCola}}, {100, {kBurger}}, {100, {kCola}}, {100, {kCola}}});
    customers().addCustomerImmediate(3);
    const Ref<Customer> second = customers().getCustomers()[1];
    serve(kBurger);
    game.until([&] { return !second; }, 15);

    customers().addCustomerImmediate(3);
    const auto guests = customers().getWaitingCustomers();
    ASSERT_EQ(guests.size(), 3u) << "only one entry was left";
    EXPECT_EQ(guests.back()->getPosition().x, board->_customerRefList[1]->position().x);
}

// The queue

using CustomerQueueTest = CustomerManTest;

TEST_F(CustomerQueueTest, CustomersReachTheirSpotsAtTheDesignedTimesAndLookDifferent) {
    for (int spot = 0; spot < 4; ++spot) {
        start(5011, {{1, {kBurger}}});
        customers().setFixedTakeoutPositionIndex(spot);
        game.until([] { return !customers().getCustomers().empty(); }, 2);
        const Ref<Customer> guest = customers().getCustomers().front();
        const bool fromLeft = guest->getPosition().x < 0;
        const double born = Timer::getInstance()->elapsedTime();
        waitForOrders();
        EXPECT_NEAR((Timer::getInstance()->elapsedTime() - born) / 1000, common().timeList[!fromLeft].time[spot], 0.05);
        EXPECT_EQ(guest->getPosition().x, board->_customerRefList[spot]->position().x);
    }

    start(5011, Timeline(60, {0.1f, {kBurger}}));
    playToTheEnd([] {
        std::set<std::string> looks;
        for (const auto& guest : customers().getCustomers()) EXPECT_TRUE(looks.insert(guest->customerId).second);
        serveAll();
    });
    EXPECT_EQ(customers().getCustomerSuccessCount(), 60);
}

TEST_F(CustomerQueueTest, ATimedLevelRepeatsItsTimelineAndItsLastCustomersTakeTheMiddle) {
    rulesOf(5013).timeout = 40;
    start(5013, {{7, {kBurger}}, {10, {kBurger, kBurger}}});
    customers().pauseQueue();
    game.advance(50);
    EXPECT_EQ(customers().getRemainTime(), 40);
    customers().resumeQueue();

    std::vector<size_t> orders;
    float lastSpot = 0;
    playToTheEnd([&] {
        for (const auto& guest : customers().getWaitingCustomers()) {
            if (guest->_foodList.empty()) continue;
            orders.push_back(guest->_foodList.size());
            lastSpot = guest->getPosition().x;
        }
        serveAll();
    });
    EXPECT_EQ(orders, (std::vector<size_t>{1, 2, 1, 2}));
    EXPECT_EQ(std::abs(lastSpot), 1);
    EXPECT_NEAR(fsm().inGameTime, 50 + 40, 0.1);
}

TEST_F(CustomerQueueTest, SpotsAreHeldBackByBookingsAndInTheOldModeByThoseWalkingIn) {
    start(5011, Timeline(4, {2, {kBurger}}));
    customers().setCustomerBookingCount(3);
    game.advance(10);
    EXPECT_EQ(customers().getCustomerTotalCount(), 1);
    customers().setCustomerBookingCount(0);
    game.advance(0.1);
    EXPECT_EQ(customers().getCustomerTotalCount(), 4) << "those who are overdue come at once";

    IslandMan::getInstance()->getMapInfo("5")->commonConfig->spawnMode = false;
    start(5011, Timeline(4, {1, {kBurger}}));
    subscribe({on<CUSTOMER_BORN>([] {
        for (const auto& guest : customers().getCustomers()) EXPECT_FALSE(guest->isWalkIn());
    })});
    waitForOrders(4);
}

TEST_F(CustomerQueueTest, AShuffleMovesTheOrdersButNeitherTheGapsNorTheTable) {
    rulesOf(5051).shuffleCustomer = true;
    std::set<int> firstOrders;
    for (int run = 0; run < 15; ++run) {
        run == 0 ? start(5051, {{1, {kBurger}}, {20, {kDeluxe}}, {30, {kCola}}}) : start(5051);
        firstOrders.insert(waitForOrders().front()->_foodList.front());
        EXPECT_LT(customers().getRealTotalElapseTime(), 2.9) << "the first comes by the shortest way";
    }
    EXPECT_EQ(firstOrders.size(), 3u);
    EXPECT_EQ(timelineOf(5051).customerList[0]->_timeLineConfig.foods, std::vector{kBurger});
}

TEST_F(CustomerQueueTest, MoreCustomersBeginToComeAtOnce) {
    start(5051, Timeline(3, {20, {kCola}}));
    waitForOrders();
    const float asked = customers().getRealTotalElapseTime();
    customers().addMoreCustomer(2);
    waitForOrders(2);
    EXPECT_LT(customers().getRealTotalElapseTime() - asked, 2.9);
}

TEST_F(CustomerQueueTest, AlternateFoodsComeWhenTheTargetIsOutOfReachAndSlotsLeftOverKeepTheirs) {
    for (const int target : {5, 6}) {
        rulesOf(5051).levelPassValue = target;
        start(5051, Timeline(5, {9, {kBurger}}));
        customers()._queue = std::make_unique<CustomerQueue>(
            &customers(), timelineOf(5051), fsm().config->customerCommon, fsm().getLevelConfig(),
            std::vector<std::string>{"5106", "5202"}, std::vector<std::string>());
        std::vector<int> ordered;
        playToTheEnd([&] {
            for (const auto& guest : customers().getWaitingCustomers())
                ordered.insert(ordered.end(), guest->_foodList.begin(), guest->_foodList.end());
            serveAll();
        });
        EXPECT_EQ(ordered,
                  target == 5 ? std::vector(5, kBurger) : (std::vector{kCola, kDeluxe, kBurger, kBurger, kBurger}));
    }
}

}
