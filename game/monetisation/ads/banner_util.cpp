#include "game/monetisation/ads/banner_util.h"

#include "game/services/native/ts_native.h"

namespace zr {

// TODO: show the host's banner and move the interface out of its way.
void BannerUtil::ShowBanner(BannerAdsPosition, bool) {}

void BannerUtil::HideBanner() {
    // TODO: move the interface back.
    if (const auto native = TSNative::Instance()) native->HideBanner();
}

}
