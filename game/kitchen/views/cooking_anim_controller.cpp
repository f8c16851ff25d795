/*
 * Moves an animated figure between cookers, one queued visit at a time. Requests only add to or
 * change the queue; update, called by the timer, drives the steps from NONE to RUNNING to END,
 * then on to the next visit or home. The visit in animParam sets place, draw order and length, and
 * it stays set after the first visit, which getAnimTime relies on.
 */
#include "game/kitchen/views/cooking_anim_controller.h"

#include "engine/core/faults.h"
#include "engine/draw/skeleton.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/kitchen/views/zr_area_view.h"

namespace zr {

namespace {
constexpr int kStartStage = 0, kEndStage = 2;
constexpr size_t kLongQueue = 3;
constexpr float kWalkSeconds = 0.1f, kRestAfterEnd = 0.2f;
}

void CookingAnimController::fields(engine::Fields& f) {
    Component::fields(f);
    f("idleNode", idleNode, engine::Required)("animNode", animNode, engine::Required)("ani", ani, engine::Required);
}

void CookingAnimController::onAwake() {
    PausingDisplay::onAwake();
    ani->initialize(false);
    // The step is still NONE here, so this shows the idle figure and hides the animated one.
    onAnimEnd();
    animNode->setPosition(idleNode->position());
    Timer::getInstance()->addUpdateHandler(this);
}

void CookingAnimController::onDestroy() {
    if (const auto timer = Timer::getInstance()) timer->removeUpdateHandler(this);
}

PausingDisplay::Skeletons CookingAnimController::skeletons() const { return ani ? Skeletons{ani} : Skeletons{}; }

void CookingAnimController::init(BasicAreaComponent& component) {
    // Stays null if the component is of another kind; the figure then walks, keeps its draw order
    // and counts one second for each stage.
    config = std::dynamic_pointer_cast<const AnimComponentConfig>(component.config);
}

void CookingAnimController::onShowAreaAnim(MapSupplyArea& area, float seconds) {
    const auto view = ZRAreaView::of(area);
    animQueue.push_back({.pos = view ? view->getAnimNodePosition() : engine::Vec3(),
                         .cookTime = seconds,
                         .areaId = area.areaId,
                         .zorder = area.mapSupplyConfig->zorder,
                         .datatime = GameUtil::GetMonotonicMilliseconds()});
    // The third waiting visit halves all that wait and the one being made. A visit that joins
    // after the queue has shrunk again gets its full length.
    if (animQueue.size() < kLongQueue) return;
    for (AnimParam& visit : animQueue) visit.halfAnim = true;
    if (animParam) animParam->halfAnim = true;
}

void CookingAnimController::onStopAreaAnim(MapSupplyArea& area) {
    if (animStep == AnimStep::RUNNING && animParam->areaId == area.areaId) {
        // Does not stop the figure at once: update still waits for the minimum time and then plays
        // the end animation.
        cookTime = 0;
    } else if (const auto queued = std::ranges::find(animQueue, area.areaId, &AnimParam::areaId);
               queued != animQueue.end()) {
        animQueue.erase(queued);
    }
}

void CookingAnimController::update(double /*elapsed*/, double dtMs) {
    const float seconds = float(dtMs / 1000);
    switch (animStep) {
        case AnimStep::NONE: showStartAnim(); break;
        case AnimStep::RUNNING:
            cookTime -= seconds;
            startTime += seconds;
            // Without a config a full visit lasts at least 1 + 0.3 seconds before it may end, and
            // a halved one 0.5 + 0.3.
            if (startTime < getAnimTime(kStartStage) + MIN_RUNNING_TIME) break;
            // Leaves early by the length of the end animation, so that this finishes about when
            // the cooking does. Anyone waiting cuts the visit to its minimum.
            if (cookTime <= getAnimTime(kEndStage) || !animQueue.empty()) showEndAnim();
            break;
        case AnimStep::END:
            endTime -= seconds;
            if (endTime > 0) break;
            if (animQueue.empty())
                goHome();
            else
                showStartAnim();
            break;
    }
}

// Needs animParam, so call it only once a visit has begun.
float CookingAnimController::getAnimTime(int stage) const {
    return (config ? config->getAnimTime(stage) : 1) * (animParam->halfAnim ? 0.5f : 1);
}

// The short animations need the config's consent as well; getAnimTime halves the times either way.
bool CookingAnimController::playsShortForm() const { return config && config->halfAnim && animParam->halfAnim; }

void CookingAnimController::showStartAnim() {
    if (animQueue.empty()) return;
    // Taken before the first visit only, while the figure still has its own draw order; later it
    // could be one raised for a cooker.
    if (!animParam) lastZOrder = ani->sortingOrder();
    animParam = animQueue.front();
    animQueue.pop_front();
    animStep = AnimStep::RUNNING;

    // A hidden figure sets out from home, while one still in view goes on from where it is, even
    // on its way back.
    if (!animNode->activeSelf()) animNode->setPosition(idleNode->position());
    animNode->setActive(true);
    idleNode->setActive(false);
    setSpeed(ani, 1);  // a restart ends a pause without telling
    ani->set(0, playsShortForm() ? "aniLevel04" : "aniLevel01", false);
    ani->add(0, "aniLevel02", true);
    onIncreaseZOrder();
    walkTo(animParam->pos, [] {});
    startTime = 0;
    // The wait in the queue counts as cooking: 5 seconds asked for 2000 ms ago leave 3.
    cookTime = animParam->cookTime - (GameUtil::GetMonotonicMilliseconds() - animParam->datatime) / 1000;
}

void CookingAnimController::showEndAnim() {
    ani->set(0, playsShortForm() ? "aniLevel05" : "aniLevel03", false);
    animStep = AnimStep::END;
    endTime = getAnimTime(kEndStage) + kRestAfterEnd;
}

void CookingAnimController::goHome() {
    // Set before the walk, because an instant move calls the callback at once and onAnimEnd does
    // nothing in another step. It also lets a new visit start during the walk home.
    animStep = AnimStep::NONE;
    walkTo(idleNode->position(), [this] {  // the walk ends with the figure, which is a child of this object
        onDecreaseZOrder();
        onAnimEnd();
    });
}

void CookingAnimController::walkTo(engine::Vec3 place, Callback arrived) {
    const auto figure = CCNode::create(animNode);
    // Drops a walk still under way along with its callback, so that an interrupted way home does
    // not hide the figure at the next cooker.
    figure->stopAllActions();
    if (config && config->instantMoveAnim) {
        animNode->setPosition(place);
        arrived();
    } else {
        figure->runAction(
            CCSequence::create({CCMoveTo::create(kWalkSeconds, place), CCCallFunc::create(std::move(arrived))}));
    }
}

void CookingAnimController::onIncreaseZOrder() {
    if (config && config->adjustZOrder) Extensions::setLocalZOrder(animNode, animParam->zorder + config->zOrderOffset);
}

void CookingAnimController::onDecreaseZOrder() {
    if (!config || !config->adjustZOrder) return;
    if (lastZOrder <= 0) return engine::logFault("onDecreaseZOrder lastZOrder error: ", lastZOrder);
    Extensions::setLocalZOrder(animNode, lastZOrder);
}

void CookingAnimController::onAnimEnd() {
    if (animStep != AnimStep::NONE) return;
    animNode->setActive(false);
    idleNode->setActive(true);
}

}
