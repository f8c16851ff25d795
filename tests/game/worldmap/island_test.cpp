#include <gtest/gtest.h>

#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "engine/motion/animator.h"
#include "engine/ui/graphic.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/levelentry/market_unlock_pop.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/popups/unlock_new_map_pop.h"
#include "game/worldmap/scenery/bg_item.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_level.h"
#include "tests/support/table_overlay.h"

using namespace zr;

namespace {

TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int currentRound() { return RoundsMan::getInstance()->getCurrentRoundId(); }
std::string offeredLevel() { return engine::findFirst<LevelBeginController>()->levelConfig->levelId; }

template <class Table>
void writeRowsOfDiner(const TableOverlay& tables, auto mapOf) {
    std::vector<typename Table::Row> rows;
    for (const auto* row : Table::Lis())
        if (const std::string map = engine::toText(std::invoke(mapOf, *row)); map.ends_with('5') || map.ends_with('8'))
            rows.push_back(*row);
    tables.write<Table>(rows);
}

/// The world as it was first released: the diner, and the closing row behind it.
void writeDinerOnly(const TableOverlay& tables) {
    const TestGame packaged({.launched = false});
    writeRowsOfDiner<MapConfigTemplateByte>(tables, &MapConfigTemplate::key);
    writeRowsOfDiner<MapCommonConfigTemplateByte>(tables, &MapCommonConfigTemplate::key);
    writeRowsOfDiner<LevelConfigTemplateByte>(tables, &LevelConfigTemplate::mapId);
    writeRowsOfDiner<UpgradeConfigTemplateByte>(tables, &UpgradeConfigTemplate::mapid);
    const auto islands = IslandConfigTemplateByte::Lis();
    tables.write<IslandConfigTemplateByte>({*islands.front(), *islands.back()});
    const auto rounds = RoundConfigTemplateByte::Lis();
    tables.write<RoundConfigTemplateByte>(
        {*rounds[0], *rounds[1], *rounds[2], {"3", "[8011,8013]", 8, "8", "3", 16, "[]"}});
}

TEST(LevelItem, ShowsItsLevelsStateAlsoAfterItWasScrolledAway) {
    TestGame game({.page = "Main", .prepare = [] {
                       TestIsland::wonUpTo(3)();
                       for (const char* id : {"5012", "5013", "5022"}) TestIsland::storeWin(id);
                   }});
    TestIsland island(game);
    const std::pair<int, const char*> faces[] = {{1, "1 level_01 stars:3"},
                                                 {2, "2 level_01 stars:2"},
                                                 {3, "3 level_01 stars:1"},
                                                 {4, "4 level_02 key"},
                                                 {5, "5 level_grey"},
                                                 {8, "box 1/5"},
                                                 {9, ""}};
    for (int visit = 0; visit < 2; ++visit) {
        island.lookAt(4);
        for (const auto& [slot, face] : faces) EXPECT_EQ(island.face(slot), face) << "visit " << visit;
        island.lookAt(16);
        EXPECT_FALSE(island.slot(1).go);
    }

    island.lookAt(4);
    storage().setReunlockLevel({"5013"}, 0);
    dispatch<SKINNED_LEVEL_ENTRANCE_REFRESHED>();
    EXPECT_EQ(island.face(1), "1 level_pink stars:3") << "open again for a replay";

    RQObjectPool::ObjectPoolManager::getInstance()->Clear();  // as the start of a level does
    const ObjectRef face = island.slot(1).go;
    island.lookAt(16);
    island.lookAt(1);
    EXPECT_FALSE(face);
    EXPECT_EQ(island.face(1), "");
}

TEST(LevelItem, AfterAWinTheKeyFliesToTheBoxAndTheNextSlotLightsUp) {
    TestGame game(after(2));
    TestIsland island(game);
    island.openBox(3);
    island.closePopups();
    island.returnFromWin("5031");
    EXPECT_EQ(island.face(4), "4 level_grey");
    EXPECT_EQ(island.face(8), "box 0/5");
    island.waitFor("LevelBeginController");
    EXPECT_EQ(offeredLevel(), "5041");
    EXPECT_EQ(island.face(3), "3 level_01 stars:1");
    EXPECT_EQ(island.face(4), "4 level_02 key");
    EXPECT_EQ(island.face(8), "box 1/5");
}

TEST(RoundItem, ABoxPaysOnceAndItsSlotBecomesTheLevelToPlay) {
    TestGame game(after(2));
    TestIsland island(game);
    EXPECT_EQ(island.face(3), "box 2/2");
    EXPECT_FALSE(LevelHelper::isLevelOpen("5031"));
    const int before = gems();
    island.tapSlot(3);
    island.slot(3).ItemClick();
    island.island().GetRound(0)->PlayunlockFragmrent();
    island.waitFor("CongratulationGet");
    EXPECT_EQ(gems(), before);
    game.back();
    island.closePopups();
    EXPECT_EQ(gems(), before + 5);
    EXPECT_EQ(currentRound(), 1);
    EXPECT_EQ(island.face(3), "3 level_02 key");
    EXPECT_EQ(island.face(7), "7 level_grey");
    island.tapSlot(3);
    island.waitFor("LevelBeginController");
    EXPECT_EQ(offeredLevel(), "5031");
}

TEST(RoundItem, ABoxFarFromTheViewOpensAllTheSame) {
    TestGame game(after(2));
    TestIsland island(game);
    island.lookAt(16);
    ASSERT_FALSE(island.slot(3).levelView);
    island.island().GetRound(0)->PlayunlockFragmrent();
    island.waitFor("CongratulationGet");
}

TEST(RoundItem, TheGemThatSpringsOutOfABoxLandsWhereTheRewardShowsIt) {
    for (const auto& [width, height] : {std::pair{1280, 720}, {1024, 768}, {1600, 720}}) {
        TestGame::Options start = after(2);
        start.windowWidth = width;
        start.windowHeight = height;
        TestGame game(start);
        TestIsland island(game);
        island.tapSlot(3);
        const auto sprung = island.slot(3).levelView->m_box->object()->find("gem");
        game.until([] { return TestGame::isOpen("CongratulationGet"); }, 3);
        ASSERT_TRUE(sprung->isActive());
        const auto shown = engine::findFirst<CongratulationGet>()->_image->object();
        for (const size_t corner : {0u, 2u}) {
            const engine::Vec3 apart = shown->rect()->worldCorners()[corner] - sprung->rect()->worldCorners()[corner];
            EXPECT_LT(apart.length(), 0.05f) << width << " x " << height;
        }
    }
}

TEST(RoundItem, ABoxWaitsForTheKeyOfASecondStar) {
    TestGame game({.page = "Main", .prepare = [] {
                       TestIsland::wonUpTo(10)();
                       for (const char* id : {"5111", "5121", "5131", "5141", "5151"}) TestIsland::storeWin(id);
                       TestIsland::finishMapLessons();
                       FragmentMan::getInstance()->updateFragmentCount();
                   }});
    TestIsland island(game);
    island.tapSlot(16);
    EXPECT_EQ(island.face(16), "box 7/8");
    island.waitFor("FragRoundTipController");
    game.tap("frame/find");
    island.waitFor("LevelBeginController");
    EXPECT_EQ(offeredLevel(), "5112");
    island.closePopups();
    island.returnFromWin("5112");
    island.closePopups();
    island.lookAt(16);
    EXPECT_EQ(island.face(16), "box 8/8");
}

TEST(RoundItem, TheLastBoxEndsTheWorld) {
    TestGame game(after(130));
    TestIsland island(game);
    EXPECT_TRUE(IslandMan::getInstance()->isAllFragLevelsCompleted());
    const int before = gems();
    island.openBox(131);
    island.enterAgain();
    island.closePopups();
    island.lookAt(131);
    EXPECT_EQ(gems(), before + 20);
    EXPECT_EQ(currentRound(), 14);
    EXPECT_EQ(island.face(131), "");
}

TEST(RoundItem, WithoutANextRoundThereIsNoBoxAndAKeyCountsWithoutAFlight) {
    TableOverlay tables;
    tables.write<RoundConfigTemplateByte>({{"0", "[5011,5023]", 2, "5", "1", 2, "[101,5]"}});
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestIsland::wonUpTo(1)();
                   }});
    TestIsland island(game);
    EXPECT_EQ(island.face(2), "2 level_02 key");
    EXPECT_EQ(island.face(3), "");
    island.storeWin("5021");
    EXPECT_FLOAT_EQ(island.island().GetRound(0)->PlayUnlockNewLevel(&island.slot(2)), 0.1f);
    EXPECT_EQ(FragmentMan::getInstance()->getFragmentCount(), 2);
}

