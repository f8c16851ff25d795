#pragma once
#include "game/foundation/singletons.h"

namespace zr {

enum class BannerAdsPosition { Top, Bottom };

/// The banner at an edge of the screen.
class BannerUtil : public ZRMonoSingleton<BannerUtil> {
public:
    bool isSmall = true;

    void ShowBanner(BannerAdsPosition AdsPos, bool IsSmall);
    void HideBanner();

protected:
    void Initialize() override {}
};

}
