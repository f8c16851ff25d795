#include "game/config/world.h"
#include "game/foundation/input/input_manager.h"
#include "game/state/progress/rounds_man.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/round_item.h"

namespace zr {

// TODO: each of these steps runs its tutorial when it is due.
void IslandItem::CheckChooseLevelGuid() { NextStep(this)(); }
void IslandItem::CheckOpenFragmentGuid() { NextStep(this)(); }
void IslandItem::CheckUPGRADE_FOODGuid() { NextStep(this)(); }
void IslandItem::CheckOPEN_FRAGMENT_2Guid() { NextStep(this)(); }
void IslandItem::CheckLEVEL_KEY_GETGuid() { NextStep(this)(); }
void IslandItem::CheckBoostGuid() { NextStep(this)(); }
void IslandItem::CheckDailyTaskGuid() { NextStep(this)(); }
void IslandItem::CheckNextIslandGuid() { NextStep(this)(); }
void IslandItem::CheackUnlockFirstMap() { NextStep(this)(); }

// TODO: point at the arrow to the next island.
void IslandItem::GuidNextIsland() { InputManager::SetTouchEnable(true); }

/// A finger on the box, once it can be opened.
void IslandItem::CheckFragmentGuid() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto rounds = RoundsMan::getInstance();
    const auto round = GetRound(rounds->getCurrentRoundId());
    const auto box = round && round->fragmentItem ? round->fragmentItem->levelView : nullptr;
    if (box && rounds->getCurrentRoundId() > 1 &&
        FragmentMan::getInstance()->getFragmentCount() >= rounds->getCurrentRoundConfig()->unlockFragmentCount)
        box->SetGuidFiner(true);
    next.after(0.5);
}

}
