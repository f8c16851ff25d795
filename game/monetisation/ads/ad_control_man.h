#pragma once
#include "game/config/rewards.h"
#include "game/foundation/singletons.h"
#include "game/monetisation/ads/ad_types.h"

namespace zr {

/// One place of rewarded videos.
struct AdConfig {
    int showInterval = 0;  ///< seconds of rest after a video
    float deltaTime = 0;   ///< what is left of them
    bool isReadyForShow = false;
    int condition = 0;  ///< the level that opens the place; 0 for none
};

/// The rules of advertising: when an interstitial may come, and where a video may be offered.
class AdControlMan : public ZRMonoSingleton<AdControlMan> {
public:
    engine::OrderedMap<int, AdConfig> _rewadAds;  ///< by `RewardAdPlaceType`

    bool hasPurchased() const;

    // Interstitials. True when one is shown; `callback` runs after it has closed, and only then.
    bool isAdReadyAtPlace(int place) const;  ///< an `AdPlaceType`
    bool gameSceneShowAd(bool firstGame, Callback callback = {});
    bool choseSceneShowAd(Callback callback = {});
    bool failAndRetryShowAd(Callback callback = {});

    // Rewarded videos, by `RewardAdPlaceType`
    bool shouldShowRewardIcon(int place) const;                    ///< may be offered now
    std::pair<bool, bool> shouldShowRewardIcon2(int place) const;  ///< the same, and whether videos are left today
    bool IsMainShowDiamond(int place) const;                       ///< open and not used up, ready or not
    bool isVideoReadyAtPlace(int place) const;
    float GetRewardVideoCd(int place) const;  ///< seconds; -1 for an unknown place
    /// Counts a video that was watched to its end, pays `rewards` and lets the place rest.
    void onRewardedVideoFinishedJsb(RewardAdPlaceType place, const std::vector<NewReward>& rewards = {},
                                    Callback callback = {});

protected:
    void Initialize() override;
};

}
