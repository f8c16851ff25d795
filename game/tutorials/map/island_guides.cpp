#include "game/config/world_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/round_item.h"

namespace zr {

namespace {

constexpr int kMarketSlot = 4;

/// Not finished yet, and either begun or the player comes from that slot, which is won.
bool isDue(GuiderStep step, int slot) {
    const auto guider = GuiderMan::getInstance();
    if (guider->isFinished(step)) return false;
    const auto last = GameWorld::getInstance()->LastEnterLevel();
    return guider->CurrentGuid() == int(step) ||
           (last && last->displayId == slot && LevelHelper::isLevelPass(last->levelId));
}

}

/// The first restaurant opens its market.
void IslandItem::CheckUPGRADE_FOODGuid() {
    const NextStep next(this);
    if (!isDue(GuiderStep::UPGRADE_FOOD, kMarketSlot)) return next();
    const std::string mapId = engine::toText(GlobalConfig::firstMapID);
    MapmarketController::getInstance()->UnlockMap(mapId);
    if (const auto icon = GetMap(mapId)) icon->Init(icon->Data());
    // TODO: make this the step in progress and lead the player through the begin popup into the market's tutorial.
    next();
}

// TODO: each of these steps runs its tutorial when it is due.
void IslandItem::CheckChooseLevelGuid() { NextStep(this)(); }
void IslandItem::CheckOpenFragmentGuid() { NextStep(this)(); }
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
