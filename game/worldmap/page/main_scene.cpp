#include "game/worldmap/page/main_scene.h"

#include "engine/draw/screen.h"
#include "engine/ui/scroll_view.h"
#include "game/config/config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/object_pool.h"
#include "game/levelentry/market.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/page_failure.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/page/sprite_scroll_rect.h"

namespace zr {

using RQObjectPool::ObjectPoolManager;

namespace {

constexpr int kPooledFaces = 35;
constexpr const char *kLastStage = "sceneReadt_task", *kNextStep = "next step", *kLateGoods = "late goods";

bool isMarketUnlocked(const std::string& mapId) {
    const MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig(mapId);
    return market && market->isUnlock;
}

std::string textOf(const engine::Any& argument) {
    if (argument.isNone()) return "";
    return argument.isInteger() ? engine::toText(argument.get<int>())
                                : "PopWindowInfo";  // the only record that travels
}

/// What a player does by opening the box, without its gems and its show.
void unlockRoundForRobot() {
    const auto rounds = RoundsMan::getInstance();
    const auto next = rounds->getNextRoundConfig();
    if (!next || !rounds->hasEnoughFragments() || Util::toId(next->mapId) >= Config::maxMapIndex) return;
    if (next->mapId != rounds->getCurrentRoundConfig()->mapId)
        MapmarketController::getInstance()->UnlockMap(next->mapId);
    storage().setMaxUnlockRoundId(Util::toId(next->id));
    dispatch<ROUND_REFRESHED>(0);
}

}

Ref<MainScene> MainScene::current() {
    const auto world = GameWorld::getInstance();
    return world ? engine::as<MainScene>(world->currentScene) : nullptr;
}

void MainScene::fields(engine::Fields& f) {
    PBase::fields(f);
    f("_touch", _touch)("_camera", _camera)("view", view)("levelFace", levelFace);
}

// Creation

void MainScene::SuperAwake() {
    PBase::SuperAwake();
    InputManager::SetTouchEnable(false);
    BrightmoorHelper::Track(GameWorld::BMEnter, {1});
    _camera->setHalfHeight(float(GameWorld::ScreenHeight()) / 100 * 0.5f);

    const ObjectRef sample = engine::instantiate(levelFace, object());
    sample->setActive(false);
    ObjectPoolManager::getInstance()->CreatePrefabPool(GameWorld::levelPoolname, sample, kPooledFaces, true);

    const auto world = GameWorld::getInstance();
    world->currentScene = this;
    storage().initFromJson();
    if (storage().upgradeData.mapUnlockOrder.empty()) storage().upgradeData.addMapUnlock(GlobalConfig::firstMapID);
    StorageMan::getInstance()->saveUpgradeDataToLocal();
    chooseIsland();
    PiggyBankMan::getInstance()->tryToUnlock(false);

    const EnterMainSceneReason reason = world->enterMainSceneReason;
    if (reason != EnterMainSceneReason::none && reason != EnterMainSceneReason::cheat) ++world->back2MainsceneCount;
}

void MainScene::chooseIsland() {
    const auto islands = IslandMan::getInstance();
    const auto config = ConfigMan::getInstance();
    if (GameWorld::getInstance()->enterMainSceneReason != EnterMainSceneReason::islandChange)
        islands->setCurrentIslandID(islands->getLastIslandId());
    const std::string id = engine::toText(islands->getCurrentIslandID());
    _islandConfig = config->getIslandDataConfig(id);
    if (!_islandConfig) throw std::runtime_error("no table tells of the island " + id);
    config->loadIslandLevelConfigsByIslands(config->isLandList);
    _mapConfigs = islands->getMapViewConfig(id);
    _levelConfigs = islands->getTotalLevelList(id);
}

Subscriptions MainScene::listeners() {
    return {on<ISLAND_CHECK_NEXT>(this, &MainScene::onCheckNext),
            on<ISLAND_CHECK_NEXT_PAUSE>(this, &MainScene::onCheckPause),
            on<ISLAND_CHECK_NEXT_RESUME>(this, &MainScene::onCheckResume),
            on<ISLAND_CHECK_KILL>(this, &MainScene::onCheckKill),
            on<LEVEL_POPUP>(this, &MainScene::OnLevelPopUp),
            on<FIND_LATEST_FRAGMENT>(this, &MainScene::OnFindLatestFragment),
            on<FIND_SIBLING_REOPEN>(this, &MainScene::OnFIND_SIBLING_REOPEN)};
}

void MainScene::onEnable() {
    subscribe(listeners());
    OnGuidFinished->add(&DispatchLevelPopup);
}

void MainScene::onDisable() {
    unsubscribe(listeners());
    OnGuidFinished->remove(&DispatchLevelPopup);
}

// Start

void MainScene::SuperStart() {
    PBase::SuperStart();
    GameUtil::SetIsShowPopupFail(false);
    placeIsland();

    const std::string lastIsland = engine::toText(IslandMan::getInstance()->getLastIslandId());
    GameWorld::getInstance()->newestLevel = LevelHelper::GetMaxLevelConfig(lastIsland);
    if (const Level unlocked = LevelHelper::GetMaxUnlockedLevelConfig(lastIsland))
        UserDataManager::getInstance()->MaxUnlockLevelId(unlocked->levelId);
    countReturn();
    NewSpecialOfferMan::getInstance()->tryOpenOffers();

    _tasks.AddTask("island_task", [this] { return buildIsland(); });
    _tasks.AddTask(kLastStage, [this] { return waitForLoading(); });
    _tasks.StageCallback = {this, &MainScene::onStageFinished};
    _tasks.Execute(*this);
    BoostsMan::getInstance()->clearBoostInUse();
}

void MainScene::placeIsland() {
    const std::string path = "Prefabs/MainScene/" + _islandConfig->islandId + "_Island_UI";
    _isLand = GameUtil::InstantiateDump(path, view->content);
    if (!_isLand || !_isLand->get<IslandItem>()) throw std::runtime_error(path + " is missing or damaged");
    const float width = _isLand->rect()->size().x * _isLand->localScale().x;
    view->content->rect()->setWidth(width);
    _isLand->rect()->setAnchoredPosition({-0.5f * width, 0});
}

void MainScene::countReturn() {
    const auto world = GameWorld::getInstance();
    if (*s_lastGameNumber == PageNumber::P001 && isMarketUnlocked("4")) ++world->packagePopCount;
    if (world->enterMainSceneReason != EnterMainSceneReason::success || !isMarketUnlocked("1")) world->successCount = 0;
    engine::logError("GameWorld.Instance.successCount", world->successCount);
}

engine::Routine MainScene::buildIsland() {
    try {
        _levels = _isLand->find("Levels");
        _npc = _isLand->getInChildren<RewardNpc>(true);
        islandItem = _isLand->get<IslandItem>();
        islandItem->Init(_islandConfig);

        const float width = float(GameWorld::ScreenWidth()), height = float(GameWorld::ScreenHeight());
        const float scale = GameView->localScale().x;
        _touch->target = _isLand;
        _touch->limitRight = width * -0.5f / scale - 2;
        _touch->object()->setLocalScale({width / scale, height / scale, 0});

        SetNpc();
        focusFirstLevel();
    } catch (const std::exception& error) { endWithPage(*this, error); }
    co_await engine::nextFrame();
}

void MainScene::focusFirstLevel() {
    const auto world = GameWorld::getInstance();
    const auto fragments = FragmentMan::getInstance();
    if (const ObjectRef last = FindLevelGameobject(world->LastEnterLevel())) {
        const bool isComplete = fragments->getObtainIslandTotalFragmentCount(*_islandConfig) >=
                                fragments->getIslandTotalFragmentCount(*_islandConfig);
        if (isComplete && world->enterMainSceneReason == EnterMainSceneReason::islandChange)
            Move2Level(IslandMan::getInstance()->GetMaxDisplayidLevel(_islandConfig->islandId), 0);
        else
            Move2Target(last->position(), 0);
    } else if (const ObjectRef newest = FindLevelGameobject(world->newestLevel)) {
        Move2Target(newest->position(), 0);
    }
}

engine::Routine MainScene::waitForLoading() {
    if (*s_lastGameNumber == PageNumber::P000 || *s_lastGameNumber == PageNumber::P001) {
        while (*LoadingScene::IsLoading) {
            engine::logError("等待loading结束");
            co_await engine::nextFrame();
        }
    }
    if (*s_lastGameNumber == PageNumber::P001) co_return;
    for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame();  // until the island's pictures are there
    engine::destroy(std::exchange(GameWorld::getInstance()->lacunchCanvas, nullptr));
}

void MainScene::onStageFinished(const std::string& stage) {
    engine::logError(stage, " Complete");
    if (stage != kLastStage || CheckGuidTask()) return;
    // The chain depends on the activities, and after a launch it begins before the HUD's first second.
    if (const auto& hud = *CommonUI::Instance) hud->refreshActivities();
    runChain(islandItem->GetActionList());
}

bool MainScene::CheckGuidTask() {
    if (!GameMan::getInstance()->isRobot2Open()) return false;
    InputManager::SetTouchEnable(true);
    unlockRoundForRobot();
    dispatch<AUTOPLAY_ISLAND_ENTERED>();
    return true;
}

void MainScene::OnFinishLoading() {
    PBase::OnFinishLoading();
    PlayBackgroundMusic();
    if (const auto& hud = *CommonUI::Instance) hud->ListAni(true, true, 0.4f);
}

void MainScene::SuperDestroy() {
    PBase::SuperDestroy();
    if (const auto pools = ObjectPoolManager::getInstance()) pools->Clear();
}

void MainScene::PlayBackgroundMusic() { SoundManager::ExecuteEvent(_islandConfig->islandMusic); }

void MainScene::SetNpc() {
    if (!_npc) return;
    for (const BoostType boost : RewardNpc::kBoosts) {
        if (GuiderMan::getInstance()->isFinished(BoostsMan::getBootGuidStep(boost))) continue;
        if (const ObjectRef marker = _isLand->findDeep(nameOf(boost))) _npc->Init(marker, boost);
        return;
    }
    _npc->object()->setActive(false);
}

// The chain's runner

void MainScene::runChain(std::vector<ArrivalStep> steps) {
    checkArray = std::move(steps);
    currentCheckIndex = 0;
    checkFinish = false;
    if (checkArray.empty()) return;
    InputManager::SetTouchEnable(true);
    checkArray.front().run({});
}

void MainScene::showLateGoods() {
    const auto look = [this] {
        const Ref<CurrencyUi>& bar = *CurrencyUi::Instance;
        const bool isFree = isChainFinished() && InputManager::GetTouchEnable() && !GuiderMan::isScreenDark() &&
                            !PopupWindow::PopupWindowBase::getTopWindow() && !(bar && bar->hasFlights());
        if (!isFree) return;
        stopRepeating(kLateGoods);
        runChain({{kLateGoods, [island = islandItem](auto&) { island->CheckCompensate(); }},
                  {"CheckFinal", [island = islandItem](auto&) { island->CheckFinal(); }}});
    };
    repeat(kLateGoods, look, 0, 0.5);
}

bool MainScene::isChainFinished() const {
    return checkFinish || (!checkArray.empty() && currentCheckIndex + 1 >= int(checkArray.size()));
}

void MainScene::onCheckNext(const engine::Any& argument) {
    if (checkFinish || checkArray.empty()) return;  // a popup of the page's first frames must not end the chain to come
    if (checkPauseCount > 0) {
        isInChecking = true;
        return;
    }
    if (PopupWindow::PopupWindowBase::getTopWindow()) return waitForFreeMap(argument);
    stopRepeating(kNextStep);
    if (++currentCheckIndex >= int(checkArray.size())) return onCheckKill();
    const ArrivalStep& step = checkArray[size_t(currentCheckIndex)];
    engine::logError(step.name, "<color=#C65B32> args: ", textOf(argument), "</color>");
    step.run(argument);
}

/// A popup that leads to another one moves the chain on while it still stands, and some open by themselves, like the
/// choice between two saves. No step opens its own above them.
void MainScene::waitForFreeMap(const engine::Any& argument) {
    if (!isRepeating(kNextStep)) InputManager::SetTouchEnable(true);  // the steps before may have switched it off
    const auto look = [this, argument] {
        const bool isFree = !PopupWindow::PopupWindowBase::getTopWindow() && InputManager::GetTouchEnable();
        if (!isFree) return;  // what the popup gave may still fly, and would be taken for goods that nobody has seen
        stopRepeating(kNextStep);
        onCheckNext(argument);
    };
    repeat(kNextStep, look, 0, 0.02);
}

void MainScene::onCheckResume() {
    if (--checkPauseCount <= 0 && std::exchange(isInChecking, false)) onCheckNext({});
}

void MainScene::onCheckKill() {
    checkFinish = true;
    dispatch<MAINPOPFINISH>();
}

}
