#include "game/levelentry/begin/level_begin_controller.h"

#include "game/config/config.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/levelentry/begin/boost_num_controller.h"
#include "game/levelentry/begin/level_begin_stars_controller.h"
#include "game/levelentry/begin/level_begin_target_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using namespace test_offers;
using enum BoostType;

namespace {

Ref<BoostsMan> boosts() { return BoostsMan::getInstance(); }
int energy() { return EnergyMan::getInstance()->getEnergy(); }

/// The main page of a player who has come as far as a level, with nothing open.
struct BeforeLevel : TestGame {
    TestIsland island{*this};
    Ref<LevelBeginController> popup;

    explicit BeforeLevel(int reached) : BeforeLevel(TestLevel::reach(reached)) {}
    explicit BeforeLevel(std::function<void()> save) : TestGame({.page = "Main", .prepare = std::move(save)}) {}
    void closeAll() { island.closePopups(); }
    void open(int levelId, engine::Seconds wait = 1.2) {
        const auto level = IslandMan::getInstance()->getLevelConfig(levelId);
        popup = LevelBeginController::createAndPop(nullptr, false);
        popup->initWithLevelConfig(level, 0, level->getMapDataConfig());
        advance(wait);
    }
    void tapBoost(BoostType type) { engine().tap(popup->findBoostButton(type)->object()); }
    BoostNumController& badge(BoostType type) { return *popup->findBoostButton(type)->ndNum; }
    void waitForKitchen() {
        until([] { return page() == "P001_Chef"; }, 15);
        TestLevel{*this};
    }
};

}

TEST(LevelBeginController, StartSpendsEnergyAndChosenBoostsOnceWhateverFollowsTheTap) {
    BeforeLevel game(TestLevel::reachWithBoosts(5152));
    for (const BoostType type : {SUPER_COOK, INSTANT_COOK, COMBO_DELAY}) setBoosts(type, 2);
    makeUnlimited(AUTO_SERVE, 600);
    game.open(5152, 0.7);
    EXPECT_FALSE(LevelBeginController::createAndPop(nullptr, true)) << "one at a time";
    game.tapBoost(SUPER_COOK);
    game.tapBoost(COMBO_DELAY);
    game.tap("frame/start");
    game.advance(1);
    ASSERT_EQ(boosts()->getBoostCount(SUPER_COOK), 2) << "too early for Start";

    const int before = energy();
    game.tap("frame/start");
    engine::click(game.popup->StartBtn);
    game.back();
    game.waitForKitchen();
    EXPECT_EQ(energy(), before - 1);
    for (const BoostType type : {SUPER_COOK, COMBO_DELAY}) EXPECT_EQ(boosts()->getBoostCount(type), 1);
    EXPECT_EQ(boosts()->getBoostCount(INSTANT_COOK), 2);
    for (const BoostType type : {SUPER_COOK, COMBO_DELAY, AUTO_SERVE}) EXPECT_TRUE(boosts()->isBoostInUse(type));
    EXPECT_EQ(GameMan::getInstance()->levelId, 5152);
}

TEST(LevelBeginController, WithoutEnergyNothingIsSpentAndClosingDropsTheChoice) {
    BeforeLevel game(TestLevel::reachWithBoosts(5152));
    setBoosts(SUPER_COOK, 1);
    EnergyMan::getInstance()->decEnergy(energy());
    game.open(5152);
    game.tapBoost(SUPER_COOK);
    game.tap("frame/start");
    game.until([&] { return game.isOpen("PopupPower"); }, 1);
    EXPECT_TRUE(boosts()->isBoostInUse(SUPER_COOK));
    game.closeAll();
    EXPECT_FALSE(game.popup);
    EXPECT_FALSE(boosts()->isBoostInUse(SUPER_COOK));
    EXPECT_EQ(boosts()->getBoostCount(SUPER_COOK), 1);
    EXPECT_EQ(game.page(), "Main");
    game.expectIdle();
}

