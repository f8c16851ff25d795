// What reaches the host of the behaviour tracker, the attribution events and customer support.
#include "engine/data/json.h"
#include "game/config/tables/general.h"
#include "game/level/states/level_result.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/track_helper.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_account.h"
#include "tests/support/services/test_store.h"

using namespace zr;
using Texts = std::vector<std::string>;

namespace {

/// The host's calls, each read once.
class Tap {
public:
    explicit Tap(TestGame& game) : game_(game), seen_(game.host().calls().size()) {}
    Texts tracked() {
        Texts texts;
        for (const auto& call : fresh())
            if (call.className.ends_with("TrackHelper"))
                texts.push_back(engine::replaceAll(call.method + " " + call.text(), "\"", ""));
        return texts;
    }
    Texts milestones() {
        Texts keys;
        for (const auto& call : fresh())
            for (const auto* row : AdjustConfigTemplateByte::Lis())
                if (call.action() == 4001 && row->token == call.text()) keys.push_back(row->key);
        return keys;
    }

private:
    std::span<const backstage::LocalHost::Call> fresh() {
        return std::span(game_.host().calls()).subspan(std::exchange(seen_, game_.host().calls().size()));
    }
    TestGame& game_;
    size_t seen_;
};

const std::string kLevel = "model:1,world_id:1,kitchen_id:1,level_id:2,star:2,isdebug:release";
const std::string kOwned =
    "current_coin:40,current_gem:9,current_supercooker:0,current_doubleprofit:0,current_instancecook:0,"
    "current_morecustomer:0,current_moretime:0,current_pudding:0,current_secondchance:0,current_autoserve:0,"
    "current_combodelay:0";

struct DunlinTrackHelperTest : testing::Test {
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(2)}};
    Tap host{game};
    LevelConfig level = *GameWorld::getInstance()->newestLevel;
    DunlinTrackHelperTest() {
        GameDataManager::SetCoinNumber(40, CoinType::CoinType1);
        GameDataManager::SetCoinNumber(9, CoinType::Diamond);
    }
};

TEST(TrackHelper, QuotesEveryValueAndEscapesWhatWouldBreakTheText) {
    EXPECT_EQ(TrackHelper::ToJson({{"name", "abc"}, {"count", 3}, {"price", 0.99}}),
              R"({"name":"abc","count":"3","price":"0.99"})");
    EXPECT_EQ(TrackHelper::ToJson({}), "");
    const std::string odd = "a\"b\\c\n是";
    EXPECT_EQ(engine::parseJson(TrackHelper::ToJson({{odd, odd}}))[odd].get<std::string>(), odd);
}

TEST_F(DunlinTrackHelperTest, TellsALevelResult) {
    level.levelPassType = int(ELevelPassType::Dish);
    level.levelPassValue = 12;
    level.levelFailType = int(ELevelFailedType::Burnt);
    const LevelResult result{.totalScore = 7, .isTriggerFailedType = true};
    GameUtil::SetIsRetryLevel(true);
    DunlinTrackHelper::GetLevelResult(&level, "failed", &result);
    EXPECT_EQ(host.tracked(), Texts{"trackEvents levelresult|||{" + kLevel + "," + kOwned +
                                    ",limited_type:烧焦,level_type:盘子,plate_target:12,plate_get:7,is_limited:是,"
                                    "level_event_count:0,level_time_used:0,level_d:普通,level_result:revive_failed}"});
    DunlinTrackHelper::LevelReSultUserSet(&level, "quit");
    EXPECT_EQ(host.tracked().size(), 17u);
}

