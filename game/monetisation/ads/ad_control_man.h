#pragma once
#include "game/config/rewards.h"
#include "game/foundation/singletons.h"
#include "game/monetisation/ads/ad_types.h"

namespace zr {

/// What all places of adverts have: after an advert a place rests.
struct AdPlaceConfig {
    std::string id, placeId, desc;
    int showInterval = 0;  ///< seconds of rest
    float deltaTime = 0;   ///< what is left of them
    bool isReadyForShow = false;

    void rest();
    void makeReady();
};

/// One place of interstitials.
struct SettingAdsConfig : AdPlaceConfig {
    int showAfterNewBee = 0;
};

/// One place of rewarded videos.
struct AdConfig : AdPlaceConfig {
    int condition = 0;                                             ///< the level that opens the place; 0 for none
    int limitPerDay = 0, limitPerDayLow = 0, limitPerDayPaid = 0;  ///< for new players, regulars and payers
    bool activity = false;                                         ///< its count outlasts the day
    std::string reward;
    int canReclaim = 0, idfaLimit = 0;
    std::vector<std::string> limitPerDayCoeffect;
};

/// The rules of advertising: when an interstitial may come, where a video may be offered, and what it pays. The day's
/// counts begin anew at local midnight.
class AdControlMan : public ZRMonoSingleton<AdControlMan, endsWithSave(27)> {
public:
    engine::OrderedMap<int, SettingAdsConfig> _adSettings;  ///< by `AdPlaceType`
    engine::OrderedMap<int, AdConfig> _rewadAds;            ///< by `RewardAdPlaceType`

    bool hasPurchased() const;
    bool needShowProductAdRemoveTip() const;  ///< "a purchase also removes the adverts" is worth saying

    // Interstitials. True when the rules allow one, also if the host then has none: do not wait for `callback`, which
    // runs only after one has closed.
    bool isAdReadyAtPlace(int place) const;
    bool gameSceneShowAd(bool firstGame, Callback callback = {});
    bool choseSceneShowAd(Callback callback = {});
    bool failAndRetryShowAd(Callback callback = {});
    bool taskBonusShowAd(Callback callback = {});
    bool stageRewardShowAd(Callback callback = {});
    void choseActivitySceneShowAd(Callback callback = {});
    void enterForeShowAd(Callback callback = {});  ///< on the main page only
    void addAdSettingWatchCount();

    // Rewarded videos, by `RewardAdPlaceType`
    bool shouldShowRewardIcon(int place);                    ///< may be offered now
    std::pair<bool, bool> shouldShowRewardIcon2(int place);  ///< the same, and whether videos are left today
    bool IsMainShowDiamond(int place);                       ///< open and not used up, ready or not
    int AdUnlockLevel(int place) const;
    bool isVideoReadyAtPlace(int place) const;
    float GetRewardVideoCd(int place) const;  ///< seconds; -1 for an unknown place
    void onRewardStart();
    /// Counts a video that was watched to its end and lets the place rest. With `rewards` it also calls `giveReward`.
    void onRewardedVideoFinishedJsb(RewardAdPlaceType place, const std::vector<NewReward>& rewards = {},
                                    Callback callback = {});
    /// Grants at once, then shows what was granted. `callback` runs when the player confirms the list; the island's
    /// gems and coins have a popup of their own, and no callback.
    void giveReward(int place, const std::vector<NewReward>& rewards, Callback callback = {});

protected:
    void Initialize() override;

private:
    void loadPlaces();
    void update();
    void checkDailyReset();
    void restInterstitialsAtLimit();

    bool shouldShowAdsWithoutInterval();
    bool showAdAtPlace(AdPlace::AdPlaceType place, Callback callback);
    const char* findRefusal(AdPlace::AdPlaceType place);  ///< its log line; null when an interstitial may come
    void onInterstitialClosed(AdPlace::AdPlaceType place);
    void countForRemoveAdTip(AdPlace::AdPlaceType place);

    bool areVideosOpen() const;
    bool hasVideosLeft(int place);

    std::vector<int> _videosDoNotReset;
    bool _isInited = false;
    int64_t preTime = 0, _nextTimePlayAd = 0, _lastAdTime = 0;  // UTC seconds
    int _rewardAdPlacement = -1;
};

}
