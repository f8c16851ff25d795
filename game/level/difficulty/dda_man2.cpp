/*
 * Turns the try counts of finished maps into one difficulty and that into the scale behind the
 * level answers. refreshScale sets both, so it has to run again before new try counts take effect.
 * The answers that change a level pass adjusts first and otherwise hand back the original number.
 * Counts, limits and targets all come from working out who arrives in the level's time, so a
 * change to that arithmetic in one of them has to be matched in the others.
 */
#include "game/level/difficulty/dda_man2.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

namespace {
constexpr int kSecondsAfterLastArrival = 6;

int nearest(float value) { return int(engine::roundHalfEven(value)); }
int roundedDown(float value) { return int(std::floor(value)); }
bool isGenerated(const LevelConfig& level) { return TimeLineMan::getInstance()->isPriorForLevel(level); }
float meanGap(const LevelConfig& level) { return (level.minSpawn + level.maxSpawn) * 0.5f; }
// Arrivals count up to five seconds before the limit: a timeout of 65 gives a window of 60.
float arrivalWindow(const LevelConfig& level) { return float(level.timeout - 5); }

float lengthOf(const CustomerLevelConfig& timeline) {
    float seconds = 0;
    for (const auto& entry : timeline.customerList) seconds += entry->_timeLineConfig.time;
    return seconds;
}

struct Arrivals {
    int customers = 0, foods = 0;
    float lastTime = 0;
};

/// Who comes within `window` seconds when the timeline repeats with its gaps scaled.
Arrivals arrivalsWithin(const CustomerLevelConfig& timeline, float window, float scale) {
    Arrivals arrivals;
    const auto& entries = timeline.customerList;
    // A timeline of length 0 gets a single pass, since repeating it would never reach the end of
    // the window. An empty one skips the loop, and with it the modulo by zero.
    const bool repeats = lengthOf(timeline) > 0;
    while (repeats || arrivals.customers < int(entries.size())) {
        const TimeLineConfig& next = entries[arrivals.customers % entries.size()]->_timeLineConfig;
        // An arrival exactly at the end of the window still counts. Gaps 4 and 6 with window 20
        // and scale 0.5 bring customers at 2, 5, 7, 10, 12, 15, 17 and 20, so eight. A scale of 0
        // would keep the loop from ending; adjustsMapOf rules it out.
        if (arrivals.lastTime + next.time * scale > window) break;
        arrivals.lastTime += next.time * scale;
        arrivals.foods += int(next.foods.size());
        ++arrivals.customers;
    }
    return arrivals;
}

Arrivals arrivalsInOwnLength(const CustomerLevelConfig& timeline, float scale) {
    return arrivalsWithin(timeline, lengthOf(timeline), scale);
}

bool hasNewSpawnMode(const LevelConfig& level) {
    const auto map = ConfigMan::getInstance()->getMapDataConfig(level.spawnMapId());
    if (map && map->commonConfig && map->commonConfig->spawnMode) return true;
    engine::logError(map ? "DDAMan2 CustomerMan no common config (spawn mode) in map data config for map "
                         : "DDAMan2 CustomerMan no map data config for map ",
                     level.spawnMapId());
    engine::logError("DDAMan2 no origin spawn mode，please check config");
    return false;
}

// Later arithmetic relies on this check: a generated level has a mean gap above 0 to divide by,
// and an authored one has a timeline with entries, which is then dereferenced without another
// test.
bool hasArrivalsToScale(const LevelConfig& level) {
    if (isGenerated(level)) return meanGap(level) > 0;
    const auto timeline = DDAManBase::findAuthoredTimeline(level);
    if (timeline && !timeline->customerList.empty()) return true;
    engine::logError("DDAMan2 no timeline，please check config ->", level.levelId);
    return false;
}

// Logs a value on its way out of a return. Normal results go to the error log too, so such a line
// does not mean a failure.
int traced(const char* text, int value) {
    engine::logError("DDAMan2 ", text, value);
    return value;
}
}

// The player's difficulty

void DDAMan2::init(std::shared_ptr<const DDAConfig> tables, bool isEnabled) {
    DDAManBase::init(std::move(tables), isEnabled);
    refreshScale();
}

void DDAMan2::refreshScale() {
    const DDAConfig::Common* common = getCommonConfig();
    difficulty = common ? _computeDifficulty() : 0;
    // Difficulty 5 with a ratio of 0.05 gives scale 0.75. Without a common row the difficulty is
    // 0, which adjustsMapOf turns down.
    scale = common ? 1 - difficulty * common->difficultyAdjustRatio : 1;
    if (storage().getLevelDifficulty() != difficulty) storage().setLevelDifficulty(difficulty);
}

