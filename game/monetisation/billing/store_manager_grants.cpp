/*
 * Turns a paid SKU into goods. HandleShuInfo finds what the SKU belongs to, and gem packs then go
 * through HandleGemPurchase, offers through HandlePackagePurchase. Both write the purchase into
 * the saved record first and then call grant, which adds the rewards and reports them. The rewards
 * are returned so that a caller can show them.
 */
#include "game/config/auto_config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/save/storage_man.h"

namespace zr {

// The first match wins and returns at once, so one call grants a SKU in at most one way. A SKU
// that nothing claims falls through to the end and comes back with recognised false.
StoreManager::Grant StoreManager::HandleShuInfo(const IapManager::SkuInfo& info) {
    const std::string& sku = info.identifier;
    for (const Product& pack : GetProductList(STORE_TYPE_GEMS))
        if (pack->pid == sku) return {true, HandleGemPurchase(*pack)};
    // Both lists are built before the loop starts. Packages on sale now come first, so a SKU found
    // in both lists is granted as the package.
    for (const auto& packages : {GetAllStoreProductList(), GetAllNewSpecialOffer()})
        for (const PackageProduct& package : packages)
            if (package.specialOfferConfig->iapid == sku)
                return {true, HandlePackagePurchase(*package.specialOfferConfig)};
    for (const Offer& offer : GetRemoveAdGroup())
        if (offer->iapid == sku) return {true, HandlePackagePurchase(*offer)};

    // The reward is handed to grant and left in waitingForAddRewards, while the returned list
    // stays empty.
    if (const Product noAds = getRemoveAdShopProduct(); noAds && noAds->pid == sku) {
        const Rewards rewards{{RewardsMan::getInstance()->getRewardCfg(reward_id::kNoAds), 0}};
        GameWorld::getInstance()->waitingForAddRewards = rewards;
        grant(rewards, StorePageType::package, sku);
        return {true, {}};
    }
    if (isPiggyBank(sku)) {
        // isPiggyBank has just matched this SKU to a product, which is why the price is read
        // without a null check. The payment is saved before the bank is touched.
        storeSavedData.countPayment(GetProduct(sku)->price);
        SaveData();
        const auto bank = PiggyBankMan::getInstance();
        bank->cliaimed(false);
        bank->claimGems();
        return {true, {}};
    }
    // Comes last because it searches the offers without asking whether one is still on sale. It
    // catches a purchase that arrives after its offer has closed.
    if (const auto closed = SpecialOfferMan::getInstance()->getSpecialOfferConfigWithIapid(sku))
        return {true, HandlePackagePurchase(*closed)};
    return {};
}

/// Of any bank at any level: the one that was paid for may be over by now.
bool StoreManager::isPiggyBank(const std::string& sku) const {
    // The table names products by id, while a purchase arrives with a pid, so each id is looked up
    // first to compare pids.
    for (const auto* bank : AutoConfigMan::getInstance()->getPiggyBankConfigs())
        for (const std::string& id : bracketList(bank->shopItemId))
            if (const Product product = GetProductById(id); product && product->pid == sku) return true;
    return false;
}

StoreManager::Rewards StoreManager::HandleGemPurchase(const ShopProduct& data) {
    // GetInfo returns null only for a page that Storeinfos does not make. The diamond page is made
    // there, so the pointer can be dereferenced.
    StoreSavedInfo& info = *storeSavedData.GetInfo(StorePageType::diamond, data.id);
    // The bonus depends on buyCount before this purchase is counted. With 100 gems, a first bonus
    // of 50 and a later one of 10 of the same reward, the first purchase gives 150 and the next
    // 110. Counting earlier would lose the first bonus.
    const Rewards rewards =
        CombineReward(data.reward, info.buyCount == 0 ? data.additionalAmountWhenFirstBuy : data.addreward);
    info.countPurchase();
    storeSavedData.countPayment(data.price);
    SaveData();
    grant(rewards, StorePageType::diamond, data.pid);
    return rewards;
}

StoreManager::Rewards StoreManager::HandlePackagePurchase(const SpecialOfferConfig& itemData) {
    // A beginner's offer that was bought before stops here: nothing is counted or granted, and the
    // list is empty. Offers of other types skip the chain record.
    if (itemData.offerType == SpecialOfferType::NewSpecialOffer && !markChainStep(itemData)) return {};
    AdUtil::getInstance()->RemoveAd();
    countOffer(StorePageType::package, itemData);
    grantOffer(itemData);
    return itemData.rewards;
}

/// Marks the offer as bought in its chain. False: a beginner's offer that was bought before.
bool StoreManager::markChainStep(const SpecialOfferConfig& itemData) {
    const bool once = itemData.iapType == IapType::Non_Consumable;
    const std::string tag = once ? "beginner" : "unpaid";
    Offers& offers = storeSavedData.offers;
    BeginnerSaveConfig* entry = offers.GetSave(tag, itemData.id);
    if (!entry) {
        // The purchase can arrive without an entry in the record, so one is made for the step that
        // sells this offer.
        const auto made = once ? Offers::GenerateBeginnerSave(itemData.id) : Offers::GenerateUnpaidSave(itemData.id);
        if (!made) return true;  // no chain sells it any more; it was paid all the same
        offers.AddSave(tag, *made);
        // Taken from the list again because `made` is a separate copy, and changes to it would not
        // reach the record.
        entry = &offers.saves[tag].back();
    }
    if (once && entry->buy != 0) return false;
    entry->popup = entry->buy = GameUtil::GetTimeStampL();
    // Moves the start so that the offer's time ends exactly at the purchase. Bought at 10000 with
    // a duration of 3600, it starts at 6400 and ends at 10000, so the purchase counts as in time.
    // The caller saves this through countOffer.
    entry->startTime = entry->buy - itemData.duration;
    return true;
}

void StoreManager::countOffer(StorePageType page, const SpecialOfferConfig& offer) {
    // For a page without a record only the count of this offer is skipped; the payment below is
    // still counted.
    if (StoreSavedInfo* info = storeSavedData.GetInfo(page, engine::toText(offer.id))) info->countPurchase();
    // A price that cannot be parsed adds 0 dollars, but the purchase itself still counts.
    storeSavedData.countPayment(engine::tryParseFloat(offer.curPrice).value_or(0));
    SaveData();
    storage().countSpecialOfferPurchase(offer.id);
}

void StoreManager::grantOffer(const SpecialOfferConfig& offer) {
    // Source and key are set before grant, so they are in place while the rewards are added.
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::storePackageRewrd);
    BMUtils::getInstance()->purchaseKey = offer.iapid;
    grant(offer.rewards, StorePageType::package, offer.iapid);
}

