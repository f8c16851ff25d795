#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/config/rewards.h"

// What can be sold, as typed records of the design tables.
namespace zr {

struct ShopConfigTemplate;
struct SpecialOfferConfigTemlate;

enum StoreType {
    STORE_TYPE_GEMS = 0,
    STORE_TYPE_VIP = 1,
    STORE_TYPE_COINS = 2,
    STORE_TYPE_BOOST = 4,
    STORE_TYPE_UPDATE_HOURLY = 5,
    STORE_TYPE_SPECIAL_OFFER = 10,
    STORE_TYPE_PACKAGE = 11,
    STORE_TYPE_PIGGY_BANK = 12,
    STORE_TYPE_ULIMIT_ENERGY = 13,
    STORE_TYPE_FULL_STORE = 14,
    STORE_TYPE_CUSTOMER = 15,
    STORE_TYPE_CUSTOMER_VOUCHER = 16,
    STORE_TYPE_CUSTOMER_VOUCHER_BUNDLE = 17,
    STORE_TYPE_REMOVE_AD = 18,
    STORE_TYPE_BATTLE_PASS = 19,
};

enum ProductType {
    PRODUCT_TYPE_CHIP = 0,
    PRODUCT_TYPE_GEM = 1,
    PRODUCT_TYPE_VIP = 2,
    PRODUCT_TYPE_STAR = 3,
    PRODUCT_TYPE_BOOST = 4,
};

enum class IapType { Consumable = 1, Non_Consumable = 2 };

enum class SpecialOfferType {
    None = 0,
    LimitTimeOffer = 1,
    Package = 2,
    Activity = 3,
    Condition = 4,
    Daily = 5,
    Boost = 6,
    NewSpecialOffer = 7,
    BattlePassScore = 8,
    BattlePass = 9,
    RemoveAdGroup = 10,
    OnlyRemoveAD = 11,
};

/// One good of a product and how many of it.
struct RewardData {
    std::shared_ptr<RewardCfg> config;
    int count = 0;
};

/// "101,5;201,300" → its goods; ids that the catalogue lacks are left out.
std::vector<RewardData> parseRewardData(const std::string& text);

/// Something sellable: a row of the shop table, or a boost for gems (`BoostConfig::getShopProduct`).
class ShopProduct {
public:
    std::string id, note, name, description;
    bool is_activity_package = false;
    int amount = 0;  ///< gems of a table product, boosts of a boost product
    float price = 0, discount = 0;
    std::string pid;  ///< at the billing service
    bool isBest = false, isPopular = false;
    std::string icon;
    StoreType productType = STORE_TYPE_GEMS;
    std::string title, image;
    int showInShop = 0, order = 0;
    std::string rewardstring, addrewardstring, additionalAmountWhenFirstBuytring;
    std::vector<RewardData> reward, addreward, additionalAmountWhenFirstBuy;  ///< always; later ones; the first one
    BoostType boostType = BoostType::None;
    ProductType type = PRODUCT_TYPE_CHIP;
    int onePrice = 0;
    bool recommend = false;
    IapType iapType = IapType::Consumable;

    void unmarshal(const ShopConfigTemplate& row);
    void GenerateData();                  ///< the three lists anew from their texts
    std::string GetCurrentPrice() const;  ///< as the billing service words it, else the table's
};

/// A special offer; −1 in a time, a length or a count means that there is no bound.
class SpecialOfferConfig {
public:
    int id = 0;
    SpecialOfferType offerType = SpecialOfferType::None;
    int shopItemId = 0;
    std::string group;
    int maxOfferCount = 0, maxBuyCount = 0;
    int64_t startTime = 0, endTime = 0;
    int duration = 0, cdTime = 0;
    std::vector<std::string> openType, openTypeParam;  ///< one condition for each entry
    std::string title, desc, discount, originPrice, curPrice;
    std::vector<std::string> rewardItemList, rewardItemCountList;
    float discountNum = 0;
    int collectType = 0;
    bool serverControlTime = false, serverControlVisible = false, open = true;
    std::string activityName, discountDisplay, icon, iapLevel;
    int _level = 0;
    int loop = 0, shareMaxBuyCountGroup = -1, maxBuySubGroup = 0, ipaLevelShareId = -1, diamondNotEnough = 0;
    std::vector<std::string> openTypeParam_b;
    std::string iapid;
    IapType iapType = IapType::Consumable;
    std::vector<RewardData> rewards;
    std::string mainSceneClickIcon, popupWindowOnMainSceneStart;

    void unmarshal(const SpecialOfferConfigTemlate& row);
    std::string GetCurrentPrice() const;   ///< as the billing service words it, else the table's
    std::string GetOriginalPrice() const;  ///< before the discount; empty while the service does not know the product
};

}
