#include "game/monetisation/store/package_item_view.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/monetisation/store/boost_item_view.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"
#include "game/ui/widgets/culture.h"

namespace zr {

namespace {

const std::string kLine = "Prefabs/PopupWindows/Store/ItemLineTemplete",
                  kItem = "Prefabs/PopupWindows/Store/ItemTemplete",
                  kLargeItem = "Prefabs/PopupWindows/Store/ItemTempleteDia";
constexpr int kFirstBundle = 11, kLastBundle = 15;  // the products that have a numbered title

void showReward(const ObjectRef& item, const RewardData& reward) {
    const RewardCfg& look = *reward.config;
    if (RewardType(look.type) == RewardType::BOOST)
        GameUtil::AddVestaButtonClickEvent(item,
                                           [type = BoostType(Util::toId(look.id))](auto&) { describeBoost(type); });
    GameUtil::SetDynImage(item->find("Image"), look.imagePath, look.image);
    item->find("num")->get<engine::Text>()->setText(look.id == reward_id::kUnlimitedEnergy
                                                        ? GameUtil::CastTime(reward.count, "UI_Unlimitedenergy_desc_4")
                                                        : engine::concat("X", reward.count));
}

}

void PackageItemView::ReFresh(const PackageProduct& itemData, const std::string&, StoreType, int) {
    specialOfferConfig = itemData.specialOfferConfig;
    shopProduct = itemData.product.front();
    const bool isOffer = showTitle();
    LoadPar(newOffer_.has_value());
    packageIcon->spriteName(shopProduct->image);
    ClearRewardItems();
    GenerateRewardItems(SpecialOfferMan::getRewardListFromConfigData(*specialOfferConfig));
    spBestFlag->setActive(shopProduct->isBest);
    spPopularFlag->setActive(shopProduct->isPopular);
    ndSellFlag->setActive(isOffer || shopProduct->isBest || shopProduct->isPopular);
    showPrice(isOffer);
    ndCountDown->setActive(isOffer);
    if (isOffer) refreshTime();
}

/// Returns whether the product is an offer, with a discount, or a plain package.
bool PackageItemView::showTitle() {
    const int shopId = Util::toId(shopProduct->id);
    const SpecialOfferConfig* offer = nullptr;
    newOffer_.reset();
    if (const auto open = NewSpecialOfferMan::getInstance()->findOpeningOfferByProduct(shopId)) {
        newOffer_ = ChainStep{open->expert, *open->data};
        offer = open->expert->getOfferConfig(open->data->offer);
        showFrame("title_frame01", 30);
    } else if (shopProduct->is_activity_package || shopId == 8) {
        offer = SpecialOfferMan::getInstance()->getSpecialOfferConfigWithShopItemId(shopId);
    }
    std::string key = offer ? offer->title : "";
    if (!offer && shopId >= kFirstBundle && shopId <= kLastBundle) {
        showFrame("title_frame", 7);
        key = engine::concat("UI_store_bundle_new", shopId - kFirstBundle + 1);
    }
    package_label->setText(key.empty() ? "" : Extensions::GetLocalizationStr(key));
    return offer != nullptr;
}

void PackageItemView::showFrame(const std::string& sprite, int material) {
    titleHolder->spriteName(sprite);
    package_label->get<TextMeshProFontAdaptor>()->RefreshTextMeshPro(material);
}

void PackageItemView::showPrice(bool isOffer) {
    const SpecialOfferConfig& offer = *specialOfferConfig;
    ndBtn1->setActive(!isOffer);
    ndBtn2->setActive(isOffer);
    (isOffer ? lbPrice_0_now : lbPrice)->setText(offer.GetCurrentPrice());
    if (isOffer) {
        lbPrice_0_origin->setText(offer.GetOriginalPrice());
        _label_discount->setText(SpecialOfferMan::discountText(offer));
    }
    for (const ObjectRef& button : {ndBtn1, ndBtn2}) {
        GameUtil::ClearClick(button);
        GameUtil::AddVestaButtonClickEvent(
            button, [this](auto&) { Buy(); }, true, "Common_GetItem");
    }
}

void PackageItemView::LoadPar(bool ispecial) {
    if (!parPos || parObj_) return;
    parObj_ = StoreMainPopupView::playSparkle(ispecial ? "Store/P_product01" : "Store/P_product02", parPos,
                                              ispecial ? 90 : 80);
}

float PackageItemView::ScaleShow() { return StoreMainPopupView::ItemShow(canvasGroup, curve); }

// Rewards

void PackageItemView::ClearRewardItems() { Extensions::removeAllChildren(itemNode); }

void PackageItemView::GenerateRewardItems(std::vector<RewardData> list) {
    if (list.size() > 8) itemNode->setLocalPosition({0, -85, 0});
    std::ranges::stable_sort(list, {}, [](const RewardData& reward) { return reward.config->displayOrder; });
    std::vector<RewardData> large;
    for (const auto id : {reward_id::kGems, reward_id::kUnlimitedEnergy})
        if (const RewardData* reward = GetReward(list, id)) {
            large.push_back(*reward);
            list.erase(list.begin() + (reward - list.data()));
        }
    const auto addLines = [this](const std::vector<RewardData>& rewards, const std::string& item) {
        for (size_t i = 0; i < rewards.size(); i += 2)
            GenerateIten(rewards[i], kLine, item, i + 1 < rewards.size() ? &rewards[i + 1] : nullptr);
    };
    addLines(large, kLargeItem);
    addLines(list, kItem);
}

void PackageItemView::GenerateIten(const RewardData& a, const std::string& linepath, const std::string& itemitemPath,
                                   const RewardData* b) {
    const ObjectRef line = GameUtil::InstantiateDump(linepath, itemNode);
    showReward(GameUtil::InstantiateDump(itemitemPath, line), a);
    if (b) showReward(GameUtil::InstantiateDump(itemitemPath, line), *b);
}

// Countdown

void PackageItemView::onFrame() {
    if (engine::clock().frame % 10 == 0) refreshTime();
}

void PackageItemView::refreshTime() {
    if (!specialOfferConfig) return;
    const int64_t left = newOffer_ ? newOffer_->expert->getOfferLeftTime(newOffer_->data)
                                   : int64_t(SpecialOfferMan::GetRemainingTime(*specialOfferConfig));
    ndTime->setActive(left > 0);
    if (left > 0) return lbTime->setText(Util::getLetterTime(left));
    if (!newOffer_) return;
    object()->setActive(false);
    GameUtil::DelayCall(1.5f, [] { dispatch<PackageRefresh>(); });
}

// Buying

/// All that a purchase needs of its card, which is made anew after every other purchase and ends with its popup.
struct PackageItemView::Purchase {
    StoreManager::Offer offer;
    std::optional<ChainStep> step;
    Ref<StoreMainPopupView> store;
    std::function<void(bool)> answered;
    Callback landed;

    void start() const {
        const auto context = BMUtils::getInstance();
        if (store) context->bmPurchaseEntry = BMPurchaseEntry::store;
        const auto finish = [*this](bool paid) {
            if (paid) deliver();
            if (answered) answered(paid);
        };
        StoreManager::getInstance()->Buy(StorePageType::package, *offer, context->bmPurchaseEntry, finish,
                                         [*this] { start(); });
    }

    void deliver() const {
        const auto manager = StoreManager::getInstance();
        if (BeginnerSaveConfig* entry = step ? step->expert->findSaved(step->data) : nullptr) {
            entry->buy = GameUtil::GetTimeStampL();
            manager->SaveData();
        }
        manager->grantOffer(*offer);
        NetworkManager::getInstance()->UploadUserDataInSilently();
        StoreMainPopupView::showPurchase(store, offer->rewards, StorePageType::package, offer->iapid, landed);
    }
};

void PackageItemView::Buy() { Purchase{specialOfferConfig, newOffer_, view, powerviewcall, powerviewcall2}.start(); }

}