TEST_F(DunlinTrackHelperTest, TellsAListOfRewardsAndSkipsWhatHasNoName) {
    const auto rewards = RewardsMan::getInstance()->getRewardDataListByStr("[101,50#801,1800#302,1#102,5#7,2]");
    DunlinTrackHelper::SendReourceGetEvent(&level, "get_purchase", rewards, "pack1");
    DunlinTrackHelper::SendReourceGetEvent(nullptr, "get_purchase", rewards);
    DunlinTrackHelper::SendResourceUseEvent(&level, CoinType::Power, ResourcesFromType::use_lv, 1, -1);
    DunlinTrackHelper::SendVideoADEvent(ERewardVideoType::DailyTaskGOAD, AdBmState::show_ad, "");
    EXPECT_EQ(host.tracked(), Texts{"trackEvents resget|||{" + kLevel +
                                    ",res_source:get_purchase,gem:50,pudding:2,res_type:gem_supercooker_pudding,"
                                    "purchase_id:pack1," +
                                    kOwned + "}"});
}

TEST_F(DunlinTrackHelperTest, TellsPurchasesAndRemembersTheFirst) {
    PelgarVerifyResult purchase{.purchase_id = "gems1",
                                .purchase_handle = 1,
                                .dollar = "0.99",
                                .purchase_price = 6,
                                .purchase_currency = "CNY"};
    const auto event = [](const std::string& handle) {
        return "trackEvents purchase|||{" + kLevel + ",purchase_id:gems1,purchase_handle:" + handle +
               ",dollar:0.99,purchase_price:6,purchase_currency:CNY";
    };
    DunlinTrackHelper::SendPurchaseEvent(purchase);
    EXPECT_EQ(host.tracked(), Texts{event("quit") + "}"});

    purchase.success = true;
    purchase.purchase_handle = 0;
    purchase.purchase_order_id = "o1";
    StoreManager::getInstance()->storeSavedData.purchaseCount = 1;
    StoreManager::getInstance()->storeSavedData.lastPaymentAt = 99;
    DunlinTrackHelper::SendPurchaseEvent(purchase);
    EXPECT_EQ(host.tracked(),
              (Texts{event("success") + ",purchase_order_id:o1}",
                     "trackUserSetOnce {first_purcharse_date:99,first_purcharse_world:1,first_purcharse_kitchen:1,"
                     "first_purcharse_level:2,first_purcharse_id:gems1,first_purcharse_idollar:0.99}",
                     "trackUserAdd {total_pur_cnt:1}", "trackUserAdd {total_pur_dollar:0.99}"}));
}

TEST(DunlinTrackHelper, APurchaseInTheStoreCountsOnceAndIsTheFirst) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(2)});
    TestIsland island(game);
    TestStore store(game);
    store.open(StorePageType::diamond);
    store.tapBuy("2");
    store.collect();
    for (const char* text : {R"("purchase_handle":"success")", "total_pur_cnt", "first_purcharse_id"})
        EXPECT_EQ(std::ranges::count_if(game.host().calls(),
                                        [&](const auto& call) { return call.text().find(text) != std::string::npos; }),
                  1)
            << text;
}

TEST(DunlinTrackHelper, ALostLevelIsEnteredAndEndedOnceAndTheDeviceIdNeedsConsent) {
    for (const bool consents : {true, false}) {
        TestGame game({.level = "5031", .prepare = TestLevel::reach(5031), .launched = false});
        game.host().consent = consents ? "11" : "10";
        game.waitForPage();
        if (consents) TestLevel(game).lose();
        game.advance(2);
        const auto count = [&](std::string_view part) {
            return std::ranges::count_if(game.host().calls(), [&](const auto& call) {
                return call.className.ends_with("TrackHelper") && call.text().find(part) != std::string::npos;
            });
        };
        EXPECT_EQ(count("gaid_idfa"), consents);
        EXPECT_EQ(count("levelresult|||"), consents);
        EXPECT_EQ(count("levelenter|||"), 1);
        EXPECT_EQ(count("first_install_channel"), 1);
    }
}

