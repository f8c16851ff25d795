#include "game/config/config.h"
#include "game/level/difficulty/ab_test.h"
#include "game/level/difficulty/dda_man.h"
#include "game/level/difficulty/dda_man2.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/state/session_man.h"
#include "game/tutorials/level/fte_man.h"
#include "tests/game/level/bare_level.h"

using namespace zr;
using enum ELevelPassType;

namespace {

class PlayerManTest : public BareLevel {
protected:
    PlayerManTest() {
        ConfigMan::getInstance()->mapIdOrders = {"1", "2", "3", "5"};
        FTEMan::getInstance()->_fteLevels.clear();
        storage().handSpeed.clear();
    }
    static PlayerMan& player() { return *PlayerMan::getInstance(); }
    static LevelConfig level(ELevelPassType type, int target, int timeout = 0) {
        LevelConfig made = rulesOf(5011);
        made.levelPassType = int(type);
        made.levelPassValue = target;
        made.timeout = timeout;
        made.minPatience = 40;
        return made;
    }
    static std::vector<float> gapsOf(const LevelConfig& config) {
        std::vector<float> gaps;
        const auto played = player().adjustCustomerTimes(config, DDAManBase::findAuthoredTimeline(config));
        for (const auto& entry : played->customerList) gaps.push_back(entry->_timeLineConfig.time);
        return gaps;
    }
};

TEST_F(PlayerManTest, TheTestGroupChoosesTheSchemeAndDevelopersOverruleIt) {
    const DDAManBase *bySpeed = player().ddaMan.get(), *byTries = player().ddaMan2.get();
    const struct {
        const char *group, *mark;
        const DDAManBase* scheme;
    } cases[] = {{"", "", bySpeed},  {"a", "", bySpeed},           {"b", "", byTries},
                 {"d", "", byTries}, {"a", "force_dda2", byTries}, {"a", "force_dda", nullptr}};
    *Config::s_isOpenCheatSystem = true;
    GameMan::getInstance()->isNewLikeMode = true;
    for (const auto& c : cases) {
        SCOPED_TRACE(engine::concat(c.group, " ", c.mark));
        storage().serverABTests = {{"68", c.group}, {"7", "b"}};
        SessionMan::getInstance()->reload();
        SessionMan::getInstance()->mark(c.mark);
        ABTest::onGetABTestFromProfile();
        player().init();
        EXPECT_EQ(player().getValidDDA(), c.scheme);
        EXPECT_EQ(player().getLevelPassValue(level(Happy, 12)), c.scheme ? 24 : 12);
        EXPECT_EQ(player().getCustomerPatience(level(Coin, 90)), 40);
        EXPECT_EQ(player().getLevelTimeOut(level(Coin, 90, 60)), 60);
        EXPECT_EQ(player().getLevelCustomerCount(level(Dish, 4)), int(timelineOf(5011).customerList.size()));
    }
    EXPECT_EQ(ABTest::getGroupValue(69), "default");
}

class DDAManTest : public PlayerManTest {
protected:
    /// The player has these speeds in the levels of map 3, the one before the diner; the standard is 10.
    void playWith(const std::vector<float>& speeds) {
        storage().handSpeed.clear();
        for (size_t i = 0; i < speeds.size(); ++i) storage().handSpeed.set(engine::toText(3011 + 10 * i), speeds[i]);
        player().ddaMan->init(std::make_shared<DDAConfig>(tables), true);
        LevelConfig elsewhere;
        elsewhere.originMapId = "1";
        player().getLevelDifficulty(elsewhere);  // a map that qualified stays so until another is played
    }

