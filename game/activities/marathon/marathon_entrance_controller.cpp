#include "game/activities/marathon/marathon_entrance_controller.h"

#include "engine/motion/animator.h"
#include "game/activities/activity_id.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/config/level_config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/state/game_world.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/currency_ui.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

engine::Vec3 placeOfLastLevel() {
    const auto page = MainScene::current();
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    const auto slot = page && page->islandItem && level
                          ? page->islandItem->GetLevelByName(engine::toText(level->displayId))
                          : nullptr;
    return slot ? slot->object()->position() : engine::Vec3();
}

}

void MarathonEntranceController::fields(engine::Fields& f) {
    StreakEntranceController::fields(f);
    f("_animator", _animator);
}

Ref<MarathonEntranceController> MarathonEntranceController::find() {
    const auto hud = *CommonUI::Instance;
    return hud ? engine::as<MarathonEntranceController>(hud->marathonEntranceController) : nullptr;
}

void MarathonEntranceController::refreshShown() {
    if (const auto icon = find()) icon->_onEnter();
}

void MarathonEntranceController::onFirstFrame() {
    StreakEntranceController::onFirstFrame();
    Init(ActivityId::MARATHON);
    _onEnter();
    GameUtil::PlayParticleFromResource("Marathon/Particles/P_GiftShine_ocean.prefab", Icon->parent(),
                                       Icon->localPosition(), /*scale=*/1, "GameUI", 100, /*autoDestroy=*/false);
}

void MarathonEntranceController::_onEnter() {
    const auto marathon = MarathonActivity::find();
    if (!marathon) return;
    passed = marathon->passed - (marathon->success ? 1 : 0);
    total = marathon->getLength();
    showWins();
}

void MarathonEntranceController::showProgressAppearAnim() {
    _animator->setTrigger("Empty");
    const auto bar = CurrencyUi::getInstance();
    bar->HeartMoveBezierAni(placeOfLastLevel(), object()->position(), std::min(bar->maxHeartAnimCount, 1), Icon, {},
                            "HeartMoveAnimationPiggy", 1, 0.8f, 0.8f, "Particles/Partical_Prefab/Common/tail02.prefab",
                            "Common_Coin", "Common_PropFly", "CommonActivity/Particles/P_GiftPlayGet.prefab");
    engine::delay(0.5, this, [this] {
        _animator->setTrigger("Breath");
        increase();
    });
}

void MarathonEntranceController::increase() {
    ++passed;
    if (const auto marathon = MarathonActivity::find()) marathon->success = false;
    engine::fillTo(progressTimer, share(), 0.5).owner(this).onComplete([this] { showWins(); });
}

}
