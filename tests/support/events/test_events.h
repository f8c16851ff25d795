#pragma once
#include "tests/support/test_game.h"

/// Live events, by way of the local services' calendar. A test's game has no calendar and no announcements until it asks
/// for them here; what it asked for lasts over restarts.
///
///     TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(12)});
///     TestIsland island(game);
///     TestEvents::start(game, zr::ActivityId::MARATHON, 1);  // its icon is there
///     TestEvents::end(game, zr::ActivityId::MARATHON);       // the clock jumps, the end is reported
struct TestEvents {
    static constexpr int64_t kHour = 60 * 60, kDay = 24 * kHour;
    struct Entry {
        int activityId = 0, localId = 0;
        int64_t from = 0, to = 3 * kDay;  ///< seconds from now
    };

    // These also work in `prepare`. A running game hears of them within a minute, or with `fetch`.
    static void useWeeklyCalendar();  ///< the players' own, with announcements
    static void setCalendar(const std::vector<Entry>& entries);
    static void setDocument(const std::string& json);
    static void skipBeginnerPhase();  ///< and the lesson of the collection's popup

    /// On the main page: fetches the calendar and reads it, as the next visit would.
    static void fetch(TestGame& game);
    /// On the main page: skips the beginner phase and adds an entry that runs from now.
    static void start(TestGame& game, int activityId, int localId, int64_t seconds = 3 * kDay);
    static void end(TestGame& game, int activityId);
    static void pass(TestGame& game, int64_t seconds);  ///< the clock jumps, and the page has a second to notice

    static void serve();  ///< for `TestGame`, before each launch
};
