/*
 * Takes the collection event from its icon through lesson, gift, level, defeat and victory to the
 * final reward, then pictures the news and previews of a week of events. The tours set the state
 * of the event directly, through item counts, a stored key and a calendar, and then use the real
 * popups. A shared wait puts the pictures after a popup has opened rather than at a fixed time.
 * Steps within a tour build on each other, since closing one popup is often what brings up the
 * next.
 */
#include "game/activities/activity_id.h"
#include "game/activities/notices/notice_controller.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"

namespace playtest {

namespace {

using namespace zr;

// Waits up to 20 seconds for the popup, then lets thenMore seconds pass so that it has moved into
// place before the picture.
void waitFor(TestGame& game, const char* popup, engine::Seconds thenMore = 1) {
    game.until([&] { return game.isOpen(popup); }, 20);
    game.advance(thenMore);
}

const Tour gifts("collection", TestCollection::options(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    snap("collection-icon");
    // Resets the stored lesson key before the popup is opened, so that the lesson is there to be
    // pictured.
    PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 0);
    TestCollection::activity().addCollectionItemCount(52);
    TestCollection::openPopup(game);
    game.advance(3);
    snap("collection-lesson");
    TestGuide::follow(game);
    // Stops partway through the opening of the gift. A longer wait would show only the result.
    game.advance(1.35);
    snap("collection-gift-opens");
    TestCollection::takeGift(game);
    game.advance(4);
    snap("collection");
    game.tap("frame/gift3");
    game.advance(1);
    snap("collection-bubble");
    game.back();
    TestCollection::activity().addCollectionItemCount(40);
    // The calendar is replaced before the restart, so that the game starts up with the changed
    // event and brings the reward popup by itself.
    TestEvents::setCalendar({{ActivityId::COMMON_COLLECTION, 7, -TestEvents::kHour, -1}});
    game.restart();
    waitFor(game, "StoreCongratulationGet", 1.5);
    snap("collection-end-reward");
});

const Tour level("collection-level", TestCollection::options(8), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    GuiderMan::getInstance()->saveStep(GuiderStep::BOOST_ADD_CUSTOMER);
    island.tapSlot(13);
    waitFor(game, "LevelBeginController", 1.5);
    snap("collection-level-begin");
    game.tap("frame/activity/ActivityTagStart/root");
    waitFor(game, TestCollection::kPopup, 2);
    snap("collection-dishes");
    game.tap("frame/play");
    game.advance(1);
    game.tap("frame/start");
    // Leaving "Main" is not enough, as the level may still be loading. The game must be idle too
    // before TestLevel takes over.
    game.until([] { return TestGame::page() != "Main" && TestGame::isIdle(); }, 15);
    TestLevel kitchen(game);
    // At least three items are collected first, so that there is something to lose when the level
    // is given up.
    kitchen.cookUntil([] { return TestCollection::activity().itemCollectedOfThisLevel >= 3; });
    game.advance(1.5);
    snap("collection-kitchen");
    kitchen.letRunOut();
    snap("collection-offer");
    // Going back declines the offer and brings the question whether to give up. Going back once
    // more confirms the loss.
    game.back();
    waitFor(game, "CommonCollectionExitConfirmController");
    snap("collection-give-up");
    game.back();
    waitFor(game, "PopupLevelLost", 2);
    snap("collection-lost");
});

const Tour win("collection-win", TestCollection::options(), [](TestGame& game, const Snap& snap) {
    TestCollection::enterLevel(game, 13);
    TestLevel(game).win();
    game.advance(3);
    snap("collection-won");
    game.tap("frame/buttons/leave/continue");
    // Waits for the island and for the animation flag to be cleared. The picture 0.6 seconds later
    // catches the items on their way.
    game.until([] { return TestGame::page() == "Main" && !TestCollection::activity().shouldShowCollectAnim; }, 20);
    game.advance(0.6);
    snap("collection-items-fly");
});

// wonUpTo returns a function, so the second pair of brackets runs it. slotsWon is captured by
// value because prepare is called after this function has returned.
TestGame::Options inAWeekOfEvents(int slotsWon) {
    return {.page = "Main", .prepare = [slotsWon] {
                TestIsland::wonUpTo(slotsWon)();
                TestEvents::useWeeklyCalendar();
            }};
}

const Tour news("event-news", inAWeekOfEvents(9), [](TestGame& game, const Snap& snap) {
    waitFor(game, "NotificationPop");
    snap("announcement");
    game.tap("frame/get");
    waitFor(game, "StoreCongratulationGet");
    snap("announcement-gift");
    // Confirming sends the gift off, and 0.9 seconds later it is still flying.
    game.tap("frame/confirm");
    game.advance(0.9);
    snap("announcement-gift-flies");
});

const Tour preview("event-preview", inAWeekOfEvents(9), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    snap("event-preview-icon");
    game.engine().tap((*CommonUI::Instance)->activityNoticeControl->object());
    waitFor(game, "BeginnerActivityNoticeController");
    snap("event-preview");
    game.back();
    // The question is built directly instead of being reached through an event. Its two callbacks
    // are empty because neither answer is tapped.
    const auto notice = PopupWindow::PopupWindowFactory::Create<NoticeController>();
    notice->createAndPopup(
        "UI_marathon_winnotice01", [] {}, [] {}, "UI_marathon_win05", "UI_marathon_win04", false, "");
    notice->Show();
    waitFor(game, "NoticeController");
    snap("event-question");
});

}

}
