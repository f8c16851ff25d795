#include "game/activities/marathon/marathon_activity.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/server_config_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/worldmap/arrival/pop_window_info.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/page/main_scene.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_store.h"
#include "tests/support/test_features.h"

namespace {
using namespace zr;
using PopupWindow::PopupWindowBase;
using Reason = EnterMainSceneReason;

IslandItem& island() { return *MainScene::current()->islandItem; }
GameWorld& world() { return *GameWorld::getInstance(); }
int shown(CoinType type) { return GameDataManager::GetCoinNumber(type); }
int owned(CoinType type) { return GameDataManager::GetCoinNumberActual(type); }
void playedLast(int levelId, Reason reason) {
    world().LastEnterLevel(IslandMan::getInstance()->getLevelConfig(levelId));
    world().enterMainSceneReason = reason;
    *PBase::s_lastGameNumber = PageNumber::P001;
}

/// A player on the map, whose own arrival is over.
class Visit {
public:
    explicit Visit(int reached = 5011) : game({.page = "Main", .prepare = player(reached)}) {
        game.advance(2);
        subscribe({on<ISLAND_CHECK_NEXT>([this](const engine::Any& argument) {
            ++moves;
            handedOn = argument;
        })});
    }
    /// A chain of this step and the last one.
    void run(Callback step) {
        moves = 0;
        MainScene::current()->runChain(
            {{"step", [=](auto&) { step(); }}, {"final", [](auto&) { island().CheckFinal(); }}});
    }

