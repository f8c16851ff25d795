#include "game/ui/hud/common_ui.h"

#include "game/config/tables/activities.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/test_features.h"

namespace {
using namespace engine;
using namespace zr;

struct CommonUITest : testing::Test {
    explicit CommonUITest(std::function<void()> prepare = {})
        : whole({.page = "Main", .prepare = std::move(prepare)}) {}
    TestGame whole;
    TestEngine& game = whole.engine();
    void SetUp() override { game.advance(1); }
    static CommonUI& hud() { return **CommonUI::Instance; }
    static std::vector<std::string> icons(const Ref<Object>& column) {
        std::vector<std::string> names;
        for (const auto& icon : column->children())
            if (!icon->isDestroying() && icon->activeSelf()) names.push_back(icon->name());
        return names;
    }
    using Names = std::vector<std::string>;
};

/// Achievements and adverts are open.
struct LaterHud : CommonUITest {
    LaterHud()
        : CommonUITest([] {
              TestLevel::reach(5071)();
              TestIsland::finishMapLessons();
          }) {}
};

TEST_F(LaterHud, IconsStandForWhatRunsNow) {
    EXPECT_EQ(icons(hud().nodeLeft), Names{});
    EXPECT_EQ(icons(hud().nodeRight), Names{"NoAdsIcon"});
    const auto bank = PiggyBankMan::getInstance();
    bank->IsPassLevel = true;
    bank->loadServerConfig({.localId = 4, .end = engine::clock().utcSeconds() + 100});
    TestOffer::add(NewSpecialOfferType::Beginner);
    const auto limited = TestOffer::add(NewSpecialOfferType::Unpaid);
    TestOffer::add(NewSpecialOfferType::BattlePass);
    for (int again = 0; again < 3; ++again) {
        dispatch<PackageRefresh>();
        EXPECT_EQ(icons(hud().nodeLeft), (Names{"BeginnerPack", "LimitedPack"}));
        EXPECT_EQ(icons(hud().nodeRight), (Names{"NoAdsIcon", "piggyBankIcon"}));
        game.advance(0.1);
    }
    EXPECT_FALSE(hud().scrollLeft->vertical) << "icons that were just replaced do not count";

    bank->_config.reset();
    limited->open = false;
    TestActivity<>::add(ActivityId::COMMON_COLLECTION, 7);
    const auto marathon = TestActivity<>::add(ActivityId::MARATHON);
    marathon->open = marathon->showsOnlyWhenOpen = false;
    TestActivity<>::add(ActivityId::BOOSTS_WIN)->open = false;
    TestActivity<>::add(99);
    dispatch<activity_show_icon>();
    EXPECT_EQ(icons(hud().nodeLeft), (Names{"BeginnerPack", "rush02", "Marathon02"}));
    EXPECT_EQ(icons(hud().nodeRight), Names{"NoAdsIcon"});
}

TEST(CommonUIOffers, StayOnTheirIslands) {
    struct Case {
        int island;
        const char* eventIsland;
        int isHoliday;
        size_t shown;
    } cases[] = {{1, "", 0, 1}, {100, "snow", 0, 0}, {100, "main", 0, 1}, {100, "", 1, 0}};
    for (const auto& c : cases) {
        TestGame game("Main");
        game.advance(1);
        IslandMan::getInstance()->setCurrentIslandID(c.island);
        const auto event = TestActivity<>::add(99);
        event->_islandId = "100";
        event->_activityIslandName = c.eventIsland;
        event->_isHoliday = c.isHoliday;
        TestOffer::add(NewSpecialOfferType::Beginner);
        dispatch<PackageRefresh>();
        EXPECT_EQ(CommonUITest::icons(CommonUITest::hud().nodeLeft).size(), c.shown) << c.island << c.eventIsland;
    }
}

TEST_F(CommonUITest, AnEventDuringTheRebuildIsHarmless) {
    TestOffer::add(NewSpecialOfferType::Beginner);
    TestActivity<>::add(97)->onIconShown = [] { dispatch<PackageRefresh>(); };
    dispatch<PackageRefresh>();
    EXPECT_EQ(icons(hud().nodeLeft).size(), 1u);
    TestActivity<>::add(98)->onIconShown = [] { throw std::runtime_error("broken icon"); };
    game.expectException("broken icon");
    engine::delay(0, [] { dispatch<PackageRefresh>(); });
    game.step();
    game.step();
    TestOffer::add(NewSpecialOfferType::Unpaid);
    dispatch<PackageRefresh>();
    EXPECT_EQ(icons(hud().nodeLeft).size(), 2u) << "a fault does not end all rebuilding";
}

TEST_F(CommonUITest, ADragOnAnIconMovesItsColumn) {
    for (int i = 0; i < 5; ++i) {
        iconInfo info{.inLeft = true, .name = "icon"};
        ASSERT_TRUE(hud().addEntranceIcon("Prefabs/CommonUI/BeginnerPack", info));
    }
    dispatch<PackageRefresh>();
    EXPECT_TRUE(hud().scrollLeft->vertical);
    game.advance(0.1);
    const float before = hud().nodeLeft->localPosition().y;
    const Vec2 start = TestEngine::Spot(hud().nodeLeft->child(2)).at;
    game.drag(start, start + Vec2(0, 150));
    game.advance(0.5);
    EXPECT_GT(hud().nodeLeft->localPosition().y, before + 100);
}

TEST_F(CommonUITest, LeavesForPopupsAndComesBackAfterTheLast) {
    const auto y = [] { return hud().Screen_TopLeft->rect()->anchoredPosition().y; };
    int& popups = *PopupWindow::PopupWindowBase::openedWindowNums;
    CommonUI::LeaveScreen(0.2f);
    game.advance(0.3);
    EXPECT_EQ(y(), 0) << "no popup is open";
    popups = 1;
    CommonUI::LeaveScreen(0.2f);
    game.advance(0.05);
    CommonUI::EnterScreen(0.15f);  // by a popup that closes below the new one
    game.advance(0.3);
    EXPECT_NEAR(y(), 200, 0.01f);
    EXPECT_NEAR(hud().currencyUi->object()->rect()->anchoredPosition().y, 100, 0.01f);
    CommonUI::EnterScreen(0.15f);
    game.advance(0.3);
    EXPECT_NEAR(y(), 200, 0.01f) << "another popup is still open";
    popups = 0;
    CommonUI::EnterScreen(0.15f);
    game.advance(0.3);
    EXPECT_NEAR(y(), 0, 0.01f);
    EXPECT_NEAR(hud().currencyUi->object()->rect()->anchoredPosition().y, -70, 0.01f);

    popups = 1;
    hud().currencyUi->SetActiveCurrency({.isCoinActive = true, .isDiamondActive = true, .isUIMove = true});
    CommonUI::LeaveScreen(0.2f, false);
    game.advance(0.5);
    EXPECT_NEAR(hud().currencyUi->object()->rect()->anchoredPosition().y, -70, 0.01f) << "the popup's bar slides in";
}

TEST_F(LaterHud, ButtonsOpenTheirPopupsOnce) {
    using PopupWindow::PopupWindowBase;
    CommonUI& hud = CommonUITest::hud();
    hud.dailyTaskBtn->setActive(true);
    hud.turnTableBtn->setActive(true);
    game.step();
    hud.ListAni(true, false);
    hud.SubPower(1);
    const std::pair<Ref<Object>, const char*> buttons[] = {
        {hud.storeBtn, "StoreMainPopupView"},
        {hud.dailyTaskBtn, "NewTaskController"},
        {hud.turnTableBtn, "TurnTableUIView"},
        {hud.achievementBtn, "PopAchievement"},
        {hud.backpackBtn, "PopupBackpack"},
        {hud.settingBtn, "PopupGameSetting"},
        {hud.nodeRight->find("NoAdsIcon"), "NoAdsMainUIController"},
        {hud.currencyUi->diamondUiCanvas->object(), "StoreMainPopupView"},
        {hud.currencyUi->powerUiCanvas->object(), "PopupPower"},
        {hud.currencyUi->powerUiCanvas->object(), "PopupPower"},
    };
    for (const auto& [button, popup] : buttons) {
        game.tap(button);
        game.advance(1);
        const auto top = PopupWindowBase::getTopWindow();
        ASSERT_TRUE(top) << popup;
        EXPECT_EQ(top->Name(), popup);
        EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 1) << popup;
        EXPECT_NEAR(hud.Screen_TopLeft->rect()->anchoredPosition().y, 200, 0.1f) << "the HUD makes room for " << popup;
        top->Hide(0);
        game.advance(1);
        EXPECT_NEAR(hud.Screen_TopLeft->rect()->anchoredPosition().y, 0, 0.1f) << popup;
        EXPECT_NEAR(hud.currencyUi->object()->rect()->anchoredPosition().y, -70, 0.1f) << popup;
    }
}

