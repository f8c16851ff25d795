#pragma once
#include "game/monetisation/ads/ad_types.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Offers a mystery chest for a video.
// TODO: show the chest, start the video and pay.
class RewardVideoController : public PopupWindow::PopupWindowBase {
public:
    int FreeSource = 0;   ///< where it was offered, for analytics
    bool isClose = true;  ///< no video was paid
    Callback closeCB;
    RewardAdPlaceType ad_place = RewardAdPlace::MYSTERY_CHEST;

    void createFromCCB(Callback cb, RewardAdPlaceType place);
    void OnHideComplete() override;

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