    int moves = 0;
    engine::Any handedOn;
    TestGame game;

private:
    static Callback player(int reached) {
        return [reached] {
            TestLevel::reach(reached)();
            PlayerPrefsEx::SetInt("DailyBonusFirstEnter", 0);
        };
    }
};

// The lists

std::string chainFor(Reason reason) {
    world().enterMainSceneReason = reason;
    std::string names;
    for (const ArrivalStep& step : island().GetActionList()) names += step.name + " ";
    // Runs of steps as one word
    for (const auto& [run, word] : std::initializer_list<std::pair<std::string, const char*>>{
             {"CheckBlockAccountPop", "ban"},
             {"CheakSettlement CheckPiggyBankAnim CheckCollectionAnim CheckDailyTaskPop", "settle"},
             {"CheckChooseLevelGuid CheckOpenFragmentGuid CheckUPGRADE_FOODGuid CheckOPEN_FRAGMENT_2Guid "
              "CheckLEVEL_KEY_GETGuid CheckBoostGuid CheckDailyTaskGuid CheckNextIslandGuid",
              "guides"},
             {"CheckPlayInterstitialVideo CheckNoAdsPop", "ads"},
             {"CheckBeginnerGiftWindow CheckTimeLimitPackage checkPiggybankActivity", "offers"},
             {"CheckMysteryChestDiaAndCoin CheckMysteryChest CheckAddCoinPop CheckDiamondPopup", "videos"},
             {"checkDailyBonusPopup popupRateUs", "prompts"},
             {"CheckLevelPopUp CheckLevelPopUp2 CheckFragmentGuid CheckFinal ", "end"}})
        if (const size_t at = names.find(run); at != std::string::npos) names.replace(at, run.size(), word);
    return names;
}

TEST(ArrivalChain, IsChosenByTheReasonAndTheActivities) {
    Visit visit;
    const std::string back = "ban CheckCompensate settle CheckIOSNotification1 guides ";
    const std::string rest =
        "pause ads CheckNotifacationPop checkPopupBeginnerNotice offers CheckLevelActivity prompts "
        "checkAchievement CheckFaceBookPop CheckIOSNotification2 end";
    for (const Reason reason : {Reason::success, Reason::pause, Reason::upgrade, Reason::cheat})
        EXPECT_EQ(chainFor(reason), back + rest);
    EXPECT_EQ(chainFor(Reason::fail), back + "videos " + rest);
    EXPECT_EQ(chainFor(Reason::islandChangeForPopLevel),
              "ban CheckCompensate CheackUnlockFirstMap CheackUnlockNewMap CheckLevelPopUpForIslandChange CheckFinal ");

    const auto marathon = TestActivity<MarathonActivity>::add(ActivityId::MARATHON);
    EXPECT_EQ(chainFor(Reason::islandChange),
              "ban CheckCompensate CheackUnlockFirstMap CheackUnlockNewMap CheckPlayInterstitialVideo "
              "checkPiggybankActivity CheckActivity videos checkDailyBonusPopup CheckFinal ");
    const std::string launch = "ban CheckCompensate WelcomeBackReward ";
    EXPECT_EQ(chainFor(Reason::none),
              launch +
                  "CheckNotifacationPop settle guides CheackUnlockFirstMap ads CheckActivityEndReward offers "
                  "checkPopupBeginnerNotice CheckLevelActivity CheckActivity videos prompts checkAchievement "
                  "CheackUnlockNewMap CheckFaceBookPop end");
    marathon->wasQuit = marathon->back = true;
    EXPECT_EQ(chainFor(Reason::none),
              launch +
                  "settle guides ads offers CheckLevelActivity checkPopupBeginnerNotice "
                  "CheckMarathonQuitPop CheckActivity videos prompts checkAchievement CheckFaceBookPop end");
    EXPECT_EQ(chainFor(Reason::fail),
              back +
                  "ads checkPopupBeginnerNotice CheckActivity videos offers CheckLevelActivity prompts "
                  "checkAchievement CheckIOSNotification2 end");
    PlayerPrefsEx::SetInt("is7DayBack", 1);
    EXPECT_TRUE(chainFor(Reason::fail).starts_with("ban CheckCompensate WelcomeBackReward settle")) << "it is owed";
    PlayerPrefsEx::SetInt("is7DayBack", 0);
    marathon->hasReward = true;
    EXPECT_EQ(
        chainFor(Reason::none),
        launch +
            "CheckNotifacationPop settle guides ads checkPopupBeginnerNotice CheckActivity offers videos prompts end");
    const std::string gift =
        "ads CheckNotifacationPop checkPopupBeginnerNotice CheckActivity offers CheckLevelActivity prompts "
        "checkAchievement ";
    EXPECT_EQ(chainFor(Reason::fail), "ban CheckCompensate settle guides videos " + gift + "end");
    playedLast(5101, Reason::success);
    EXPECT_EQ(chainFor(Reason::success), "ban CheckCompensate settle guides " + gift + "CheckFaceBookPop end")
        << "its only chance";
}

TEST(ArrivalChain, WithNothingDueEveryStepMovesOnOnce) {
    Visit visit;
    TestActivity<>::add(98);
    TestActivity<>::add(99);
    for (const Reason reason : {Reason::none, Reason::pause, Reason::fail, Reason::cheat, Reason::islandChange,
                                Reason::islandChangeForPopLevel}) {
        playedLast(5011, reason);
        const auto steps = island().GetActionList();
        visit.moves = 0;
        MainScene::current()->runChain(steps);
        visit.game.advance(4);
        EXPECT_EQ(visit.moves, int(steps.size()) - 1) << int(reason);
        EXPECT_TRUE(TestGame::isIdle()) << int(reason);
    }
}

// The popups

struct PopupCase {
    const char *name, *popup;
    Callback step;
    std::vector<std::string> ways;  ///< buttons; the back key is tried for all
};
void PrintTo(const PopupCase& c, std::ostream* out) { *out << c.name; }

const std::string kDestroyed = "destroyed";

void askForRating(int praisePopup) {
    auto* switches = const_cast<ServerSwitchConfig*>(ServerConfigManager::getInstance()->switchConfig());
    ASSERT_TRUE(switches);
    switches->praisePopup = praisePopup;
    playedLast(5061, Reason::success);
    PlayerPrefsEx::SetString("RateUsOptime", "0");
    island().popupRateUs();
}

const PopupCase kPopups[] = {
    {"Compensation",
     "StoreCongratulationGet",
     [] {
         GameDataManager::addDiamondActual(5);
         island().CheckCompensate();
     },
     {"confirm", kDestroyed}},
    {"WelcomeBack",
     "PopupWelcomeBack",
     [] {
         PlayerPrefsEx::SetInt("is7DayBack", 1);
         island().WelcomeBackReward();
     },
     {"confirm", kDestroyed}},
    {"ActivityEnd",
     "StoreCongratulationGet",
     [] {
         PlayerPrefsEx::SetString("activityEndReward", "[101,50]");
         island().CheckActivityEndReward();
     },
     {"confirm", kDestroyed}},
    {"Chest",
     "RewardVideoController",
     [] { island().CheckMysteryChest(PopWindowInfo{.isPopMysteryChest = true}); },
     {"close"}},
    {"FreeCoins",
     "PopupDiamond",
     [] {
         offerVideos({RewardAdPlace::LEAVE_UPGRADE_REWARD});
         island().CheckAddCoinPop(PopWindowInfo{.isPopCoin = true});
     },
     {"close", kDestroyed}},
    {"FreeGems",
     "PopupDiamond",
     [] { island().CheckDiamondPopup(PopWindowInfo{.isPopDiamond = true}); },
     {"close", kDestroyed}},
    {"NoAds",
     "NoAdsMainUIController",
     [] {
         AdCountSave& today = AdUtil::getInstance()->adSave;
         today.RefreshTime();
         today.interstitialVideoRealPlayCount = 3;
         today.showadPopToday = false;
         island().CheckNoAdsPop();
     },
     {"close", kDestroyed}},
    {"BeginnerGift",
     "NewOfferController",
     [] {
         TestOffer::add(NewSpecialOfferType::Beginner);
         island().CheckBeginnerGiftWindow();
     },
     {"close"}},
    {"LimitedPack",
     "NewOfferController",
     [] {
         TestOffer::add(NewSpecialOfferType::Unpaid);
         island().CheckTimeLimitPackage();
     },
     {"close"}},
    {"PiggyBank",
     "PiggyBankMainUIController",
     [] {
         const auto bank = PiggyBankMan::getInstance();
         bank->IsPassLevel = bank->isUnlockInThisSession = true;
         bank->loadServerConfig({.localId = 4, .end = engine::clock().utcSeconds() + 1000});
         island().checkPiggybankActivity();
     },
     {"close"}},
    {"DailyBonus",
     "DailyBonusController",
     [] {
         PlayerPrefsEx::SetInt("DailyBonusFirstEnter", 1);
         island().checkDailyBonusPopup();
     },
     {"close", kDestroyed}},
    {"Rating", "PopupAssess", [] { askForRating(0); }, {"close"}},
    {"HappyRating", "PopupAssessHappy", [] { askForRating(1); }, {"close", kDestroyed}},
};

class ArrivalPopup : public testing::TestWithParam<PopupCase> {};
INSTANTIATE_TEST_SUITE_P(, ArrivalPopup, testing::ValuesIn(kPopups), [](const auto& test) { return test.param.name; });

TEST_P(ArrivalPopup, MovesTheChainOnOnceHoweverItCloses) {
    Visit visit(5153);
    std::vector<std::string> ways = GetParam().ways;
    ways.push_back("back");
    for (const std::string& way : ways) {
        SCOPED_TRACE(way);
        visit.run(GetParam().step);
        visit.game.back();  // too early: it still opens
        visit.game.advance(1);
        ASSERT_TRUE(TestGame::isOpen(GetParam().popup));
        EXPECT_TRUE(TestGame::isIdle());
        EXPECT_EQ(visit.moves, 0);

        const auto popup = PopupWindowBase::getTopWindow();
        if (way == kDestroyed) {
            engine::destroy(popup->object());
        } else if (way == "back") {
            visit.game.back();
            popup->EscapeEvent();
        } else {
            const ObjectRef button = popup->object()->findDeep(way);
            visit.game.engine().tap(button);
            engine::click(button);
        }
        visit.game.advance(3);
        EXPECT_EQ(visit.moves, 1);
        EXPECT_FALSE(popup);
        EXPECT_TRUE(TestGame::isIdle());
    }
}

TEST(ArrivalChain, BringsAllThatIsDueOneAfterTheOther) {
    Visit visit(5153);
    TestOffer::add(NewSpecialOfferType::Beginner);
    MainScene::current()->runChain({{"gift", [](auto&) { island().CheckBeginnerGiftWindow(); }},
                                    {"rating", [](auto&) { askForRating(0); }},
                                    {"bonus",
                                     [](auto&) {
                                         PlayerPrefsEx::SetInt("DailyBonusFirstEnter", 1);
                                         island().checkDailyBonusPopup();
                                     }},
                                    {"final", [](auto&) { island().CheckFinal(); }}});
    for (const char* popup : {"NewOfferController", "PopupAssess", "DailyBonusController"}) {
        visit.game.advance(1);
        ASSERT_TRUE(TestGame::isOpen(popup));
        dispatch<ISLAND_CHECK_NEXT>();  // as a popup does that has led to this one
        visit.game.advance(1);
        EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 1) << "above " << popup;
        visit.game.back();
    }
    visit.game.advance(1);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
    EXPECT_TRUE(TestGame::isIdle());
}

