#pragma once
#include "tests/support/test_game.h"

/// A tester at the cheat panel.
///
///     TestGame game({.page = "Main", .prepare = TestCheats::switchedOn()});
///     TestCheats(game).tap("Gems +20");
class TestCheats {
public:
    static std::function<void()> switchedOn(std::function<void()> then = {});  ///< for `prepare`
    explicit TestCheats(TestGame& game) : game_(game) {}

    void open();                       ///< by the cheat button, unless the panel is open
    void tap(const std::string& row);  ///< opens the panel and scrolls to the row first
    static bool has(const std::string& row);

    // In the popup on top
    void waitFor(const std::string& popup);
    void type(const std::string& field, const std::string& text);  ///< in place of what it holds
    void choose(const std::string& picker, const std::string& level);

private:
    void scrollToAndTap(const ObjectRef& entry);
    TestGame& game_;
};
