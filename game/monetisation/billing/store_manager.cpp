#include "game/monetisation/billing/store_manager.h"

#include "game/config/auto_config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {

constexpr const char* kRecordKey = "StoreSavedData";
constexpr float kPricePoints[] = {0.99f,  1.99f,  4.99f,  6.99f,  9.99f,  12.99f, 14.99f,
                                  24.99f, 29.99f, 34.99f, 49.99f, 54.99f, 64.99f, 99.99f};

template <class Member, class Value>
StoreManager::Product findProduct(const std::vector<StoreManager::Product>& products, Member member,
                                  const Value& value) {
    const auto found = std::ranges::find(products, value, member);
    return found == products.end() ? nullptr : *found;
}

std::vector<StoreManager::Offer> offersOfType(SpecialOfferType type) {
    std::vector<StoreManager::Offer> offers;
    for (const auto& [id, offer] : AutoConfigMan::getInstance()->specialOfferConfigMap)
        if (offer->offerType == type) offers.push_back(offer);
    return offers;
}

template <class Rows>
std::optional<PackageProduct> lastSoldBy(const Rows& chain, const std::vector<PackageProduct>& packages) {
    for (const PackageProduct& package : std::views::reverse(packages))
        for (const auto* step : chain)
            if (step->specialOfferId == package.specialOfferConfig->id) return package;
    return std::nullopt;
}

void buySku(const std::string& sku, IapType type, Callback successCall, StoreManager::Failed failedCall) {
    const auto succeeded = [successCall = std::move(successCall)] {
        engine::logError("success");
        if (successCall) successCall();
    };
    const auto failed = [failedCall = std::move(failedCall)](IapManager::IapResult result) {
        engine::logError("field reason:", engine::enumNames<IapManager::IapResult>().nameOf(int(result)));
        if (failedCall) failedCall(result);
    };
    IapManager::Buy(sku, sku, type, IapManager::IapFrom::Store, succeeded, failed);
}

}

void StoreManager::Initialize() {
    LoadData();
    LoadShopList();
    repeat(
        "tryOpenOffers", [this] { tryOpenOffers(); }, 0, 1);
    repeat(
        "RefreshTime", [this] { RefreshTime(); }, 0, 1);
}

void StoreManager::onEnable() { subscribe({on<StoreBuySuccess>(this, &StoreManager::onPurchased)}); }
void StoreManager::onDisable() { unsubscribe({on<StoreBuySuccess>(this, &StoreManager::onPurchased)}); }

// The saved record

void StoreManager::LoadData() {
    storeSavedData = PlayerPrefsEx::GetJson(kRecordKey, GenerateSaveData());
    SaveData();
    InitMaxSinglePurchase();
}

void StoreManager::SaveData() const { PlayerPrefsEx::SetJson(kRecordKey, storeSavedData); }

void StoreManager::InitMaxSinglePurchase() {
    if (storeSavedData.accumulatedPaymentUS == 0 || storeSavedData.purchaseCount == 0) return;
    constexpr float kRounding = 0.001f;  // three purchases at 4.99 must not average 4.9899
    const float average = storeSavedData.accumulatedPaymentUS / storeSavedData.purchaseCount;
    for (const float point : kPricePoints)
        if (point <= average + kRounding) storeSavedData.MaxSinglePurchase(point);
}

// Products

void StoreManager::LoadShopList() {
    if (const auto tables = AutoConfigMan::getInstance()) shop_.productList = tables->GetProducts();
}

std::vector<StoreManager::Product> StoreManager::GetProductList(StoreType storeType) const {
    if (storeType == STORE_TYPE_BOOST) return BoostsMan::getInstance()->GetStoreProducts();
    return GetProductListByGroup(storeType, "");
}

std::vector<StoreManager::Product> StoreManager::GetProductListByGroup(StoreType storeType, const std::string&) const {
    std::vector<Product> products = shop_.productList;
    std::erase_if(products, [&](const Product& product) { return product->productType != storeType; });
    return products;
}

StoreManager::Product StoreManager::GetProductById(const std::string& id) const {
    return findProduct(shop_.productList, &ShopProduct::id, id);
}

StoreManager::Product StoreManager::GetProduct(const std::string& pid) const {
    return findProduct(shop_.productList, &ShopProduct::pid, pid);
}

StoreManager::Product StoreManager::getRemoveAdShopProduct() const {
    return findProduct(shop_.productList, &ShopProduct::productType, STORE_TYPE_REMOVE_AD);
}

/// Nothing for an offer whose product is not listed in the store.
std::optional<PackageProduct> StoreManager::packageOf(const Offer& offer) const {
    const Product product = offer ? GetProductById(engine::toText(offer->shopItemId)) : nullptr;
    if (!product || product->showInShop != 1) return std::nullopt;
    return PackageProduct{.product = {product}, .specialOfferConfig = offer};
}

