#include <gtest/gtest.h>

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/level/states/game_fsm_config.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/achievements/achievement_notice.h"
#include "game/retention/achievements/pop_achievement.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

namespace zr {
namespace {

using enum EAchievementType;

constexpr int kSuperCook = 1, kComboOf3 = 3, kComboOf5 = 4, kGuests = 5, kDaysInARow = 6, kBurgers = 7, kColas = 8;

Ref<AchievementMan> manager() { return AchievementMan::getInstance(); }
Achievement& byId(int id) { return *manager()->cfg.achievements.find(engine::toText(id)); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }

struct OnMap : TestGame {
    TestIsland island{*this};
    TestGifts gifts{*this};
    explicit OnMap(int slots = 6) : TestGame({.page = "Main", .prepare = TestIsland::wonUpTo(slots)}) {}

    std::vector<int> idsInList() {
        std::vector<int> ids;
        for (const engine::Any& data : engine::findFirst<engine::RecyclingList>()->data())
            ids.push_back(Util::toId(static_cast<ListItemData&>(*data.get<ScrollItemDataPtr>()).id));
        return ids;
    }
    Ref<AchievementItem> scrollTo(int id) {
        const auto ids = idsInList();
        const int index = int(std::ranges::find(ids, id) - ids.begin());
        const auto list = engine::findFirst<engine::RecyclingList>();
        list->scrollTo(index);
        advance(0.6);
        return engine::as<AchievementItem>(list->shown(index));
    }
};

TEST(AchievementMan, AClaimCarriesTheSurplusOverButNeverLowersDaysInARow) {
    OnMap game;
    const struct {
        int id, progress, left;
    } cases[] = {{kGuests, 25, 15}, {kDaysInARow, 12, 12}};
    for (const auto& c : cases) {
        Achievement& achievement = byId(c.id);
        std::ranges::copy(std::array{10, 20, 30}, achievement.targets.begin());
        manager()->setAchievementProgress(achievement.type, {}, {}, c.progress);
        manager()->claimReward(engine::toText(c.id));
        manager()->claimReward(engine::toText(c.id));
        EXPECT_EQ(achievement.currentStar, 1);
        EXPECT_EQ(achievement.achievementProgress, c.left);
        EXPECT_FALSE(manager()->hasCompletedAchievement());
    }
    manager()->addAchievementProgress(SERVE_CUSTOMER, {}, {}, 5);
    EXPECT_TRUE(byId(kGuests).isAchieved());
    EXPECT_TRUE((*CommonUI::Instance)->spNewAchievement->activeSelf());
}

TEST(AchievementMan, FindsTheAchievementByTypeAndQualifier) {
    TestGame game("Main");
    const struct {
        EAchievementType type;
        engine::Any qualifier;
        int id;
    } cases[] = {{COMBO, 5, kComboOf5}, {COMBO, {}, kComboOf3},
                 {COMBO, 4, 0},         {COMBO, "5", 0},
                 {DISH_SENT, {}, 0},    {USE_ITEM, BoostType::SUPER_COOK, kSuperCook},
                 {DISH_SENT, "bun", 0}, {DISH_SENT, "burger_deluxe", kBurgers},
                 {MAP_CLEARED, {}, 0},  {DISH_SENT, "burger,burger_deluxe", kBurgers}};
    for (const auto& c : cases) {
        const Achievement* found = manager()->getAchievement(c.type, c.qualifier);
        EXPECT_EQ(found ? found->id : 0, c.id) << "row " << &c - cases;
    }
}

TEST(Achievement, ReportsTheFirstStarThatALifetimeSumPasses) {
    Achievement achievement;
    achievement.targets = {10, 20, 30, 1000};
    const std::array<int, 3> cases[] = {{0, 9, 0}, {9, 1, 1}, {10, 10, 0}, {29, 1, 2}, {0, 60, 1}, {59, 1, 3}};
    for (const auto [sum, delta, star] : cases) EXPECT_EQ(achievement.starCrossed(sum, delta), star) << sum;
    achievement.type = PLAY_FOR_N_DAYS;
    EXPECT_EQ(achievement.starCrossed(19, 1), 2);
}

TEST(AchievementMan, TheKitchenAndBoostsCountBeforeTheListIsUnlockedButDaysInARowDoNot) {
    TestGame game({.level = "5011"});
    TestLevel(game).win();
    test_offers::setBoosts(BoostType::SUPER_COOK, 1);
    BoostsMan::getInstance()->checkAndUseBoost(BoostType::SUPER_COOK);
    manager()->setAchievementProgress(PLAY_FOR_N_DAYS, {}, {}, 5);
    game.restart();
    EXPECT_GT(byId(kGuests).achievementProgress, 0);
    EXPECT_EQ(byId(kBurgers).achievementProgress, byId(kGuests).achievementProgress);
    EXPECT_EQ(byId(kColas).achievementProgress, 0);
    EXPECT_EQ(byId(kSuperCook).achievementProgress, 1);
    EXPECT_EQ(byId(kDaysInARow).achievementProgress, 0);
}

/// A level ends when its target is met, so nobody serves all of its guests.
TEST(AchievementMan, OneWinOfEachLevelBringsEnoughForAllStars) {
    constexpr double kServed = 0.6;
    TestGame game("Main");
    std::map<int, int> offered;  // by achievement
    const auto count = [&](EAchievementType type, const engine::Any& qualifier, int times = 1) {
        if (const Achievement* achievement = manager()->getAchievement(type, qualifier))
            offered[achievement->id] += times;
    };
    const auto config = ConfigMan::getInstance();
    for (const auto& [mapId, island] : config->mapIslandMap) {
        const auto map = config->loadMapDataConfig(mapId);
        for (const auto& level : map ? map->levelConfigs : decltype(map->levelConfigs)()) {
            if (level->passType() == ELevelPassType::Happy) count(LIKE_RECEIVED, {}, level->levelPassValue);
            auto timeline = TimeLineMan::getInstance()->generateAndToCustomerLevel(*level, nullptr);
            if (!timeline) timeline = config->getLevelGameConfig(level->levelId)->customerLevel;
            if (!timeline) continue;
            for (const auto& guest : timeline->customerList) {
                count(SERVE_CUSTOMER, {});
                for (const int food : guest->_timeLineConfig.foods)
                    count(DISH_SENT, map->getFoodById(engine::toText(food))->name);
            }
        }
    }
    for (const auto& [id, goal] : manager()->cfg.achievements) {
        if (goal.type != SERVE_CUSTOMER && goal.type != DISH_SENT && goal.type != LIKE_RECEIVED) continue;
        EXPECT_LE(goal.targets[0] + goal.targets[1] + goal.targets[2], offered[goal.id] * kServed) << goal.title;
    }
}

TEST(AchievementMan, CombosOfBothLengthsComeAtAnOrdinaryPace) {
    TestGame game({.level = "5121", .prepare = TestLevel::reach(5121)});
    TestLevel(game).cookUntil([] { return false; }, 1.0);
    EXPECT_GT(byId(kComboOf5).achievementProgress, 0);
    EXPECT_GE(byId(kComboOf3).achievementProgress, byId(kComboOf5).achievementProgress);
}

TEST(PopAchievement, GoFindsTheDishesOfEveryRestaurantAlsoOnTheOtherIsland) {
    OnMap game(123);
    for (const auto& [id, goal] : manager()->cfg.achievements) {
        if (goal.type != DISH_SENT) continue;
        SCOPED_TRACE(goal.title);
        game.gifts.openAchievements();
        game.engine().tap(game.scrollTo(goal.id)->goBtn);
        game.until([&] { return game.isOpen("LevelBeginController"); }, 15);
        EXPECT_EQ(Util::convertToMapId(engine::findFirst<LevelBeginController>()->levelId), goal.arg3);
        game.island.closePopups();
    }
}

TEST(PopAchievement, ListsWhatWaitsFirstAndWhatIsCompleteLastAndNoUnknownBoost) {
    OnMap game;
    GuiderMan::getInstance()->saveStep(GuiderStep::GET_ACHIEVEMENT);
    game.gifts.setStar(kComboOf3, 3, 0);
    game.gifts.setStar(kColas, 0, 5000);
    game.gifts.setStar(kGuests, 2, 5000);
    game.gifts.openAchievements();
    const std::vector<int> ids = game.idsInList();
    EXPECT_EQ(std::vector(ids.begin(), ids.begin() + 3), (std::vector{kGuests, kColas, kComboOf5}));
    EXPECT_EQ(ids.back(), kComboOf3);
    EXPECT_EQ(std::ranges::count(ids, kSuperCook), 0);

    const auto row = game.gifts.rows().front();
    game.engine().tap(row->getBtn);
    game.advance(1);
    EXPECT_EQ(row->state, AwardItemsState::GotAll);
    EXPECT_EQ(row->cup->spriteName(), "gold_trophy");
    EXPECT_EQ(row->starList[2]->spriteName(), "get_star");
}

TEST(PopAchievement, AStarPaysOnceDespiteTwoTapsTheBackKeyAndAKill) {
    OnMap game;
    GuiderMan::getInstance()->saveStep(GuiderStep::GET_ACHIEVEMENT);
    game.gifts.setStar(kGuests, 0, 5000);  // enough for the next star too
    const int gemsAfter = gems() + byId(kGuests).gems(), coinsAfter = coins() + byId(kGuests).coins();
    game.gifts.openAchievements();
    game.engine().tap(game.gifts.rows().front()->getBtn);
    game.engine().tap(game.gifts.rows().front()->getBtn);
    game.back();
    game.advance(3);
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gemsAfter);
    EXPECT_LT(GameDataManager::GetCoinNumber(CoinType::CoinType1), coinsAfter) << "the next arrival shows them";
    EXPECT_FALSE((*CurrencyUi::Instance)->isLeft);
    game.kill();
    EXPECT_EQ(gems(), gemsAfter);
    EXPECT_EQ(coins(), coinsAfter);
    EXPECT_EQ(byId(kGuests).currentStar, 1);
}

TEST(AchievementMan, TheGemCounterLeavesAlsoWhenAPageSwitchEndedAnEarlierFlight) {
    OnMap game;
    GuiderMan::getInstance()->saveStep(GuiderStep::GET_ACHIEVEMENT);
    game.gifts.setStar(kGuests, 0, 5000);
    manager()->claimReward(engine::toText(kGuests));
    game.island.enterAgain();
    game.island.closePopups();  // the coins of the star among them
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::CoinType1), coins());
    manager()->claimReward(engine::toText(kGuests));
    game.advance(5);
    EXPECT_EQ(manager()->cfg.flyIndex, 0);
    EXPECT_FALSE((*CurrencyUi::Instance)->isLeft);
}