float DDAMan2::_computeDifficulty() const {
    const auto& tries = storage().getMapTryTimes();
    std::vector<int> finishedMaps;
    for (const auto& [mapId, tryTimes] : tries)
        if (tryTimes > 0) finishedMaps.push_back(mapId);
    // Order matters because the sum is clamped after each map: between 0 and 3, the steps +2, +2,
    // -1 end at 2, but -1, +2, +2 end at 3. Maps outside the play order have place -1 and come
    // first.
    std::ranges::stable_sort(finishedMaps, {}, placeInPlayOrder);

    const float lowest = float(getCommonConfig()->levelDifficultyMin);
    const float highest = float(getCommonConfig()->levelDifficultyMax);
    float sum = 0;
    for (const int mapId : finishedMaps)
        sum = std::min(std::max(sum + _getMapDifficulty(mapId, tries.get(mapId)), lowest), highest);
    return sum;
}

float DDAMan2::_getMapDifficulty(int mapId, int tryTimes) const {
    const DDAConfig::Map* row = getMapConfig(mapId);
    if (!row || row->standardTryTimes < 1) return 0;
    // The caller passes only try counts above 0, so this can divide. A standard of 5 with 2 tries
    // gives 2; more tries than the standard give 0.
    const int ease = row->standardTryTimes / tryTimes;  // in whole numbers, on purpose
    const std::vector<float>& up = getCommonConfig()->difficultyUpThreshold;
    const std::vector<float>& down = getCommonConfig()->difficultyDownThreshold;
    // Searching from the last threshold back lets the furthest one reached decide: with up
    // thresholds 2 and 3, an ease of 3 gives 2 steps and an ease of 2 gives 1. The down list is
    // tried only if no up threshold is met.
    for (size_t steps = up.size(); steps > 0; --steps)
        if (float(ease) >= up[steps - 1]) return float(steps);
    for (size_t steps = down.size(); steps > 0; --steps)
        if (float(ease) <= down[steps - 1]) return -float(steps);
    return 0;
}

bool DDAMan2::adjustsMapOf(const LevelConfig& level) const {
    const DDAConfig::Map* row = getMapConfig(Util::toId(level.originMapId));
    // A difficulty of 0 or less changes nothing, so this scheme never eases a level. The scale
    // must be above 0 because counts are divided by it.
    return row && row->adjustDifficulty == 1 && difficulty > 0 && scale > 0;
}

bool DDAMan2::_isLevelValid(const LevelConfig& level) {
    const bool teaches = std::ranges::count(FTEMan::getInstance()->getFTELevels(), Util::toId(level.levelId)) > 0;
    _levelValid = !teaches && hasNewSpawnMode(level) && hasArrivalsToScale(level);
    return _levelValid;
}

std::string DDAMan2::getDescription() const {
    return engine::concat(_levelValid ? "本关已开启" : "本关未开启", "动态难度二 时间缩放", scale, " 级别", difficulty);
}

// The numbers of a level

int DDAMan2::getSpawnMode(const LevelConfig& level, int originMode) {
    if (!adjustsMapOf(level)) engine::logError("DDAMan2 map not valid ", level.originMapId);
    if (!adjusts(level)) return originMode;
    engine::logError("DDAMan2 get new spawn mode 1 and origin is ", originMode);
    return 1;
}

int DDAMan2::getComboTime(const LevelConfig& level, int originTime) {
    // The cast cuts off the fraction: 7 at scale 0.75 is 5.25 and becomes 5.
    return adjusts(level) ? traced("new combo time is ", int(scale * float(originTime))) : originTime;
}

int DDAMan2::getScorchTime(const LevelConfig& level, int originTime) {
    return adjusts(level) ? traced("new scorch time is ", int(scale * float(originTime))) : originTime;
}

float DDAMan2::getCustomerPatience(const LevelConfig& level) {
    return (adjusts(level) ? scale : 1) * float(level.getPatience());
}

/// Of a generated timeline whose gaps are scaled: as many as fill the time that the level had.
int DDAMan2::generatedCount(const LevelConfig& level) const {
    // With a limit of 65, a mean gap of 4 and scale 0.75, 60 / 3 gives 20 customers. Without a
    // limit, a count of 20 becomes 26.
    return roundedDown(level.isLimitedTime() ? arrivalWindow(level) / (meanGap(level) * scale)
                                             : float(level.customerCount) / scale);
}

