#include "tests/support/events/test_streaks.h"

#include "game/activities/activity_man.h"
#include "game/state/progress/island_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/entrance_icon.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/events/test_events.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

TestGame::Options TestStreaks::options() {
    return {.prepare = [] {
        TestIsland::wonUpTo(13)();
        test_offers::finishOfferLessons();
    }};
}

TestStreaks::TestStreaks(TestGame& game, int activityId) : game_(game), activityId_(activityId) {
    TestIsland island(game);
    TestEvents::start(game, activityId, 1);
    game.advance(1.5);
}

StreakActivity& TestStreaks::activity() const {
    return *ActivityMan::getInstance()->getActivity<StreakActivity>(activityId_);
}

ObjectRef TestStreaks::icon() const {
    const auto hud = *CommonUI::Instance;
    return (activityId_ == ActivityId::MARATHON ? hud->marathonEntranceController : hud->boostsWinEntranceController)
        ->object();
}

std::string TestStreaks::mainPopup() const {
    return activityId_ == ActivityId::MARATHON ? "MarathonNoticeController" : "BoostsWinMainController";
}

std::string TestStreaks::text(const std::string& path) {
    return PopupWindowBase::getTopWindow()->object()->find(path)->get<engine::Text>()->text();
}

void TestStreaks::haveWins(int wins) {
    activity().passed = wins;
    if (activityId_ == ActivityId::BOOSTS_WIN) streak().stage = streak().getProgressStage(wins);
    activity().setUIOpened();
}

void TestStreaks::winWithoutKitchen() {
    const auto level = IslandMan::getInstance()->getLevelConfig(activity().nextLevel);
    ASSERT_TRUE(level);
    TestIsland island(game_);
    ActivityMan::getInstance()->onLevelPassed(*level, {.levelId = level->levelId, .isSuccess = true});
    island.returnFromWin(level->levelId);
}

void TestStreaks::waitFor(const std::string& popup) {
    for (int looks = 0; looks < 120 && !TestGame::isOpen(popup); ++looks) {
        const auto top = PopupWindowBase::getTopWindow();
        const bool leadsThere =
            popup != mainPopup() && top && top->Name() == mainPopup() && activity().checkPopupNotice();
        if (top && top->Name() != popup && TestGame::isOpen(top->Name()) && !leadsThere) game_.back();
        game_.advance(0.25);
    }
    ASSERT_TRUE(TestGame::isOpen(popup)) << popup;
    game_.advance(0.3);
}

void TestStreaks::openMain() {
    game_.engine().tap(icon());
    game_.advance(1);
    if (TestGame::isOpen("PiggyBankInfoController")) game_.back();
    game_.advance(0.6);
    ASSERT_TRUE(TestGame::isOpen(mainPopup()));
}

void TestStreaks::startLevel() {
    waitFor("LevelBeginController");
    game_.advance(1);
    game_.tap("frame/start");
    game_.until([] { return TestGame::page() != "Main" && !TestGame::page().empty(); }, 15);
}

void TestStreaks::enterLevel() {
    openMain();
    game_.tap("frame/play");
    startLevel();
    TestLevel{game_};
}

void TestStreaks::askToLeave() {
    game_.back();
    game_.until([] { return TestGame::isOpen("PopupPause"); }, 3);
    game_.tap("frame/exit");
    game_.until([this] { return TestGame::isOpen(exitPopup()); }, 3);
    game_.advance(0.3);
}

void TestStreaks::askAfterFailing() {
    TestLevel(game_).letRunOut();
    waitFor(exitPopup());
}