    DDAConfig tables{.coefficient = {{.passType = int(Coin), .passValue = 1, .patience = 1, .customerTime = 1},
                                     {.passType = int(Dish), .passValue = 2}},
                     .common = {{.referredMapCount = 1,
                                 .minHandSpeedCount = 2,
                                 .speedRatioLowerBound = 0.5f,
                                 .defaultStandardSpeed = 10,
                                 .defaultRatioThreshold = 0.95f,
                                 .maxCustomerTime = 5}}};
};

TEST_F(DDAManTest, OnlyEnoughSlowSamplesMakeAMapEasier) {
    const struct {
        const char* name;
        std::vector<float> speeds;
        float ratio;
    } cases[] = {{"the best sample counts", {6, 8}, 0.8f},
                 {"never below the bound", {1, 2}, 0.5f},
                 {"too few samples", {6}, 1},
                 {"a fast player", {6, 11}, 1},
                 {"no samples", {}, 1}};
    for (const auto& c : cases) {
        playWith(c.speeds);
        EXPECT_FLOAT_EQ(player().getLevelDifficulty(level(Coin, 90)), c.ratio) << c.name;
    }
    tables.common[0].invalidMaps = {5};
    playWith({6, 8});
    EXPECT_EQ(player().getLevelDifficulty(level(Coin, 90)), 1);
    tables.common.clear();
    playWith({6, 8});
    EXPECT_EQ(player().getLevelPassValue(level(Coin, 90)), 90);
}

TEST_F(DDAManTest, TheRatioLowersTargetsAndLengthensTimes) {
    playWith({9, 9});
    EXPECT_EQ(player().getLevelPassValue(level(Coin, 1234)), 1110);
    EXPECT_EQ(player().getLevelPassValue(level(Dish, 25)), 20);
    EXPECT_EQ(player().getLevelPassValue(level(Coin, 1234, 60)), 1234) << "timed levels have no row";
    EXPECT_FLOAT_EQ(player().getCustomerPatience(level(Coin, 90)), 44.4f);

    playWith({5, 5});
    author(5011, {{2, {kBurger}}, {3, {kBurger}}, {7, {kBurger}}});
    EXPECT_EQ(gapsOf(level(Coin, 90)), (std::vector<float>{4, 5, 7}));
    EXPECT_EQ(timelineOf(5011).customerList[0]->_timeLineConfig.time, 2);

    rulesOf(5011).levelPassValue = 90;
    start(5011);
    EXPECT_EQ(score().getPassTargetCount(), 40);
    EXPECT_EQ(statistics().dynamic_difficulty, 0.5f);
}

class DDAMan2Test : public PlayerManTest {
protected:
    /// The player needed these tries for the maps 1, 2, 3, whose standard is 6.
    void finishMapsIn(const std::vector<int>& tries, float adjustRatio) {
        DDAConfig tables{.common = {{.difficultyUpThreshold = {1, 2},
                                     .difficultyDownThreshold = {0},
                                     .levelDifficultyMin = -2,
                                     .levelDifficultyMax = 3,
                                     .difficultyAdjustRatio = adjustRatio}}};
        for (const int map : {1, 2, 3, 5})
            tables.map.push_back({.mapId = map, .standardTryTimes = 6, .adjustDifficulty = 1});
        storage().mapTryTimes.clear();
        for (int map = int(tries.size()); map > 0; --map) storage().mapTryTimes.set(map, tries[map - 1]);
        player().ddaMan2->init(std::make_shared<DDAConfig>(tables), true);
    }
};

TEST_F(DDAMan2Test, MapsAddUpInPlayOrderWithinTheBounds) {
    const std::pair<std::vector<int>, float> cases[] = {{{3}, 2}, {{4}, 1}, {{7}, -1}, {{3, 3, 7}, 2}, {{4, -3}, 1}};
    for (const auto& [tries, difficulty] : cases) {
        finishMapsIn(tries, 0.1f);
        EXPECT_EQ(storage().getLevelDifficulty(), difficulty) << testing::PrintToString(tries);
        EXPECT_EQ(player().getAdjustedLevelDifficulty2(level(Coin, 90)), difficulty > 0);
    }
    FTEMan::getInstance()->_fteLevels = {5011};
    EXPECT_EQ(player().getCustomerPatience(level(Coin, 90)), 40) << "a tutorial is never adjusted";
}

TEST_F(DDAMan2Test, AnAuthoredTimelineIsPlayedFaster) {
    finishMapsIn({4}, 0.5f);
    author(5011, {{4, {kBurger}}, {6, {kBurger, kBurger}}});
    const struct {
        LevelConfig level;
        int target, timeout, customers;
        std::vector<float> gaps;
    } cases[] = {{level(Coin, 90), 90, 0, 2, {2, 3}},
                 {level(Coin, 90, 30), 90, 18, 2, {2, 3}},
                 {level(Dish, 3), 6, 0, 4, {2, 3, 2, 3}},
                 {level(Happy, 2, 29), 9, 28, 4, {2, 3}},
                 {level(Combo, 15, 30), 15, 30, 2, {2, 3}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(engine::concat(nameOf(c.level.passType()), " ", c.level.timeout));
        EXPECT_EQ(player().getLevelPassValue(c.level), c.target);
        EXPECT_EQ(player().getLevelTimeOut(c.level), c.timeout);
        EXPECT_EQ(player().getLevelCustomerCount(c.level), c.customers);
        EXPECT_EQ(gapsOf(c.level), c.gaps);
        EXPECT_EQ(player().getCustomerPatience(c.level), 20);
        EXPECT_EQ(player().getComboTime(c.level, 5), 2);
    }
    finishMapsIn({4}, -0.5f);
    EXPECT_EQ(gapsOf(level(Coin, 90, 30)), (std::vector<float>{6, 9}));
}

TEST_F(DDAMan2Test, AGeneratedTimelineGetsMoreCustomersOrLessTime) {
    finishMapsIn({3}, 0.1f);
    TimeLineMan::getInstance()->forceDTL = 1;
    LevelConfig generated = level(Dish, 20, 95);
    generated.minSpawn = 4;
    generated.maxSpawn = 6;
    generated.minDensity = 1.5f;
    EXPECT_EQ(player().getCustomerCountOfDynamicTimeline(generated), 22);
    EXPECT_EQ(player().getLevelTimeOut(generated), 94);
    EXPECT_EQ(player().getLevelPassValue(generated), 33);
    generated.levelPassType = int(Coin);
    EXPECT_EQ(player().getCustomerCountOfDynamicTimeline(generated), 18);
    EXPECT_EQ(player().getLevelTimeOut(generated), 78);
}

}
