/*
 * Keeps the upgrade markets of all maps, prices their items and sells the next level of an item.
 * `Initialize` loads the saved markets, appends what the tables have gained and finds the table
 * row of each item; the other functions then work on the items in `IslandMarket`. A purchase runs
 * from `nextLevelPrice` through `buyNextLevel`, which starts the flights, to `deliverLevel`, which
 * takes the gems, sends the reports and raises the level. Setting a level or opening an item or
 * map saves all markets, not just the one that changed.
 */
#include "game/levelentry/market.h"

#include "game/config/auto_config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/upgrade_man.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/currency_flights.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guider_step.h"

namespace zr {

namespace {
// Saves what the singleton holds. A setter called on an item that is still being built would
// therefore save the markets without it, which is why `newMarkets` writes the fields directly.
void saveAll() { MapmarketController::getInstance()->SaveData(); }
}

// One item

void MapMarketItemData::CurrentLevel(int level) {
    // A level of 5 becomes 2, and -1 becomes 0. The row is renewed before the listeners are told,
    // so they find a `tableConfig` that fits the new level.
    _currentLevel = std::clamp(level, 0, kHighestLevel);
    GenerateTableConfig();
    saveAll();
    OnLevelChanged(_currentLevel);
}
void MapMarketItemData::Recommend(bool value) {
    // Not among the saved fields: `CaculateReCommonendItem` works it out anew. Listeners are told
    // even when the value stays the same.
    recommend = value;
    OnRecmoonedChanged(value);
}
bool MapMarketItemData::Trynlock() {
    // An item that is already open also answers false, so a caller sees true once, at the moment
    // of opening. `ForceUnlock` skips this test and does not save.
    if (_isUnlock || !LevelHelper::isLevelOpen(engine::toText(unlockLevelId))) return false;
    _isUnlock = true;
    saveAll();
    return true;
}
void MapMarketItemData::GenerateTableConfig() { tableConfig = MapmarketController::GetConfigByData(*this); }

// One map

void MapMarketConfig::IsUnlock(bool value) {
    isUnlock = value;
    saveAll();
}
bool MapMarketConfig::IsAllMaxLevel() const {
    // Also true for a market without items.
    return std::ranges::all_of(items,
                               [](auto& item) { return item.CurrentLevel() == MapMarketItemData::kHighestLevel; });
}

bool MapMarketConfig::isBetter(const UpgradeConfigTemplate& a, const UpgradeConfigTemplate* b) {
    constexpr int kKitchen = int(UpgradeType::COOK);
    // A kitchen part wins against whatever was chosen before, so among several the last in the
    // list remains.
    if (!b || a.type == kKitchen) return true;
    if (b->type == kKitchen) return false;
    // The smaller tuple wins. The priority is negated so that the higher one comes first: at equal
    // level, priority 5 gives -5 and beats priority 1 with -1. The id settles a tie.
    return std::tuple(a.recommendLevel, -a.recommendPriority, a.id) <
           std::tuple(b->recommendLevel, -b->recommendPriority, b->id);
}

void MapMarketConfig::CaculateReCommonendItem() {
    const auto newest = GameWorld::getInstance()->newestLevel;
    // Without a newest level nothing can be compared, and the earlier marks stay.
    if (!newest) return;
    const auto isDue = [&](const MapMarketItemData& item) {
        // Due means that the item has a row and a level left to buy, is open or could be opened,
        // and that its recommended level does not lie beyond the newest one. The row is tested
        // first because the last condition reads it.
        return item.tableConfig && item.CurrentLevel() < MapMarketItemData::kHighestLevel &&
               (item.IsUnlock() || LevelHelper::isLevelOpen(engine::toText(item.unlockLevelId))) &&
               IslandMan::getInstance()->compareLevel(engine::toText(item.tableConfig->recommendLevel),
                                                      newest->levelId) <= 0;
    };
    MapMarketItemData* best = nullptr;
    for (MapMarketItemData& item : items) {
        // Every mark is cleared on the way and one is set after the loop, so at most one item is
        // recommended. The chosen item may send its listeners false and then true.
        item.Recommend(false);
        if (isDue(item) && isBetter(*item.tableConfig, best ? best->tableConfig : nullptr)) best = &item;
    }
    if (best) best->Recommend(true);
}
MapMarketItemData* MapMarketConfig::GetRecommendItem() {
    const auto found = std::ranges::find_if(items, [](auto& item) { return item.Recommend(); });
    return found == items.end() ? nullptr : &*found;
}

const MapRewardConfigTemplate* MapMarketConfig::GetRewardConfig() const {
    for (const auto* row : MapRewardConfigTemplateByte::Lis())
        if (row->key == mapID) return row;
    return nullptr;
}
std::vector<RewardData> MapMarketConfig::Cast2RewardData(const std::string& reward) {
    return RewardsMan::getInstance()->parsePairs(reward);
}
std::vector<RewardData> MapMarketConfig::GetRewardData() const {
    const MapRewardConfigTemplate* row = GetRewardConfig();
    if (!row) return {};
    auto rewards = Cast2RewardData(row->reward);
    if (row->coinMax != 0) {  // the more coins the player had on the island before, the more there are to start with
        // The island before the current one, but not below 1: on island 1 its own coins are
        // counted.
        const int island = std::max(IslandMan::getInstance()->getCurrentIslandID() - 1, 1);
        const int64_t had = GameDataManager::GetCoinNumberActual(CoinType::CoinType1, island);
        // Rounds up to full thousands, with 1000 as the least: 2300 coins give 3000, and none give
        // 1000. `coinMax` then caps the result, so with a cap of 2500 the 3000 become 2500.
        const int64_t coins = std::max<int64_t>((had + 999) / 1000 * 1000, 1000);
        rewards.push_back(
            {std::make_shared<RewardCfg>(reward_id::kCoins), int(std::min<int64_t>(coins, row->coinMax))});
    }
    return rewards;
}
void MapMarketConfig::GiveReward() {
    // Kept in the member, so that `GivenReward` tells what was granted even when the balances
    // behind `GetRewardData` have changed since. Each call grants again: `isGiveReward` is neither
    // read nor set here, so the caller decides whether the reward is due.
    givenReward = GetRewardData();
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::unlockMap);
    RewardsMan::getInstance()->AddRewardsData(givenReward, "", ResourcesFromType::none);
    for (const RewardData& reward : givenReward) {
        // Gems are recognised by their id, coins by their type. Other rewards are granted without
        // one of these two reports.
        if (reward.config->id == reward_id::kGems)
            BrightmoorHelper::Track("getDiamond",
                                    {13, reward.count, GameDataManager::GetCoinNumberActual(CoinType::Diamond)});
        if (RewardType(reward.config->type) == RewardType::COIN)
            BrightmoorHelper::Track("getCoin",
                                    {14, reward.count, GameDataManager::GetCoinNumberActual(CoinType::CoinType1),
                                     IslandMan::getInstance()->getCurrentIslandID()});
    }
}

