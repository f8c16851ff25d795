#include "game/monetisation/ads/no_ads_main_ui_controller.h"

#include "engine/app/app.h"
#include "game/config/config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/native/ts_native.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr const char* kRewardSound = "Common_GetItem";

void showAdsRemoved(Callback taken) {
    const std::vector<RewardData> goods{{RewardsMan::getInstance()->getRewardCfg(reward_id::kNoAds), 0}};
    const auto confirmed = [goods, taken = std::move(taken)] {
        StoreManager::getInstance()->GiveOutRewards(goods, [taken] {
            if (taken) taken();
        });
    };
    if (const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>())
        popup->showGoods(goods, confirmed, kRewardSound);
}

}

void NoAdsMainUIController::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f("removeAdShopProductContent", removeAdShopProductContent)("buyRemoveAdShopProduct", buyRemoveAdShopProduct);
    f("buyRemoveAdShopProductPrice", buyRemoveAdShopProductPrice);
    f("currentRemoveAdOfferContent", currentRemoveAdOfferContent)("buyCurrentRemoveAdOffer", buyCurrentRemoveAdOffer);
    f("buyCurrentRemoveAdOfferPrice", buyCurrentRemoveAdOfferPrice);
    f("buyCurrentRemoveAdOfferOriginPrice", buyCurrentRemoveAdOfferOriginPrice)("discount", discount);
    f("rewarditemTemplete", rewarditemTemplete)("rewarditemTempleteBig", rewarditemTempleteBig);
    f("diaAndPowerContent", diaAndPowerContent)("boostsContent", boostsContent)("closeBtn", closeBtn);
}

void NoAdsMainUIController::onEnable() {
    *Config::enableInterstitial = false;
    StoreManager::getInstance()->OnNOAdsPackageResfreshed.add({this, &NoAdsMainUIController::Init});
}

void NoAdsMainUIController::onDisable() {
    *Config::enableInterstitial = true;
    if (engine::isQuitting()) return;
    StoreManager::getInstance()->OnNOAdsPackageResfreshed.remove({this, &NoAdsMainUIController::Init});
}

void NoAdsMainUIController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    GameUtil::AddClickButtonEvent(closeBtn, [this](auto&...) { close(); });
    subscribe({on<PackageRefresh>(this, &NoAdsMainUIController::closeIfSold)});
}

void NoAdsMainUIController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    closeIfSold();
}

void NoAdsMainUIController::close() {
    if (_state != WindowState::ShowComplete) return;
    if (const Callback closed = leave()) closed();
}

/// A payment of an earlier run may remove the adverts, too.
void NoAdsMainUIController::closeIfSold() {
    if (TSNative::Instance()->IsAdsRemoved()) close();
}

Callback NoAdsMainUIController::leave() {
    Hide();
    return std::exchange(closeBtnAction, nullptr);
}

// The two blocks

void NoAdsMainUIController::Init() {
    const auto store = StoreManager::getInstance();
    removeAdShopProduct = store->getRemoveAdShopProduct();
    currentRemoveAdOffer = store->LoadCurrentRemoveAdCommendItem();
    InitSpecialOffer(currentRemoveAdOffer);
    InitRemoveAdShopProduct(removeAdShopProduct);
}

void NoAdsMainUIController::bindPurchase(const ObjectRef& button, Callback buy) {
    GameUtil::ClearClick(button);
    GameUtil::AddClickButtonEvent(button, [buy = whenOpen(std::move(buy))](auto&...) { buy(); });
}

void NoAdsMainUIController::InitSpecialOffer(const std::shared_ptr<const SpecialOfferConfig>& config) {
    if (!currentRemoveAdOfferContent || !config) return;
    bindPurchase(buyCurrentRemoveAdOffer, [this, config] { BuySpecialOffer(*config); });
    const std::string original = config->GetOriginalPrice();
    buyCurrentRemoveAdOfferPrice->setText(config->GetCurrentPrice());
    buyCurrentRemoveAdOfferOriginPrice->setText(original);
    buyCurrentRemoveAdOfferOriginPrice->object()->setActive(!original.empty());
    discount->setText(SpecialOfferMan::discountText(*config));

    Extensions::RemoveRewardInChilds(diaAndPowerContent);
    Extensions::removeAllChildren(boostsContent);
    for (const RewardData& good : config->rewards) {
        const auto type = RewardType(good.config->type);
        if (type == RewardType::DIAMOND || type == RewardType::UNLIMITED_ENERGY)
            Extensions::AddRewardChild(diaAndPowerContent, rewarditemTempleteBig, good);
        else
            Extensions::AddRewardChild(boostsContent, rewarditemTemplete, good);
    }
}

void NoAdsMainUIController::InitRemoveAdShopProduct(const std::shared_ptr<const ShopProduct>& product) {
    if (!removeAdShopProductContent || !product) return;
    bindPurchase(buyRemoveAdShopProduct, [this, product] { BuyNoads(*product); });
    buyRemoveAdShopProductPrice->setText(product->GetCurrentPrice());
}

// Buying

void NoAdsMainUIController::BuyNoads(const ShopProduct& product) { buy(this, product); }
void NoAdsMainUIController::BuySpecialOffer(const SpecialOfferConfig& config) { buy(this, config); }

void NoAdsMainUIController::buy(const Ref<NoAdsMainUIController>& self, const ShopProduct& product) {
    const auto paid = [self] {
        AdUtil::getInstance()->RemoveAd();
        showAdsRemoved(self ? self->leave() : nullptr);
    };
    const auto failed = [=](IapManager::IapResult) {
        StoreManager::getInstance()->ShowPurchaseFailed([=] {
            buy(self, product);
            engine::logError("retry");
        });
    };
    BMUtils::getInstance()->bmPurchaseEntry = BMPurchaseEntry::packageWinowPop;
    StoreManager::getInstance()->BuyProduct(product, paid, failed);
}

void NoAdsMainUIController::buy(const Ref<NoAdsMainUIController>& self, const SpecialOfferConfig& config) {
    const auto answered = [=](bool isPaid) {
        if (!isPaid) return;
        const auto store = StoreManager::getInstance();
        store->grantOffer(config);
        NetworkManager::getInstance()->UploadUserDataInSilently();
        const auto landed = [taken = self ? self->leave() : nullptr] {
            InputManager::SetTouchEnable(true);
            if (taken) taken();
        };
        store->ShowRewardPopup(config.rewards, StorePageType::package, config.iapid, /*ismove2MainUI=*/true, landed,
                               /*isquit=*/false, /*tattleStr=*/"", /*DesStr=*/"", kRewardSound);
    };
    StoreManager::getInstance()->Buy(StorePageType::package, config, BMPurchaseEntry::packageWinowPop, answered,
                                     [=] { buy(self, config); });
}

// The icon

void NoAdsEntranceController::onEnable() {
    AdUtil::getInstance()->OnAdRemove.add({this, &NoAdsEntranceController::onAdRemove});
}

void NoAdsEntranceController::onDisable() {
    if (const auto adverts = AdUtil::getInstance())
        adverts->OnAdRemove.remove({this, &NoAdsEntranceController::onAdRemove});
}

void NoAdsEntranceController::onClick() {
    engine::logWarning("No Ads icon clicked!");
    const auto window = PopupWindowFactory::Create<NoAdsMainUIController>(true);
    if (!window) return;
    window->Show("", true, "Common_PopupNormals");
    window->Init();
}

}
