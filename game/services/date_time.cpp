#include "game/services/date_time.h"

#include "game/services/time_setting_asset.h"

namespace TAMSOR::Time {

namespace {
engine::Date dateOfMilliseconds(int64_t milliseconds) {
    engine::Date date = engine::dateOf(milliseconds / 1000);
    date.millisecond = int(milliseconds % 1000);
    return date;
}
}

double DateTime::NowTotalMilliseconds() { return zr::TimeSettingAsset::Instance()->utcNow(); }
double DateTime::NowTotalSeconds() { return NowTotalMilliseconds() / 1000; }
engine::Date DateTime::UctNow() { return dateOfMilliseconds(int64_t(NowTotalMilliseconds())); }
engine::Date DateTime::Now() {
    const int64_t utc = int64_t(NowTotalMilliseconds());
    return dateOfMilliseconds(utc + 1000ll * engine::clock().offset(utc / 1000));
}

}
