/*
 * Prepares a save for a level, then plays that level through real taps until it is won, lost or a
 * condition holds. `cookUntil` is the heart: at each look a guide goes first, and otherwise
 * `TestCook` names the area to tap. State is read from the running `GameFSM` at each call, so a
 * level must be running for most of it. `win` and `lose` add the wait for the popups that follow.
 */
#include "tests/support/level/test_level.h"

#include "engine/draw/camera.h"
#include "game/config/map_data_config.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_cook.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

constexpr engine::Seconds kLongestLevel = 600;
constexpr engine::Seconds kGlance = 0.2;  // between two looks at a kitchen in which nothing is to do

// A popup that is still sliding in does not count, so nobody taps or closes it too early.
bool isAnyPopupOpen() {
    const auto top = PopupWindowBase::getTopWindow();
    return top && top->GetState() == PopupWindowBase::WindowState::ShowComplete;
}

/// A hand in the lit kitchen is only advice: it is followed where the tap is good for something.
bool isGuideToFollow() {
    // A dark guide is followed with or without a hand. In a lit kitchen the hand's point is turned
    // into a world position and the board is asked what a tap there would do; actions up to
    // `THROW_FOOD` are not worth following.
    const auto hand = TestGuide::hand();
    if (TestGuide::isDark() || !hand) return TestGuide::isDark();
    const auto tap = TestLevel::fsm().map->getWinner(engine::Camera::main()->screenToWorld(*hand));
    return tap && tap->action > AreaComponentAction::THROW_FOOD;
}

}

TestLevel::TestLevel(TestGame& game) : game_(game) { waitForPlay(); }

// The work happens when the returned function runs, not here. Configs are loaded before the save
// is built, because the loop asks them which ids exist. For 5011 the map is 5 and the ids 5000 to
// 5010 are tried; those with a config are marked as won, while 5011 itself stays open.
std::function<void()> TestLevel::reach(int levelId) {
    return [levelId] {
        const int map = levelId / 1000;
        const auto config = ConfigMan::getInstance();
        config->_Initialize();
        config->loadIslandLevelConfigsByIslands(config->isLandList);
        storage().initFromJson();
        test_offers::endOfferChains();
        storage().getMapUpgradeData(engine::toText(map), false);
        for (int id = map * 1000; id < levelId; ++id)
            if (IslandMan::getInstance()->getLevelConfig(id))
                storage().setLevelResultForMapUpgradeData(engine::toText(map), id, true);
        // The last digit shifts the number by one: 5011 passes its `displayId`, 5012 passes
        // `displayId` + 1.
        if (const auto level = IslandMan::getInstance()->getLevelConfig(levelId))
            TestIsland::finishMapLessons(level->displayId + (levelId % 10 > 1));
    };
}

std::function<void()> TestLevel::reachWithBoosts(int levelId) {
    return [levelId] {
        reach(levelId)();
        TestIsland::unlockBoosts();
    };
}

GameFSM& TestLevel::fsm() {
    if (!GameMan::getInstance()->fsm) throw std::runtime_error("no level is running");
    return *GameMan::getInstance()->fsm;
}
CookingTaskController& TestLevel::hud() { return *fsm().map->getGameStatusController(); }
// The null check comes first because `fsm()` throws when no level runs. A paused timer counts as
// not playing, even in "InGameState".
bool TestLevel::isPlaying() {
    return GameMan::getInstance()->fsm && fsm().isInState("InGameState") && !Timer::getInstance()->getPaused();
}

void TestLevel::waitForPlay() {
    // A guide ends the wait too: while one holds the timer paused, `isPlaying` stays false and the
    // wait would run into its limit.
    game_.until([] { return TestGame::isIdle() && (isPlaying() || TestGuide::find()); }, 15);
}
void TestLevel::waitForOrders(int count) {
    game_.until([&] { return int(customers().getWaitingCustomers().size()) >= count; }, 60);
}

void TestLevel::tapArea(int areaId) {
    const engine::Vec3 middle = fsm().map->findAreaById(areaId)->view().getCollisionCenterPosition();
    game_.engine().tap(engine::Camera::main()->worldToScreen(middle));
}

// `play` is asked again and again by `until`; true ends the cooking, either by the condition or
// because the level has left "InGameState". The level must already run, since the cook is built
// from its `fsm()`.
void TestLevel::cookUntil(const std::function<bool()>& condition, engine::Seconds pace) {
    const TestCook cook(fsm(), pace);
    double nextLook = 0;
    auto play = [&] {
        if (condition() || !fsm().isInState("InGameState")) return true;
        const double now = engine::clock().realSeconds;
        // Keeps the finger at a human pace: between two looks only the condition and the state are
        // checked.
        if (now < nextLook) return false;
        if (isGuideToFollow()) {
            nextLook = now + pace;
            TestGuide::follow(game_);
            return false;
        }
        // Comes after the guide, because a lesson may have stopped the clock and needs its tap to
        // go on.
        if (!isPlaying()) return false;
        const auto tap = cook.nextTap();
        // Two quick taps cost twice the pause: at a pace of 0.4 the next look comes 0.8 seconds
        // later. With nothing to do it comes after `kGlance`.
        nextLook = now + (tap ? pace * tap->times : kGlance);
        if (tap && tap->shortcut)
            game_.engine().tap(tap->shortcut);
        else
            for (int i = 0; tap && i < tap->times; ++i) tapArea(tap->areaId);
        return false;
    };
    game_.until(play, kLongestLevel);
}

void TestLevel::win() {
    // The condition never holds, so cooking ends when the level is decided.
    cookUntil([] { return false; });
    game_.until([] { return TestGame::isOpen("PopupBillWin") || TestGame::isOpen("PopupBillWinActivity"); }, 15);
}

void TestLevel::letRunOut() {
    // While the level runs nothing is tapped. Afterwards a guide is followed only as long as no
    // popup is on top.
    const auto isOver = [this] {
        if (fsm().isInState("InGameState")) return false;
        if (!PopupWindowBase::getTopWindow()) TestGuide::follow(game_);  // a lesson about the defeat
        return isAnyPopupOpen();
    };
    game_.until(isOver, kLongestLevel);
}

void TestLevel::lose() {
    letRunOut();
    // Refuses up to four offers. Each round waits until the handle of the closed offer reads as
    // null and another popup stands complete, so that the next `back` does not hit the one that is
    // leaving.
    for (int offers = 0; offers < 4 && !TestGame::isOpen("PopupLevelLost"); ++offers) {
        const auto offer = PopupWindowBase::getTopWindow();
        game_.back();
        game_.until([&] { return !offer && isAnyPopupOpen(); }, 15);
    }
    EXPECT_TRUE(TestGame::isOpen("PopupLevelLost"));
}
