#include "game/retention/tasks/new_task_reward_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/rewards_man.h"

namespace zr {

namespace {
std::string iconOf(const Reward& reward) {
    const auto* bonus = TaskBonus2ConfigTemplateByte::Tem({engine::toText(reward.id)});
    if (!bonus || !TaskRewardType::isBoost(bonus->type)) return "diamond";
    const auto boost = BoostsMan::getInstance()->getBoostConfig(TaskRewardType::getBoostType(bonus->type));
    return boost ? boost->image : "diamond";
}
}

void NewTaskRewardController::rest() {
    rising_.kill();
    spReward->setActive(false);
    sp->clear();
    sp->resetPose();
}

void NewTaskRewardController::refresh() {
    const auto tasks = NewDailyTaskMan::getInstance();
    rest();
    sp->object()->setActive(!tasks->hasClaimedFinal());
    ndClaimed->setActive(tasks->hasClaimedFinal());
    sp->set(0, tasks->canClaimFinal() ? "aniShake" : "aniShake01", true);
    const Reward reward = tasks->getReward();
    GameUtil::SetDynImage(spReward, "UI/uioutput/common2/ui/common/icon", iconOf(reward));
    lbRewardCount->setText(engine::toText(reward.count));
}

void NewTaskRewardController::rattle() {
    sp->set(0, "aniShake02", false);
    sp->add(0, "aniShake01", /*loop=*/true, /*delay=*/1);
}

void NewTaskRewardController::open() {
    rest();
    rising_ = engine::delay(0.5, this, [this] {
        spReward->get<engine::Canvas>()->setSortingOrder(sp->sortingOrder() + 1);
        spReward->setActive(true);
        spReward->setLocalScale(0.4f);
        engine::scaleTo(spReward, 1, 0.2).ease(engine::Ease::OutBack);
    });
    if (const auto opening = sp->set(0, "aniOpen", false))
        opening->complete.connect(this, [this](const std::string&) { spReward->setActive(false); });
    sp->add(0, "aniIdle", true);
}

}
