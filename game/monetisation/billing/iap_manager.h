#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/prelude.h"

namespace zr {

/// What is told to the behaviour tracker about a purchase.
struct PelgarVerifyResult {
    bool success = false;
    std::string purchase_id;
    int purchase_handle = 0;  ///< 1: the player cancelled; 6: an error
    std::string dollar;
    double purchase_price = 0;
    std::string purchase_currency, purchase_order_id;
    int purchase_type = -1;
};

/// The way to the billing service, which the program around the game runs. A purchase is finished there only after its
/// goods are granted and saved, so that one which is cut off in between is reported again at the next start. The
/// save then tells whether its goods have arrived already.
class IapManager : public engine::Component {
public:
    enum class SDKType { None };
    enum class IapResult {
        Success = 0,
        RepeatedPurchase = 1,
        IOSSandboxSuccess = 2,
        UserCancelled = 100,
        InvalidReceipt = 200,
        InvalidSku = 300,
        Other = 400
    };
    enum class SkuType { Unknown = 0, Consumable = 100, NonConsumable = 200, Subscription = 300 };
    enum class IapFrom { Store };
    struct SkuInfo {
        std::string identifier;
        bool valid = false;
        SkuType skuType = SkuType::Unknown;
        std::string numericPrice, currency, fullPrice, name, description;
        SkuInfo clone() const { return *this; }
    };
    using PurchaseFinishDelegate = engine::Handlers<const std::string&, IapResult, const PelgarVerifyResult*>;

    static void Init(SDKType sdkType = SDKType::None);
    static void SyncIapInfo();
    static const SkuInfo* GetSkuInfo(const std::string& sku);       ///< with the host's prices
    static const SkuInfo* GetSkuLocalInfo(const std::string& sku);  ///< as packaged
    /// At most one of the two callbacks runs. They hold the goods, not the view that sells them. None runs for a second
    /// tap while the service is being asked, nor for a receipt or product that the service finds to be bad.
    static void Buy(const std::string& key, const std::string& IapId, IapType type, IapFrom from, Callback SuccessCall,
                    std::function<void(IapResult)> FailedCall);
    static void FinishTransaction(const std::string& sku);
    static void finishGranted(const std::string& sku);  ///< writes the save with the goods to disk, then finishes
    static bool IsSkuPuchased(const std::string& sku);

    /// Hears the result of the running purchase, once. Each `Buy` replaces all that was added.
    static inline engine::Static<PurchaseFinishDelegate> purchaseFinishDelegate;
    /// Hears of every purchase that was paid and that no running `Buy` waits for.
    static inline engine::Static<engine::Handler<const std::string&>> redelivery;

    void Iap_Native_Callback(const std::string& param);  ///< the host's messages
    void fields(engine::Fields& f) override;

protected:
    void onFrame() override;

private:
    static void readPackagedList();
    static void readHostList();
    void takeMessages();
    void onMessage(const std::string& message);
    void onOwnedItems(const std::string& skus);
    void onPurchaseResult(const std::string& sku, IapResult result);
    static bool answerBuyer(const std::string& sku, IapResult result);
    static void recordIfLasting(const std::string& sku);
};
ENGINE_ENUM(IapManager::IapResult, Success, RepeatedPurchase, IOSSandboxSuccess, UserCancelled, InvalidReceipt,
            InvalidSku, Other)

}
