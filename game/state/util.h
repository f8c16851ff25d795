#pragma once
#include "game/prelude.h"

namespace zr {

/// Small helpers of the game's rules. Level and map ids are decimal texts; one that is no number counts as 0.
class Util {
public:
    static constexpr const char* ComboVideoPath = "video/combo_guide.mp4";

    // Ids
    static int toId(std::string_view text);
    static int convertToMapId(const std::string& levelId);
    static bool isEmptyIsland(const std::string& islandId) { return islandId == "109"; }

    // Time
    static engine::Date UnixTimeStampToDateTime(double seconds);  ///< local
    /// The next local midnight after that time, or after now.
    static int64_t getTomorrowTimestamp(int64_t seconds = 0);
    static int getDayByTs(double milliseconds);  ///< days change at midnight UTC
    static int getDayByTs2(int64_t seconds);     ///< days change at midnight UTC+8: login and bonuses
    static int getDiffDaysInUTCTime(double milliseconds1, double milliseconds2);
    static std::string getLetterTime(int64_t seconds);  ///< the two largest units in words: "1d 3h"

    // Lists
    template <class T>
    static std::vector<T> copyArray(const std::vector<T>& inputList) {  ///< records that are pointed to are shared
        return inputList;
    }
    /// The index, or the last one behind the end; -1 for an empty list. Nothing guards the lower end.
    template <class T>
    static int getValidIndexForArray(const std::vector<T>& list, int index) {
        return list.empty() ? -1 : std::min(index, int(list.size()) - 1);
    }

    // Chance
    static int randomNextInt(int bound);  ///< 0 to `bound` - 1
    static float randomNextNumberInRange(float lower, float upper);

    // The device
    static bool isNetworkConnected();
    static int getTargetPlatformCode();  ///< 1 Google Play and others, 2 Amazon
    static bool canPlayVideo(const std::string& key);

    // Resources and the screen
    static std::string loadJson(const std::string& path);  ///< "" when there is no such text
    static bool isFileExist(const std::string& path);
    static std::string getMapResourceRoot(const std::string& islandId, const std::string& mapId);
    /// A point beside the way from `start` to `end`: the bend of a flight.
    static engine::Vec2 getPerpendicularPoint(engine::Vec3 start, engine::Vec3 end, float offset, float factor);
    static engine::Vec2 getCenterPerpendicularPoint(engine::Vec3 from, engine::Vec3 to, float distance);
    /// A text that rises and goes.
    static ObjectRef addMoveTips(const std::string& text, float scale, engine::Vec3 position);

    /// Adds to counters that the next report sends along.
    static void cacheLocalData(const std::string& name, const engine::OrderedMap<int, int>& counts);
};

struct TimeUtil {
    static int64_t getStableLocalTime();  ///< UTC seconds that follow the server's clock
};

struct GameConfigPath {
    static constexpr int UICAMERADEPTH = 1;
};

struct PathConst {
    static constexpr const char* ISLAND_DIR_PREFIX = "HotUpdateRes/MainScene/Island";
    static constexpr const char* MAP_DIR_PREFIX = "map";
    static constexpr const char* MAP_CCB_SUFFIX = "/prefab/";
    static constexpr const char* COOKING_DIR = "HotUpdateRes/ChefScene";
    static std::string GetCookingFoodAtlas(int mapId);
};

}
