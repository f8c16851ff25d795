#include "game/services/analytics/brightmoor_helper.h"

#include "engine/data/digest.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/host/host.h"
#include "engine/net/request.h"
#include "game/foundation/singletons.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/analytics/broken_network_log.h"
#include "game/services/native/ts_native.h"

namespace zr {

namespace {

constexpr const char* SESSION_INDEX_KEY = "SessionIndex";
constexpr const char* SESSION_OVER_KEY = "SessionOver";
constexpr int SESSION_INTERUPTION_THRESHOLD = 60;  // seconds
constexpr int kLastSeq = 1'000'000;
constexpr double kLongestWaitForUid = 30;  // seconds
constexpr size_t kLongestReply = 1 << 20;
constexpr int64_t kDay = 24 * 60 * 60;

engine::Static<Ref<BrightmoorHelper>> mInstance;
engine::Static<bool> isEnding;        // no new instance while the game ends
engine::Static<bool> isEmptyUIDUser;  // the device never told its id: nothing is sent in this run

/// What was tracked before the client began. It waits for it.
engine::Static<std::vector<std::pair<std::string, BrightmoorHelper::Values>>> early;

struct Stopwatch {
    std::optional<double> since;
    double total = 0;
};
engine::Static<Stopwatch> emptyUIDTimer;

Ref<BrightmoorSettingAsset> settings() { return BrightmoorSettingAsset::Instance(); }

template <class... Parts>
void BMLog(const Parts&... parts) {
    if (settings()->logEnable) engine::logInfo(parts...);
}
template <class... Parts>
void BMLogWarning(const Parts&... parts) {
    if (settings()->logEnable) engine::logWarning(parts...);
}
template <class... Parts>
void BMLogError(const Parts&... parts) {
    if (settings()->logEnable) engine::logError(parts...);
}

double now() { return double(engine::clock().utcMilliseconds) / 1000; }  // the device's clock

std::string signOf(const std::string& text) { return engine::lower(engine::md5(text + settings()->appKey)); }

std::string plainText(const engine::Any& value) {
    if (value.isNone()) return "";
    if (value.isText()) return value.get<std::string>();
    if (value.isBool()) return engine::toText(value.get<bool>());
    if (value.isInteger()) return engine::toText(value.get<int64_t>());
    if (value.isNumber())
        return value.isSingle() ? engine::toText(value.get<float>()) : engine::toText(value.get<double>());
    return engine::writeJson(value);
}

/// Gives every member `name` of a compact JSON text another value, where the old one fits.
std::string replaceMember(const std::string& text, const std::string& name, const std::string& value,
                          bool (*fits)(std::string_view old)) {
    const std::string start = "\"" + name + "\":\"";
    std::string result;
    size_t done = 0;
    for (size_t at = text.find(start); at != text.npos; at = text.find(start, at)) {
        at += start.size();
        const size_t end = text.find('"', at);
        if (end == text.npos) break;
        if (!fits(std::string_view(text).substr(at, end - at))) continue;
        result.append(text, done, at - done).append(value);
        done = at = end;
    }
    return result.append(text, done);
}

bool isSuccess(const std::string& reply) {
    if (reply.empty()) return true;
    try {
        const engine::Any tree = engine::parseJson(reply);
        return tree.isMap() && (!tree.has("errorCode") || plainText(tree["errorCode"]) == "0");
    } catch (const engine::DataError&) { return false; }
}

}

void TimeRecord::StartRecord() { time_ = now(); }
void TimeRecord::RecordTime() {
    totalSeconds_ += GetTime();
    StartRecord();
}
double TimeRecord::GetTime() const { return time_ == 0 ? 0 : now() - time_; }

// ---- the one instance

Ref<BrightmoorHelper> BrightmoorHelper::Instance() {
    if (*mInstance || *isEnding) return *mInstance;
    const ObjectRef boot = detail::bootObject("Boot");
    *mInstance = engine::findFirst<BrightmoorHelper>();
    if (!*mInstance) *mInstance = engine::create("BrightmoorHelper", boot)->add<BrightmoorHelper>();
    engine::keep(boot);
    return *mInstance;
}

void BrightmoorHelper::onAwake() {
    if (!*mInstance) *mInstance = this;
    for (const auto& other : engine::findAll<BrightmoorHelper>())
        if (other != *mInstance) detail::destroyDuplicate(*other, *this, "BrightmoorHelper");
    if (const auto parent = object()->parent()) engine::keep(parent);
    sessionStartTime = now();
}
void BrightmoorHelper::onDestroy() {
    if (*mInstance != this) return;
    *isEnding = true;
    *mInstance = nullptr;
}

void BrightmoorHelper::Initialize(std::function<int(const std::string&)> level, std::function<bool()> ready,
                                  std::function<std::string()> confVersion) {
    if (isInitialized) return;
    if (settings()->appID.empty()) return BMLogError("[Brightmoor]没有设置appID，不允许执行初始化");
    if (settings()->appKey.empty()) return BMLogError("[Brightmoor]没有设置appKey，不允许执行初始化");
    isInitialized = true;
    _reuseBMMessage.Initialize();
    BrokenNetworkLog::Initialize(
        Ref(object()), [this](const std::string& text) { Resend(text); }, [this] { return isBMReady; },
        {[this](const std::string& text) { return ReplaceConfVersion(text); },
         [this](const std::string& text) { return ReplaceDeviceID(text); }});

    isReadyToSendBM = std::move(ready);
    isBMReady = !isReadyToSendBM;
    if (!isBMReady) startRoutine(WaitReadyToSendBM());

    const bool wasLogging = engine::logEnabled();
    engine::setLogEnabled(true);  // support asks players for this one line
    BMLog("==========> 供代码使用的UID:", _reuseBMMessage.uid, " <==========");
    engine::setLogEnabled(wasLogging);

    getBMLevel = std::move(level);
    getABTestConfVersion = std::move(confVersion);
    if (!getBMLevel) BMLogError("[Brightmoor]请传入getBMLevelMethod");
    if (settings()->isAutoDamnIt) TrackJust("$damnit");

    engine::Preferences& preferences = engine::preferences();
    if (preferences.getInt("_BM_INSTALL") == 0) {
        preferences.setInt("_BM_INSTALL", 1);
        preferences.save();
        const auto native = TSNative::Instance();
        TrackJust("$install",
                  {native->GetQuillonBIStyleDeviceType(), native->GetDeviceOSFullname(), 0, engine::clock().zoneName});
        if (settings()->trackDeviceInfo) TrackDeviceInfo();
        if (!settings()->overrideSendDomesticActiveUser) TrackDomesticActiveUser(native->GetChannelName());
    }
    for (const auto& [name, parameters] : std::exchange(*early, {})) Track(name, parameters);
    lastTick_ = engine::clock().localSeconds();
    repeat(
        "OnTickBySecond", [this] { OnTickBySecond(); }, 1, 1);
}

engine::Routine BrightmoorHelper::WaitReadyToSendBM() {
    while (!isReadyToSendBM()) co_await engine::seconds(1);
    RefreshCachedBM();
    isBMReady = true;
}
void BrightmoorHelper::RefreshCachedBM() {
    if (!isInitialized) return BMLog("[Brightmoor]BM没有执行初始化，什么都不会发送");
    _reuseBMMessage.Initialize();
    for (BrightmoorEvent& event : _reuseDelayBMEvents) event.confVersion = GetConfVersion();
    BMLog("[Brightmoor]准备发送缓存BM，BM计数：", _reuseDelayBMEvents.size());
}

std::string BrightmoorHelper::GetConfVersion() const {
    return getABTestConfVersion ? getABTestConfVersion() : GetBaseConfVersion();
}
std::string BrightmoorHelper::GetBaseConfVersion() {
    std::string version = engine::replaceAll(engine::device().applicationVersion, ".", "");
    if (version.size() < 4) version.resize(4, '0');
    return version;
}

std::string BrightmoorHelper::GetLocalTimeZone() {
    const int offset = engine::clock().offset(engine::clock().utcSeconds()) / 60;
    return engine::format("GMT{0}{1:D2}:{2:D2}", offset < 0 ? "-" : "+", std::abs(offset) / 60, std::abs(offset) % 60);
}

// ---- events

int BrightmoorHelper::GetSeq() {
    engine::Preferences& preferences = engine::preferences();
    int seq = preferences.getInt("BrightmoorSeq", 1);
    if (seq > kLastSeq) seq = 1;
    preferences.setInt("BrightmoorSeq", seq + 1);
    mustSave_ = true;
    return seq;
}

BrightmoorEvent BrightmoorHelper::CreateEvent(const std::string& eventName, const Values& parameters) {
    BrightmoorEvent event;
    event.action = eventName;
    event.time = int64_t(std::llround(now()));
    event.seq = GetSeq();
    event.networkType = TSNative::Instance()->IsWifiNetworkAvailable() ? "WIFI" : "4G";
    event.confVersion = GetConfVersion();
    for (const engine::Any& value : parameters) event.parameters.push_back(plainText(value));
    event.level = getBMLevel ? getBMLevel(eventName) : 0;
    return event;
}

BrightmoorEvent BrightmoorHelper::SetEvent(const std::string& eventName, const Values& parameters) {
    BrightmoorEvent event = CreateEvent(eventName, parameters);
    const auto native = TSNative::Instance();
    if (!settings()->logEnable && !native->OnBmLogTracked) return event;
    const std::string line = engine::concat("[Brightmoor]", event.action, engine::writeJson(event.GetJsonObject()));
    BMLog(line);
    native->OnBmLogTracked(line);
    return event;
}

/// The client once it has begun. Before, it keeps the event for later.
BrightmoorHelper* BrightmoorHelper::accepting(const std::string& eventName, const Values& parameters) {
    if (*isEmptyUIDUser) {
        BMLog("长时间获取不到UID，本轮游戏不再发送BM");
    } else if (*isEnding) {
        BMLogWarning("[Brightmoor]BM未正确初始化，请在游戏启动调用BrightmoorHelper.Init，此次操作将不做统计");
    } else if (*mInstance && (*mInstance)->isInitialized) {
        return mInstance->get();
    } else if (int(early->size()) < settings()->maxCacheEventCount) {
        early->emplace_back(eventName, parameters);
    }
    return nullptr;
}

void BrightmoorHelper::Track(const std::string& eventName, const Values& parameters) {
    if (BrightmoorHelper* client = accepting(eventName, parameters)) client->AddDelayEvent(eventName, parameters);
}

void BrightmoorHelper::AddDelayEvent(const std::string& eventName, const Values& parameters) {
    if (int(_reuseDelayBMEvents.size()) < settings()->maxCacheEventCount)
        _reuseDelayBMEvents.push_back(SetEvent(eventName, parameters));
    if (!isReady())
        BMLog(engine::format("[Brightmoor]等待BM准备好中，所有BM会先缓存起来，当前缓存数量{0}",
                             _reuseDelayBMEvents.size()));
}

void BrightmoorHelper::TrackJust(const std::string& eventName, const Values& parameters) {
    BrightmoorHelper* client = accepting(eventName, parameters);
    if (!client) return;
    BrightmoorEvent event = client->SetEvent(eventName, parameters);
    if (!client->isReady()) return client->AddDelayEvent(eventName, parameters);  // as a new event with its own number
    if (client->hasUid()) client->DoSend({std::move(event)});
}

void BrightmoorHelper::TrackPayEvent(const std::string& revenue, const std::string& currency,
                                     const std::string& productId, const std::string& productName) {
    Track("$pay", {revenue, currency, productId, productName});
}
void BrightmoorHelper::TrackAds(const std::string& eventName, int actionId, int originId, AdsFailReason failReason) {
    const std::string_view reason =
        failReason == AdsFailReason::None ? "" : enumNames(&failReason).nameOf(int(failReason));
    Track(eventName, {actionId, originId, reason, BMUtils::GetBMAdsNetState()});
}

void BrightmoorHelper::TrackDeviceInfo() {
    const engine::Device& device = engine::device();
    std::string formats;  // runs of codes: "1-3|5"
    for (size_t i = 0, length = 1; i < device.textureFormats.size(); i += length, length = 1) {
        const int first = device.textureFormats[i];
        while (i + length < device.textureFormats.size() && device.textureFormats[i + length] == first + int(length))
            ++length;
        if (!formats.empty()) formats += "|";
        formats += engine::format("{0:X}", first);
        if (length > 1) formats += engine::format("-{0:X}", int(length));
    }
    TrackJust("deviceinfo", {device.model, device.system, device.memoryMegabytes, device.graphics,
                             device.graphicsMegabytes, device.graphicsApi, formats,
                             engine::concat(device.maxTextureSize, "|", device.shaderLevel, "|", device.processor)});
}

// ---- sending

void BrightmoorHelper::onFrame() {
    if (isSending) return;
    costTime += engine::clock().unscaledDelta;
    if (costTime < settings()->sendGapTime) return;
    costTime = 0;
    TimeSend();
}

/// Writes the preferences once for all events of a frame, with everything that the frame changed.
void BrightmoorHelper::onLateFrame() {
    if (std::exchange(mustSave_, false)) engine::preferences().save();
}

void BrightmoorHelper::TimeSend() {
    if (_reuseDelayBMEvents.empty() || !isBMReady || *isEmptyUIDUser || !hasUid()) return;
    DoSend(std::exchange(_reuseDelayBMEvents, {}));
}

/// Without an id of the device nothing may leave. Asks for it again at every second attempt, and gives up for this run
/// after half a minute of measured waiting.
bool BrightmoorHelper::hasUid() {
    if (*isEmptyUIDUser || !_reuseBMMessage.uid.empty()) return true;
    const double time = engine::clock().realSeconds;
    Stopwatch& timer = *emptyUIDTimer;
    if (!timer.since) {
        timer.since = time;
        return false;
    }
    timer.total += time - *timer.since;
    timer.since.reset();
    BMLog(engine::format("[Brightmoor]UID为空计时：{0}", timer.total / 60));
    _reuseBMMessage.Initialize();
    if (_reuseBMMessage.uid.empty() && timer.total > kLongestWaitForUid) {
        BMLog("[Brightmoor]长时间获取不到UID，不再发送BM");
        *isEmptyUIDUser = true;
    }
    return false;
}

std::string BrightmoorHelper::serialize(std::vector<BrightmoorEvent> events) {
    _reuseBMMessage.timezone = GetLocalTimeZone();
    _reuseBMMessage.events = std::move(events);
    std::string text = _reuseBMMessage.ToJson();
    _reuseBMMessage.Reset();
    return text;
}
void BrightmoorHelper::DoSend(std::vector<BrightmoorEvent> events) {
    startRoutine(Post(settings()->BrightmoorUrl(), serialize(std::move(events)), 0));
}

engine::Routine BrightmoorHelper::Post(std::string url, std::string text, int attempt) {
    while (!isBMReady) co_await engine::nextFrame();
    const engine::Reachability network = engine::device().reachability;
    BMLog("[Brightmoor]POST网络状态:", enumNames(&network).nameOf(int(network)));
    if (network == engine::Reachability::NotReachable) {
        isSending = false;
        BrokenNetworkLog::AddNewLog(text);
        BMLog("[Brightmoor]<color=#00FF00>网络异常暂缓发送:", text, "</color>");
        co_return;
    }
    isSending = true;
    BMLog("[Brightmoor]将要发送的Json文本：", text);
    const engine::WebRequest request =
        engine::send({.url = engine::trim(url),
                      .method = "POST",
                      .headers = {{"Content-Type", "application/json"}, {"sign", signOf(text)}},
                      .body = text,
                      .timeout = settings()->timeOut,
                      .limit = kLongestReply});
    co_await request;
    const engine::WebAnswer& answer = request.answer();
    if (answer.networkError) {
        if (answer.error == "Request timeout") co_await CheckAndResend(url, text, attempt);
        BMLogError("[Brightmoor]发送BM失败，发生网络错误：", answer.error);
    } else if (answer.status == 200) {
        if (isSuccess(answer.body))
            BMLog("[Brightmoor]<color=#00FF00>发送BM成功：</color>", text);
        else
            BMLogError("[Brightmoor]发送BM失败，后台返回有错误：", answer.body, "\r\n", text);
    } else if (answer.status / 100 == 5) {
        BMLogError("[Brightmoor]发送BM失败，服务器连接错误：", answer.status, ",", answer.body);
        co_await CheckAndResend(url, text, attempt);
    } else {
        BMLogError("[Brightmoor]发送BM失败，存在错误：", answer.status, ",", answer.body, "\r\n", text);
    }
    isSending = false;
}

engine::Routine BrightmoorHelper::CheckAndResend(std::string url, std::string text, int attempt) {
    const int resendNum = settings()->resendNum;
    if (attempt + 1 < resendNum) {
        BMLog("[Brightmoor]发送超时，将重发 ");
        co_await Post(url, text, attempt + 1);
    } else if (resendNum > 0) {
        BMLogError("[Brightmoor]尝试重新发送失败 ", text);
    }
}

void BrightmoorHelper::Resend(const std::string& text) {
    BMLog("[Brightmoor]<color=#00FF00>发送因网络问题暂存的BM：</color>\n", text);
    startRoutine(Post(settings()->BrightmoorUrl(), text, 0));
}

std::string BrightmoorHelper::ReplaceConfVersion(const std::string& text) const {
    return replaceMember(text, "$conf_version", GetConfVersion(), [](std::string_view old) {
        return old.size() == 4 && std::ranges::all_of(old, [](char c) { return c >= '0' && c <= '9'; });
    });
}
std::string BrightmoorHelper::ReplaceDeviceID(const std::string& text) const {
    return replaceMember(text, "$uid", _reuseBMMessage.uid, [](std::string_view old) {
        return !old.empty() && engine::percentEncode(old).find_first_of("%~") == std::string::npos;
    });
}

void BrightmoorHelper::TrackDomesticActiveUser(const std::string& channel) {
    if (std::exchange(isSendDomesticActiveUser, true)) return;
    startRoutine(sendDomesticActiveUser(channel));
}
engine::Routine BrightmoorHelper::sendDomesticActiveUser(std::string channel) {
    while (!isBMReady || (_reuseBMMessage.uid.empty() && !*isEmptyUIDUser)) co_await engine::nextFrame();
    if (*isEmptyUIDUser) co_return;
    const auto native = TSNative::Instance();
    const std::string query =
        engine::concat(settings()->appID, "?id=", _reuseBMMessage.uid, "&network=", engine::percentEncode(channel),
                       "&country=CN&deviceName=", engine::percentEncode(native->GetQuillonBIStyleDeviceType()),
                       "&osName=android&osVersion=",
                       engine::percentEncode(engine::replaceAll(native->GetDeviceOSFullname(), "Android ", "")));
    const std::string url = settings()->domesticActiveUrl + query;
    BMLog("[Brightmoor]发送安卓渠道归因信息: ", url);
    const engine::WebRequest request = engine::send(
        {.url = url, .headers = {{"sign", signOf(query)}}, .timeout = settings()->timeOut, .limit = kLongestReply});
    co_await request;
    if (request.answer().ok())
        BMLog("[Brightmoor]安卓渠道归因信息发送成功");
    else
        BMLogError("[Brightmoor]安卓渠道归因信息发送失败：", request.answer().error);
}

// ---- sessions

void BrightmoorHelper::onPause(bool paused) {
    if (!paused) return TriggerAppStartEvent();
    TimeSend();
    trackBackground();
    backTime.StartRecord();
    TrackSessionRecord2();
    engine::preferences().save();  // the game may be ended while it is away
}

void BrightmoorHelper::TriggerAppStartEvent() {
    ++resumeCount_;
    if (resumeCount_ == 2)
        firstResumeTime_ = now();
    else if (resumeCount_ == 3 && now() - firstResumeTime_ < 2)
        return;  // the start itself is reported twice by some devices
    TrackJust("$login");
    sessionStartTime = now();
    backTime.RecordTime();
    UpdateSessionIndex();
}

void BrightmoorHelper::UpdateSessionIndex() {
    const int64_t over = engine::tryParseInt64(engine::preferences().getText(SESSION_OVER_KEY, "0")).value_or(0);
    const int64_t away = int64_t(sessionStartTime) - over;
    if (away < 0 || away > SESSION_INTERUPTION_THRESHOLD) beginNextSession();
}
void BrightmoorHelper::beginNextSession() {
    engine::Preferences& preferences = engine::preferences();
    preferences.setInt(SESSION_INDEX_KEY, preferences.getInt(SESSION_INDEX_KEY) + 1);
    preferences.save();
}

void BrightmoorHelper::trackBackground() {
    Values values{std::round((now() - sessionStartTime) * 1000) / 1000};
    if (getBackgroundBMParams) std::ranges::copy(getBackgroundBMParams(), std::back_inserter(values));
    TrackJust("background", values);
}
void BrightmoorHelper::TrackSessionRecord2() {
    engine::preferences().setText(SESSION_OVER_KEY, engine::toText(int64_t(now())));
    trackSession(1);
}
void BrightmoorHelper::trackSession(int64_t shortest) {
    const int64_t seconds = int64_t(now() - sessionStartTime);
    if (seconds >= shortest) TrackJust("$session", {seconds, engine::preferences().getInt(SESSION_INDEX_KEY)});
}

/// Cuts the session at local midnight. Looks at every second of the clock once, whatever rhythm the calls come in.
void BrightmoorHelper::OnTickBySecond() {
    const int64_t time = engine::clock().localSeconds();
    for (int64_t second = std::max(lastTick_ + 1, time - 2); second <= time; ++second) {
        if (second % kDay == kDay - 1) {
            trackBackground();
            trackSession(0);
        } else if (second % kDay == 0) {
            TrackJust("$login");
            sessionStartTime = now();
            beginNextSession();
        }
    }
    lastTick_ = time;
}

void BrightmoorHelper::onQuit() {
    // What still waits for its batch leaves at the next start.
    if (isBMReady && !_reuseDelayBMEvents.empty() && !_reuseBMMessage.uid.empty())
        BrokenNetworkLog::AddNewLog(serialize(std::exchange(_reuseDelayBMEvents, {})));
}

void BrightmoorHelper::TimeStart() {
    gameTime.StartRecord();
    backTime.ResetRecordTime();
    videoTime.ResetRecordTime();
}
double BrightmoorHelper::TimeEnd() { return gameTime.GetTime() - backTime.totalSeconds() - videoTime.totalSeconds(); }
engine::Date BrightmoorHelper::ConvertFromUnixTimestamp(double seconds) { return engine::dateOf(int64_t(seconds)); }
int64_t BrightmoorHelper::ConvertToUnixTimestamp(const engine::Date& date) { return engine::secondsOf(date); }
bool BrightmoorHelper::CheckDateChange(const engine::Date& a, const engine::Date& b) {
    return a.year != b.year || a.month != b.month || a.day != b.day;
}

}
