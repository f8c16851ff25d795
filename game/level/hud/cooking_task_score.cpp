// The top bar's score and collection counter, and the icons that fly to them.
#include "game/activities/activity_man.h"
#include "game/activities/collection/collection2_activity.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/page/customer_view.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/sound/sound_manager.h"
#include "game/state/effect_man.h"
#include "game/state/util.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

using engine::Vec3;

namespace {

constexpr float kFlightSeconds = 0.8f, kLikeFlightSeconds = 0.5f;

/// An S-curve that leaves `start` sideways: to the right for a positive `swing`.
CCBezierConfig swingingPath(Vec3 start, Vec3 end, float swing) {
    // The height is split in thirds without its sign. For an upward flight from (0, 0) to (3, 6)
    // with a swing of 2, `third` is 2 and the control points are (2, 4) and (1, 2), listed after
    // the end point.
    const float third = std::abs(end.y - start.y) / 3;
    return {end.xy(), {start.x + swing, end.y - third}, {end.x - swing, start.y + third}};
}

Vec3 bubblePoint(const Ref<Customer>& customer, ELevelPassType type) {
    // A customer who is missing or has no view gives the zero vector, so the flight then starts at
    // the world's origin instead of failing.
    const auto view = customer ? customer->getView() : nullptr;
    return view ? view->getProvidedEffectPosition(type) : Vec3();
}

std::shared_ptr<Collection2Activity> runningCollection() {
    const auto activity = ActivityMan::getInstance()->getOpenCollection2Activity();
    // Being open is not enough here: the activity must also make progress in this level. Otherwise
    // the caller gets null and treats it as no collection.
    return activity && activity->isProgressingInLevel() ? activity : nullptr;
}

}

// The bar

void CookingTaskController::resetScore() {
    // Icons still in flight carry points of the score that is being cleared. The member list is
    // emptied first, and the loop walks the old contents.
    for (const ObjectRef& icon : std::exchange(flyingIcons_, {})) engine::destroy(icon);
    uiData = {};
    isPlayEndLightParticle = false;
    // Besides emptying the bar this kills a running fill, whose completion belongs to the old
    // score. `uiData` is cleared before, because showScore() reads the total from it.
    setScoreProgress(0, /*cb=*/{}, /*hasAnim=*/false);
    showScore();
    showCollected(0);
}

void CookingTaskController::showScore() {
    // The total is not capped here, though the bar is: 12 points of 10 read "12/10" beside a full
    // bar.
    ui_scores->setText(engine::concat(uiData.totalPoint, "/", levelDataMan->getPassTargetCount()));
}

// One fill runs at a time. With 5 of 20 points, a delta of 5 makes the total 10 and sends the bar
// to 0.5. If 2 and 3 arrive meanwhile, they wait as 5 in `deltaToAdd`. When the fill ends, the
// label shows 10/20 and the waiting 5 start the next fill, to 0.75.
void CookingTaskController::onPointChange(float delta) {
    engine::logInfo("CookingTaskController:onPointChange:", delta);
    if (FTEMan::getInstance()->inDoing()) ftePoint += delta;
    if (uiData.bInAnimation) {
        uiData.deltaToAdd += delta;
        return;
    }
    uiData.totalPoint += delta;
    uiData.bInAnimation = true;
    const int target = levelDataMan->getPassTargetCount();
    // A target of 0 leaves the bar empty instead of dividing by zero. The label still shows the
    // old total until the fill completes.
    setScoreProgress(
        target == 0 ? 0 : uiData.totalPoint / float(target), [this] { onScoreProgressDone(); }, true);
}

void CookingTaskController::setScoreProgress(float progress, Callback cb, bool hasAnim) {
    progress = std::clamp(progress, 0.f, 1.f);
    // Two tweens on the same image would pull it to different amounts, so the old one goes before
    // a new amount is set by either path.
    fillTween_.kill();
    if (hasAnim) {
        fillTween_ = engine::fillTo(ui_progress, progress, 0.25).ease(engine::Ease::Linear).onComplete(std::move(cb));
        return;
    }
    ui_progress->setFillAmount(progress);
    // Without animation the callback runs before this method returns; with animation it runs after
    // a quarter of a second.
    if (cb) cb();
}

void CookingTaskController::onScoreProgressDone() {
    // The flag is set only once the bar is full, since the exchange is not reached before. The
    // burst therefore plays at the first full bar and not again until resetScore() clears the
    // flag.
    if (ui_progress->fillAmount() >= 1 && !std::exchange(isPlayEndLightParticle, true))
        ParticleUtil::PlayParticleFromResourceNew("Particles/Partical_Prefab/newcooking/end_light.prefab",
                                                  ui_progress->object()->parent(), {}, true);
    showScore();
    // Must come before the waiting points are replayed: with the flag still set, onPointChange()
    // would queue them again and the bar would stop moving.
    uiData.bInAnimation = false;
    if (uiData.deltaToAdd > 0) onPointChange(std::exchange(uiData.deltaToAdd, 0));
}

// Points on their way

void CookingTaskController::flyCopy(const ObjectRef& model, Vec3 start, float scale,
                                    const std::shared_ptr<CCActionInterval>& path, Callback landed) {
    const ObjectRef copy = GameUtil::Clone(model, engine::find("PopupUI"), true);
    copy->setPosition(start);
    copy->setLocalScale(scale);
    // `landed` may hold a plain `this`, so the reference to the controller is tested first and a
    // landing after its end does nothing.
    auto land = [self = Ref(this), landed = std::move(landed)] {
        if (self) landed();
    };
    // The order matters: the copy flies, then reports its landing, and removes itself last.
    CCNode::create(copy)->runAction(CCSequence::create({path, CCCallFunc::create(land), CCRemoveSelf::create()}));
    // Entries whose copy is gone read as null. Dropping them at each new flight keeps the list
    // from growing over a long level.
    std::erase(flyingIcons_, nullptr);
    flyingIcons_.push_back(copy);
}

