/*
 * Prepares a level's page in three stages. SuperAwake() loads the island's configs, settles the
 * level id, then builds the kitchen and an inactive top bar and hands their parts to `map`.
 * SuperStart() asks GameMan to start the level and, if that succeeds, pauses the timer and sets up
 * the bar. OnFinishLoading() gives touch back and enters the state machine. `isStartLevelSuccess`
 * carries the result from the second stage to the third, and SuperDestroy() leaves the level.
 */
#include "game/level/page/cooking_scene.h"

#include "game/config/config.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/zr_area_tool_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

/// All that may appear while the level runs, so that no frame of it waits for a file.
void preloadLevel(const std::string& kitchenMapId, const ObjectRef& page) {
    KitchenArt::preload(kitchenMapId, page);
    for (const char* path :
         {"Prefabs/Customer.prefab", "Prefabs/Customers/", "Prefabs/combo_show.prefab", "Prefabs/PuddingShow.prefab",
          "Prefabs/PopupWindows/PopupBillWin", "level_ui/boost_icon/", "Particles/Partical_Prefab/newcooking/",
          "Particles/Partical_Prefab/Common/add_get.prefab"})
        KitchenArt::preloadTemplates(path, page);
    KitchenArt::preloadAtlas("UI/uioutput/common2/ui/common/icon.dyn", page);
    AchievementMan::getInstance()->Startup();
}

constexpr float kExitBeyondEdge = 1.5f;  // world units: a customer who stands there is out of sight

void bindDeveloperButton(const ObjectRef& button, Callback action) {
    if (!button) return;
    button->setActive(*Config::s_isOpenCheatSystem);
    // Clears earlier handlers before the new one is added, so a press does not run the action
    // twice.
    GameUtil::ClearClick(button);
    auto onClick = [action = std::move(action)](const ObjectRef& pressed, engine::PointerEvent&) {
        // Both developer buttons ask with the same key.
        if (!GameUtil::CanClick("Level_Fast_pass", 10)) return;
        GameUtil::playCCQAction(pressed);
        SoundManager::ExecuteEvent("Common_Button");
        action();
    };
    GameUtil::AddClickEvent(button, onClick, true, "");
}

}

void CookingScene::fields(engine::Fields& f) {
    PBase::fields(f);
    f("_islandId", _islandId)("levelId", levelId)("map", map, engine::Required)("title", title);
}

// Building the kitchen

void CookingScene::SuperAwake() {
    PBase::SuperAwake();
    // Touch stays off while the page is built; OnFinishLoading() switches it on again.
    SetSceneTouchEnable(false);
    loadIsland();
    dispatch<BACKGAME_ENBALE_EVENT>(false);
    GameMan::getInstance()->IsSceneFinishedLoad(false);
    // Needs the configs from loadIsland(), and must precede the lookup below, which uses the
    // `levelId` it may replace.
    chooseLevel();
    const auto level = IslandMan::getInstance()->getLevelConfig(Util::toId(levelId));
    // Without a config there is neither a kitchen nor a top bar, so `_gameStatusController` stays
    // null. SuperStart() touches it only after the level has started.
    if (!level) return;  // the start refuses it

    placeKitchen(*level);
    BonusLevelMan::getInstance()->loadLocalConfig();
    const auto world = GameWorld::getInstance();
    // Fills the entry when nothing was entered before, and leaves a level that the player did
    // enter as it is.
    if (!world->LastEnterLevel()) world->LastEnterLevel(level);
    placeTopBar(*level);
    storage().initMapTryTimes(Util::toId(mapId));
    showDeveloperAids(*level);
}

void CookingScene::loadIsland() {
    const auto config = ConfigMan::getInstance();
    const std::string island = engine::toText(IslandMan::getInstance()->getCurrentIslandID());
    // An island already in the list is not added again; the loading below takes the whole list.
    if (!std::ranges::count(config->isLandList, island)) config->isLandList.push_back(island);
    storage().initFromJson();
    config->loadIslandLevelConfigsByIslands(config->isLandList);
}

void CookingScene::chooseLevel() {
    const auto entered = GameWorld::getInstance()->LastEnterLevel();
    // The entered level wins over the page's own, unless the page was opened by itself or the
    // entry has no id. In those cases `levelId` keeps its field value.
    if (entered && !entered->levelId.empty() && !*s_isLanunchEditorLevelId) levelId = entered->levelId;
    GameMan::getInstance()->levelId = Util::toId(levelId);
    mapId = engine::toText(Util::convertToMapId(levelId));
}

