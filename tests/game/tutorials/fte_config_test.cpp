#include "game/tutorials/fte_config.h"

#include "engine/data/json.h"
#include "game/config/level_config.h"
#include "game/state/progress/island_man.h"
#include "tests/support/test_game.h"

using namespace zr;

TEST(FTEEvent, APatternMatchesByKindAndBothParameters) {
    const struct {
        const char* pattern;
        int sent;
        bool matches;
    } cases[] = {{R"({"type":1003,"param1":-1,"param2":-1})", 7, true},
                 {R"({"type":1002,"param1":-1,"param2":-1})", 7, false},
                 {R"({"type":1003,"param1":-1})", 7, false},
                 {R"({"type":1003,"param1":7,"param2":2})", 7, false},
                 {R"({"type":1003,"param1":"[3,5]","param2":-1})", 5, true},
                 {R"({"type":1003,"param1":"[3,5]","param2":-1})", 4, false},
                 {R"({"type":1003,"param1":"[3, 5]","param2":-1})", 3, true},
                 {R"({"type":1003,"param1":"[3, 5]","param2":-1})", 5, false},
                 {R"({"type":1003,"param1":[3,5],"param2":-1})", 5, true},
                 {R"({"type":1003,"param1":"12","param2":-1})", 12, true},
                 {R"({"type":1003,"param1":"123","param2":-1})", 2, false}};
    for (const auto& c : cases)
        EXPECT_EQ(engine::fromJson<FTEEvent>(c.pattern).checkTrigger(FTEEvent(FTEEventType::ClickArea, c.sent)),
                  c.matches)
            << c.pattern << " with " << c.sent;
}

TEST(FTEInitEvent, TakesLevelsByTheirOrderInTheWorldAndByTheirRules) {
    TestGame game("Main");
    const struct {
        const char* what;
        void (*narrow)(FTEInitEvent&);
        int fitting, other;
    } cases[] = {{"one map", [](auto& e) { e.mapId = 5; }, 5011, 1011},
                 {"one level", [](auto& e) { e.levelId = 5021; }, 5021, 5022},
                 {"from a level on", [](auto& e) { e = {-1, -1, 5021, 1, -1, -1, -1, 0, {}}; }, 1011, 5013},
                 {"up to a level", [](auto& e) { e = {-1, -1, 5021, -1, -1, -1, -1, 0, {}}; }, 5013, 1011},
                 {"timed, however long", [](auto& e) { e.timeout = 5; }, 5052, 5011},
                 {"not timed", [](auto& e) { e.timeout = 0; }, 5011, 5052},
                 {"a goal", [](auto& e) { e.levelPassType = int(ELevelPassType::Dish); }, 5012, 5011}};
    for (const auto& c : cases) {
        FTEInitEvent levels{-1, -1, -1, 0, -1, -1, -1, 0, {}};
        c.narrow(levels);
        EXPECT_TRUE(levels.checkTrigger(*IslandMan::getInstance()->getLevelConfig(c.fitting))) << c.what;
        EXPECT_FALSE(levels.checkTrigger(*IslandMan::getInstance()->getLevelConfig(c.other))) << c.what;
    }
}
