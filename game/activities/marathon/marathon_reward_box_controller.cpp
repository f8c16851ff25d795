#include "game/activities/marathon/marathon_reward_box_controller.h"

#include "engine/draw/skeleton.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/sound/sound_manager.h"

namespace zr {

using PopupWindow::PopupWindowBase;

namespace {

/// Not the order of the newest popup: that may be the help page, and a part must stay below the next popup to open.
int orderOfPopupAround(const ObjectRef& part) {
    const auto popup = part->getInParents<PopupWindowBase>(true);
    return popup ? popup->getLocalZOrder() : *PopupWindowBase::curMaxSortingOrder;
}

/// The events of boxes name their activity, or mean all.
bool isForMarathon(const engine::Any& activity) {
    return activity.isNone() || activity.get<Ref<ActivityBase>>().get() == MarathonActivity::find().get();
}

}

void raiseInPopup(const ObjectRef& part, int above) {
    if (const auto canvas = part ? part->get<engine::Canvas>() : nullptr)
        canvas->setSortingOrder(orderOfPopupAround(part) + above);
}

ObjectRef playInPopup(const std::string& path, const ObjectRef& part, int above, bool autoDestroy) {
    return GameUtil::PlayParticleFromResource(path, part, {}, /*scale=*/1, PopupWindowBase::sortingName,
                                              orderOfPopupAround(part) + above, autoDestroy);
}

// A box

void MarathonRewardBoxController::fields(engine::Fields& f) {
    Component::fields(f);
    f("Sk", Sk)("prize", prize)("ndGlass", ndGlass)("RewardBubblePos", RewardBubblePos);
}

void MarathonRewardBoxController::onFirstFrame() {
    enableDescription();
    GameUtil::AddClickEvent(object(), [this](auto&, auto&) { describe(); });
    subscribe({on<MILESTONE_SHOW_NEXT_GIFT>(this, &MarathonRewardBoxController::onShowNextGift),
               on<MILESTONE_BOX_OPEN>(this, &MarathonRewardBoxController::onBoxOpen)});
}

void MarathonRewardBoxController::init(bool unlock, const Ref<PopupWithTips>& marathonNoticeController,
                                       const Ref<PopupWithTips>& marathonChoiceController) {
    if (!_parentController) _parentController = marathonNoticeController;
    if (!_parentController2) _parentController2 = marathonChoiceController;
    isUnlock = unlock;
    Sk->initialize();
    Sk->set(0, unlock ? "aniIdle" : "anistop", true);
    setUpView();
    showPrize();
    // Above its own glow.
    Extensions::SetUISorting(object(), orderOfPopupAround(object()) + 25, PopupWindowBase::sortingName);
    raiseInPopup(ndGlass, 41);
}

void MarathonRewardBoxController::setUpView() {
    enableDescription();
    if (isUnlock) engine::delay(0.5, this, [this] { BoxParticle(); });
}

void MarathonRewardBoxController::showPrize() {
    const auto marathon = MarathonActivity::find();
    if (!marathon || !prize) return;
    std::vector<Reward> goods = marathon->getReward(number()).rewards;
    for (size_t i = 0; const ObjectRef& cell : prize->children()) {
        const auto config = i < goods.size() ? goods[i].getRewardCfg() : nullptr;
        cell->setActive(config != nullptr);
        if (config) {
            GameUtil::SetDynImage(cell->find("icon"), config->imagePath, config->image);
            cell->find("count")->get<engine::Text>()->setText(goods[i].getCountDesc());
        }
        ++i;
    }
}

void MarathonRewardBoxController::BoxParticle() {
    Sk->set(0, "aniIdle", true);
    if (!particleObj) particleObj = playInPopup("Marathon/Particles/P_GiftUp.prefab", object(), 20, false);
}

void MarathonRewardBoxController::describe() {
    const auto marathon = MarathonActivity::find();
    // Without a popup that takes it, nothing would ever close the bubble.
    if (!canShowDescription || !marathon || (!_parentController && !_parentController2)) return;
    const ObjectRef bubble = GameUtil::InstantiateDump(BoxDescriptionController::kTemplate, RewardBubblePos);
    if (!bubble) return;
    bubble->get<BoxDescriptionController>()->Init(marathon->getReward(number()));
    for (const auto& popup : {_parentController, _parentController2})
        if (popup) popup->showTip(bubble);
}

void MarathonRewardBoxController::onShowNextGift(const engine::Any& activity) {
    if (isForMarathon(activity)) setUpView();
}

void MarathonRewardBoxController::onBoxOpen(const engine::Any& activity) {
    if (isForMarathon(activity)) Sk->set(0, "aniopen", false);
}

// The sign

void MarathonIndicatorController::fields(engine::Fields& f) {
    Component::fields(f);
    f("ndButton", ndButton)("Sk", Sk);
}

void MarathonIndicatorController::onFirstFrame() {
    const auto wobble = [this](auto&, auto&) { Sk->set(0, "aniclick", false); };
    GameUtil::AddClickEvent(ndButton ? ndButton : ObjectRef(object()), wobble, true, "Common_Sign_Click");
}

void MarathonIndicatorController::onFirstShow() {
    Sk->set(0, "aniappear", false);
    Sk->add(0, "aniIdle", true);
}

// The opening of a box as a popup

void MarathonRewardBoxAniController::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f.message("callbackAppear", &MarathonRewardBoxAniController::callbackAppear);
}

void MarathonRewardBoxAniController::callbackAppear() {
    Hide();
    if (const auto callback = std::exchange(_callback, nullptr)) callback();
}

}
