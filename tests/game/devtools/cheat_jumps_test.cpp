#include <gtest/gtest.h>

#include "game/config/level_config.h"
#include "game/devtools/cheats/cheat_system.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"
#include "tests/support/test_cheats.h"

namespace zr {
namespace {

int round() { return RoundsMan::getInstance()->getCurrentRoundId(); }
int keys() { return FragmentMan::getInstance()->getFragmentCount(); }
int islandId() { return IslandMan::getInstance()->getCurrentIslandID(); }
int lastSlot() { return GameWorld::getInstance()->LastEnterLevel()->displayId; }

std::string openMarkets() {
    std::string maps;
    for (const MapMarketConfig& market : MapmarketController::getInstance()->IslandMarket.mapMarkets)
        if (market.isUnlock) maps += market.mapID;
    return maps;
}

/// Waits for the map after a jump and dismisses what greets the player there.
TestIsland arrive(TestGame& game) {
    game.advance(0.5);
    game.until([] { return TestGame::page() == "Main" && TestGame::isIdle(); }, 30);
    TestIsland island(game);
    EXPECT_FALSE(TestGuide::find()) << TestGuide::tip();
    EXPECT_EQ(GuiderMan::getInstance()->CurrentGuid(), -1);
    return island;
}

void play(TestGame& game, TestIsland& island, int slot) {
    if (!TestGame::isOpen("LevelBeginController")) island.tapSlot(slot);
    island.waitFor("LevelBeginController");
    game.advance(1);
    game.tap("frame/start");
    TestLevel level(game);
    game.advance(3);
    const LevelConfig& played = *TestLevel::fsm().getLevelConfig();
    EXPECT_EQ(played.displayId, slot);
    if (const auto lesson = FTEMan::getInstance()->_doingConfig)
        EXPECT_EQ(engine::toText(lesson->initEvent->levelId), played.levelId) << "lesson " << lesson->fteId;
}

struct Jump {
    const char* row;
    int slot, round, keys;
    const char* markets;
    const char* face;  ///< of the next slot, from its beginning
};
void PrintTo(const Jump& jump, std::ostream* out) { *out << jump.row; }

class CheatSystemJump : public testing::TestWithParam<Jump> {};

TEST_P(CheatSystemJump, TakesANewPlayerToAMapOnWhichTheGameGoesOn) {
    const Jump& jump = GetParam();
    TestGame game({.page = "Main", .prepare = TestCheats::switchedOn(), .lessons = true});
    TestIsland{game};
    TestCheats(game).tap(jump.row);
    TestIsland island = arrive(game);
    EXPECT_EQ(round(), jump.round);
    EXPECT_EQ(keys(), jump.keys);
    EXPECT_EQ(openMarkets(), jump.markets);
    EXPECT_EQ(lastSlot(), jump.slot);

    island.lookAt(jump.slot + 1);
    const std::string face = TestIsland::face(jump.slot + 1);
    ASSERT_TRUE(face.starts_with(jump.face)) << face;
    if (!face.starts_with("box")) return play(game, island, jump.slot + 1);
    if (!RoundsMan::getInstance()->hasEnoughFragments()) return;
    island.openBox(jump.slot + 1);
    if (jump.slot == 120)
        game.until([] { return GuiderMan::getInstance()->CurrentGuid() == int(GuiderStep::ISLAND_2); }, 5);
    else
        EXPECT_EQ(round(), jump.round + 1);
}

INSTANTIATE_TEST_SUITE_P(Rows, CheatSystemJump,
                         testing::ValuesIn<Jump>({{"Level 5-1", 5, 1, 3, "5", "6 "},
                                                  {"Level 14-3", 14, 2, 7, "5", "15 "},
                                                  {"Level 15-3", 15, 2, 8, "5", "box 8/8"},
                                                  {"Level 36-3", 36, 5, 1, "51", "37 "},
                                                  {"Level 40-3", 40, 5, 5, "51", "box 5/5"},
                                                  {"Level 51-3", 51, 7, 1, "514", "52 "},
                                                  {"Level 60-3", 60, 7, 10, "514", "box 10/10"},
                                                  {"Level 70-3", 70, 8, 10, "514", "box 10/10"},
                                                  {"Level 80-3", 80, 9, 10, "514", "box 10/10"},
                                                  {"Level 98, 2 stars", 98, 11, 8, "5142", "99 "},
                                                  {"Level 120, 3 stars", 120, 13, 10, "5142", "box 10/10"},
                                                  {"Level 120, keys", 120, 13, 10, "5142", "box 10/10"},
                                                  {"Level 120, 1 star", 120, 13, 7, "5142", "box 7/10"},
                                                  {"2 island", 121, 14, 1, "51423", "122 "}}));

TEST(CheatSystem, JumpsOutOfAKitchenAndBackToAnEarlierRoundWhoseBoxOpensAgain) {
    TestGame game({.level = "5061", .prepare = TestCheats::switchedOn(TestIsland::wonUpTo(5))});
    TestLevel level(game);
    TestCheats cheats(game);
    cheats.tap("2 island");
    arrive(game);
    EXPECT_EQ(islandId(), 2);
    EXPECT_FALSE(GameMan::getInstance()->fsm);

    cheats.tap("Level 15-3");
    TestIsland island = arrive(game);
    EXPECT_EQ(islandId(), 1);
    EXPECT_EQ(round(), 2);
    island.openBox(16);
    game.advance(3);
    island.closePopups();
    EXPECT_EQ(round(), 3);
    play(game, island, 16);
}

TEST(AutoJumpPop, GoesToTheRoundOfItsLevelButNeverLowersItOrPassesTheLastOne) {
    TestGame game({.page = "Main", .prepare = TestCheats::switchedOn()});
    TestIsland{game};
    TestCheats cheats(game);
    struct {
        const char *level, *stars;
        int slot, progress, round, island;
    } const cases[] = {{"", "2", 1, 2, 0, 1},       {"0", "9", 1, 3, 0, 1},      {"10", "-5", 10, 1, 2, 1},
                       {"11", "", 11, 2, 2, 1},     {"121", "1", 121, 1, 14, 2}, {"130", "2", 130, 2, 14, 2},
                       {"500", "3", 130, 3, 14, 2}, {"20", "3", 20, 3, 14, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        cheats.tap("free Jump");
        cheats.waitFor("AutoJumpPop");
        cheats.type("displayid", c.level);
        cheats.type("sublevel", c.stars);
        game.tap("frame/jump");
        arrive(game);
        EXPECT_EQ(lastSlot(), c.slot);
        EXPECT_EQ(LevelHelper::getLevelProgress(GameWorld::getInstance()->LastEnterLevel()->levelId), c.progress);
        EXPECT_EQ(round(), c.round);
        EXPECT_EQ(islandId(), c.island);
        EXPECT_FALSE(IslandMan::getInstance()->isMapUsable(8));
    }
}

TEST(CheatSystem, AJumpPastTheLastLevelEndsOnIt) {
    for (const int slot : {131, 240}) {
        TestGame game("Main");
        CheatSystem::Unlock2Level(slot, 3);
        EXPECT_EQ(round(), 14) << slot;
        EXPECT_EQ(lastSlot(), 130) << slot;
    }
}

}
}