std::vector<PackageProduct> StoreManager::GetAllStoreProductList() const {
    std::vector<PackageProduct> packages;
    for (const auto& offer : NewSpecialOfferMan::getInstance()->CompatibleSelectAllOpenSpecialOfferConfigForStore())
        if (const auto package = packageOf(offer)) packages.push_back(*package);
    std::ranges::stable_sort(packages, {}, [](const PackageProduct& package) { return package.product[0]->order; });
    return packages;
}

std::vector<PackageProduct> StoreManager::GetAllNewSpecialOffer() const {
    std::vector<PackageProduct> packages;
    for (const Offer& offer : offersOfType(SpecialOfferType::NewSpecialOffer))
        if (const auto package = packageOf(offer)) packages.push_back(*package);
    return packages;
}

std::optional<PackageProduct> StoreManager::addpowerRecommendProduct() const {
    const std::vector<PackageProduct> packages = GetAllStoreProductList();
    const auto tables = AutoConfigMan::getInstance();
    const auto limited = lastSoldBy(tables->getLimitGigtOfferConfig(), packages);
    return limited ? limited : lastSoldBy(tables->getBeginnerOfferConfig(), packages);
}

double StoreManager::GetNumber(const std::string& text) {
    std::string number = text;
    std::erase_if(number, [](char c) { return c != '.' && (c < '0' || c > '9'); });
    return engine::tryParseDouble(number).value_or(0);
}

// Offers

void StoreManager::tryOpenOffers() {
    if (const auto chains = NewSpecialOfferMan::getInstance()) chains->tryOpenOffers();
}

std::vector<StoreManager::Offer> StoreManager::GetRemoveAdGroup() const {
    return offersOfType(SpecialOfferType::RemoveAdGroup);
}

bool StoreManager::isRemoveAdOfferOfToday() const {
    constexpr int64_t kDay = 24 * 60 * 60;  // both times are local, so their days end at local midnight
    const auto chosen = int64_t(engine::tryParseDouble(storeSavedData.lastRefeshNoadsPackageTime).value_or(0));
    return chosen != 0 && chosen / kDay == GameUtil::GetLocalSystemTimeNow() / kDay;
}

void StoreManager::RefreshTime() {
    if (isRemoveAdOfferOfToday() || !AutoConfigMan::getInstance()) return;
    RefreshNOAdsPackages();
    OnNOAdsPackageResfreshed();
}

StoreManager::Offer StoreManager::RefreshNOAdsPackages() {
    const std::vector<Offer> offers = GetRemoveAdGroup();
    storeSavedData.LastRefeshNoadsPackageTime(engine::toText(GameUtil::GetLocalSystemTimeNow()));
    if (offers.empty()) return nullptr;
    const Offer offer = offers[engine::random().range(0, int(offers.size()))];
    storeSavedData.LastSpecialPackage(offer->iapid);
    return offer;
}

StoreManager::Offer StoreManager::LoadCurrentRemoveAdCommendItem() {
    if (!isRemoveAdOfferOfToday()) return RefreshNOAdsPackages();
    const auto offer =
        SpecialOfferMan::getInstance()->getSpecialOfferConfigWithIapid(storeSavedData.lastSpecialPackage);
    if (!offer || offer->offerType != SpecialOfferType::RemoveAdGroup) return RefreshNOAdsPackages();
    return AutoConfigMan::getInstance()->specialOfferConfigMap.get(offer->id);
}

// Buying

void StoreManager::BuyProduct(const ShopProduct& product, Callback successCall, Failed failedCall) {
    buySku(product.pid, product.iapType, std::move(successCall), std::move(failedCall));
}

void StoreManager::BuyProduct(const SpecialOfferConfig& offer, Callback successCall, Failed failedCall) {
    buySku(offer.iapid, offer.iapType, std::move(successCall), std::move(failedCall));
}

void StoreManager::BuyProductById(const std::string& id, Callback successCall, Failed failedCall) {
    if (const Product product = GetProductById(id))
        BuyProduct(*product, std::move(successCall), std::move(failedCall));
    else if (failedCall)
        failedCall(IapManager::IapResult::InvalidSku);
}

void StoreManager::Buy(StorePageType storePageType, const SpecialOfferConfig& specialOfferConfig, BMPurchaseEntry entry,
                       std::function<void(bool)> mycallback, Callback retry) {
    storeSavedData.GetInfo(storePageType, engine::toText(specialOfferConfig.id));
    DunlinTrackHelper::SendBuyButtonClickEvent(specialOfferConfig.iapid);
    BMUtils::getInstance()->bmPurchaseEntry = entry;
    const auto succeeded = [=, offer = specialOfferConfig] {
        getInstance()->countOffer(storePageType, offer);
        if (mycallback) mycallback(true);
    };
    const auto failed = [=](IapManager::IapResult) {
        if (mycallback) mycallback(false);
        getInstance()->ShowPurchaseFailed([retry] {
            if (retry) retry();
            engine::logError("retry");
        });
    };
    BuyProduct(specialOfferConfig, succeeded, failed);
}

bool StoreManager::BuyBoostProduct(BoostType shopProduct, const std::string& entrance, bool isSingle) {
    return BoostsMan::getInstance()->BuyBoost(shopProduct, entrance, isSingle);
}

}
