/*
 * Rewrites the player's progress as if the road had been played up to a display number.
 * Unlock2Level() finishes the tutorial steps, opens the rounds, then walks the slots in road order
 * and lets winSlot() unlock each map and record its stars. The overload without a round works one
 * out and passes it on. Memory is changed first; the upgrade data is saved and the fragment count
 * refreshed once at the end.
 */
#include "game/devtools/cheats/cheat_system.h"
#include "game/levelentry/market.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"

namespace zr {

namespace {

using Level = std::shared_ptr<LevelConfig>;

constexpr int kLastSlotOfFirstIsland = 120;

/// The first star of each slot, in the order of the world. Activity islands are no part of the road.
std::vector<Level> slotsUpTo(int displayId) {
    const auto world = IslandMan::getInstance();
    std::vector<Level> slots;
    for (const std::string& islandId : ConfigMan::getInstance()->isLandList) {
        const auto island = world->getIslandConfig(Util::toId(islandId));
        // Ids without a config are passed over together with the activity islands, so a listed but
        // unknown island adds no slots.
        if (!island || island->activity != 0) continue;
        for (const Level& slot : world->getTotalLevelList(islandId))
            if (slot->displayId <= displayId) slots.push_back(slot);
    }
    return slots;
}

void finishLessons(int displayId) {
    using enum GuiderStep;
    const auto guider = GuiderMan::getInstance();
    for (const GuiderStep step :
         {CHOOSE_LEVEL, OPEN_FRAGMENT_1, UPGRADE_FOOD, OPEN_FRAGMENT_2, LEVEL_KEY_GET, SUPER_COOK_BOOST, PUDDING_BOOST,
          INSTANCE_COOK_BOOST, AUTO_SERVE_BOOST, DOUBLE_PROFIT_BOOST, NEW_TASK_GUIDE, BOOSTS_COMBO_DELAY_GUIDE})
        guider->SetFinish(step);
    // Display number 120 stops here; from 121 on the lessons about the second island count as
    // finished too.
    if (displayId <= kLastSlotOfFirstIsland) return;
    guider->SetFinish(ISLAND_2);
    guider->SetFinish(NEW_ISLAND_COIN);
}

/// The boxes from this round on are closed again: after a jump back, an open one would leave no way to the next round.
void enterRound(int round) {
    storage().setMaxUnlockRoundId(round);
    // Ids start at 1. For round 5, rounds 1 to 4 get the value 1, and 5 and later get 0.
    for (int id = 1; id < int(RoundsMan::getInstance()->roundConfigList.size()); ++id)
        PlayerPrefsEx::SetInt(engine::concat("round", id, "Unlock"), id < round ? 1 : 0);
}

// A progress other than kUpToTheKey is taken as it is. Otherwise the count ends with the first
// star that unlocks a fragment: if the second sublevel has it, the index is 1 and the result 2. A
// slot with a sibling reopen gets 3. No value means that the slot holds no key.
std::optional<int> starsFor(const LevelConfig& slot, int progress) {
    if (progress != CheatSystem::kUpToTheKey) return progress;
    if (LevelHelper::hasSiblingReopen(slot)) return 3;
    const auto stars = slot.getSubLevels();
    const auto key = std::ranges::find_if(stars, [](const Level& star) { return star->unlockFragment > 0; });
    if (key == stars.end()) return std::nullopt;
    return int(key - stars.begin()) + 1;
}

void winSlot(const Level& slot, int progress) {
    const auto islands = IslandMan::getInstance();
    const auto world = GameWorld::getInstance();
    const int levelId = Util::toId(slot->levelId), mapId = islands->getMapId(levelId);
    // The newest level moves forward only, so a jump back leaves it where it was. If none is set,
    // it stays unset.
    if (world->newestLevel && world->newestLevel->displayId < slot->displayId) world->newestLevel = slot;
    // Called for each slot in turn, which leaves the world at the last slot of the jump.
    world->moveTo(slot);

    storage().upgradeData.addMapUnlock(mapId);
    MapmarketController::getInstance()->UnlockMap(engine::toText(mapId));
    MapUpgradeData* record = storage().getMapUpgradeData(engine::toText(mapId), false);
    islands->checkRefreshReunlockLevel(mapId, levelId);
    // Without a star count, as for a slot with no key, the map is still unlocked but the recorded
    // progress is left alone.
    if (const auto stars = starsFor(*slot, progress)) record->SetLevelProgressValue(slot->levelId, *stars);
}

}

void CheatSystem::Unlock2Level(int displayid, int progress) {
    const auto slots = slotsUpTo(displayid);
    // The test for an empty list comes first, because back() on an empty vector is undefined.
    const auto round = slots.empty() ? nullptr : RoundsMan::getInstance()->getRoundConfig(slots.back()->levelId);
    // If the last slot belongs to round 5 and the stored round is 7, the result is 7. A slot list
    // or level without a round counts as 0, so the stored round wins.
    Unlock2Level(displayid, progress, std::max(round ? Util::toId(round->id) : 0, storage().maxUnlockRoundId));
}

void CheatSystem::Unlock2Level(int displayid, int progress, int round) {
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::none;
    finishLessons(displayid);
    MapmarketController::getInstance()->UnlockMap(engine::toText(GlobalConfig::firstMapID));
    enterRound(round);
    for (const Level& slot : slotsUpTo(displayid)) winSlot(slot, progress);
    // Saved after the loop, so one write covers all the slots.
    StorageMan::getInstance()->saveUpgradeDataToLocal();
    FragmentMan::getInstance()->updateFragmentCount();
}

}