TEST(IslandItem, APlayerWhoTakesWhatTheMapOffersReachesTheLastBox) {
    TestGame game(after(0));
    TestIsland island(game);
    TestIsland::finishMapLessons();
    const int before = gems();
    for (int slot = 1; slot <= 15; ++slot) {
        SCOPED_TRACE(slot);
        island.lookAt(slot);
        if (slot == 3 || slot == 8) {
            island.openBox(slot);
            island.closePopups();
        }
        ASSERT_EQ(island.face(slot), engine::concat(slot, " level_02 key"));
        island.returnFromWin(engine::concat(5001 + slot * 10));
        island.closePopups();
        if (slot != 11) continue;
        EXPECT_EQ(island.face(11), "11 level_01 stars:1 key");
        island.returnFromWin("5112");
        island.closePopups();
    }
    island.lookAt(16);
    EXPECT_EQ(island.face(16), "box 8/8");
    EXPECT_EQ(gems(), before + 10);
}

TEST(IslandItem, TheLastBoxOfAMapOpensTheNextRestaurantAndShowsWhatWasGranted) {
    TableOverlay tables;
    tables.write<MapRewardConfigTemplateByte>(
        {{.key = "1", .reward = "101,10#1,2#301,1800", .coinMax = 5000, .imagePath = "UI/Map", .image = "market_1"}});
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestIsland::wonUpTo(15)();
                   }});
    TestIsland island(game);
    GameDataManager::addCoinActual(2500 - GameDataManager::GetCoinNumberActual(CoinType::CoinType1));
    const auto icon = island.island().GetMap("1");
    icon->Init(icon->Data());
    EXPECT_EQ(icon->wasteland->findDeep("num")->get<engine::Text>()->text(), "15/15");
    const int before = gems();

    island.page().Move2Target(icon->object()->position(), 0);
    game.step();
    game.engine().tap(icon->wasteland);
    island.waitFor("MarketUnlockPop");
    game.back();  // acts as the button that opens the box
    island.waitFor("CongratulationGet");
    game.tap("frame/confirm");
    island.waitFor("MarketUnlockPop");
    EXPECT_TRUE(icon->object()->getAllInChildren<engine::ParticleSystem>().empty()) << "it still celebrates";
    EXPECT_EQ(engine::findFirst<MarketUnlockPop>()->rewardLisUnlockIsland[3].count->text(), "3000");
    game.tap("frame/great");
    island.waitFor("LevelBeginController");

    EXPECT_EQ(offeredLevel(), "1011");
    EXPECT_EQ(currentRound(), 3);
    EXPECT_EQ(gems(), before + 10 + 10);
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::CoinType1), 2500 + 3000);
    EXPECT_FALSE(icon->wasteland->activeSelf());
}

