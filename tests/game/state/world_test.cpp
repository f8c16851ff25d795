#include "tests/game/state/world_game.h"

#include "game/state/boosts_man.h"

namespace {
using namespace zr;

/// Wins what the game proposes, opens every box and goes to every island, until nothing is left to do.
struct Journey {
    std::vector<std::string> won;
    int boxes = 0;
};

TEST_F(WorldGame, LeadsFromTheFirstLevelToTheLastBox) {
    Journey journey;
    int lastDisplay = 0;
    while (journey.won.size() < 1000) {
        const auto next = recommended();
        if (next.level) {
            const std::string& id = next.level->levelId;
            ASSERT_TRUE(LevelHelper::isLevelOpen(id)) << id;
            ASSERT_FALSE(LevelHelper::isLevelPass(id)) << id;
            ASSERT_LE(next.level->displayId, lastDisplay + 1) << id << " skips a level";
            lastDisplay = std::max(lastDisplay, next.level->displayId);
            win(id);
            journey.won.push_back(id);
            continue;
        }
        ASSERT_TRUE(rounds().hasEnoughFragments()) << "stuck in round " << rounds().getCurrentRoundId();
        if (!isBoxOpened()) {
            const bool isLast = rounds().getNextRoundConfig()->islandId != rounds().getCurrentRoundConfig()->islandId;
            ASSERT_TRUE(next.tag == "new-round") << next.tag;
            ASSERT_TRUE(rounds().isRewardBoxVisible());
            const int before = gems(), reward = rounds().getDiamondSum();
            openBox();
            ASSERT_GE(gems(), before + reward);
            ASSERT_EQ(rounds().isRewardBoxVisible(), !isLast);
            ++journey.boxes;
            continue;
        }
        if (next.tag != "new-world") break;
        enterNextIsland();
    }

    const auto& all = rounds().roundConfigList;
    EXPECT_EQ(journey.boxes, int(all.size()) - 1) << "the last row only closes the world";
    EXPECT_EQ(rounds().getCurrentRoundId(), int(all.size()) - 2);
    EXPECT_TRUE(IslandMan::getInstance()->isAllFragLevelsCompleted());
    EXPECT_EQ(recommended().tag, "");
    EXPECT_TRUE(recommended(true).level) << "unfinished stars are still offered";

    // Every slot was played, and everything that a level opens is open.
    for (const std::string& island : ConfigMan::getInstance()->isLandList) {
        const auto config = IslandMan::getInstance()->islandConfigMap().get(island);
        if (!config || config->activity) continue;
        for (auto& slot : IslandMan::getInstance()->getTotalLevelList(island))
            EXPECT_TRUE(LevelHelper::isLevelPass(slot->levelId)) << slot->levelId;
        for (auto& map : config->mapCommonConfigs) {
            EXPECT_TRUE(IslandMan::getInstance()->isMapUsable(Util::toId(map->mapId))) << map->mapId;
            for (auto& item : markets().IslandMarket.find(map->mapId)->items)
                EXPECT_TRUE(item.IsUnlock() || item.Trynlock()) << map->mapId << " " << item.name;
        }
    }
    for (auto& boost : BoostsMan::getInstance()->boostConfigList)
        if (boost->id > BoostType::None && boost->id < BoostType::MAX_NUM && boost->canBuy > 0)
            EXPECT_TRUE(BoostsMan::getInstance()->isUnlockBoost(boost->id)) << nameOf(boost->id);

    // The next start finds the same world.
    const int round = rounds().getCurrentRoundId();
    const std::string progress = storage().upgradeData.marshal();
    enterPage();
    EXPECT_EQ(rounds().getCurrentRoundId(), round);
    EXPECT_EQ(storage().upgradeData.marshal(), progress);
}

TEST_F(WorldGame, ABoxKeepsTheNextRoundClosed) {
    EXPECT_EQ(IslandMan::getInstance()->getDisplayId("5011"), "1-1");
    win("5011");
    EXPECT_FALSE(rounds().tryToUnlockFragment(""));
    win("5021");
    EXPECT_TRUE(rounds().hasEnoughFragments());
    EXPECT_FALSE(LevelHelper::isLevelOpen("5031"));
    EXPECT_EQ(rounds().GetLevelByRound(0), (std::vector<std::string>{"5011", "5021", "5031"}));
    openBox();
    EXPECT_EQ(rounds().getCurrentRoundId(), 1);
    EXPECT_TRUE(LevelHelper::isLevelOpen("5031"));
    EXPECT_EQ(recommended().level->levelId, "5031");
}

TEST_F(WorldGame, AMissingKeyIsSearched) {
    for (const char* level : {"5011", "5021"}) win(level);
    openBox();
    for (const char* level : {"5031", "5041", "5051", "5061", "5071"}) win(level);
    openBox();
    for (int level = 5081; level <= 5151; level += 10) win(engine::toText(level));
    EXPECT_FALSE(rounds().hasEnoughFragments());
    EXPECT_EQ(recommended().level->levelId, "5112") << "the key lies on its second star";
    win("5112");
    EXPECT_TRUE(rounds().hasEnoughFragments());
}

TEST_F(WorldGame, TheLastRoundHasNoSlotForABox) {
    storage().setMaxUnlockRoundId(int(rounds().roundConfigList.size()) - 1);
    EXPECT_EQ(rounds().GetLevelByRound(0).back(), "");
    EXPECT_EQ(rounds().GetLevelsIDByRound(0).back(), "");
    EXPECT_EQ(rounds().getNextRoundConfig(), nullptr);
}

TEST_F(WorldGame, OneCompletedSlotOfAMapIsReplayed) {
    const auto world = IslandMan::getInstance();
    auto& progress = *storage().getMapUpgradeData("8", false);  // any map but the first one
    world->mapConfig().get("8")->activity = false;
    progress.levelProgress = {3, 2};
    world->checkRefreshReunlockLevel(8, 0);
    EXPECT_TRUE(storage().reunlockLevelIds.empty()) << "one slot is too few";
    progress.levelProgress = {3, 2, 3};
    world->checkRefreshReunlockLevel(8, 8013);
    EXPECT_EQ(storage().reunlockLevelIds, std::vector<std::string>{"8033"}) << "never the one just played";
    world->checkRefreshReunlockLevel(8, 0);
    EXPECT_EQ(storage().reunlockLevelIds.size(), 1u) << "one for each map";
    EXPECT_TRUE(world->finishReunlockLevel("8033"));
    EXPECT_FALSE(world->finishReunlockLevel("8033"));
}

TEST_F(WorldGame, LevelsStandInTheOrderOfTheWorld) {
    const auto world = IslandMan::getInstance();
    EXPECT_LT(world->compareLevel("5011", "5021"), 0);
    EXPECT_LT(world->compareLevel("5151", "8011"), 0);
    EXPECT_EQ(world->compareLevel("", "5011"), 0);
    EXPECT_EQ(LevelHelper::getFrontLevelId("5013"), 5012);
    EXPECT_EQ(LevelHelper::getFrontLevelId("5031"), 5021) << "the last slot of the round before";
    EXPECT_EQ(LevelHelper::getFrontLevelId("5041"), 5031);
    EXPECT_EQ(MapHelper::getNewestLevel(5, false), 5011);
    EXPECT_EQ(MapHelper::getNewestLevel(5, true), 0);
    win("5011");
    EXPECT_EQ(MapHelper::getNewestLevel(5, true), 5011);
    EXPECT_EQ(MapHelper::getNewestLevel(5, false), 5012);
}

}
