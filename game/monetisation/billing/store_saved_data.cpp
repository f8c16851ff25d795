/*
 * Keeps the record of what was paid and how often each store item was bought. GetInfo finds or
 * makes the entry of an item, countPurchase and countPayment raise the figures, and
 * GetCurrentIapLevel derives a level from the total. Saving goes back through StoreManager, which
 * holds the record.
 */
#include "game/monetisation/billing/store_saved_data.h"

#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/ad_just_helper.h"

namespace zr {

void StoreSavedInfo::countPurchase() {
    buyCount += 1;
    lastBuyTime = GameUtil::GetTimeStampL();
}

void StoreSavedData::PurchaseCount(float count) {
    purchaseCount = count;
    AdJustHelper::PayPayActPay(int(count));
}

void StoreSavedData::LastSpecialPackage(const std::string& sku) {
    lastSpecialPackage = sku;
    StoreManager::getInstance()->SaveData();
}

void StoreSavedData::LastRefeshNoadsPackageTime(const std::string& localSeconds) {
    lastRefeshNoadsPackageTime = localSeconds;
    StoreManager::getInstance()->SaveData();
}

StoreSavedData::Pages& StoreSavedData::Storeinfos() {
    // Each is looked at by itself, as a stored record may hold only the pages on which something was bought.
    for (const auto page : {StorePageType::package, StorePageType::boosts, StorePageType::diamond})
        if (!storeinfos.contains(page)) storeinfos.set(page, {});
    return storeinfos;
}

StoreSavedInfo* StoreSavedData::GetInfo(StorePageType type, const std::string& index) {
    std::vector<StoreSavedInfo>* entries = Storeinfos().find(type);
    if (!entries) {
        engine::logError("errrrrrrrrrrrrrrrrrrrrrrrrrr");
        return nullptr;
    }
    const auto found = std::ranges::find(*entries, index, &StoreSavedInfo::index);
    if (found != entries->end()) return &*found;
    // A new entry has a buyCount of 0, which HandleGemPurchase takes as never bought.
    entries->push_back({.index = index});
    StoreManager::getInstance()->SaveData();
    return &entries->back();
}

// The last row reached wins, so the rows must stand in rising order of total_payment. With rows at
// 100, 200 and 500, 2.50 dollars make 250 cents and give the key of the 200 row. Below the first
// row it is 0.
int StoreSavedData::GetCurrentIapLevel() const {
    const float cents = std::floor(accumulatedPaymentUS * 100);
    int level = 0;
    for (const auto* row : IapLevelMapTemplateByte::Lis())
        if (float(row->total_payment) <= cents) level = intOf(row->key);
    return level;
}

void StoreSavedData::countPayment(float dollars) {
    // Goes through the setter because that also reports the new count.
    PurchaseCount(purchaseCount + 1);
    lastPaymentAt = GameUtil::GetTimeStampL();
    accumulatedPaymentUS += dollars;
}

}