TEST(IslandItem, ASaveThatFinishedTheDinerGoesOnWhenTheWorldHasGrown) {
    TableOverlay shortWorld;
    writeDinerOnly(shortWorld);
    const auto finishIt = [&] {
        shortWorld.use();
        TestIsland::wonUpTo(15)();
        PlayerPrefsEx::SetInt("round2Unlock", 1);
        const auto markets = MapmarketController::getInstance();
        EXPECT_FALSE(markets->IslandMarket.find("1"));
        markets->IslandMarket.find("5")->items.front().CurrentLevel(2);
        markets->SaveData();
    };
    TestGame game({.prepare = finishIt, .launched = false});
    game.restart();
    game.waitForPage();
    game.advance(10);
    TestIsland island(game);
    EXPECT_EQ(currentRound(), 3);
    EXPECT_EQ(TestMarket(game).data().items.front().CurrentLevel(), 2);
    EXPECT_FALSE(TestMarket(game, "1").data().GivenReward().empty());
    const int rewarded = gems();

    game.restart();
    game.waitForPage();
    game.advance(10);
    island.closePopups();
    EXPECT_EQ(gems(), rewarded);
    island.tapSlot(16);
    island.waitFor("LevelBeginController");
    game.advance(1);
    game.tap("frame/start");
    game.until(TestLevel::isPlaying, 20);
    TestLevel(game).win();
    EXPECT_TRUE(LevelHelper::isLevelPass("1011"));
}

