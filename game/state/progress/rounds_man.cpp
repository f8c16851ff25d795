/*
 * Builds the list of rounds from the config and answers from it which round a level, map or island
 * belongs to and how many fragments it needs. The current round is a number in the save; the
 * fragments collected in it are counted from passed levels and cached, and that cached count
 * decides whether the box may open. Sums over several rounds take earlier rounds at their full
 * need and the current one at the cached count. After a level is passed, `updateFragmentCount` has
 * to run before the box and the sums can reflect it.
 */
#include "game/state/progress/rounds_man.h"

#include "game/config/auto_config_man.h"
#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

// The list keeps the order of the config rows, on which the searches for a first or last round
// depend. It is appended to and not cleared, so this is meant to run once, from `Initialize`. List
// and map share the same round objects, which lets other methods compare rounds by pointer.
void RoundsMan::reloadData() {
    for (const auto* row : AutoConfigMan::getInstance()->getRoundsConfig()) {
        const auto round = std::make_shared<RoundConfig>();
        round->unmarshal(*row);
        roundConfigMap.set(round->id, round);
        roundConfigList.push_back(round);
    }
}

int RoundsMan::getCurrentRoundId() const { return storage().maxUnlockRoundId; }
RoundsMan::Round RoundsMan::getRoundConfig(int roundId) const {
    // The fallback to the last round keeps callers supplied when the saved number has run past the
    // config; null comes back only when there are no rounds at all.
    if (const Round* round = roundConfigMap.find(engine::toText(roundId))) return *round;
    return roundConfigList.empty() ? nullptr : roundConfigList.back();
}
RoundsMan::Round RoundsMan::getNextRoundConfig() const {
    // Asks the map directly, because `getRoundConfig` would answer with the last round where no
    // next one exists.
    return roundConfigMap.get(engine::toText(getCurrentRoundId() + 1));
}
RoundsMan::Round RoundsMan::getRoundConfig(const std::string& levelId) const {
    const auto found = std::ranges::find_if(roundConfigList, [&](const Round& r) { return r->isInRound(levelId); });
    return found == roundConfigList.end() ? nullptr : *found;
}
bool RoundsMan::isLevelRoundUnlocked(const std::string& levelId) const {
    const Round round = getRoundConfig(levelId);
    return round && Util::toId(round->id) <= getCurrentRoundId();
}
int RoundsMan::getRoundLastLevel(const std::string& roundId) const {
    const Round round = roundConfigMap.get(roundId);
    return round ? Util::toId(round->getLastLevel()) : -1;
}
bool RoundsMan::isNextRoundFirstLevel(const std::string& levelId) const {
    const Round next = getNextRoundConfig();
    return next && next->isFirstLevel(levelId);
}

// Level ids of neighbouring slots lie 10 apart. A round from 1011 to 1033 gives 1011, 1021 and
// 1031; the next step, 1041, is past the end.
void RoundsMan::appendSlots(std::vector<std::string>& levels, const RoundConfig& round) const {
    const int last = Util::toId(round.getLastLevel());
    for (int level = Util::toId(round.getFirstLevel()); level < last; level += 10)
        levels.push_back(engine::toText(level));
}
std::string RoundsMan::firstLevelAfterCurrent() const {
    const Round next = getNextRoundConfig();
    return next ? next->getFirstLevel() : "";
}
// Here `round` is a position in the list, not a round id. Out of range gives an empty list,
// without the closing entry.
std::vector<std::string> RoundsMan::GetLevelByRound(int round) const {
    std::vector<std::string> levels;
    if (round < 0 || round >= int(roundConfigList.size())) return levels;
    appendSlots(levels, *roundConfigList[round]);
    levels.push_back(firstLevelAfterCurrent());
    return levels;
}
// Also takes a list position, this time inclusive. One beyond the end stops at the last round, and
// a negative one leaves just the closing entry.
std::vector<std::string> RoundsMan::GetLevelsIDByRound(int maxround) const {
    std::vector<std::string> levels;
    for (int round = 0; round <= maxround && round < int(roundConfigList.size()); ++round) {
        levels.push_back(roundConfigList[round]->getFirstLevel());
        appendSlots(levels, *roundConfigList[round]);
    }
    levels.push_back(firstLevelAfterCurrent());
    return levels;
}

// The box

