/*
 * Runs one cooker: it decides which food may enter, what a tap can do, and where the finished food
 * goes. Timing and phases live in `cookContent`; this class adds the rules around it. A tap goes
 * from `getValidActions` to `startWork`, which hands the food on and then empties the cooker
 * through `takeOutput`, where cleaning and automatic cooking follow. `onMapInit` has to bind the
 * stacks or trays first, because idleness and targets depend on them.
 */
#include "game/kitchen/areas/cook_area_component.h"

#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"

namespace zr {

using Action = AreaComponentAction;

CookAreaComponent::CookAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> cookConfig)
    : CookAreaComponent(owner, std::move(cookConfig), std::make_unique<MapCookContent>()) {}

CookAreaComponent::CookAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> cookConfig,
                                     std::unique_ptr<MapCookContent> content)
    : BasicAreaComponent(owner, std::move(cookConfig)), cookContent(std::move(content)) {
    // Called from a constructor, so the part of a derived cooker does not exist yet and virtual
    // calls on `*this` stop at this class.
    initCookContent();
}

void CookAreaComponent::initCookContent() { cookContent->init(row(), *area, *this); }

void CookAreaComponent::onMapInit() {
    bindDishes = map().getSortedAreas(row().bindDishAreas);
    // Trays are bound only if the row names no stacks, so at most one of the two lists is filled.
    if (row().bindDishAreas.empty()) bindTrays = map().getSortedAreas(row().bindTrayAreas);
    // The target learns of this cooker too, so that it can find who delivers to it.
    for (MapSupplyArea* stack : bindDishes) stack->addComponentBinder(AreaComponentType::DISH, *this);
    for (MapSupplyArea* tray : bindTrays) tray->addComponentBinder(AreaComponentType::TRAY, *this);
}

bool CookAreaComponent::isIdle() const {
    // An area may hold both the cooker and the stack that it fills: asking that one would never end.
    const auto isFree = [this](const MapSupplyArea* bound) { return bound == area || bound->isIdle(); };
    // With nothing bound, `all_of` is true for the empty list and only the cooker's own state
    // counts.
    return !cookContent->cooking && std::ranges::all_of(bindDishes.empty() ? bindTrays : bindDishes, isFree);
}

bool CookAreaComponent::isClosed() const {
    // A cooker without a formula is closed; with one it is open as soon as one of the four outputs
    // exists in the level.
    const FormulaConfig* formula = cookContent->formulaOf(0);
    if (!formula) return true;
    const std::array outputs{formula->output, formula->output2, formula->output3, formula->output4};
    return std::ranges::none_of(outputs, [this](int food) { return existsInLevel(food); });
}

int CookAreaComponent::currentOutput() const { return cookContent->currentOutput(); }

// Taking a food in

bool CookAreaComponent::_canAcceptFood(int foodId) const {
    return foodId == row().supplyMaterial && isIdle() && !cookContent->noInput();
}

CookAreaComponent* CookAreaComponent::_findWaitingComponent() const {
    // The cast gives null both for no active component and for one that is not a cooker.
    auto* cooker = dynamic_cast<CookAreaComponent*>(area->findActiveComponent());
    return cooker && cooker->isWaitingRecook() ? cooker : nullptr;
}

/// The food joins the one that waits in another cooker of the area, and together they are this one's input.
bool CookAreaComponent::_canAddFood(int foodId, const CookAreaComponent* waiting) const {
    if (!waiting) return false;
    // If 12 waits and 5 arrives, and the two combine into 20, the food is accepted only by an idle
    // cooker whose `supplyMaterial` is 20.
    const int joined = foodMan().getCombineOutput({engine::toText(waiting->currentOutput())}, foodId);
    return joined > 0 && _canAcceptFood(joined);
}

bool CookAreaComponent::canAcceptFood(int foodId) const {
    // While another part of the area is busy, a food can enter only by joining one that waits
    // there.
    return area->isIdle() ? _canAcceptFood(foodId) : _canAddFood(foodId, _findWaitingComponent());
}

bool CookAreaComponent::acceptFood(int foodId, BasicAreaComponent* /*from*/) {
    if (!_canAcceptFood(foodId)) {
        CookAreaComponent* waiting = _findWaitingComponent();
        if (!_canAddFood(foodId, waiting)) return false;
        // Goes straight to the content, past this class's `takeOutput`, so emptying the waiting
        // cooker triggers neither cleaning nor automatic cooking there.
        waiting->cookContent->takeOutput(false);
    }
    startWork(Action::START_COOK);
    return true;
}

bool CookAreaComponent::canAutoRecook(const CookAreaComponent& waitingComponent) const {
    return row().autoStart && _canAcceptFood(waitingComponent.currentOutput());
}

bool CookAreaComponent::checkRecook(CookAreaComponent& waitingComponent) {
    // Tested before anything is taken, so a refusal leaves the waiting food where it is.
    if (!canAutoRecook(waitingComponent)) return false;
    waitingComponent.cookContent->takeOutput(false);
    startWork(Action::START_COOK);
    return true;
}

// Taps

ActionList CookAreaComponent::getValidActions() const {
    const int food = currentOutput();
    return food > 0 ? outputActions(food) : startActions();
}

ActionList CookAreaComponent::startActions() const {
    if (row().autoStart) return {};
    // A cooker that needs no input can be started by hand, but only while the whole area is idle.
    if (area->isIdle() && cookContent->noInput()) return {Action::START_COOK};
    const CookAreaComponent* waiting = _findWaitingComponent();
    if (waiting && _canAcceptFood(waiting->currentOutput())) return {Action::TAKE_AND_START_COOK};
    return {};
}

