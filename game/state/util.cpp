/*
 * Turns ids, times and paths into the forms that rules and screens use, and passes questions about
 * chance, the device and resources on to the engine or a singleton. The helpers keep no state of
 * their own; `cacheLocalData` hands its counters to `StorageMan`, which for its part uses
 * `convertToMapId` to find a level's map. The day helpers differ both in unit and in the moment a
 * day begins, so their results must not be mixed.
 */
#include "game/state/util.h"

#include "game/config/config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/native/ts_native.h"
#include "game/shell/resources_manager.h"
#include "game/state/save/storage_man.h"

namespace zr {

int Util::toId(std::string_view text) { return engine::tryParseInt(text).value_or(0); }
// Integer division drops the last three digits: "12034" belongs to map 12, and an id below 1000
// gives 0.
int Util::convertToMapId(const std::string& levelId) { return toId(levelId) / 1000; }

// Time

engine::Date Util::UnixTimeStampToDateTime(double seconds) {
    const int64_t time = int64_t(std::floor(seconds));
    // The offset is asked for the time being converted, not for now, because a zone's offset can
    // change during the year.
    return engine::dateOf(time + engine::clock().offset(time));
}
int64_t Util::getTomorrowTimestamp(int64_t seconds) {
    // 0 stands for now, so the epoch itself cannot be asked for.
    const int64_t time = seconds != 0 ? seconds : GameUtil::GetTimeStampL();
    const engine::Date local = UnixTimeStampToDateTime(double(time));
    // At 22:30:15 local time this takes off 81015 seconds and adds 86400, so the result lies 5385
    // seconds ahead. Exactly at midnight it is a full day ahead.
    return time - local.hour * 3600 - local.minute * 60 - local.second + 86400;
}
int Util::getDayByTs(double milliseconds) { return engine::toInt(std::floor(milliseconds / 86400000)); }
// The 28800 seconds are eight hours: 57599 is still day 0, while 57600, which is 16:00 UTC, begins
// day 1.
int Util::getDayByTs2(int64_t seconds) { return int((seconds + 28800) / 86400); }
// Counts the midnights between the two times, so two moments a second apart can differ by 1. Their
// order does not matter.
int Util::getDiffDaysInUTCTime(double milliseconds1, double milliseconds2) {
    return std::abs(getDayByTs(milliseconds1) - getDayByTs(milliseconds2));
}
std::string Util::getLetterTime(int64_t seconds) {
    const std::pair<int64_t, const char*> units[] = {{seconds / 86400, "UI_time_day_desc"},
                                                     {seconds / 3600 % 24, "UI_time_h"},
                                                     {seconds / 60 % 60, "UI_time_minute_desc"},
                                                     {seconds % 60, "UI_time_second_desc"}};
    const auto word = [](auto& unit) { return engine::concat(unit.first, GameUtil::GetLocalText(unit.second)); };
    for (int i = 0; i < 3; ++i) {
        // Starts at the largest unit that is not 0 and looks only at its direct neighbour: 97200
        // seconds give a day and 3 hours, but 86700 give just the day, since its hours are 0 and
        // the 5 minutes are dropped.
        if (units[i].first == 0) continue;
        return units[i + 1].first == 0 ? word(units[i]) : word(units[i]) + " " + word(units[i + 1]);
    }
    // Reached when days, hours and minutes are all 0, so a time of 0 still yields a text.
    return word(units[3]);
}
int64_t TimeUtil::getStableLocalTime() { return GameUtil::GetTimeStampL(); }

// Chance

int Util::randomNextInt(int bound) { return engine::random().range(0, bound); }
float Util::randomNextNumberInRange(float lower, float upper) { return engine::random().range(lower, upper); }

// The device

bool Util::isNetworkConnected() { return TSNative::Instance()->IsNetworkAvailable(); }
int Util::getTargetPlatformCode() { return TSNative::Instance()->GetChannelName() == "AMAZON" ? 2 : 1; }
bool Util::canPlayVideo(const std::string& key) { return AdUtil::getInstance()->IsGetFreeRewardVideoReady(false, key); }

// Resources and the screen

std::string Util::loadJson(const std::string& path) {
    const auto text = ResourcesManager::TryLoad<engine::TextAsset>(path);
    return text ? text->text : "";
}
bool Util::isFileExist(const std::string& path) { return engine::resources().exists<engine::Asset>(path); }
std::string Util::getMapResourceRoot(const std::string& islandId, const std::string& mapId) {
    return engine::concat(PathConst::COOKING_DIR, "/island", islandId, "/", PathConst::MAP_DIR_PREFIX, mapId);
}
std::string PathConst::GetCookingFoodAtlas(int mapId) {
    const std::string map = engine::toText(mapId);
    const std::string island = ConfigMan::getInstance()->mapIslandMap.get(map);
    // For map 12 on island 1 this is "HotUpdateRes/ChefScene/island1/map12/m12_atlas_food.dyn".
    return engine::concat(Util::getMapResourceRoot(island, map), "/m", map, "_atlas_food.dyn");
}

engine::Vec2 Util::getPerpendicularPoint(engine::Vec3 start, engine::Vec3 end, float offset, float factor) {
    // The way crossed twice with "up": at right angles to it, on its upper side.
    const engine::Vec3 way = end - start;
    // For a way of (3, 4, 0) this is (-12, 9, 0), or (-0.8, 0.6, 0) at length 1. From the origin,
    // with offset 10 and factor 0.5, the point becomes (-6.5, 8).
    engine::Vec3 side{-way.x * way.y, way.x * way.x + way.z * way.z, -way.z * way.y};
    const float length = side.length();
    // A way straight up or down, or one of no length, has no such side; the zero vector then
    // leaves out the offset instead of dividing by 0.
    side = length > 1e-5f ? side * (1 / length) : engine::Vec3();
    return {(start.x + end.x) * factor + side.x * offset, (start.y + end.y) * factor + side.y * offset};
}
engine::Vec2 Util::getCenterPerpendicularPoint(engine::Vec3 from, engine::Vec3 to, float distance) {
    return getPerpendicularPoint(from, to, distance, 0.5f);
}
ObjectRef Util::addMoveTips(const std::string& text, float scale, engine::Vec3 position) {
    const auto tip = GameUtil::InstantiateDump("Prefabs/FontMovingTips", engine::find("PopupUI_over"));
    // Callers must expect null, which they get when no tip could be made.
    if (!tip) return nullptr;
    tip->setLocalScale(scale);
    tip->setPosition(position);
    tip->send("moveTip", text);
    return tip;
}

void Util::cacheLocalData(const std::string& name, const engine::OrderedMap<int, int>& counts) {
    StorageMan::getInstance()->saveCacheLocalData(name, counts);
}

}
