#pragma once
#include "game/config/rewards.h"
#include "game/monetisation/ads/ad_types.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Offers a mystery chest for a video. It moves the arrival chain on: when it is refused, or when its goods are taken.
class RewardVideoController : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> titleLabel, _title_label, desText, descNum;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> _desc_sprite;
    ObjectRef watchBtn, closeBtn, particlePos;
    ObjectRef chestCoin;  ///< beside the chest, of the island's currency
    FIELDS_OF(PopupWindowBase, titleLabel, _title_label, desText, descNum, _desc_sprite, watchBtn, closeBtn,
              particlePos, chestCoin)

    RewardAdPlaceType ad_place = RewardAdPlace::MYSTERY_CHEST;
    Callback closeCB;     ///< after it has hidden
    int FreeSource = 0;   ///< where it was offered, for analytics
    bool isClose = true;  ///< no video was paid
    std::optional<NewReward> newReward;
    int mysteryChestFirst = 1;  ///< the first chest has a reward of its own

    void createFromCCB(Callback cb, RewardAdPlaceType place);  ///< before `Show`

    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

private:
    void playParticles();
    void fillChest();
    void showCurrency();
    void watch();
};

}
