#include "engine/data/preferences.h"
#include "game/config/config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/currency_flights.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "tests/support/test_engine.h"

namespace {
using namespace zr;
using Balance = GameDataManager;

/// The goods of the catalogue that the tests need, without its tables.
void addGoods() {
    const auto config = ConfigMan::getInstance();
    config->_Initialize();
    const std::pair<const char*, RewardType> goods[] = {
        {"101", RewardType::DIAMOND}, {"201", RewardType::COIN},  {"301", RewardType::UNLIMITED_ENERGY},
        {"302", RewardType::ENERGY},  {"1", RewardType::BOOST},   {"801", RewardType::UNLIMITED_BOOST},
        {"9", RewardType::BOOST},     {"999", RewardType::TROPHY}};
    for (auto& [id, type] : goods) {
        const auto good = std::make_shared<RewardCfg>();
        good->id = id;
        good->type = int(type);
        config->getCommonConfig()->rewardConfigMap.set(id, good);
    }
}

class Economy : public testing::Test {
protected:
    Economy() {
        storage().initFromJson();
        addGoods();
    }
    static void pass(int64_t seconds) { engine::clock().utcMilliseconds += seconds * 1000; }
    static int64_t now() { return engine::clock().utcSeconds(); }
    static int gems() { return Balance::GetCoinNumberActual(CoinType::Diamond); }
    static void setEnergy(int count, int64_t regeneratingSince) {
        engine::preferences().setInt("GameCoinPower", count);
        engine::preferences().setInt("GameCoinActualPower", count);
        engine::preferences().setText("PowerAutoAddTime", engine::toText(regeneratingSince));
        energy->CheckPowerState();
    }
    TestEngine game;
    static inline engine::Static<engine::Ref<EnergyMan>> energyMan{[] { return EnergyMan::getInstance(); }};
    struct {
        EnergyMan* operator->() const { return &**energyMan; }
    } static constexpr energy{};
};

TEST_F(Economy, IslandsHaveCoinsOfTheirOwn) {
    Balance::addCoinActual(50, 2);
    Balance::addCoinActual(7);
    EXPECT_EQ(Balance::GetCoinNumberActual(CoinType::CoinType1, 1), 7);
    EXPECT_EQ(Balance::GetCoinNumberActual(CoinType::CoinType1, 2), 50);
    EXPECT_EQ(engine::preferences().getInt("GameCoinIslandActual2"), 50);
    Balance::addDiamondActual(5);
    EXPECT_EQ(engine::preferences().getInt("GameCoinActualDiamond"), 5);
}

TEST_F(Economy, GemsAreSpentOnlyWhenThereAreEnough) {
    Balance::addDiamondActual(10);
    EXPECT_FALSE(DiamondMan::getInstance()->CostDiamond(11));
    EXPECT_EQ(gems(), 10);
    EXPECT_TRUE(DiamondMan::getInstance()->CostDiamond(10));
    EXPECT_EQ(gems(), 0);
    Balance::addDiamondActual(100);
    Balance::SetCoinNumber(70, CoinType::Diamond);  // 30 are on their way
    EXPECT_TRUE(DiamondMan::getInstance()->CostDiamond(20));
    EXPECT_EQ(gems(), 80);
    EXPECT_EQ(Balance::GetCoinNumber(CoinType::Diamond), 50);
    EXPECT_TRUE(DiamondMan::getInstance()->CostDiamond(60));
    EXPECT_EQ(Balance::GetCoinNumber(CoinType::Diamond), 0) << "never a debt";
}

TEST_F(Economy, EnergyComesBackOneByOne) {
    setEnergy(3, now() - 1000);
    EXPECT_EQ(energy->getEnergy(), 4);
    EXPECT_EQ(energy->autoAddEnergy(), "13:20");
    pass(800);
    energy->autoAddEnergy();
    EXPECT_TRUE(energy->isEnergyFull());

    pass(5000);  // a full store does not save time up
    EXPECT_TRUE(energy->costEnergy(1));
    EXPECT_EQ(energy->autoAddEnergy(), "15:00");
    EXPECT_EQ(energy->getEnergy(), 4);

    setEnergy(3, now() + 86400);  // the clock was corrected
    EXPECT_EQ(energy->autoAddEnergy(), "15:00");
    pass(900);
    energy->autoAddEnergy();
    EXPECT_EQ(energy->getEnergy(), 4);

    pass(-86400);  // and once more, while the game runs
    EXPECT_EQ(energy->autoAddEnergy(), "15:00");
}

TEST_F(Economy, EnergyThatIsGrantedButNotShownYetIsKept) {
    const auto balances = [] {
        return std::pair(Balance::GetCoinNumber(CoinType::Power), Balance::GetCoinNumberActual(CoinType::Power));
    };
    setEnergy(0, now());
    energy->addEnergyActual(4);
    pass(900);
    energy->autoAddEnergy();
    EXPECT_EQ(balances(), std::pair(1, 5));
    energy->costEnergy(1);
    EXPECT_EQ(balances(), std::pair(0, 4));
    energy->addEnergy(3);
    EXPECT_EQ(balances(), std::pair(3, 4)) << "showing grants nothing";
    energy->addEnergy(2);
    EXPECT_EQ(balances(), std::pair(5, 5));
}

TEST_F(Economy, ARewardWithoutSettingsIsLeftOut) {
    const auto rewards = RewardsMan::getInstance();
    const RewardData unknown{rewards->getRewardCfg("4711"), 1}, five{rewards->getRewardCfg("101"), 5};
    rewards->AddRewardsData(std::vector{unknown}, "daily_bonus", ResourcesFromType::none);
    rewards->AddRewardsData(std::vector{unknown, five}, "daily_bonus", ResourcesFromType::none);
    EXPECT_EQ(gems(), 5);
}

TEST_F(Economy, UnlimitedEnergyCostsNothingAndLeavesTheCount) {
    energy->SetPowerNumUpperLimit(true);
    setEnergy(2, now());
    energy->setUnlimitedEnergy(600);
    energy->setUnlimitedEnergy(100);
    engine::destroyNow((*energyMan)->object());  // the next start knows only what is stored
    Initializer::ClearSingletonStatus();
    *energyMan = EnergyMan::getInstance();
    EXPECT_TRUE(energy->costEnergy(1));
    pass(699);
    EXPECT_EQ(energy->autoAddEnergy(), "00:01");
    pass(1);
    energy->autoAddEnergy();
    EXPECT_FALSE(energy->isUnlimitedEnergy());
    EXPECT_EQ(energy->getEnergy(), 2);
    EXPECT_EQ(energy->getMaxEnergy(), 8);
}

TEST_F(Economy, GrantsOfEnergyKeepToTheCap) {
    setEnergy(4, now());
    energy->addEnergyActual(9);
    EXPECT_EQ(Balance::GetCoinNumberActual(CoinType::Power), 5);
    energy->changeEnergy(-2);
    EXPECT_EQ(Balance::GetCoinNumber(CoinType::Power), 0);
}

TEST_F(Economy, TimesOfFreeBoostsAddUp) {
    const auto boosts = BoostsMan::getInstance();
    boosts->AddUnlimitedBoost(BoostType::SUPER_COOK, 3600);
    boosts->AddUnlimitedBoost(BoostType::SUPER_COOK, 3600);
    EXPECT_FALSE(boosts->isBoostUnlimited(BoostType::SUPER_COOK));
    EXPECT_EQ(boosts->GetUnlimitedBoost("801"), 7200);
    boosts->AddRealUnlimitedBoost();
    EXPECT_TRUE(boosts->isBoostUnlimited(BoostType::SUPER_COOK));
    pass(7000);
    boosts->AddUnlimitedBoost(BoostType::SUPER_COOK, 600);
    EXPECT_EQ(boosts->GetUnlimitedBoost("801"), 800);
    boosts->setBoostInUse(BoostType::SUPER_COOK, true);
    pass(300);
    EXPECT_FALSE(boosts->isBoostUnlimited(BoostType::SUPER_COOK));
    EXPECT_TRUE(boosts->checkAndUseBoost(BoostType::SUPER_COOK)) << "it was free when it was chosen";
    boosts->clearBoostInUse();
    EXPECT_FALSE(boosts->checkAndUseBoost(BoostType::SUPER_COOK));
    boosts->AddRealUnlimitedBoost();
    EXPECT_EQ(boosts->GetUnlimitedBoost("801"), 600) << "a time that is over begins anew";
}

TEST_F(Economy, WhatWasFreeWithAClockAheadIsFreeNoLongerThanGranted) {
    constexpr int64_t kAhead = 40 * 86400;
    const auto boosts = BoostsMan::getInstance();
    const auto grantBoost = [&](int64_t seconds) {
        boosts->AddUnlimitedBoost(BoostType::SUPER_COOK, seconds);
        boosts->AddRealUnlimitedBoost();
    };
    pass(kAhead);
    energy->setUnlimitedEnergy(600);
    grantBoost(600);
    pass(-kAhead);
    energy->CheckPowerState();
    EXPECT_EQ(energy->autoAddEnergy(), "10:00");
    EXPECT_TRUE(boosts->isBoostUnlimited(BoostType::SUPER_COOK));
    grantBoost(300);
    EXPECT_EQ(boosts->GetUnlimitedBoost("801"), 900);
    pass(601);
    energy->CheckPowerState();
    EXPECT_FALSE(energy->isUnlimitedEnergy());
    EXPECT_EQ(boosts->GetUnlimitedBoost("801"), 299);
    pass(300);
    EXPECT_FALSE(boosts->isBoostUnlimited(BoostType::SUPER_COOK));
}

TEST_F(Economy, AUsedBoostIsGone) {
    const auto boosts = BoostsMan::getInstance();
    boosts->addBoost(BoostType::PUDDING, 1);
    EXPECT_TRUE(boosts->checkAndUseBoost(BoostType::PUDDING));
    EXPECT_FALSE(boosts->checkAndUseBoost(BoostType::PUDDING));
    EXPECT_EQ(boosts->getBoostCount(BoostType::PUDDING), 0);
}

TEST_F(Economy, WhatWouldHaveHelped) {
    using enum ELevelPassType;
    using enum BoostType;
    struct Case {
        ELevelPassType target;
        ELevelFailedType failure;
        BoostType boost;
    } cases[] = {
        {Happy, ELevelFailedType::Burnt, SUPER_COOK},          {ComboCount, ELevelFailedType::Burnt, SUPER_COOK},
        {Coin, ELevelFailedType::None, DOUBLE_PROFIT},         {Dish, ELevelFailedType::Leave, INSTANT_COOK},
        {ComboCount, ELevelFailedType::None, BoostType::None}, {Combo, ELevelFailedType::Drop, DOUBLE_PROFIT}};
    for (auto& c : cases) EXPECT_EQ(BoostsMan::recommendBoost(c.target, c.failure), c.boost);
}

TEST_F(Economy, RewardTextsAreReadPairByPair) {
    const auto rewards = RewardsMan::getInstance();
    const auto read = [&](const std::string& text) {
        std::string found;
        for (const RewardData& reward : rewards->getRewardDataListByStr(text))
            found += reward.config->id + "x" + engine::toText(reward.count) + " ";
        return found;
    };
    const std::pair<const char*, const char*> cases[] = {{"[101,50#302,1]", "101x50 302x1 "},
                                                         {"", ""},
                                                         {"[", ""},
                                                         {"[]", ""},
                                                         {"[101]", ""},
                                                         {"[x,1#101,5]", "101x5 "},
                                                         {"[4711,1]", ""},
                                                         {"[101,-5]", ""},
                                                         {"[101,99999999999#1,2]", "1x2 "},
                                                         {"[##,,#101,5,7]", "101x5 "}};
    for (auto& [text, expected] : cases) EXPECT_EQ(read(text), expected) << text;
}

TEST_F(Economy, EachRewardReachesItsOwnCounter) {
    const auto counters = [] {
        return std::vector<int64_t>{gems(),
                                    Balance::GetCoinNumberActual(CoinType::CoinType1, 2),
                                    Balance::GetAddPowerUnlimitedTime(),
                                    Balance::GetCoinNumberActual(CoinType::Power),
                                    storage().GetBoostDataCount(BoostType::SUPER_COOK),
                                    BoostsMan::getInstance()->GetUnlimitedBoost("801")};
    };
    energy->changeEnergy(1);
    storage().setBoostData(BoostType::SUPER_COOK, 2, false);
    CoinMan::getInstance()->coinIslandId = 2;  // the currency bar shows the other island
    const char* ids[] = {"101", "201", "301", "302", "1", "801", "999"};
    for (size_t i = 0; i < std::size(ids); ++i) {
        auto expected = counters();
        if (i < expected.size()) expected[i] += 3;
        const auto rewards = RewardsMan::getInstance();
        rewards->AddRewardData(rewards->getRewardCfg(ids[i]), 3, "daily_bonus", ResourcesFromType::get_daily);
        EXPECT_EQ(counters(), expected) << ids[i];
    }
}

TEST_F(Economy, ANumberAsReasonIsTheSourceOfGemsAndCoinsAlone) {
    const auto report = BMUtils::getInstance();
    report->BMGetBoostSource(BMGetBoostSource::checkIn);
    const auto rewards = RewardsMan::getInstance();
    for (const char* id : {"101", "201", "301", "1", "801"})
        rewards->AddRewardData(rewards->getRewardCfg(id), 1, "3", ResourcesFromType::none);
    EXPECT_EQ(report->BMGetBoostSource(), BMGetBoostSource::checkIn);
}

/// Flights that land when the test says so, or never.
struct Bar : CurrencyFlights {
    std::vector<Landed> flying;
    engine::Seconds AddDiamond(int, const Flight& flight) override {
        flying.push_back(flight.landed);
        return 1;
    }
    engine::Seconds AddCoin(int, const Flight& flight) override {
        flying = {flight.landed};  // the next flight of coins replaces the last one
        return 1;
    }
    std::vector<double> boostStarts;
    engine::Seconds AddBoostCount(BoostType, int, const Flight& flight) override {
        boostStarts.push_back(engine::clock().time);
        flight.landed();
        return 1;
    }
};

TEST_F(Economy, FlownRewardsAnswerOnce) {
    struct Case {
        const char* what;
        std::vector<Reward> rewards;
        bool lands;
        double seconds;
    } cases[] = {{"none", {}, true, 0},
                 {"without a flight: free boost, unknown kind", {{801, 60}, {999, 1}}, true, 0},
                 {"a boost away from the main page", {{1, 2}}, true, 0},
                 {"gems", {{101, 5}, {101, 5}}, true, 0},
                 {"coins, one flight replaced", {{201, 5}, {201, 5}}, true, 3.1},
                 {"a view that went away", {{101, 5}}, false, 3.1}};
    *PBase::s_curRunGameNumber = PageNumber::P001;
    for (const Case& c : cases) {
        int answers = 0;
        Bar bar;
        bar.use();
        RewardsMan::getInstance()->addRewardsWithAnimation(c.rewards, "", ResourcesFromType::none,
                                                           {.from = {}, .landed = [&] { ++answers; }});
        if (c.lands)
            for (auto& landed : bar.flying) {
                landed();
                landed();
            }
        EXPECT_EQ(answers, c.seconds == 0 ? 1 : 0) << c.what;
        game.advance(4);
        EXPECT_EQ(answers, 1) << c.what;
    }
}

TEST_F(Economy, OnTheMainPageBoostsFlyOneAfterTheOther) {
    Bar bar;
    bar.use();
    int answers = 0;
    *PBase::s_curRunGameNumber = PageNumber::P000;
    RewardsMan::getInstance()->addRewardsWithAnimation({{1, 1}, {801, 60}, {9, 1}, {1, 1}}, "", ResourcesFromType::none,
                                                       {.from = {}, .landed = [&] { ++answers; }});
    EXPECT_TRUE(BoostsMan::getInstance()->isBoostUnlimited(BoostType::SUPER_COOK)) << "its time starts at once";
    game.advance(0.5);
    ASSERT_EQ(bar.boostStarts.size(), 3u);
    for (int i : {1, 2}) EXPECT_NEAR(bar.boostStarts[i] - bar.boostStarts[i - 1], 0.1, 0.02);
    EXPECT_EQ(answers, 1);
}

TEST_F(Economy, ARewardNeverTouchesWhatIsNotShownYet) {
    Balance::SetCoinNumberActual(500, CoinType::Diamond);
    Balance::SetCoinNumber(100, CoinType::Diamond);
    int landed = 0;
    const auto rewards = RewardsMan::getInstance();
    rewards->addRewardWithAnimation(rewards->getRewardCfg("101"), 10, "", ResourcesFromType::none,
                                    {.from = {}, .landed = [&] { ++landed; }});
    EXPECT_EQ(gems(), 510);
    EXPECT_EQ(Balance::GetCoinNumber(CoinType::Diamond), 110);
    EXPECT_EQ(landed, 1);
}

TEST_F(Economy, GrantedFreeEnergyStartsOnceWithItsFlight) {
    const auto rewards = RewardsMan::getInstance();
    rewards->AddRewardData(rewards->getRewardCfg("301"), 600, "", ResourcesFromType::none);
    EXPECT_EQ(Balance::GetAddPowerUnlimitedTime(), 600);
    rewards->addRewardWithAnimation(rewards->getRewardCfg("301"), 60, "", ResourcesFromType::none, {});
    EXPECT_EQ(Balance::GetAddPowerUnlimitedTime(), 600) << "the first ones still wait";
    EXPECT_EQ(energy->autoAddEnergy(), "01:00");
}

TEST_F(Economy, AnUnknownLevelCostsNothing) {
    setEnergy(3, now());
    EXPECT_FALSE(GameMan::getInstance()->startLevel("77011", nullptr));
    EXPECT_EQ(energy->getEnergy(), 3);
    EXPECT_EQ(storage().lastLevel, "");
}

TEST_F(Economy, TheLoginBonusWaitsAfterItsClaim) {
    storage().getMapUpgradeData("5", false)->setLevelProgressInData("5121", true);
    struct Case {
        int64_t claimedBefore;
        bool open;
    } cases[] = {{599, false}, {600, true}, {0, true}, {-50, true}};
    for (auto& c : cases) {
        storage().lastClaimDailyBonusDay = 0;
        engine::preferences().setInt("daily_bonus_boot_secs", int(now() - c.claimedBefore));
        EXPECT_EQ(GameMan::getInstance()->canClaimDailyBonusToday(), c.open) << c.claimedBefore;
    }
    EXPECT_EQ(engine::preferences().getInt("daily_bonus_boot_secs"), 0) << "a time in the future is forgotten";
}

TEST_F(Economy, FailuresOfALevelAreCountedUntilItIsWon) {
    const auto game = GameMan::getInstance();
    game->setLevelFailData("5011", true, {}, ELevelFailedType::Burnt);
    game->setLevelFailData("5011", false, {}, ELevelFailedType::None);
    EXPECT_EQ(storage().levelFailData.get("5011").count, 2);
    EXPECT_EQ(storage().levelFailData.get("5011").failedType, -1);
    game->clearLevelFailData("5011");
    EXPECT_TRUE(storage().levelFailData.empty());
}

}
