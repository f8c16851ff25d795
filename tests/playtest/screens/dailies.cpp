/*
 * Plays through the daily tasks, the lucky wheel and the piggy bank, and takes pictures of each in
 * its various states. A tour first sets the state through the managers or the test helpers and
 * then opens the popup, which is closed and opened again whenever the state is changed behind its
 * back. Short waits with odd lengths pick a moment within an animation.
 */
#include "game/monetisation/ads/ad_control_man.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/services/test_adverts.h"

namespace playtest {

namespace {

const Tour tasks("daily-tasks", TestDailies::regular(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestDailies dailies(game);
    TestDailies::deal({1, 4, 8, 10});
    dailies.openTasks();
    snap("tasks-new");
    dailies.close();

    TestAdverts adverts(game);
    // The second list is the progress, one number for each of the four tasks in the same order.
    TestDailies::deal({2, 5, 6, 9}, {30, 60, 5, 1});
    dailies.openTasks();
    game.engine().tap(TestDailies::row(0).ndCollect);
    game.advance(3);
    snap("tasks-under-way");
    dailies.close();

    TestDailies::finish(2);
    TestDailies::finish(3);
    dailies.openTasks();
    // Row 0 was collected before, so these three complete the four, and the chest can be tapped.
    for (const int slot : {1, 2, 3}) game.engine().tap(TestDailies::row(slot).ndCollect);
    game.advance(3);
    game.tap("frame/steps/chest");
    game.advance(0.8);
    snap("tasks-chest-opens");
    game.advance(0.3);
    dailies.close();
    game.advance(4);
    // An advert may or may not have started by now. It has to be watched to the end, or it would
    // lie above the tasks that are opened next.
    if (adverts.isRunning()) adverts.watch();
    dailies.openTasks();
    snap("tasks-finished");
});

const Tour bubble("daily-tasks-bubble", TestDailies::regular(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestDailies::deal({3, 5, 7, 11});
    using enum zr::NewDailyTaskType;
    for (const auto& [type, count] : {std::pair(FRAGMENT, 1), {DISH, 23}, {UPGRADE, 1}, {BOOST, 1}})
        zr::NewDailyTaskMan::getInstance()->incTaskProgress(type, count);
    zr::PiggyBankMan::getInstance()->addGems(40);
    island.returnFromWin("1092");
    // Waits until the island has taken note of the progress in slot 1, and gives up after 20.
    game.until([] { return !zr::NewDailyTaskMan::getInstance()->hasProgressUpdated(1); }, 20);
    game.advance(1);
    snap("tasks-bubble");
    island.closePopups();

    // The lesson was seen by the earlier steps or the preparation, so it is forgotten to make it
    // show again.
    TestDailies::forgetLesson();
    TestDailies(game).openTasks();
    game.advance(1);
    snap("tasks-lesson");
});

const Tour wheel("lucky-wheel", TestDailies::regular(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestDailies dailies(game);
    TestAdverts adverts(game);
    TestMarket::have(1250, 20);
    dailies.openWheel();
    snap("wheel-free-spin");
    game.tap("frame/free");
    game.advance(4.9);
    snap("wheel-stops");
    dailies.waitForPrize();
    game.advance(1.5);
    snap("wheel-prize");
    // The free spin is used up once its prize is taken, so the wheel now offers a spin for a
    // video.
    dailies.takePrize();
    snap("wheel-video-spin");
    game.tap("frame/video");
    adverts.watch();
    dailies.takePrize();
    snap("wheel-video-rests");
});

const Tour spent("lucky-wheel-spent", TestDailies::regular(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    auto& today = zr::StorageMan::getInstance()->getTurnTableData();
    today.isFreeUse = true;
    today.coinToPlayInOneDay = 3;
    // Reports four finished videos straight to the manager, so none has to be played. Together
    // with the free spin and the three for coins this uses up the day, and it must happen before
    // the wheel opens.
    for (int video = 0; video < 4; ++video)
        zr::AdControlMan::getInstance()->onRewardedVideoFinishedJsb(zr::RewardAdPlace::TURNTABLE_PLAY);
    TestDailies(game).openWheel();
    snap("wheel-spent");
});

const Tour piggyBank("piggy-bank", TestDailies::regular(), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestDailies dailies(game);
    dailies.openPiggyBank();
    snap("piggy-bank-empty");
    game.tap("frame/info");
    game.advance(3);
    snap("piggy-bank-help");
    game.back();
    game.advance(1);
    // The gems pile up from round to round: 70, then 70 more, then 160, which makes 300 in all.
    // Each round closes the popup first, so that it opens with the new amount.
    for (const auto& [gems, name] : {std::pair(70, "filling"), {70, "for-sale"}, {160, "full"}}) {
        dailies.close();
        zr::PiggyBankMan::getInstance()->addGems(gems);
        dailies.openPiggyBank();
        game.advance(0.6);
        snap(engine::concat("piggy-bank-", name));
    }
    game.tap("frame/buy");
    game.until([] { return TestGame::isOpen("PiggyBankRewardController"); }, 10);
    // Short enough to catch the bank while it breaks; the reward follows 2 seconds later.
    game.advance(0.45);
    snap("piggy-bank-cracks");
    game.advance(2);
    snap("piggy-bank-reward");
});

}

}
