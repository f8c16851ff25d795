#pragma once
#include "engine/core/clock.h"

namespace TAMSOR::Time {

/// The game's only source of "now". It follows the server's clock once that is known, so that changing the device clock
/// moves no day, no cool-down and no event.
class DateTime {
public:
    static engine::Date Now();                            ///< in the device's time zone
    static engine::Date UctNow();                         ///< in UTC
    static engine::Date StandardUtcTime() { return {}; }  ///< 1970-01-01 00:00:00
    static double NowTotalSeconds();                      ///< UTC seconds since then, with fractions
    static double NowTotalMilliseconds();
};

}
