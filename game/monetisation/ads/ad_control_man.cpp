#include "game/monetisation/ads/ad_control_man.h"

#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/state/save/storage_man.h"

namespace zr {

// TODO: load the places from their tables, count their rests down and start each day anew.
void AdControlMan::Initialize() {}

bool AdControlMan::hasPurchased() const { return StoreManager::getInstance()->storeSavedData.purchaseCount > 0; }

// TODO: show an interstitial when the place has rested and the player's level and day allow one.
bool AdControlMan::isAdReadyAtPlace(int) const { return false; }
bool AdControlMan::gameSceneShowAd(bool, Callback) { return false; }
bool AdControlMan::choseSceneShowAd(Callback) { return false; }
bool AdControlMan::failAndRetryShowAd(Callback) { return false; }

// TODO: also ask for the place's level and for the videos that are left today.
bool AdControlMan::IsMainShowDiamond(int place) const { return _rewadAds.contains(place); }

bool AdControlMan::shouldShowRewardIcon(int place) const {
    return IsMainShowDiamond(place) && isVideoReadyAtPlace(place) && AdUtil::getInstance()->IsGetFreeRewardVideoReady();
}

std::pair<bool, bool> AdControlMan::shouldShowRewardIcon2(int place) const {
    return {shouldShowRewardIcon(place), IsMainShowDiamond(place)};
}

bool AdControlMan::isVideoReadyAtPlace(int place) const {
    const AdConfig* config = _rewadAds.find(place);
    return config && config->isReadyForShow;
}

float AdControlMan::GetRewardVideoCd(int place) const {
    const AdConfig* config = _rewadAds.find(place);
    return config ? config->deltaTime : -1;
}

void AdControlMan::onRewardedVideoFinishedJsb(RewardAdPlaceType place, const std::vector<NewReward>&,
                                              Callback callback) {
    storage().addAdVideoWatchCount(place);
    // TODO: pay the rewards and let the place rest.
    if (callback) callback();
}

}