TEST(ArrivalChain, EndsAtTheBan) {
    Visit visit;
    ServerConfigManager::getInstance()->IsBanAccount = true;
    visit.run([] { island().CheckBlockAccountPop(); });
    visit.game.advance(1);
    EXPECT_TRUE(TestGame::isOpen("BlockAccount"));
    EXPECT_EQ(visit.moves, 0);
}

TEST(ArrivalChain, AsksTheActivitiesFromTheFirstAgainAfterAPopup) {
    Visit visit;
    const auto first = TestActivity<>::add(97), second = TestActivity<>::add(98), third = TestActivity<>::add(99);
    second->hasPopup = true;
    const ArrivalStep ask{"ask", [](const engine::Any& index) { island().CheckActivity(index); }};
    MainScene::current()->runChain({ask, ask, ask});
    EXPECT_TRUE(TestGame::isIdle());
    dispatch<ISLAND_CHECK_NEXT>();
    EXPECT_EQ(std::tuple(first->askedForPopup, second->askedForPopup, third->askedForPopup), std::tuple(2, 1, 0));

    visit.run([] { island().CheckActivity(3); });
    EXPECT_EQ(visit.moves, 1) << "an activity has ended meanwhile";
}

// Rewards

void earn(int coins, int gems) {
    CoinMan::getInstance()->addCoin(coins);
    CoinMan::getInstance()->setCoinAndIslandIdForLastLevel(coins, 1);
    GameDataManager::addDiamondActual(gems);
    DiamondMan::getInstance()->setDiamondForLastLevel(gems);
}

