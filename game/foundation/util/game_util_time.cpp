/*
 * Answers what time it is and turns seconds into texts. The three time stamp calls share `now`,
 * which gives the server's clock in milliseconds; the device's clock and the steady one are read
 * from the engine directly. CastTime and CastTime2 deal with spans rather than dates and read no
 * clock.
 */
#include "game/foundation/util/game_util.h"

#include "game/foundation/util/extensions.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/date_time.h"

namespace zr {

namespace {

/// Milliseconds of the server's clock. Whoever asks for it makes sure that analytics count the time of play.
double now() {
    BMUtils::getInstance();
    return TAMSOR::Time::DateTime::NowTotalMilliseconds();
}

// Keeps the low 32 bits with their sign, although the type is wider: 2147483647 passes unchanged,
// one second more becomes -2147483648.
int64_t cutTo32Bits(int64_t seconds) { return int32_t(seconds); }

}

int GameUtil::GetTimeStampL() { return engine::toInt(now() / 1000); }
std::string GameUtil::GetTimeStamp() { return engine::toText(GetTimeStampL()); }
double GameUtil::GetTimeStampMilliseconds() { return now(); }
int64_t GameUtil::GetLocalTimeNow() { return cutTo32Bits(engine::clock().utcSeconds()); }
int64_t GameUtil::GetLocalSystemTimeNow() {
    const auto utc = int64_t(TAMSOR::Time::DateTime::NowTotalSeconds());
    // The offset is asked for this very moment, since it can change over the year.
    return cutTo32Bits(utc + engine::clock().offset(utc));
}
double GameUtil::GetMonotonicMilliseconds() { return double(engine::clock().monotonicMilliseconds); }

engine::Date GameUtil::Long2Time(int64_t time) { return engine::dateOf(time); }
std::string GameUtil::TimeStampToLocalTime(int64_t TimeStamp) {
    return engine::formatDate(engine::dateOf(TimeStamp + engine::clock().offset(0)), "yyyy-MM-dd HH:mm:ss");
}

std::string GameUtil::CastTime2(int64_t sec) {
    // 93784 seconds are one day and 7384 seconds, so the day is dropped and "02:03:04" remains.
    sec %= 86400;
    return engine::format("{0:D2}:{1:D2}:{2:D2}", sec / 3600, sec / 60 % 60, sec % 60);
}

std::string GameUtil::CastTime(int64_t sec, const std::string& hourKey) {
    std::string text;
    auto part = [&](int64_t count, const std::string& word) {
        // Parts that are zero are left out with their word: 86460 seconds give one day and one
        // minute, with no hours between them.
        if (count != 0) text += engine::toText(count) + Extensions::GetLocalizationStr(word);
    };
    part(sec / 86400, "UI_time_day_desc");
    // `hourKey` replaces the word for the hours only; days and minutes keep theirs.
    part(sec % 86400 / 3600, hourKey.empty() ? "UI_time_h" : hourKey);
    part(sec % 3600 / 60, "UI_time_minute_desc");
    return text;
}

}
