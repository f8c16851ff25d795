#pragma once
#include "game/monetisation/offers/reward_data_view.h"
#include "game/ui/hud/entrance_icon.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Sells the end of interstitials and banners: alone, or with the goods of the day's offer.
class NoAdsMainUIController : public PopupWindow::PopupWindowBase {
public:
    ObjectRef removeAdShopProductContent, buyRemoveAdShopProduct;
    ObjectRef currentRemoveAdOfferContent, buyCurrentRemoveAdOffer, diaAndPowerContent, boostsContent, closeBtn;
    Ref<engine::Text> buyRemoveAdShopProductPrice, buyCurrentRemoveAdOfferPrice, buyCurrentRemoveAdOfferOriginPrice,
        discount;
    Ref<RewardDataView> rewarditemTemplete, rewarditemTempleteBig;
    void fields(engine::Fields& f) override;

    std::shared_ptr<const SpecialOfferConfig> currentRemoveAdOffer;
    std::shared_ptr<const ShopProduct> removeAdShopProduct;
    Callback closeBtnAction;  ///< runs once: when the player closes it, or has taken what was bought

    void Init();  ///< after `Show`
    void BuySpecialOffer(const SpecialOfferConfig& config);
    void BuyNoads(const ShopProduct& product);

    void OnBeginShow() override;
    void OnShowComplete() override;
    void EscapeEvent() override { engine::click(closeBtn); }

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void InitSpecialOffer(const std::shared_ptr<const SpecialOfferConfig>& config);
    void InitRemoveAdShopProduct(const std::shared_ptr<const ShopProduct>& product);
    void bindPurchase(const ObjectRef& button, Callback buy);
    /// The popup may be gone when the answer comes, or when the player tries again.
    static void buy(const Ref<NoAdsMainUIController>& self, const ShopProduct& product);
    static void buy(const Ref<NoAdsMainUIController>& self, const SpecialOfferConfig& config);
    void close();
    void closeIfSold();
    Callback leave();  ///< hides; hands `closeBtnAction` over
};

/// Its icon in the HUD, which ends with the adverts.
class NoAdsEntranceController : public EntranceIcon {
protected:
    void onEnable() override;
    void onDisable() override;
    void onClick() override;

private:
    void onAdRemove() { engine::destroy(object()); }
};

}
