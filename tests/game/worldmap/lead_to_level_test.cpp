#include "game/activities/activity_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/events/test_streaks.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_gifts.h"

using namespace zr;

namespace {

TestGame::Options beforeTheCollection() {
    return {.page = "Main", .prepare = [] {
                TestIsland::wonUpTo(9)();
                TestEvents::setCalendar({});
            }};
}

void lackAKey() {
    TestIsland::wonUpTo(10)();
    for (const char* id : {"5111", "5121", "5131", "5141", "5151"}) TestIsland::storeWin(id);
    TestIsland::finishMapLessons();
}

}

TEST(MainScene, AnArrivalEndsWithWhateverLeadsToALevel) {
    const auto press = [](const char* button) { return [=](TestGame& game) { game.tap(button); }; };
    const struct {
        const char* from;
        TestGame::Options player;
        std::function<void(TestGame&)> open, leave;
    } cases[] = {
        {"the marathon", TestStreaks::options(),
         [](TestGame& game) { TestStreaks(game, ActivityId::MARATHON).openMain(); }, press("frame/play")},
        {"the streak", TestStreaks::options(),
         [](TestGame& game) { TestStreaks(game, ActivityId::BOOSTS_WIN).openMain(); }, press("frame/play")},
        {"the collection", TestCollection::options(),
         [](TestGame& game) {
             TestCollection::openPopup(game);
             game.advance(1.5);
         },
         press("frame/play")},
        {"its preview", beforeTheCollection(),
         [](TestGame& game) {
             game.engine().tap((*CommonUI::Instance)->activityNoticeControl->object());
             game.advance(1);
         },
         press("frame/ok")},
        {"the piggy bank", TestDailies::regular(), [](TestGame& game) { TestDailies(game).openPiggyBank(); },
         press("frame/go")},
        {"a daily task", TestDailies::regular([] {
             TestDailies::deal({1, 2, 3, 4});
         }),
         [](TestGame& game) { TestDailies(game).openTasks(); },
         [](TestGame& game) { game.engine().tap(TestDailies::row(0).ndGoto); }},
        {"an achievement", TestDailies::regular(), [](TestGame& game) { TestGifts(game).openAchievements(); },
         [](TestGame& game) {
             const auto rows = TestGifts::rows();
             game.engine().tap((*std::ranges::find_if(rows, [](auto& row) { return row->goBtn->isActive(); }))->goBtn);
         }},
        {"a box that lacks a key",
         {.page = "Main", .prepare = lackAKey},
         [](TestGame& game) {
             TestIsland(game).tapSlot(16);
             game.advance(1);
         },
         press("frame/find")},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.from);
        TestGame game(c.player);
        TestIsland island(game);
        c.open(game);
        const ArrivalStep waits{"step", [](auto&) {}};
        island.page().runChain({waits, waits, waits});
        c.leave(game);
        island.waitFor("LevelBeginController");
        EXPECT_TRUE(island.page().isChainFinished());
    }
}
