#include "game/devtools/cheats/cheat_system.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/net/request.h"
#include "game/activities/activity_id.h"
#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/config/rewards.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/devtools/cheats/developer_popups.h"
#include "game/devtools/cheats/level_input_popups.h"
#include "game/levelentry/market.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/session_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_events.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_account.h"
#include "tests/support/test_cheats.h"

namespace zr {
namespace {

TestGame::Options onTheMap(int slots) {
    return {.page = "Main", .prepare = TestCheats::switchedOn(TestIsland::wonUpTo(slots))};
}
TestGame::Options inAKitchen() { return {.level = "5061", .prepare = TestCheats::switchedOn(TestIsland::wonUpTo(5))}; }

int balance(CoinType type) {
    EXPECT_EQ(GameDataManager::GetCoinNumber(type), GameDataManager::GetCoinNumberActual(type));
    return GameDataManager::GetCoinNumber(type);
}

bool isWholeMarketAt(const std::string& mapId, int level) {
    const MapMarketConfig& market = *MapmarketController::getInstance()->IslandMarket.find(mapId);
    return market.isUnlock && std::ranges::all_of(market.items, [&](const MapMarketItemData& item) {
               return item.IsUnlock() && item.CurrentLevel() == level;
           });
}

int errorBoxes(TestGame& game) {
    const auto& asked = static_cast<backstage::ScriptedStage&>(game.host().stage()).asked;
    return int(std::ranges::count(asked, "[Error]", &backstage::Question::title));
}

TEST(CheatButton, IsOnBothPagesWithTheSwitchOnlyAndCanBeRemoved) {
    for (TestGame::Options options : {onTheMap(5), inAKitchen()}) {
        SCOPED_TRACE(options.page + options.level);
        {
            TestGame game(options);
            if (options.level.empty())
                TestIsland{game};
            else
                TestLevel{game};
            TestCheats cheats(game);
            cheats.tap("Close");
            game.advance(1);
            EXPECT_FALSE(engine::findFirst<CheatSystem>());
            cheats.tap("Remove cheat button");
            game.step();
            EXPECT_FALSE(engine::findFirst<CheatSystem>() || engine::find("GameUI")->findDeep("CheatButton"));
            EXPECT_EQ(PopupWindow::PopupWindowBase::GetOpenedWindCount(), 0);
            if (const auto hud = *CommonUI::Instance) game.engine().tap(hud->boxBtn);  // folds without it
        }
        options.prepare = TestIsland::wonUpTo(5);
        TestGame game(options);
        game.advance(1);
        EXPECT_FALSE(engine::find("GameUI")->findDeep("CheatButton"));
    }
}

TEST(CheatSystem, ChangesGemsCoinsAndEnergyOnBothPages) {
    using enum CoinType;
    struct {
        const char* row;
        CoinType type;
        int balance;
    } const cases[] = {{"Gems to 0", Diamond, 0},    {"Gems +20", Diamond, 20},      {"Gems +200", Diamond, 220},
                       {"Coins to 0", CoinType1, 0}, {"Coins +500", CoinType1, 500}, {"Coins +5000", CoinType1, 5500},
                       {"Energy to 0", Power, 0},    {"Energy +1", Power, 1},        {"Energy +1", Power, 2},
                       {"Energy -1", Power, 1}};
    for (const TestGame::Options& options : {onTheMap(5), inAKitchen()}) {
        TestGame game(options);
        if (options.level.empty())
            TestIsland{game};
        else
            TestLevel{game};
        EnergyMan::getInstance()->setUnlimitedEnergy(600);
        for (const auto& c : cases) {
            TestCheats(game).tap(c.row);
            game.advance(options.level.empty() ? 2 : 0.1);
            EXPECT_EQ(balance(c.type), c.balance) << c.row << options.level;
        }
        EXPECT_FALSE(EnergyMan::getInstance()->isUnlimitedEnergy());
    }
}

TEST(CheatSystem, UnlocksBoostsAndRestaurantsAndSetsTheClocks) {
    using enum BoostType;
    TestGame game(onTheMap(2));
    TestIsland island(game);
    TestCheats cheats(game);
    const auto boosts = BoostsMan::getInstance();
    cheats.tap("Unlock all boosts");
    for (const BoostType type : {DOUBLE_PROFIT, SUPER_COOK, INSTANT_COOK, COMBO_DELAY, AUTO_SERVE, PUDDING}) {
        EXPECT_TRUE(boosts->isUnlockBoost(type)) << int(type);
        EXPECT_TRUE(GuiderMan::getInstance()->isFinished(BoostGuider::getBoostGuiderStep(type)));
        EXPECT_EQ(storage().GetBoostDataCount(type), 5);
    }
    cheats.tap("30 second chances");
    cheats.tap("30 second chances");
    EXPECT_EQ(storage().GetBoostDataCount(SECOND_CHANCE), 30);
    cheats.tap("Clear boosts");
    for (const BoostType type : {SUPER_COOK, SECOND_CHANCE, PUDDING})
        EXPECT_EQ(storage().GetBoostDataCount(type) + boosts->getBoostConfig(type)->GetUICount(), 0);

    int number = 0;
    for (const char* map : {"5", "1", "4", "2"}) {
        cheats.tap(engine::concat("Unlock restaurant ", ++number));
        EXPECT_TRUE(isWholeMarketAt(map, 2)) << map;
    }
    EXPECT_FALSE(TestCheats::has("Kitchen to level 0"));

    for (const int speed : {2, 5, 10, 1}) {
        cheats.tap(speed == 1 ? "Normal speed" : engine::concat("Speed x", speed));
        EXPECT_EQ(engine::clock().scale, speed);
    }
    for (const bool enables : {!TimeSettingAsset::EnableServerTime(), TimeSettingAsset::EnableServerTime()}) {
        cheats.tap(enables ? "Server time on (restart)" : "Server time off (restart)");
        EXPECT_EQ(TimeSettingAsset::EnableServerTime(), enables);
        game.tap("frame/close");
        game.advance(1);
    }
}

TEST(CheatSystem, InAKitchenSetsItsUpgradesAndLeavesThePiggyBankAlone) {
    TestGame game(inAKitchen());
    TestLevel level(game);
    TestCheats cheats(game);
    for (const int upgrade : {2, 1, 0}) {
        cheats.tap(engine::concat("Kitchen to level ", upgrade));
        EXPECT_TRUE(isWholeMarketAt("5", upgrade));
    }
    const int gems = PiggyBankMan::getInstance()->getStoredGems();
    for (const char* row : {"Open piggy bank", "Piggy bank +30", "Collection +20", "Marathon +4"}) cheats.tap(row);
    EXPECT_EQ(PiggyBankMan::getInstance()->getStoredGems(), gems);
}

TEST(CheatSystem, FillsThePiggyBankFinishesTheTasksAndShowsBothUpdatePopups) {
    TestGame game(onTheMap(30));
    TestIsland island(game);
    TestCheats cheats(game);
    const auto bank = PiggyBankMan::getInstance();
    engine::clock().advance(double(bank->getProgressingTimeLeft() + 5));
    island.closePopups();
    ASSERT_FALSE(bank->isProgressing());
    cheats.tap("Open piggy bank");
    EXPECT_TRUE(bank->isProgressing());
    const int gems = bank->getStoredGems();
    cheats.tap("Piggy bank +30");
    EXPECT_EQ(bank->getStoredGems(), gems + 30);

    cheats.tap("Finish daily tasks");
    for (int slot = 0; slot < 4; ++slot) EXPECT_TRUE(NewDailyTaskMan::getInstance()->canClaimTask(slot));

    for (const bool isForced : {true, false}) {
        cheats.tap(isForced ? "Forced update" : "Optional update");
        cheats.waitFor("PopupUpdateTips");
        const auto tips = engine::findFirst<PopupWindow::PopupUpdateTips>();
        EXPECT_NE(tips->btnLater->activeSelf(), isForced);
        game.back();
        game.advance(1);
        EXPECT_FALSE(tips);
        game.tap("frame/continue");  // the page has heard the key too, and asks whether to quit
        game.advance(1);
    }
}

TEST(CheatSystem, AddsToTheRunningCollection) {
    TestGame game(onTheMap(30));
    TestIsland island(game);
    TestEvents::start(game, ActivityId::COMMON_COLLECTION, 7);
    island.closePopups();
    TestCheats(game).tap("Collection +20");
    const auto collection =
        ActivityMan::getInstance()->getActivity<CommonCollectionActivity>(ActivityId::COMMON_COLLECTION);
    ASSERT_TRUE(collection);
    EXPECT_EQ(collection->getData().getCollectionItemCount(), 20);
}

TEST(CheatSystem, MovesTheMarathonOnButLeavesItsLastWinToTheTester) {
    TestGame game(onTheMap(30));
    TestIsland island(game);
    TestEvents::start(game, ActivityId::MARATHON, 1);
    island.closePopups();
    const auto marathon = MarathonActivity::find();
    ASSERT_TRUE(marathon);
    TestCheats cheats(game);
    cheats.tap("Marathon +4");
    EXPECT_EQ(marathon->passed, 4);
    for (int taps = 0; taps < 5; ++taps) cheats.tap("Marathon +4");
    island.enterAgain();  // reads the save anew
    EXPECT_EQ(MarathonActivity::find()->passed, marathon->getLength() - 1);
}

TEST(CheatSystem, ClearsTheGameDataAndQuits) {
    TestGame game(onTheMap(5));
    TestIsland island(game);
    TestCheats(game).tap("Clear game data");
    EXPECT_TRUE(game.engine().app().hasQuit());
    game.restart();
    EXPECT_FALSE(LevelHelper::isLevelPass("5011"));
}

TEST(CheatSystem, QuitsOnlyWhenASlowServerHasTheEmptySave) {
    TestCloud cloud;
    TestGame game({.page = "Main", .prepare = cloud.connecting(onTheMap(5).prepare)});
    TestIsland island(game);
    TestAccount(game).signIn();
    island.closePopups();
    const int uploads = cloud.uploads();
    ASSERT_NE(cloud.held().find("mapUpgradeData"), std::string::npos);

    TestCheats cheats(game);
    cheats.open();
    engine::web().isSteady = false;  // the frames no longer wait for answers
    cloud.services.script([](const auto&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return std::nullopt;
    });
    cheats.tap("Clear data and cloud save");
    EXPECT_FALSE(game.engine().app().hasQuit());
    for (int tries = 0; tries < 1000 && !game.engine().app().hasQuit(); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        game.step();
    }
    EXPECT_TRUE(game.engine().app().hasQuit());
    EXPECT_EQ(cloud.uploads(), uploads + 1);

    game.restart(cloud.connecting());
    EXPECT_EQ(cloud.held().find("mapUpgradeData"), std::string::npos);
    EXPECT_FALSE(NetworkManager::getInstance()->IsLogin(ZRAuthLoginPlatform::FaceBook));
    EXPECT_FALSE(LevelHelper::isLevelPass("5011"));
}

TEST(CheatSystem, LoadMainEndsWithTheMapInPlaceOfTheKitchen) {
    TestGame game(inAKitchen());
    TestLevel level(game);
    const ObjectRef kitchen = engine::find("GameUI");
    SessionMan::getInstance()->startRoutine(CheatSystem::LoadMain());  // an owner that outlives the page
    game.until([] { return TestGame::page() == "Main"; }, 10);
    EXPECT_FALSE(kitchen);
}

TEST(CheatAchievementSystem, AddsProgressAndRefusesWhatIsNoSensibleNumber) {
    TestGame game(onTheMap(20));
    TestIsland island(game);
    TestCheats cheats(game);
    cheats.tap("Achievement progress");
    cheats.waitFor("CheatAchievementSystem");
    const auto& [id, achievement] = *AchievementMan::getInstance()->cfg.achievements.begin();
    const int before = achievement.achievementProgress;
    cheats.type("id", id);
    for (const char* progress : {"", "x", "2147483647", "3"}) {
        cheats.type("progress", progress);
        game.tap("frame/button");
    }
    EXPECT_EQ(achievement.achievementProgress, before + 3);
    EXPECT_EQ(errorBoxes(game), 3);
}

TEST(AutoJumpPop, RefusesWhatIsNoNumber) {
    TestGame game(onTheMap(2));
    TestIsland island(game);
    TestCheats cheats(game);
    cheats.tap("free Jump");
    cheats.waitFor("AutoJumpPop");
    const std::pair<const char*, const char*> cases[] = {{"ten", "1"}, {"99999999999", "1"}, {"20", "all"}};
    int refused = 0;
    for (const auto& [level, stars] : cases) {
        cheats.type("displayid", level);
        cheats.type("sublevel", stars);
        game.tap("frame/jump");
        ASSERT_EQ(errorBoxes(game), ++refused) << level << " with " << stars;
    }
    EXPECT_FALSE(LevelHelper::isLevelPass("5031"));
    EXPECT_TRUE(TestGame::isOpen("AutoJumpPop"));
    EXPECT_EQ(storage().maxUnlockRoundId, 0);
}

TEST(PopupUUID, ShowsTheDeviceId) {
    TestGame game(onTheMap(2));
    TestIsland island(game);
    engine::device().id = "phone-7";
    TestCheats(game).tap("Device id");
    EXPECT_EQ(engine::findFirst<PopupUUID>()->InputUUID->text(), "phone-7");
}

TEST(PopupGotoLevelInput, EntersAnyLevelForNoEnergyAlsoFromAKitchen) {
    TestGame game(onTheMap(2));
    TestIsland island(game);
    TestCheats cheats(game);
    const auto goTo = [&](const char* label, int levelId) {
        cheats.tap("Go to level");
        cheats.waitFor("PopupGotoLevelInput");
        cheats.choose("from", label);
        game.tap("frame/start");
        game.advance(1);
        TestLevel level(game);
        EXPECT_EQ(GameMan::getInstance()->levelId, levelId);
    };
    goTo("42-2", 4022);
    EXPECT_EQ(balance(CoinType::Power), 5);
    cheats.tap("Energy to 0");
    goTo("16-1", 1011);
    TestLevel(game).win();
}

TEST(PopupAutoLevelInput, RemembersItsSwitchRefusesABackwardRangeAndStartsTheRobots) {
    TestGame game(onTheMap(5));
    TestIsland island(game);
    TestCheats cheats(game);
    PopupWindow::PopupWindowFactory::Create<PopupAutoLevelInput>()->Show();
    cheats.waitFor("PopupAutoLevelInput");
    game.tap("frame/oneByOne");
    EXPECT_EQ(PlayerPrefsEx::GetInt("IsAutoPlayLevelOneByOne", 1), 0) << "it was on";

    const auto driver = AutoplayLevelsMan::getInstance();
    cheats.choose("from", "16-1");
    cheats.choose("to", "15-3");  // the higher level id
    game.tap("frame/start");
    EXPECT_EQ(errorBoxes(game), 1);
    EXPECT_FALSE(driver->bStarted);

    cheats.choose("from", "2-1");
    game.tap("frame/start");
    TestLevel level(game);
    EXPECT_EQ(GameMan::getInstance()->levelId, 5021);
    EXPECT_EQ(driver->endLevelId, 5153);
}

}
}