TEST(ArrivalRewards, WhatALevelGaveFliesOnce) {
    Visit visit(5012);
    const int coins = shown(CoinType::CoinType1), gems = shown(CoinType::Diamond);
    earn(120, 3);
    playedLast(5011, Reason::fail);
    for (int again = 0; again < 2; ++again) {
        MainScene::current()->runChain(island().GetActionList());
        visit.game.advance(4);
        EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
        EXPECT_EQ(shown(CoinType::CoinType1), coins + 120);
        EXPECT_EQ(owned(CoinType::CoinType1), coins + 120);
        EXPECT_EQ(shown(CoinType::Diamond), gems + 3);
        EXPECT_EQ(PlayerPrefsEx::GetInt("GameTotalFailCount"), again + 1);
    }
}

TEST(ArrivalRewards, WhatALevelGaveIsShownOnceAfterAKill) {
    TestGame game({.page = "Main"});
    const int coins = shown(CoinType::CoinType1), gems = shown(CoinType::Diamond);
    earn(120, 3);
    PlayerPrefsEx::Save();
    for (int again = 0; again < 2; ++again) {  // the second time with the popup open
        game.kill();
        game.until([&] { return game.isOpen("StoreCongratulationGet"); }, 5);
        EXPECT_EQ(engine::findFirst<StoreCongratulationGet>()->_datas.size(), 2u);
    }
    game.tap("confirm");
    game.advance(4);
    game.expectIdle();
    game.restart();
    game.advance(2);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
    EXPECT_EQ(std::pair(shown(CoinType::CoinType1), owned(CoinType::CoinType1)), std::pair(coins + 120, coins + 120));
    EXPECT_EQ(std::pair(shown(CoinType::Diamond), owned(CoinType::Diamond)), std::pair(gems + 3, gems + 3));
}

TEST(ArrivalRewards, AWonLevelPaysOnceWhetherThePlayerGoesOnOrTheGameDies) {
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(0)});
        const int before = owned(CoinType::CoinType1);
        TestIsland map(game);
        map.tapSlot(1);
        map.waitFor("LevelBeginController");
        game.advance(1);
        game.tap("frame/start");
        game.until([] { return TestGame::page() == "P001_Chef"; }, 15);
        TestLevel(game).win();
        game.advance(4);
        if (dies) {
            game.kill();
            map.waitFor("StoreCongratulationGet");
            game.tap("confirm");
        } else {
            game.tap("frame/buttons/leave/continue");
            game.until([] { return TestGame::page() == "Main"; }, 15);
        }
        game.advance(6);
        EXPECT_TRUE(TestGame::isIdle());
        EXPECT_FALSE(TestGame::isOpen("StoreCongratulationGet"));
        EXPECT_GT(owned(CoinType::CoinType1), before);
        EXPECT_EQ(shown(CoinType::CoinType1), owned(CoinType::CoinType1));
        EXPECT_EQ(TestGame::isOpen("LevelBeginController"), !dies) << "a win leads to the next level";
    }
}

