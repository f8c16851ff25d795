/*
 * Hands one kind of food to trays, cookers or customers and takes deliveries of it. A tap goes
 * through `startWork`, which removes a food only after `handOver` has found a taker. A delivery
 * first reserves a place, then becomes part of the count when its flight ends, so fullness is
 * judged on both numbers together. A batch with a duration also runs down in `update` and empties
 * itself. Changes of the count go to the view before the event is dispatched.
 */
#include "game/kitchen/areas/dish_area_component.h"

#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"

namespace zr {

using Action = AreaComponentAction;

namespace {
constexpr float kFlightSeconds = 0.5f;
}

DishAreaComponent::DishAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> dishConfig)
    : BasicAreaComponent(owner, std::move(dishConfig)), count(row().originalCount) {}

void DishAreaComponent::reset() {
    // Makes commits still in flight stale, as each compares the run it started in with this
    // number.
    ++run_;
    count = row().originalCount;
    reserveCount = 0;
    keepTime = 0;
    paused = false;
    view().onDishCountChange(*this);
}

void DishAreaComponent::dispose() { ++run_; }

void DishAreaComponent::update(float dt) {
    if (paused || keepTime <= 0) return;
    keepTime = std::max(keepTime - dt, 0.0);
    if (keepTime <= 0) takeAll();
}

bool DishAreaComponent::isClosed() const { return !existsInLevel(row().supplyMaterial); }

// Giving

int DishAreaComponent::currentOutput() const {
    // A timed batch needs a count above zero; an endless bin gives food even at zero.
    const bool isEndless = row().limit <= 0 && row().duration <= 0;
    return count > 0 || isEndless ? row().supplyMaterial : 0;
}

ActionList DishAreaComponent::getValidActions() const {
    const int food = currentOutput();
    if (food <= 0) return {};
    // A tray that takes the food shuts out the other two choices.
    if (map().getTrayForFood(food)) return {Action::FOOD_TO_TRAY};
    ActionList actions;
    if (map().getCookerForInput(food)) actions.push_back(Action::FOOD_TO_COOKER);
    if (foodMan().canServeCustomer(food) && isOrdered(food)) actions.push_back(Action::FOOD_TO_CUSTOMER);
    return actions;
}

bool DishAreaComponent::startWork(Action action) {
    if (!handOver(action)) return false;
    takeOne();
    return true;
}

bool DishAreaComponent::handOver(Action action) {
    const int food = currentOutput();
    if (food <= 0) return false;
    if (action == Action::FOOD_TO_CUSTOMER) return serve(food);
    if (action == Action::FOOD_TO_COOKER) return map().provideFoodToCookArea(food, area);
    if (action != Action::FOOD_TO_TRAY) return false;
    const bool combined = row().combineFirst && map().provideFoodToCombineTrayArea(food, {}, area);
    if (!combined && !map().provideFoodToTrayArea(food, {}, area)) return false;
    if (!row().audioClickFood.empty()) SoundManager::ExecuteEvent(row().audioClickFood);
    return true;
}

void DishAreaComponent::takeOne() {
    // Only a stack with a limit is used up by giving; a batch keeps its count until its time ends.
    if (row().limit <= 0 || count <= 0) return;
    --count;
    announceTake();
}

void DishAreaComponent::takeAll() {
    if (count <= 0) return;
    count = 0;
    announceTake();
}

void DishAreaComponent::announceTake() {
    view().onDishCountChange(*this);
    if (count == 0)
        area->fsm->inputEvent(
            {.type = GameFSMEventType::DishAllTakeout, .component = this, .output = row().supplyMaterial});
    dispatch<DISH_COUNT_CHANGED>(this);
}

// Receiving

bool DishAreaComponent::isFull() const {
    // With limit 3, two on the shelf and one in flight it is full, so a second cooker cannot send
    // a food that has no place.
    if (row().limit > 0) return count + reserveCount >= row().limit;
    return row().limit < 0 && row().duration > 0 && count + reserveCount > 0;
}

bool DishAreaComponent::acceptFood(int foodId, BasicAreaComponent* from) {
    if (!canAcceptFood(foodId)) return false;
    reserveAdd();
    if (!from || row().status == "disable_fly_anim" || row().status == "disable_all_anim") {
        reserveCommit();
    } else {
        view().playReceiveOutput(foodId, from->area->view().getFoodPosition());
        commitAfterFlight();
    }
    return true;
}

/// On both clocks, since the flight goes on behind a popup that has stopped the level's.
void DishAreaComponent::commitAfterFlight() {
    const auto commit = [stack = Ref(this), run = run_] {
        if (stack && stack->run_ == run && stack->area->fsm) stack->reserveCommit();
    };
    Timer::getInstance()->addTimer(kFlightSeconds * 1000, commit, this);
    GameUtil::DelayCall(kFlightSeconds, commit);
}

void DishAreaComponent::reserveAdd() {
    ++reserveCount;
    // Limit 3 with 2 present: a second reservation stays at 1.
    if (row().limit > 0) reserveCount = std::min(reserveCount, row().limit - count);
}

void DishAreaComponent::reserveCommit() {
    // Takes all reservations at once: 1 on the shelf and 2 in flight make 3, and a commit right
    // after finds 0 to add.
    count = std::max(count + std::exchange(reserveCount, 0), 0);
    if (row().limit > 0) count = std::min(count, row().limit);
    // Each delivery gives the batch its full time again.
    if (row().duration > 0) keepTime = row().duration;
    view().onDishCountChange(*this);
    onCookFinished(0, row().supplyMaterial);
    dispatch<DISH_COUNT_CHANGED>(this);
}

}
