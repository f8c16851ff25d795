/*
 * Adapts the bridge to three kinds of surroundings by overriding its transport. One class passes
 * each action on to the host, while the other two drop actions and answer with a fixed text.
 * Shared methods of the base still run on all of them, so a class overrides those whose result
 * cannot come from such an answer, such as the banner size and the channel name.
 */
#pragma once
#include "game/services/native/ts_native.h"

namespace zr {

/// The bridge of this game: three static methods of the program around it.
class TSNative_Android : public TSNative {
public:
    void CallAction_Void(int action, const std::string& param) override;
    void CallAction_Void_Callback(int action, int callbackTag, const std::string& param,
                                  CallbackDelegate callback) override;
    std::string CallAction_Retstr(int action, const std::string& param) override;
};

/// A web page as surroundings: nothing answers, so nothing is ever ready.
class TSNative_H5 : public TSNative {
public:
    TSNative_H5();
    void OpenURL(const std::string& url, bool openInApp = false) override;
    // Start calls this virtually, so on a web page Start only updates its flags.
    void CheckIapPurchaseFinish() override {}
    void SetTamsorNativeAndroidVersion(int) override {}
    void CallAction_Void(int, const std::string&) override {}
    void CallAction_Void_Callback(int action, int callbackTag, const std::string& param,
                                  CallbackDelegate callback) override;
    // Matches neither "1" nor "Y", so the readiness checks for interstitials and rewarded videos
    // return false.
    std::string CallAction_Retstr(int, const std::string&) override { return "unknown"; }
    // The overload with a separate title ends here too, as the base joins its texts and calls this
    // one.
    void ShowMessageBox(const std::string&) override {}
    void ShowBanner(const std::string& adsId, char adSize, int x, int y) override;
    engine::Vec2 GetBannerRealSize(char adSize) override;
    void ShowRewardedVideo(const std::string& rvLockKey, bool resetItemLocked) override;
    void FirstTimeRating(const std::string&, const std::string&, const std::string&) override {}
    std::string GetChannelName() override;
    std::string GetQuillonBIStyleDeviceType() override { return ""; }
    std::string GetDeviceOSFullname() override { return ""; }
    std::string GetDeviceUID() override;
    GDPRConsentStatus GetGDPRAdsConsent() override { return GDPRConsentStatus::HAS_USER_CONSENT; }

private:
    // Kept in lower case, which the comparison with "browser" in GetChannelName relies on.
    std::string WebGL_Platform = "browser";
    CallbackDelegate lastCallback_;
};

/// The iOS side of the bridge. It has no host: callbacks are registered, and calls do nothing.
class TSNative_IOS : public TSNative {
public:
    void SetTamsorNativeAndroidVersion(int) override {}
    void CallAction_Void(int, const std::string&) override {}
    void CallAction_Void_Callback(int action, int callbackTag, const std::string& param,
                                  CallbackDelegate callback) override;
    std::string CallAction_Retstr(int, const std::string&) override { return "unknown"; }
    engine::Vec2 GetBannerRealSize(char adSize) override;
    // Fixed, because the transport would answer "unknown".
    std::string GetChannelName() override { return "APP_STORE"; }
};

}
