/*
 * Works out which levels are open, passed or next to play by combining the configuration tables
 * with the saved star counts. A question about one level goes from its id to the progress entry of
 * its map; whether it is open also depends on the level in front of it and on its round. The
 * frontier searches build on that answer, walking the slots in order to find an open one with a
 * closed one behind it. The two helpers call each other but differ in one point:
 * `MapHelper::isLevelOpen` reads saved progress alone, while `LevelHelper::isLevelOpen` adds the
 * other conditions.
 */
#include "game/state/progress/level_helper.h"

#include "game/config/map_data_config.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
using Level = std::shared_ptr<LevelConfig>;

// Passing true keeps a mere question from creating and saving an entry for an untouched map. The
// result is therefore null for such a map, and callers have to check it.
MapUpgradeData* progressOf(const std::string& levelId) {
    return storage().getMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), true);
}
/// The first star of the slot that a level id belongs to.
int firstStar(int levelId) { return levelId / 10 * 10 + 1; }

// The test sees each star's own config, so the slot may be given by any of its levels.
template <class Test>
bool anyStar(const LevelConfig& level, Test test) {
    return std::ranges::any_of(level.getSubLevels(), [&](const Level& star) { return test(*star); });
}
bool carriesFragment(const LevelConfig& star) { return star.unlockFragment > 0; }

/// All slots of the ordinary islands in the order of play.
std::vector<Level> ordinarySlots() {
    std::vector<Level> slots;
    const auto world = IslandMan::getInstance();
    for (const std::string& island : ConfigMan::getInstance()->isLandList) {
        const auto config = world->islandConfigMap().get(island);
        // Activity islands have their own progress per instance, so they must not take part in the
        // ordinary order.
        if (!config || config->activity != 0) continue;
        for (Level& slot : world->getTotalLevelList(island)) slots.push_back(std::move(slot));
    }
    return slots;
}

/// Visits the slots that are open while the one behind them is closed, until `choose` answers a level. Without any, the
/// player replays.
Level searchFrontier(const std::function<Level(const Level& slot)>& choose) {
    const std::vector<Level> slots = ordinarySlots();
    if (slots.empty()) return nullptr;
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!LevelHelper::isLevelOpen(slots[i]->levelId)) continue;
        // An open slot with an open successor is not the frontier. The last slot has no successor
        // and counts as soon as it is open. Round locks can leave several frontiers, which are
        // offered in order.
        if (i + 1 < slots.size() && LevelHelper::isLevelOpen(slots[i + 1]->levelId)) continue;
        if (Level found = choose(slots[i])) return found;
    }
    // Reached when no frontier slot gave a level: the newest replay comes first, then the level
    // that was entered last.
    if (Level replay = LevelHelper::GetlevelReopen()) return replay;
    return GameWorld::getInstance()->LastEnterLevel();
}
}

// For 5023: 5023 / 10 = 502, 502 % 100 = 2, minus 1 gives index 1. An id whose slot digits are 00
// gives -1, which callers must reject.
int LevelHelper::levelIdToIndex(const std::string& levelId) { return Util::toId(levelId) / 10 % 100 - 1; }
int LevelHelper::levelIdToSubIndex(const std::string& levelId) { return Util::toId(levelId) % 10; }
// Reverses the two functions above: map 5, index 1, star 3 gives 5000 + 10 + 10 + 3 = 5023. The
// extra 10 is there because slots count from 1 in ids but from 0 as an index.
std::string LevelHelper::toLevelId(int originMapId, int levelIndex, int subNum) {
    return engine::toText(originMapId * 1000 + levelIndex * 10 + 10 + subNum);
}
int LevelHelper::Translate2BMLevelId(int levelId) {
    const Level level = IslandMan::getInstance()->getLevelConfig(levelId);
    // Level 5023 with display id 12 becomes 50230012. The unsigned arithmetic makes large ids wrap
    // instead of overflowing a signed int, so ids above 214748 can come out negative. An unknown
    // level gives 0.
    return level ? int(uint32_t(levelId) * 10000u + uint32_t(level->displayId)) : 0;
}

