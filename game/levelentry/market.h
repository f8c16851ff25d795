#pragma once
#include "game/config/rewards.h"
#include "game/foundation/singletons.h"
#include "game/foundation/util/data_manager.h"
#include "game/monetisation/billing/shop_product.h"

namespace zr {

struct MapRewardConfigTemplate;
struct UpgradeConfigTemplate;

/// One thing that can be improved in a kitchen, at level 0, 1 or 2.
class MapMarketItemData {
public:
    static constexpr int kHighestLevel = 2;

    std::string mapID, name;
    int unlockLevelId = 0;
    bool _isUnlock = false;
    int id = 0;
    int _currentLevel = 0;
    FIELDS(mapID, name, unlockLevelId, _isUnlock, id, _currentLevel)

    const UpgradeConfigTemplate* tableConfig = nullptr;  ///< the row of the current level; none when there is none
    engine::Handlers<int> OnLevelChanged;  ///< connect each with its owner: map icon and market page both listen
    engine::Handlers<bool> OnRecmoonedChanged;

    bool IsUnlock() const { return _isUnlock; }
    int CurrentLevel() const { return _currentLevel; }
    void CurrentLevel(int level);  ///< saves, and tells the listeners
    bool Recommend() const { return recommend; }
    void Recommend(bool value);
    bool Trynlock();  ///< true when it just opened
    void ForceUnlock() { _isUnlock = true; }
    void GenerateTableConfig();

private:
    bool recommend = false;
};

/// The market of one map. It opens with the map, its items each with a level.
class MapMarketConfig {
public:
    std::string mapID;
    bool isUnlock = false;
    std::vector<MapMarketItemData> items;
    bool isGiveReward = false;
    FIELDS(mapID, isUnlock, items, isGiveReward)

    bool IsUnlock() const { return isUnlock; }
    void IsUnlock(bool value);
    bool IsAllMaxLevel() const;
    bool isAllMaxLevel() const { return IsAllMaxLevel(); }

    void CaculateReCommonendItem();
    /// Whether `a` is recommended rather than `b`, the choice so far. Kitchen parts come first, the last of them; then
    /// what was due earlier, is more important, or came first.
    static bool isBetter(const UpgradeConfigTemplate& a, const UpgradeConfigTemplate* b);
    MapMarketItemData* GetRecommendItem();

    // The reward for opening the map
    const MapRewardConfigTemplate* GetRewardConfig() const;
    static std::vector<RewardData> Cast2RewardData(const std::string& reward);  ///< "101,50#302,1"
    std::vector<RewardData> GetRewardData() const;
    void GiveReward();
    const std::vector<RewardData>& GivenReward() const { return givenReward; }  ///< what `GiveReward` granted last

private:
    std::vector<RewardData> givenReward;
};

/// All markets, in the order of the world.
class IslandMarketConfig {
public:
    std::vector<MapMarketConfig> mapMarkets;
    FIELDS(mapMarkets)

    MapMarketConfig* GetConfig(const std::string& mapId);  ///< with a fresh recommendation; none for an unknown map
    DictionaryEx<std::string, std::string> GetConfigDir(const std::string& mapId) const;
    MapMarketConfig* find(const std::string& mapId);
};

/// The kitchen markets of all maps: saved as a whole with every change.
class MapmarketController : public ZRMonoSingleton<MapmarketController, endsWithSave(10)> {
public:
    IslandMarketConfig IslandMarket;

    void SaveData() const;
    void UnlockMap(const std::string& mapId);
    bool TryUnlockAndSetProgress(int mapId, int level);  ///< for developers
    DictionaryEx<std::string, std::string> GetMapUpgradeData(const std::string& mapId) const {
        return IslandMarket.GetConfigDir(mapId);  ///< item id to level
    }
    static const UpgradeConfigTemplate* GetConfigByData(const MapMarketItemData& item);
    static const UpgradeConfigTemplate* GetConfigByData(int mapId, const std::string& name, int level);

    // Figures of an item by its level; empty for an item that has none of the kind
    static std::vector<std::string> TryGetSellPrice(const MapMarketItemData& item);
    static std::vector<std::string> TryGetCookCount(const MapMarketItemData& item);
    static std::vector<std::string> TryGetCookTime(const MapMarketItemData& item);

protected:
    void Initialize() override;

private:
    static IslandMarketConfig LoadData();
};

/// What the next level of an item costs the player now. Missing coins are paid in gems, fifty coins each.
struct MarketPrice {
    int cash = 0;                 ///< in coins
    int coins = 0, diamonds = 0;  ///< what would be paid
    bool affordable = false;
};
int gemsForShortfall(int price, int coins);
std::optional<MarketPrice> nextLevelPrice(const MapMarketItemData& item);  ///< none at the highest level

/// Buys the next level. Coins and gems fly to `target`; with the landing of the coins all is paid and the level is
/// there, and whatever ends the page before leaves everything as it was. Answers after how many seconds the popup may
/// close; none when nothing was bought.
std::optional<engine::Seconds> buyNextLevel(const MapMarketItemData& item, engine::Vec3 target, bool recommended);

}
