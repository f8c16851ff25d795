#include "game/config/level_config.h"
#include "game/config/rewards.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/world_rows.h"
#include "game/config/world_config.h"
#include "game/kitchen/areas/area_config.h"
#include "game/kitchen/foods/food_config.h"
#include "game/level/customers/customer_config.h"
#include "tests/game/config/test_tables.h"

using namespace zr;

TEST(FormulaConfig, KnowsEveryOrderInWhichItsIngredientsMayCome) {
    struct {
        const char *ingredients, *priority, *orders;
    } cases[] = {
        {"[1,2,3]", "", "321 231 213 312 132 123"}, {"[1,2,3]", "[2,1,1]", "132 123"},
        {"[1,2,3]", "[2,2,1]", "213 123"},          {"[1]", "", "1"},
        {"[1,2,1]", "[2,2,1]", "211 121"},
    };
    for (const auto& c : cases) {
        FormulaConfigTemplate row;
        row.ingredients = c.ingredients;
        row.priority = c.priority;
        FormulaConfig formula;
        formula.unmarshal(row);
        std::vector<std::string> orders;
        for (const auto& order : formula.patterns) orders.push_back(engine::joinTexts(order, ""));
        EXPECT_EQ(engine::joinTexts(orders, " "), c.orders) << c.priority;
    }
}

TEST(CookComponentConfig, HasItsPhasesAndCountsFromTheRow) {
    struct {
        const char* what;
        int type, formula1, formula2;
        const char* time2;
        size_t phases;
    } cases[] = {
        {"cannot burn", 0, 5, 0, "", 1},
        {"burns, then stays as it is", 0, 5, 6, "[8]", 3},
        {"no done food, no burnt one", 0, 0, 6, "[8]", 0},
        {"is cleaned without making anything", 1, 0, 0, "", 1},
    };
    for (const auto& c : cases) {
        CookAreaConfigTemplate row;
        row.areaId = "1";
        row.cookType = c.type;
        row.phaseTime1 = "[3,2,1]";
        row.phaseFormulaId1 = c.formula1;
        row.phaseTime2 = c.time2;
        row.phaseFormulaId2 = c.formula2;
        row.gatherCount = "[2]";
        row.autoGatherCount = "[1,2,3]";
        CookComponentConfig cooker;
        cooker.unmarshal(row);
        ASSERT_EQ(cooker.phases.size(), c.phases) << c.what;
        if (c.phases) EXPECT_EQ(cooker.phases[0].getPhaseTime(7), 1) << "past the end the last level counts";
        EXPECT_EQ(cooker.getGatherCount(2), 2);
        EXPECT_EQ(cooker.getAutoGatherCount(1), 2);
        EXPECT_EQ(cooker.getAutoGatherCount(9), 3);
        EXPECT_EQ(cooker.getCookTypeParam(0), 0);
    }
}

TEST(LevelConfig, ReadsItsRulesFromTheRow) {
    LevelConfigTemplate row;
    row.key = "5011";
    row.mapId = "5";
    row.overlappedDefaultPatience = 20;
    const auto read = [&] {
        LevelConfig level;
        level.unmarshal(row);
        return level;
    };
    EXPECT_TRUE(read().hasLevelFailType(ELevelFailedType::None));
    row.levelFailType = 3;
    EXPECT_TRUE(read().hasLevelFailType(ELevelFailedType::Leave));
    EXPECT_FALSE(read().hasLevelFailType(ELevelFailedType::None));

    for (const char* none : {"", "[8]", "8,12"}) {
        row.overlappedRangePatience = none;
        EXPECT_EQ(read().getPatience(), 20) << none;
    }
    TestEngine game;
    game.chance({0, 0.999999});
    row.overlappedRangePatience = "[8,12]";
    EXPECT_EQ(read().getPatience(), 8);
    EXPECT_EQ(read().getPatience(), 12);

    row.cookerType = "[501,502]";
    row.cookerLevel = "[2]";
    EXPECT_TRUE(read().upgradeLevelMap.empty()) << "lists of different lengths fix nothing";
    row.cookerLevel = "[2,-1]";
    EXPECT_EQ(read().upgradeLevelMap.get("501"), "2");
    EXPECT_EQ(read().upgradeLevelMap.get("502"), "-1");

    MapLevelConfigTemplate bonus;
    bonus.key = "5999";
    bonus.levelFailTypes = "[1,3]";
    LevelConfig level;
    level.unmarshal(bonus);
    EXPECT_TRUE(level.hasLevelFailType(ELevelFailedType::Drop) && level.hasLevelFailType(ELevelFailedType::Leave));
}

TEST(TimeLineConfig, EndsAtTheFirstMissingNumberAndAfterAHundred) {
    std::string many;
    for (int i = 1; i <= 120; ++i)
        many += engine::concat(i > 1 ? "," : "", "\"", i, "\":{\"time\":2.5,\"foods\":[7,8]}");
    struct {
        std::string timeline;
        size_t customers;
    } cases[] = {{R"({"1":{"time":1,"foods":[5]},"2":{"time":1,"foods":[5]},"4":{"time":1,"foods":[5]}})", 2},
                 {R"({"2":{"time":1,"foods":[5]}})", 0},
                 {"{" + many + "}", 100}};
    for (const auto& c : cases) {
        TimeLinesConfigTemplate row;
        row.timeline = c.timeline;
        row.NotShowNPC = "3#7";
        CustomerLevelConfig level;
        level.unmarshal(row);
        ASSERT_EQ(level.customerList.size(), c.customers);
        if (c.customers != 100) continue;
        EXPECT_EQ(level.customerList[0]->_timeLineConfig.time, 2.5f);
        EXPECT_EQ(level.customerList[99]->_timeLineConfig.foods, (std::vector{7, 8}));
        EXPECT_EQ(level.customerList[0]->NotShowNPC, (std::vector<std::string>{"3", "7"}));
    }
}

TEST(RoundConfig, CountsTheGemsInItsBox) {
    RoundConfigTemplate row;
    row.levelRegion = "[5011,5023]";
    row.roundboxReward = "[101,5#201,300#101,2]";
    RoundConfig round;
    round.unmarshal(row);
    EXPECT_EQ(round.getCountDiamondRoundBox(), 7);
    EXPECT_TRUE(round.isInRound("5011") && round.isInRound("5023"));
    EXPECT_FALSE(round.isInRound("5024"));
    row = {};
    round.unmarshal(row);
    EXPECT_EQ(round.getCountDiamondRoundBox(), 0);
    EXPECT_EQ(round.getLastLevel(), "-1");
}

TEST(RewardConfig, TellsItsCountAsPlayersReadIt) {
    TestEngine game({.classes = zr::registerGame, .content = {CONTENT_FOLDER}});
    struct {
        int id, count;
        const char* text;
    } cases[] = {{101, 20, "X20"},  {101, 1000, "X1000"}, {201, 2500, "X2.5k"}, {301, 3599, "59m"},
                 {301, 5400, "1h"}, {813, 7200, "2h"},    {1, 3, "X3"}};
    for (const auto& c : cases) EXPECT_EQ(Reward(c.id, c.count).getCountDesc(), c.text);
}
