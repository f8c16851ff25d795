#pragma once
#include "game/monetisation/billing/store_manager.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

class UserGuidPopup;

/// The card of one boost, sold in bundles for gems. In the store's tutorial it gives a bundle away.
class BoostItemView : public engine::Component {
public:
    Ref<StoreMainPopupView> view;
    const StoreManager::Product& Data() const { return data_; }
    void Data(const StoreManager::Product& product);
    void ReFresh();
    void playBoost(Callback callback);  ///< a bundle flies into the bag; calls back when the bag has left

    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> icon;
    Ref<engine::Text> title, count, priceNum, unlockDes;
    ObjectRef info, buyBtn, FreeBtn;
    FIELDS_OF(engine::Component, icon, title, count, priceNum, unlockDes, info, buyBtn, FreeBtn)

private:
    void showLocked();
    void showGift();
    void showPrice();
    void buy();
    void pointAtGift();
    void takeGift(const Ref<UserGuidPopup>& guide);

    StoreManager::Product data_;
    std::shared_ptr<BoostConfig> boostconfig_;
};

/// Opens the popup that tells what a boost does.
void describeBoost(BoostType type);

}