TEST(IslandItem, ItsArrowLeadsOnOnlyAfterTheLastBox) {
    TestGame game(after(120));
    TestIsland island(game);
    const auto tapArrow = [&] {
        island.page().Move2Target(island.island().nextIsland->position(), 0);
        game.step();
        game.engine().tap(island.island().nextIsland);
        game.advance(1.5);
    };
    tapArrow();
    EXPECT_TRUE(game.isOpen("UnlockNewMapPop"));
    EXPECT_EQ(engine::findFirst<UnlockNewMapPop>()->hint->text(), "You have all the keys: open the chest!");
    island.closePopups();

    island.lookAt(121);
    EXPECT_EQ(island.face(121), "box 10/10");
    island.openBox(121);
    EXPECT_EQ(currentRound(), 13);
    tapArrow();
    game.waitForPage();
    EXPECT_EQ(island.island().currentIndex, 2);
}

TEST(IslandItem, KeepsAliveOnlyWhatIsNearTheView) {
    TestGame game(after(119));
    TestIsland island(game);
    for (const int slot : {1, 60, 121, 1}) {
        island.lookAt(slot);
        const auto pictures = std::ranges::count_if(
            island.island().bgs, [](const Ref<BgItem>& strip) { return bool(strip->get<engine::Image>()->sprite()); });
        EXPECT_GE(pictures, 22) << slot;
        EXPECT_LE(pictures, 31) << slot;
        EXPECT_LE(engine::findAll<LevelView>().size(), 20u) << slot;
        for (const auto& figure : island.island().object()->getAllInChildren<engine::Skeleton>())
            EXPECT_LT(std::abs(figure->object()->position().x), 20) << figure->object()->path();
    }
}

TEST(MapMarketItemView, OpensTheMarketAndShowsItsFinestFormWithTheLastUpgrade) {
    TestGame game(after(4));
    TestIsland island(game);
    const auto icon = island.island().GetMap("5");
    icon->Init(icon->Data());
    island.lookAt(1);
    game.engine().tap(icon->build);
    island.waitFor("MarketUIView");
    EXPECT_EQ(PopupWindow::PopupWindowBase::GetOpenedWindCount(), 1) << "filled twice, bound once";
    for (MapMarketItemData& item : icon->Data()->items) {
        EXPECT_FALSE(icon->maxLevel->activeSelf());
        item.CurrentLevel(MapMarketItemData::kHighestLevel);
    }
    EXPECT_TRUE(icon->maxLevel->activeSelf());
    EXPECT_FALSE(icon->build->activeSelf());
}

}
