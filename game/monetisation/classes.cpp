/*
 * Enters the component and popup classes of the ads, the offers and the store into the engine's
 * registry. Plain components go in together with the class they build on, popups together with the
 * path of their prefab. The function keeps no state of its own and only fills the registry it is
 * given.
 */
#include "game/game.h"
#include "game/monetisation/ads/banner_util.h"
#include "game/monetisation/ads/no_ads_main_ui_controller.h"
#include "game/monetisation/ads/reward_video_controller.h"
#include "game/monetisation/ads/watch_ads.h"
#include "game/monetisation/offers/new_offer_content_controller.h"
#include "game/monetisation/offers/new_offer_controller.h"
#include "game/monetisation/offers/new_offer_entrance_controller.h"
#include "game/monetisation/offers/special_offer_controller.h"
#include "game/monetisation/store/backpack_btn.h"
#include "game/monetisation/store/boost_item_view.h"
#include "game/monetisation/store/buy_boost_tip.h"
#include "game/monetisation/store/gem_iten_view.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/monetisation/store/purchase_failed_pop.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerMonetisation(engine::Registry& r) {
    r.add<BannerMask, engine::Component>();
    // The three entrance controllers name EntranceIcon as their base instead of the plain
    // component, so the second argument must follow when a class changes its parent.
    r.add<NewOfferEntranceController, EntranceIcon>();
    r.add<SpecialOfferEntranceController, EntranceIcon>();
    r.add<NoAdsEntranceController, EntranceIcon>();
    r.add<NewOfferContentController, engine::Component>();
    r.add<NewOfferItemController, engine::Component>();
    // RewardDataView goes in ahead of the two views that name it as their base, so keep it above
    // them.
    r.add<RewardDataView, engine::Component>();
    r.add<RewardDataViewNoadsBig, RewardDataView>();
    r.add<RewardDataViewNormal, RewardDataView>();
    // The path is plain text that the compiler cannot check against the assets. When a prefab is
    // moved or renamed, its path has to change here too.
    addPopup<WatchAds>(r, "UI/game_common/PopUpWatchAd.prefab");
    addPopup<SpecialOfferController>(r, "Prefabs/PopupWindows/PopupSpecialOffer.prefab");
    r.add<BackpackBtn, engine::Component>();
    r.add<StorePanelView, engine::Component>();
    r.add<BigItemTwoSub, engine::Component>();
    r.add<GemItenView, engine::Component>();
    r.add<BoostItemView, engine::Component>();
    r.add<PackageItemView, engine::Component>();
    addPopup<PurchaseFailedPop>(r, "Prefabs/PopupWindows/Store/PaymentFailed.prefab");
    addPopup<StoreMainPopupView>(r, "Prefabs/PopupWindows/Store/StoreMain.prefab");
    addPopup<BuyBoostTip>(r, "Prefabs/PopupWindows/Store/BuyBoostTip.prefab");
    addPopup<StoreCongratulationGet>(r, "Prefabs/PopupWindows/Store/StoreCongratulationGet.prefab");
    addPopup<NewOfferController>(r, "Prefabs/PopupWindows/PopupNewOffer.prefab");
    // This prefab lies outside the Prefabs/PopupWindows folder that most popups here use, so a
    // path cannot be derived from the class name.
    addPopup<NoAdsMainUIController>(r, "NoAdsAndOthers/Prefabs/NOAdsMain.prefab");
    addPopup<RewardVideoController>(r, "Prefabs/PopupWindows/PopupRewardVideo.prefab");
}

}
