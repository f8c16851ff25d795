#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Offers to go on with a game for a video. Its maker decides what the video pays.
class WatchAds : public PopupWindow::PopupWindowBase {
public:
    static constexpr const char* GetFreeKey = "_WatchAds_";

    ObjectRef showAdsBtn, buyButton, showAdsBtnBig;
    FIELDS_OF(PopupWindowBase, showAdsBtn, buyButton, showAdsBtnBig)

    Callback onCloseClick, onAdsBtnClick, onPlayAdsSuccess;

    void OnBeginShow() override;
    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;

private:
    void watch();
    void onVideoClosed(const std::string& lockKey, int tag);
};

}
