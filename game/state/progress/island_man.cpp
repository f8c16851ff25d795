#include "game/state/progress/island_man.h"

#include "game/activities/activity_man.h"
#include "game/activities/milestone/milestone_activity.h"
#include "game/config/auto_config_man.h"
#include "game/config/config.h"
#include "game/config/map_data_config.h"
#include "game/foundation/util/game_util.h"
#include "game/level/difficulty/player_man.h"
#include "game/shell/loading_scene.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
using Level = std::shared_ptr<LevelConfig>;

bool isToPlay(const Level& level) {
    return level && !LevelHelper::isLevelPass(level->levelId) && LevelHelper::isLevelOpen(level->levelId);
}
}

void IslandMan::Initialize() {
    initIslandConfigs();
    initMapViewConfig();
}
void IslandMan::initIslandConfigs() { ConfigMan::getInstance()->_Initialize(); }
void IslandMan::initMapViewConfig() {
    for (auto& map : AutoConfigMan::getInstance()->mapConfig) mapViewConfig[map->islandId].push_back(map);
}

std::shared_ptr<IslandConfig> IslandMan::getIslandConfig(int islandId) const {
    return islandConfigMap().get(engine::toText(islandId));
}
std::shared_ptr<IslandConfig> IslandMan::getCurrentIslandConfig() const {
    return getIslandConfig(getCurrentIslandID());
}
std::shared_ptr<IslandConfig> IslandMan::getIslandConfigByMapId(const std::string& mapId) const {
    for (auto& [id, island] : islandConfigMap())
        if (island->hasMapId(mapId)) return island;
    return nullptr;
}
std::shared_ptr<MapDataConfig> IslandMan::getMapInfo(const std::string& mapId) const {
    return mapDataConfigMap().get(mapId);
}
std::shared_ptr<MapCommonConfig> IslandMan::getMapConfig(const std::string& mapId) const {
    return mapConfig().get(mapId);
}
Level IslandMan::getLevelConfig(int levelId) const {
    const auto map = getMapInfo(engine::toText(getMapId(levelId)));
    return map ? map->getLevelConfig(engine::toText(levelId)) : nullptr;
}
int IslandMan::getMapId(int levelId) const { return levelId <= 0 ? GlobalConfig::firstMapID : levelId / 1000; }
int IslandMan::getIslandId(int levelId) const {
    const std::string* island = mapIsland().find(engine::toText(getMapId(levelId)));
    return island ? Util::toId(*island) : GlobalConfig::firstIslandId;
}
std::vector<Level> IslandMan::getTotalLevelList(const std::string& islandId) const {
    const auto activity = ActivityMan::getInstance()->getActivityByIsland(islandId);
    if (const auto milestones = std::dynamic_pointer_cast<MilestoneActivity>(activity))
        return milestones->getAllLevelCfgsInIsland();
    return levelsMap().get(islandId);
}
Level IslandMan::GetMaxDisplayidLevel(const std::string& islandId) const {
    const auto levels = getTotalLevelList(islandId);
    return levels.empty() ? nullptr : levels.back();
}
void IslandMan::refreshMapViewConfigOfActivityIsland(const std::string& islandId) {
    const auto island = islandConfigMap().get(islandId);
    if (!island || island->activity == 0) return;
    if (const auto activity = ActivityMan::getInstance()->getActivityByIsland(islandId))
        if (auto own = activity->mapViewConfigs(); !own.empty()) mapViewConfig[islandId] = own;
}
std::vector<std::shared_ptr<MapConfig>> IslandMan::getMapViewConfig(const std::string& islandId) {
    refreshMapViewConfigOfActivityIsland(islandId);
    return mapViewConfig.get(islandId);
}
int IslandMan::getTotalLevelCount(int islandId) const {
    const std::string id = engine::toText(islandId);
    ConfigMan::getInstance()->loadIslandLevelConfigsByIslands({id});
    size_t count = 0;
    for (const Level& slot : levelsMap().get(id)) count += slot->getSubLevels().size();
    return int(count);
}
int IslandMan::getPassedCount(int islandId) const {
    int count = 0;
    for (auto& map : islandMap().get(engine::toText(islandId)))
        if (const auto* progress = storage().getMapUpgradeData(map->mapId, true)) count += progress->getPassedCount();
    return count;
}
bool IslandMan::isLevelReopen(const std::string& levelId) const { return LevelHelper::isLevelReopen(levelId); }

// Where the player is

