#pragma once
#include "tests/support/test_game.h"

namespace playtest {

/// Checks the screen as it is now, and keeps its picture under this name.
using Snap = std::function<void(const std::string& name)>;

/// One game that passes by some screens. "playtest pictures" plays it in every shape and language. The tours of a
/// subsystem stand in one file of "screens/":
///
///     const Tour quitting("quit", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
///         game.back();
///         game.advance(1);
///         snap("quit-question");
///     });
struct Tour {
    using Play = std::function<void(TestGame&, const Snap&)>;
    Tour(std::string name, TestGame::Options start, Play play);
    Tour(const Tour&) = delete;

    TestGame::Options start;
    Play play;
};

}