bool RoundsMan::hasEnoughFragments() const {
    const Round round = getCurrentRoundConfig();
    return round && FragmentMan::getInstance()->getFragmentCount() >= round->unlockFragmentCount;
}
bool RoundsMan::isRewardBoxVisible() const {
    const int toClaim = Util::toId(storage().toClaimRoundId);
    // While nothing was claimed yet the stored id is 0, which would match the starting round 0.
    // With the box mode off it is turned into -1, so that round shows no box.
    const int shown = toClaim == 0 && !GlobalConfig::isRoundRewardBoxMode ? -1 : toClaim;
    return shown == getCurrentRoundId();
}
// Moving the id one ahead hides the box until the current round catches up: in round 4 the id goes
// from 4 to 5, and a second claim in round 4 does nothing. The event comes after the change, so
// listeners already see the new state.
void RoundsMan::claimBox() {
    if (!isRewardBoxVisible()) return;
    storage().setToClaimRoundId(engine::toText(getCurrentRoundId() + 1));
    dispatch<ROUND_BOX_CLAIMED>();
}
int RoundsMan::getDiamondSum() const {
    const Round round = getCurrentRoundConfig();
    return round ? round->getCountDiamondRoundBox() : 0;
}
bool RoundsMan::tryToUnlockFragment(const std::string& mapId, bool notFindLatest) {
    // Enough fragments give "yes" even when the box was already claimed; in that case no event is
    // sent. The mask is requested before the box opens.
    if (mapId.empty() && hasEnoughFragments()) {
        if (isRewardBoxVisible()) {
            dispatch<ADD_MASK>();
            dispatch<ROUND_BOX_OPEN>();
        }
        return true;
    }
    if (!notFindLatest) dispatch<FIND_LATEST_FRAGMENT>();
    return false;
}
void RoundsMan::runAfterUnlock() {
    const auto goOn = [] { dispatch<SHOW_RECOMMENDED_RESULT>(); };
    // The hook is taken out before it runs, so it serves one unlock, and a hook that sets a new
    // one during its run does not lose it.
    if (const auto hook = std::exchange(afterUnlock, nullptr))
        hook(goOn);
    else
        goOn();
}

// Maps and islands

int RoundsMan::GetmapStartRound(int mapId) const {
    for (const Round& round : roundConfigList)
        if (Util::toId(round->mapId) == mapId) return Util::toId(round->id);
    // 0 stands for a map without rounds.
    return 0;
}
int RoundsMan::getTotalFragmentCount(int mapId) const {
    int sum = 0;
    for (const Round& round : roundConfigList)
        if (Util::toId(round->mapId) == mapId) sum += round->unlockFragmentCount;
    return sum;
}
// With needs of 10, 12 and 8 in rounds 3, 4 and 5 of a map, and 7 fragments collected in the
// current round 4, the result is 10 + 7 = 17. Later rounds add nothing.
int RoundsMan::getObtainTotalFragmentCount(int mapId) const {
    int sum = 0;
    for (const Round& round : roundConfigList) {
        if (Util::toId(round->mapId) != mapId) continue;
        const int id = Util::toId(round->id);
        if (id < getCurrentRoundId()) sum += round->unlockFragmentCount;
        if (id == getCurrentRoundId()) sum += FragmentMan::getInstance()->getFragmentCount();
    }
    return sum;
}
int RoundsMan::getIslandNeedFragmentCount(const std::string& islandId) const {
    int sum = 0;
    for (const Round& round : roundConfigList)
        if (round->islandId == islandId) sum += round->unlockFragmentCount;
    return sum;
}
RoundsMan::Round RoundsMan::getLastConfigOfIsland(const std::string& islandId) const {
    for (const Round& round : roundConfigList | std::views::reverse) {
        if (round->islandId == islandId) return round;
        // Searching from the back, a smaller island id means the island was missed. This relies on
        // island ids not falling along the list.
        if (Util::toId(round->islandId) < Util::toId(islandId)) break;
    }
    return nullptr;
}
int RoundsMan::getFirstMapId(const std::string& islandId) const {
    const auto first = std::ranges::find(roundConfigList, islandId, &RoundConfig::islandId);
    return first == roundConfigList.end() ? -1 : Util::toId((*first)->mapId);
}
bool RoundsMan::isIslandLeveledUp(const std::string& islandId) const {
    const int map = getFirstMapId(islandId);
    return map != -1 && IslandMan::getInstance()->isMapUsable(map);
}
// The map id passed on is not empty, so this opens no box and instead sends the event that looks
// for the latest fragment.
void RoundsMan::doIslandLevelUp(const std::string& islandId) {
    const int map = getFirstMapId(islandId);
    if (map != -1) tryToUnlockFragment(engine::toText(map));
}

