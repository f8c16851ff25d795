/*
 * Forwards each question about the time to the TimeSettingAsset, so all answers come from one
 * clock.
 */
#include "game/services/date_time.h"

#include "game/services/time_setting_asset.h"

namespace TAMSOR::Time {

double DateTime::NowTotalMilliseconds() { return zr::TimeSettingAsset::Instance()->utcMilliseconds(); }
// Floating division keeps the fraction: 1500 ms gives 1.5.
double DateTime::NowTotalSeconds() { return NowTotalMilliseconds() / 1000; }
engine::Date DateTime::UctNow() { return zr::TimeSettingAsset::Instance()->UtcNow(); }
engine::Date DateTime::Now() { return zr::TimeSettingAsset::Instance()->Now(); }

}