ActionList CookAreaComponent::outputActions(int foodId) const {
    // Several actions may be listed and the highest value wins: a food that fits a tray (4) and is
    // also ordered (3) goes to the tray. Throwing (1) is therefore the last resort.
    ActionList actions;
    if (row().foodToDishOnly) {
        if (map().getDishForFood(foodId, bindDishes)) actions.push_back(Action::FOOD_TO_DISH);
    } else {
        if (map().getTrayForFood(foodId, bindTrays)) actions.push_back(Action::FOOD_TO_TRAY);
        if (map().getCookerForInput(foodId)) actions.push_back(Action::FOOD_TO_COOKER);
        if (foodMan().canServeCustomer(foodId) && isOrdered(foodId)) actions.push_back(Action::FOOD_TO_CUSTOMER);
        if (map().getSpareForFood(foodId)) actions.push_back(Action::FOOD_TO_SPARE);
    }
    if (row().throwable || foodMan().isFoodScorched(foodId)) actions.push_back(Action::THROW_FOOD);
    return actions;
}

bool CookAreaComponent::startWork(Action action) {
    // Read before the switch, because `takeOutput` empties the cooker.
    const int food = currentOutput();
    switch (action) {
        case Action::THROW_FOOD: throwFood(); break;
        case Action::FOOD_TO_SPARE: moveToSpares(); break;
        case Action::FOOD_TO_TRAY: moveToTrays(); break;
        case Action::FOOD_TO_DISH: moveToDishes(); break;
        case Action::TAKE_AND_START_COOK: takeOverAndStart(); break;
        case Action::FOOD_TO_CUSTOMER:
            // The food leaves only after a customer took it; otherwise it stays for another try.
            // Handing it to another cooker follows the same rule.
            if (serve(food)) takeOutput(false);
            break;
        case Action::FOOD_TO_COOKER:
            if (food > 0 && map().provideFoodToCookArea(food, area)) takeOutput(false);
            break;
        case Action::START_COOK:
            // Tested again because `acceptFood` and `checkRecook` come here without a tap; a busy
            // cooker ignores the request.
            if (isIdle()) cookContent->startCook();
            break;
        case Action::FOOD_CHANGE:
        case Action::STIR:
        case Action::NONE: break;
    }
    // True says that the action was handled, not that a food has moved.
    return true;
}

/// Whatever is thrown out of a cooker counts as burnt.
void CookAreaComponent::throwFood() {
    const int wasted = currentOutput();  // 0 of an idle cooker: a lesson wastes the foods of a whole area
    takeOutput(true);
    rememberWaste(wasted);
    area->fsm->inputEvent({.type = GameFSMEventType::FoodWasted,
                           .foodId = engine::toText(wasted),
                           .cookContent = cookContent.get(),
                           .isFoodScorched = true});
    view().playThrowSmoke("Particles/Partical_Prefab/P001_Chef/black_smoke.prefab");
}

/// One done food is `getGatherCount` portions. Once the first has found a place, those that find none are lost.
void CookAreaComponent::placePortions(const std::function<bool(int foodId)>& place) {
    const int food = currentOutput();
    int placed = 0;
    while (placed < getGatherCount() && place(food)) ++placed;
    // Emptied once for all portions: with a count of 3 and room for 2, `placed` ends at 2 and the
    // third portion is gone. At 0 the food stays in the cooker.
    if (placed > 0) takeOutput(false);
}

void CookAreaComponent::moveToSpares() {
    if (isFoodDone()) placePortions([this](int food) { return map().provideFoodToSpareArea(food, area); });
}

void CookAreaComponent::moveToTrays() {
    if (!isFoodDone()) return;
    cookContent->stopWorkSound();
    if (!row().audioPutToTray.empty()) SoundManager::ExecuteEvent(row().audioPutToTray);
    placePortions([this](int food) {
        // Trays where the food completes a combination come first; only if none takes it does the
        // plain search below run, once for each portion.
        if (!row().ignoreCombineFirst && map().provideFoodToCombineTrayArea(food, bindTrays, area)) return true;
        return map().provideFoodToTrayArea(food, bindTrays, area);
    });
}

void CookAreaComponent::moveToDishes() {
    cookContent->stopWorkSound();
    // The map does the gathering from `cookContent`, so there is no `takeOutput` here as in the
    // other moves.
    if (map().getDishForFood(currentOutput(), bindDishes)) map().gatherCookFood(*cookContent, false, false);
}

void CookAreaComponent::takeOverAndStart() {
    CookAreaComponent* waiting = _findWaitingComponent();
    // Only the waiting cooker and idleness are checked again; that the food fits was settled in
    // `startActions`.
    if (!waiting || !isIdle()) return;
    // The waiting food is this cooker's input, so it is taken out before cooking starts.
    waiting->cookContent->takeOutput(false);
    cookContent->startCook();
}

void CookAreaComponent::takeOutput(bool isThrow, bool isForRecook, bool ignoreAuto) {
    cookContent->takeOutput(isThrow);
    // Food that moves on to be cooked again counts neither for cleaning nor as a reason to start
    // the next round.
    if (isForRecook) return;
    // Cleaning is counted before automatic cooking gets its chance to start.
    checkClean();
    if (!ignoreAuto) cookContent->checkAutoCook();
}

bool CookAreaComponent::checkClean() {
    // The first `CLEAN` cooker of the area does the counting for its neighbours, and its answer is
    // the result; an area without one gives false.
    for (CookAreaComponent* cooker : area->cookers())
        if (CookSubType(cooker->row().cookType) == CookSubType::CLEAN) return cooker->addAndCheckClean();
    return false;
}

}
