#include "game/monetisation/ads/ad_util.h"

#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/banner_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/dialogs/network_tip.h"

namespace zr {

namespace {

enum class AdState { Started = 1, Closed, Failed, Clicked };
enum class ClickedAd { Banner = 1, Interstitial, RewardedVideo };

void logAdvert(std::string_view line) { engine::logInfo("<color=red>", line, "</color>"); }

void track(EInterstitialType kind, AdState state, AdsFailReason reason = AdsFailReason::None) {
    BrightmoorHelper::TrackAds(std::string(nameOf(EAdsType::interstitial)), int(state), int(kind), reason);
}
void track(ERewardVideoType kind, AdState state, AdsFailReason reason = AdsFailReason::None) {
    BrightmoorHelper::TrackAds(std::string(nameOf(EAdsType::rewardedVideo)), int(state), int(kind), reason);
}

}

void AdUtil::readSave() {
    if (StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS > 0) RemoveAd();
    adSave = StorageMan::getInstance()->GetAdCountData();
}

void AdUtil::onFirstFrame() {
    engine::logError("----------->AdUtils: start");
    const auto host = TSNative::Instance();
    host->OnAdsClick.connect(this, [this](int kind, auto& text) { onAdsClick(kind, text); });
    host->OnInterstitialStart.connect(this, [this](auto& platform) { onInterstitialStart(platform); });
    host->OnInterstitialClose.connect(this, [this](auto&) { onInterstitialClose(); });
    host->OnRewardedVideoStart.connect(this, [this](auto&, int, auto& platform) { onRewardedVideoStart(platform); });
    host->OnRewardedVideoClose.connect(this,
                                       [this](auto& key, int, auto& platform) { onRewardedVideoClose(key, platform); });
    repeat(
        "checkGetFreeReward", [this] { checkGetFreeReward(); }, 1, 1);
}

void AdUtil::onDestroy() { engine::logError("----------->AdUtils: OnDestroy"); }  // it comes back at the next use

bool AdUtil::CanShowAd() const {
    const auto host = TSNative::Instance();
    return !host->IsAdsRemoved() && LevelHelper::isLevelPass(kUnlockLevel) && host->IsNetworkAvailable();
}

void AdUtil::RemoveAd() {
    const auto host = TSNative::Instance();
    if (host->IsAdsRemoved()) return engine::logError("ad is already removed!!!");
    host->SetAdsRemoved(true);
    OnAdRemove();
}

engine::Vec2 AdUtil::GetAdsRealSize() const {
    const auto host = TSNative::Instance();
    return host->IsAdsRemoved() ? engine::Vec2() : host->GetBannerRealSize(BannerUtil::ADSIZE_BANNER_AUTO);
}

// Interstitials

void AdUtil::ShowInterstitial(EInterstitialType from, Callback myInterstitialStart, Callback myInterstitialClose,
                              VideoEvent myInterstitialVideoClick) {
    adSave.RefreshTime();
    ++adSave.interstitialVideoTryPlayCount;
    const auto host = TSNative::Instance();
    if (host->IsAdsRemoved()) return;
    if (IsPlayingInterstitial || IsPlayingRewardedVideo)
        return logAdvert("插屏广告播放失败-插屏广告或激励视频广告播放中");
    InterstitialType = from;
    if (!host->IsNetworkAvailable()) {
        logAdvert("插屏广告播放失败—网络未连接");
        return track(from, AdState::Failed, AdsFailReason::NetworkNotReachable);
    }
    if (host->IsInterstitialReady()) {
        InterstitialStartHandle = std::move(myInterstitialStart);
        InterstitialCloseHandle = std::move(myInterstitialClose);
        InterstitialVideoClickHandle = std::move(myInterstitialVideoClick);
        ++adSave.interstitialVideoRealPlayCount;
        adSave.succeBackMainPlayed = from == EInterstitialType::Success_Enter_Mainscene;
        if (adSave.succeBackMainPlayed || from == EInterstitialType::Enter_Mainscene)
            ++adSave.backMainScnenInterstitialVideoCount;
        logAdvert("插屏广告播放成功");
        host->ShowInterstitial();
    } else {
        logAdvert("插屏广告播放失败—广告未缓存成功");
        track(from, AdState::Failed, AdsFailReason::NotReady);
    }
    StorageMan::getInstance()->SaveAdCountData(adSave);
}

void AdUtil::onInterstitialStart(const std::string& platform) {
    AdJustHelper::SendAdltv();
    logAdvert("开始播放插屏");
    if (const Callback started = std::exchange(InterstitialStartHandle, nullptr)) started();
    DunlinTrackHelper::SendVideoInterstitialEvent(platform);
    IsPlayingInterstitial = true;
    track(InterstitialType, AdState::Started);
}

void AdUtil::onInterstitialClose() {
    if (const Callback closed = std::exchange(InterstitialCloseHandle, nullptr)) closed();
    logAdvert("关闭插屏");
    clearClickHandlers();
    IsPlayingInterstitial = false;
    track(InterstitialType, AdState::Closed);
}

// Rewarded videos

void AdUtil::checkGetFreeReward() {
    if (!isGetfreeRewardReady) isGetfreeRewardReady = TSNative::Instance()->IsRewardedVideoReady(false, "");
}

bool AdUtil::IsGetFreeRewardVideoReady(bool, const std::string&) const {
    return isGetfreeRewardReady && ServerConfigManager::getInstance()->IsOpenRewardVideo();
}

bool AdUtil::ShowRewardedVideo(ERewardVideoType from, VideoEvent myRewardedVideoStart, VideoClosed myRewardedVideoClose,
                               VideoEvent myRewardVideoClick) {
    const auto host = TSNative::Instance();
    const bool isLoaded = host->IsRewardedVideoReady(false, "");
    if (isLoaded) IsPlayingRewardedVideo = false;  // should its end never have been told
    if (IsPlayingRewardedVideo) return false;      // it keeps its handlers, or its reward would be lost
    RewardVideoType = from;
    const bool isOnline = host->IsNetworkAvailable();
    if (isOnline && isLoaded && IsGetFreeRewardVideoReady()) {  // one that was ready may have expired
        RewardedVideoStartHandle = std::move(myRewardedVideoStart);
        RewardedVideoCloseHandle = std::move(myRewardedVideoClose);
        RewardVideoClickHandle = std::move(myRewardVideoClick);
        AdControlMan::getInstance()->onRewardStart();
        host->ShowRewardedVideo(std::string(nameOf(from)), true);
        return true;
    }
    if (isOnline) isGetfreeRewardReady = false;
    NetworkTip::Show(isOnline ? NetworkTip::NotworkState::AdsNotReady : NetworkTip::NotworkState::NoNet);
    track(from, AdState::Failed, isOnline ? AdsFailReason::NotReady : AdsFailReason::NetworkNotReachable);
    return false;
}

void AdUtil::onRewardedVideoStart(const std::string& platform) {
    AdJustHelper::SendAdltv();
    IsPlayingRewardedVideo = true;
    logAdvert("开始播放激励视频");
    track(RewardVideoType, AdState::Started);
    if (const VideoEvent started = std::exchange(RewardedVideoStartHandle, nullptr)) started(platform);
    DunlinTrackHelper::SendVideoADEvent(RewardVideoType, AdBmState::show_ad, platform);
}

void AdUtil::onRewardedVideoClose(const std::string& lockKey, const std::string& platform) {
    IsPlayingRewardedVideo = false;
    const bool isEarned = TSNative::Instance()->IsRewardItemUnlocked(lockKey);
    clearClickHandlers();
    logAdvert("关闭激励视频");
    if (isEarned)
        countWatchedVideo(platform);
    else
        track(RewardVideoType, AdState::Failed, AdsFailReason::UserCancel);
    if (const VideoClosed closed = std::exchange(RewardedVideoCloseHandle, nullptr)) closed(isEarned, platform);
    if (isEarned) PlayerPrefsEx::Save();
    isGetfreeRewardReady = false;
    logAdvert("激励视频播放完毕");
}

void AdUtil::countWatchedVideo(const std::string& platform) const {
    const std::string key = "1_reward_video_ad_click_count";
    const int watched = PlayerPrefsEx::GetInt(key) + 1;
    DunlinTrackHelper::TrackUserAdd("total_ad_cnt");
    PlayerPrefsEx::SetInt(key, watched);
    AdJustHelper::RewardVideoAdClick(watched);
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::WATCH_VIDEO, 1);
    track(RewardVideoType, AdState::Closed);
    DunlinTrackHelper::SendVideoADEvent(RewardVideoType, AdBmState::complete_ad, platform);
}

