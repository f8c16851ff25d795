#include "game/retention/piggybank/piggy_bank_reward_controller.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/analytics_names.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

void PiggyBankRewardController::createAndPopup(std::vector<Reward> rewardList, Callback cb) {
    rewards = std::move(rewardList);
    closeCallback = std::move(cb);
}

void PiggyBankRewardController::close() { Hide(); }

void PiggyBankRewardController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    lbCount->setText(engine::toText(rewards.empty() ? 0 : rewards.front().count));
    panel->object()->setLocalScale(0.7f);
    okBtn->setActive(false);
    lbOk->setText(GameUtil::GetLocalText("UI_button_ok"));
    GameUtil::AddClickButtonEvent(okBtn, [this](auto&, auto&) { close(); });
}

void PiggyBankRewardController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    if (const auto breaking = ani->set(0, "aniOpen", false))
        breaking->complete.connect(this, [this](const std::string&) {
            ani->object()->setActive(false);
            okBtn->setActive(true);
        });
    ParticleUtil::PlayParticleFromResource("Particles/Partical_Prefab/Store/PiggyBank_boom", object(),
                                           ani->object()->position(), /*scale=*/1, "PopupUI2", /*sortingOrder=*/0,
                                           /*autoDestroy=*/true);
    SoundManager::ExecuteEvent("Common_PigCharge");
    engine::delay(0.85, this, whenOpen([this] { showGems(); }));
}

void PiggyBankRewardController::showGems() {
    const ObjectRef gems = panel->object();
    panel->setSortingOrder(_sortingOrder + 2);
    engine::scaleTo(gems, 1, 0.09).onComplete([gems] { GameUtil::PlayQ2(gems, 0.1f, 0.2f); });
    if (const auto group = gems->get<engine::CanvasGroup>()) {
        group->alpha = 0;
        engine::alphaTo(group, 1, 1.01);
    }
    SoundManager::ExecuteEvent("Common_PigCrack");
    ParticleUtil::PlayParticleFromResourceNew("Particles/Partical_Prefab/Common/new_show.prefab", particlePos, {},
                                              /*scale=*/1, sortingName, _sortingOrder + 1, /*autoDestroy=*/false);
    Extensions::SetUISorting(okBtn, _sortingOrder + 2, sortingName);  // the rays shine behind it
}

void PiggyBankRewardController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    RewardsMan::getInstance()->addRewardsWithAnimation(
        rewards, ItemChangeReason::BUY_PIGGY_BANK, ResourcesFromType::none, {.landed = closeCallback, .onlyAni = true});
}

void PiggyBankRewardController::OnHideComplete() { dispatch<ISLAND_CHECK_NEXT>(); }

}