TEST(ArrivalRewards, UnseenBoostsAndTimesArriveOnceAndTooHighCountersDrop) {
    Visit visit;
    GameDataManager::SetCoinNumber(owned(CoinType::Diamond) + 9, CoinType::Diamond);
    storage().setBoostData(BoostType::INSTANT_COOK, 4, false);
    storage().unlimitBoostData.set(BoostType::AUTO_SERVE, UnlimitBoostData(600));
    GameDataManager::SetAddPowerUnlimitedTime(900);
    visit.run([] { island().CheckCompensate(); });
    EXPECT_EQ(shown(CoinType::Diamond), owned(CoinType::Diamond));
    EXPECT_EQ(engine::findFirst<StoreCongratulationGet>()->_datas.size(), 3u);
    visit.game.advance(1);
    visit.game.tap("confirm");
    visit.game.advance(4);
    EXPECT_EQ(storage().GetBoostDataCount(BoostType::INSTANT_COOK), 4);
    EXPECT_TRUE(BoostsMan::getInstance()->isBoostUnlimited(BoostType::AUTO_SERVE));
    visit.run([] { island().CheckCompensate(); });
    EXPECT_EQ(visit.moves, 1) << "nothing is left to show";
}

TEST(ArrivalRewards, APaymentThatIsReportedLateIsShownOnceNothingIsInTheWay) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(2)});
    TestIsland map(game);
    const int gems = owned(CoinType::Diamond);
    TestStore(game).open(StorePageType::boosts);
    TestStore::tell("12100##@##com.copperladle.gems1");
    game.advance(2);
    EXPECT_EQ(owned(CoinType::Diamond), gems + 100);
    EXPECT_FALSE(TestGame::isOpen("StoreCongratulationGet"));
    game.back();
    TestStore(game).collect();
    EXPECT_EQ(shown(CoinType::Diamond), gems + 100);
    game.advance(3);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
}

TEST(ArrivalRewards, ALatePaymentDoesNotBringAgainWhatStillFliesFromACard) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(2)});
    TestStore store(game);
    AdControlMan::getInstance()->giveReward(RewardAdPlace::MYSTERY_CHEST, {{"301", 1800}}, {});
    store.waitFor("StoreCongratulationGet");
    TestStore::tell("12100##@##com.copperladle.pack4");  // with an hour of energy
    for (int card = 0; card < 2; ++card) store.collect();
    const int64_t end = engine::parseInt64(GameDataManager::GetPowerUnlimitedTime());
    EXPECT_NEAR(double(end - GameUtil::GetTimeStampL()), 5400, 30);
}

TEST(ArrivalRewards, WhoWasAwayForMoreThanAWeekIsWelcomedOnThatVisit) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(7), .online = false});
    TestIsland map(game);
    for (const auto& [days, isWelcomed] : {std::pair{7, false}, {8, true}, {1, false}}) {
        game.restart([days = days] { engine::clock().utcMilliseconds += days * int64_t(86'400'000); });
        game.advance(2);
        EXPECT_EQ(TestGame::isOpen("PopupWelcomeBack"), isWelcomed) << days;
        map.closePopups();
    }
    // The game stays open, and a level is finished after the break.
    engine::clock().advance(8 * 86'400);
    map.returnFromWin("5071");
    game.until([] { return TestGame::isOpen("PopupWelcomeBack"); }, 10);
}

TEST(ArrivalRewards, AnActivityOfAnyKindPaysWhatItShows) {
    Visit visit;
    const int gems = owned(CoinType::Diamond);
    PlayerPrefsEx::SetString("activityEndReward", "[101,20#101,30]");  // of two boxes
    PlayerPrefsEx::SetString("activityEndId", "45_1");
    visit.run([] { island().CheckActivityEndReward(); });
    EXPECT_EQ(engine::findFirst<StoreCongratulationGet>()->_datas.size(), 1u);
    visit.game.advance(1);
    visit.game.tap("confirm");
    visit.game.advance(3);
    visit.run([] { island().CheckActivityEndReward(); });
    EXPECT_EQ(visit.moves, 1);
    EXPECT_EQ(owned(CoinType::Diamond), gems + 50);
    EXPECT_EQ(shown(CoinType::Diamond), gems + 50);
}

