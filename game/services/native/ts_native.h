#pragma once
#include "engine/host/host.h"
#include "game/prelude.h"

namespace zr {

enum class InterstitialLocation { Default, Startup, HomeScreen, LevelComplete };
enum class GDPRConsentStatus { SDK_NOT_INITIALIZED, HAS_USER_CONSENT, NO_USER_CONSENT };
ENGINE_ENUM(GDPRConsentStatus, SDK_NOT_INITIALIZED, HAS_USER_CONSENT, NO_USER_CONSENT)

/// The one way from the game to the program around it, which shows adverts, sells, signs in and knows the device. Each
/// question is a numbered action with one text; what is not answered at once comes back later as a message to
/// `Native_Callback`, and from there as one of the events below.
class TSNative : public engine::Tracked {
public:
    /// Hears the tag and the value of an answer.
    using CallbackDelegate = engine::Handler<int, const std::string&>;
    using TextEvent = engine::Handlers<const std::string&>;
    /// The lock key of the video shown last, then tag and value of the message.
    using RewardedVideoCallbackDelegate = engine::Handlers<const std::string&, int, const std::string&>;

    static Ref<TSNative> Instance();  ///< lives as long as the game; never none

    // What the program around the game reports
    engine::Handlers<> OnRealNameAuthenticationSuceess, OnRealNameAuthenticationUIClose;
    TextEvent OnInAppPurchaseRetrySuccess, OnSubscription, OnIapFail;
    engine::Handlers<> onCallShowInterstitial, onCallShowBanner, onCallHideBanner, onCallShowRewardedVideo;
    TextEvent OnInterstitialStart, OnInterstitialClose;  ///< the advert platform
    TextEvent OnBannerShow, OnBannerHide;
    engine::Handlers<> OnFeedListShow, OnFeedListHide;
    engine::Handlers<int, const std::string&> OnAdsClick;  ///< 1 banner, 2 interstitial, 3 rewarded video
    RewardedVideoCallbackDelegate OnRewardedVideoReward, OnRewardedVideoStart, OnRewardedVideoClose;
    TextEvent OnBannerLoaded, OnBannerLoadFail, OnInterstitialLoaded, OnInterstitialLoadFail;
    TextEvent OnRewardedVideoLoaded, OnRewardedVideoLoadFail, OnFeedListLoaded, OnFeedListLoadFail;
    engine::Handlers<int> OnRewardedVideoNotReady;  ///< in place of a video: 1 no network, 2 none is ready
    engine::Handlers<> OnShowGDPRDialog, OnUserConfirmQuit;
    TextEvent onTrimMemory;
    TextEvent OnBmLogTracked, OnPromoteLogTracked;                           ///< lines of analytics and cross-promotion
    engine::Handlers<int, const std::string&> handleMessageExtra;            ///< code and text that nobody else took
    static engine::Static<std::function<bool()>> IsMoreGameEnabledDelegate;  ///< set by cross-promotion
    static engine::Static<std::function<bool()>> IsPromoteInterstitialReadyDelegate;  ///< the same
    bool s_removeAdsByPurchaseAnything = true;

    // Start
    virtual void Start();
    virtual void SetTamsorNativeAndroidVersion(int version);
    virtual void CheckIapPurchaseFinish();
    virtual void SyncHuaWeiStorePlist() {}
    virtual bool IsFirstRunAfterInstall();
    void InitPromote() {}
    void UpdateMoreGameData(const std::string& thisAppId);  ///< quits the game when the bridge was never started

    // Transport
    virtual void CallAction_Void(int action, const std::string& param) = 0;
    virtual void CallAction_Void_Callback(int action, int callbackTag, const std::string& param,
                                          CallbackDelegate callback) = 0;
    virtual std::string CallAction_Retstr(int action, const std::string& param) = 0;
    virtual void Native_Callback(const std::string& message);
    virtual void Broadcast(const std::string& funcName, const std::string& param);