TEST(LevelBeginController, TheKindOfLevelDecidesTheFrameWhoseCloseButtonTheBackKeyFinds) {
    BeforeLevel game(5082);
    storage().reunlockLevelIds = {"5033"};
    const struct {
        int level;
        BeginFrame LevelBeginController::*frame;
        bool hard, stars;
    } cases[] = {{5081, &LevelBeginController::normalFrame, false, true},
                 {5073, &LevelBeginController::purpleFrame, true, true},
                 {5033, &LevelBeginController::pinkkFrame, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        game.open(c.level);
        const BeginFrame& frame = *game.popup.*c.frame;
        EXPECT_TRUE(frame.close->isActive());
        EXPECT_EQ(frame.title->text(),
                  IslandMan::getInstance()->getLevelFullDisplayName(game.popup->levelConfig.get()));
        EXPECT_EQ(game.popup->ndHardMark->isActive(), c.hard);
        EXPECT_EQ(game.popup->_LevelBeginStarsController->ndStarParent->isActive(), c.stars);
        game.back();
        game.until([&] { return !game.popup; }, 1);
    }
}

TEST(LevelBeginController, ANewPlayerSeesNeitherMarketNorDeveloperButtons) {
    BeforeLevel game(5011);
    game.open(5011);
    EXPECT_FALSE(game.popup->UpgradeBtn->isActive());
    EXPECT_EQ(game.popup->StartBtn->localPosition().x, 0);
    EXPECT_FALSE(game.popup->jumpBtn->isActive() || game.popup->StartBtnTest->isActive());
    game.closeAll();

    *Config::s_isOpenCheatSystem = true;
    game.open(5011);
    const int gems = GameDataManager::GetCoinNumber(CoinType::Diamond);
    game.tap("frame/win");
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems + 5);
    game.advance(3);
    EXPECT_TRUE(storage().getMapUpgradeData("5", true)->isLevelPass("5011"));
    game.closeAll();
    game.expectIdle();
}

TEST(LevelBeginController, TheEnergyForAutoplayComesOnTopOfAGrantNotYetShown) {
    BeforeLevel game(TestLevel::reachWithBoosts(5152));
    *Config::s_isOpenCheatSystem = true;
    EnergyMan::getInstance()->decEnergy(energy());
    EnergyMan::getInstance()->addEnergyActual(2);
    game.open(5152);
    game.tap("frame/autoplay");
    GameMan::getInstance()->setRobot2Open(false);  // a robot sees no end to its energy
    EXPECT_EQ(energy(), 1);
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Power), 3);
}

TEST(LevelBeginController, TheHintLeadsToTheMarketAndTheChoiceOutlastsTheVisit) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(9)});
    TestIsland island(game);
    setBoosts(SUPER_COOK, 1);
    island.tapSlot(9);
    island.waitFor("LevelBeginController");
    game.advance(1);
    const auto popup = engine::findFirst<LevelBeginController>();
    game.engine().tap(popup->ndSuperCook->object());
    game.engine().tap(popup->time2upgrade);
    island.waitFor("MarketUIView");
    game.back();
    game.advance(1);
    EXPECT_TRUE(game.isOpen("LevelBeginController") && game.isIdle());
    EXPECT_TRUE(boosts()->isBoostInUse(SUPER_COOK));
}

TEST(LevelBeginController, AStartAfterARefillInAnIdleKitchenPaysForItsBoosts) {
    const auto withoutEnergy = [] {
        TestLevel::reach(5152)();
        EnergyMan::getInstance()->costEnergy(storage().energy);
        test_offers::setGems(30);
    };
    TestGame game({.level = "5152", .prepare = withoutEnergy});
    game.advance(2);
    ASSERT_FALSE(GameMan::getInstance()->fsm);
    setBoosts(SUPER_COOK, 2);
    game.tap("frame/energy/gems/refill");
    game.advance(3);
    const auto popup = engine::findFirst<LevelBeginController>();
    engine::click(popup->ndSuperCook->object());
    engine::click(popup->StartBtn);
    game.until([] { return GameMan::getInstance()->fsm != nullptr; }, 15);
    EXPECT_TRUE(boosts()->isBoostInUse(SUPER_COOK));
    EXPECT_EQ(boosts()->getBoostCount(SUPER_COOK), 1);
    EXPECT_EQ(energy(), 4);
}

TEST(LevelBeginController, AdviceComesOnceForEachFailure) {
    BeforeLevel game(TestLevel::reachWithBoosts(5152));
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::fail;
    GameWorld::getInstance()->LastEnterLevel(IslandMan::getInstance()->getLevelConfig(5152));
    for (const bool advised : {true, false}) {
        const size_t guides = engine::findAll<UserGuidPopup>(true).size();
        game.open(5152);
        EXPECT_EQ(engine::findAll<UserGuidPopup>(true).size() > guides, advised);
        game.expectIdle();
        game.closeAll();
    }
}