void CookingScene::placeKitchen(const LevelConfig& level) {
    const std::string& kitchen = level.mapId;
    const std::string island = ConfigMan::getInstance()->mapIslandMap.get(kitchen);
    // `mapId` comes from the level id and `kitchen` from the config. They differ when a kitchen is
    // borrowed, and both maps need a record.
    for (const std::string& id : {mapId, kitchen}) storage().getMapUpgradeData(id, false);  // creates a missing record
    ZRAreaToolMan::getInstance()->loadFromJson(island, kitchen);
    preloadLevel(kitchen, object());
    // The instance must stand under `GameView` before the searches below, which look for its parts
    // by name.
    GameUtil::InstantiateDump(
        engine::concat(PathConst::COOKING_DIR, "/island", island, "/map", kitchen, "/map_", kitchen, ".prefab"),
        GameView);

    map->EffectLayer = GameView->findDeep("EffectLayer");
    // The order of the list follows the names: CustomerRef01 lands at index 0 and CustomerRef04 at
    // index 3.
    for (int spot = 1; spot <= 4; ++spot)
        map->_customerRefList.push_back(GameView->findDeep(engine::concat("CustomerRef0", spot)));
    for (const char* exit : {"CustomerOutRef01", "CustomerOutRef02"})
        map->_customerOutRefList.push_back(GameView->findDeep(exit));
    map->_customerParent = GameView->findDeep("CustomerParent");
}

void CookingScene::placeTopBar(const LevelConfig& level) {
    // The bar with a place for the fail rule is used when the type is above 0.
    const char* path = level.levelFailType > 0 ? "Prefabs/CookingTopbar.prefab" : "Prefabs/CookingTopbar2.prefab";
    const ObjectRef bar = GameUtil::InstantiateDump(path, GameUI);
    // Hidden until SuperStart() knows that the level runs; a refused start never shows it.
    bar->setActive(false);
    map->_gameStatusController = _gameStatusController = bar->get<CookingTaskController>();
}

void CookingScene::showDeveloperAids(const LevelConfig& level) {
    if (title) {
        title->object()->setActive(*Config::s_isOpenCheatSystem);
        title->setText(levelId + "," + IslandMan::getInstance()->getLevelFullDisplayName(&level));
    }
    bindDeveloperButton(GameUI->findDeep("Pass"), [this] { map->TestPass(); });
    bindDeveloperButton(GameUI->findDeep("Fail"), [this] { map->TestFail(); });
}

void CookingScene::RefreshCutomerOutPosition() {
    if (const auto layer = GameView->findDeep("CustomerParent"); layer && GameUtil::IsIpad())
        layer->setLocalPosition({-0.3f, 0});
    auto putBeyond = [&](const char* exitName, const char* edgeName, float offset) {
        const ObjectRef exit = GameView->findDeep(exitName), edge = GameUI->findDeep(edgeName);
        // Only x changes, so the exit keeps its height and depth. With edges at -6 and 6 the exits
        // stand at -7.5 and 7.5.
        if (exit && edge) exit->setPosition({edge->position().x + offset, exit->position().y, exit->position().z});
    };
    putBeyond("CustomerOutRef01", "Screen_Left_CustomerOut", -kExitBeyondEdge);
    putBeyond("CustomerOutRef02", "Screen_Right_CustomerOut", kExitBeyondEdge);
}

// The level

void CookingScene::SuperStart() {
    PBase::SuperStart();
    RefreshCutomerOutPosition();
    const auto game = GameMan::getInstance();
    isStartLevelSuccess = game->startLevel(levelId, map);
    // On a refusal the timer is not paused and the bar stays hidden, while the page itself still
    // finishes loading.
    if (!isStartLevelSuccess) return;
    Timer::getInstance()->pause();  // until the target has been shown
    _gameStatusController->object()->setActive(true);
    _gameStatusController->init(game->fsm->getLevelConfig(), game->fsm->levelDataMan.get(), game->fsm);
}

void CookingScene::OnFinishLoading() {
    PBase::OnFinishLoading();
    InputManager::SetTouchEnable(true);
    SetSceneTouchEnable(true);
    GameMan::getInstance()->IsSceneFinishedLoad(true);
    // The state machine is entered here and not in SuperStart(), so that play does not begin
    // behind the loading screen.
    if (isStartLevelSuccess)
        map->fsm->onEnter();
    else
        dispatch<BACKGAME_ENBALE_EVENT>(true);  // for the energy popup: there is no level to switch it on
    // Played before the subscription below, so a LEVEL_BEGIN sent while entering the state machine
    // would not start the tune twice.
    PlayBackgroundMusic();
    // From now on a level that begins is a new try, after the tune of the lost one.
    subscribe({on<LEVEL_BEGIN>(this, &CookingScene::PlayBackgroundMusic)});
}

void CookingScene::PlayBackgroundMusic() {
    // For island 1 and map "50" the key is "island1:50". The map is the level's own, so a borrowed
    // kitchen does not change the tune. Without a row the music is left alone.
    const std::string key = engine::concat("island", IslandMan::getInstance()->getCurrentIslandID(), ":", mapId);
    if (const auto* row = MapCommonConfigTemplateByte::Tem({key})) SoundManager::ExecuteEvent(row->mapMusic);
}

void CookingScene::SuperDestroy() {
    PBase::SuperDestroy();
    // The manager may already be gone when the whole game shuts down.
    if (const auto game = GameMan::getInstance()) game->exitLevel();
}

}
