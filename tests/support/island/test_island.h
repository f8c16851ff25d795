#pragma once
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/page/main_scene.h"
#include "tests/support/test_game.h"

/// A player on the main page, whose levels are won without a kitchen.
///
///     TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(2)});
///     TestIsland island(game);
///     island.tapSlot(3);                                  // the box, with both keys
class TestIsland {
public:
    /// For `prepare`: the first `slots` slots are won as far as their keys, with all boxes between them opened.
    /// The player has had their lessons, and needs none on slots and boxes.
    static std::function<void()> wonUpTo(int slots);
    /// The same, but of the last slot only the first star is won, and its lesson is still to come.
    static std::function<void()> justWon(int slots);
    static void finishMapLessons(int beforeSlot = 1000);
    static void unlockBoosts();                        ///< stores wins of the levels that open them
    static void storeWin(const std::string& levelId);  ///< only the progress: the page does not hear of it

    explicit TestIsland(TestGame& game);  ///< dismisses what the arrival shows

    static zr::MainScene& page() { return *zr::MainScene::current(); }
    static zr::IslandItem& island() { return *page().islandItem; }
    static zr::LevelItem& slot(int number) { return *island().GetLevelByName(engine::toText(number)); }
    /// "4 level_01 stars:2 key", "box 3/5", or "" for a slot without a face
    static std::string face(int number);

    void lookAt(int number);
    void tapSlot(int number);  ///< after bringing it into view
    void waitFor(const std::string& popup);
    void closePopups();
    void enterAgain();                               ///< through the loading screen; nothing is dismissed
    void returnFromWin(const std::string& levelId);  ///< the same, as a level that was just won does it
    void openBox(int number);                        ///< taps it, takes its gems, and waits until touch is back

private:
    TestGame& game_;
};