TEST(PopAchievement, TheFirstClaimIsGuidedAndCannotBeSkipped) {
    OnMap game;
    game.gifts.setStar(kGuests, 0, 5000);
    game.gifts.openAchievements();
    game.advance(1);
    game.back();
    game.tap("frame/Close");
    game.advance(1);
    ASSERT_TRUE(game.isOpen("PopAchievement"));
    game.engine().tap(game.gifts.rows().front()->getBtn);
    game.advance(2);
    EXPECT_EQ(byId(kGuests).currentStar, 1);
    game.back();
    game.advance(1);
    EXPECT_EQ(game.gifts.claimAchievements(), 2);
}

TEST(PopAchievement, GoLeadsToALevelOrTellsThatTheDishIsLocked) {
    for (const int id : {kGuests, kBurgers}) {
        OnMap game;
        game.gifts.openAchievements();
        game.engine().tap(game.scrollTo(id)->goBtn);
        game.island.waitFor("LevelBeginController");
        EXPECT_FALSE(manager()->pController);
    }
    OnMap game;
    byId(kColas).arg3 = 4;
    game.gifts.openAchievements();
    game.engine().tap(game.scrollTo(kColas)->goBtn);
    const ObjectRef tip = manager()->pController->tipObjs.at(0);
    ASSERT_TRUE(tip);
    game.back();
    game.advance(0.4);
    EXPECT_FALSE(tip);
}

