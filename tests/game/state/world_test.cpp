/*
 * Plays whole worlds from the first level to the last box and checks single rules of levels,
 * rounds, energy and rewards on the way. Journey does the long run: travel asks for a
 * recommendation, follows it and asks again, and expectComplete then compares the end state with
 * the tables and with a reload. The shorter tests use the steps of WorldGame or set the save
 * record by hand. They share the game's singletons, so a later line in a test often relies on what
 * an earlier one left behind.
 */
#include "tests/game/state/world_game.h"

#include "game/kitchen/board/map.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"

namespace {
using namespace zr;

/// Wins what the game proposes, opens every box and goes to every island, until nothing is left to do.
template <class World>
class Journey : public World {
protected:
    using World::gems, World::isBoxOpened, World::markets, World::openBox, World::recommended, World::rounds,
        World::win;

    // Each turn does one thing: win a level, open a box or change islands. A failed ASSERT leaves
    // only this method, so expectComplete still runs after it.
    void travel() {
        for (int steps = 0; steps < 2000; ++steps) {
            const auto next = recommended();
            if (next.level) {
                const std::string id = next.level->levelId;
                ASSERT_TRUE(LevelHelper::isLevelOpen(id)) << id;
                ASSERT_FALSE(LevelHelper::isLevelPass(id)) << id;
                // A missing key can lead back to an earlier slot, so the highest number so far is
                // the measure, and a level may lie at most one beyond it.
                ASSERT_LE(next.level->displayId, lastDisplay + 1) << id << " skips a level";
                lastDisplay = std::max(lastDisplay, next.level->displayId);
                win(id);
                continue;
            }
            ASSERT_TRUE(rounds().hasEnoughFragments()) << "stuck in round " << rounds().getCurrentRoundId();
            if (!isBoxOpened()) {
                // Both are fetched before openBox moves the current round. A next round has to
                // exist, which the closing row provides.
                const auto round = rounds().getCurrentRoundConfig(), after = rounds().getNextRoundConfig();
                ASSERT_EQ(next.tag, "new-round") << round->id;
                const int before = gems(), reward = rounds().getDiamondSum();
                const int opened = openBox();
                const bool isNewMap = after->mapId != round->mapId && after->islandId == round->islandId;
                // Opening a map hands out a reward of its own, so the exact sum is compared only
                // when none was opened.
                if (!isNewMap) ASSERT_EQ(gems(), before + reward);
                ASSERT_EQ(opened, isNewMap ? Util::toId(after->mapId) : 0) << round->id;
                // Within an island the box of the next round is current by now. At the end of an
                // island the opened one is still current and hidden.
                ASSERT_EQ(rounds().isRewardBoxVisible(), after->islandId == round->islandId) << round->id;
                ++boxes;
                continue;
            }
            // With the box opened and no new world proposed, the journey is over.
            if (next.tag != "new-world") return;
            this->enterNextIsland();
        }
        FAIL() << "the world has no end";
    }

    void expectComplete() {
        const auto& all = rounds().roundConfigList;
        // In the small world five rows make four boxes. Round ids start at 0, so the last round
        // reached is 3.
        EXPECT_EQ(boxes, int(all.size()) - 1) << "the last row only closes the world";
        EXPECT_EQ(rounds().getCurrentRoundId(), int(all.size()) - 2);
        EXPECT_TRUE(IslandMan::getInstance()->isAllFragLevelsCompleted());
        EXPECT_EQ(recommended().tag, "");
        EXPECT_TRUE(recommended(true).level) << "unfinished stars are still offered";
        for (const std::string& island : ConfigMan::getInstance()->isLandList) {
            const auto config = IslandMan::getInstance()->islandConfigMap().get(island);
            // Islands with an activity lie outside the journey, so nothing is required of them.
            if (!config || config->activity) continue;
            for (auto& slot : IslandMan::getInstance()->getTotalLevelList(island))
                EXPECT_TRUE(LevelHelper::isLevelPass(slot->levelId)) << slot->levelId;
            for (auto& map : config->mapCommonConfigs)
                EXPECT_TRUE(IslandMan::getInstance()->isMapUsable(Util::toId(map->mapId))) << map->mapId;
        }
        // The next start finds the same world.
        const int round = rounds().getCurrentRoundId();
        const std::string progress = storage().upgradeData.marshal();
        this->enterPage();
        EXPECT_EQ(rounds().getCurrentRoundId(), round);
        EXPECT_EQ(storage().upgradeData.marshal(), progress);
    }

