#pragma once
#include "game/foundation/singletons.h"

namespace zr {

enum class BannerAdsPosition { Top, Bottom };

/// The banner at an edge of the screen. What is anchored to that edge makes way for it.
class BannerUtil : public ZRMonoSingleton<BannerUtil, endsWithSave(29)> {
public:
    // Sizes and places as the host knows them
    static constexpr char ADSIZE_BANNER = '1', ADSIZE_IAB_MRECT = '2', ADSIZE_IAB_BANNER = '3',
                          ADSIZE_IAB_LEADERBOARD = '4', ADSIZE_BANNER_AUTO = '5';
    static constexpr int ADPOS_X_CENTER = -2, ADPOS_Y_TOP = -1, ADPOS_Y_BOTTOM = -2;
    static constexpr float BANNER_DEFAULT_HIGH = 150;  ///< the least room that is made

    BannerAdsPosition mLastAdsPos = BannerAdsPosition::Bottom;
    bool isSmall = true;

    void ShowBanner(BannerAdsPosition AdsPos, bool IsSmall);
    void ShowLastBannar() { ShowBanner(mLastAdsPos, isSmall); }
    void HideBanner();
    void HideBannerAdH5();

protected:
    void Initialize() override {}
};

/// A backdrop behind the banner.
class BannerMask : public engine::Component {
public:
    ObjectRef bannermask;
    Ref<engine::Image> bannermaskBg;
    FIELDS_OF(engine::Component, bannermask, bannermaskBg)

    void RefreshBannerHigh(float adsHeight);
};

}
