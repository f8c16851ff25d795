#pragma once
#include <cstdint>
#include <string>

namespace zr {

/// When something happened last, as far as the save can be believed. Everything that comes again after a rest asks here.
///
/// A time that the clock has not reached was stored while the clock was ahead. It counts as the moment at which the game
/// first found it so: what rests for a day comes back a day later. The stored time itself stays, so that a clock which
/// is turned to and fro finds what was taken on either day.
/// @param what  names the stored time, best by its key in the save
/// @param now   in the unit of `stored`: seconds or days, of any time zone
int64_t believedTime(const std::string& what, int64_t stored, int64_t now);

}