// Gates

TEST(ArrivalOffers, VideosDependOnHowTheLevelEnded) {
    Visit visit;
    constexpr auto coins = RewardAdPlace::LEAVE_UPGRADE_REWARD, gems = RewardAdPlace::LEAVE_SHOP,
                   chest = RewardAdPlace::MYSTERY_CHEST;
    const struct {
        Reason reason;
        int wins;
        std::vector<RewardAdPlaceType> ready;
        std::array<int, 3> percent;  // coins, gems, chest
    } cases[] = {{Reason::fail, 0, {coins, gems, chest}, {0, 0, 100}},
                 {Reason::fail, 0, {coins, gems}, {49, 51, 0}},
                 {Reason::fail, 0, {gems}, {0, 100, 0}},
                 {Reason::fail, 0, {}, {100, 0, 0}},
                 {Reason::success, 16, {coins, gems, chest}, {34, 33, 33}},
                 {Reason::success, 7, {coins}, {}},
                 {Reason::success, 0, {coins}, {}},
                 {Reason::pause, 0, {gems, chest}, {0, 49, 51}},
                 {Reason::pause, 0, {}, {}},
                 {Reason::upgrade, 8, {coins}, {}}};
    for (const auto& c : cases) {
        world().enterMainSceneReason = c.reason;
        world().successCount = c.wins;
        offerVideos(c.ready);
        std::array<int, 3> marked{};
        for (int draw = 0; draw < 1000; ++draw) {
            PopWindowInfo info;
            IslandItem::RVCheck(info);
            marked = {marked[0] + info.isPopCoin, marked[1] + info.isPopDiamond, marked[2] + info.isPopMysteryChest};
        }
        for (size_t i = 0; i < 3; ++i)
            EXPECT_NEAR(marked[i], c.percent[i] * 10, c.percent[i] % 100 ? 50 : 0) << "case " << &c - cases;
    }
}

TEST(ArrivalOffers, WaitForTheirLevel) {
    for (const int reached : {5061, 5062}) {
        Visit visit(reached);
        offerVideos({RewardAdPlace::LEAVE_UPGRADE_REWARD});
        world().backPopCoin = true;
        visit.run([] { island().CheckAddCoinPop({}); });
        const auto coins = engine::findFirst<PopupDiamond>();
        EXPECT_EQ(coins ? coins->FreeSource : 0, reached == 5062 ? 71 : 0);
        visit.run([] { askForRating(1); });
        EXPECT_EQ(visit.moves, reached == 5062 ? 0 : 1);
        visit.run([] { island().popupRateUs(); });
        EXPECT_EQ(visit.moves, 1) << "a week of peace";
        PlayerPrefsEx::SetString("RateUsOptime", "-1");
        visit.run([] { island().popupRateUs(); });
        EXPECT_EQ(visit.moves, 1) << "who has rated is left alone";

        AdCountSave& today = AdUtil::getInstance()->adSave;
        today.RefreshTime();
        today.interstitialVideoRealPlayCount = 3;
        visit.run([] { island().CheckNoAdsPop(); });
        EXPECT_EQ(visit.moves, reached == 5062 ? 0 : 1);
        visit.run([] { island().CheckNoAdsPop(); });
        EXPECT_EQ(visit.moves, 1) << "once a day";
    }
}

TEST(ArrivalOffers, OnePackOnAVisit) {
    Visit visit;
    TestOffer::add(NewSpecialOfferType::Beginner);
    TestOffer::add(NewSpecialOfferType::Unpaid);
    visit.run([] { island().CheckBeginnerGiftWindow(); });
    EXPECT_EQ(visit.moves, 0) << "an offer that was never seen";
    visit.run([] { island().CheckTimeLimitPackage(); });
    EXPECT_EQ(visit.moves, 1);
    visit.run([] { island().CheckBeginnerGiftWindow(); });
    EXPECT_EQ(visit.moves, 1);
    world().packagePopCount = 20;
    visit.run([] { island().CheckBeginnerGiftWindow(); });
    EXPECT_EQ(visit.moves, 0) << "every tenth return";
}

