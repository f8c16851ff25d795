/*
 * Drives promotion from one routine that fetches the list of games and the interstitials, waits,
 * then sends a few stored reports per pass. Reports enter a queue as finished JSON, are written to
 * the preferences as one joined text and are read back before the routine starts. The server's
 * refusal of interstitials sets a flag that ends the routine. Log lines go through one function
 * that feeds the game's log, the listeners and the native bridge.
 */
#include "game/services/promotion/promote_manager.h"

#include "engine/audio/source.h"
#include "game/foundation/util/runtime_debug.h"
#include "game/services/native/ts_native.h"
#include "game/services/promotion/promote_requests.h"
#include "game/shell/i18n.h"
#include "game/state/save/player_prefs_ex.h"

namespace TAMSOR::MoreGame {

using zr::PlayerPrefsEx;
using zr::TSNative;

namespace {

constexpr size_t kInterstitialStock = 2;
constexpr std::string_view kReportEnd = "+++";

// The context's name is added only for the game's log; listeners and the native bridge get the
// bare line, even while the log is switched off.
void write(engine::LogLevel level, const std::string& line, const ObjectRef& context) {
    if (*PromoteManager::isPromoteLogEnabled)
        engine::logLine(level, context ? line + " (" + context->name() + ")" : line);
    (*PromoteManager::OnRecordLogMsg)(line);
    TSNative::Instance()->OnPromoteLogTracked(line);
}

/// "+08:00"; the service takes whole hours only.
std::string localTimeZone() {
    // Integer division drops the minutes towards zero: an offset of 19800 seconds (+5:30) gives 5
    // and so "+05:00", and -12600 gives "-03:00".
    const int hours = engine::clock().offset(engine::clock().utcSeconds()) / 3600;
    return engine::format("{0}{1:D2}:00", hours < 0 ? "-" : "+", std::abs(hours));
}

}

void Initializer::InitLoader() {
    *TSNative::IsMoreGameEnabledDelegate = [] {
        // The manager is looked up anew on each question, and a null instance answers false.
        const auto manager = PromoteManager::Instance();
        return manager && manager->isMoreGameEnabled();
    };
    *TSNative::IsPromoteInterstitialReadyDelegate = [] {
        const auto manager = PromoteManager::Instance();
        return manager && manager->isInterstitialReady();
    };
}

void PromoteManager::Log(const std::string& msg, const ObjectRef& context) {
    write(engine::LogLevel::Info, "PROMOTE: " + msg, context);
}
void PromoteManager::LogWarning(const std::string& msg, const ObjectRef& context) {
    write(engine::LogLevel::Warning, "PROMOTE WARNING: " + msg, context);
}
void PromoteManager::LogError(const std::string& msg, const ObjectRef& context) {
    write(engine::LogLevel::Error, "PROMOTE ERROR: " + msg, context);
}

// Who is asking

std::string PromoteManager::channel() { return TSNative::Instance()->GetChannelName(); }
std::string PromoteManager::appId() { return TSNative::Instance()->GetAppBundleID(); }
std::string PromoteManager::udid() { return TSNative::Instance()->GetDeviceUID(); }
std::string PromoteManager::version() { return TSNative::Instance()->GetThisAppVerName(); }
bool PromoteManager::isChinese() { return zr::I18N::isChinese(); }

std::string PromoteManager::launchTime() {
    const engine::Clock& clock = engine::clock();
    // The offset is in seconds, hence the factor 1000. With 1,000,000 ms UTC, an offset of 3600 s
    // and 20 s of running time, the result is 1,000,000 + 3,600,000 - 20,000 = 4,580,000.
    const double localNow = double(clock.utcMilliseconds) + clock.offset(clock.utcSeconds()) * 1000.0;
    return engine::toText(localNow - clock.realSeconds * 1000);
}

// -1 means not asked yet. The first call takes the stored number plus one, or 1 when nothing is
// stored, and writes it back; later calls on this object return the same number. A stored 7 gives
// 8.
int PromoteManager::sessionId() {
    if (_sessionId != -1) return _sessionId;
    const int last = PlayerPrefsEx::GetInt("session_id", -1);
    _sessionId = last == -1 ? 1 : last + 1;
    PlayerPrefsEx::SetInt("session_id", _sessionId);
    return _sessionId;
}

Ref<engine::AudioSource> PromoteManager::audioSource() {
    if (!_audioSource) _audioSource = get<engine::AudioSource>();
    if (!_audioSource) _audioSource = object()->add<engine::AudioSource>();
    return _audioSource;
}

// The loop

void PromoteManager::DoInit() {
    // The exchange sets the flag and returns its old value, so a second call leaves before it
    // could load the reports twice or start a second loop.
    if (std::exchange(isInited, true)) return;
    loadReports();  // before anything can store the queue
    startRoutine(DoWork());
    using enum zr::CommandPosEnum;
    zr::RuntimeDebug::CreateRuntimeCommand("PromoteLogSwitcher", {LeftTop, RightBottom, LeftTop, RightBottom, LeftTop},
                                           [](bool isOn) { *isPromoteLogEnabled = isOn; });
}

// The queue must be saved before it is cleared. Clearing it and resetting the flag let a later
// DoInit load the reports again without doubling them.
void PromoteManager::Dispose() {
    saveCacheIndex();
    saveReports();
    mReportLog.clear();
    isInited = false;
}

void PromoteManager::onPause(bool paused) {
    // A paused app may be ended by the system without further notice, so waiting reports are
    // stored now.
    if (paused) saveReports();
}

engine::Routine PromoteManager::DoWork() {
    loadCacheIndex();
    // The flag is tested only here, so a refusal during a pass still lets that pass wait and send
    // its reports. Afterwards new reports are only stored, on pause or in Dispose.
    while (!isDisabledByServer) {
        if (!isMoreGameEntryDataFetchFinished) co_await fetchMoreGames();
        // One advert at most is requested per pass, so an empty stock needs two successful passes
        // to fill.
        if (mInterstitialData.size() < kInterstitialStock) co_await fetchInterstitial();
        co_await engine::seconds(G::TenSeconds);
        co_await sendReports();
    }
}

engine::Routine PromoteManager::fetchMoreGames() {
    const MoreGameEntryDataRequestModel request{channel(), appId(), isChinese() ? "CN" : "EN"};
    return Requests::RequestInfo<MoreGameEntryDataResponseModel>(
        Requests::moreGamesUrl(), engine::toRecordJson(request),
        [this](const engine::WebQuery&, const MoreGameEntryDataResponseModel& reply) { onMoreGames(reply); });
}

void PromoteManager::onMoreGames(const MoreGameEntryDataResponseModel& reply) {
    // Any other code leaves the finished flag unset, and the loop asks again in its next pass.
    if (reply.act != 0 && reply.act != 1) return;
    isMoreGameEntryDataFetchFinished = true;
    if (reply.act == 1) {
        // The list is filled before the handlers run, so a listener that asks IsEntryDataReady
        // sees the new games.
        mMoreGameEntryDataList = reply.data.appInfo;
        startRoutine(preloadIcons());
    } else {
        Log("Server disable moregame");
    }
    OnMoreGameEntryDataFinished(reply.act == 1);
}

// Reports

void PromoteManager::ReportAd(const std::string& promoteAppId, const std::string& actionType,
                              const std::string& pictureId, const std::string& adSource, const std::string& adShowType,
                              const std::string& adLocation, const std::string& entranceSource,
                              const std::string& videoName, const std::string& videoId,
                              const std::string& pictureName) {
    // The oldest report makes room: at 2000 one leaves before the new one enters, so the queue
    // never grows past SaveMaxNum.
    if (mReportLog.size() >= SaveMaxNum) mReportLog.pop_front();
    // The report becomes text at once, so its local time is that of the event and not of the
    // sending, which may come in a later session.
    mReportLog.push_back(engine::toRecordJson(
        ReportRequestModel{.udid = udid(),
                           .appId = appId(),
                           .promoteAppId = promoteAppId,
                           .deviceType = deviceModel(),
                           .channel = channel(),
                           .version = version(),
                           .actionType = actionType,
                           .adSource = adSource,
                           .adShowType = adShowType,
                           .entranceSource = entranceSource,
                           .pictureId = pictureId,
                           .videoName = videoName,
                           .videoId = videoId,
                           .pictureName = pictureName,
                           .adLocation = adLocation,
                           .localTime = engine::formatDate(engine::clock().local(), "yyyy-MM-dd HH:mm:ss"),
                           .localTimeZone = localTimeZone()}));
    mNeedToSave = true;
}

/// A report that fails is lost.
engine::Routine PromoteManager::sendReports() {
    const bool isOnline = TSNative::Instance()->IsNetworkAvailable();
    for (size_t sent = 0; isOnline && sent < SendNumPer && !mReportLog.empty(); ++sent) {
        // The report is taken out before the wait, because ReportAd may push to or pop from the
        // queue while this routine is suspended.
        const std::string report = std::move(mReportLog.front());
        mReportLog.pop_front();
        // Set again for each report, since a pause during the previous wait may have saved and
        // cleared it.
        mNeedToSave = true;
        co_await Report::Resend(appKey(), report);
    }
    if (mNeedToSave) saveReports();
}

void PromoteManager::loadReports() {
    // The end mark follows every report, the last one too, so the split leaves an empty piece that
    // must be skipped.
    for (std::string& report : engine::split(PlayerPrefsEx::GetString(MORE_GAME_REPORT_EVENT), kReportEnd))
        if (!report.empty()) mReportLog.push_back(std::move(report));
}

// Replaces the whole stored text with the present queue. A save before loadReports would therefore
// wipe the reports of earlier sessions.
void PromoteManager::saveReports() {
    mNeedToSave = false;
    std::string all;
    for (const std::string& report : mReportLog) all.append(report).append(kReportEnd);
    PlayerPrefsEx::SetString(MORE_GAME_REPORT_EVENT, all);
    PlayerPrefsEx::Save();
}

}