bool LevelHelper::isLevelPass(const std::string& levelId) {
    const MapUpgradeData* map = progressOf(levelId);
    return map && map->isLevelPass(levelId);
}
bool LevelHelper::isLevelOpen(const std::string& levelId) {
    // Either a saved entry or a passed front level is enough, since a slot may have no entry yet
    // when the one before it is won. The round lock overrules both.
    return (MapHelper::isLevelOpen(levelId) || isFrontLevelPassed(levelId)) && isRoundUnlocked(levelId);
}
bool LevelHelper::isFrontLevelPassed(const std::string& levelId) {
    return isLevelPass(engine::toText(getFrontLevelId(levelId)));
}
int LevelHelper::getFrontLevelId(const std::string& levelId) {
    const int id = Util::toId(levelId);
    // Within a slot each star waits for the one before it: 5023 waits for 5022.
    if (id % 10 == 2 || id % 10 == 3) return id - 1;
    const auto rounds = RoundsMan::getInstance();
    const auto round = rounds->getRoundConfig(levelId);
    const auto map = ConfigMan::getInstance()->getMapCommonConfig(engine::toText(Util::convertToMapId(levelId)));
    // The first level of a round follows the last slot of the previous round, which simple
    // subtraction could miss. Round ids are consecutive numbers here, and activity maps skip this
    // step.
    if (round && !(map && map->activity) && round->isFirstLevel(levelId))
        return firstStar(rounds->getRoundLastLevel(engine::toText(Util::toId(round->id) - 1)));
    // One passed star opens the next slot: 5021 waits for 5011, not for 5013. For a map's first
    // slot this yields an id such as 5001, which has slot index -1 and never counts as passed.
    return firstStar(id) - 10;
}
int LevelHelper::getLevelProgress(const std::string& levelId) {
    const MapUpgradeData* map = progressOf(levelId);
    // A map without an entry gives 0, whereas a slot missing from an existing entry gives -1.
    return map ? map->getLevelProgressValue(levelId) : 0;
}
bool LevelHelper::isRoundUnlocked(const std::string& levelId) {
    return RoundsMan::getInstance()->isLevelRoundUnlocked(levelId);
}
bool LevelHelper::isNextRoundFirstLevel(const std::string& levelId) {
    return RoundsMan::getInstance()->isNextRoundFirstLevel(levelId);
}
bool LevelHelper::isPassedFirstLevel() { return isLevelPass(engine::toText(GlobalConfig::firstUnlockLevelId)); }
bool LevelHelper::canShowFind3StarTips(const std::string& levelId) {
    const auto map = ConfigMan::getInstance()->getMapCommonConfig(engine::toText(Util::convertToMapId(levelId)));
    return map && !map->activity;
}

bool LevelHelper::isLevelReopen(const std::string& levelId) {
    return std::ranges::find(storage().reunlockLevelIds, levelId) != storage().reunlockLevelIds.end();
}
bool LevelHelper::hasSiblingReopen(const LevelConfig& level) {
    return anyStar(level, [](auto& star) { return isLevelReopen(star.levelId); });
}
Level LevelHelper::GetlevelReopen() {
    // Goes from the back of the list to the front and passes over ids that the configuration no
    // longer knows.
    for (const std::string& id : storage().reunlockLevelIds | std::views::reverse)
        if (Level level = IslandMan::getInstance()->getLevelConfig(Util::toId(id))) return level;
    return nullptr;
}

int LevelHelper::getUnlockStarCount(const LevelConfig& level) {
    return int(
        std::ranges::count_if(level.getSubLevels(), [](const Level& star) { return isLevelPass(star->levelId); }));
}
Level LevelHelper::getNearestLevelInfo(const LevelConfig& level) {
    for (const Level& star : level.getSubLevels())
        if (!isLevelPass(star->levelId) || isLevelReopen(star->levelId)) return star;
    return nullptr;
}
bool LevelHelper::hasFragment(const LevelConfig& level) { return anyStar(level, carriesFragment); }
bool LevelHelper::isFragmentCollected(const LevelConfig& level) {
    for (const Level& star : level.getSubLevels())
        if (carriesFragment(*star)) return isLevelPass(star->levelId);
    return false;
}
bool LevelHelper::needFetchFragment(const LevelConfig& level) {
    return !anyStar(level, [](auto& star) { return carriesFragment(star) && isLevelPass(star.levelId); });
}
bool LevelHelper::isFragmentCollectingLevel(const LevelConfig& level) {
    const std::string& collecting = FragmentMan::getInstance()->collectingLevel;
    return !collecting.empty() && anyStar(level, [&](auto& star) { return star.levelId == collecting; });
}
bool LevelHelper::canShowFragment(const LevelConfig& level) {
    // Comes first so that the slot being collected still shows its fragment, although its star is
    // already passed by then.
    if (isFragmentCollectingLevel(level)) return true;
    return isLevelOpen(level.levelId) && hasFragment(level) && !isFragmentCollected(level);
}