// All maps

MapMarketConfig* IslandMarketConfig::find(const std::string& mapId) {
    // The pointer leads into the vector and is valid until a market is added. Unlike `GetConfig`,
    // this leaves the recommendation alone.
    const auto found = std::ranges::find(mapMarkets, mapId, &MapMarketConfig::mapID);
    return found == mapMarkets.end() ? nullptr : &*found;
}
MapMarketConfig* IslandMarketConfig::GetConfig(const std::string& mapId) {
    MapMarketConfig* market = find(mapId);
    // More than a lookup: this can call the recommendation listeners of every item in the market.
    if (market) market->CaculateReCommonendItem();
    return market;
}
DictionaryEx<std::string, std::string> IslandMarketConfig::GetConfigDir(const std::string& mapId) const {
    DictionaryEx<std::string, std::string> levels;
    const auto market = std::ranges::find(mapMarkets, mapId, &MapMarketConfig::mapID);
    if (market != mapMarkets.end())
        for (auto& item : market->items) levels.set(engine::toText(item.id), engine::toText(item.CurrentLevel()));
    return levels;
}

namespace {
constexpr const char* kSaveKey = "market_data_1";

/// The first restaurant's market opens with its lesson, the others with their restaurant.
bool isMarketOpen(int mapId) {
    // Both conditions hold for the first map: it has to be usable and its upgrade lesson done. For
    // other maps the lessons do not matter.
    const auto& lessons = storage().guiderStepArray;
    return IslandMan::getInstance()->isMapUsable(mapId) &&
           (mapId != GlobalConfig::firstMapID || std::ranges::count(lessons, GuiderStep::UPGRADE_FOOD) > 0);
}

/// What the tables sell, as far as the player's progress says that it was bought: all closed in a new game.
IslandMarketConfig newMarkets() {
    IslandMarketConfig markets;
    const auto config = ConfigMan::getInstance();
    config->_Initialize();
    for (auto& [mapId, island] : config->mapIslandMap) {
        MapMarketConfig& market = markets.mapMarkets.emplace_back();
        market.mapID = mapId;
        market.isUnlock = isMarketOpen(Util::toId(mapId));
        const MapUpgradeData* progress = storage().upgradeData.mapUpgradeData.find(mapId);
        for (auto& [id, bundle] : config->loadMapDataConfig(mapId)->upgradeConfigs) {
            // The name comes from the first row, so a bundle without rows cannot become an item.
            if (bundle->upgradeConfigList.empty()) continue;
            MapMarketItemData& item = market.items.emplace_back();
            item.id = bundle->id;
            item.mapID = mapId;
            item.name = bundle->upgradeConfigList.front()->name;
            item.unlockLevelId = bundle->unlockLevel;
            // A map or item without recorded progress starts at level 0.
            const int level = progress ? progress->getUpgradeLevel(engine::toText(item.id)) : 0;
            item._currentLevel = std::clamp(level, 0, MapMarketItemData::kHighestLevel);
            // A level above 0 can only have been bought, so the item must be open. At level 0 it
            // stays closed until `Trynlock` or `ForceUnlock`.
            item._isUnlock = item._currentLevel > 0;
        }
    }
    return markets;
}

/// Appends what the tables gained since the last save.
void addMissing(IslandMarketConfig& saved, const IslandMarketConfig& tables) {
    for (const MapMarketConfig& market : tables.mapMarkets) {
        // Looked up anew for each market, since the `push_back` below may move the whole vector.
        // What was saved wins: a known item keeps its saved level, name and unlock level, and an
        // item that has left the tables is not removed.
        MapMarketConfig* known = saved.find(market.mapID);
        if (!known) {
            saved.mapMarkets.push_back(market);
            continue;
        }
        for (const MapMarketItemData& item : market.items)
            if (std::ranges::find(known->items, item.id, &MapMarketItemData::id) == known->items.end())
                known->items.push_back(item);
    }
}
}

