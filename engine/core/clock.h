#pragma once
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

using Seconds = double;  ///< the type of every time span

struct Date {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
    int weekday = 4;  ///< 0 is Sunday
    int dayOfYear = 0;
};
Date dateOf(int64_t seconds);         ///< seconds since 1970 taken apart, without any zone
int64_t secondsOf(const Date& date);  ///< and back
/// "yyyy", "MM", "dd", "HH", "mm", "ss", "fff" are replaced, all else stays: "yyyy-MM-dd HH:mm:ss".
std::string formatDate(const Date& date, std::string_view pattern);

/// All the clocks of a game in one place. The frame loop moves them; a test may set any of them at any time.
class Clock {
public:
    // The frame
    float delta = 0;          ///< scaled seconds since the last frame
    float unscaledDelta = 0;  ///< the same without the scale, at most 1/3 s
    double time = 0;          ///< scaled seconds since the start
    float scale = 1;          ///< 0 freezes everything scaled
    int64_t frame = 0;

    // Real time; runs on during a pause
    double realSeconds = 0;             ///< since the start
    int64_t monotonicMilliseconds = 0;  ///< never jumps

    // The wall clock
    int64_t utcMilliseconds = 0;
    std::function<int(int64_t utcSeconds)> zoneOffset;  ///< seconds to add for the local time at that moment
    std::string zoneName;

    int64_t utcSeconds() const { return utcMilliseconds / 1000; }
    int offset(int64_t utcSeconds) const { return zoneOffset ? zoneOffset(utcSeconds) : 0; }
    int64_t localSeconds() const { return utcSeconds() + offset(utcSeconds()); }
    Date utc() const { return dateOf(utcSeconds()); }
    Date local() const { return dateOf(localSeconds()); }
    int64_t nextLocalMidnight() const;  ///< in UTC seconds

    void advance(Seconds real);  ///< the real clocks move on, without a frame
    void beginFrame(Seconds real);
};

Clock& clock();

}
