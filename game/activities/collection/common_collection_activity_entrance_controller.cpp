#include "game/activities/collection/common_collection_activity_entrance_controller.h"

#include "engine/motion/animator.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/activities/collection/common_collection_main_controller.h"
#include "game/foundation/effects/particle_util.h"
#include "game/state/game_world.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

engine::Vec3 placeOfLastLevel() {
    const auto page = MainScene::current();
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    const auto slot = page && level ? page->islandItem->GetLevelByName(engine::toText(level->displayId)) : nullptr;
    return slot ? slot->object()->position() : engine::Vec3();
}

}

void CommonCollectionActivityEntranceController::fields(engine::Fields& f) {
    EntranceIcon::fields(f);
    ENGINE_EACH(ENGINE_FIELD, f, labelTime, lbProgress, ndProgress, ptProgress, icon, _animator)
}

void CommonCollectionActivityEntranceController::onFirstFrame() {
    onDidLoadFromCCB();
    _isOpen = true;
    if (!CommonCollectionActivity::find()) return;
    updateBySecond();
    repeat(
        "updateBySecond", [this] { updateBySecond(); }, 0, 1);
    EntranceIcon::onFirstFrame();
}

void CommonCollectionActivityEntranceController::onDestroy() {
    hidedCallback = nullptr;
    _isOpen = false;
}

void CommonCollectionActivityEntranceController::onDidLoadFromCCB() {
    const auto activity = CommonCollectionActivity::find();
    if (!activity) return object()->setActive(false);
    const bool willFlyIn = GameWorld::getInstance()->enterMainSceneReason == EnterMainSceneReason::success &&
                           activity->shouldShowCollectAnim;
    showProgress(activity->getData().itemCount - (willFlyIn ? activity->lastLevelCollectedItems : 0));
    GameUtil::SetDynImage(icon, activity->getIconPath(), activity->getSmallIconName());
    const bool isForest = activity->getActivityLocalId() == CommonCollectionActivity::kForestVariant;
    GameUtil::playEffect(engine::concat("CommonCollection/Particles/P_GiftShine_", isForest ? "forest" : "rainbow"),
                         object(), "GameUI", 100);
}

void CommonCollectionActivityEntranceController::showProgress(int items) {
    const auto activity = CommonCollectionActivity::find();
    if (!activity) return;
    if (activity->isAllLevelPassed()) {
        lbProgress->setText(engine::toText(items));
        ptProgress->setFillAmount(1);
        return;
    }
    const int goal = activity->getData().getCurrentMileStone().goals;
    lbProgress->setText(engine::concat(items, "/", goal));
    ptProgress->setFillAmount(std::clamp(float(items) / float(goal), 0.f, 1.f));
}

void CommonCollectionActivityEntranceController::updateBySecond() {
    if (!object()->activeSelf()) return;
    updateTime();
    updateVisible();
}

void CommonCollectionActivityEntranceController::updateTime() {
    if (const auto activity = CommonCollectionActivity::find()) labelTime->setText(activity->getLeftTimeInStr());
}

void CommonCollectionActivityEntranceController::updateVisible() {
    const auto activity = CommonCollectionActivity::find();
    object()->setActive(activity && activity->isOpen() && activity->isCompatibleWithCurrentIsland());
}

void CommonCollectionActivityEntranceController::onClick() {
    const auto activity = CommonCollectionActivity::find();
    if (!activity) return;
    if (const auto window =
            PopupWindow::PopupWindowFactory::Create<CommonCollectionMainController>(true, activity->mainTemplate()))
        window->Show();
}

void CommonCollectionActivityEntranceController::showProgressAppearAnim() {
    constexpr float kCountDelay = 0.5f;
    const auto activity = CommonCollectionActivity::find();
    if (!_isOpen || !activity) return;
    _animator->setTrigger("stop");
    const int won = activity->lastLevelCollectedItems, total = activity->getData().itemCount;
    if (won <= 0) return;
    const auto bar = CurrencyUi::getInstance();
    const engine::Seconds flight = bar->HeartMoveBezierAni(
        placeOfLastLevel(), object()->position(), std::min(won, bar->maxHeartAnimCount), icon, {},
        "HeartMoveAnimationPiggy", 1, 0.45f, 0.45f, "Particles/Partical_Prefab/Common/tail02.prefab", "Common_Coin",
        "Common_PropFly", "CommonActivity/Particles/P_GiftPlayGet.prefab");
    engine::delay(flight, this, [this] { _animator->setTrigger("Qtan"); });
    engine::value(float(total - won), float(total), std::max(flight - kCountDelay, 0.1),
                  [this](float items) { showProgress(int(items)); })
        .delay(kCountDelay)
        .owner(this);
}

void CommonCollectionActivityEntranceController::showProgressIncAnim(Callback callback) {
    const auto activity = CommonCollectionActivity::find();
    if (!_isOpen || !activity) return;
    hidedCallback = std::move(callback);
    showProgress(activity->getData().itemCount);
}

void CommonCollectionActivityEntranceController::onProgressHided() {
    if (hidedCallback) hidedCallback();
}

}
