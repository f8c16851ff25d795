/*
 * Turns a paid SKU into goods and keeps the record of what was bought. `HandleShuInfo` finds the
 * product and passes it to the gem or the package path; both count the purchase in
 * `storeSavedData`, save it, and only then let `grant` add the rewards and report them.
 * `Initialize` loads that record, and changes to it last only once `SaveData` has written it.
 */
#include "game/monetisation/store_manager.h"

#include "game/config/config_man.h"
#include "game/config/tables/offer_rows.h"
#include "game/config/tables/shop.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

// Saved record

StoreSavedInfo& StoreSavedData::GetInfo(StorePageType type, const std::string& index) {
    // The result refers into the page's vector, so a later call that adds an entry for the same
    // page can leave it dangling. Use it before asking for another.
    std::vector<StoreSavedInfo>& entries = storeinfos[type];
    const auto found = std::ranges::find(entries, index, &StoreSavedInfo::index);
    return found == entries.end() ? entries.emplace_back(StoreSavedInfo{.index = index}) : *found;
}
// Changes the record in memory only; the caller has to call `SaveData`. `info` and the whole
// record get the same kind of update, so `info` should come from `GetInfo`.
void StoreSavedData::countPurchase(StoreSavedInfo& info, float price) {
    info.buyCount += 1;
    info.lastBuyTime = lastPaymentAt = GameUtil::GetTimeStampL();
    purchaseCount += 1;
    accumulatedPaymentUS += price;
    AdJustHelper::PayPayActPay(int(purchaseCount));
}

void StoreManager::Initialize() { storeSavedData = PlayerPrefsEx::GetJson<StoreSavedData>("StoreSavedData"); }
void StoreManager::SaveData() const { PlayerPrefsEx::SetJson("StoreSavedData", storeSavedData); }

// Grants

StoreManager::Grant StoreManager::HandleShuInfo(const IapManager::SkuInfo& info) {
    const std::string& sku = info.identifier;
    // Shop rows are searched first, then special offers. A shop row of another type does not end
    // the search, and a SKU found in neither table gives `recognised` false.
    for (const auto* row : ShopConfigTemplateByte::Lis()) {
        if (row->product_id != sku) continue;
        ShopProduct product;
        product.unmarshal(*row);
        if (product.productType == STORE_TYPE_GEMS) return {true, HandleGemPurchase(product)};
        if (product.productType != STORE_TYPE_REMOVE_AD) continue;
        const auto config = RewardsMan::getInstance()->getRewardCfg("815");
        const std::vector<RewardData> rewards{{config, 0}};
        GameWorld::getInstance()->waitingForAddRewards = rewards;
        grant(rewards, StorePageType::package, sku);
        // The rewards come back empty although one was granted, so a caller that shows the
        // returned list shows nothing for it.
        return {true, {}};
    }
    for (const auto* row : SpecialOfferConfigTemlateByte::Lis()) {
        if (row->product_id != sku) continue;
        SpecialOfferConfig offer;
        offer.unmarshal(*row);
        // Recognised even when the list is empty, as for a beginner's offer bought before.
        return {true, HandlePackagePurchase(offer)};
    }
    return {};
}

std::vector<RewardData> StoreManager::HandleGemPurchase(const ShopProduct& data) {
    StoreSavedInfo& info = storeSavedData.GetInfo(StorePageType::diamond, data.id);
    // Must come before `countPurchase`, which raises `buyCount` and would end the first-buy bonus.
    // With a reward of 100, a first bonus of 100 and a later one of 20, the first purchase gives
    // 200 and the next 120.
    const auto rewards =
        CombineReward(data.reward, info.buyCount == 0 ? data.additionalAmountWhenFirstBuy : data.addreward);
    storeSavedData.countPurchase(info, data.price);
    SaveData();
    grant(rewards, StorePageType::diamond, data.pid);
    return rewards;
}

/// Marks the offer as bought in its chain. False: a beginner's offer that was bought before.
bool StoreManager::markChainStep(const SpecialOfferConfig& itemData) {
    // The product type picks the list: a non-consumable can be bought once and goes under
    // "beginner", anything else under "unpaid" and may be marked again.
    const bool once = itemData.iapType == IapType::Non_Consumable;
    const std::string tag = once ? "beginner" : "unpaid";
    Offers& offers = storeSavedData.offers;
    BeginnerSaveConfig* entry = offers.GetSave(tag, itemData.id);
    if (!entry) {
        const auto made = once ? Offers::GenerateBeginnerSave(itemData.id) : Offers::GenerateUnpaidSave(itemData.id);
        if (!made) return true;  // no chain sells it any more; it was paid all the same
        offers.AddSave(tag, *made);
        // Relies on `AddSave` putting the new entry last under its tag.
        entry = &offers.saves[tag].back();
    }
    if (once && entry->buy != 0) return false;
    entry->popup = entry->buy = GameUtil::GetTimeStampL();
    // Sets the start back so that the offer's time is just over: bought at 10000 with a duration
    // of 3600, it starts at 6400.
    entry->startTime = entry->buy - itemData.duration;
    return true;
}

std::vector<RewardData> StoreManager::HandlePackagePurchase(const SpecialOfferConfig& itemData) {
    // Only this offer type belongs to a chain. A beginner's offer bought before stops here, so it
    // is neither counted nor granted twice. The mark changes the same record, so it has to precede
    // `SaveData`.
    if (itemData.offerType == SpecialOfferType::NewSpecialOffer && !markChainStep(itemData)) return {};
    AdUtil::getInstance()->RemoveAd();
    // A price that cannot be parsed adds 0 to the sum paid, yet the purchase still counts.
    storeSavedData.countPurchase(storeSavedData.GetInfo(StorePageType::package, engine::toText(itemData.id)),
                                 engine::tryParseFloat(itemData.curPrice).value_or(0));
    SaveData();
    // Source and key are set ahead of `grant`, so they are in place while the goods are added.
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::storePackageRewrd);
    BMUtils::getInstance()->purchaseKey = itemData.iapid;
    grant(itemData.rewards, StorePageType::package, itemData.iapid);
    return itemData.rewards;
}

void StoreManager::grant(const std::vector<RewardData>& rewards, StorePageType page, const std::string& sku) {
    // Adds the goods first, so that the diamond balance reported below includes them. The report
    // goes out only for rewards with id "101", with 7 for a package and 6 for any other page.
    RewardsMan::getInstance()->AddRewardsData(rewards, "", ResourcesFromType::none);
    for (const RewardData& reward : rewards)
        if (reward.config && reward.config->id == "101")
            BrightmoorHelper::Track("getDiamond", {page == StorePageType::package ? 7 : 6, reward.count,
                                                   GameDataManager::GetCoinNumberActual(CoinType::Diamond), sku});
    DunlinTrackHelper::SendReourceGetEvent(nullptr, "get_purchase", rewards, sku);
}

std::vector<RewardData> StoreManager::CombineReward(const std::vector<RewardData>& lis1,
                                                    const std::vector<RewardData>& lis2) {
    std::vector<RewardData> all;
    for (const auto* list : {&lis1, &lis2})
        for (const RewardData& reward : *list) {
            // Merges by id, also within one list, and keeps the order of first appearance: A 5, B
            // 1 with A 3, C 2 gives A 8, B 1, C 2. `all` holds copies, so the inputs keep their
            // counts. Each reward needs a `config`.
            const auto same = std::ranges::find_if(all, [&](auto& r) { return r.config->id == reward.config->id; });
            if (same == all.end())
                all.push_back(reward);
            else
                same->count += reward.count;
        }
    return all;
}

}
