#include "game/services/analytics/bm_utils.h"

#include "engine/data/preferences.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/date_time.h"
#include "game/services/native/ts_native.h"

namespace zr {

using TAMSOR::Time::DateTime;

int BMUtils::GetServerTimeNow() { return int(GetTimeStampL()); }
double BMUtils::GetServerTimeNowMilliseconds() { return DateTime::NowTotalMilliseconds(); }
engine::Date BMUtils::GetServerDateTimeNow() { return engine::dateOf(GetTimeStampL()); }
int64_t BMUtils::GetTimeStampL() { return int64_t(DateTime::NowTotalSeconds()); }

std::string BMUtils::GetBMAdsNetState() {
    const auto native = TSNative::Instance();
    if (native->IsWifiNetworkAvailable()) return "ReachableViaLocalAreaNetwork";
    return native->IsNetworkAvailable() ? "ReachableViaCarrierDataNetwork" : "NotReachable";
}
int BMUtils::GetCurrentNetworkStyle() {
    const auto native = TSNative::Instance();
    if (native->IsWifiNetworkAvailable()) return 1;
    return native->IsNetworkAvailable() ? 2 : 3;
}

// ---- play time

void BMUtils::Init() {
    restartSpans();
    const auto native = TSNative::Instance();
    auto adBegins = [this] {
        if (!isRunning()) return;
        SettlePlayTime();
        bookPage();
    };
    auto adEnds = [this] {
        if (isRunning()) restartSpans();
    };
    native->OnInterstitialStart.connect(this, [adBegins](const std::string&) { adBegins(); });
    native->OnInterstitialClose.connect(this, [adEnds](const std::string&) { adEnds(); });
    native->OnRewardedVideoStart.connect(this, [adBegins](const std::string&, int, const std::string&) { adBegins(); });
    native->OnRewardedVideoClose.connect(this, [adEnds](const std::string&, int, const std::string&) { adEnds(); });
}

void BMUtils::restartSpans() {
    m_SessionStartTime = m_SessionMiniGameStartTime = m_PageSessionStartTime = GetTimeStampL();
}
void BMUtils::bookPage() {
    const int64_t now = GetTimeStampL();
    m_TempPagePlayTime += double(std::max<int64_t>(now - m_PageSessionStartTime, 0));
    m_PageSessionStartTime = now;
}
void BMUtils::SettlePlayTime() {
    const int64_t now = GetTimeStampL();
    if (const int64_t span = now - m_SessionStartTime; span > 0) {
        m_Playtime += double(span);
        if (m_GameName == "MainApp") mainappPlaytime += double(span);
    }
    m_SessionStartTime = now;
    if (const int64_t span = now - m_SessionMiniGameStartTime; span > 0) {
        engine::logError("SettlePlayTime current:", now, " last:", m_SessionMiniGameStartTime, " seconds:", span);
        m_PlayMiniGametime += double(span);
    }
    m_SessionMiniGameStartTime = now;
}

void BMUtils::onPause(bool paused) {
    if (!isRunning()) return;
    if (!paused) return restartSpans();
    SettlePlayTime();
    bookPage();
}
void BMUtils::onQuit() {
    if (!isRunning() || m_GameName == "MainApp") return;
    EnterPage("", m_CurrentPage);
    m_Playtime += double(std::max<int64_t>(GetTimeStampL() - m_SessionStartTime, 0));
}

void BMUtils::StartGame(const std::string& gameName) {
    m_Playtime = m_TempPagePlayTime = 0;
    m_GameName = gameName;
    m_SessionStartTime = m_PageSessionStartTime = GetTimeStampL();
    m_PagePlayTimeDict.clear();
}
void BMUtils::EndGame(const std::string&) {
    SettlePlayTime();
    m_GameName = "";
}
void BMUtils::StartMiniGame(const std::string& minigameName) {
    m_miniGameName = minigameName;
    m_SessionMiniGameStartTime = GetTimeStampL();
    m_PlayMiniGametime = 0;
}
void BMUtils::EndMiniGame(const std::string&) {
    SettlePlayTime();
    m_miniGameName = "";
}

void BMUtils::EnterPage(const std::string& pageNumber, const std::string& lastPageNumber) {
    m_CurrentPage = pageNumber;
    if (!lastPageNumber.empty()) {
        bookPage();
        m_PagePlayTimeDict[lastPageNumber] += m_TempPagePlayTime;
    }
    m_TempPagePlayTime = 0;
}
std::string BMUtils::GetPagePlayTimeDictString() const {
    std::string text = "{";
    for (const auto& [page, seconds] : m_PagePlayTimeDict) text += engine::concat(page, ":", int(seconds), ",");
    return text + "}";
}

// ---- chosen items

void BMUtils::AddSelectedItemsToList(const std::string& itemKey) {
    if (itemKey.empty()) return;
    auto& items = m_recordMiniGameSelectedAllItems;
    if (std::ranges::find(items, itemKey) == items.end()) items.push_back(itemKey);
    printCurrentAllRecordItemsKey();
}
void BMUtils::removeItemsFromList(const std::string& itemKey) {
    if (itemKey.empty()) return;
    auto& items = m_recordMiniGameSelectedAllItems;
    if (const auto found = std::ranges::find(items, itemKey); found != items.end()) items.erase(found);
    printCurrentAllRecordItemsKey();
}
void BMUtils::ClearItemKeyByCategory(const std::string& category) {
    if (category.empty()) return;
    std::erase_if(m_recordMiniGameSelectedAllItems, [&](const std::string& key) { return key.starts_with(category); });
    printCurrentAllRecordItemsKey();
}
void BMUtils::ClearAllRecordSelectedItemsKey() { m_recordMiniGameSelectedAllItems.clear(); }
const std::vector<std::string>& BMUtils::GetAllRecordSelectedItemsKey() {
    printCurrentAllRecordItemsKey();
    return m_recordMiniGameSelectedAllItems;
}
void BMUtils::printCurrentAllRecordItemsKey() {
    std::string line = "AddSelectedItemsToList:";
    for (const std::string& key : m_recordMiniGameSelectedAllItems) line += key + ",";
    engine::logInfo(line);
}

// ---- purchases

void BMUtils::TrackIap(IapAction action, const std::string& iapID, std::optional<IapFailedReason> reason,
                       IapSource source) {
    if (action == IapAction::Success) BrightmoorHelper::Track("$pay");
    BrightmoorHelper::Track("iap", {int(action), iapID, reason ? engine::Any(int(*reason)) : engine::Any(""),
                                    std::string(enumNames(&source).nameOf(int(source)))});
}
void BMUtils::SetIapSource(IapSource source) { engine::preferences().setInt("IapSource", int(source)); }
int BMUtils::GetIapSource() {
    const int source = engine::preferences().getInt("IapSource", -1);
    if (source == -1) engine::logError("GetIapSource failed!");
    return source;
}

}
