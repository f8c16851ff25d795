#pragma once
#include "game/prelude.h"
#include "game/services/analytics/brightmoor_message.h"

namespace zr {

enum class AdsFailReason { None, NetworkNotReachable, NotReady, UserCancel, Timeout, Cooldown };
ENGINE_ENUM(AdsFailReason, None, NetworkNotReachable, NotReady, UserCancel, Timeout, Cooldown)

/// Seconds of the wall clock, in pieces.
class TimeRecord {
public:
    void StartRecord();
    void RecordTime();       ///< adds the running span to the total and starts the next one
    double GetTime() const;  ///< of the running span only; 0 before the first one
    double totalSeconds() const { return totalSeconds_; }
    void ResetRecordTime() { totalSeconds_ = 0; }

private:
    double time_ = 0, totalSeconds_ = 0;
};

/// The analytics client: every feature reports through `Track`. Events get time, number, versions and the player's
/// level, wait in a queue and leave together as one signed message. What cannot be sent without a network waits in a
/// file for the next chance.
class BrightmoorHelper : public engine::Component {
public:
    using Values = std::vector<engine::Any>;

    static Ref<BrightmoorHelper> Instance();  ///< made on first use, under "Boot"; none while it ends

    /// Starts the client, once. Events wait until `isReadyToSendBM` answers true; without one they need not.
    void Initialize(std::function<int(const std::string& eventName)> getBMLevel,
                    std::function<bool()> isReadyToSendBM = {}, std::function<std::string()> getABTestConfVersion = {});
    bool IsInitialized() const { return isInitialized; }
    bool IsBMReady() const { return isBMReady; }
    void TriggerAppStartEvent();  ///< as if the game just came to the foreground

    /// `BrightmoorHelper::Track("useCoin", {2, price, left})`: leaves with the next batch.
    static void Track(const std::string& eventName, const Values& parameters = {});
    static void TrackJust(const std::string& eventName, const Values& parameters = {});  ///< leaves at once
    static void TrackPayEvent(const std::string& revenue, const std::string& currency, const std::string& productId,
                              const std::string& productName);
    static void TrackAds(const std::string& eventName, int actionId, int originId, AdsFailReason failReason);
    void TrackDeviceInfo();
    void TrackDomesticActiveUser(const std::string& channel);  ///< where this install came from; once per run

    void TimeStart();
    double TimeEnd();  ///< seconds played since, without background and videos
    static engine::Date ConvertFromUnixTimestamp(double seconds);
    static int64_t ConvertToUnixTimestamp(const engine::Date& date);
    static bool CheckDateChange(const engine::Date& a, const engine::Date& b);
    std::string GetConfVersion() const;
    static std::string GetBaseConfVersion();  ///< "1230" for 1.2.3
    static std::string GetLocalTimeZone();    ///< "GMT+08:00"
    bool IsBrightmoorEnabled() const { return true; }

    std::function<Values()> getBackgroundBMParams;  ///< more values for the event "background"
    TimeRecord gameTime, backTime, videoTime;

protected:
    void onAwake() override;
    void onFrame() override;
    void onLateFrame() override;
    void onPause(bool paused) override;
    void onQuit() override;
    void onDestroy() override;

private:
    static BrightmoorHelper* accepting(const std::string& eventName, const Values& parameters);
    BrightmoorEvent CreateEvent(const std::string& eventName, const Values& parameters);
    void AddDelayEvent(const std::string& eventName, const Values& parameters);
    BrightmoorEvent SetEvent(const std::string& eventName, const Values& parameters);  ///< a new one, with its log line
    bool isReady() const { return !isReadyToSendBM || isReadyToSendBM(); }
    int GetSeq();

    engine::Routine WaitReadyToSendBM();
    void RefreshCachedBM();
    bool hasUid();
    void TimeSend();
    void DoSend(std::vector<BrightmoorEvent> events);
    std::string serialize(std::vector<BrightmoorEvent> events);
    engine::Routine Post(std::string url, std::string text, int attempt);
    engine::Routine CheckAndResend(std::string url, std::string text, int attempt);
    void Resend(const std::string& text);
    std::string ReplaceConfVersion(const std::string& text) const;
    std::string ReplaceDeviceID(const std::string& text) const;
    engine::Routine sendDomesticActiveUser(std::string channel);

    void OnTickBySecond();
    void TrackSessionRecord2();
    void trackBackground();
    void trackSession(int64_t shortest);
    void UpdateSessionIndex();
    static void beginNextSession();

    std::function<int(const std::string&)> getBMLevel;
    std::function<bool()> isReadyToSendBM;
    std::function<std::string()> getABTestConfVersion;
    bool isInitialized = false, isBMReady = false, isSending = false, isSendDomesticActiveUser = false;
    bool mustSave_ = false;
    float costTime = 0;  // since the last batch
    int resumeCount_ = 1;
    double firstResumeTime_ = 0, sessionStartTime = 0;  // UTC seconds of the device
    int64_t lastTick_ = 0;                              // local seconds
    BrightmoorMessage _reuseBMMessage;
    std::vector<BrightmoorEvent> _reuseDelayBMEvents;
};

}
