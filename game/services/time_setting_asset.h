#pragma once
#include "game/foundation/setting_asset.h"

namespace zr {

/// Settings and state of the game's clock. It asks the time server once for each launch; from the answer on, the time
/// runs by the machine's steady clock, whatever happens to the device's own date.
class TimeSettingAsset : public BaseSettingAsset<TimeSettingAsset> {
public:
    TimeSettingAsset();

    bool enableServerTime = true;
    std::string url;  ///< answers a GET with UTC seconds as plain text
    std::vector<CommandPosEnum> commands{CommandPosEnum::Left, CommandPosEnum::Right, CommandPosEnum::Right,
                                         CommandPosEnum::Left};  ///< taps that switch the server's time on and off

    double utcMilliseconds() const;  ///< since 1970, whole
    engine::Date Now() const;        ///< in the device's time zone
    engine::Date UtcNow() const;
    static engine::Date ParseToLocalTime(double unixSeconds);
    static engine::Date ParseToUtcTime(double unixSeconds);
    bool IsFetchedServerTime() const { return _isFetchedServerTime; }
    bool mayStillJump() const;  ///< the server was asked a moment ago: what a wrong date would spoil should wait
    /// Seconds that the machine has slept since it was switched on: the steady clock leaves them out.
    std::function<double()> machineSleep;

    /// What the next launch begins with; the running clock stays as it is.
    static bool EnableServerTime();
    static void EnableServerTime(bool enable);

    static void InitLoader();  ///< a start-up hook, before the first scene

    FIELDS_OF(engine::Asset, enableServerTime, url, commands)

private:
    void FetchNow();
    double steadySeconds() const;
    double gameStartUtcTime = 0;  // the server's time when the game started, in milliseconds
    double askedAt_ = 0;          // by the steady clock
    int asking_ = 0;              // requests on their way
    bool _isFetchedServerTime = false;
};

}