// Clicks

void AdUtil::onAdsClick(int kind, const std::string& text) {
    switch (ClickedAd(kind)) {
        case ClickedAd::RewardedVideo: {
            if (const VideoEvent clicked = RewardVideoClickHandle) clicked(text);
            logAdvert("点击激励视频广告");
            track(RewardVideoType, AdState::Clicked);
            const std::vector<std::string> parts = engine::split(text, "|");
            DunlinTrackHelper::SendVideoADEvent(RewardVideoType, AdBmState::click_ad,
                                                parts.size() > 1 ? parts[1] : text);
            break;
        }
        case ClickedAd::Interstitial:
            if (const VideoEvent clicked = InterstitialVideoClickHandle) clicked(text);
            logAdvert("点击插屏广告");
            track(InterstitialType, AdState::Clicked);
            break;
        case ClickedAd::Banner:
            if (const VideoEvent clicked = BannerClickHandle) clicked(text);
            logAdvert("点击Banner广告");
            BrightmoorHelper::Track(std::string(nameOf(EAdsType::banner)),
                                    {int(AdState::Clicked), "", "", BMUtils::GetBMAdsNetState()});
            break;
    }
}

void AdUtil::clearClickHandlers() {
    InterstitialVideoClickHandle = nullptr;
    RewardVideoClickHandle = nullptr;
}

}