void IslandMan::clear() { currentIslandId = GlobalConfig::firstIslandId; }
int IslandMan::getCurrentIslandID() const {
    return currentIslandId > 0 ? currentIslandId : GlobalConfig::firstIslandId;
}
void IslandMan::setCurrentIslandID(int islandId) {
    currentIslandId = islandId;
    const auto island = getIslandConfig(islandId);
    if (!island || island->activity == 0) PlayerPrefsEx::SetInt(getLastIslandIdKey(), islandId);
}
int IslandMan::getLastIslandId() const {
    const int last = std::max(PlayerPrefsEx::GetInt(getLastIslandIdKey()), 1);
    const auto island = getIslandConfig(last);  // none: a newer version has stored one that is still to come here
    return island && island->activity == 0 ? last : getMaxIslandId();
}
int IslandMan::getMaxIslandId() const {
    const auto& order = storage().upgradeData.mapUnlockOrder;
    const std::string* island = order.empty() ? nullptr : mapIsland().find(engine::toText(order.back()));
    return island ? Util::toId(*island) : GlobalConfig::firstIslandId;
}
int IslandMan::getHighestMapId() const {
    const auto& order = storage().upgradeData.mapUnlockOrder;
    return order.empty() ? GlobalConfig::firstMapID : order.back();
}
bool IslandMan::isMapUsable(int mapId) const {
    const auto& order = storage().upgradeData.mapUnlockOrder;
    return std::ranges::find(order, mapId) != order.end();
}
void IslandMan::setMapUsable(int mapId, bool usable, int lastMapId) {
    if (!usable || isMapUsable(mapId)) return;
    storage().updateMapUnlockOrderForUpgradeData(engine::toText(mapId));
    storage().finishMapTryTimes(lastMapId);
    storage().initMapTryTimes(mapId);
    PlayerMan::getInstance()->refreshMap();
}
bool IslandMan::getAlreadyShowUnlockIslandAni(int islandId) const {
    const auto shown = engine::split(PlayerPrefsEx::GetString("islandUnlockAni"), "#");
    return std::ranges::find(shown, engine::toText(islandId)) != shown.end();
}
void IslandMan::Move2OtherIsland(int index, EnterMainSceneReason reason, const std::string& popLevelid) {
    getInstance()->setCurrentIslandID(index);
    const auto world = GameWorld::getInstance();
    world->enterMainSceneReason = reason;
    if (!popLevelid.empty()) world->changeIslandPopLevelid = popLevelid;
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
}

// Names of a level

std::string IslandMan::getDisplayId(const std::string& levelId, bool noSubLevel) const {
    const Level level = getLevelConfig(Util::toId(levelId));
    if (!level) return "0";
    const std::string slot = engine::toText(level->displayId);
    return noSubLevel ? slot : engine::concat(slot, "-", LevelHelper::levelIdToSubIndex(levelId));
}
std::string IslandMan::getLevelShortDisplayName(const LevelConfig* level) const {
    if (!level) return "";
    const auto activity = ActivityMan::getInstance()->getActivityByLevelId(level->levelId);
    const std::string own = activity ? activity->getLevelShortDisplayName(*level) : "";
    return own.empty() ? engine::toText(level->displayId) : own;
}
std::string IslandMan::getLevelFullDisplayName(const LevelConfig* level) const {
    if (!level) return "";
    const std::string prefix = GameUtil::GetLocalText("UI_levelstart_level_empty");
    if (const auto activity = ActivityMan::getInstance()->getActivityByLevelId(level->levelId))
        if (std::string own = activity->getLevelFullDisplayName(*level); !own.empty())
            return activity->havePrefixForLevelPanel() ? prefix + own : own;
    return engine::concat(prefix, " ", level->displayId, "-", LevelHelper::levelIdToSubIndex(level->levelId));
}

// The order of the world