TEST_F(CommonUITest, TheListUnfoldsItsButtons) {
    const auto left = [] { return hud().boxFrame->rect()->offsetMin().x; };
    const auto arrow = [] { return hud().boxBtn->find("icon")->localAngles().z; };
    if (hud().isBoxOpen) hud().ListAni(false, false);
    EXPECT_FALSE(hud().settingBtn->isActive());
    const float towardsList = arrow();
    game.tap(hud().boxBtn);
    game.advance(0.5);
    EXPECT_TRUE(hud().isBoxOpen);
    EXPECT_NEAR(std::abs(arrow() - towardsList), 180, 0.1f);
    EXPECT_NEAR(left(), 341.5f, 0.1f) << "settings and backpack";
    EXPECT_NEAR(hud().settingBtn->localPosition().x, 204, 0.1f);
    game.advance(0.5);
    game.tap(hud().boxBtn);
    game.advance(0.5);
    EXPECT_FALSE(hud().settingBtn->isActive());
    EXPECT_NEAR(left(), 588.2f, 0.1f);
    EXPECT_NEAR(arrow(), towardsList, 0.1f);
}

TEST_F(CommonUITest, AVideoCountsForWhatWasTapped) {
    const TestAdverts adverts(whole);
    offerVideos({RewardAdPlace::MAIN_SCENE_REWARD});
    game.advance(1.1);
    hud().ClickAd();
    offerVideos({RewardAdPlace::LEAVE_UPGRADE_REWARD});
    game.advance(1.1);  // the picture changes meanwhile
    EXPECT_EQ(hud().rewardVideoImg->spriteName(), "RV01_m1");
    AdUtil::getInstance()->RewardedVideoCloseHandle(false, "");
    AdUtil::getInstance()->RewardedVideoCloseHandle(true, "done");
    EXPECT_EQ(storage().adVideoWatchCount["0"], 1);
    EXPECT_EQ(storage().adVideoWatchCount["11"], 0);
}