TEST(AchievementNotice, AnnouncesANewOneOnceAndLetsTheArrivalGoOn) {
    for (const bool isTapped : {false, true}) {
        OnMap game;
        game.advance(1);
        const float barY = (*CurrencyUi::Instance)->object()->position().y;
        manager()->addAchievementProgress(SERVE_CUSTOMER, {}, {}, 5000);
        game.island.page().runChain({{"toast", [](auto&) { TestIsland::island().checkAchievement(); }},
                                     {"end", [](auto&) { dispatch<ISLAND_CHECK_NEXT>(); }}});
        game.island.waitFor("AchievementNotice");
        const auto toast = engine::findFirst<AchievementNotice>();
        EXPECT_EQ(toast->lblContent->text(), "Good host");
        game.engine().tap(toast->mask);
        game.back();
        game.advance(1);
        ASSERT_TRUE(game.isOpen("AchievementNotice")) << "too early for a tap";
        EXPECT_EQ((*CurrencyUi::Instance)->object()->position().y, barY) << "it stays with the rest of the HUD";
        if (isTapped) game.engine().tap(toast->mask);
        game.until([&] { return game.island.page().isChainFinished(); }, isTapped ? 0.6 : 3);
        EXPECT_TRUE(PBase::IsSceneTouchEable());
        EXPECT_FALSE(manager()->checkAndShowAchievementToast());
    }
}

}
}
