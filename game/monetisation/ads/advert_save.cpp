#include "game/monetisation/ads/advert_save.h"

#include "game/foundation/util/game_util.h"
#include "game/state/global_config.h"
#include "game/state/save/save_row.h"
#include "game/state/util.h"

namespace zr {

AdvertSave::AdvertSave() : adWatchCount(GlobalConfig::noAdsPopupCycleCd - 1) {}

SaveRows<AdvertSave> AdvertSave::rows() {
    return {
        saveRow("SaveAdSettingWatchCount", &AdvertSave::adSettingWatchCount),
        saveRow("SaveAdVideoWatchCount", &AdvertSave::adVideoWatchCount),
        saveRow("SaveAdResetTime", &AdvertSave::adResetTime),
        saveRow("adWatchCount", &AdvertSave::adWatchCount),
        saveRow("removeAdNoticeDay", &AdvertSave::removeAdNoticeDay),
    };
}

void AdCountSave::RefreshTime() {
    const int64_t now = GameUtil::GetLocalSystemTimeNow();
    constexpr int64_t kDay = 86400;
    if (now / kDay == lastplayTime / kDay) return;
    *this = AdCountSave();
    lastplayTime = now;
}

void AdvertSave::addAdVideoWatchCount(int place) {
    if (place == -1) return;
    ++adVideoWatchCount[engine::toText(place)];
    save("SaveAdVideoWatchCount");
}
void AdvertSave::resetAdVideoWatchCount(const std::vector<int>& except) {
    for (const std::string& place : adVideoWatchCount.keys())
        if (std::ranges::find(except, Util::toId(place)) == except.end()) adVideoWatchCount.erase(place);
    save("SaveAdVideoWatchCount");
}
void AdvertSave::setAdSettingWatchCount(int count) {
    adSettingWatchCount = count;
    save("SaveAdSettingWatchCount");
}
void AdvertSave::saveAdResetTime(int64_t time) {
    adResetTime = time;
    save("SaveAdResetTime");
}
void AdvertSave::setAdWatchCount(int count) {
    adWatchCount = count;
    save("adWatchCount");
}
void AdvertSave::setRemoveAdTipDay(int day) {
    removeAdNoticeDay = day;
    save("removeAdNoticeDay");
}

}