TEST_F(CommonUITest, ThePiggyBankStartsWhenItsPauseIsOver) {
    constexpr int kWeek = 7 * 86400, kPause = kWeek;
    const auto bank = PiggyBankMan::getInstance();
    bank->_commonActivityConfig = ActivityMan::getInstance()->findCommonConfig("", ActivityId::PIGGY_BANK_2, 4);
    TestIsland::storeWin("1051");
    bank->PiggyBankStartTime = double(engine::clock().utcSeconds() - kWeek - kPause + 10);
    hud().TestCreatePiggyBank();
    bank->IsPassLevel = true;
    game.advance(2);
    EXPECT_FALSE(bank->isProgressing());
    game.advance(11);
    EXPECT_EQ(bank->getInstanceId(), "12_beginner");
    EXPECT_EQ(icons(hud().nodeRight), Names{"piggyBankIcon"});
    game.advance(2);
    hud().TestCreatePiggyBank(true);
    EXPECT_LT(bank->getProgressingTimeLeft(), kWeek - 1) << "one at a time";
}

TEST_F(CommonUITest, BoostsFlyIntoTheBackpack) {
    constexpr BoostType boost = BoostType::INSTANT_COOK;
    const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
    ASSERT_TRUE(config);
    storage().setBoostData(boost, 2, false);
    const int shown = config->GetUICount();
    std::vector<int> arrivals;
    const auto arrived = [&](int number) { arrivals.push_back(number); };
    EXPECT_NEAR(hud().AddBoostCount(boost, 3, {}, arrived), 0.65, 1e-6);
    game.advance(1);
    EXPECT_EQ(arrivals, (std::vector{1, 2, 3}));
    EXPECT_EQ(storage().GetBoostDataCount(boost), 5);
    EXPECT_EQ(config->GetUICount(), shown + 3);
    EXPECT_FALSE(find("BoostIcon"));

    hud().AddBoostCount(boost, 1, {}, arrived, /*iconObj=*/nullptr, /*onlyAni=*/true);
    EXPECT_TRUE(hud().onlyShowBackpackBtn->isActive());
    game.advance(0.7);
    EXPECT_TRUE(hud().onlyShowBackpackBtn->isActive());
    game.advance(0.3);
    EXPECT_FALSE(hud().onlyShowBackpackBtn->isActive());
    EXPECT_EQ(storage().GetBoostDataCount(boost), 5);

    EXPECT_EQ(hud().AddBoostCount(boost, 0, {}, arrived), 0);
    EXPECT_EQ(hud().AddBoostCount(boost, 0, {}, arrived, /*iconObj=*/nullptr), 0);
    game.advance(1);
    EXPECT_FALSE(find("BoostIcon"));
    EXPECT_FALSE(hud().onlyShowBackpackBtn->isActive());
    EXPECT_EQ(arrivals.size(), 4u);
}

TEST_F(CommonUITest, CandyStopsAtItsLimit) {
    int landed = 0;
    const int limit = GameDataManager::GetSugarLimit();
    GameDataManager::SetCoinNumber(limit - 1, CoinType::Candy);
    hud().AddSugar(4, true, {}, [&] { ++landed; });
    game.advance(2);
    EXPECT_EQ(hud().candyUiNum->text(), concat(limit, "/", limit));
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(hud().candyUiCanvas->sortingLayer(), "GameUI");
    hud().SubSugar(2, {}, true, [&] { ++landed; });
    game.advance(2);
    EXPECT_EQ(hud().candyUiNum->text(), concat(limit - 2, "/", limit));
}

TEST_F(CommonUITest, RewardsFlyToTheirCounters) {
    int landed = 0;
    GameDataManager::SetCoinNumber(0, CoinType::Diamond);
    GameDataManager::SetCoinNumberActual(0, CoinType::Diamond);
    RewardsMan::getInstance()->addRewardsWithAnimation({{101, 5}, {201, 7}, {1, 2}}, "", ResourcesFromType::none,
                                                       {.from = {}, .landed = [&] { ++landed; }});
    EXPECT_EQ(hud().currencyUi->diamondUiNum->text(), "0");
    game.advance(2);
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(hud().currencyUi->diamondUiNum->text(), "5");

    RewardsMan::getInstance()->addRewardsWithAnimation({{1, 3}, {2, 3}}, "", ResourcesFromType::none,
                                                       {.from = {}, .landed = [&] { ++landed; }});
    game.advance(1.2);
    EXPECT_EQ(landed, 2) << "boosts do not cut each other's flights short";
}

}
