#pragma once
#include "game/monetisation/billing/store_manager.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

/// The card of one gem pack.
class GemItenView : public engine::Component {
public:
    Ref<StoreMainPopupView> view;
    const StoreManager::Product& Data() const { return data_; }
    void Data(const StoreManager::Product& product);
    void ReFresh();
    void Buy();
    static const RewardData* GetReward(const std::vector<RewardData>& lis, const std::string& reId) {
        return StoreManager::GetReward(lis, reId);
    }
    void LoadParObj();

    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> icon;
    Ref<engine::Text> rewardNum, priceNum;
    ObjectRef buyBtn, recommend, particleParent;
    // The bonus label: its heading, and one line each for gems and unlimited energy
    ObjectRef firstBuy, addDiamond, unlimitedEnergy;
    Ref<engine::Text> timerNum, addDiamondNum, unlimitedEnergyTime;
    FIELDS_OF(engine::Component, icon, rewardNum, priceNum, buyBtn, recommend, particleParent, firstBuy, addDiamond,
              unlimitedEnergy, timerNum, addDiamondNum, unlimitedEnergyTime)

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void showBonus();

    StoreManager::Product data_;
    ObjectRef parObj_;
};

}