void MapmarketController::Initialize() {
    IslandMarket = LoadData();
    // Writes the merged state at once, so that markets and items new in the tables are in the save
    // before the first purchase.
    SaveData();
}
IslandMarketConfig MapmarketController::LoadData() {
    auto markets = PlayerPrefsEx::GetJson<IslandMarketConfig>(kSaveKey);
    // An empty save is filled completely here, so a new game needs no branch of its own.
    addMissing(markets, newMarkets());
    for (MapMarketConfig& market : markets.mapMarkets)
        for (MapMarketItemData& item : market.items) item.GenerateTableConfig();
    return markets;
}
void MapmarketController::SaveData() const { PlayerPrefsEx::SetJson(kSaveKey, IslandMarket); }

void MapmarketController::UnlockMap(const std::string& mapId) {
    // `GetConfig` also renews the recommendation, here still before the market is marked as open.
    MapMarketConfig* market = IslandMarket.GetConfig(mapId);
    if (!market) return;
    market->IsUnlock(true);
    if (const auto newest = LevelHelper::GetMaxUnlockedLevelConfig())
        UserDataManager::getInstance()->MaxUnlockLevelId(newest->levelId);
}
bool MapmarketController::TryUnlockAndSetProgress(int mapId, int level) {
    MapMarketConfig* market = IslandMarket.GetConfig(engine::toText(mapId));
    if (!market) return false;
    market->IsUnlock(true);
    for (MapMarketItemData& item : market->items) {
        // Does not save by itself; the change of level right after it does, and also clamps the
        // level.
        item.ForceUnlock();
        item.CurrentLevel(level);
    }
    return true;
}

