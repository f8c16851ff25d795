/*
 * Turns the game's requests into numbered actions with one text each, and turns what the
 * surrounding program sends back into events, callbacks and stored state. Requests leave through
 * three virtual transport calls that each platform class fills in its own way. Messages enter
 * through Native_Callback, which tries the fixed codes of HandleActionCallback first and the
 * callback registered for that code second. Purchases and the removal of adverts are kept in the
 * preferences, while unlocked rewards and the key of the last video live in memory. Start must run
 * before ShowBanner or UpdateMoreGameData, which otherwise quit the game.
 */
#include "game/services/native/ts_native.h"

#include "engine/app/app.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "game/services/native/qv_application.h"
#include "game/services/native/ts_native_platforms.h"
#include "game/services/native/ts_vesta_helper.h"

namespace zr {

namespace {
// A value that contains this sequence itself splits into too many parts, and Native_Callback then
// drops the whole message as malformed.
constexpr const char* kSeparator = "#$#";    // between the fields of a message
constexpr const char* kTextSeparator = "|";  // between the texts of one argument
// OpenURL appends this to the address when the page is to open inside the game.
constexpr const char* kInApp = "|||1";

// The factory decides which bridge the game gets. The object is owned here, and Instance() only
// hands out references to it.
engine::Static<std::unique_ptr<TSNative>> native{
    []() -> std::unique_ptr<TSNative> { return std::make_unique<TSNative_Android>(); }};
// The real time of the last click that counted, by key. TSVestaHelper keeps a map of its own, so
// the same key used there does not block a click here.
engine::Static<std::unordered_map<std::string, double>> clickTimes;

void logMalformed(const std::string& message) { engine::logWarning("malformed message of the host: ", message); }

// Makes a path absolute under the persistent folder. "saves//a.txt" becomes root + "/saves/a.txt",
// while a path that already contains the root only has its double slashes reduced.
std::string fullPath(const std::string& path) {
    const std::string& root = engine::folders().persistent;
    const std::string full = engine::replaceAll(path, "//", "/");
    return full.find(root) == std::string::npos ? root + "/" + full : full;
}

// Saves at once, so that a purchase or the removal of adverts does not wait for some later save.
void store(const std::string& key, int value) {
    engine::preferences().setInt(key, value);
    engine::preferences().save();
}
}

engine::Static<std::function<bool()>> TSNative::IsMoreGameEnabledDelegate;
engine::Static<std::function<bool()>> TSNative::IsPromoteInterstitialReadyDelegate;

Ref<TSNative> TSNative::Instance() { return native->get(); }

void TSNative::Start() {
    // Set before anything else, because requireStart quits the game while this is false.
    s_started = true;
    engine::Preferences& preferences = engine::preferences();
    // Two flags stretch "first run" over the whole first session. The first Start finds flag 2
    // unset and only clears that one, so IsFirstRunAfterInstall stays true. The second Start finds
    // it at 0 and clears the other flag. Calling Start twice in one session would therefore end
    // the first run early.
    if (preferences.getInt("isFirstRunAfterInstall2", 1) == 1)
        preferences.setInt("isFirstRunAfterInstall2", 0);
    else
        preferences.setInt("isFirstRunAfterInstall", 0);
    preferences.save();
    CheckIapPurchaseFinish();
}
void TSNative::SetTamsorNativeAndroidVersion(int version) {
    // Only "Y" raises the flag. Any other answer leaves an earlier 1 in place.
    if (CallAction_Retstr(136, engine::toText(version)) == "Y")
        engine::preferences().setInt("IsNewTamsorAndroidNativeVersion", 1);
}
void TSNative::CheckIapPurchaseFinish() { CallAction_Void(137, ""); }
bool TSNative::IsFirstRunAfterInstall() { return engine::preferences().getInt("isFirstRunAfterInstall", 1) == 1; }
// Returns false after asking the game to quit, so the caller must stop there and send nothing.
bool TSNative::requireStart(std::string_view complaint) {
    if (s_started) return true;
    engine::logError(complaint);
    engine::quitGame();
    return false;
}
void TSNative::UpdateMoreGameData(const std::string& thisAppId) {
    if (requireStart("QVUtils not started")) CallAction_Void(21, ",0," + thisAppId);
}

// ---- messages from outside

void TSNative::remember(int action, const CallbackDelegate& callback) {
    // An action holds one callback at a time, and a newer request replaces the older one. The
    // answer is matched by its code, which has to equal the action number. The last callback is
    // kept apart, for code -1 and for the purchase check in code 11.
    lastCallbackDelegate = callback;
    callbackDelegateDict[action] = callback;
}

// A message is tag, value and code: "5#$#ok#$#7" gives tag 5, value "ok" and code 7. A wrong
// number of parts, or a tag or code that is no number, is logged and goes no further.
void TSNative::Native_Callback(const std::string& message) {
    const std::vector<std::string> parts = engine::split(message, kSeparator);
    if (parts.size() != 3) return logMalformed(message);
    const std::optional<int> tag = engine::tryParseInt(parts[0]), code = engine::tryParseInt(parts[2]);
    if (!tag || !code) return logMalformed(message);
    const std::string& value = parts[1];

    // The value is a function name and its parameter, cut at the first comma, so the parameter may
    // contain commas itself. Without a comma nothing is sent.
    if (*code == 56) {
        const size_t comma = value.find(',');
        if (comma != std::string::npos) Broadcast(value.substr(0, comma), value.substr(comma + 1));
        return;
    }
    // A code handled here never reaches a registered callback or handleMessageExtra.
    if (HandleActionCallback(*tag, value, *code)) return;
    // Forgotten before the call, so that a handler that asks again waits for its own answer.
    if (const auto found = callbackDelegateDict.find(*code); found != callbackDelegateDict.end()) {
        // A copy, because erasing the entry destroys the callback stored in it.
        const CallbackDelegate callback = found->second;
        callbackDelegateDict.erase(found);
        callback(*tag, value);
    }
    // Receives the whole message, not just the value, and also runs when a registered callback has
    // just heard the answer.
    handleMessageExtra(*code, message);
    if (*code == -1) {
        // Code -1 names no action, so the answer goes to whoever asked last. The copy stays valid
        // when the handler makes a new request and thereby replaces the member.
        const CallbackDelegate callback = lastCallbackDelegate;
        callback(*tag, value);
    }
}

bool TSNative::HandleActionCallback(int tag, const std::string& value, int code) {
    switch (code) {
        // The purchase is stored before anyone hears of it. If the last request still has a living
        // callback, false lets Native_Callback look for the one registered under 11. Otherwise the
        // purchase counts as a retry and goes to the event, provided somebody listens.
        case 11:
            store(value, 1);
            if (s_removeAdsByPurchaseAnything) {
                SetAdsRemoved(true);
                RemoveBanner();
            }
            if ((lastCallbackDelegate && !lastCallbackDelegate.expired()) || !OnInAppPurchaseRetrySuccess) return false;
            OnInAppPurchaseRetrySuccess(value);
            return true;
        case 16:
            // Raised before quitting, so that listeners can still act.
            OnUserConfirmQuit();
            engine::quitGame();
            return true;
        case 53:
            // Unlocked before the event, so that a listener asking IsRewardItemUnlocked already
            // gets true. The key is the one sendRewardedVideo kept, as the event needs it beside
            // the message's own tag and value.
            SetRewardItemUnlocked(s_lastRewardedVideoKey, true);
            OnRewardedVideoReward(s_lastRewardedVideoKey, tag, value);
            return true;
        case 54: OnRewardedVideoStart(s_lastRewardedVideoKey, tag, value); return true;
        case 55: OnRewardedVideoClose(s_lastRewardedVideoKey, tag, value); return true;
        case 68:
        case 69:
        case 70:
            // The three codes map to the event values 0, 1 and 2, so the order of MoreGameEvent
            // must follow the codes.
            if (const auto receiver = QVApplication::AppInstance()) receiver->OnMoreGameEvent(MoreGameEvent(code - 68));
            return true;
        // Nothing to do for these, but true keeps them from registered callbacks and from
        // handleMessageExtra.
        case 74:
        case 94:
        case 95:
        case 109:
        case 121: return true;
        case 119: OnInterstitialStart(value); return true;
        case 120: OnInterstitialClose(value); return true;
        case 122: {
            // The kind is a single digit, then one separator, then the text: "2,abc" gives kind 2
            // and "abc". A value of one or two characters gives an empty text.
            const std::optional<int> kind = engine::tryParseInt(value.substr(0, 1));
            if (kind)
                OnAdsClick(*kind, value.size() > 2 ? value.substr(2) : "");
            else
                logMalformed(engine::concat(tag, kSeparator, value, kSeparator, code));
            return true;
        }
        case 127: OnSubscription(value); return true;
        case 129: OnIapFail(value); return true;
        case 131: OnShowGDPRDialog(); return true;
        case 141: OnFeedListShow(); return true;
        case 142: OnFeedListHide(); return true;
        case 153: OnBannerShow(value); return true;
        case 154: OnBannerHide(value); return true;
        case 180: OnBannerLoaded(value); return true;
        case 181: OnBannerLoadFail(value); return true;
        case 182: OnInterstitialLoaded(value); return true;
        case 183: OnInterstitialLoadFail(value); return true;
        case 184: OnRewardedVideoLoaded(value); return true;
        case 185: OnRewardedVideoLoadFail(value); return true;
        case 186: OnFeedListLoaded(value); return true;
        case 187: OnFeedListLoadFail(value); return true;
        case 8002: OnRealNameAuthenticationSuceess(); return true;
        case 8003: OnRealNameAuthenticationUIClose(); return true;
        case 10010: onTrimMemory(value); return true;
        default: return false;
    }
}

void TSNative::Broadcast(const std::string& funcName, const std::string& param) { engine::sendToAll(funcName, param); }

// ---- device

std::string TSNative::GetChannelName() { return CallAction_Retstr(126, ""); }
std::string TSNative::CachedChannelName() {
    // An empty answer is not kept, so the next call asks again. Any other answer is final for the
    // session.
    if (_mCachedChannelName.empty()) _mCachedChannelName = GetChannelName();
    return _mCachedChannelName;
}
std::string TSNative::GetThisAppVerName() { return engine::device().applicationVersion; }
std::string TSNative::GetAppBundleID() { return CallAction_Retstr(73, ""); }
std::string TSNative::GetDeviceUID() {
    const std::string id = CallAction_Retstr(105, "");
    // Action 112 is the fallback when 105 gives nothing.
    return id.empty() ? CallAction_Retstr(112, "") : id;
}
std::string TSNative::GetQuillonBIStyleDeviceType() { return CallAction_Retstr(107, ""); }
std::string TSNative::GetDeviceOSFullname() { return CallAction_Retstr(106, ""); }
GDPRConsentStatus TSNative::GetGDPRAdsConsent() {
    const std::string answer = CallAction_Retstr(138, "");
    // No answer is no consent either: the game asks again.
    if (answer.empty() || answer == "00" || answer == "01") return GDPRConsentStatus::SDK_NOT_INITIALIZED;
    // Every answer left over, such as "11", counts as consent.
    return answer == "10" ? GDPRConsentStatus::NO_USER_CONSENT : GDPRConsentStatus::HAS_USER_CONSENT;
}
bool TSNative::IsNetworkAvailable() { return engine::device().reachability != engine::Reachability::NotReachable; }
bool TSNative::IsWifiNetworkAvailable() {
    return engine::device().reachability == engine::Reachability::ReachableViaLocalAreaNetwork;
}

std::string TSNative::GetWritableFolderPath(const std::string& folder, bool) {
    std::string path = engine::folders().persistent + "/" + folder;
    // An empty folder means the persistent folder itself, which already ends in a slash here and
    // needs no creating. Otherwise "saves" is created if needed and returned as root + "/saves/".
    if (folder.empty()) return path;
    CreatePath(path);
    if (!path.ends_with('/')) path += '/';
    return path;
}
std::string TSNative::GetCachesFolderPath(const std::string& folder) { return GetWritableFolderPath(folder, false); }
bool TSNative::IsPathExist(const std::string& path, bool) { return engine::files::exists(fullPath(path)); }
bool TSNative::CreatePath(const std::string& path, bool) {
    // The check and the creation both go through fullPath, so a relative path means the same place
    // in each.
    if (!IsPathExist(path)) engine::files::makeFolders(fullPath(path));
    return true;
}

// ---- dialogs and pages

void TSNative::OpenURL(const std::string& url, bool openInApp) { CallAction_Void(1, openInApp ? url + kInApp : url); }
void TSNative::ShowMessageBox(const std::string& titleAndMessage) {
    CallAction_Void_Callback(7, -1, titleAndMessage, nullptr);
}
void TSNative::ShowMessageBox(const std::string& title, const std::string& message) {
    // The title and the message travel as one text, "title|message".
    ShowMessageBox(title + kTextSeparator + message);
}
void TSNative::CallRating(bool prompt, const std::string& title, const std::string& msg, const std::string& rateUrl,
                          bool bnewVersionRateAgain) {
    // Action 23 prompts and 22 does not. The fields are joined by plain commas, so a comma inside
    // the title or the message would shift the fields after it.
    CallAction_Void(prompt ? 23 : 22,
                    engine::concat(title, ",", msg, ",", rateUrl, ",", bnewVersionRateAgain ? "1" : "0"));
}
void TSNative::PromptForRating(const std::string& title, const std::string& msg, const std::string& rateUrl,
                               bool bnewVersionRateAgain) {
    CallRating(true, title, msg, rateUrl, bnewVersionRateAgain);
}
void TSNative::FirstTimeRating(const std::string& title, const std::string& msg, const std::string& rateUrl) {
    CallAction_Void(124, engine::concat(title, ",", msg, ",", rateUrl));
}
void TSNative::ShowAwardDialog(const std::string& thisAppId, const std::string& url) {
    CallAction_Void(29, thisAppId + kTextSeparator + url);
}
void TSNative::RegisterNotification() { CallAction_Void(123, ""); }
void TSNative::ClearAllLocalNotifications() { CallAction_Void(49, ""); }
// False as long as no delegate has been set.
bool TSNative::IsMoreGameEnable() { return *IsMoreGameEnabledDelegate && (*IsMoreGameEnabledDelegate)(); }

// ---- adverts

void TSNative::sendBanner(const std::string& adsId, char adSize, int x, int y) {
    // Eight fields in fixed order: size, x, y, two zeros, the advert id, two zeros. The id must
    // stay sixth.
    CallAction_Void(12, engine::format("{0},{1},{2},{3},{4},{5},{6},{7}", adSize, x, y, 0, 0, adsId, 0, 0));
}
void TSNative::ShowBanner(const std::string& adsId, char adSize, int x, int y) {
    if (!requireStart("QVUtils not started, quiting!")) return;
    // Raised after the start check but before the request, so listeners run before the banner is
    // asked for.
    onCallShowBanner();
    sendBanner(adsId, adSize, x, y);
}
void TSNative::HideBanner() {
    onCallHideBanner();
    CallAction_Void(13, "");
}
void TSNative::RemoveBanner() { CallAction_Void(35, ""); }
engine::Vec2 TSNative::GetBannerRealSize(char adSize) {
    // The size goes out as a text of one character. An answer like "(320,50)" becomes a width of
    // 320 and a height of 50.
    return TSVestaHelper::ParsePositionString(CallAction_Retstr(102, std::string(1, adSize)));
}
// With adverts removed the host is not even asked.
bool TSNative::IsInterstitialReady() { return !IsAdsRemoved() && CallAction_Retstr(118, "") == "1"; }
void TSNative::ShowInterstitial(InterstitialLocation location) {
    onCallShowInterstitial();
    // The enum's number is sent, 0 for Default up to 3 for LevelComplete, so reordering the enum
    // would change what the host receives.
    CallAction_Void(31, engine::toText(int(location)));
}
bool TSNative::IsRewardedVideoReady(bool removeRewardedVideoByAdsRemoved, const std::string& rvLockKey) {
    // Rewarded videos outlast the removal of adverts unless the caller asks otherwise.
    if (removeRewardedVideoByAdsRemoved && IsAdsRemoved()) return false;
    return CallAction_Retstr(52, rvLockKey) == "1";
}
void TSNative::sendRewardedVideo(const std::string& rvLockKey, bool resetItemLocked) {
    // The checks need a listener that can report the failure. Without one, or in the "AUDIT"
    // channel, the request goes out unchecked. A failed check returns before the key and the lock
    // are touched.
    if (CachedChannelName() != "AUDIT" && OnRewardedVideoNotReady) {
        if (!IsNetworkAvailable()) return OnRewardedVideoNotReady(1);
        if (!IsRewardedVideoReady(false, "")) return OnRewardedVideoNotReady(2);
    }
    // Must be set before the request, because the start, close and reward events take their key
    // from here.
    s_lastRewardedVideoKey = rvLockKey;
    // Locks the item again, so that only a new reward unlocks it. Without the reset, an earlier
    // reward still counts.
    if (resetItemLocked) SetRewardItemUnlocked(rvLockKey, false);
    CallAction_Void(51, rvLockKey);
}
void TSNative::ShowRewardedVideo(const std::string& rvLockKey, bool resetItemLocked) {
    // Raised before the readiness checks, so it does not prove that a video is shown.
    onCallShowRewardedVideo();
    sendRewardedVideo(rvLockKey, resetItemLocked);
}
bool TSNative::IsRewardItemUnlocked(const std::string& rvLockKey) {
    // A key never seen counts as locked, and asking does not add it to the map.
    const auto found = s_rewardItemUnlockedMap.find(rvLockKey);
    return found != s_rewardItemUnlockedMap.end() && found->second;
}
void TSNative::SetRewardItemUnlocked(const std::string& rvLockKey, bool value) {
    // Kept in memory only, so unlocked rewards do not outlast the session.
    s_rewardItemUnlockedMap[rvLockKey] = value;
}
void TSNative::HideFeedList() { CallAction_Void(140, ""); }
bool TSNative::IsAdsRemoved() { return engine::preferences().getInt("isRemovedAds") == 1; }
void TSNative::SetAdsRemoved(bool value) { store("isRemovedAds", value); }

// The purchase id is itself the preference key. Code 11 writes the same key, so IsInAppPurchased
// sees both.
void TSNative::SetInAppPurchased(const std::string& iapId, bool purchased) { store(iapId, purchased); }
bool TSNative::IsInAppPurchased(const std::string& iapId, const std::string& iapAllId) {
    // Owning iapAllId is enough on its own, whatever is stored for iapId. An empty one is skipped.
    if (!iapAllId.empty() && engine::preferences().getInt(iapAllId) == 1) return true;
    return engine::preferences().getInt(iapId) == 1;
}

bool TSNative::CanClick(const std::string& key, float t) {
    const double now = engine::clock().realSeconds;
    const auto [last, isNew] = clickTimes->emplace(key, now);
    // A refused click does not move the time. With t = 0.5 and clicks at 10.0, 10.4 and 10.6, the
    // first and third count, since 10.6 is measured from 10.0. Repeated fast clicks therefore
    // cannot block a key forever.
    if (!isNew && now - last->second <= t) return false;
    last->second = now;
    return true;
}

// ---- the three kinds of surroundings

namespace {
constexpr const char* kLibrary = "qv.utils.TSLibraryAndroidVesta";

// Width and height for bridges that cannot ask the host. An unknown size gives zero.
engine::Vec2 fixedBannerSize(char adSize) {
    switch (adSize) {
        case '1': return {320, 50};
        case '2': return {300, 250};
        case '3': return {468, 60};
        case '4': return {728, 90};
        default: return {};
    }
}
}

void TSNative_Android::CallAction_Void(int action, const std::string& param) {
    engine::host().callStatic(kLibrary, "android_callaction_void", {action, param});
}
void TSNative_Android::CallAction_Void_Callback(int action, int callbackTag, const std::string& param,
                                                CallbackDelegate callback) {
    // Registered before the call, so that an answer arriving while the call still runs finds its
    // callback.
    remember(action, callback);
    engine::host().callStatic(kLibrary, "android_callaction_void_callback", {action, callbackTag, param});
}
std::string TSNative_Android::CallAction_Retstr(int action, const std::string& param) {
    return engine::host().callStatic(kLibrary, "android_callaction_retstring", {action, param});
}

TSNative_H5::TSNative_H5() {
    // An empty answer or "0" keeps "browser". The class's own "unknown" is neither, so
    // GetChannelName then returns "UNKNOWN_H5".
    const std::string answer = TSNative_H5::CallAction_Retstr(3000, "");
    if (!answer.empty() && answer != "0") WebGL_Platform = engine::lower(answer);
}
void TSNative_H5::CallAction_Void_Callback(int action, int, const std::string& param, CallbackDelegate callback) {
    engine::logInfo("CallAction_Void_Callback: ", action, ", param:", param);
    lastCallback_ = callback;
}
void TSNative_H5::OpenURL(const std::string& url, bool) {  // past its own empty transport: only the host has a browser
    engine::host().callStatic(kLibrary, "android_callaction_void", {1, url});
}
void TSNative_H5::ShowBanner(const std::string& adsId, char adSize, int x, int y) {
    if (!requireStart("QVUtils not started, quiting!")) return;
    // Unlike the base version, this raises no onCallShowBanner.
    engine::logInfo("show ads.");
    sendBanner(adsId, adSize, x, y);
}
engine::Vec2 TSNative_H5::GetBannerRealSize(char adSize) { return fixedBannerSize(adSize); }
void TSNative_H5::ShowRewardedVideo(const std::string& rvLockKey, bool resetItemLocked) {
    sendRewardedVideo(rvLockKey, resetItemLocked);
}
std::string TSNative_H5::GetChannelName() {
    if (WebGL_Platform.empty() || WebGL_Platform == "browser") return "TAMSOR_H5";
    std::string name = WebGL_Platform;
    // Shifts ASCII letters only: 'u' is 117, minus 32 gives 85, 'U'. Digits and other characters
    // stay as they are.
    for (char& c : name)
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    return name + "_H5";
}
std::string TSNative_H5::GetDeviceUID() {
    // The id is made once and then read back, so the device keeps it for as long as the
    // preferences last.
    std::string id = engine::preferences().getText("H5_DEVICE_ID");
    if (!id.empty()) return id;
    for (int i = 0; i < 32; ++i) {
        // Dashes before digits 8, 12, 16 and 20 give groups of 8, 4, 4, 4 and 12, so 36 characters
        // in all.
        if (i == 8 || i == 12 || i == 16 || i == 20) id += '-';
        id += "0123456789abcdef"[engine::decoration().range(0, 16)];
    }
    engine::preferences().setText("H5_DEVICE_ID", id);
    engine::preferences().save();
    return id;
}

void TSNative_IOS::CallAction_Void_Callback(int action, int, const std::string&, CallbackDelegate callback) {
    // Nothing is sent, but a message passed to Native_Callback with this action as its code still
    // reaches the callback.
    remember(action, callback);
}
engine::Vec2 TSNative_IOS::GetBannerRealSize(char adSize) { return fixedBannerSize(adSize); }

// ---- the shop that the game came from

namespace {
// Asks a different host class than the bridge does. The method takes two arguments, so an empty
// text fills the second.
std::string askChannel(int action) {
    return engine::host().callStatic("com.tamsor.jni.ChannelUtils", "android_call_action_return_string",
                                     {action, std::string()});
}
}
bool QVChannelUtils::IsAllowStore() { return askChannel(1000) == "Y"; }
engine::SystemLanguage QVChannelUtils::GetLanguageByChannel() {
    using enum engine::SystemLanguage;
    const std::string answer = askChannel(1402);
    if (answer == "chinese") return Chinese;
    if (answer == "english") return English;
    // Only when the channel names neither language does the device decide. All three Chinese
    // settings become Chinese, and every other language becomes English.
    const engine::SystemLanguage system = engine::device().language;
    return system == Chinese || system == ChineseSimplified || system == ChineseTraditional ? Chinese : English;
}

}
