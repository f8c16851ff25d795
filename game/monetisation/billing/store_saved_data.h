#pragma once
#include "game/state/save/offer_records.h"

namespace zr {

enum class StorePageType { none, package, diamond, boosts };
ENGINE_ENUM(StorePageType, none, package, diamond, boosts)

/// How often one item of the store was bought.
struct StoreSavedInfo {
    std::string index;  ///< the id of a product or an offer
    int64_t lastBuyTime = 0;
    int buyCount = 0;
    FIELDS(index, lastBuyTime, buyCount)

    void countPurchase();  ///< one more, now
};

/// What the player has paid and bought so far. `StoreManager` holds and saves it.
struct StoreSavedData {
    using Pages = DictionaryEx<StorePageType, std::vector<StoreSavedInfo>>;

    float accumulatedPaymentUS = 0;
    float maxSinglePurchase = 0;  ///< the highest price point that the average purchase has reached at a start
    float purchaseCount = 0;
    int64_t lastPaymentAt = 0;  ///< boosts bought for gems count too
    Pages storeinfos;
    Offers offers;
    std::string currentBuySkuid;
    std::string lastRefeshNoadsPackageTime = "0", lastSpecialPackage;  ///< the day's remove-ads offer: when, its SKU
    FIELDS(accumulatedPaymentUS, maxSinglePurchase, purchaseCount, lastPaymentAt, storeinfos, offers, currentBuySkuid,
           lastRefeshNoadsPackageTime, lastSpecialPackage)

    float PurchaseCount() const { return purchaseCount; }
    void PurchaseCount(float count);  ///< also reports the milestone
    int64_t LastPaymentAt() const { return lastPaymentAt; }
    void LastPaymentAt(int64_t time) { lastPaymentAt = time; }
    float AccumulatedPaymentUs() const { return accumulatedPaymentUS; }
    void AccumulatedPaymentUs(float dollars) { accumulatedPaymentUS = dollars; }
    float MaxSinglePurchase() const { return maxSinglePurchase; }
    void MaxSinglePurchase(float dollars) { maxSinglePurchase = std::max(maxSinglePurchase, dollars); }
    const std::string& LastSpecialPackage() const { return lastSpecialPackage; }
    void LastSpecialPackage(const std::string& sku);  ///< saves
    const std::string& LastRefeshNoadsPackageTime() const { return lastRefeshNoadsPackageTime; }
    void LastRefeshNoadsPackageTime(const std::string& localSeconds);  ///< saves

    Pages& Storeinfos();
    /// Made and saved when it is new; null for the page `none`. The next call may move it: do not keep it.
    StoreSavedInfo* GetInfo(StorePageType type, const std::string& index);
    int GetCurrentIapLevel() const;
    void countPayment(float dollars);  ///< one more purchase for money, now; the caller saves
};

}
