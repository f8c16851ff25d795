/*
 * Sells a bundle of boosts for gems on behalf of the store card and the tip. The purchase itself
 * is made by `StoreManager::BuyBoostProduct`; after it succeeds, the sale is reported, counted and
 * saved here. A failed purchase leaves the reports and the store's purchase record untouched.
 */
#include "game/monetisation/store/boost_purchase.h"

#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"

namespace zr {

namespace {

int gems() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }

void report(const BoostConfig& boost) {
    const LevelConfig* level = GameWorld::getInstance()->newestLevel.get();
    AdJustHelper::UseAct(EUseAct::UsegemsResource);
    DunlinTrackHelper::SendResourceUseEvent(level, CoinType::Diamond, ResourcesFromType::use_props, boost.costDiamond,
                                            -1);
    DunlinTrackHelper::SendReourceGetEvent(level, boost.id, ResourcesFromType::get_gem, boost.buyCount);
    BrightmoorHelper::Track("shop", {4, "", int(boost.id)});
    // `gems()` is read after the purchase, so this reports the balance that remains, next to the
    // price.
    BrightmoorHelper::Track("useDiamond", {4, boost.costDiamond, gems(), int(boost.id)});
}

}

// Having exactly the price is enough.
bool canAffordBundle(const BoostConfig& boost) { return gems() >= boost.costDiamond; }

bool buyBoostBundle(const BoostConfig& boost) {
    const auto store = StoreManager::getInstance();
    // The source is set before the purchase, so that it is already in place when the boosts are
    // added.
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::storeBoostBuy);
    if (!store->BuyBoostProduct(boost.id, "shop", false)) {
        // Trying again from this message only writes to the log; it does not repeat the purchase.
        store->ShowPurchaseFailed([] { engine::logError("buy boost failed"); });
        return false;
    }
    report(boost);
    store->storeSavedData.GetInfo(StorePageType::boosts, boost.getShopProduct()->id)->countPurchase();
    store->storeSavedData.lastPaymentAt = GameUtil::GetTimeStampL();
    // Saves the purchase count and the payment time together, so it has to follow both changes.
    store->SaveData();
    return true;
}

}
