#include "game/level/page/customer_view.h"

#include "engine/draw/skeleton.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/checkout_controller.h"
#include "game/level/page/order_frame_controller.h"
#include "game/sound/sound_log.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"
#include "tests/support/level/test_level.h"

namespace zr {
namespace {

constexpr int kBurger = 5201;

/// The first customer of a level that counts likes has just ordered.
struct FirstOrder : testing::Test {
    TestGame game{{.level = "5042"}};
    TestLevel level{game};
    Ref<Customer> customer;
    Ref<CustomerView> view;
    Ref<OrderFrameController> bubble;

    FirstOrder() {
        level.waitForOrders();
        level.customers().pauseQueue();
        customer = level.customers().getWaitingCustomers().at(0);
        view = customer->getView();
        bubble = view->_orderController;
    }
    std::string animation() const { return view->npcSk->current(0)->name; }
    std::vector<float> foodHeights() const {
        std::vector<float> heights;
        for (const ObjectRef& food : bubble->ui_foodFrame->children()) heights.push_back(food->localPosition().y);
        return heights;
    }
};
using CustomerViewTest = FirstOrder;
using OrderFrameControllerTest = FirstOrder;

TEST_F(CustomerViewTest, GreetsAgainWhenBoredThenGetsAngryAndStormsOff) {
    std::vector<std::string> seen;
    game.until(
        [&] {
            if (view && (seen.empty() || seen.back() != animation())) seen.push_back(animation());
            return !view;
        },
        60);
    EXPECT_EQ(seen.front(), "aniGreeting01");
    EXPECT_EQ(std::ranges::count(seen, "aniGreeting01"), 3);
    EXPECT_EQ(std::vector(seen.end() - 3, seen.end()),
              (std::vector<std::string>{"aniAnger", "aniAngerIdle", "aniAngerWalk"}));
}

TEST_F(CustomerViewTest, CheersWhenServedAndStandsStillWithTheClock) {
    level.cookUntil([&] { return !customer->isWaiting(); });
    EXPECT_EQ(animation(), "aniHappyCircle");
    Timer::getInstance()->pause();
    const float time = view->npcSk->current(0)->time;
    game.advance(2);
    EXPECT_EQ(view->npcSk->current(0)->time, time);
    Timer::getInstance()->resume();
    game.advance(1.5);
    EXPECT_EQ(animation(), "aniHappyWalk");
    EXPECT_FALSE(bubble->object()->isActive());
}

TEST_F(CustomerViewTest, ADishShrinksOnItsWayAndNotOnItsPlate) {
    view->provideFood(kBurger, nullptr);
    const ObjectRef dish = level.fsm().map->EffectLayer->children().back();
    EXPECT_FLOAT_EQ(dish->localScale().x, 1);
    game.advance(0.18);
    EXPECT_LT(dish->localScale().x, 0.8f);
}

TEST_F(CustomerViewTest, GuestBubbleAndBinAnswerATapThoughItDoesNothing) {
    game.advance(1);
    TSLibraryVestaSound::SoundGlobalSetting::Instance()->soundLog = true;
    const ObjectRef bin = engine::find("trash"), guest = view->object();
    const std::pair<ObjectRef, ObjectRef> places[] = {{view->npcParent, guest}, {bubble->object(), guest}, {bin, bin}};
    for (const auto& [touched, squeezed] : places) {
        game.engine().tap(touched);
        game.advance(0.08);
        EXPECT_GT(squeezed->localScale().x, 1.05f) << touched->name();
        EXPECT_TRUE(game.engine().hasLogged("Kitchen_Tap"));
        game.advance(0.3);
        EXPECT_FLOAT_EQ(squeezed->localScale().x, 1) << touched->name();
    }
}

TEST_F(OrderFrameControllerTest, TheSameFoodTwiceIsTickedOffSlotBySlot) {
    bubble->initWithFoods("5", {kBurger, kBurger, kBurger}, *level.fsm().foodMan, false);
    game.step();
    ASSERT_EQ(foodHeights().size(), 3u);
    EXPECT_NEAR(foodHeights()[0], -1.12f, 1e-4f);
    EXPECT_NEAR(foodHeights()[2], 0.98f, 1e-4f);

    bubble->provideFood(kBurger);
    bubble->provideFood(kBurger);  // while the first still shrinks
    bubble->provideFood(5106);     // not ordered
    EXPECT_TRUE(bubble->_rightNodes[0]->isActive() && bubble->_rightNodes[1]->isActive());
    EXPECT_FALSE(bubble->_rightNodes[2]->isActive());
    game.advance(0.5);
    EXPECT_EQ(foodHeights(), std::vector{0.f});
    EXPECT_FALSE(bubble->_rightNodes[0]->isActive());
}

TEST_F(OrderFrameControllerTest, WhatIsLeftSlidesToTheMiddle) {
    bubble->initWithFoods("5", {kBurger, kBurger}, *level.fsm().foodMan, false);
    bubble->provideFood(kBurger);
    game.engine().until([&] { return foodHeights().size() == 1; }, 1);
    game.advance(0.05);
    EXPECT_GT(foodHeights()[0], 0.05f);
    EXPECT_LT(foodHeights()[0], 0.6f);
}

TEST_F(OrderFrameControllerTest, ShowsTheLikeWhileItIsSafeAndWarnsAtTheEnd) {
    const struct {
        float factor;
        int stage;
        bool like, wiggle, warning;
    } cases[] = {{0.9f, 3, true, false, false},
                 {0.8f, 3, false, true, false},
                 {0.6f, 2, false, false, false},
                 {0.2f, 0, false, false, true},
                 {1, 3, true, false, false}};
    for (const auto& c : cases) {
        bubble->refreshPatience(c.factor, c.stage, 0.85f);
        EXPECT_EQ(bubble->likeSprite->isActive(), c.like) << c.factor;
        EXPECT_EQ(bubble->spLike->isActive(), c.wiggle) << c.factor;
        EXPECT_EQ(bubble->bg_warning->object()->isActive(), c.warning) << c.factor;
        for (int i = 0; i < 4; ++i) EXPECT_EQ(bubble->_progressList[i]->object()->isActive(), i == c.stage);
        EXPECT_EQ(bubble->_progressList[c.stage]->material()->getFloat("_FillAmount"), c.factor);
    }
}

TEST_F(OrderFrameControllerTest, TheCupcakeOfAFullBarGoesWhenPatienceRunsAgain) {
    customer->recoverPatience();
    view->showCupcakeAppearAnim();
    game.step();
    EXPECT_TRUE(bubble->ndNoDec->isActive());
    game.advance(3);
    EXPECT_FALSE(bubble->ndNoDec->isActive());
}

TEST_F(OrderFrameControllerTest, ABillGoesByItselfOrWithTheTutorialThatHeldIt) {
    auto bills = [&] {
        game.step();
        return engine::findAll<CheckoutController>().size();
    };
    bubble->addComboEffect(4, 6);
    EXPECT_EQ(engine::findFirst<CheckoutController>()->label_amount->text(), "+6");
    game.advance(1.2);
    EXPECT_EQ(bills(), 1u);
    game.advance(0.2);
    EXPECT_EQ(bills(), 0u);

    dispatch<COMBO_PAUSED>();
    bubble->addComboEffect(3, 4);
    bubble->addComboEffect(4, 6);
    EXPECT_EQ(bills(), 1u);
    dispatch<COMBO_RESUMED>();
    EXPECT_EQ(bills(), 0u);
}

}
}
