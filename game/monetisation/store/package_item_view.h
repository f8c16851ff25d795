#pragma once
#include "game/monetisation/store/store_panel_view.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

class BaseOfferExpert;

/// The card of one package or offer, in the store and in the energy popup.
class PackageItemView : public engine::Component, public IScaleShow {
public:
    Ref<StoreMainPopupView> view;             ///< null outside the store
    std::function<void(bool)> powerviewcall;  ///< hears whether a purchase succeeded, also after the card has ended
    Callback powerviewcall2;                  ///< on the cooking page, after the rewards have arrived

    void ReFresh(const PackageProduct& itemData, const std::string& recommondPrice, StoreType storeType, int index);
    void Buy();
    void refreshTime();
    void GenerateRewardItems(std::vector<RewardData> list);
    void ClearRewardItems();
    /// One line, with one or two items.
    void GenerateIten(const RewardData& a, const std::string& linepath, const std::string& itemitemPath,
                      const RewardData* b);
    static const RewardData* GetReward(const std::vector<RewardData>& lis, const std::string& reId) {
        return StoreManager::GetReward(lis, reId);
    }
    void LoadPar(bool ispecial);
    float ScaleShow() override;
    void Reset() override { canvasGroup->alpha = 0; }

    StoreManager::Product shopProduct;
    StoreManager::Offer specialOfferConfig;

    using Holder = Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder>;
    Holder packageIcon, titleHolder;
    Ref<engine::Text> package_label, lbPrice, lbPrice_0_now, lbPrice_0_origin, _label_discount, lbTime;
    ObjectRef ndBtn1, ndBtn2;  ///< buy a plain package, buy an offer
    ObjectRef ndCountDown, ndTime, itemNode, parPos, ndSellFlag, spBestFlag, spPopularFlag;
    Ref<engine::CanvasGroup> canvasGroup;
    Ref<engine::Curve> curve;
    FIELDS_OF(engine::Component, packageIcon, titleHolder, package_label, lbPrice, lbPrice_0_now, lbPrice_0_origin,
              _label_discount, lbTime, ndBtn1, ndBtn2, ndCountDown, ndTime, itemNode, parPos, ndSellFlag, spBestFlag,
              spPopularFlag, canvasGroup, curve)

protected:
    void onFrame() override;

private:
    struct ChainStep {
        std::shared_ptr<BaseOfferExpert> expert;
        BeginnerSaveConfig data;  // a copy: the saved entries move
    };
    struct Purchase;
    bool showTitle();
    void showFrame(const std::string& sprite, int material);
    void showPrice(bool isOffer);

    std::optional<ChainStep> newOffer_;  // while a chain has the product open
    ObjectRef parObj_;
};

}
