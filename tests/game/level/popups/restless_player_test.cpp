#include <random>

#include "game/level/hud/cooking_task_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

/// Taps, presses the back key and switches windows at any moment, also while popups open and close.
struct RestlessPlayer : TestGame {
    TestLevel level{*this};
    std::mt19937 chance;

    explicit RestlessPlayer(int seed)
        : TestGame({.level = "5152", .prepare = TestLevel::reachWithBoosts(5152)}), chance(seed) {}

    /// `buttons` are paths in the popup on top.
    void fidget(int moves, const std::vector<const char*>& buttons) {
        for (int move = 0; move < moves; ++move) {
            const size_t pick = chance() % (buttons.size() + 3);
            const auto top = PopupWindowBase::getTopWindow();
            if (pick == buttons.size()) {
                back();
            } else if (pick == buttons.size() + 1) {
                engine().app().setFocus(false);
                engine().steps(int(chance() % 20) + 1);
                engine().app().setFocus(true);
            } else if (pick > buttons.size() || !top) {
                tapIfShown(TestLevel::hud().pauseBtn);
            } else {
                tapIfShown(top->object()->find(buttons[pick]));
            }
            engine().steps(int(chance() % 12));
        }
        advance(1);
    }
    void tapIfShown(const ObjectRef& button) {
        if (button && button->isActive() && button->worldScale().x > 0) engine().tap(button);
    }
    /// Back to the kitchen from whatever pauses it.
    void settle() {
        for (int tries = 0; tries < 4; ++tries) {
            if (isOpen("PopupPause") || isOpen("PopupLostPower")) back();
            advance(1);
        }
    }
};

}

TEST(RestlessPlayer, PausingInEveryWayKeepsClockTouchAndBoostsInOrder) {
    for (int seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE(seed);
        RestlessPlayer game(seed);
        test_offers::setBoosts(BoostType::INSTANT_COOK, 3);
        const int energy = EnergyMan::getInstance()->getEnergy();
        for (int rounds = 0; rounds < 3; ++rounds) {
            game.fidget(40, {"frame/close", "frame/exit", "frame/stay", "frame/boosts/instantCook"});
            game.settle();
            ASSERT_TRUE(game.isIdle() && TestLevel::isPlaying() && !PopupWindowBase::getTopWindow());
            const auto boosts = BoostsMan::getInstance();
            EXPECT_EQ(boosts->getBoostCount(BoostType::INSTANT_COOK),
                      boosts->isBoostInUse(BoostType::INSTANT_COOK) ? 2 : 3);
        }
        EXPECT_EQ(EnergyMan::getInstance()->getEnergy(), energy);
    }
}

TEST(RestlessPlayer, AtAnOfferEitherPaysOnceAndPlaysOnOrPaysNothingAndLoses) {
    for (int seed = 1; seed <= 6; ++seed) {
        SCOPED_TRACE(seed);
        RestlessPlayer game(seed);
        test_offers::finishOfferLessons();
        test_offers::setBoosts(BoostType::ADD_TIME, 0);
        test_offers::setGems(100);
        game.until([] { return bool(PopupWindowBase::getTopWindow()); }, 200);
        game.fidget(12, {"frame/accept", "frame/accept", "frame/accept"});
        game.advance(3);
        if (!game.isOpen("PopupLevelLost")) game.settle();
        game.expectIdle();
        const int paid = 100 - GameDataManager::GetCoinNumberActual(CoinType::Diamond);
        if (paid == 0) {
            EXPECT_TRUE(game.isOpen("PopupLevelLost"));
        } else {
            EXPECT_EQ(paid, BoostsMan::getInstance()->getBoostConfig(BoostType::ADD_TIME)->oneCostDiamond);
            EXPECT_TRUE(TestLevel::isPlaying());
        }
    }
}
