/*
 * Polls the management server and answers the game's questions from the last good replies.
 * `Initialize` starts three independent routines: the switches are asked for once, the calendar
 * and the ban again and again. All go through `get`, which reports into a shared `Answer`, and
 * `dataOf`, which unwraps the reply. A failed request or unreadable reply leaves the earlier state
 * in place, so the query methods need no error handling.
 */
#include "game/services/server_config_manager.h"

#include "engine/data/json.h"
#include "engine/host/host.h"
#include "engine/net/request.h"
#include "game/config/config.h"
#include "game/services/account/cloud_save_text.h"
#include "game/services/account/zr_auth_system.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/native/ts_native.h"
#include "game/services/service_setting_asset.h"

namespace zr {

namespace {
constexpr size_t kLongestReply = 4 << 20;  // parsed within one frame

/// The `data` of an accepted reply; none for a refusal. Throws for what is no JSON object.
engine::Any dataOf(const std::string& reply, std::string_view place) {
    const engine::Any tree = engine::parseJson(reply);
    const std::string code = textOf(tree["code"]);
    engine::logInfo(place, "code=", code, " message=", textOf(tree["message"]));
    return code == "200" ? tree["data"] : engine::Any();
}
}

void ServerConfigManager::Initialize() {
    const auto native = TSNative::Instance();
    // These three fields must be set before the routines start, as their URLs are built from them.
    _currentVersion = native->GetThisAppVerName();
    _releaseType = Config::isRelease() ? "prod" : "inet";
    // Other channels get an empty platform, so calendar entries marked "google" never match there.
    _platform = native->GetChannelName() == "GOOGLE_PLAY" ? "google" : "";
    startRoutine(fetchSwitches());
    startRoutine(fetchCalendars());
    startRoutine(watchBan());
}

// A routine returns no value, so the result goes into `answer`, which the caller shares and reads
// after waiting. On failure `text` holds the error instead of the body.
engine::Routine ServerConfigManager::get(std::string url, std::shared_ptr<Answer> answer) {
    const engine::Reachability network = engine::device().reachability;
    if (network == engine::Reachability::NotReachable) {
        answer->text = engine::concat("Get 网络不通:", enumNames(&network).nameOf(int(network)));
        co_return;
    }
    const engine::WebRequest request = engine::send({.url = url, .timeout = TIME_OUT, .limit = kLongestReply});
    co_await request;
    answer->success = request.answer().ok();
    answer->text = answer->success ? request.answer().body : request.answer().error;
}

engine::Routine ServerConfigManager::fetchSwitches() {
    IsGetSwitchConfig = true;
    const auto answer = std::make_shared<Answer>();
    co_await get(engine::concat(ServiceSettingAsset::Instance()->managementUrl,
                                "/config/switch?version=", engine::percentEncode(_currentVersion),
                                "&releaseType=", _releaseType, "&platform=", engine::percentEncode(_platform)),
                 answer);
    if (answer->success) {
        engine::logInfo("[GetSwitchConfig]s=", answer->text);
        try {
            // The data is written back to JSON because the record is read from text. A refusal has
            // no data and keeps the switches as they were.
            if (const engine::Any data = dataOf(answer->text, "[GetSwitchConfig]"); !data.isNone()) {
                const std::string text = engine::writeJson(data);
                engine::logInfo("[GetSwitchConfig] data=", text);
                _serverSwitchConfig =
                    std::make_unique<const ServerSwitchConfig>(engine::fromJson<ServerSwitchConfig>(text));
            }
        } catch (const engine::DataError&) {}  // the features stay as they were
    }
    // Reached after success, refusal and bad data alike, so the launch that waits for this flag is
    // not held up by a failed request.
    IsGetSwitchConfig = false;
}

engine::Routine ServerConfigManager::fetchCalendars() {
    for (;;) {
        co_await fetchCalendar();
        // The minute starts when the request has ended, so two of these requests from this loop
        // never overlap.
        co_await engine::seconds(RefreshTime);
    }
}

// The reply holds only the address of the calendar, which a second routine then downloads. That
// one is not awaited, so the list may still be the old one when this returns.
engine::Routine ServerConfigManager::fetchCalendar() {
    const auto answer = std::make_shared<Answer>();
    co_await get(
        engine::concat(ServiceSettingAsset::Instance()->managementUrl, "/config/calendar?releaseType=", _releaseType),
        answer);
    if (answer->success) {
        engine::logInfo("[_GetServerCalendarConfig]s=", answer->text);
        try {
            const std::string url = textOf(dataOf(answer->text, "[_GetServerCalendarConfig]")["cdnUrl"]);
            if (!url.empty()) {
                engine::logInfo("[_GetServerCalendarConfig]cdnUrl=", url);
                startRoutine(fetchCalendarDocument(url));
            }
        } catch (const engine::DataError&) { engine::logError("[_GetServerCalendarConfig]Exception."); }
    }
}

engine::Routine ServerConfigManager::fetchCalendarDocument(std::string url) {
    const auto answer = std::make_shared<Answer>();
    co_await get(url, answer);
    if (!answer->success) co_return;
    engine::logInfo("[_GetServerRealCalendarConfig]data=", answer->text);
    try {
        const auto document = engine::fromJson<std::optional<ServerCalendarConfigList>>(answer->text);
        // A document that reads as none keeps the old list, while one without a `calendar` clears
        // it, and the queries then return none.
        if (!document) co_return;
        _CalendarList = document->calendar ? std::make_shared<const Calendar>(*document->calendar) : nullptr;
    } catch (const engine::DataError&) { engine::logError("[ParseCalendarConfig]error"); }
}

// Looks for a login every 2 seconds, then asks about that account once a minute.
engine::Routine ServerConfigManager::watchBan() {
    for (;;) {
        const auto login = ZRAuthSystem::getInstance();
        if (!login || !login->IsLogin()) {
            co_await engine::seconds(2);
            continue;
        }
        // Copied, because the player may log out or change account while the request runs.
        const std::string user = login->UserId;
        const auto answer = std::make_shared<Answer>();
        co_await get(engine::concat(ServiceSettingAsset::Instance()->managementUrl,
                                    "/config/ban?accountUid=", engine::percentEncode(user)),
                     answer);
        if (answer->success) {
            engine::logInfo("[_GetServerBanConfig]s=", answer->text);
            try {
                const engine::Any data = dataOf(answer->text, engine::concat("[_GetServerBanConfig]", user, " "));
                // An answer about one account must not block another, so it counts only if the
                // same user is still logged in.
                const bool isStillHere = login && login->IsLogin() && login->UserId == user;
                // "1" blocks and any other data unblocks; a refusal changes nothing.
                if (!data.isNone() && isStillHere) IsBanAccount = textOf(data) == "1";
            } catch (const engine::DataError&) { engine::logError("[_GetServerBanConfig]Exception."); }
        }
        co_await engine::seconds(RefreshTime);
    }
}

// For these four switches 0 means open, and a missing configuration means open as well.
bool ServerConfigManager::IsOpenActivity() const { return !_serverSwitchConfig || _serverSwitchConfig->activity == 0; }
bool ServerConfigManager::IsOpenGiftBag() const { return !_serverSwitchConfig || _serverSwitchConfig->giftBag == 0; }
bool ServerConfigManager::IsOpenRewardVideo() const {
    return !_serverSwitchConfig || _serverSwitchConfig->inspireVideo == 0;
}
bool ServerConfigManager::IsOpenInterstitial() const {
    return !_serverSwitchConfig || _serverSwitchConfig->screenAds == 0;
}
// Here 1 means yes, unlike the switches above, but a missing configuration still gives true.
bool ServerConfigManager::IsRecommendRate() const {
    return !_serverSwitchConfig || _serverSwitchConfig->praisePopup == 1;
}
// The exception among the switches: without a configuration it is off.
bool ServerConfigManager::IsOpenNotice() const { return _serverSwitchConfig && _serverSwitchConfig->sendNotice == 1; }

bool ServerConfigManager::CheckAppVersion() {
    engine::logInfo("=============>CheckAppVersion");
    // `IsForceUpdate` returns what is stored here, so call this method first. A forced update is
    // offered even when `updateTips` is 0.
    _IsForceUpdate = _serverSwitchConfig && _serverSwitchConfig->forceUpdate == 1;
    return _IsForceUpdate || (_serverSwitchConfig && _serverSwitchConfig->updateTips == 1);
}

// The version must match exactly as text: an entry for "1.2" does not apply to "1.2.0".
bool ServerConfigManager::isForUs(const ServerCalendarConfig& entry) const {
    return entry.version == _currentVersion && (entry.platform == "all" || entry.platform == _platform);
}
std::optional<ServerConfigManager::Calendar> ServerConfigManager::GetServerActivityConfig(int activityId,
                                                                                          int localId) const {
    if (!_CalendarList) return std::nullopt;
    Calendar found;
    // Start and end times are not checked, so past and future events are returned too. With a
    // calendar but no match the result is an empty list, not none.
    std::ranges::copy_if(*_CalendarList, std::back_inserter(found), [&](const ServerCalendarConfig& entry) {
        return isForUs(entry) && entry.activityId == activityId && entry.localId == localId;
    });
    return found;
}
std::optional<ServerCalendarConfig> ServerConfigManager::GetServerGiftBagConfig(int specialOfferId) const {
    if (!_CalendarList) return std::nullopt;
    const int64_t now = BMUtils::GetTimeStampL();
    // Both ends of the period count: an offer from 100 to 200 is found at 100 and at 200. If
    // several run at once, the first in the calendar wins.
    for (const ServerCalendarConfig& entry : *_CalendarList)
        if (isForUs(entry) && entry.specialOfferId == specialOfferId && entry.startTime <= now && now <= entry.endTime)
            return entry;
    return std::nullopt;
}

}
