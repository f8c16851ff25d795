// What the robots decide, in a small kitchen.
#include "game/config/level_config.h"
#include "game/devtools/robot/order_brain.h"
#include "game/devtools/robot/robot_man.h"
#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/order_robot.h"
#include "game/devtools/strategy/robot2_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/state/events/event_dispatcher.h"
#include "tests/game/kitchen/test_kitchen.h"

using namespace zr;

namespace {

// The kitchen that both robots work in. Raw meat goes from its bin to one of two pans, the patty
// joins a bun on one of two trays, and a leaf turns that burger into a deluxe. The machine fills
// the shelf with cola by itself, so "shelf:3" shows up in states where nobody asked for a drink.
struct Grill : testing::Test {
    TestKitchen k;

    Grill() {
        k.dishes("burger deluxe cola");
        for (const char* bin : {"bun", "raw", "leaf"}) k.bin(bin);
        for (const char* pan : {"pan", "pan2"}) k.burner(pan, "raw > patty").autoStart = true;
        k.formula("bun + patty = burger");
        k.formula("bun + patty + leaf = deluxe").priority = {"3", "2", "1"};
        for (const char* plate : {"plate", "plate2"}) k.tray(plate, "bun burger deluxe");
        k.stack("shelf", "cola", 3);
        auto& machine = k.cooker("machine", "cola > cola");
        machine.autoStart = true;
        machine.autoGatherCount = "3";
        machine.bindDishAreas = k.areaIds("shelf");
        k.level().levelPassType = int(ELevelPassType::Dish);
    }
    // Makes a thrown away food lose the level. It has to run before open(), as the tests that use
    // it do.
    void forbidThrowing() {
        k.level().levelFailType = int(ELevelFailedType::Drop);
        k.level().levelFailTypes = {"1"};
    }
    std::string names(const AreaList& areas) {
        std::vector<std::string> all;
        for (const MapSupplyArea* area : areas) all.push_back(k.placeOf(area->areaId).name);
        return engine::joinTexts(all, " ");
    }
};

// Drives RobotMan by hand: it decides something only while run() calls its update.
struct FirstRobot : Grill {
    RobotMan man;

    Robot& open() {
        k.open();
        man.init(std::make_shared<RobotController>());
        man.start();
        man.onLevelBegin(&k.fsm());
        return *man.robotController->robot;
    }
    void run(double seconds) {
        // Each round is one frame of 1/60 s, the game first and the robot after it, so the robot
        // sees the state of the same frame. run(3) makes about 180 rounds.
        for (; seconds > 0; seconds -= 1.0 / 60) {
            k.game.step();
            man.update(0, 1.0 / 60);
        }
    }
};

TEST_F(FirstRobot, BuildsRecipeTreesFromWhatCombinesFirst) {
    const std::vector<CachedFormula>& tree = open().getTreeFormula(k.id("deluxe"));
    ASSERT_EQ(tree.size(), 2u);
    // The formula of deluxe lists bun, patty and leaf, but bun and patty already make a burger.
    // The tree therefore has burger and leaf at the top, with the bun one level down as an end
    // without children.
    EXPECT_EQ(tree[0].name, k.id("burger"));
    EXPECT_EQ(tree[1].name, k.id("leaf"));
    ASSERT_EQ(tree[0].children.size(), 2u);
    EXPECT_EQ(tree[0].children[0].name, k.id("bun"));
    EXPECT_TRUE(tree[0].children[0].children.empty());
}

TEST_F(FirstRobot, ThrowsBurntFoodAwayAndPreparesADishForEveryTray) {
    open();
    // play() passes time without updating the robot, so the patty lies in the pan until it is
    // burnt.
    k.play("raw 8");
    run(6);
    // Nobody has ordered, yet both trays hold a burger and the burnt patty is gone from its pan.
    EXPECT_EQ(k.state(), "plate:burger plate2:burger shelf:3");
}

TEST_F(FirstRobot, LeavesBurntFoodWhereThrowingLosesTheLevel) {
    forbidThrowing();
    open();
    k.play("raw 8");
    run(3);
    EXPECT_TRUE(k.state().starts_with("pan:char")) << k.state();
}

TEST_F(FirstRobot, ReleasesOrdersOfEqualPatienceAsTheyCame) {
    OrderBrain& brain = *open().orderBrain;
    std::vector<Customer*> guests;
    for (int i = 0; i < 4; ++i) guests.push_back(&k.order("burger"));
    for (Customer* guest : guests) guest->_curPatience = guest->_maxPatience = 20;
    // The last guest has the least patience left and goes first. The other three tie at 20 and
    // must keep the order in which they came, which gives 3, 0, 1, 2.
    guests[3]->_curPatience = 10;
    brain.pullOrders(0.1);
    std::vector<Customer*> released;
    for (const CustomerData& order : brain.ordersToProcess) released.push_back(order.customer.get());
    EXPECT_EQ(released, (std::vector{guests[3], guests[0], guests[1], guests[2]}));
}

TEST_F(FirstRobot, HoldsOrdersBackInACoinLevelUntilPatienceIsLow) {
    k.level().levelPassType = int(ELevelPassType::Coin);
    open();
    Customer& guest = k.order("burger");
    run(4);
    ASSERT_TRUE(guest.isWaiting());
    // Four seconds at higher patience brought the guest nothing. With 29% left the order is served
    // within 0.3 s, from what was prepared meanwhile.
    guest._curPatience = guest._maxPatience * 0.29f;
    run(0.3);
    EXPECT_TRUE(guest._foodList.empty());
}

TEST_F(FirstRobot, CooksAFoodOnDemandOnceAndServesItAtOnce) {
    k.food("patty").noRobotPrepare = ExceptionDic::kCookOnDemand;
    open();
    run(3);
    // The pans stay empty without an order, although a burger could have been prepared in these
    // three seconds.
    EXPECT_EQ(k.state(), "shelf:3");
    k.order("burger");
    run(1);
    EXPECT_EQ(k.state(), "pan:busy shelf:3 guests:burger");
    run(1.3);
    // The burger went straight to the guest, and no second patty is in a pan or on a tray.
    EXPECT_EQ(k.state(), "shelf:3");
}

// Robot2Man gets no update by hand here: the time that play() passes is enough to make it act.
struct SecondRobot : Grill {
    Robot2Man man;