    int boxes = 0, lastDisplay = 0;
};

using PackagedWorld = Journey<WorldGame>;
TEST_F(PackagedWorld, LeadsFromTheFirstLevelToTheLastBox) {
    travel();
    expectComplete();
    for (const int map : storage().upgradeData.mapUnlockOrder)
        for (auto& item : markets().IslandMarket.find(engine::toText(map))->items)
            EXPECT_TRUE(item.IsUnlock() || item.Trynlock()) << map << " " << item.name;
    for (auto& boost : BoostsMan::getInstance()->boostConfigList)
        if (boost->canBuy > 0) EXPECT_TRUE(BoostsMan::getInstance()->isUnlockBoost(boost->id)) << nameOf(boost->id);
}

using TwoIslands = Journey<SmallWorld>;
TEST_F(TwoIslands, AreTravelledToTheEnd) {
    travel();
    expectComplete();
    EXPECT_EQ(storage().upgradeData.mapUnlockOrder, (std::vector{5, 1, 3}));
    EXPECT_GE(GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 1), 1000) << "for opening map 1";
    EXPECT_GE(GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 2), 1000) << "for the next island";
    EXPECT_EQ(IslandMan::getInstance()->getMaxIslandId(), 2);
    EXPECT_TRUE(FragmentMan::getInstance()->hasCollectedAllOfIsland(1));
}

TEST_F(WorldGame, ABoxKeepsTheNextRoundClosed) {
    EXPECT_EQ(IslandMan::getInstance()->getDisplayId("5011"), "1-1");
    win("5011");
    EXPECT_FALSE(rounds().tryToUnlockFragment(""));
    win("5021");
    EXPECT_TRUE(rounds().hasEnoughFragments());
    // Enough fragments do not open the next slot; that takes the box.
    EXPECT_FALSE(LevelHelper::isLevelOpen("5031"));
    // The third entry is the first level of the following round, where the box stands.
    EXPECT_EQ(rounds().GetLevelByRound(0), (std::vector<std::string>{"5011", "5021", "5031"}));
    openBox();
    EXPECT_EQ(rounds().getCurrentRoundId(), 1);
    EXPECT_TRUE(LevelHelper::isLevelOpen("5031"));
    EXPECT_EQ(recommended().level->levelId, "5031");
}

TEST_F(WorldGame, AnIslandKnowsItsNewestLevel) {
    EXPECT_EQ(LevelHelper::getUnlockMaxLevel("1"), 5011);
    win("5011");
    EXPECT_EQ(LevelHelper::getUnlockMaxLevel("1"), 5021);
    win("5021");
    EXPECT_EQ(LevelHelper::getUnlockMaxLevel("1"), 5021) << "the next round is closed: the last star that was passed";
}

TEST_F(WorldGame, AnIslandThatIsNotHereYieldsToTheNewestOne) {
    const auto islands = IslandMan::getInstance();
    const auto lastOf = [&](int stored) {
        PlayerPrefsEx::SetInt(IslandMan::getLastIslandIdKey(), stored);
        return islands->getLastIslandId();
    };
    EXPECT_EQ(lastOf(77), 1);
    openMap("3");
    const int closingRow = 3;
    // Once map 3 is open, island 2 is the newest. An island that is not open and one that does not
    // exist both lead there, while a stored 0 gives island 1.
    for (const auto& [stored, last] : {std::pair(0, 1), {1, 1}, {2, 2}, {closingRow, 2}, {77, 2}})
        EXPECT_EQ(lastOf(stored), last) << stored;
}