    // Device
    virtual std::string GetChannelName();  ///< where the game was installed from: "GOOGLE_PLAY"
    std::string CachedChannelName();
    virtual std::string GetThisAppVerName();
    std::string GetAppBundleID();
    virtual std::string GetDeviceUID();
    virtual std::string GetQuillonBIStyleDeviceType();
    virtual std::string GetDeviceOSFullname();
    virtual GDPRConsentStatus GetGDPRAdsConsent();
    virtual bool IsNetworkAvailable();
    virtual bool IsWifiNetworkAvailable();
    virtual float getIOSDisplayScaleTimes() { return 1; }
    virtual std::string GetWritableFolderPath(const std::string& folder, bool useDefault = false);
    virtual std::string GetCachesFolderPath(const std::string& folder);
    virtual bool IsPathExist(const std::string& path, bool useDefault = false);
    virtual bool CreatePath(const std::string& path, bool useDefault = false);

    // Dialogs and pages of the program around the game
    virtual void OpenURL(const std::string& url, bool openInApp = false);
    virtual void ShowMessageBox(const std::string& titleAndMessage);
    virtual void ShowMessageBox(const std::string& title, const std::string& message);
    virtual void CallRating(bool prompt, const std::string& title, const std::string& msg, const std::string& rateUrl,
                            bool bnewVersionRateAgain);
    virtual void PromptForRating(const std::string& title, const std::string& msg, const std::string& rateUrl,
                                 bool bnewVersionRateAgain = false);
    virtual void FirstTimeRating(const std::string& title, const std::string& msg, const std::string& rateUrl);
    virtual void ShowAwardDialog(const std::string& thisAppId, const std::string& url);
    virtual void RegisterNotification();
    virtual void ClearAllLocalNotifications();
    bool IsMoreGameEnable();

    // Adverts
    virtual void ShowBanner(const std::string& adsId, char adSize, int x, int y);  ///< quits like the above
    virtual void HideBanner();
    virtual void RemoveBanner();
    virtual engine::Vec2 GetBannerRealSize(char adSize);
    virtual bool IsInterstitialReady();
    virtual void ShowInterstitial(InterstitialLocation location = InterstitialLocation::Default);
    virtual bool IsRewardedVideoReady(bool removeRewardedVideoByAdsRemoved = false, const std::string& rvLockKey = "");
    virtual void ShowRewardedVideo(const std::string& rvLockKey, bool resetItemLocked = true);
    virtual bool IsRewardItemUnlocked(const std::string& rvLockKey);  ///< its video was watched to the reward
    virtual void SetRewardItemUnlocked(const std::string& rvLockKey, bool value);
    virtual void HideFeedList();
    virtual bool IsAdsRemoved();
    virtual void SetAdsRemoved(bool value);

    // Purchases that last
    virtual void SetInAppPurchased(const std::string& iapId, bool purchased);
    virtual bool IsInAppPurchased(const std::string& iapId, const std::string& iapAllId = "");

    /// Whether a click counts: none within `t` real seconds after the last one that did.
    static bool CanClick(const std::string& key, float t = 0.5f);

protected:
    /// True when the message needs no further handler.
    virtual bool HandleActionCallback(int tag, const std::string& value, int code);
    void sendBanner(const std::string& adsId, char adSize, int x, int y);
    void sendRewardedVideo(const std::string& rvLockKey, bool resetItemLocked);
    void remember(int action, const CallbackDelegate& callback);  ///< who hears the answer to an action
    bool requireStart(std::string_view complaint);                ///< logs and quits the game otherwise

private:
    std::string _mCachedChannelName;
    bool s_started = false;
    std::string s_lastRewardedVideoKey;
    std::unordered_map<int, CallbackDelegate> callbackDelegateDict;
    CallbackDelegate lastCallbackDelegate;
    std::unordered_map<std::string, bool> s_rewardItemUnlockedMap;
};

/// What the shop that the game was installed from allows.
class QVChannelUtils {
public:
    static bool IsAllowStore();
    static engine::SystemLanguage GetLanguageByChannel();  ///< Chinese or English
};

}
