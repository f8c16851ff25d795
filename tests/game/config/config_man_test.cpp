#include "game/config/config_man.h"

#include "game/config/auto_config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "tests/game/config/test_tables.h"

using namespace zr;

namespace {

/// Two islands and one that only closes the world; the maps of the first open in the order 7, 5.
std::map<std::string, std::string> world() {
    return {{"Island", R"({"key":1}
{"key":2,"debug":1}
{"key":3,"activity":1})"},
            {"MapCommon", R"({"key":"island1:5","priority":2}
{"key":"island1:7","priority":1}
{"key":"island2:6"}
{"key":"island3:8"})"},
            {"Map", R"({"key":5,"islandId":1}
{"key":7,"islandId":1})"},
            {"Round", R"({"key":0,"islandId":1,"totalLevelCount":3}
{"key":1,"islandId":3,"totalLevelCount":4})"},
            {"Level", R"({"key":5011,"mapId":5}
{"key":5012,"mapId":5,"unlockFragment":1}
{"key":5013,"mapId":5}
{"key":5021,"mapId":5}
{"key":5031,"mapId":7}
{"key":7011,"mapId":7}
{"key":8011,"mapId":8})"}};
}

/// A kitchen whose pan makes food 1 (from level 5011) and whose tray also holds food 2 (from 5031).
std::map<std::string, std::string> kitchen() {
    auto tables = world();
    tables["Food"] = R"({"key":1,"mapId":5,"name":"one","level":[5011],"price":[10,12]}
{"key":2,"mapId":5,"name":"two","level":[5031]}
{"key":3,"mapId":7,"name":"three"})";
    tables["Formula"] = R"({"key":9,"mapId":5,"id":9,"output":1,"ingredients":[4]}
{"key":10,"mapId":5,"id":10,"output":2,"autoApply":1,"ingredients":[4,1]})";
    tables["CookArea"] = R"({"key":1,"mapId":5,"areaId":50,"phaseTime1":[3],"phaseFormulaId1":9})";
    tables["TrayArea"] = R"({"key":1,"mapId":5,"areaId":50,"supplyMaterials":[2]}
{"key":2,"mapId":5,"areaId":51,"supplyMaterials":["two"]})";
    tables["RegionUnlock"] = R"({"key":50,"mapId":5}
{"key":51,"mapId":5,"level":[1]})";
    tables["Upgrade"] = R"({"key":"a0","id":1,"mapid":5,"areaIds":[50]}
{"key":"a2","id":1,"level":2,"mapid":5,"areaIds":[50]}
{"key":"a1","id":1,"level":1,"mapid":5,"areaIds":[50]}
{"key":"b0","id":2,"mapid":5,"foodIds":[2]}
{"key":"b1","id":2,"level":1,"mapid":5,"foodIds":"[99, 2]"}
{"key":"c0","id":3,"mapid":5,"foodIds":[2]}
{"key":"c1","id":3,"level":1,"mapid":5,"foodIds":[2],"unlockLevelId":5021}
{"key":"d0","id":4,"mapid":5,"foodIds":[99]}
{"key":"d1","id":4,"level":1,"mapid":5,"foodIds":[99]}
{"key":"e0","id":5,"mapid":7})";
    tables["LevelUnlock"] = R"({"key":1,"upgradeId":1,"level":1,"levelId":5011}
{"key":2,"upgradeId":1,"level":2,"levelId":5021})";
    return tables;
}

}

