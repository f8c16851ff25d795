#include "game/worldmap/island/reward_npc.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

void RewardNpc::fields(engine::Fields& f) {
    Component::fields(f);
    f("_holder", _holder)("_cickTarget", _cickTarget)("_view", _view)("_lockTip", _lockTip)("par", par);
    f("guidType", guidType);
}

ObjectRef RewardNpc::Init(const ObjectRef& trans, BoostType type) {
    const auto boost = BoostsMan::getInstance()->getBoostConfig(type);
    if (!boost) throw std::runtime_error("no table tells of the boost " + nameOf(type));
    isInited = true;
    _view->setActive(true);
    object()->setActive(true);
    object()->setPosition(trans->position());

    const bool isUnlocked = BoostsMan::getInstance()->isUnlockBoost(type);
    _holder->spriteName(isUnlocked ? boost->image : boost->imageLocked);
    par->setActive(isUnlocked);
    if (isUnlocked) GameUtil::PlayAllParticles(par);

    GameUtil::ClearClick(_cickTarget);  // it may have stood for another boost before
    GameUtil::AddVestaButtonClickEvent(_cickTarget, [this, boost, isUnlocked](auto&) {
        if (!isUnlocked) showLockTip(Util::toId(boost->unlockLevel));
    });
    return _cickTarget;
}

void RewardNpc::HideView() {
    _view->setActive(false);
    object()->setActive(false);
}

void RewardNpc::showLockTip(int unlockLevel) {
    const auto level = IslandMan::getInstance()->getLevelConfig(unlockLevel);
    if (!level) return;
    _seq.kill();
    _lockTip->getInChildren<engine::Text>(true)->setText(
        engine::replaceAll(GameUtil::GetLocalText("UI_upgrade_unlock_desc"), "%s",
                           engine::concat(level->displayId, "-", unlockLevel % 10)));
    const engine::Vec3 start{369, 984, 0};
    _lockTip->setLocalPosition(start);
    _lockTip->setActive(true);
    _seq = engine::moveLocalYTo(_lockTip, start.y + 300, 3).ease(engine::Ease::OutQuart).onComplete([tip = _lockTip] {
        tip->setActive(false);
    });
}

}