void CookingTaskController::onLevelPassCountChanged(const CInputEvent& event) {
    const float delta = event.delta;
    const ELevelPassType type = passType();
    engine::logInfo("CookingTaskController:onLevelPassCountChanged:", delta, ",", int(type));
    // Every kind of icon lands where `ui_coinFly` stands, also dishes and likes. The start is read
    // before the like in the bubble is hidden below.
    const Vec3 start = bubblePoint(event.customer, type), end = ui_coinFly->position();

    // The two lambdas refer to locals and are used within this call. The landing callbacks outlive
    // it, so they copy `delta` and `sound`.
    auto fly = [&](const ObjectRef& model, float seconds, const CCBezierConfig& path, Callback landed) {
        const auto flight = CCEaseIn::create(CCBezierTo::create(seconds, path), 3);
        flyCopy(model, start, model->localScale().x, flight, std::move(landed));
    };
    auto flyToIcon = [&](const ObjectRef& model, float seconds, const char* sound) {
        fly(model, seconds, swingingPath(start, end, 2), [this, delta, sound] {
            SoundManager::ExecuteEvent(sound);
            EffectMan::callbackFlyAct(ndTargetIcon);
            // The points count on landing, not at the event, so the bar moves when the icon
            // reaches it.
            onPointChange(delta);
        });
    };
    switch (type) {
        case ELevelPassType::Coin: return flyToIcon(ui_coinFly, kFlightSeconds, "P000Cooking_PlateFly");
        case ELevelPassType::Dish: return flyToIcon(ui_dishFly, kFlightSeconds, "P000Cooking_PlateFly");
        case ELevelPassType::Happy:
            if (const auto view = event.customer ? event.customer->getView() : nullptr) {
                view->hideLikeSprite();
                view->hideSpLike();
            }
            // Counted as soon as the event comes, even without a customer or a view, and not when
            // the icon lands.
            fsm->customerMan->addCustomerHappyCount();
            return flyToIcon(ui_likeFly, kLikeFlightSeconds, "P000Cooking_GetLike");
        case ELevelPassType::ComboCount:
            // Two seconds per world unit, capped: a distance of 0.3 takes 0.6 seconds, and from
            // 0.4 on it is 0.8. This flight lands without a sound or a bounce of the target icon.
            return fly(ui_coinFly, std::min(2 * (end - start).xy().length(), kFlightSeconds),
                       {end.xy(), start.xy(), Util::getCenterPerpendicularPoint(end, start, 0.2f)},
                       [this, delta] { onPointChange(delta); });
        case ELevelPassType::Combo: return;  // its points come with the combo itself
    }
}

void CookingTaskController::onComboChanged(const CInputEvent& event) {
    // In a Combo level this is the event that brings the points, as the pass count event adds none
    // there. A Coin level counts both.
    if (passType() == ELevelPassType::Coin || passType() == ELevelPassType::Combo)
        onPointChange(float(event.coinCount));
}

// The counter of a collection activity

void CookingTaskController::setUpCollection() {
    if (!ndCommonCollection) return;
    const auto activity = runningCollection();
    ndCommonCollection->setActive(activity != nullptr);
    if (!activity) return;
    spCommonCollectionIcon->spriteName(activity->collectionTargetBgIcon);
    showCollected(0);
}

void CookingTaskController::showCollected(int count) {
    // The number is kept even if the bar has no label for it, because the next landing adds to it.
    commonCollectCount = count;
    if (lblCommonCollected) lblCommonCollected->setText(engine::toText(count));
}

void CookingTaskController::onOrderCheckouted(const CInputEvent& event) {
    collect(event, CommonCollectionTarget::Customer);
}
void CookingTaskController::onFoodProvided(const CInputEvent& event) { collect(event, CommonCollectionTarget::Dish); }

void CookingTaskController::collect(const CInputEvent& event, CommonCollectionTarget item) {
    // An activity collects one kind of item, so an event of the other kind passes without an icon.
    if (const auto activity = runningCollection(); activity && activity->collectionTarget == item)
        showCommonCollectionAnimation(1, event.customer, item);
}

void CookingTaskController::showCommonCollectionAnimation(int delta, const Ref<Customer>& customer,
                                                          CommonCollectionTarget collectionTarget) {
    const auto activity = ActivityMan::getInstance()->getOpenCollection2Activity();
    if (!ndCommonCollection || !activity || !activity->isOpen()) return;
    const bool isDish = collectionTarget == CommonCollectionTarget::Dish;
    const Vec3 start = bubblePoint(customer, isDish ? ELevelPassType::Dish : ELevelPassType::Happy);
    const ObjectRef icon = spCommonCollectionIcon->object();
    // The negative swing makes the item leave to the left, while the score icons leave to the
    // right.
    const auto flight = CCBezierTo::create(0.9f, swingingPath(start, ndCommonCollection->position(), -2));
    flyCopy(icon, start, 0.55f, flight, [this, icon, delta] {
        // `icon` is the counter's own picture, not the flying copy.
        EffectMan::callbackFlyAct(icon, false, true);
        // The activity is asked for again because it may have closed during the flight. The shown
        // count never passes the activity's own: 3 shown and 5 collected gives 4, but 3 shown and
        // 3 collected stays 3.
        if (const auto counted = ActivityMan::getInstance()->getOpenCollection2Activity())
            showCollected(std::min(commonCollectCount + delta, counted->itemCollectedOfThisLevel));
    });
}

}
