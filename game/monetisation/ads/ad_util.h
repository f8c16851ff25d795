#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/ads/ad_types.h"
#include "game/state/save/save_records.h"

namespace zr {

/// Asks the host for adverts and hands its answers to whoever asked.
class AdUtil : public ZRMonoSingleton<AdUtil> {
public:
    using VideoEvent = std::function<void(const std::string& platform)>;
    using VideoClosed = std::function<void(bool isRewarded, const std::string& platform)>;

    static constexpr const char* kUnlockLevel = "5061";  ///< no interstitial and no banner until it is passed
    bool isGetfreeRewardReady = false;                   ///< the host has a video loaded
    AdCountSave adSave;
    engine::Handlers<> OnAdRemove;

    // The handlers of the video that was asked for last
    ERewardVideoType RewardVideoType = ERewardVideoType::None;
    VideoEvent RewardedVideoStartHandle, RewardVideoClickHandle;
    VideoClosed RewardedVideoCloseHandle;

    bool CanShowAd() const;  ///< interstitials and the banner
    void RemoveAd();         ///< those two, for good
    bool IsGetFreeRewardVideoReady(bool removeGetFreeByAdsRemoved = false,
                                   const std::string& getFreeLockKey = "") const;
    /// False when no video can start; no handler is called then.
    bool ShowRewardedVideo(ERewardVideoType from, VideoEvent myRewardedVideoStart, VideoClosed myRewardedVideoClose,
                           VideoEvent myRewardVideoClick = {});

protected:
    void Initialize() override;
};

}
