// The main page brings levels into view and opens them.
#include "engine/ui/scroll_view.h"
#include "game/config/map_data_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/util.h"
#include "game/ui/dialogs/three_star_tip.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

using PopupWindow::PopupWindowBase;

namespace {

int islandOfMap(const std::string& mapId) {
    int found = 1;
    for (const auto& [island, maps] : IslandMan::getInstance()->islandMap())
        if (std::ranges::count(maps, mapId, &MapCommonConfig::mapId)) found = Util::toId(island);
    return found;
}

/// The begin popup of the slot's next star, or the tip of a slot that has none left. Null when neither opens.
Ref<PopupWindowBase> openPopupOf(const MainScene::Level& level, bool isAuto, bool restart) {
    if (!level || (!LevelHelper::isLevelOpen(level->levelId) && !LevelHelper::hasSiblingReopen(*level))) return nullptr;
    if (const auto nearest = LevelHelper::getNearestLevelInfo(*level)) {
        const auto popup = LevelBeginController::createAndPop(engine::find("PopupUI"), isAuto);
        if (popup) popup->initWithLevelConfig(nearest, 0, level->getMapDataConfig(), restart);
        return popup;
    }
    if (!LevelHelper::canShowFind3StarTips(level->levelId) || engine::findFirst<ThreeStarLevelTipUIView>())
        return nullptr;
    const auto tip = PopupWindow::PopupWindowFactory::Create<ThreeStarLevelTipUIView>();
    if (!tip) return nullptr;
    tip->data(level);
    tip->leadsOn = MainScene::current() && MainScene::current()->levelToReplay();
    tip->Show();
    return tip;
}

bool isBoxDue() {
    const auto rounds = RoundsMan::getInstance();
    const auto next = rounds->getRoundConfig(rounds->getCurrentRoundId() + 1);
    return next && !LevelHelper::isLevelOpen(next->getFirstLevel()) && rounds->isRewardBoxVisible();
}

}

void MainScene::Move2Target(engine::Vec3 worldPos, float time, Callback callback) {
    const ObjectRef content = view->content;
    const float x = content->toLocal(worldPos).x;
    const float half = content->rect()->size().x * 0.5f - float(GameWorld::ScreenWidth() / 2);
    const float target = x > half ? -half : std::min(-x, half);
    if (time != 0) {
        engine::moveLocalXTo(content, target, time).onComplete(std::move(callback));
        return;
    }
    content->setLocalPosition({target, 0, 0});
    if (callback) callback();
}

void MainScene::Move2Level(const Level& level, float time, Callback callback) {
    if (!_touch || !level) return;
    if (const ObjectRef slot = FindLevelGameobject(level))
        return Move2Target(slot->position(), time, std::move(callback));
    const int island = islandOfMap(level->mapId);
    if (island != IslandMan::getInstance()->getCurrentIslandID())
        IslandMan::Move2OtherIsland(island, EnterMainSceneReason::islandChangeForPopLevel, level->levelId);
    else if (callback)
        callback();
}

ObjectRef MainScene::FindLevelGameobject(const Level& level) const {
    if (!level || !_levels || !std::ranges::count(_levelConfigs, level->displayId, &LevelConfig::displayId))
        return nullptr;
    return _levels->find(engine::toText(level->displayId));
}

std::pair<ObjectRef, Ref<LevelItem>> MainScene::FindLevelGameobject(int displayId) const {
    if (!_levels) return {};
    for (const ObjectRef& slot : _levels->children()) {
        const auto item = slot->get<LevelItem>();
        if (item && item->Level() && item->Level()->displayId == displayId) return {slot, item};
    }
    return {};
}

void MainScene::LeadToLevel(const Level& level, float time) {
    const auto page = current();
    if (!page || !level) return;
    page->onCheckKill();  // its next popup would lie below the level's
    page->Move2Level(level, time, [level] { OpenLevelStartView(level, false); });
}

Ref<LevelBeginController> MainScene::OpenLevelStartView(const Level& level, bool isAuto, Callback closeCallback,
                                                        bool restart) {
    const auto popup = openPopupOf(level, isAuto, restart);
    if (popup) {
        popup->OnClose.add(std::move(closeCallback));
        return engine::as<LevelBeginController>(popup);
    }
    touchOn();
    if (closeCallback) closeCallback();
    return nullptr;
}

void MainScene::DispatchLevelPopup() {
    dispatch<LEVEL_POPUP>();
    OnGuidFinished->remove(&DispatchLevelPopup);
}

void MainScene::OnLevelPopUp() {
    const auto world = GameWorld::getInstance();
    const Level newest = world->newestLevel, last = world->LastEnterLevel();
    if (!newest || !last || world->enterMainSceneReason != EnterMainSceneReason::success) return;
    if (engine::findFirst<LevelBeginController>() || LevelHelper::getLevelProgress(newest->levelId) != -1) return;
    if (LevelHelper::getLevelProgress(last->levelId) != 1 && newest->displayId - last->displayId < 2) return;
    if (const ObjectRef slot = FindLevelGameobject(newest))
        Move2Target(slot->position(), 0.1f, [newest] { OpenLevelStartView(newest, true); });
}

void MainScene::OnFindLatestFragment(std::optional<bool> isAuto) {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    const auto config = ConfigMan::getInstance();
    config->loadIslandLevelConfigsByIslands({round->islandId});
    const auto map = config->loadMapDataConfig(round->mapId);

    const auto withKey = std::ranges::find_if(map->levelConfigs, [&](const Level& level) {
        return round->isInRound(level->levelId) && LevelHelper::canShowFragment(*level);
    });
    const bool hasKey = withKey != map->levelConfigs.end();
    const Level target = hasKey ? *withKey : isBoxDue() ? map->getLevelConfig(round->getLastLevel()) : nullptr;
    if (!target) return touchOn();
    engine::logError("findtarget: ", target->displayId);
    onCheckKill();
    if (!hasKey) return Move2Level(target, 0.4f, touchOn);  // the box stands beside it
    Move2Level(target, 0.4f, [this, target, isAuto] { pointAtFragment(target, isAuto.value_or(false)); });
}

void MainScene::pointAtFragment(const Level& level, bool isAuto) {
    const Ref<LevelItem> slot = FindLevelGameobject(level->displayId).second;
    if (slot && slot->levelView) {
        slot->levelView->PlayBoxAniOnce();
        engine::delay(0.3, slot, [slot] {
            if (slot->levelView) slot->levelView->PlayLight();
        });
    }
    engine::delay(1, this, [level, isAuto] { OpenLevelStartView(level, isAuto); });
}

MainScene::Level MainScene::levelToReplay() const {
    const auto levels = _levelConfigs | std::views::reverse;
    const auto found = std::ranges::find_if(levels, [](const Level& l) { return LevelHelper::hasSiblingReopen(*l); });
    return found == levels.end() ? nullptr : *found;
}

void MainScene::OnFIND_SIBLING_REOPEN() {
    if (const ObjectRef slot = FindLevelGameobject(levelToReplay())) Move2Target(slot->position(), 0);
}

}
