// What comes back every day, for a player whose device shows a wrong date now and then.
#include <gtest/gtest.h>

#include "engine/net/request.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"

using namespace zr;

namespace {

constexpr int64_t kDay = 24 * 60 * 60;

/// Takes all that there is for today, and tells what that was.
std::string takeAll() {
    std::string taken;
    const auto take = [&](const char* what, bool isThere, const Callback& use) {
        if (!isThere) return;
        taken += what;
        use();
    };
    take("bonus ", GameMan::getInstance()->canClaimDailyBonusToday(),
         [] { DailyBonus::claim(1, DailyBonus::Rate::Plain, {}); });
    take("tasks ", !NewDailyTaskMan::getInstance()->hasClaimedTask(0), [] { storage().setTaskClaim(0); });
    take("videos ", storage().adVideoWatchCount.get("2") == 0, [] { storage().addAdVideoWatchCount(2); });
    take("spin ", !StorageMan::getInstance()->getTurnTableData().isFreeUse, [] {
        StorageMan::getInstance()->getTurnTableData().isFreeUse = true;
        StorageMan::getInstance()->saveTurnTableData();
    });
    take("gems", PlayerPrefsEx::GetInt("PopupFreeDiamond") == 0, [] { PlayerPrefsEx::SetInt("PopupFreeDiamond", 1); });
    return taken;
}

TEST(DailyFeatures, AClockThatWasAheadForAVisitBringsNothingTwiceAndHoldsNothingUp) {
    const std::string all = "bonus tasks videos spin gems";
    TestGame::Options options = TestDailies::regular();
    options.online = false;  // no server tells the time
    TestGame game(std::move(options));
    game.advance(1);
    takeAll();
    const struct {
        const char* when;
        int64_t later;
        std::string taken;
    } visits[] = {{"on the next day", kDay, all},
                  {"with a clock that is 40 days ahead", 40 * kDay, all},
                  {"when it is right again", -40 * kDay, ""},
                  {"with the same wrong date", 40 * kDay, ""},
                  {"right once more", -40 * kDay, ""},
                  {"on the day after", kDay, all},
                  {"with a clock that is 40 days behind", -40 * kDay, ""},
                  {"when that is right again", 40 * kDay, ""},
                  {"on the day after that", kDay, all}};
    for (const auto& visit : visits) {
        game.restart([&] { engine::clock().utcMilliseconds += visit.later * 1000; });
        game.advance(1.5);
        EXPECT_EQ(takeAll(), visit.taken) << visit.when;
    }
}

/// The device is nine days ahead, and the server needs five seconds to say so.
void startWithAWrongDate(TestGame& game, int64_t later) {
    const int64_t time = GameUtil::GetTimeStampL() + later;
    game.restart([=] {
        engine::clock().utcMilliseconds = (time + 9 * kDay) * 1000;
        engine::web().script = [=](const engine::WebQuery& query) {
            if (!query.url.ends_with("/tm")) return engine::Web::Scripted{.answer = {.networkError = true}};
            return engine::Web::Scripted{.answer = {.status = 200, .body = engine::toText(time)}, .delay = 5};
        };
        TimeSettingAsset::InitLoader();
    });
    ASSERT_TRUE(TimeSettingAsset::Instance()->mayStillJump());
    TestIsland(game).closePopups();
    game.advance(3);
    ASSERT_TRUE(TimeSettingAsset::Instance()->IsFetchedServerTime());
}

TEST(DailyFeatures, AWrongDateBeforeTheServersAnswerCostsNothing) {
    TestGame::Options options = TestDailies::regular();
    options.online = false;
    TestGame game(std::move(options));
    TestIsland(game).closePopups();
    const auto hud = []() -> CommonUI& { return **CommonUI::Instance; };
    const auto bonusDays = [] { return storage().checkConsecutiveLoginDay(); };
    takeAll();
    TestDailies::finish(1);
    PiggyBankMan::getInstance()->addGems(30);
    const int days = bonusDays();
    EnergyMan::getInstance()->setUnlimitedEnergy(3600);
    test_offers::restartOfferChains();
    game.advance(1.1);
    ASSERT_TRUE(engine::find("BeginnerPack"));
    const auto offersSoFar = [] { return StoreManager::getInstance()->storeSavedData.offers.saves["beginner"].size(); };
    ASSERT_EQ(offersSoFar(), 1u);

    startWithAWrongDate(game, 60);
    EXPECT_TRUE(EnergyMan::getInstance()->isUnlimitedEnergy());
    EXPECT_TRUE(engine::find("BeginnerPack"));
    EXPECT_EQ(offersSoFar(), 1u);
    EXPECT_TRUE(NewDailyTaskMan::getInstance()->canClaimTask(1));
    ASSERT_TRUE(hud().piggyControl);
    EXPECT_EQ(hud().piggyControl->_label_stored_gems->text(), "30");
    EXPECT_EQ(bonusDays(), days);
    EXPECT_FALSE(hud().spNewDailyBonus->activeSelf());

    startWithAWrongDate(game, kDay);
    EXPECT_TRUE(hud().spNewDailyBonus->activeSelf());
    EXPECT_EQ(storage().consecutiveLoginDays, days + 1);
}

}