void StoreManager::grant(const Rewards& rewards, StorePageType page, const std::string& sku) {
    // The rewards are added before the reports, because ExecuteBmAndTov reads the diamond balance
    // and should see the new one.
    RewardsMan::getInstance()->AddRewardsData(rewards, "", ResourcesFromType::none);
    for (const RewardData& reward : rewards) ExecuteBmAndTov(reward, page, sku);
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), "get_purchase", rewards, sku);
}

void StoreManager::ExecuteBmAndTov(const RewardData& data, StorePageType pagetype, const std::string& iapKey) {
    if (RewardType(data.config->type) != RewardType::DIAMOND) return;
    if (pagetype != StorePageType::package && pagetype != StorePageType::diamond) return;
    BrightmoorHelper::Track("getDiamond", {pagetype == StorePageType::package ? 7 : 6, data.count,
                                           GameDataManager::GetCoinNumberActual(CoinType::Diamond), iapKey});
}

// Adds up counts by config id and keeps the order of first appearance. A 5, B 1 with B 2, C 3
// gives A 5, B 3, C 3. Duplicates within one list are merged too.
StoreManager::Rewards StoreManager::CombineReward(const Rewards& lis1, const Rewards& lis2) {
    Rewards all;
    for (const auto* list : {&lis1, &lis2})
        for (const RewardData& reward : *list) {
            const auto same = std::ranges::find_if(all, [&](auto& r) { return r.config->id == reward.config->id; });
            if (same == all.end())
                all.push_back(reward);
            else
                same->count += reward.count;
        }
    return all;
}

// The result points into `lis`, so it is valid only while that list lives and stays unchanged.
const RewardData* StoreManager::GetReward(const Rewards& lis, const std::string& reId) {
    const auto found = std::ranges::find_if(lis, [&](const RewardData& reward) { return reward.config->id == reId; });
    return found == lis.end() ? nullptr : &*found;
}

}
