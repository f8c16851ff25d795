#include "game/activities/notices/notice_controller.h"
#include "game/activities/notices/notification_control.h"
#include "game/config/tables/general.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/entrance_icon.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_collection.h"

using namespace zr;

namespace {

TEST(NotificationPop, OpensAfterItsTimeAndLevelAndIsCollectedOnce) {
    TestGame game({.page = "Main", .prepare = [] {
                       TestIsland::wonUpTo(9)();
                       TestEvents::skipBeginnerPhase();
                       TestEvents::useWeeklyCalendar();
                   }});
    const int before = GameDataManager::GetCoinNumberActual(CoinType::Diamond);
    game.until([] { return TestGame::isOpen("NotificationPop"); }, 10);
    game.advance(0.5);
    game.back();  // it collects, too
    game.advance(2);
    EXPECT_TRUE(TestGame::isOpen("StoreCongratulationGet"));
    TestIsland island(game);
    EXPECT_TRUE(TestCollection::hasChainEnded(game));
    game.restart();
    island.closePopups();
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Diamond), before + 10);

    const int now = GameUtil::GetTimeStampL();
    const auto isOpen = [](std::string start, const char* level) {
        return NotificationControl::IsConfigOpen({.startTime = start, .unlocklevel = level});
    };
    EXPECT_TRUE(isOpen(engine::toText(now - 1), "5051"));
    EXPECT_FALSE(isOpen(engine::toText(now), "5051"));
    EXPECT_FALSE(isOpen("soon", "5051"));
    EXPECT_FALSE(isOpen("1", "5101"));
}

TEST(BeginnerActivityNoticeController, EveryWayOfClosingMovesTheChainOnce) {
    constexpr const char* kPreview = "BeginnerActivityNoticeController";
    TestGame game({.page = "Main", .prepare = [] {
                       TestIsland::wonUpTo(9)();
                       TestEvents::setCalendar({});
                   }});
    game.until([] { return TestGame::isOpen(kPreview); }, 10);
    TestIsland island(game);
    EXPECT_FALSE(storage().canAutoPopBeginnerActivityNotice(10)) << "by itself it comes once";
    int steps = 0;
    subscribe({on<ISLAND_CHECK_NEXT>([&] { ++steps; })});
    const Callback ways[] = {[&] { game.tap("frame/close"); }, [&] { game.back(); },
                             [] { storage().unlockBeginnerActivity(10); }};
    for (const Callback& close : ways) {
        game.engine().tap((*CommonUI::Instance)->activityNoticeControl->object());
        island.waitFor(kPreview);
        close();
        game.advance(3);
        EXPECT_FALSE(TestGame::isOpen(kPreview));
        EXPECT_EQ(std::exchange(steps, 0), 1);
    }
    EXPECT_FALSE((*CommonUI::Instance)->activityNoticeControl->object()->activeSelf());
}

TEST(NoticeController, WaitsForAnAnswerAndGivesOne) {
    TestGame game("Main");
    TestIsland island(game);
    std::string answers;
    const auto notice = PopupWindow::PopupWindowFactory::Create<NoticeController>();
    notice->createAndPopup(
        "UI_marathon_winnotice01", [&] { answers += "yes"; }, [&] { answers += "no"; }, "UI_marathon_win05",
        "UI_marathon_win04", false, "");
    notice->setCancelCallback([&] { answers += "cancel"; });
    notice->Show();
    island.waitFor("NoticeController");
    game.back();
    game.advance(1);
    game.tap("frame/no");
    game.engine().tap(notice->ndYes);
    game.advance(1);
    EXPECT_EQ(answers, "cancel");
    EXPECT_FALSE(notice);
}

}
