#include "game/config/config.h"
#include "game/config/world_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using Level = std::shared_ptr<LevelConfig>;

constexpr int kNotOpen = -1;

int progressOf(const LevelConfig& level) {
    const auto* map = storage().getMapUpgradeData(level.originMapId, true);
    return map ? map->getLevelProgressValue(level.levelId) : kNotOpen;
}

/// All its keys are collected and its last box is open.
bool isFinished(const IslandConfig& island, int islandId) {
    const auto keys = FragmentMan::getInstance();
    const auto lastRound = RoundsMan::getInstance()->getLastConfigOfIsland(engine::toText(islandId));
    return keys->getObtainIslandTotalFragmentCount(island) >= keys->getIslandTotalFragmentCount(island) && lastRound &&
           RoundItem::isBoxOpened(Util::toId(lastRound->id));
}

/// The level whose begin popup opens by itself; null for none.
Level findLevelToOpen(const IslandConfig& island, int islandId) {
    const auto world = GameWorld::getInstance();
    const Level newest = world->newestLevel, last = world->LastEnterLevel();
    if (!newest || !last || engine::findFirst<LevelBeginController>()) return nullptr;
    if (world->enterMainSceneReason == EnterMainSceneReason::upgrade) return newest;
    if (world->enterMainSceneReason != EnterMainSceneReason::success) return nullptr;

    const bool isNew = progressOf(*newest) == kNotOpen;
    if (progressOf(*last) == 1) return isNew ? newest : nullptr;
    if (isFinished(island, islandId))
        if (const Level left = IslandMan::getInstance()->SearchNotFinishLevel(islandId, Util::toId(last->originMapId)))
            return left;
    return isNew && newest->displayId > last->displayId + 1 ? newest : nullptr;
}

}

/// Makes up for a map whose box was opened just before the game was closed, or before the map came with an update.
void IslandItem::CheackUnlockNewMap() {
    const NextStep next(this);
    const auto rounds = RoundsMan::getInstance();
    const auto current = rounds->getCurrentRoundConfig(), following = rounds->getNextRoundConfig();
    if (!current || !following || !RoundItem::isBoxOpened(Util::toId(current->id))) return next();
    const std::string& mapId = following->mapId;
    const bool isHere = following->islandId == current->islandId && Util::toId(following->islandId) == currentIndex;
    if (!isHere || mapId == current->mapId || Util::toId(mapId) >= Config::maxMapIndex) return next();

    storage().setMaxUnlockRoundId(Util::toId(following->id));
    storage().upgradeData.addMapUnlock(Util::toId(mapId));
    const auto markets = MapmarketController::getInstance();
    markets->UnlockMap(mapId);
    if (MapMarketConfig* market = markets->IslandMarket.GetConfig(mapId)) market->GiveReward();
    dispatch<ROUND_REFRESHED>(Util::toId(mapId));
    engine::delay(2, this, [] { (*MainScene::OnGuidFinished)(); });
    next();
}

void IslandItem::CheckLevelPopUp() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const Level target = findLevelToOpen(*config, currentIndex);
    // Played from here, a level of another island would pay its coins to this one.
    if (!target || IslandMan::getInstance()->getIslandId(Util::toId(target->levelId)) != currentIndex) return next();

    next.end();
    const auto open = [target] {
        InputManager::SetTouchEnable(true);
        MainScene::OpenLevelStartView(target, true);
    };
    const auto slot = GetLevel(target);
    if (!slot) return open();
    MainScene::current()->Move2Target(slot->object()->position(), 0.1f, open);
}

void IslandItem::CheckLevelPopUp2() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto world = GameWorld::getInstance();
    const bool hasWon = *PBase::s_lastGameNumber == PageNumber::P001 && world->LastEnterLevel() &&
                        world->enterMainSceneReason == EnterMainSceneReason::success;
    const auto rounds = RoundsMan::getInstance();
    const auto round = GetRound(rounds->getCurrentRoundId());
    if (!hasWon || rounds->getCurrentRoundId() <= 1 || !round || !round->IsAllPassOne()) return next();
    if (FragmentMan::getInstance()->getFragmentCount() >= rounds->getCurrentRoundConfig()->unlockFragmentCount)
        return next();
    next.end();
    dispatch<FIND_LATEST_FRAGMENT>(true);
}

void IslandItem::CheckLevelPopUpForIslandChange() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto world = GameWorld::getInstance();
    if (world->enterMainSceneReason != EnterMainSceneReason::islandChangeForPopLevel ||
        world->changeIslandPopLevelid.empty())
        return next();
    const Level level = IslandMan::getInstance()->getLevelConfig(Util::toId(world->changeIslandPopLevelid));
    if (!level) return next();
    next.end();
    world->changeIslandPopLevelid.clear();
    MainScene::current()->Move2Level(level, 0.4f, [level] { MainScene::OpenLevelStartView(level, false); });
}

void IslandItem::CheckFinal() {
    InputManager::SetTouchEnable(true);
    if (isClosed()) CheackUnlockFirstMap();  // some lists lack it, and a closed island has nothing to play
}

}
