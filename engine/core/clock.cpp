/*
 * Converts between seconds since 1970 and calendar dates, and moves the game's clocks. Both
 * conversions count years from March, which puts the leap day last. Real time and frame time move
 * separately: `advance` and `beginFrame` do not call each other.
 */
#include "engine/core/clock.h"

#include <algorithm>

#include "engine/core/text.h"

namespace engine {

namespace {
constexpr int64_t kDay = 86400;

// January and February count as months 10 and 11 of the year before. 1970-01-01 becomes year 369
// of era 4, day 306, which sums to 719468 and so gives 0.
int64_t daysBefore(int64_t year, int month, int day) {  // days since 1970-01-01, by the civil calendar
    year -= month <= 2;
    // Division truncates toward zero; the 399 makes negative years round down, so year -1 falls in
    // era -1.
    const int64_t era = (year >= 0 ? year : year - 399) / 400;
    const int64_t ofEra = year - era * 400;
    const int64_t ofYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
    return era * 146097 + ofEra * 365 + ofEra / 4 - ofEra / 100 + ofYear - 719468;
}
}

Date dateOf(int64_t seconds) {
    int64_t days = seconds / kDay, rest = seconds % kDay;
    // One second before 1970 has rest -1, which becomes 86399 on day -1: 23:59:59 on 31 December
    // 1969.
    if (rest < 0) {
        rest += kDay;
        --days;
    }
    const int64_t shifted = days + 719468;
    const int64_t era = (shifted >= 0 ? shifted : shifted - 146096) / 146097;
    const int64_t ofEra = shifted - era * 146097;
    const int64_t yearOfEra = (ofEra - ofEra / 1460 + ofEra / 36524 - ofEra / 146096) / 365;
    const int64_t ofYear = ofEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const int64_t month = (5 * ofYear + 2) / 153;
    Date date;
    date.day = int(ofYear - (153 * month + 2) / 5 + 1);
    date.month = int(month < 10 ? month + 3 : month - 9);
    date.year = int(yearOfEra + era * 400 + (date.month <= 2));
    date.hour = int(rest / 3600);
    date.minute = int(rest / 60 % 60);
    date.second = int(rest % 60);
    // Day 0 was a Thursday, hence the 4. The second remainder lifts negative results: day -5 gives
    // -1, then 6, a Saturday.
    date.weekday = int(((days + 4) % 7 + 7) % 7);
    date.dayOfYear = int(days - daysBefore(date.year, 1, 1)) + 1;
    return date;
}

int64_t secondsOf(const Date& d) {
    return daysBefore(d.year, d.month, d.day) * kDay + d.hour * 3600 + d.minute * 60 + d.second;
}

std::string formatDate(const Date& date, std::string_view pattern) {
    const std::pair<std::string_view, std::string> parts[] = {
        {"yyyy", format("{0:D4}", date.year)},      {"MM", format("{0:D2}", date.month)},
        {"dd", format("{0:D2}", date.day)},         {"HH", format("{0:D2}", date.hour)},
        {"mm", format("{0:D2}", date.minute)},      {"ss", format("{0:D2}", date.second)},
        {"fff", format("{0:D3}", date.millisecond)}};
    std::string result;
    while (!pattern.empty()) {
        auto part = std::ranges::find_if(parts, [&](auto& p) { return pattern.starts_with(p.first); });
        if (part == std::end(parts)) {
            result += pattern[0];
            pattern.remove_prefix(1);
        } else {
            result += part->second;
            pattern.remove_prefix(part->first.size());
        }
    }
    return result;
}

int64_t Clock::nextLocalMidnight() const {
    const int64_t local = localSeconds();
    const int64_t midnight = (local / kDay + 1) * kDay;
    // The first guess uses today's offset, the result the one in force at the guess. If it goes
    // from 3600 to 7200 before midnight, 7200 is subtracted.
    const int64_t guess = midnight - offset(utcSeconds());
    return midnight - offset(guess);  // the zone may change its offset during the day
}

void Clock::advance(Seconds real) {
    realSeconds += real;
    // Taken from the running total so that rounding errors do not add up: two steps of 0.4 ms give
    // 0, then 1, where rounding each alone would lose both.
    const auto milliseconds = int64_t(realSeconds * 1000 + 0.5) - monotonicMilliseconds;
    monotonicMilliseconds += milliseconds;
    utcMilliseconds += milliseconds;
}

void Clock::beginFrame(Seconds real) {
    // A stall of 2 s counts as 1/3 s, and a negative step as 0.
    unscaledDelta = float(std::clamp(real, 0.0, 1.0 / 3));
    delta = unscaledDelta * scale;
    time += delta;
    ++frame;
}

}
