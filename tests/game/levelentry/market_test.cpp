#include "engine/data/preferences.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/kitchen/areas/area_config.h"
#include "game/levelentry/upgrade_man.h"
#include "game/state/economy/currency_flights.h"
#include "game/tutorials/guider_step.h"
#include "tests/game/state/world_game.h"

namespace {
using namespace zr;
using Balance = GameDataManager;

class Market : public WorldGame {
protected:
    static MapMarketConfig& market() { return *markets().IslandMarket.GetConfig("5"); }
    static MapMarketItemData& item() { return market().items.front(); }
    static void have(int coins, int diamonds) {
        Balance::SetCoinNumber(coins, CoinType::CoinType1);
        Balance::SetCoinNumberActual(coins, CoinType::CoinType1);
        Balance::SetCoinNumber(diamonds, CoinType::Diamond);
        Balance::SetCoinNumberActual(diamonds, CoinType::Diamond);
    }
    static int coins() { return Balance::GetCoinNumberActual(CoinType::CoinType1); }
    std::vector<std::unique_ptr<UpgradeConfigTemplate>> rows;
};

TEST_F(Market, MissingCoinsArePaidInGems) {
    for (auto [had, needed] : {std::pair{999, 1}, {950, 1}, {949, 2}, {0, 20}, {1000, 0}, {5000, 0}})
        EXPECT_EQ(gemsForShortfall(1000, had), needed) << had;
}

TEST_F(Market, ALevelIsBoughtWhollyOrNotAtAll) {
    const int price = nextLevelPrice(item())->cash;
    const int gemPrice = gemsForShortfall(price, 0);
    struct Case {
        const char* what;
        int coins, diamonds;
        bool bought;
    } cases[] = {{"coins", price + 7, 0, true},
                 {"both", price - 1, 3, true},
                 {"gems alone", 0, gemPrice, true},
                 {"a gem short", 0, gemPrice - 1, false}};
    for (const Case& c : cases) {
        item().CurrentLevel(0);
        have(c.coins, c.diamonds);
        EXPECT_EQ(bool(buyNextLevel(item(), {}, false)), c.bought) << c.what;
        EXPECT_EQ(item().CurrentLevel(), c.bought) << c.what;
        const int paidCoins = std::min(c.coins, price), paidGems = gemsForShortfall(price, c.coins);
        EXPECT_EQ(coins(), c.bought ? c.coins - paidCoins : c.coins) << c.what;
        EXPECT_EQ(gems(), c.bought ? c.diamonds - paidGems : c.diamonds) << c.what;
    }
    item().CurrentLevel(7);
    EXPECT_EQ(item().CurrentLevel(), 2);
    EXPECT_FALSE(buyNextLevel(item(), {}, false));
}

TEST_F(Market, APageThatEndsDuringTheFlightHasPaidNothing) {
    struct Bar : CurrencyFlights {
        Landed coins;
        engine::Seconds SubCoin(int, engine::Vec3, Landed landed) override {
            coins = landed;
            return 1;
        }
    } bar;
    bar.use();
    have(1, 1000);
    EXPECT_TRUE(buyNextLevel(item(), {}, false));
    EXPECT_EQ(gems(), 1000);
    EXPECT_EQ(item().CurrentLevel(), 0);
    bar.coins();
    EXPECT_LT(gems(), 1000);
    EXPECT_EQ(item().CurrentLevel(), 1);
}

TEST_F(Market, SavedMarketsGainWhatTheTablesGained) {
    item().CurrentLevel(1);
    market().IsUnlock(true);
    const std::string all = engine::preferences().getText("market_data_1");
    auto old = engine::fromRecordJson<IslandMarketConfig>(all);
    old.mapMarkets.front().items.pop_back();
    old.mapMarkets.pop_back();
    const auto restart = [](const std::string& saved) {
        engine::preferences().setText("market_data_1", saved);
        engine::destroyNow(engine::Ref<engine::Object>(markets().object()));
        Initializer::ClearSingletonStatus();
        markets();
        return engine::preferences().getText("market_data_1");
    };
    EXPECT_EQ(restart(engine::toRecordJson(old)), all);
    EXPECT_EQ(restart(all), all);

    enterPage();  // the progress of the map takes the levels over
    StorageMan::getInstance()->addGuiderStep(GuiderStep::UPGRADE_FOOD);
    restart(all.substr(0, all.size() / 2));
    EXPECT_EQ(item().CurrentLevel(), 1);
    EXPECT_TRUE(item().IsUnlock());
    EXPECT_TRUE(market().IsUnlock());
    EXPECT_FALSE(markets().IslandMarket.find("1")->IsUnlock());
    EXPECT_EQ(engine::preferences().getText("market_data_1_damaged"), all.substr(0, all.size() / 2));
}

TEST_F(Market, UpgradesReachTheProgressOfTheirMap) {
    item().CurrentLevel(2);
    enterPage();
    EXPECT_EQ(storage().getMapUpgradeData("5", true)->getUpgradeLevel(engine::toText(item().id)), 2);
    EXPECT_TRUE(markets().GetMapUpgradeData("77").empty());
}

TEST_F(SmallWorld, OpeningAMapPaysByTheCoinsOfTheIslandBefore) {
    MapMarketConfig& map = *markets().IslandMarket.GetConfig("1");
    for (auto [had, expected] : {std::pair{0, 1000}, {1, 1000}, {1000, 1000}, {1001, 2000}, {123456, 50000}}) {
        Balance::SetCoinNumberActual(had, CoinType::CoinType1);
        EXPECT_EQ(map.GetRewardData().back().count, expected) << had;
    }
    Balance::SetCoinNumberActual(2500, CoinType::CoinType1);
    map.GiveReward();
    EXPECT_EQ(map.GivenReward().back().count, 3000) << "what the popup shows";
    EXPECT_EQ(Balance::GetCoinNumberActual(CoinType::CoinType1), 5500);
}

TEST_F(Market, RecommendsKitchenPartsBeforeFoods) {
    MapMarketConfig map;
    const auto add = [&](int id, int type, int level, int priority, int owned = 0) {
        auto* row =
            new UpgradeConfigTemplate{.id = id, .type = type, .recommendLevel = level, .recommendPriority = priority};
        rows.emplace_back(row);
        MapMarketItemData& made = map.items.emplace_back();
        made.id = id;
        made._currentLevel = owned;
        made.ForceUnlock();
        made.tableConfig = row;
    };
    const auto best = [&] {
        map.CaculateReCommonendItem();
        const auto* found = map.GetRecommendItem();
        return found ? found->id : 0;
    };
    EXPECT_EQ(best(), 0);
    add(9, 0, 5011, 2);
    EXPECT_EQ(best(), 9);
    add(12, 0, 5011, 3);
    EXPECT_EQ(best(), 12);
    add(8, 0, 5011, 3);
    EXPECT_EQ(best(), 8);
    add(20, 1, 5011, 0);
    add(21, 1, 5011, 0);
    EXPECT_EQ(best(), 21) << "the last kitchen part";
    add(22, 1, 8011, 0);     // not due yet
    add(23, 1, 5011, 0, 2);  // at its highest level
    EXPECT_EQ(best(), 21);
}

TEST_F(Market, ShowsWhatAnUpgradeBrings) {
    // Every item of the packaged kitchens has a figure for each level, and improves at least one of them.
    for (MapMarketConfig& map : markets().IslandMarket.mapMarkets)
        for (MapMarketItemData& any : map.items) {
            bool improves = false;
            for (const auto& figures :
                 {markets().TryGetSellPrice(any), markets().TryGetCookCount(any), markets().TryGetCookTime(any)}) {
                if (figures.empty()) continue;
                EXPECT_GE(figures.size(), 3u) << map.mapID << " " << any.name;
                improves |= figures.front() != figures.back();
            }
            EXPECT_TRUE(improves) << map.mapID << " " << any.name;
        }
}

/// A kitchen with two ovens for bread (the second opens with level 1), one for soup, a stack of plates and a tray.
class Upgrades : public testing::Test {
protected:
    Upgrades() {
        map->mapId = 77;
        const auto formula = [&](const char* id, int output) {
            auto made = std::make_shared<FormulaConfig>();
            made->id = id;
            made->output = output;
            map->formulaConfigs.push_back(made);
        };
        formula("1", 501);
        formula("2", 502);
        formula("9", 599);
        const auto burnt = std::make_shared<FoodConfig>();
        burnt->id = "599";
        burnt->type = "d";
        map->foodConfigs.push_back(burnt);
        const auto oven = [&](int area, int formulaId, bool burns) {
            auto made = std::make_shared<CookComponentConfig>();
            made->areaId = area;
            made->gatherCount = "[1,2,2]";
            made->phases.push_back({.id = 0, .time = {"6", "5", "4"}, .formulaId = formulaId});
            if (burns) made->phases.push_back({.id = 1, .time = {"8", "8", "9"}, .formulaId = 9});
            map->cookAreaConfigs.push_back(made);
        };
        oven(1, 1, true);
        oven(2, 1, false);
        oven(3, 2, false);
        const auto unlock = std::make_shared<RegionUnlockConfig>();
        unlock->level = {"1"};
        map->regionUnlockConfigs.set(2, unlock);
        const auto plates = std::make_shared<DishComponentConfig>();
        plates->areaId = 4;
        plates->supplyMaterial = 700;
        map->dishAreaConfigs.push_back(plates);
        const auto tray = std::make_shared<TrayComponentConfig>();
        tray->areaId = 5;
        map->trayAreaConfigs.push_back(tray);
        ConfigMan::getInstance()->_Initialize();
        ConfigMan::getInstance()->mapDataConfigMap.set("77", map);
    }
    TestEngine game;
    std::shared_ptr<MapDataConfig> map = std::make_shared<MapDataConfig>();
};

TEST_F(Upgrades, AreToldInNumbers) {
    using enum UpgradeProfit::ProfitType;
    struct Case {
        std::vector<std::string> areas, foods;
        UpgradeProfit::ProfitType type;
        int before, after;                               // at the levels 0 and 1; -1: there is no such effect
    } cases[] = {{{"1", "2", "3"}, {}, CookArea, 1, 2},  // soup does not count as bread
                 {{"1", "2"}, {}, CookTime, 6, 5},      {{"1", "2"}, {}, CookBurnTime, 8, 8},
                 {{"2", "1"}, {}, CookBurnTime, 8, 8},  {{"2"}, {}, CookBurnTime, -1, -1},
                 {{"1"}, {}, CookGatherCount, 1, 2},    {{"4", "5"}, {}, DishArea, 2, 2},
                 {{"4"}, {}, CookArea, -1, -1},         {{}, {"501"}, FoodPrice, 0, 0}};
    for (const Case& c : cases) {
        UpgradeConfig row;
        row.areaIds = c.areas;
        row.foodIds = c.foods;
        const auto profits = UpgradeProfit::createFromUpgrade(row, *map);
        const auto found = std::ranges::find(profits, c.type, &UpgradeProfit::type);
        ASSERT_EQ(found != profits.end(), c.before >= 0) << int(c.type);
        if (found == profits.end()) continue;
        EXPECT_EQ(found->getValueAtLevel("77", 0), c.before) << int(c.type);
        EXPECT_EQ(found->getValueAtLevel("77", 1), c.after) << int(c.type);
    }
}

}
