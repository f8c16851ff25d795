/*
 * Runs the currency bar of the built content through gains, prices, page changes and popups. Each
 * coin type has two stored numbers, a displayed and an actual one, and the tests check when a call
 * or a landing flight changes which of them. Flights run only while the test moves time on with
 * advance() or step(), and their callbacks are counted in landed. What was paid for has to arrive
 * once, and a counter has to return to its resting layer after its last flight.
 */
#include "game/ui/hud/currency_ui.h"

#include "engine/data/preferences.h"
#include "game/game.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/test_engine.h"

namespace {
using namespace engine;
using namespace zr;
using Balance = GameDataManager;
using enum CoinType;

struct CurrencyUiTest : testing::Test {
    TestEngine game{{.classes = registerGame, .content = {CONTENT_FOLDER}, .firstScene = "Main"}};
    int landed = 0;
    const std::function<void()> land = [this] { ++landed; };

    // bar() dereferences the instance that the scene creates, so the page gets half a second to
    // start first.
    void SetUp() override { game.advance(0.5); }
    static CurrencyUi& bar() { return **CurrencyUi::Instance; }
    // Sets both numbers alike and sends no event itself. Tests that compare the label from the
    // first frame dispatch COIN_OR_POWERCHANGE afterwards.
    static void own(CoinType type, int count) {
        Balance::SetCoinNumber(count, type);
        Balance::SetCoinNumberActual(count, type);
    }
    static std::pair<int, int> balance(CoinType type) {
        return {Balance::GetCoinNumber(type), Balance::GetCoinNumberActual(type)};
    }
    // A counter is on another sorting layer while flights or a popup use it, so the layer tells
    // whether it was given back.
    static bool isAtRest(const Ref<Canvas>& counter) { return counter->sortingLayer() == "GameUI"; }
    static int iconsInTheAir() {
        int icons = 0;
        // An icon that is being destroyed can still be listed as a child, so it is left out of the
        // count.
        for (const auto& child : bar().coinUiCanvas->object()->children())
            icons += child->name() == "iconImg" && !child->isDestroying();
        return icons - 1;  // the template
    }
};

TEST_F(CurrencyUiTest, FortyCoinsFlyAsFifteenIcons) {
    own(CoinType1, 10);
    EXPECT_NEAR(bar().AddCoin(40, CoinType1, /*needAnim=*/true, {}, land, /*onlyAni=*/false), 1.25, 1e-6);
    EXPECT_EQ(balance(CoinType1), std::pair(50, 50)) << "granted at once";
    game.advance(0.48);
    EXPECT_EQ(bar().coinUiNum->text(), "10") << "nothing has arrived yet";
    EXPECT_GT(iconsInTheAir(), 7);
    game.advance(0.4);
    // At 0.88 s of the 1.25 s flight the label is about halfway from 10 to 50, with room for the
    // uneven arrival of the icons.
    EXPECT_NEAR(parseInt(bar().coinUiNum->text()), 30, 5);
    game.advance(0.4);
    // 1.28 s have passed, just more than the 1.25 s that AddCoin returned. That time covers the
    // flight alone: the callback and the return of the canvas come after the bounce.
    EXPECT_EQ(bar().coinUiNum->text(), "50");
    EXPECT_EQ(landed, 0) << "the counter still bounces";
    EXPECT_FALSE(isAtRest(bar().coinUiCanvas));
    game.advance(0.3);
    EXPECT_EQ(landed, 1);
    EXPECT_TRUE(isAtRest(bar().coinUiCanvas));
    EXPECT_EQ(iconsInTheAir(), 0);
    EXPECT_EQ(bar().coinUiCanvas->object()->findDeep("iconImg")->localScale().y, 0) << "the flying icon is flat again";
}

TEST_F(CurrencyUiTest, FlightsAnswerHowLongTheyTake) {
    own(Diamond, 100);
    EXPECT_NEAR(bar().SubCoin(3), 0.69, 1e-6);
    EXPECT_NEAR(bar().AddPower(1), 0.65, 1e-6);
    EXPECT_NEAR(bar().AddDiamond(0), 0.5, 1e-6);
    // 100 gems take 17 steps of 0.03 s plus 0.6 s, 1.11 s in all. The 3 coins above fit the same
    // sum: 3 * 0.03 + 0.6 = 0.69.
    EXPECT_NEAR(bar().SubDiamond(100), 17 * 0.03 + 0.6, 1e-6);
    EXPECT_NEAR(bar().HeartMoveAnimation({}, {}, 5, bar().coinUiImg, /*everyMoveCallback=*/{}, "test"), 0.9375, 1e-6);
    // Without an animation there is nothing to wait for, so the answer is 0.
    EXPECT_EQ(bar().AddCoin(5, CoinType1, false), 0);

    int arrived = 0;
    const auto arrive = [&](int number) { arrived = number; };
    // The largest int shows that the time does not grow with the count, and that the number handed
    // to the callback reaches the full amount without overflowing.
    EXPECT_LT(bar().HeartMoveBezierAni({}, {100, 100, 0}, INT_MAX, bar().coinUiImg, arrive, "all"), 3);
    game.advance(3);
    EXPECT_EQ(arrived, INT_MAX);
}

TEST_F(CurrencyUiTest, APriceIsPaidOnceWhateverFliesMeanwhile) {
    for (const CoinType type : {CoinType1, Diamond}) {
        landed = 0;
        own(type, 500);
        const auto spend = [&](int price) {
            type == Diamond ? bar().SubDiamond(price, {}, true, land) : bar().SubCoin(price, type, {}, true, land);
        };
        spend(100);
        // The displayed number falls at once for both types. The actual number of coins waits for
        // the landing, while gems are already paid.
        EXPECT_EQ(balance(type), std::pair(400, type == Diamond ? 400 : 500)) << "only gems are paid at the call";
        game.advance(0.2);
        type == Diamond ? bar().AddDiamond(50, {}, /*needAnim=*/false, {}, /*onlyAni=*/false)
                        : bar().AddCoin(50, type, /*needAnim=*/false, {}, {}, /*onlyAni=*/false);
        EXPECT_EQ(landed, 0);
        spend(10);
        EXPECT_EQ(landed, 1) << "the newer flight lands the older one";
        // Displayed: 500 - 100 + 50 - 10 = 440. The first price has landed and the second is still
        // in the air, so the actual coins are 500 + 50 - 100 = 450 until the 10 are taken as well.
        EXPECT_EQ(balance(type), std::pair(440, type == Diamond ? 440 : 450));
        game.advance(3);
        EXPECT_EQ(landed, 2);
        EXPECT_EQ(balance(type), std::pair(440, 440));
    }
}

TEST_F(CurrencyUiTest, APageThatEndsPaysNothingAndDeliversNothing) {
    own(CoinType1, 500);
    Balance::SetAddPowerUnlimitedTime(600);
    bar().SubCoin(100, CoinType1, {}, true, land);
    bar().AddUnlimitedPower(600, {}, land);
    game.advance(0.3);
    // Loading a scene drops both flights. The coins were not yet taken and the unlimited time is
    // still stored, so nothing is lost although no callback runs.
    loadScene("P001_Chef");
    game.advance(2);
    EXPECT_EQ(landed, 0);
    EXPECT_EQ(Balance::GetCoinNumberActual(CoinType1), 500);
    EXPECT_EQ(Balance::GetAddPowerUnlimitedTime(), 600) << "offered again by the main page";
    EXPECT_FALSE(EnergyMan::getInstance()->isUnlimitedEnergy());
}

TEST_F(CurrencyUiTest, WhatGemsBoughtArrivesOnceHoweverThePageEnds) {
    // Gems are paid at the call, unlike coins, so dropping the flight would lose what they bought.
    // Each of these ways to leave the page has to deliver it instead.
    const std::pair<const char*, Callback> ends[] = {{"another scene", [] { loadScene("Main"); }},
                                                     {"a page switch", [] { LoadingScene::GotoScene("Main"); }},
                                                     {"quitting", [this] { game.app().quit(); }}};
    for (const auto& [how, end] : ends) {
        landed = 0;
        own(Diamond, 500);
        bar().SubDiamond(100, {}, true, land);
        game.advance(0.3);
        end();
        game.step();
        EXPECT_EQ(landed, 1) << how;
        // A long run afterwards would reveal a second delivery by a flight that outlived its page.
        game.steps(300);
        EXPECT_EQ(landed, 1) << how;
        EXPECT_EQ(preferences().getInt("GameCoinActualDiamond"), 400) << how;
    }
}

TEST_F(CurrencyUiTest, GemsThatOnlyFlyCountDownOnce) {
    // The flight alone leaves the balance as it is, and the caller writes 40 either right at the
    // start or after 1.5 s. In both orders the label may only fall from 50 to 40: taking the 10
    // twice would go below 40, and jumping back to the old balance would make it rise.
    for (const Seconds paidAfter : {0.0, 1.5}) {
        own(Diamond, 50);
        dispatch<COIN_OR_POWERCHANGE>(Diamond);
        bar().SubDiamond(10, {}, /*needAnim=*/true, {}, /*withSound=*/true, /*onlyani=*/true);
        delay(paidAfter, [] { own(Diamond, 40); });
        int last = 50;
        for (int frame = 0; frame < 120; ++frame) {
            game.step();
            const int shown = parseInt(bar().diamondUiNum->text());
            ASSERT_TRUE(shown <= last && shown >= 40) << shown << " after " << last;
            last = shown;
        }
        EXPECT_EQ(last, 40);
    }
}

TEST_F(CurrencyUiTest, OnceRemovedLandsEverythingAtOnce) {
    loadScene("P001_Chef");
    game.advance(0.5);
    own(Diamond, 50);
    const auto made = CurrencyUi::getInstance();
    // The callback removes the bar while the second SubDiamond is still running, because that call
    // lands the first flight. The second price then has no bar to fly to and lands within the same
    // call: 50 - 10 - 10 = 30.
    made->SubDiamond(10, {}, true, [&] { made->ResetPosX(); });
    made->SubDiamond(10, {}, true, land);  // lands the first, which removes the bar
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(balance(Diamond), std::pair(30, 30));
    CurrencyFlights::current().AddUnlimitedPower(600, {.from = {}, .landed = land});
    // No frame has run since the removal, so the object behind made still exists and can be
    // called. The gain has to land without a bar too.
    made->AddCoin(5, CoinType1, true, {}, land);
    game.advance(2);
    EXPECT_EQ(landed, 3);
    EXPECT_TRUE(EnergyMan::getInstance()->isUnlimitedEnergy());
}

TEST_F(CurrencyUiTest, AnyMixOfGainsAndPricesEndsAtTheStoredBalance) {
    // The fixed seed repeats the same sequence, so a failing round can be run again.
    Random dice(7);
    for (int round = 0; round < 30; ++round) {
        own(CoinType1, 300);
        own(Diamond, 300);
        landed = 0;
        int prices = 0;
        for (int step = 0; step < 12; ++step) {
            const int count = dice.range(0, 60);
            switch (dice.range(0, 8)) {
                case 0: bar().AddCoin(count, CoinType1, /*needAnim=*/true, {}, {}, /*onlyAni=*/false); break;
                case 1: bar().AddDiamond(count, {}, /*needAnim=*/true, {}, /*onlyAni=*/false); break;
                case 2:
                    bar().SubCoin(count, CoinType1, {}, true, land);
                    ++prices;
                    break;
                case 3:
                    bar().SubDiamond(count, {}, true, land);
                    ++prices;
                    break;
                case 4:
                    // The actual number is raised here by the caller. AddCoin with its default
                    // arguments must not raise it again, or the two numbers would differ at the
                    // end.
                    Balance::addCoinActual(count);
                    bar().AddCoin(count);
                    break;
                case 5:
                    Balance::addDiamondActual(count);
                    bar().AddDiamond(count);
                    break;
                case 6:
                    bar().SetActiveCurrency(true, dice.range(0, 2) == 1, /*isPowerActive=*/true, dice.range(0, 2) == 1,
                                            /*isEnableClick=*/false);
                    break;
                case 7: bar().ResetPosX(); break;
            }
            // The pauses are short enough for flights to overlap, which is what mixes up the order
            // of landing.
            game.advance(dice.range(0.f, 0.7f));
        }
        game.advance(2);
        bar().ResetPosX();
        for (const CoinType type : {CoinType1, Diamond}) {
            const auto [displayed, actual] = balance(type);
            EXPECT_EQ(displayed, actual) << round;
            EXPECT_EQ((type == Diamond ? bar().diamondUiNum : bar().coinUiNum)->text(), toText(actual)) << round;
        }
        // Each price has one callback, whether its flight ended by itself, was landed by a newer
        // one or was cut short by ResetPosX.
        EXPECT_EQ(landed, prices) << round;
        EXPECT_TRUE(isAtRest(bar().coinUiCanvas) && isAtRest(bar().diamondUiCanvas) && isAtRest(bar().powerUiCanvas));
        EXPECT_TRUE(bar().diamondUiListener->enabled() && bar().powerUiListener->enabled()) << round;
    }
}

TEST_F(CurrencyUiTest, ACounterIsGivenBackByItsLastFlight) {
    own(Diamond, 1000);
    dispatch<COIN_OR_POWERCHANGE>(Diamond);
    bar().AddDiamond(5, {}, true, land);
    game.advance(0.1);
    bar().AddDiamond(5, {}, true, land);
    for (int i = 0; i < 40; ++i) {
        game.step();
        EXPECT_GE(parseInt(bar().diamondUiNum->text()), 1000) << "the label only counts up";
    }
    // The first flight is over or close to it, but the second started 0.1 s later and still holds
    // the counter. Giving it back now would let the player tap it and drop it behind the popup in
    // mid-flight.
    EXPECT_FALSE(bar().diamondUiListener->enabled());
    EXPECT_FALSE(isAtRest(bar().diamondUiCanvas));
    game.advance(0.5);
    EXPECT_TRUE(bar().diamondUiListener->enabled());
    EXPECT_TRUE(isAtRest(bar().diamondUiCanvas));
    EXPECT_EQ(landed, 2);
    bar().AddDiamond(5);
    game.advance(0.8);
    bar().SubDiamond(5);  // while the icon of the gain still bounces
    game.advance(2);
    // The price interrupts the bounce of the icon, which must not leave the template visible with
    // a height above 0.
    EXPECT_EQ(bar().diamondUiCanvas->object()->find("iconImg")->localScale().y, 0);
}

TEST_F(CurrencyUiTest, UnlimitedEnergyStartsOnceWhenItArrives) {
    // The stored time covers both gifts, 600 + 60 seconds. Each landing takes its own part out and
    // starts it, so 0 is left at the end.
    Balance::SetAddPowerUnlimitedTime(660);
    bar().AddUnlimitedPower(600, {}, land);
    EXPECT_FALSE(EnergyMan::getInstance()->isUnlimitedEnergy());
    game.advance(0.2);
    bar().AddUnlimitedPower(60, {}, land);
    EXPECT_EQ(landed, 1) << "the newer flight starts the older one's time";
    // Only the first 600 seconds have started, which read as 10:00. The 60 are still flying.
    EXPECT_EQ(EnergyMan::getInstance()->autoAddEnergy(), "10:00");
    game.advance(2);
    EXPECT_EQ(landed, 2);
    EXPECT_EQ(Balance::GetAddPowerUnlimitedTime(), 0);
    EXPECT_FALSE(bar().powerUiNum->object()->activeSelf());
    EXPECT_EQ(bar().powerUiImg->spriteName(), "power_03");
}

TEST_F(CurrencyUiTest, EnergyCanBeTappedAgainAfterATapWhileItWasFull) {
    game.tap(bar().powerUiCanvas->object());
    EXPECT_TRUE(bar().powerUiListener->enabled());
    bar().SubPower(1);
    // Energy is paid in both numbers at the call and leaves 4 of 5, which starts the countdown to
    // the next point: 14:59 after one second.
    EXPECT_EQ(balance(Power), std::pair(4, 4));
    EXPECT_EQ(bar().powerUiNum->text(), "4");
    EXPECT_TRUE(bar().powerUiAdd->activeSelf());
    game.advance(1);
    EXPECT_EQ(bar().powerUiTime->text(), "14:59");
}

TEST_F(CurrencyUiTest, PopupsGetTheCountersThatTheyWant) {
    const auto x = [](const Ref<Canvas>& counter) { return counter->object()->localPosition().x; };
    *PopupWindow::PopupWindowBase::openedWindowNums = 1;
    bar().SetActiveCurrency({.isDiamondActive = true});
    // Counters fill places from the left, 277.8 apart. Alone, the gems take the first place at
    // -433.9; with all three shown, energy and coins come before them and they move to -433.9 + 2
    // * 277.8 = 121.7.
    EXPECT_NEAR(x(bar().diamondUiCanvas), -433.9f, 0.01f);
    EXPECT_FALSE(bar().coinUiCanvas->object()->isActive());
    bar().SetActiveCurrency({.isCoinActive = true,
                             .isDiamondActive = true,
                             .isPowerActive = true,
                             .isUIMove = true,
                             .isCanClick = false,
                             .islandId = 2});
    EXPECT_NEAR(x(bar().powerUiCanvas), -433.9f, 0.01f);
    EXPECT_NEAR(x(bar().coinUiCanvas), -156.1f, 0.01f);
    EXPECT_NEAR(x(bar().diamondUiCanvas), 121.7f, 0.01f);
    EXPECT_EQ(CoinMan::getInstance()->coinIslandId, 2);
    EXPECT_FALSE(bar().diamondUiAdd->activeSelf());
    game.advance(0.5);
    EXPECT_NEAR(bar().object()->localPosition().y, -70, 0.01f) << "it slides in";

    bar().ResetPosX();
    EXPECT_NEAR(bar().object()->localPosition().y, 100, 0.01f) << "out of the screen while a popup is open";
    EXPECT_EQ(CoinMan::getInstance()->coinIslandId, 1);
    *PopupWindow::PopupWindowBase::openedWindowNums = 0;
    bar().ResetPos(true);
    game.advance(0.5);
    EXPECT_NEAR(bar().object()->localPosition().y, -70, 0.01f);
    // A late call with no popup open must not lift the counters above the page again, since no
    // popup would be there to give them back.
    bar().SetActiveCurrency({.isDiamondActive = true});  // as the last gems of a closed popup land
    EXPECT_TRUE(isAtRest(bar().diamondUiCanvas) && isAtRest(bar().coinUiCanvas));
    EXPECT_EQ(bar().object()->parent()->name(), "Screen_Top");
}

TEST_F(CurrencyUiTest, OtherPagesHaveItOnlyWhileAPopupWantsIt) {
    loadScene("P001_Chef");
    game.advance(0.5);
    EXPECT_FALSE(*CurrencyUi::Instance);
    own(Diamond, 50);
    const auto made = CurrencyUi::getInstance();
    ASSERT_TRUE(made);
    EXPECT_TRUE(made->isLeft);
    own(CoinType1, 50);
    // ResetPosX lands this flight, and its callback calls ResetPosX once more from within. Neither
    // flight may land twice because of that.
    made->SubDiamond(20, {}, true, [&] {
        ++landed;
        made->ResetPosX();  // what was bought closes its popup
    });
    made->SubCoin(10, CoinType1, {}, true, land);
    game.advance(0.2);
    made->ResetPosX();
    EXPECT_EQ(landed, 2) << "the page goes on, so what was paid for is delivered, once";
    EXPECT_EQ(balance(Diamond), std::pair(30, 30));
    EXPECT_EQ(balance(CoinType1), std::pair(40, 40));
    // The bar is destroyed with the next frame, not within ResetPosX. After that getInstance()
    // makes a new one.
    game.step();
    EXPECT_FALSE(made);
    EXPECT_TRUE(CurrencyUi::getInstance());
}

TEST_F(CurrencyUiTest, NumbersStayWithinTheirLabels) {
    own(Diamond, 12);
    Balance::SetCoinNumber(2'000'000'000, CoinType1);
    dispatch<COIN_OR_POWERCHANGE>(CoinType1);
    dispatch<COIN_OR_POWERCHANGE>(Candy);
    // The label is limited to the range from 0 to 999999999, so 2'000'000'000 shows as nine nines
    // and -5 as 0.
    EXPECT_EQ(bar().coinUiNum->text(), "999999999");
    EXPECT_EQ(bar().diamondUiNum->text(), "12");
    Balance::SetCoinNumber(-5, CoinType1);
    dispatch<COIN_OR_POWERCHANGE>(CoinType1);
    EXPECT_EQ(bar().coinUiNum->text(), "0");
    const auto path = CurrencyUi::EffectPath({2, 1}, {2, 1}, 0.5f, 0.4f, 0.025f, 0.2f, 1);
    EXPECT_EQ(path.controlPoint_1, Vec2(2, 1)) << "nowhere to go is no division by zero";
}

}