int DDAMan2::getLevelCustomerCount(const LevelConfig& level, int originCount) {
    if (!adjusts(level)) return originCount;
    if (!level.countsDishesOrLikes())
        return traced("get level customer number, not dish or like level, keep origin count ", originCount);
    if (isGenerated(level)) return traced("new customer count is ", roundedDown(float(originCount) / scale));
    // In a level without a limit this has to equal the number of entries that adjustCustomerTimes
    // builds from the same timeline.
    return traced("new customer count is ", arrivalsInOwnLength(*findAuthoredTimeline(level), scale).customers);
}

int DDAMan2::getCustomerCountOfDynamicTimeline(const LevelConfig& level, int originCount) {
    // adjusts looks at the mean gap of generated levels only, so it is tested here before the
    // divisions.
    if (!adjusts(level) || meanGap(level) <= 0) return originCount;
    engine::logError("DDAMan2 want to get customer count of dynamic timeline");
    if (level.countsDishesOrLikes()) return generatedCount(level);
    if (level.isLimitedTime()) return roundedDown(arrivalWindow(level) / meanGap(level));
    return traced("getCustomerCountOfDynamicTimeline coin level keep value ", originCount);
}

// A coin level keeps its customers and gets shorter; dish and like levels keep their length and get more customers.
int DDAMan2::getLevelTimeOut(const LevelConfig& level) {
    if (!level.isLimitedTime() || !adjusts(level)) return level.timeout;
    engine::logError("DDAMan2 want to get level time out: base value is ", level.timeout);
    const bool isCoin = level.passType() == ELevelPassType::Coin;
    if (!isCoin && !level.countsDishesOrLikes()) {
        engine::logError("DDAMan2 not coin/dish/like level, please check");
        return level.timeout;
    }
    const float window = arrivalWindow(level);
    float lastArrival = 0;
    if (isGenerated(level)) {
        // A coin level counts its customers at the old gaps and then squeezes them: 60 / 4 is 15
        // customers, the last at 15 * 4 * 0.75 = 45, so a limit of 65 becomes 51.
        const int customers = isCoin ? roundedDown(window / meanGap(level)) : generatedCount(level);
        lastArrival = float(customers) * meanGap(level) * scale;
    } else {
        const Timeline timeline = findAuthoredTimeline(level);
        lastArrival = isCoin ? arrivalsWithin(*timeline, window, 1).lastTime * scale
                             : arrivalsWithin(*timeline, window, scale).lastTime;
    }
    return traced("new time out is ", nearest(lastArrival) + kSecondsAfterLastArrival);
}

int DDAMan2::getLevelPassValue(const LevelConfig& level) {
    if (!level.countsDishesOrLikes() || !adjusts(level)) return level.levelPassValue;
    const bool isDish = level.passType() == ELevelPassType::Dish;
    if (!isGenerated(level)) {
        const Timeline timeline = findAuthoredTimeline(level);
        const Arrivals arrivals =
            arrivalsWithin(*timeline, level.isLimitedTime() ? arrivalWindow(level) : lengthOf(*timeline), scale);
        return traced("new pass value is ", isDish ? arrivals.foods : arrivals.customers);
    }
    const int customers = generatedCount(level);
    if (!isDish) return traced("like count = customer count ", customers);
    // Halves round to the even number: density 1.5 with 15 customers is 22.5 and gives 22 dishes.
    const int dishes = nearest(level.density() * float(customers));
    engine::logError("DDAMan2 dynamic timeline dish count ", dishes, " density ", level.density(), " customer count ",
                     customers);
    return dishes;
}

DDAMan2::Timeline DDAMan2::adjustCustomerTimes(const LevelConfig& level, Timeline timeline) {
    const auto& entries = timeline->customerList;
    if (entries.empty() || !adjusts(level)) return timeline;
    const bool fillsItsLength =
        !isGenerated(level) && !level.isLimitedTime() && level.passType() != ELevelPassType::Coin;
    const size_t count = fillsItsLength ? arrivalsInOwnLength(*timeline, scale).customers : entries.size();
    auto adjusted = std::make_shared<CustomerLevelConfig>();
    // Repeats need a clone each, because scaling a shared entry would shrink it again on every
    // pass and alter the given timeline. Gaps 4 and 6 that fill their length at scale 0.5 become
    // 2, 3, 2, 3.
    for (size_t i = 0; i < count; ++i)
        adjusted->customerList.emplace_back(entries[i % entries.size()]->clone())->_timeLineConfig.time *= scale;
    return adjusted;
}

}