TEST(ArrivalNotices, NotificationsAreAskedForAfterMoreThanEightDays) {
    Visit visit;  // on the 1st of January
    world().back2MainsceneCount = 3;
    const int now = int(engine::clock().utcSeconds()), day = 24 * 60 * 60;
    for (const auto& [last, isDue] :
         {std::pair(0, true), {now - 12 * day, true}, {now - 9 * day, true}, {now - 8 * day, false}}) {
        PlayerPrefsEx::SetInt("IOSNotificationTime", last);
        visit.run([] { island().CheckIOSNotification2(); });
        EXPECT_EQ(PlayerPrefsEx::GetInt("IOSNotificationTime") != last, isDue) << (now - last) / day;
        EXPECT_EQ(visit.moves, 1);
    }
    const int ahead = now + 40 * day;  // by a clock that was wrong
    PlayerPrefsEx::SetInt("IOSNotificationTime", ahead);
    for (const bool isDue : {false, true}) {
        visit.run([] { island().CheckIOSNotification2(); });
        EXPECT_EQ(PlayerPrefsEx::GetInt("IOSNotificationTime") != ahead, isDue);
        engine::clock().advance(9 * day);
    }
}

// The way on

TEST(ArrivalLevels, TheNewestLevelOpensAfterAnUpgradeButNeverOneOfAnotherIsland) {
    Visit visit(5012);
    playedLast(5011, Reason::upgrade);
    MapmarketController::getInstance()->UnlockMap("3");
    island().currentIndex = 2;
    visit.run([] { island().CheckLevelPopUp(); });
    visit.game.advance(1);
    EXPECT_EQ(visit.moves, 1);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);

    island().currentIndex = 1;
    visit.run([] { island().CheckLevelPopUp(); });
    visit.game.advance(1);
    EXPECT_EQ(visit.moves, 0);
    EXPECT_TRUE(TestGame::isOpen("LevelBeginController"));
    EXPECT_TRUE(TestGame::isIdle());
    EXPECT_TRUE(MainScene::current()->isChainFinished()) << "or late goods would never show";
    visit.run([] { island().CheckLevelPopUp(); });
    EXPECT_EQ(visit.moves, 1) << "it is open already";
}

TEST(ArrivalLevels, ARoundThatLacksKeysLeadsToOne) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(8)});
    TestIsland map(game);
    int searches = 0;
    subscribe({on<FIND_LATEST_FRAGMENT>([&] { ++searches; })});
    const auto check = [&] {
        playedLast(5081, Reason::success);
        island().CheckLevelPopUp2();
        game.advance(4);
    };
    check();
    EXPECT_EQ(searches, 0) << "new levels come first";
    for (int level = 5091; level <= 5151; level += 10) TestIsland::storeWin(engine::toText(level));
    check();
    EXPECT_EQ(searches, 1);
    EXPECT_TRUE(TestGame::isIdle());
}

TEST(ArrivalLevels, TouchComesBackWhenAnIslandChangeNamesALevelThatCannotOpen) {
    Visit visit;
    for (const char* level : {"5151", "999"}) {
        world().enterMainSceneReason = Reason::islandChangeForPopLevel;
        world().changeIslandPopLevelid = level;
        visit.run([] { island().CheckLevelPopUpForIslandChange(); });
        visit.game.advance(1);
        EXPECT_TRUE(TestGame::isIdle()) << level;
    }
}

TEST(ArrivalLevels, AMapWhoseBoxWasOpenedUnlocksOnlyOnThisIslandAndPaysOnce) {
    Visit visit;
    const auto rounds = RoundsMan::getInstance();
    const auto next = rounds->getNextRoundConfig();
    // The diner has no opening reward, but granting one leaves its mark for the reports.
    const auto wasPaid = [] {
        const bool paid = BMUtils::getInstance()->BMGetBoostSource() == BMGetBoostSource::unlockMap;
        BMUtils::getInstance()->BMGetBoostSource({});
        return paid;
    };
    PlayerPrefsEx::SetInt("round0Unlock", 1);
    rounds->getCurrentRoundConfig()->mapId = "1";  // the diner is the new map
    next->islandId = "2";
    visit.run([] { island().CheackUnlockNewMap(); });
    EXPECT_EQ(visit.moves, 1);
    EXPECT_EQ(rounds->getCurrentRoundId(), 0);

    next->islandId = "1";
    visit.run([] { island().CheackUnlockNewMap(); });
    EXPECT_EQ(visit.moves, 1);
    EXPECT_EQ(rounds->getCurrentRoundId(), 1);
    EXPECT_TRUE(wasPaid());
    visit.run([] { island().CheackUnlockNewMap(); });
    EXPECT_FALSE(wasPaid());
}

}
