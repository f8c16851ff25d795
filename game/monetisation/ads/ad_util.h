#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/ads/ad_types.h"
#include "game/monetisation/ads/advert_save.h"

namespace zr {

/// Asks the host for adverts and hands its answers to whoever asked. One request of each kind is kept at a time.
/// Whether an advert may come at all is decided before, by `AdControlMan`. It outlives a restored save, since an advert
/// may be running, and reads the new one.
class AdUtil : public ZRMonoSingleton<AdUtil, kOutlivesSave> {
public:
    using VideoEvent = std::function<void(const std::string& platform)>;
    using VideoClosed = std::function<void(bool isRewarded, const std::string& platform)>;

    static constexpr const char* kUnlockLevel = "5061";  ///< no interstitial and no banner until it is passed
    bool IsPlayingInterstitial = false, IsPlayingRewardedVideo = false;
    bool isGetfreeRewardReady = false;  ///< the host has a video loaded; asked once a second while it has none
    AdCountSave adSave;
    engine::Handlers<> OnAdRemove;

    // What was asked for last, and who hears of it
    EInterstitialType InterstitialType = EInterstitialType::None;
    ERewardVideoType RewardVideoType = ERewardVideoType::None;
    Callback InterstitialStartHandle, InterstitialCloseHandle;
    VideoEvent InterstitialVideoClickHandle, RewardedVideoStartHandle, RewardVideoClickHandle, BannerClickHandle;
    VideoClosed RewardedVideoCloseHandle;

    void readSave();                      ///< at first, and again after a restored one
    bool CanShowAd() const;               ///< interstitials and the banner
    void RemoveAd();                      ///< those two, for good
    engine::Vec2 GetAdsRealSize() const;  ///< of the banner
    bool IsGetFreeRewardVideoReady(bool removeGetFreeByAdsRemoved = false,
                                   const std::string& getFreeLockKey = "") const;

    /// When none can start, no handler is called.
    void ShowInterstitial(EInterstitialType from, Callback myInterstitialStart, Callback myInterstitialClose,
                          VideoEvent myInterstitialVideoClick = {});
    /// False when no video can start: no handler is called, and a player who is offline is told so. What the close
    /// handler grants is written to disk at once.
    bool ShowRewardedVideo(ERewardVideoType from, VideoEvent myRewardedVideoStart, VideoClosed myRewardedVideoClose,
                           VideoEvent myRewardVideoClick = {});

protected:
    void Initialize() override { readSave(); }
    void onFirstFrame() override;
    void onDestroy() override;

private:
    void checkGetFreeReward();
    void onInterstitialStart(const std::string& platform);
    void onInterstitialClose();
    void onRewardedVideoStart(const std::string& platform);
    void onRewardedVideoClose(const std::string& lockKey, const std::string& platform);
    void onAdsClick(int kind, const std::string& text);
    void countWatchedVideo(const std::string& platform) const;
    void clearClickHandlers();
};

}