int IslandMan::compareMapsOfIsland(const std::string& mapId1, const std::string& mapId2) const {
    if (mapId1 == mapId2) return 0;
    const auto map1 = getMapConfig(mapId1), map2 = getMapConfig(mapId2);
    return map1 && map2 ? map1->priority - map2->priority : 1;
}
int IslandMan::compareLevel(const std::string& level1Id, const std::string& level2Id) const {
    const auto idOf = [](const std::string& id) {
        return id.empty() ? GlobalConfig::firstUnlockLevelId : Util::toId(id);
    };
    const int level1 = idOf(level1Id), level2 = idOf(level2Id);
    if (getIslandId(level1) != getIslandId(level2)) return getIslandId(level1) - getIslandId(level2);
    if (getMapId(level1) == getMapId(level2)) return level1 - level2;
    return compareMapsOfIsland(engine::toText(getMapId(level1)), engine::toText(getMapId(level2)));
}
int IslandMan::compareMap(int mapId1, int mapId2) const {
    const auto known = [](int id) { return engine::toText(id <= 0 ? GlobalConfig::firstMapID : id); };
    const auto islandOf = [&](const std::string& mapId) {
        const std::string* island = mapIsland().find(mapId);
        return island ? Util::toId(*island) : GlobalConfig::firstIslandId;
    };
    const std::string map1 = known(mapId1), map2 = known(mapId2);
    const int islands = islandOf(map1) - islandOf(map2);
    return islands == 0 ? compareMapsOfIsland(map1, map2) : islands;
}

// What to play

IslandMan::Recommendation IslandMan::getRecommendedResult(const MapDataConfig& map, bool ignoreIslandAndRound,
                                                          bool ignoreOptionalLevel, bool /*showChefChallenge*/,
                                                          bool isAutoPop, bool IsPink, bool IsNormalLevel) const {
    const auto levelOf = [&](int id) { return map.getLevelConfig(engine::toText(id)); };
    const auto firstStar = [](int slot) { return slot * 10 + 1; };

    if (map.star1LevelConfigs.empty()) return {};
    const Level& first = map.star1LevelConfigs.front();
    if (!LevelHelper::isLevelOpen(first->levelId)) return {first, ""};
    const int authored = AutoConfigMan::getInstance()->getRecommendedLevel(MapHelper::getNewestLevel(map.mapId, true));
    if (authored != -1) return {levelOf(authored), ""};

    const auto rounds = RoundsMan::getInstance();
    const auto round = rounds->getCurrentRoundConfig();
    if (!round) return {getPassedIslandRecommendedResult(map), ""};
    const int from = Util::toId(round->getFirstLevel()), to = Util::toId(round->getLastLevel());

    // A slot that was never won comes first, then one whose fragment is missing.
    for (int slot = from / 10; slot <= to / 10; ++slot) {
        const std::string id = engine::toText(firstStar(slot));
        if (LevelHelper::isLevelPass(id) || !LevelHelper::isLevelOpen(id)) continue;
        const int last = Util::toId(GameMan::getInstance()->lastLevelId);
        if (isAutoPop && last % 10 != 1 && last >= from && last <= to) return {};
        if (const Level level = map.getLevelConfig(id)) return {level, ""};
    }
    for (int slot = from / 10; slot <= to / 10; ++slot) {
        const Level level = levelOf(firstStar(slot));
        if (!level || !LevelHelper::needFetchFragment(*level)) continue;
        for (int star = 0; star < 3; ++star)
            if (const Level open = levelOf(firstStar(slot) + star); isToPlay(open)) return {open, ""};
    }

    RoundsMan::Round next;
    if (!ignoreIslandAndRound) {
        next = rounds->getRoundConfig(rounds->getCurrentRoundId() + 1);
        const bool isClosed = !LevelHelper::isLevelOpen(next->getFirstLevel());
        if (isClosed && rounds->isRewardBoxVisible()) return {nullptr, "new-round"};
        if (isClosed && next->islandId != round->islandId && Util::toId(next->mapId) < Config::maxMapIndex)
            return {nullptr, "new-world"};
    }
    if (ignoreOptionalLevel) return {};
    if (IsNormalLevel && (!next || next->islandId != round->islandId)) {
        for (const Level& level : map.levelConfigs | std::views::reverse) {
            const int id = Util::toId(level->levelId);
            if (isToPlay(level) && (!is3StarLevel(id) || LevelHelper::isLevelPass(engine::toText(id - 1))))
                return {level, ""};
        }
    }
    if (IsPink)
        for (const std::string& replay : storage().reunlockLevelIds)
            if (Util::convertToMapId(replay) == map.mapId) return {map.getLevelConfig(replay), ""};
    return {};
}

IslandMan::Recommendation IslandMan::getRecommendedResult(const MapDataConfig& map, const LevelSearch& search) const {
    const auto find = [&](bool isNormalLevel) {
        return getRecommendedResult(map, search.ignoreIslandAndRound, search.ignoreOptionalLevel,
                                    search.showChefChallenge, /*isAutoPop=*/false, search.IsPink, isNormalLevel);
    };
    const Recommendation next = find(search.IsNormalLevel);
    const bool isNothingLeft = !next.level && next.tag.empty() && !search.ignoreIslandAndRound;
    return isNothingLeft ? find(true) : next;
}

