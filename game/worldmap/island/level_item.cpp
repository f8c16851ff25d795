#include "game/worldmap/island/level_item.h"

#include "game/activities/activity_man.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/sound/sound_manager.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/page/main_scene.h"
#include "game/worldmap/popups/frag_round_tip_controller.h"

namespace zr {

using Particles = LevelView::LevelParType;
using RQObjectPool::ObjectPoolManager;

namespace {

constexpr float kFaceScale = 0.7f;
constexpr float kViewMargin = 500;

int collectedKeys() { return FragmentMan::getInstance()->getFragmentCount(); }
int neededKeys() { return RoundsMan::getInstance()->getCurrentRoundConfig()->unlockFragmentCount; }
bool isCurrentBoxOpened() { return RoundItem::isBoxOpened(RoundsMan::getInstance()->getCurrentRoundId()); }
bool isTutorialRunning() { return GuiderMan::getInstance()->isLeading(); }

bool isToPlay(const LevelConfig& level) {
    return LevelHelper::isLevelOpen(level.levelId) && !LevelHelper::isLevelPass(level.levelId);
}

bool isClaimedByActivity(const LevelConfig& level) {
    const auto nearest = LevelHelper::getNearestLevelInfo(level);
    return nearest && ActivityMan::getInstance()->getActivityByLevelId(nearest->levelId) &&
           !LevelHelper::hasSiblingReopen(level);
}

void show(LevelView& face, int number, LevelStateType color, int stars = -1) {
    face.SetNumber(number);
    face.SetColor(color);
    face.SetStar(stars);
}

}

void LevelItem::Level(std::shared_ptr<LevelConfig> level) {
    _level = std::move(level);
    OnLevelChange();
}

Subscriptions LevelItem::listeners() {
    return {on<FRAGMENT_REFRESHED>(this, &LevelItem::OnFragmentRefreshed),
            on<NewWindowPop>(this, &LevelItem::OnNewWindowPop),
            on<activity_show_icon>(this, &LevelItem::OnActivityRefresh),
            on<SKINNED_LEVEL_ENTRANCE_REFRESHED>(this, &LevelItem::OnActivityRefresh),
            on<MARATHON_BLUE>(this, &LevelItem::OnActivityRefresh)};
}

void LevelItem::onEnable() { subscribe(listeners()); }
void LevelItem::onDisable() { unsubscribe(listeners()); }

// The face comes and goes

void LevelItem::onFrame() {
    if (!prefab) return;
    // Measured from the row of slots: a slot's own space shrinks to nothing while it pops up.
    if (isNearView(*object()->parent(), object()->localPosition().x, kViewMargin))
        LoadDynamicAsset();
    else
        UnLoadDynamicAsset();
}

void LevelItem::LoadDynamicAsset() {
    if (go || !prefab) return;
    go = ObjectPoolManager::getInstance()->AllocationFromPool(GameWorld::levelPoolname);
    if (!go) return;  // the pools end a moment before the page
    go->setParent(object(), false);
    go->setLocalScale(kFaceScale);
    isTapBound_ = false;
    OnLevelChange();
}

void LevelItem::UnLoadDynamicAsset() {
    if (!go) return;
    if (!ObjectPoolManager::getInstance()->RecycleFromPool(GameWorld::levelPoolname, go)) engine::destroy(go);
    go = nullptr;
    levelView = nullptr;
}

// What the face shows

void LevelItem::OnLevelChange() {
    if (!go || !_level) return;
    levelView = go->get<LevelView>();
    go->setLocalPosition({});
    if (std::exchange(playloadunlockPar, false))
        engine::delay(0.6, this, [this] {
            if (levelView) levelView->PlayParticle(Particles::unlock);
        });

    bool showsKey = LevelHelper::canShowFragment(*_level);
    if (isBoxSlot()) {
        if (isCurrentBoxOpened()) return object()->setActive(false);
        showFragmentCount();
    } else {
        if (!showLevel()) showsKey = false;
        if (isClaimedByActivity(*_level)) levelView->SetColor(LevelStateType::activity);
    }
    levelView->SetNdCard(showsKey);
    if (levelView->m_fragment->activeSelf())
        levelView->PlayParticle(collectedKeys() == neededKeys() ? Particles::none : Particles::box);

    if (!std::exchange(isTapBound_, true))
        GameUtil::AddVestaButtonClickEvent(
            go, [this](auto&) { ItemClick(); }, /*enable=*/true, /*soundName=*/"", /*autoAni=*/false);
}

/// False while the slot still waits for `TryUnlock`.
bool LevelItem::showLevel() {
    const std::string& id = _level->levelId;
    const int number = _level->displayId;
    if (LevelHelper::hasSiblingReopen(*_level)) {
        show(*levelView, number, LevelStateType::special, 3);
    } else if (isToPlay(*_level)) {
        if (id == engine::toText(GlobalConfig::secondIslandFirstLevelId) &&
            IslandMan::getInstance()->getCurrentIslandID() == 1)
            object()->setActive(false);
        if (GameWorld::getInstance()->enterMainSceneReason == EnterMainSceneReason::success && followsFirstWin()) {
            show(*levelView, number, LevelStateType::disable);
            return false;
        }
        showLevelToPlay();
    } else if (LevelHelper::isLevelOpen(id)) {
        show(*levelView, number, LevelStateType::normal, LevelHelper::getUnlockStarCount(*_level));
    } else if (!LevelHelper::isRoundLocked(id)) {
        show(*levelView, number, LevelStateType::disable);
    }
    return true;
}

void LevelItem::showLevelToPlay() {
    levelView->PlayParticle(Particles::showhighlight);
    GameWorld::getInstance()->newestLevel = _level;
    show(*levelView, _level->displayId, LevelStateType::active);
    levelView->SetAnimation(true);
}

void LevelItem::showFragmentCount() { levelView->SetFragCount(collectedKeys(), neededKeys()); }

bool LevelItem::isBoxSlot() const { return _level && LevelHelper::isNextRoundFirstLevel(_level->levelId); }

/// The level played last was the first star of the slot before, and that slot has no other.
bool LevelItem::followsFirstWin() const {
    const auto last = GameWorld::getInstance()->LastEnterLevel();
    return _level && last && !playedUnlockAni && last->displayId + 1 == _level->displayId &&
           LevelHelper::getLevelProgress(last->levelId) == 1 && last->levelId.ends_with('1');
}

void LevelItem::TryUnlock(float delay) {
    if (!followsFirstWin()) return;
    const auto unlock = [this] {
        playedUnlockAni = true;
        SoundManager::ExecuteEvent("Common_Unlock");
        OnLevelChange();
    };
    if (delay == 0)
        unlock();
    else
        engine::delay(delay, this, unlock);
}

void LevelItem::OnFragmentRefreshed() {
    if (!levelView || !isBoxSlot()) return;
    if (isCurrentBoxOpened()) {
        object()->setActive(false);
        return UnLoadDynamicAsset();
    }
    levelView->PlayBoxAniOnce();
    showFragmentCount();
}

void LevelItem::OnNewWindowPop() {
    if (levelView && isBoxSlot()) levelView->SetGuidFiner(false);
}

// Taps

void LevelItem::ItemClick() {
    if (!levelView) return;
    if (levelView->m_level->activeSelf())
        EntranceClicked();
    else if (levelView->m_fragment->activeSelf())
        FragTipClicked();
}

void LevelItem::EntranceClicked() {
    if (levelView->stateType() == LevelStateType::disable) return;
    SoundManager::ExecuteEvent("Common_Button");
    GameUtil::SetClickActive(go, false);
    GameUtil::PlayQ(object(), 0.3f, 0.2f);
    levelView->PlayParticle(Particles::click);
    InputManager::SetTouchEnable(false);

    const auto onClose = [self = Ref(this)] {
        if (!self || !self->levelView) return;
        GameUtil::SetClickActive(self->go, true);
        if (isToPlay(*self->_level)) self->levelView->PlayParticle(Particles::showhighlight);
    };
    engine::delay(0.3, this, [this, onClose] { MainScene::OpenLevelStartView(_level, false, onClose); });
}

void LevelItem::FragTipClicked() {
    if (!isBoxSlot()) return;
    if (collectedKeys() >= neededKeys()) {
        if (!std::exchange(openBox, true)) round->PlayunlockFragmrent();
        return;
    }
    SoundManager::ExecuteEvent("Common_Button");
    GameUtil::PlayQ(object(), 0.3f, 0.2f);
    if (!isTutorialRunning()) InputManager::SetTouchEnable(false);
    engine::delay(0.2, this, [] {
        if (!isTutorialRunning()) InputManager::SetTouchEnable(true);
        FragRoundTipController::createAndPop(nullptr);
    });
}

}
