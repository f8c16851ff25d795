#pragma once
#include "game/prelude.h"

/// The login bonus: seven days with a reward each, one claim a day. Its days change at midnight UTC+8.
namespace zr::DailyBonus {

constexpr int kDays = 7;
enum class Rate { Plain = 1, Doubled };

int cycleDay(int consecutiveLoginDays);      ///< 1 to `kDays`
std::string countdownText(int64_t seconds);  ///< "05:09", or "13:05:09" from an hour on

int lastClaimDay();  ///< by `Util::getDayByTs2`
bool isClaimedToday();
/// When the calendar changes next: at midnight UTC+8, or when the rest after a claim just before it is over.
int64_t nextChange();
/// Pays the reward of that day of the cycle, lets it fly from a place in the world and records the claim. False, and
/// nothing is paid, when today's is claimed already.
bool claim(int day, Rate rate, engine::Vec3 from);

}
