#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/iap_manager.h"
#include "game/state/save/offer_records.h"

namespace zr {

enum class StorePageType { none, package, diamond, boosts };
ENGINE_ENUM(StorePageType, none, package, diamond, boosts)

struct StoreSavedInfo {
    std::string index;
    int64_t lastBuyTime = 0;
    int buyCount = 0;
    FIELDS(index, lastBuyTime, buyCount)
};

/// What the player has paid and bought so far.
struct StoreSavedData {
    float accumulatedPaymentUS = 0, maxSinglePurchase = 0, purchaseCount = 0;
    int64_t lastPaymentAt = 0;
    DictionaryEx<StorePageType, std::vector<StoreSavedInfo>> storeinfos;
    Offers offers;
    std::string currentBuySkuid, lastRefeshNoadsPackageTime = "0", lastSpecialPackage;
    FIELDS(accumulatedPaymentUS, maxSinglePurchase, purchaseCount, lastPaymentAt, storeinfos, offers, currentBuySkuid,
           lastRefeshNoadsPackageTime, lastSpecialPackage)

    StoreSavedInfo& GetInfo(StorePageType type, const std::string& index);  ///< a new entry for a first purchase
    void countPurchase(StoreSavedInfo& info, float price);
};

/// Turns what was paid for into goods.
class StoreManager : public ZRMonoSingleton<StoreManager> {
public:
    StoreSavedData storeSavedData;
    void SaveData() const;

    struct Grant {
        bool recognised = false;  ///< the SKU belongs to a product; one bought before may grant nothing more
        std::vector<RewardData> rewards;
    };
    /// Grants what a SKU stands for, also when it is no longer on sale.
    Grant HandleShuInfo(const IapManager::SkuInfo& info);
    static std::vector<RewardData> CombineReward(const std::vector<RewardData>& lis1,
                                                 const std::vector<RewardData>& lis2);

protected:
    void Initialize() override;

private:
    std::vector<RewardData> HandleGemPurchase(const ShopProduct& data);
    std::vector<RewardData> HandlePackagePurchase(const SpecialOfferConfig& itemData);
    void grant(const std::vector<RewardData>& rewards, StorePageType page, const std::string& sku);
    bool markChainStep(const SpecialOfferConfig& itemData);
};

}