namespace {
const UpgradeConfigTemplate* findRow(int mapId, const std::string& name, int level, std::optional<int> id) {
    // With an id the row has to match it as well. Without one, the first row with this map, name
    // and level is taken.
    for (const auto* row : UpgradeConfigTemplateByte::Lis())
        if (row->mapid == mapId && row->level == level && row->name == name && (!id || row->id == *id)) return row;
    return nullptr;
}
}
const UpgradeConfigTemplate* MapmarketController::GetConfigByData(const MapMarketItemData& item) {
    return findRow(Util::toId(item.mapID), item.name, item.CurrentLevel(), item.id);
}
const UpgradeConfigTemplate* MapmarketController::GetConfigByData(int mapId, const std::string& name, int level) {
    return findRow(mapId, name, level, std::nullopt);
}

std::vector<std::string> MapmarketController::TryGetSellPrice(const MapMarketItemData& item) {
    // Only dishes have a price, and the first food of the list stands for the dish.
    if (!item.tableConfig || item.tableConfig->type != int(UpgradeType::DISH)) return {};
    const auto foods = bracketList(item.tableConfig->foodIds);
    const auto* food = foods.empty() ? nullptr : FoodConfigTemplateByte::Tem({foods.front()});
    return food ? bracketList(food->price) : std::vector<std::string>();
}
std::vector<std::string> MapmarketController::TryGetCookCount(const MapMarketItemData& item) {
    if (!item.tableConfig || bracketList(item.tableConfig->areaIds).empty()) return {};
    return UpgradeMan::getInstance()->GetItemData(&item);
}
std::vector<std::string> MapmarketController::TryGetCookTime(const MapMarketItemData& item) {
    if (!item.tableConfig) return {};
    // The order of the item's areas counts, not that of the table: the first area that has a row
    // gives the times.
    for (const std::string& area : bracketList(item.tableConfig->areaIds))
        for (const auto* row : CookAreaConfigTemplateByte::Lis())
            if (row->areaId == area) return bracketList(row->phaseTime1);
    return {};
}

// Buying

int gemsForShortfall(int price, int coins) { return std::max((price - coins + 49) / 50, 0); }

std::optional<MarketPrice> nextLevelPrice(const MapMarketItemData& item) {
    const int next = item.CurrentLevel() + 1;
    const auto* row = MapmarketController::GetConfigByData(Util::toId(item.mapID), item.name, next);
    // None both when the tables have no such row and when the item already stands at the highest
    // level.
    if (!row || next > MapMarketItemData::kHighestLevel) return std::nullopt;
    const int coins = GameDataManager::GetCoinNumber(CoinType::CoinType1);
    // Coins are used up before gems step in. With a price of 120 and 70 coins, 70 coins are paid
    // and the missing 50 cost one gem.
    MarketPrice price{.cash = row->cash, .coins = std::min(row->cash, coins)};
    // Each begun fifty counts in full: 120 missing coins give (120 + 49) / 50 = 3 gems. With the
    // exact price in hand it is 49 / 50 = 0, and a surplus turns negative and is raised to 0.
    price.diamonds = gemsForShortfall(row->cash, coins);
    // Without a shortfall the gems are not looked at; otherwise they have to cover all of it.
    price.affordable = price.diamonds == 0 || price.diamonds <= GameDataManager::GetCoinNumber(CoinType::Diamond);
    return price;
}

