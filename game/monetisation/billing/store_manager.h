#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/billing/iap_manager.h"
#include "game/monetisation/billing/store_saved_data.h"

namespace zr {

class BackpackBtn;
class StoreMainPopupView;
enum class BMPurchaseEntry;

enum class EnterStoreWay {
    mainSceneClick = 1,
    storeWindowSwitch,
    levelBeginPopClick,
    pausePopClick,
    diamondClickAdd,
    diamondNotEnough,
    diamondNotEnoughforPower
};

enum class ShopType { NORMAL };

struct ShopInfo {
    float leftTime = 0;
    ShopType shopType = ShopType::NORMAL;
    std::vector<std::shared_ptr<ShopProduct>> productList;
    bool open = false;
};

/// One column of a store page: a package with the offer that sells it, or two small cards.
struct PackageProduct {
    int type = 1;
    std::vector<std::shared_ptr<ShopProduct>> product;
    std::shared_ptr<const SpecialOfferConfig> specialOfferConfig;
};

/// Knows all that is for sale, starts purchases, turns what was paid for into goods and shows them arriving.
class StoreManager : public ZRMonoSingleton<StoreManager, endsWithSave(4)> {
public:
    using Product = std::shared_ptr<ShopProduct>;
    using Offer = std::shared_ptr<const SpecialOfferConfig>;
    using Rewards = std::vector<RewardData>;
    using Failed = std::function<void(IapManager::IapResult)>;

    StoreSavedData storeSavedData;
    void SaveData() const;

    // Products, in table order. A search that finds nothing returns null.
    const std::vector<Product>& GetAllProductList() const { return shop_.productList; }
    const std::vector<Product>& GetAllProduct() const { return GetAllProductList(); }
    std::vector<Product> GetProductList(StoreType storeType) const;
    std::vector<Product> GetProductListByGroup(StoreType storeType, const std::string& group) const;
    Product GetProductById(const std::string& id) const;
    Product GetProduct(const std::string& pid) const;
    Product GetShopProduct(const std::string& pid) const { return GetProduct(pid); }
    int GetShopType(const std::string& pid) const { return GetProduct(pid) ? int(shop_.shopType) : -1; }
    Product getRemoveAdShopProduct() const;
    std::vector<PackageProduct> GetAllStoreProductList() const;      ///< the packages on sale now, by their `order`
    std::vector<PackageProduct> GetAllNewSpecialOffer() const;       ///< all offers of the chains, open or not
    std::optional<PackageProduct> addpowerRecommendProduct() const;  ///< for the energy popup
    static Rewards Cast2RewardData(const std::string& info) { return parseRewardData(info); }
    static double GetNumber(const std::string& text);  ///< "$1,299.50" → 1299.5; 0 when it holds no number

    // Offers
    void tryOpenOffers();
    Offer LoadCurrentRemoveAdCommendItem();  ///< the remove-ads offer of the day
    Offer RefreshNOAdsPackages();            ///< draws it anew
    std::vector<Offer> GetRemoveAdGroup() const;
    engine::Handlers<> OnNOAdsPackageResfreshed;  ///< a new day has brought a new one

    /// Null when the store is open already.
    Ref<StoreMainPopupView> OpenStore(EnterStoreWay enterStoreWay, StorePageType pageType,
                                      BoostType guid = BoostType::None);

    // Buying. At most one callback runs (see `IapManager::Buy`); it holds the goods by value and its view only as a
    // `Ref`. The success callback grants: the bridge then writes the save and finishes the transaction.
    void BuyProduct(const ShopProduct& product, Callback successCall, Failed failedCall);
    void BuyProduct(const SpecialOfferConfig& offer, Callback successCall, Failed failedCall);
    void BuyProductById(const std::string& id, Callback successCall, Failed failedCall);
    /// Also counts and saves a success, before `mycallback(true)`; after `mycallback(false)` it offers `retry`.
    void Buy(StorePageType storePageType, const SpecialOfferConfig& specialOfferConfig, BMPurchaseEntry entry,
             std::function<void(bool)> mycallback, Callback retry);
    bool BuyBoostProduct(BoostType shopProduct, const std::string& entrance, bool isSingle);  ///< for gems
    void ShowPurchaseFailed(Callback retryAction);

    // Granting
    struct Grant {
        bool recognised = false;  ///< the SKU belongs to a product; one bought before may grant nothing more
        Rewards rewards;
    };
    /// Grants what a SKU stands for, without a popup, also when it is no longer on sale.
    Grant HandleShuInfo(const IapManager::SkuInfo& info);
    Rewards HandleGemPurchase(const ShopProduct& data);  ///< counts, grants and reports a gem pack with its bonus
    void countOffer(StorePageType page, const SpecialOfferConfig& offer);  ///< into the record, which is saved
    void grantOffer(const SpecialOfferConfig& offer);                      ///< adds its rewards and reports them
    static Rewards CombineReward(const Rewards& lis1, const Rewards& lis2);
    static const RewardData* GetReward(const Rewards& lis, const std::string& reId);
    static void ExecuteBmAndTov(const RewardData& data, StorePageType pagetype, const std::string& iapKey);

    // Showing what was granted before
    /// Lists the rewards and lets them fly when the player confirms. Touch is then off until `call` switches it on.
    void ShowRewardPopup(const Rewards& rewardDatas, StorePageType pagetype, const std::string& iapKey,
                         bool ismove2MainUI, Callback call, bool isquit = false, const std::string& tattleStr = "",
                         const std::string& DesStr = "", const std::string& popSound = "");
    /// Into the main page's HUD, or into the counters and the bag above a popup. Also starts the time of unlimited
    /// energy and boosts.
    void GiveOutRewards(const Rewards& rewardDatas, StorePageType pagetype, const std::string& iapKey, Callback call,
                        bool ismove2MainUI);
    void GiveOutRewards(const Rewards& rewardDatas, Callback call);  ///< above a popup, with all three counters
    float playBoost(BoostType type, engine::Vec3 startPos);          ///< into the bag; returns the seconds it takes
    Ref<BackpackBtn> GetBackpack();                                  ///< null while the game launches

protected:
    void Initialize() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override {}  // comes back at the next use, also during a full reload

private:
    void LoadData();
    static StoreSavedData GenerateSaveData() { return {}; }
    void InitMaxSinglePurchase();
    void LoadShopList();
    void RefreshTime();
    bool isRemoveAdOfferOfToday() const;
    void onPurchased() { tryOpenOffers(); }
    std::optional<PackageProduct> packageOf(const Offer& offer) const;

    Rewards HandlePackagePurchase(const SpecialOfferConfig& itemData);
    bool markChainStep(const SpecialOfferConfig& itemData);
    bool isPiggyBank(const std::string& sku) const;
    static void grant(const Rewards& rewards, StorePageType page, const std::string& sku);

    static void GiveOutReward(const RewardData& data);
    static void GiveOutRewardOnlyAni(const RewardData& data);
    void flyAbovePopup(const Rewards& rewards, Callback landed, Callback done);

    ShopInfo shop_;
    Ref<BackpackBtn> backpack_;
};

}
