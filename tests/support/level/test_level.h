#pragma once
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "tests/support/test_game.h"

namespace zr {
class CookingTaskController;
}

/// Plays the level that a game is in, with taps on the real kitchen.
///
///     TestGame game({.level = "5011"});
///     TestLevel level(game);  // the clock runs
///     level.win();            // the win popup is open
///
/// `TestCook` decides where the finger goes, unless a lesson does.
class TestLevel {
public:
    explicit TestLevel(TestGame& game);  ///< waits until play begins
    /// For `TestGame::Options::prepare`: the player has won every star before this level of its map.
    static std::function<void()> reach(int levelId);
    static std::function<void()> reachWithBoosts(int levelId);  ///< … and has unlocked every boost

    static zr::GameFSM& fsm();
    static zr::LevelDataMan& score() { return *fsm().levelDataMan; }
    static zr::CustomerMan& customers() { return *fsm().customerMan; }
    static zr::CookingTaskController& hud();
    static bool isPlaying();  ///< the level is not decided, and its clock runs

    void waitForPlay();
    void waitForOrders(int customers = 1);
    void tapArea(int areaId);
    /// Taps every `pace` seconds until the condition holds or the level is decided.
    void cookUntil(const std::function<bool()>& condition, engine::Seconds pace = 0.4);

    void win();        ///< until the win popup is open
    void letRunOut();  ///< serves nobody until an offer or the lose popup is open
    void lose();       ///< … and refuses every offer, until the lose popup is open

protected:
    TestGame& game_;
};
