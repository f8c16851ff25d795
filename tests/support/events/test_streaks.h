#pragma once
#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/marathon/marathon_activity.h"
#include "tests/support/test_game.h"

/// A player on the map while the marathon or the winning streak runs.
///
///     TestGame game(TestStreaks::options());
///     TestStreaks streaks(game, ActivityId::MARATHON);
///     streaks.haveWins(2);
///     streaks.enterLevel();  // by its icon and its play button
class TestStreaks {
public:
    static TestGame::Options options();           ///< far enough for both
    TestStreaks(TestGame& game, int activityId);  ///< starts the event

    static zr::MarathonActivity& marathon() { return *zr::MarathonActivity::find(); }
    static zr::BoostsWinActivity& streak() { return *zr::BoostsWinActivity::find(); }
    zr::StreakActivity& activity() const;
    ObjectRef icon() const;
    static std::string text(const std::string& path);  ///< of a label in the popup on top

    void haveWins(int wins);   ///< as if they were won earlier
    void winWithoutKitchen();  ///< the marked level; then comes back to the map, where nothing is dismissed
    void waitFor(const std::string& popup);  ///< closes others that come first
    void openMain();                         ///< past the help page
    void startLevel();                       ///< from the begin popup, once it comes, until the kitchen stands
    void enterLevel();                       ///< from the idle map, until the clock runs
    void askToLeave();                       ///< through the pause
    void askAfterFailing();                  ///< serves nobody and declines the offer

private:
    std::string mainPopup() const;
    std::string exitPopup() const { return activity().getExitConfirmController(true); }

    TestGame& game_;
    const int activityId_;
};