Level LevelHelper::GetMaxLevelConfig(const std::string&) {
    return searchFrontier([](const Level& slot) -> Level {
        // A frontier slot with all stars won answers null, which sends the search on to the next
        // frontier.
        for (const Level& star : slot->getSubLevels())
            if (!isLevelPass(star->levelId)) return star;
        return nullptr;
    });
}
Level LevelHelper::GetMaxUnlockedLevelConfig(const std::string&) {
    // Accepts the first frontier slot whatever its stars, so unlike the search above it can return
    // a completed slot.
    return searchFrontier([](const Level& slot) { return slot; });
}
int LevelHelper::getUnlockMaxLevel(const std::string& islandId) {
    int last = GlobalConfig::firstUnlockLevelId;
    const auto slots = IslandMan::getInstance()->getTotalLevelList(islandId);
    for (size_t i = 0; i < slots.size(); ++i) {
        const bool isFrontier =
            isLevelOpen(slots[i]->levelId) && (i + 1 == slots.size() || !isLevelOpen(slots[i + 1]->levelId));
        if (!isFrontier) continue;
        const auto stars = slots[i]->getSubLevels();
        for (const Level& star : stars) {
            const bool isPassed = isLevelPass(star->levelId);
            // The first star is taken even when unpassed, later ones only once passed. With one
            // star won in slot 2 of map 5 the result is 5021, not 5022. A fully won frontier slot
            // leaves its third star in `last` and the loop looks for a later frontier.
            if (isPassed || star == stars.front()) last = Util::toId(star->levelId);
            if (!isPassed) return last;
        }
    }
    return last;
}
Level LevelHelper::GetLevelByPassType(ELevelPassType passType) {
    Level last;
    for (const std::string& island : ConfigMan::getInstance()->isLandList)
        for (const Level& slot : IslandMan::getInstance()->getTotalLevelList(island))
            for (const Level& star : slot->getSubLevels())
                if (star->levelPassType == int(passType) && !isLevelPass(star->levelId) && isLevelOpen(star->levelId))
                    last = star;
    return last;
}

bool MapHelper::isLevelOpen(const std::string& levelId) {
    const MapUpgradeData* map = progressOf(levelId);
    return map && map->isLevelOpen(levelId);
}
// Activity progress is looked up by instance instead of by map id, and neither front level nor
// round is asked.
bool MapHelper::isActivityLevelOpen(const std::string& levelId, const std::string& activityInstance) {
    const MapUpgradeData* map = storage().getActivityMapUpgradeData(activityInstance);
    return map && map->isLevelOpen(levelId);
}
int MapHelper::getLevelEnterTime(const std::string& levelId) {
    const MapUpgradeData* map = progressOf(levelId);
    return map ? map->getLevelEnterTime(levelId) : 0;
}

int MapHelper::getNewestLevel(int mapId, bool passed) {
    const MapUpgradeData* map = storage().getMapUpgradeData(engine::toText(mapId), true);
    if (!map) return 0;
    int slots = int(map->levelProgress.size());
    if (passed)
        while (slots > 0 && map->levelProgress[slots - 1] <= 0) --slots;
    // Only the first map has a level to play before it has any progress.
    if (slots == 0) return mapId == GlobalConfig::firstMapID && !passed ? mapId * 1000 + 11 : 0;
    const int stars = map->levelProgress[slots - 1];
    // With progress {3, 1} on map 5 the highest passed level is 5021 and the next one 5022. With
    // {3, 3} both answers are 5023, as there is no fourth star to add.
    return mapId * 1000 + slots * 10 + stars + (!passed && stars >= 0 && stars < 3 ? 1 : 0);
}
int MapHelper::getNextNeighborLevel(int levelId, const MapDataConfig& map) {
    // Goes through the first star, so 5021, 5022 and 5023 all lead to 5031. The result is 0 at the
    // end of the map.
    const int next = firstStar(levelId) + 10;
    return map.getLevelConfig(engine::toText(next)) ? next : 0;
}
int MapHelper::getMaxUnlockLevel(const MapDataConfig& map) {
    const auto isOpen = [](int id) { return id > 0 && LevelHelper::isLevelOpen(engine::toText(id)); };
    const int newest = getNewestLevel(map.mapId, false);
    if (newest == 0) return 0;
    // The newest level can still sit behind a round lock; then the highest passed level is the
    // answer.
    if (!isOpen(newest)) return getNewestLevel(map.mapId, true);
    const int next = getNextNeighborLevel(newest, map);
    // The next slot may be open before this one is complete: with 5021 won, 5031 can be preferred
    // to 5022.
    return isOpen(next) ? next : newest;
}
Level MapHelper::SearchMinNotFinishLevel(const MapDataConfig* map) {
    if (!map) return nullptr;
    for (const Level& level : map->levelConfigs)
        if (LevelHelper::getLevelProgress(level->levelId) != 3) return level;
    return nullptr;
}

int MapHelper::_getCurrentUpgradeLevel(const MapDataConfig& map, UpgradeType type, bool onlyUnlocked) {
    const MapUpgradeData* progress = storage().getMapUpgradeData(engine::toText(map.mapId), true);
    if (!progress) return 0;
    int sum = 0;
    for (auto& [id, bundle] : map.upgradeConfigs) {
        // The type is read from the item's level 0 config; items without one are left out of the
        // sum.
        const auto base = bundle->getConfig(0);
        if (!base || base->type != type || (onlyUnlocked && !map.isUpgradeUnlocked(id))) continue;
        sum += progress->getUpgradeLevel(engine::toText(id));
    }
    return sum;
}
int MapHelper::getCurrentFoodUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked) {
    return _getCurrentUpgradeLevel(map, UpgradeType::DISH, onlyUnlocked);
}
int MapHelper::getCurrentKitchenUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked) {
    return _getCurrentUpgradeLevel(map, UpgradeType::COOK, onlyUnlocked);
}
int MapHelper::getTotalFoodUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked) {
    return map.getTotalFoodUpgradeLevel(onlyUnlocked);
}

}
