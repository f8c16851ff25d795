/*
 * Follows two win streak activities, the marathon and the lent boosts, through help, progress,
 * reward and loss. TestStreaks is created for one ActivityId and sets the number of wins, so a
 * tour can jump close to a stage and then win or leave a level to trigger the popup it wants. Wins
 * are set before the popup or level that reads them is opened.
 */
#include "game/activities/activity_id.h"
#include "tests/playtest/tour.h"
#include "tests/support/events/test_streaks.h"
#include "tests/support/level/test_level.h"

namespace playtest {

namespace {

using zr::ActivityId;

// Taps the activity's icon on the island and gives the help 3 seconds to appear.
void showHelp(TestGame& game, TestStreaks& player) {
    game.engine().tap(player.icon());
    game.advance(3);
}

const Tour marathon("marathon", TestStreaks::options(), [](TestGame& game, const Snap& snap) {
    TestStreaks player(game, ActivityId::MARATHON);
    snap("marathon-icon");
    showHelp(game, player);
    snap("marathon-help");
    game.back();
    game.advance(1);
    snap("marathon-start");
    game.tap("frame/row/ndReward3");
    game.advance(1);
    snap("marathon-box-contents");

    // Sets two wins and adds one more without playing a level, which brings up the choice popup.
    // Further down the same step from eight wins brings the reward.
    player.haveWins(2);
    player.winWithoutKitchen();
    player.waitFor("MarathonChoiceController");
    snap("marathon-choice");
    game.tap("frame/play");
    game.advance(3);
    snap("marathon-going-on");
    game.tap("frame/row/ndIndicator1");
    // A short wait, so that the tapped sign's response is still on screen.
    game.advance(0.3);
    snap("marathon-sign-tapped");
    player.haveWins(8);
    player.winWithoutKitchen();
    player.waitFor("StoreCongratulationGet");
    game.advance(1);
    snap("marathon-reward");
});

const Tour marathonLost("marathon-lost", TestStreaks::options(), [](TestGame& game, const Snap& snap) {
    TestStreaks player(game, ActivityId::MARATHON);
    player.haveWins(4);
    player.enterLevel();
    player.askToLeave();
    game.advance(1);
    snap("marathon-exit");
    game.tap("frame/exit");
    // Leaving the level loads the main page first, and the confirmation opens there. Waiting for
    // the page separately, with a limit of 15, keeps the load out of the popup's own wait.
    game.until([] { return TestGame::page() == "Main"; }, 15);
    player.waitFor("MarathonExitConfirmController");
    snap("marathon-lost");
});

const Tour streak("streak", TestStreaks::options(), [](TestGame& game, const Snap& snap) {
    TestStreaks player(game, ActivityId::BOOSTS_WIN);
    showHelp(game, player);
    snap("streak-help");
    // The first back closes the help and the second closes the start window beneath it, so that
    // openMain begins from a clear island after the wins are set.
    game.back();
    game.advance(1);
    game.back();
    game.advance(1);
    player.haveWins(7);
    player.openMain();
    snap("streak-stages");
    game.tap("frame/stage/ccbItem_3");
    game.advance(1);
    snap("streak-tip");
    game.tap("frame/play");
    player.waitFor("LevelBeginController");
    game.advance(1);
    snap("streak-level-begin");
    player.startLevel();
    // The lent boosts are shown once the level has started, so the picture waits for that popup
    // with a limit of 10.
    game.until([] { return TestGame::isOpen("BoostsWinLimitedTimeProps"); }, 10);
    snap("streak-lent-boosts");
    TestLevel(game).win();
    game.advance(4);
    snap("streak-level-won");
});

const Tour streakLost("streak-lost", TestStreaks::options(), [](TestGame& game, const Snap& snap) {
    TestStreaks player(game, ActivityId::BOOSTS_WIN);
    player.haveWins(7);
    player.enterLevel();
    game.advance(5);  // the boosts that the streak lends are shown first
    player.askToLeave();
    game.advance(1);
    snap("streak-leave");
    // The first question is answered by playing on, so that the level is still running for the
    // question asked after failing. That one is answered with exit and leads to the lost popup.
    game.tap("frame/goOn");
    game.advance(1);
    player.askAfterFailing();
    snap("streak-exit");
    game.tap("frame/exit");
    player.waitFor("PopupLevelLost");
    game.advance(3);
    snap("streak-level-lost");
});

}

}