TEST_F(WorldGame, AMissingKeyIsSearched) {
    for (const char* level : {"5011", "5021"}) win(level);
    openBox();
    for (const char* level : {"5031", "5041", "5051", "5061", "5071"}) win(level);
    openBox();
    // Wins the first star of slots 8 to 15. A key is still missing after these eight, so the
    // recommendation has to turn to a higher star.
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

TEST_F(SmallWorld, OneCompletedSlotOfAMapIsReplayed) {
    const auto world = IslandMan::getInstance();
    auto& progress = *storage().getMapUpgradeData("1", false);
    // Slot 1 has all three stars and slot 2 has not, which leaves one candidate. A full slot 3
    // makes it two, and with 1013 just played 1033 remains. The draw is repeated so that a lucky
    // choice cannot hide a wrong one.
    progress.levelProgress = {3, 2};
    world->checkRefreshReunlockLevel(1, 0);
    EXPECT_TRUE(storage().reunlockLevelIds.empty()) << "one slot is too few";
    progress.levelProgress = {3, 2, 3};
    for (int draws = 0; draws < 8; ++draws) {
        storage().reunlockLevelIds.clear();
        world->checkRefreshReunlockLevel(1, 1013);
        EXPECT_EQ(storage().reunlockLevelIds, std::vector<std::string>{"1033"}) << "never the one just played";
    }
    world->checkRefreshReunlockLevel(1, 0);
    EXPECT_EQ(storage().reunlockLevelIds.size(), 1u) << "one for each map";
    EXPECT_TRUE(world->finishReunlockLevel("1033"));
    EXPECT_FALSE(world->finishReunlockLevel("1033"));
    storage().getMapUpgradeData("5", true)->levelProgress = {3, 3, 3};
    world->checkRefreshReunlockLevel(5, 0);
    EXPECT_TRUE(storage().reunlockLevelIds.empty()) << "never on the first map";
}

TEST_F(SmallWorld, RewardTablesAreRolled) {
    const auto roll = [&](const char* id, std::vector<double> chance) {
        if (!chance.empty()) game.chance(std::move(chance));
        std::string rolled;
        for (const NewReward& reward : RewardsMan::getInstance()->GetNewReward(id))
            rolled += reward.id + "x" + engine::toText(reward.count) + " ";
        game.step();
        return rolled;
    };
    // Without the broken entries the weights 1, 0 and 3 add up to 4. A chance of 0.5 gives 2,
    // which is past the first entry, and the second has no width, so id 3 is taken. A chance of 1
    // must still land on the last entry.
    EXPECT_EQ(roll("pick", {0}), "1x5 ");
    EXPECT_EQ(roll("pick", {0.5}), "3x7 ");
    EXPECT_EQ(roll("pick", {1}), "3x7 ");
    EXPECT_EQ(roll("all", {}), "1x3 101x20 ");
    EXPECT_EQ(roll("counts", {0}), "301x60 ");
    // The upper bound of 120 is excluded.
    EXPECT_EQ(roll("counts", {1}), "301x119 ");
    // The locked boost would hold nearly all the weight. With it left out, the count lies from 2
    // up to but not including 4, and 0.9 gives 3.
    EXPECT_EQ(roll("pickCount", {0.9, 0.9, 0.9}), "1x3 ") << "the free boost is still locked";
    EXPECT_EQ(roll("unknown", {}) + roll("missing", {}), "");
}

TEST_F(WorldGame, StartingALevelCostsOneEnergyUnlessItIsUnlimited) {
    const auto flow = GameMan::getInstance();
    const auto energy = EnergyMan::getInstance();
    const auto board = engine::create("Board")->add<Map>();
    const auto start = [&] { return flow->startLevel("5011", board); };
    // Leaves one unit: the first start spends it and the second is refused. levelCostEnergy tells
    // what the latest attempt took, so it is 0 after a refusal and under unlimited energy.
    energy->changeEnergy(1);
    EXPECT_TRUE(start());
    EXPECT_EQ(energy->getEnergy(), 0);
    EXPECT_EQ(flow->levelCostEnergy, 1);
    EXPECT_EQ(storage().lastDisplayId, "None:1-1");
    EXPECT_FALSE(start());
    EXPECT_EQ(flow->levelCostEnergy, 0);
    energy->setUnlimitedEnergy(60);
    EXPECT_TRUE(start());
    EXPECT_EQ(flow->levelCostEnergy, 0);
    EXPECT_EQ(energy->getEnergy(), 0);
    EXPECT_TRUE(Timer::getInstance()->hasUpdateHandler(flow.get()));
}

TEST_F(WorldGame, AMapGetsItsKitchenBackAfterALevelInAnotherOne) {
    const auto map = IslandMan::getInstance()->getMapInfo("5");
    const size_t foods = map->foodConfigs.size(), upgrades = map->upgradeConfigs.size();
    // Gives map 5 the kitchen of map 8. The assertion makes sure that the sizes differ, since
    // otherwise the return to the old one could not be seen.
    map->buildReferTo(*IslandMan::getInstance()->getMapInfo("8"));
    ASSERT_NE(map->foodConfigs.size(), foods);
    GameMan::getInstance()->levelId = 5011;
    GameMan::getInstance()->exitLevel();
    EXPECT_EQ(map->foodConfigs.size(), foods);
    EXPECT_EQ(map->upgradeConfigs.size(), upgrades);
    EXPECT_EQ(GameMan::getInstance()->levelId, -1);
}

TEST_F(WorldGame, AMapKeepsItsKitchenWhenALevelInAnotherOneIsRefused) {
    const auto map = IslandMan::getInstance()->getMapInfo("5");
    const size_t foods = map->foodConfigs.size();
    // Makes 5011 a level in the kitchen of map 8. Without energy the start is refused, so no board
    // is passed.
    map->getLevelConfig("5011")->mapId = "8";
    EnergyMan::getInstance()->changeEnergy(0);
    EXPECT_FALSE(GameMan::getInstance()->startLevel("5011", nullptr));
    GameMan::getInstance()->exitLevel();
    EXPECT_EQ(map->foodConfigs.size(), foods);
}

TEST_F(WorldGame, TheLongestRowOfLoginDaysStaysAnAchievement) {
    win(engine::toText(GlobalConfig::achievementUnlockLevel));
    // Yesterday, with its bonus taken, so the first check raises 5 to 6. Moving the last login
    // back three days then makes a gap: the row falls to 1, but the achievement has to keep its 6.
    storage().lastLoginDay = Util::getDayByTs2(TimeUtil::getStableLocalTime()) - 1;
    storage().lastClaimDailyBonusDay = storage().lastLoginDay;
    storage().consecutiveLoginDays = 5;
    for (const int inARow : {6, 1}) {
        EXPECT_EQ(storage().checkConsecutiveLoginDay(), inARow);
        const Achievement* days = AchievementMan::getInstance()->getAchievement(EAchievementType::PLAY_FOR_N_DAYS);
        EXPECT_EQ(days->achievementProgress, 6);
        storage().lastLoginDay -= 3;
    }
}

TEST_F(WorldGame, TriesOfAMapAreCountedUntilItIsFinished) {
    const auto level = IslandMan::getInstance()->getLevelConfig(5011);
    const auto tries = [] { return storage().mapTryTimes.get(5, 99); };
    storage().addMapTryTimes(*level);
    EXPECT_EQ(tries(), 99) << "the map was never entered";
    storage().initMapTryTimes(5);
    for (int i = 0; i < 3; ++i) storage().addMapTryTimes(*level);
    // Tries count downwards while the map is unfinished. finishMapTryTimes turns -3 into 3, and
    // after that a further try changes nothing.
    EXPECT_EQ(tries(), -3);
    storage().finishMapTryTimes(5);
    storage().addMapTryTimes(*level);
    EXPECT_EQ(tries(), 3);
}

TEST_F(WorldGame, LevelsStandInTheOrderOfTheWorld) {
    const auto world = IslandMan::getInstance();
    EXPECT_LT(world->compareLevel("5011", "5021"), 0);
    EXPECT_LT(world->compareLevel("5151", "8011"), 0);
    EXPECT_EQ(world->compareLevel("", "5011"), 0);
    // Inside a slot the level in front is the star below. From a first star it is the first star
    // of the slot before, even across a round.
    EXPECT_EQ(LevelHelper::getFrontLevelId("5013"), 5012);
    EXPECT_EQ(LevelHelper::getFrontLevelId("5031"), 5021) << "the last slot of the round before";
    EXPECT_EQ(LevelHelper::getFrontLevelId("5041"), 5031);
    // With false the answer is the level to play next, with true the last one passed, or 0 while
    // there is none.
    EXPECT_EQ(MapHelper::getNewestLevel(5, false), 5011);
    EXPECT_EQ(MapHelper::getNewestLevel(5, true), 0);
    win("5011");
    EXPECT_EQ(MapHelper::getNewestLevel(5, true), 5011);
    EXPECT_EQ(MapHelper::getNewestLevel(5, false), 5012);
}

}
