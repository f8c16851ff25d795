#include "game/monetisation/ads/ad_util.h"

#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"

namespace zr {

void AdUtil::Initialize() {
    adSave = StorageMan::getInstance()->GetAdCountData();
    // TODO: listen to the host's advert events and ask it regularly whether a video is ready.
}

bool AdUtil::CanShowAd() const {
    const auto native = TSNative::Instance();
    return !native->IsAdsRemoved() && LevelHelper::isLevelPass(kUnlockLevel) && native->IsNetworkAvailable();
}

void AdUtil::RemoveAd() {
    const auto native = TSNative::Instance();
    if (native->IsAdsRemoved()) return engine::logError("ad is already removed!!!");
    native->SetAdsRemoved(true);
    OnAdRemove();
}

bool AdUtil::IsGetFreeRewardVideoReady(bool, const std::string&) const {
    return isGetfreeRewardReady && ServerConfigManager::getInstance()->IsOpenRewardVideo();
}

bool AdUtil::ShowRewardedVideo(ERewardVideoType from, VideoEvent myRewardedVideoStart, VideoClosed myRewardedVideoClose,
                               VideoEvent myRewardVideoClick) {
    if (!TSNative::Instance()->IsNetworkAvailable() || !IsGetFreeRewardVideoReady()) return false;
    RewardVideoType = from;
    RewardedVideoStartHandle = std::move(myRewardedVideoStart);
    RewardedVideoCloseHandle = std::move(myRewardedVideoClose);
    RewardVideoClickHandle = std::move(myRewardVideoClick);
    // TODO: ask the host for the video, and report requests and failures.
    return true;
}

}
