#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/iap_manager.h"
#include "game/state/save/offer_records.h"

namespace zr {

class StoreMainPopupView;

enum class EnterStoreWay {
    mainSceneClick = 1,
    storeWindowSwitch,
    levelBeginPopClick,
    pausePopClick,
    diamondClickAdd,
    diamondNotEnough,
    diamondNotEnoughforPower
};
enum class StorePageType { none, package, diamond, boosts };
ENGINE_ENUM(StorePageType, none, package, diamond, boosts)

struct StoreSavedInfo {
    std::string index;
    int64_t lastBuyTime = 0;
    int buyCount = 0;
    FIELDS(index, lastBuyTime, buyCount)
};

/// What the player has paid and bought so far.
struct StoreSavedData {
    float accumulatedPaymentUS = 0, maxSinglePurchase = 0, purchaseCount = 0;
    int64_t lastPaymentAt = 0;
    DictionaryEx<StorePageType, std::vector<StoreSavedInfo>> storeinfos;
    Offers offers;
    std::string currentBuySkuid, lastRefeshNoadsPackageTime = "0", lastSpecialPackage;
    FIELDS(accumulatedPaymentUS, maxSinglePurchase, purchaseCount, lastPaymentAt, storeinfos, offers, currentBuySkuid,
           lastRefeshNoadsPackageTime, lastSpecialPackage)

    StoreSavedInfo& GetInfo(StorePageType type, const std::string& index);  ///< a new entry for a first purchase
    void countPurchase(StoreSavedInfo& info, float price);
};

/// Turns what was paid for into goods.
class StoreManager : public ZRMonoSingleton<StoreManager> {
public:
    StoreSavedData storeSavedData;
    void SaveData() const;

    struct Grant {
        bool recognised = false;  ///< the SKU belongs to a product; one bought before may grant nothing more
        std::vector<RewardData> rewards;
    };
    /// Grants what a SKU stands for, also when it is no longer on sale.
    Grant HandleShuInfo(const IapManager::SkuInfo& info);
    static std::vector<RewardData> CombineReward(const std::vector<RewardData>& lis1,
                                                 const std::vector<RewardData>& lis2);

    /// Null when the store is open already.
    Ref<StoreMainPopupView> OpenStore(EnterStoreWay enterStoreWay, StorePageType pageType,
                                      BoostType guid = BoostType::None);

    // Showing what was granted before
    /// Lists the rewards and, when the player confirms, lets them fly. Touch is off from then on, until `call` switches it on.
    void ShowRewardPopup(const std::vector<RewardData>& rewardDatas, StorePageType pagetype, const std::string& iapKey,
                         bool ismove2MainUI, Callback call, bool isquit = false, const std::string& tattleStr = "",
                         const std::string& DesStr = "", const std::string& popSound = "");
    /// Also starts the time of unlimited energy and boosts.
    void GiveOutRewards(const std::vector<RewardData>& rewardDatas, StorePageType pagetype, const std::string& iapKey,
                        Callback call, bool ismove2MainUI);

protected:
    void Initialize() override;
    void onDestroy() override {}  // comes back at the next use, also during a full reload

private:
    static void GiveOutReward(const RewardData& data);
    std::vector<RewardData> HandleGemPurchase(const ShopProduct& data);
    std::vector<RewardData> HandlePackagePurchase(const SpecialOfferConfig& itemData);
    void grant(const std::vector<RewardData>& rewards, StorePageType page, const std::string& sku);
    bool markChainStep(const SpecialOfferConfig& itemData);
};

}
