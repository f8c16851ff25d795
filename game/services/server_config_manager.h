#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// The features that the server opens and closes for this version.
struct ServerSwitchConfig {
    std::string versionNo, platform, area, description, releaseTime, releaseType;
    int activity = 0, giftBag = 0, inspireVideo = 0, screenAds = 0;        ///< 0: open
    int praisePopup = 0, forceUpdate = 0, updateTips = 0, sendNotice = 0;  ///< 1: yes
    FIELDS(versionNo, platform, area, description, releaseTime, releaseType, activity, giftBag, inspireVideo, screenAds,
           praisePopup, forceUpdate, updateTips, sendNotice)
};

/// One event of the server's calendar. Times are UTC seconds.
struct ServerCalendarConfig {
    std::string calendarId, note, desc;
    int activityId = 0, localId = 0;
    std::string version, platform, area;
    int64_t startTime = 0, endTime = 0;
    int specialOfferId = 0;
    FIELDS(calendarId, note, desc, activityId, localId, version, platform, area, startTime, endTime, specialOfferId)
};

struct ServerCalendarConfigList {
    std::optional<std::vector<ServerCalendarConfig>> calendar;
    FIELDS(calendar)
};

/// What the game's management server says: feature switches (once per run), the calendar of live events (every minute)
/// and whether the player's account is blocked. Without an answer all features are open and there is no calendar.
class ServerConfigManager : public ZRMonoSingleton<ServerConfigManager, kOutlivesSave> {
public:
    using Calendar = std::vector<ServerCalendarConfig>;
    static constexpr int RefreshTime = 60, TIME_OUT = 5;  ///< seconds

    bool IsGetSwitchConfig = true;  ///< the switches were not answered yet; the launch waits for this
    bool IsBanAccount = false;

    bool IsOpenActivity() const;
    bool IsOpenGiftBag() const;
    bool IsOpenRewardVideo() const;
    bool IsOpenInterstitial() const;
    bool IsRecommendRate() const;
    bool IsOpenNotice() const;
    bool CheckAppVersion();                                ///< an update should be offered
    bool IsForceUpdate() const { return _IsForceUpdate; }  ///< the last `CheckAppVersion` asked for one that is a must

    const ServerSwitchConfig* switchConfig() const { return _serverSwitchConfig.get(); }  ///< none before the answer
    /// None before the first calendar. A later one replaces the whole list; who holds the old one keeps it.
    std::shared_ptr<const Calendar> GetCalendarList() const { return _CalendarList; }
    /// All entries for this version and platform, in calendar order; none without a calendar.
    std::optional<Calendar> GetServerActivityConfig(int activityId, int localId) const;
    /// The first running one.
    std::optional<ServerCalendarConfig> GetServerGiftBagConfig(int specialOfferId) const;
    engine::Routine fetchCalendar();  ///< once, besides the one of every minute

protected:
    void Initialize() override;

private:
    struct Answer {
        bool success = false;
        std::string text;
    };
    engine::Routine get(std::string url, std::shared_ptr<Answer> answer);
    engine::Routine fetchSwitches();
    engine::Routine fetchCalendars();
    engine::Routine fetchCalendarDocument(std::string url);
    engine::Routine watchBan();
    bool isForUs(const ServerCalendarConfig& entry) const;

    std::unique_ptr<const ServerSwitchConfig> _serverSwitchConfig;
    std::shared_ptr<const Calendar> _CalendarList;
    std::string _releaseType = "inet", _platform, _currentVersion;
    bool _IsForceUpdate = false;
};

}
