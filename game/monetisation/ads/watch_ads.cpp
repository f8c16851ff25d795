#include "game/monetisation/ads/watch_ads.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/util/ad_checks.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/native/ts_native.h"

namespace zr {

void WatchAds::onAwake() {
    BindCloseButton("Close", [this] {
        if (onCloseClick) onCloseClick();
    });
    for (const ObjectRef& button : {showAdsBtn, showAdsBtnBig}) BindButton(button, whenOpen([this] { watch(); }));
    TSNative::Instance()->OnRewardedVideoClose.connect(this,
                                                       [this](auto& key, int tag, auto&) { onVideoClosed(key, tag); });
    buyButton->setActive(false);
    showAdsBtn->setActive(false);
    showAdsBtnBig->setActive(true);
}

void WatchAds::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BMUtils::getInstance()->SetIapSource(BMUtils::IapSource::ClickContinueGame);
    const auto buttons =
        QVChannelUtils::IsAllowStore() ? std::vector{showAdsBtn, buyButton} : std::vector{showAdsBtnBig};
    for (const ObjectRef& button : buttons) GameUtil::PlayBreathAction(button, 1.1f, 0.6f);
}

void WatchAds::watch() {
    if (GameUtil::NetworkAdsCheck(GetFreeKey)) TSNative::Instance()->ShowRewardedVideo(GetFreeKey, true);
    if (onAdsBtnClick) onAdsBtnClick();
}

void WatchAds::onVideoClosed(const std::string& lockKey, int tag) {
    engine::logError("OnNotifyGetFree=", lockKey, ",", tag);
    if (lockKey != GetFreeKey || !TSNative::Instance()->IsRewardItemUnlocked(GetFreeKey)) return;
    Hide();
    if (onPlayAdsSuccess) onPlayAdsSuccess();
}

}