namespace {
/// The gems go, the level comes and the reports leave: all in one step, when the coins have landed.
void deliverLevel(const std::string& mapId, int itemId, const MarketPrice& paid, bool recommended) {
    // This may run well after the tap, so market and item are found again by their ids instead of
    // through pointers that a growing vector would leave dangling. If either is gone, no gems are
    // taken and no level is raised.
    MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.find(mapId);
    if (!market) return;
    const auto item = std::ranges::find(market->items, itemId, &MapMarketItemData::id);
    if (item == market->items.end()) return;

    const auto* newest = GameWorld::getInstance()->newestLevel.get();
    // Read before the gems are lowered below, because the report subtracts the payment itself.
    const int diamondsBefore = GameDataManager::GetCoinNumber(CoinType::Diamond);
    if (paid.coins > 0) {
        // Gems are needed only when the coins fall short, and then all coins are spent, so 0 is
        // left.
        const int left = paid.diamonds > 0 ? 0 : GameDataManager::GetCoinNumberActual(CoinType::CoinType1);
        BrightmoorHelper::Track("useCoin",
                                {1, paid.coins, left, itemId, mapId, IslandMan::getInstance()->getCurrentIslandID()});
    }
    if (paid.diamonds == 0) {
        DunlinTrackHelper::SendResourceUseEvent(newest, CoinType::CoinType1, ResourcesFromType::use_upgrade, paid.coins,
                                                -1);
    } else {
        // Both balances get the same value and never fall below 0: 10 gems less 3 leave 7 in each.
        const int gems = GameDataManager::GetCoinNumberActual(CoinType::Diamond) - paid.diamonds;
        GameDataManager::SetCoinNumber(std::max(gems, 0), CoinType::Diamond);
        GameDataManager::SetCoinNumberActual(std::max(gems, 0), CoinType::Diamond);
        // A mixed payment is reported as one event with both currencies, not as two.
        if (paid.coins > 0)
            DunlinTrackHelper::SendResourceUseEvent(newest,
                                                    {{std::make_shared<RewardCfg>(reward_id::kCoins), paid.coins},
                                                     {std::make_shared<RewardCfg>(reward_id::kGems), paid.diamonds}},
                                                    ResourcesFromType::use_upgrade);
        else
            DunlinTrackHelper::SendResourceUseEvent(newest, CoinType::Diamond, ResourcesFromType::use_upgrade,
                                                    paid.diamonds, -1);
        AdJustHelper::UseAct(EUseAct::UsegemsUpgrade);
        BrightmoorHelper::Track("useDiamond", {1, paid.diamonds, diamondsBefore - paid.diamonds, itemId, mapId});
    }
    // 1 stands for coins alone, 2 for coins and gems together, 3 for gems alone.
    const int payment = paid.diamonds == 0 ? 1 : paid.coins > 0 ? 2 : 3;
    BrightmoorHelper::Track("upgrade", {3, "", itemId, payment, int(recommended), mapId});
    // The setter renews the row, saves and tells the listeners, so this one call makes the new
    // level visible everywhere.
    item->CurrentLevel(item->CurrentLevel() + 1);
}
}

std::optional<engine::Seconds> buyNextLevel(const MapMarketItemData& item, engine::Vec3 target, bool recommended) {
    // Priced once here; flights and delivery share these numbers, even if the balance changes in
    // between.
    const std::optional<MarketPrice> price = nextLevelPrice(item);
    if (!price || !price->affordable) return std::nullopt;
    // Takes copies of the ids and the price, since the item passed in may no longer exist when the
    // coins land.
    const auto deliver = [=, mapId = item.mapID, id = item.id] { deliverLevel(mapId, id, *price, recommended); };
    CurrencyFlights& flights = CurrencyFlights::current();
    // The gems only fly, and start first: their label counts down from the balance that `deliver` has yet to lower.
    engine::Seconds wait = price->diamonds > 0 ? flights.SubDiamond(price->diamonds, target, {}, true) : 0;
    // `deliver` travels with the coins, so the level waits for their landing. When no coins are
    // paid it runs at once, before this function returns. The longer of the two flights sets the
    // waiting time.
    if (price->coins > 0)
        wait = std::max(wait, flights.SubCoin(price->coins, target, deliver));
    else
        deliver();
    // Half a second more whenever gems were paid: with flights of 1 and 1.5 seconds the popup may
    // close after 2.
    if (price->diamonds > 0) wait += 0.5;
    return wait;
}

}