TEST(ConfigMan, OrdersMapsAndNumbersLevelsOnAcrossIslands) {
    TableGame game(world());
    const auto man = ConfigMan::getInstance();
    man->loadIslandLevelConfigsByIslands(man->isLandList);
    man->loadIslandLevelConfigsByIslands(man->isLandList);  // changes nothing
    EXPECT_EQ(man->mapIdOrders, (std::vector<std::string>{"7", "5"}));
    EXPECT_EQ(man->maxIslandId, 1);
    EXPECT_EQ(man->getMapCommonConfig("6"), nullptr) << "islands for debugging do not exist";
    EXPECT_EQ(man->mapIslandMap.get("8"), "3");
    struct {
        const char *map, *level;
        int display;
    } cases[] = {{"7", "7011", 1}, {"5", "5011", 2}, {"5", "5013", 2}, {"5", "5021", 3}, {"8", "8011", 4}};
    for (const auto& c : cases)
        EXPECT_EQ(man->getMapDataConfig(c.map)->getLevelConfig(c.level)->displayId, c.display) << c.level;

    const auto level = man->getMapDataConfig("5")->getLevelConfig("5012");
    EXPECT_EQ(level->getSubLevels().size(), 3u);
    EXPECT_TRUE(level->isMustPlay());
    EXPECT_FALSE(man->getMapDataConfig("5")->getLevelConfig("5013")->isMustPlay()) << "the key is on a star before";
}

TEST(ConfigMan, LoadsOverFourFramesAndAnswersWhatIsThere) {
    TableGame game(world());
    const auto man = ConfigMan::getInstance();
    man->startRoutine(man->PreLoadDataCor());
    EXPECT_NE(man->getIslandDataConfig("1"), nullptr);
    EXPECT_EQ(man->getCommonConfig(), nullptr);
    game.steps(4);
    EXPECT_NE(man->getCommonConfig(), nullptr);
    EXPECT_NE(man->getFTEConfigTheme(), nullptr);
}

TEST(ConfigMan, KnowsBonusLevelsByTheirNumber) {
    auto tables = world();
    tables["MapLevel"] = R"({"key":5999,"mapId":5}
{"key":6999,"mapId":5})";
    TableGame game(tables);
    const auto man = BonusLevelMan::getInstance();
    for (const char* id : {"999", "1999"}) EXPECT_TRUE(man->isBonusLevel(id)) << id;
    for (const char* id : {"998", "9990", "-999", "x"}) EXPECT_FALSE(man->isBonusLevel(id)) << id;
    EXPECT_EQ(man->getLevelId("5"), -1) << "not loaded yet";
    man->loadLocalConfig();
    EXPECT_EQ(man->getLevelId("5"), 6999) << "the later row";
    EXPECT_EQ(man->getLevelId("6"), -1);
}

TEST(MapDataConfig, WorksOutFromWhichLevelThingsCanBeBought) {
    TableGame game(kitchen());
    const auto map = ConfigMan::getInstance()->loadMapDataConfig("5");
    struct {
        const char* what;
        int id, level;
    } cases[] = {{"the cooker of an area counts before its tray", 1, 5011},
                 {"with its food", 2, 5031},
                 {"the level of its own row", 3, 5021},
                 {"never, without the food", 4, 9999999}};
    for (const auto& c : cases) EXPECT_EQ(map->upgradeConfigs.get(c.id)->unlockLevel, c.level) << c.what;
    EXPECT_FALSE(map->upgradeConfigs.contains(5)) << "of another map";
    EXPECT_EQ(map->getUpgradeMaxLevel(1), 2);
    map->refreshUpgradeUnlock(5021);
    EXPECT_TRUE(map->isUpgradeUnlocked(1) && map->isUpgradeUnlocked(3));
    EXPECT_FALSE(map->isUpgradeUnlocked(2));
    EXPECT_EQ(map->getTotalFoodUpgradeLevel(true), 3);

    EXPECT_EQ(map->getUnlockAreaList("5031"), std::vector{50}) << "area 51 waits for an upgrade";
    EXPECT_EQ(map->getFoodById("1")->formulaId, "9");
    EXPECT_TRUE(map->getFormulaById("9")->isCookFormula);
    EXPECT_EQ(map->getFoodPrice("1", {{"1", "1"}}), 12);
}