Level IslandMan::getPassedIslandRecommendedResult(const MapDataConfig& map) const {
    const auto found = std::ranges::find_if(map.levelConfigs, isToPlay);
    return found == map.levelConfigs.end() ? nullptr : *found;
}

Level IslandMan::SearchNotFinishLevel(int island, int startMap) const {
    const auto config = getIslandConfig(island);
    if (!config) return nullptr;
    const auto& maps = config->mapCommonConfigs;
    const auto start = std::ranges::find(maps, engine::toText(startMap), &MapCommonConfig::mapId);
    for (const auto& range :
         {std::ranges::subrange(start, maps.end()), std::ranges::subrange(maps.begin(), maps.end())})
        for (const auto& map : range)
            if (Level level = MapHelper::SearchMinNotFinishLevel(getMapInfo(map->mapId).get())) return level;
    return nullptr;
}

std::string IslandMan::getHighestLevelId(bool passed) const {
    int highest = GlobalConfig::firstUnlockLevelId;
    for (auto& [id, maps] : islandMap())
        for (auto& map : maps)
            if (const int newest = map->activity ? 0 : MapHelper::getNewestLevel(Util::toId(map->mapId), passed);
                newest > 0)
                highest = newest;
    return engine::toText(highest);
}

int IslandMan::getNextLevelId(int levelId) const {
    const bool skipsStars =
        GameMan::getInstance()->isRobot2Open() && PlayerPrefsEx::GetInt("IsAutoPlayLevelOneByOne", 1) == 0;
    const int next = is3StarLevel(levelId) || skipsStars ? levelId / 10 * 10 + 11 : levelId + 1;
    if (getLevelConfig(next)) return next;
    const auto& order = mapIdOrders();
    auto map = std::ranges::find(order, engine::toText(getMapId(levelId)));
    if (map == order.end() || ++map == order.end()) return -1;
    const int first = Util::toId(*map) * 1000 + 11;
    return getLevelConfig(first) ? first : -1;
}

bool IslandMan::isAllFragLevelsCompleted() {
    const auto& rounds = RoundsMan::getInstance()->roundConfigList;
    if (fragmentCountOfLastRound == -1 && !rounds.empty())
        fragmentCountOfLastRound = rounds.back()->unlockFragmentCount;
    const auto levels = levelsMap().get(engine::toText(ConfigMan::getInstance()->maxIslandId));
    return !levels.empty() && LevelHelper::isLevelPass(levels.back()->levelId) &&
           FragmentMan::getInstance()->getFragmentCount() >= fragmentCountOfLastRound;
}

// Replays

void IslandMan::checkRefreshReunlockLevel(int mapId, int excludeLevelId) {
    if (mapId != GlobalConfig::firstMapID) refreshReunlockLevel(mapId, excludeLevelId);
}
void IslandMan::refreshReunlockLevel(int mapId, int excludeLevelId) {
    std::vector<std::string> replays = storage().reunlockLevelIds;
    const auto isHere = [&](const std::string& id) { return Util::convertToMapId(id) == mapId; };
    if (std::ranges::any_of(replays, isHere)) return;
    const MapUpgradeData* progress = storage().upgradeData.mapUpgradeData.find(engine::toText(mapId));
    const auto map = getMapConfig(engine::toText(mapId));
    if (!progress || (map && map->activity)) return;

    std::vector<int> candidates;
    int completed = 0;
    for (int slot = 0; slot < int(progress->levelProgress.size()); ++slot) {
        if (progress->levelProgress[slot] != 3) continue;
        ++completed;
        const int level = mapId * 1000 + slot * 10 + 13;
        if (level != excludeLevelId) candidates.push_back(level);
    }
    if (completed > 1 && !candidates.empty())
        replays.push_back(engine::toText(candidates[engine::random().range(0, int(candidates.size()))]));
    if (!replays.empty()) storage().setReunlockLevel(replays, 0);
}
bool IslandMan::finishReunlockLevel(const std::string& levelId) {
    std::vector<std::string> replays = storage().reunlockLevelIds;
    const auto found = std::ranges::find(replays, levelId);
    if (found == replays.end()) return false;
    replays.erase(found);
    storage().setReunlockLevel(replays, 0);
    return true;
}

}