    void open() {
        k.open();
        man.start();
        // The aliasing constructor over an empty pointer makes a shared_ptr that owns nothing. The
        // kitchen keeps the state machine and must outlive the robot's use of it.
        man.onLevelBegin(std::shared_ptr<GameFSM>(std::shared_ptr<GameFSM>(), &k.fsm()));
    }
};

TEST_F(SecondRobot, ReadsWhereEachFoodGoes) {
    open();
    const AreaRobot& graph = *man.getAreaRobot();
    // The next stops are looked up by food: raw meat can go to either pan, and a patty from a pan
    // to either tray.
    EXPECT_EQ(names(graph.getAreaNextStops(k.area("raw")).at(k.id("raw"))), "pan pan2");
    EXPECT_EQ(names(graph.getAreaNextStops(k.area("pan")).at(k.id("patty"))), "plate plate2");
    EXPECT_EQ(names(graph.prepareList), "pan pan2");
    EXPECT_EQ(names(graph.collectList), "pan pan2");
    EXPECT_EQ(names(graph.provideList), "plate plate2 shelf");
}

TEST_F(SecondRobot, NoticesAnOrderOnlyAfterItsDelay) {
    k.food("cola").recognizeDelay = 4000;
    open();
    // The delay is in milliseconds. At 3.8 s the order is still unnoticed; 0.4 s more passes the 4
    // s, and one cola leaves the shelf.
    k.play("?cola 3.8");
    EXPECT_EQ(k.state(), "shelf:3 guests:cola");
    k.play("0.4");
    EXPECT_EQ(k.state(), "shelf:2");
}

TEST_F(SecondRobot, FinishesOneOfTwoEqualOrdersWithOneFood) {
    open();
    // The robot must not serve by itself, since the test plays one cola and refreshes the orders
    // on its own.
    man.pause();
    Customer& guest = k.order("cola");
    // Both lists are replaced before the event goes out, so that the order is taken in with two
    // colas.
    guest._foodList = guest._originalFoodList = {k.id("cola"), k.id("cola")};
    OrderRobot& orders = *man.getOrderRobot();
    orders.init(&k.fsm());
    dispatch<CUSTOMER_ORDER>(&guest);
    k.play("3 shelf");
    orders.refresh();
    EXPECT_EQ(orders.getOrdersToProcess().size(), 1u);
}

TEST_F(SecondRobot, SavesAFoodFromBurningBeforeItThrowsABurntOneAway) {
    open();
    man.pause();
    // The first patty has lain for 6 s and is burnt, the second for 4 s and is still good. The
    // pause keeps the robot from clearing either before it has to choose.
    k.play("raw 2 raw bun 4");
    ASSERT_EQ(k.state(), "pan:char pan2:patty plate:bun shelf:3");
    man.resume();
    k.play("0.1");
    // The good patty is moved within the first 0.1 s, while the burnt one, which can't get worse,
    // waits for a later turn.
    EXPECT_EQ(k.state(), "pan:char plate:burger shelf:3");
    k.play("0.3");
    EXPECT_EQ(k.state(), "plate:burger shelf:3");
}

TEST_F(SecondRobot, ThrowsNothingWhereThatLosesTheLevel) {
    forbidThrowing();
    open();
    k.play("raw 9");
    EXPECT_EQ(k.state(), "pan:char shelf:3");
}

TEST_F(SecondRobot, BeginsAgainWhenTheTrayOfAnOrderIsEmptied) {
    open();
    k.play("?burger 0.1");
    ASSERT_EQ(k.state(), "plate:bun machine:busy guests:burger");
    // The double tap empties the tray that already held the bun. The robot has to notice that its
    // work is gone and start over to serve the guest within 5 s.
    k.play("plate*2 5");
    EXPECT_EQ(k.fsm().customerMan->getCustomerSuccessCount(), 1) << k.state();
}

}