// Fragments

void FragmentMan::updateFragmentCount() {
    const auto rounds = RoundsMan::getInstance();
    const RoundsMan::Round round = rounds->getCurrentRoundConfig();
    if (!round) return;
    // The list of levels with a fragment is rebuilt only when the round changes; later calls just
    // test which of them are passed.
    if (rounds->getCurrentRoundId() != cacheRoundId) {
        cacheRoundId = rounds->getCurrentRoundId();
        cacheFragLevels.clear();
        const auto config = ConfigMan::getInstance();
        config->loadIslandLevelConfigsByIslands({round->islandId});
        // A map can span several rounds, so its levels are filtered down to those of the current
        // one.
        for (const auto& level : config->loadMapDataConfig(round->mapId)->levelConfigs)
            if (level->unlockFragment > 0 && rounds->getRoundConfig(level->levelId) == round)
                cacheFragLevels.push_back(level->levelId);
    }
    const auto isCollected = [&](const std::string& level) {
        return rounds->getRoundConfig(level) == round && LevelHelper::isLevelPass(level);
    };
    const int count = int(std::ranges::count_if(cacheFragLevels, isCollected));
    // The cache starts at -1, so the first count sends the event even if it is 0. After that an
    // unchanged count stays silent.
    if (std::exchange(cacheFragmentCount, count) != count) dispatch<FRAGMENT_REFRESHED>();
}

int FragmentMan::getGrandTotalFragmentCount() const {
    const auto rounds = RoundsMan::getInstance();
    int sum = cacheFragmentCount;
    for (const auto& round : rounds->roundConfigList)
        if (Util::toId(round->id) < rounds->getCurrentRoundId()) sum += round->unlockFragmentCount;
    return sum;
}
int FragmentMan::getTotalFragmentCount() const {
    const auto rounds = RoundsMan::getInstance();
    int sum = 0;
    // Unlike the grand total, this takes the current round at its full need, and it leaves out a
    // round 0.
    for (const auto& round : rounds->roundConfigList)
        if (const int id = Util::toId(round->id); id >= 1 && id <= rounds->getCurrentRoundId())
            sum += round->unlockFragmentCount;
    return sum;
}
// Adds the needs of the rounds before the map's first one: for a map that starts in round 4, those
// with ids below 4. A map without rounds starts at 0, so no round with an id from 0 up is added.
int FragmentMan::getTotalFragmentCount(int mapId) const {
    const auto rounds = RoundsMan::getInstance();
    int sum = 0;
    for (const auto& round : rounds->roundConfigList)
        if (Util::toId(round->id) < rounds->GetmapStartRound(mapId)) sum += round->unlockFragmentCount;
    return sum;
}
int FragmentMan::getIslandTotalFragmentCount(const IslandConfig& island) const {
    int sum = 0;
    for (auto& map : island.mapCommonConfigs)
        sum += RoundsMan::getInstance()->getTotalFragmentCount(Util::toId(map->mapId));
    return sum;
}
int FragmentMan::getObtainIslandTotalFragmentCount(const IslandConfig& island) const {
    int sum = 0;
    for (auto& map : island.mapCommonConfigs)
        sum += RoundsMan::getInstance()->getObtainTotalFragmentCount(Util::toId(map->mapId));
    return sum;
}
bool FragmentMan::hasCollectedAllOfIsland(int islandId) const {
    const auto rounds = RoundsMan::getInstance();
    const auto round = rounds->getCurrentRoundConfig();
    if (!round) return false;
    const int current = Util::toId(round->islandId);
    // Island ids are taken to rise with progress: a lower one is behind the player, a higher one
    // still ahead. For the current island its last round must be reached and its need met.
    if (islandId != current) return islandId < current;
    return rounds->getLastConfigOfIsland(round->islandId) == round && cacheFragmentCount == round->unlockFragmentCount;
}
// All levels of the round less the fragments still missing: with 30 levels, a need of 10 and 4
// collected, 30 + 4 - 10 = 24.
int FragmentMan::getTotalFragment() const {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    return round ? round->totalLevelCount + cacheFragmentCount - round->unlockFragmentCount : 0;
}

}