TEST(BoostController, ATapExplainsALockTogglesWhatIsOwnedAndSellsWhatIsNot) {
    BeforeLevel game(5141);
    setBoosts(SUPER_COOK, 1);
    setBoosts(INSTANT_COOK, 0);
    setBoosts(COMBO_DELAY, 1);
    game.open(5141);

    game.tapBoost(COMBO_DELAY);
    EXPECT_FALSE(boosts()->isBoostInUse(COMBO_DELAY));
    EXPECT_EQ(game.popup->_unlocktip->getInChildren<engine::Text>()->text(), "Opens after level 27-1");

    for (const bool chosen : {true, false}) {
        game.tapBoost(SUPER_COOK);
        game.advance(0.5);
        EXPECT_EQ(boosts()->isBoostInUse(SUPER_COOK), chosen);
        EXPECT_EQ(game.badge(SUPER_COOK).ndSelect->isActive(), chosen);
        EXPECT_EQ(bool(game.popup->object()->findDeep("fire")), chosen);
    }

    game.tapBoost(INSTANT_COOK);
    game.until([&] { return game.isOpen("BuyBoostTip"); }, 1);
    EXPECT_FALSE(boosts()->isBoostInUse(INSTANT_COOK));
    for (int purchases = 0; purchases < 2; ++purchases) {
        boosts()->addBoost(INSTANT_COOK, 3);
        EXPECT_TRUE(boosts()->isBoostInUse(INSTANT_COOK));
    }
}

TEST(BoostController, AnUnlimitedBoostChoosesItselfUntilItsTimeEnds) {
    BeforeLevel game(TestLevel::reachWithBoosts(5152));
    makeUnlimited(SUPER_COOK, 5);
    makeUnlimited(DOUBLE_PROFIT, 600);
    setBoosts(SUPER_COOK, 2);
    game.open(5152, 0.5);
    game.tapBoost(DOUBLE_PROFIT);
    game.advance(1);
    EXPECT_TRUE(boosts()->isBoostInUse(SUPER_COOK));
    EXPECT_TRUE(boosts()->isBoostInUse(DOUBLE_PROFIT)) << "the player was quicker";

    game.advance(6);
    EXPECT_FALSE(boosts()->isBoostInUse(SUPER_COOK)) << "or Start would take an owned one";
    EXPECT_TRUE(game.badge(SUPER_COOK).lbBoostCount->object()->isActive());
}

TEST(LevelBeginTargetController, ShowsGoalLimitAndRuleAndExplainsThemOnATap) {
    BeforeLevel game(5023);
    const struct {
        int level;
        const char *goal, *limit, *limitTip;
        bool timed, rule;
    } cases[] = {{5022, "150", "60s", "You have 60 seconds", true, false},
                 {5023, "8", "8", "8 customers will come", false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        game.open(c.level);
        const auto panel = game.popup->levelBeginTargetController;
        const auto tip = game.popup->conditionTip;
        EXPECT_EQ(panel->lbTargetScore->text(), c.goal);
        EXPECT_EQ(panel->lbCount->text(), c.limit);
        EXPECT_EQ(panel->spFailType->isActive(), c.rule);
        const ObjectRef limit = c.timed ? panel->spTime : panel->spCustomer;
        game.engine().tap(limit);
        EXPECT_EQ(tip->getInChildren<engine::Text>()->text(), c.limitTip);
        game.engine().tap(limit);
        EXPECT_FALSE(tip->object()->isActive());
        for (int again = 0; again < 2; ++again) {
            game.engine().tap(panel->spPass);
            EXPECT_TRUE(tip->object()->isActive()) << "also after it has gone by itself";
            game.advance(2);
            EXPECT_FALSE(tip->object()->isActive());
        }
        game.closeAll();
    }
}

TEST(LevelBeginStarsController, LightsPassedStarsLetsTheNextBreatheAndMarksWhatIsLeft) {
    BeforeLevel game(5111);
    const auto look = [&](int level) {
        game.open(level, 0.6);
        const auto stars = game.popup->_LevelBeginStarsController;
        std::string seen;
        for (size_t i = 0; i < 3; ++i) {
            const ObjectRef star = stars->spStarYellow[i];
            seen += !star->isActive() ? "-" : star->get<engine::Image>()->color().a < 1 ? "~" : "*";
            if (stars->spLeft[i]->isActive()) seen += "k";
        }
        game.closeAll();
        return seen;
    };
    EXPECT_EQ(look(5103), "***");
    EXPECT_EQ(look(5111), "~-k-");
    storage().setLevelResultForMapUpgradeData("5", 5111, true);
    EXPECT_EQ(look(5112), "*~k-");

    game.open(5112, 0.6);
    const auto stars = game.popup->_LevelBeginStarsController;
    for (auto* marks : {&stars->spLeft, &stars->spRight}) {
        const auto whole = std::exchange(*marks, {});  // as a damaged template has it
        EXPECT_THROW(stars->initWith(*IslandMan::getInstance()->getLevelConfig(5112)), std::out_of_range);
        *marks = whole;
    }
}

TEST(FontMovingTipsController, ShowsItsTextAndRemovesItself) {
    BeforeLevel game(5011);
    const ObjectRef tip = Util::addMoveTips("Not yet", 1, {});
    EXPECT_EQ(tip->getInChildren<engine::Text>()->text(), "Not yet");
    game.advance(2);
    EXPECT_FALSE(tip);
}