TEST(MapDataConfig, CountsTheBestUpgradeAndPutsImposedLevelsOverBoughtOnes) {
    TableGame game(kitchen());
    const auto map = ConfigMan::getInstance()->loadMapDataConfig("5");
    const LevelMap bought{{"2", "1"}, {"3", "2"}};
    EXPECT_EQ(map->getFoodLevelMap(bought), (LevelMap{{"2", "2"}}));
    EXPECT_EQ(map->getFoodLevelMap({{"2", "2"}, {"3", "1"}}), (LevelMap{{"2", "2"}})) << "whichever it is";

    const LevelMap record{{"1", "9"}};
    struct {
        const char *level, *upgrade;
    } cases[] = {{"5010", "9"}, {"5011", "1"}, {"5020", "1"}, {"5021", "2"}};
    for (const auto& c : cases) EXPECT_EQ(map->resetWithUnlockLevel(record, c.level).get("1"), c.upgrade) << c.level;
}

TEST(MapDataConfig, LeavesOutRowsWhoseIdsAreNoNumbers) {
    auto tables = kitchen();
    tables["Upgrade"] +=
        "\n"
        R"({"key":"f0","id":6,"mapid":5}
{"key":"f1","id":6,"level":1,"mapid":5,"areaIds":"[x]"})";
    tables["Food"] +=
        "\n"
        R"({"key":8,"mapId":5,"name":"eight","level":"[soon]"})";
    TableGame game(tables);
    const auto map = ConfigMan::getInstance()->loadMapDataConfig("5");
    EXPECT_EQ(map->getUpgradeMaxLevel(6), 0);
    EXPECT_EQ(map->getUpgradeMaxLevel(1), 2);
    EXPECT_EQ(map->foodConfigs.size(), 2u);
    EXPECT_TRUE(game.hasLogged("f1"));
}

TEST(MapDataConfig, IsItsOwnAgainAfterALevelInTheKitchenOfAnotherMap) {
    TableGame game(kitchen());
    const auto man = ConfigMan::getInstance();
    man->loadMapDataConfig("5");
    const auto guest = man->getLevelGameConfig("5031");  // belongs to map 5, is played on map 7
    ASSERT_TRUE(guest->levelConfig->isReferenceLevel());
    EXPECT_EQ(guest->mapConfig->mapId, "7");
    ASSERT_EQ(guest->menu->foods.size(), 1u);
    EXPECT_EQ(guest->menu->foods[0]->name, "three");
    EXPECT_EQ(guest->mapDataConfig->upgradeConfigs.size(), 1u);

    guest->mapDataConfig->restoreOwn();
    EXPECT_EQ(man->getMapDataConfig("5")->upgradeConfigs.size(), 4u) << "the market shows its own items";
    man->getLevelGameConfig("5031");
    EXPECT_EQ(man->getLevelGameConfig("5011")->menu->foods.size(), 2u) << "also when nobody restored it";
}

TEST(AutoConfigMan, AnswerOutsideTheirRows) {
    TableGame game({{"Entranceicon", R"({"key":1,"type":"activity","value":10})"},
                    {"Dailybonus", R"({"key":1,"reward":5})"},
                    {"RecommendedLevel", R"({"key":1,"fromLevel":1,"toLevel":2}
{"key":2,"fromLevel":1,"toLevel":3})"}});
    const auto man = AutoConfigMan::getInstance();
    EXPECT_EQ(man->getEntranceIconConfig("activity", 11), nullptr);
    EXPECT_EQ(man->getDailyBonusForDay(1)->reward, 5);
    EXPECT_EQ(man->getDailyBonusForDay(0), nullptr);
    EXPECT_EQ(man->getDailyBonusForDay(2), nullptr);
    EXPECT_EQ(man->getRecommendedLevel(1), 2);
    EXPECT_EQ(man->getRecommendedLevel(2), -1);
    EXPECT_EQ(man->getStartLevelCountByIslandId("1"), 0);
}