TEST(AdJustHelper, SendsEachMilestoneWhenItIsReachedAndOnceOnlyOnesOnce) {
    TestGame game("Main");
    Tap host(game);
    const std::pair<Callback, Texts> steps[] = {
        {[] { AdJustHelper::JudgeSendUseGems(30); }, {"1_gem_use_act"}},
        {[] { AdJustHelper::JudgeSendUseGems(30); }, {"1_gem50_use_act"}},
        {[] { AdJustHelper::JudgeSendLoginDays(5); }, {"1_2d_login_ret"}},
        {[] { AdJustHelper::JudgeSendLoginDays(5); }, {"1_3d_login_ret"}},
        {[] { AdJustHelper::JudgeSendLoginDays(5); }, {}},
        {[] { AdJustHelper::PayPayActPay(4); }, {}},
        {[] { AdJustHelper::StarPassLv(9, 2); }, {}},
        {[] { AdJustHelper::VideoAdClick(EVideoAdClick::Gem1); }, {"2_gem1_video_ad_click"}},
        {[] { AdJustHelper::VideoAdClick(EVideoAdClick::Gem1); }, {"2_gem1_video_ad_click"}},
        {[] { engine::preferences().setInt("GameTotalFailCount", 1); }, {}},
        {[] { AdJustHelper::StarPassLv(7, 1); }, {}}};
    for (const auto& [step, expected] : steps) {
        step();
        EXPECT_EQ(host.milestones(), expected);
    }
    game.restart();
    Tap restarted(game);
    AdJustHelper::UseAct(EUseAct::Gem50);
    EXPECT_EQ(restarted.milestones(), Texts{});
}

TEST(AdJustHelper, ItsKeysAndTheRowsOfItsTableAreTheSame) {
    TestGame game("Main");
    Tap host(game);
    for (int n = -1; n <= 21; ++n) {
        AdJustHelper::VideoAdImp(EVideoAdImp(n));
        AdJustHelper::VideoAdClick(EVideoAdClick(n));
        AdJustHelper::UseAct(EUseAct(n));
        AdJustHelper::PayPayActPay(n);
        AdJustHelper::RewardVideoAdClick(n);
        AdJustHelper::ShopPassLv(n);
        AdJustHelper::JudgeSendLoginDays(10'000);
        for (int star = 0; star <= 4; ++star) AdJustHelper::StarPassLv(n, star);
    }
    AdJustHelper::SendAdltv();
    AdJustHelper::Stay30sStoreActImp();
    AdJustHelper::PaySuccessCount();
    EXPECT_EQ(host.milestones().size(), AdjustConfigTemplateByte::Lis().size());
    EXPECT_FALSE(game.engine().hasLogged("Adjust: not found"));
}

TEST_F(DunlinTrackHelperTest, SupportLearnsWhoAsksAndFromWhere) {
    const auto told = [&] {
        Texts texts;
        for (const auto& call : game.host().calls())
            if (call.method == "updateUserInfo") {
                texts.clear();
                for (const auto& argument : call.arguments) texts.push_back(std::get<std::string>(argument));
            }
        return texts;
    };
    AiHelperMono::getInstance()->Show(EAiHelpEntrance::contactBtn);
    EXPECT_EQ(told(), (Texts{"", "", "free,ori_setting",
                             R"({"recharge":0,"island":1,"kitchen":1,"level":2,"gem":9,"coin":40,"ori":"settings"})"}));
    EXPECT_EQ(static_cast<backstage::ScriptedStage&>(game.host().stage()).asked.back().title, "Support");
    EXPECT_EQ(host.tracked(),
              Texts{"trackEvents aIhelp|||{model:1,world_id:1,kitchen_id:1,level_id:2,star:2,alhelp_from:设置界面}"});

    TestAccount::storeLogin(0);
    StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS = 1;
    AiHelperMono::getInstance()->Show(EAiHelpEntrance::blockAccount);
    EXPECT_EQ(told().at(0), "local-player");
    EXPECT_EQ(told().at(2), "pay,ban");
    EXPECT_TRUE(game.engine().hasLogged("the support client is ready"));
}

}
