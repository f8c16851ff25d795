// What a step of a tutorial shows on the guide overlay, and what it changes in the level.
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_combo_controller.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/page/customer_view.h"
#include "game/level/states/game_fsm.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

using engine::Any;
using Display = FTEStepDisplayType;

namespace {

constexpr float kSpotOpacity = 0.6f;
// Factor for setAccelerateMultiple() while a step hurries an area; ResumeAccelerateAreaCook sets
// it back to 1.
constexpr int kFastCooking = 3;

/// The things that a `ClickUI` binding names.
enum UiTarget {
    // These numbers overlap with FTEEventValue::ClickButton, so the binding's type decides the
    // meaning: 101 is this goal under ClickUI but PlayGame under ClickButton.
    kLikeGoal = 101,
    kTimeLimit = 102,
    kLeaveRule = 103,
    kLike = 110,
    kOrderedFood = 111,
    kOrder = 112,
    kLeaveRuleToo = 113,
};

// Text does not count as a number here, even if it consists of digits: it yields `otherwise`, just
// as an unset value does.
int intOr(const Any& value, int otherwise) { return value.isInteger() ? value.get<int>() : otherwise; }

// Targets

ObjectRef nodeOf(const MapSupplyArea* area) {
    // Null is passed along: without an area or a view there is no target, and callers need no
    // check of their own.
    const auto view = area ? ZRAreaView::of(*area) : nullptr;
    return view ? view->getViewRect() : nullptr;
}

ObjectRef progressBarOf(const MapSupplyArea* area) {
    const auto view = area ? ZRAreaView::of(*area) : nullptr;
    return view ? view->getViewRectWithProgress() : nullptr;
}

// Knows the four buttons below; any other ClickButton value gives no target.
ObjectRef findButton(const Ref<CookingTaskController>& hud, int button) {
    if (!hud) return nullptr;
    switch (button) {
        case FTEEventValue::UseSmallCake: return hud->ndSingleDiamond;
        case FTEEventValue::UseBigCake: return hud->ndWholeDiamond;
        case FTEEventValue::Combo: return hud->ndCombo->object();
        case FTEEventValue::ComboTimer: return hud->ndCombo->spProgressBg;
        default: return nullptr;
    }
}

/// `number` counts the waiting customers from 1.
Ref<CustomerView> findWaiting(const CustomerMan& customers, int number = 1) {
    const auto waiting = customers.getWaitingCustomers();
    // With two customers waiting, 1 and 2 give their views, while 0 and 3 give null. The range is
    // tested before the cast to size_t, which would turn a negative index into a huge one.
    return number >= 1 && number <= int(waiting.size()) ? waiting[size_t(number - 1)]->getView() : nullptr;
}

ObjectRef findUi(const GameFSM& level, int target, int detail) {
    const auto hud = level.map->getGameStatusController();
    const CustomerMan& customers = *level.customerMan;
    switch (target) {
        case kLikeGoal: return hud ? hud->ui_likeFly : nullptr;
        case kTimeLimit: return hud ? hud->sprTimeLimit : nullptr;
        case kLeaveRule:
        case kLeaveRuleToo: return hud ? hud->ndLevelFailConditionAngry : nullptr;
        case kLike: {
            const auto view = findWaiting(customers);
            return view ? view->getLikeSpriteRect() : nullptr;
        }
        case kOrderedFood:
            // Takes the first waiting customer whose view has a position for the food `detail`;
            // customers without a view are passed over.
            for (const auto& customer : customers.getWaitingCustomers())
                if (const auto view = customer->getView(); view && view->getFoodPosition(detail))
                    return view->getFoodPosition(detail);
            return nullptr;
        case kOrder: {
            // A binding without a second parameter arrives as -1 and means the first customer; 2
            // means the second.
            const auto view = findWaiting(customers, detail == -1 ? 1 : detail);
            return view ? view->getOrderFrameWorldBoundingBox() : nullptr;
        }
        default: return nullptr;
    }
}

ObjectRef findCustomer(const CustomerMan& customers, int which) {
    // With `which` at 1 the customer who last left unserved is preferred. If there is none, or the
    // view is gone, the first waiting customer stands in.
    const Ref<Customer> angry = which == 1 ? customers.getLatelyFailedLeaveCustomer() : nullptr;
    const auto view = angry && angry->getView() ? angry->getView() : findWaiting(customers);
    return view ? view->getViewRect() : nullptr;
}

// The number 5 gives one id, the text "5,7" gives two in the written order, and any other kind of
// value gives none. The order counts, because findAreaTarget() tries the ids from the front.
std::vector<int> areaIdsOf(const Any& written) {
    std::vector<int> ids;
    if (written.isInteger()) ids.push_back(written.get<int>());
    if (written.isText())
        for (const std::string& id : engine::split(written.get<std::string>(), ",")) ids.push_back(Util::toId(id));
    return ids;
}

// Changes

/// A player who owns none gets `count`.
void showBoostButton(const ObjectRef& button, BoostType boost, int count) {
    // The gift below does not depend on the button: without a HUD the player still receives the
    // boost. A count of 0 just shows the button.
    if (button) button->setActive(true);
    const auto boosts = BoostsMan::getInstance();
    if (count > 0 && boosts->getBoostCount(boost) == 0) boosts->addBoost(boost, count);
}

/// `phaseAndProgress`: "1-0.5" is the middle of phase 1.
void setCookProgress(const MapSupplyArea& area, const std::string& phaseAndProgress) {
    const auto parts = engine::split(phaseAndProgress, "-");
    // Text that does not split into exactly two parts changes nothing. The check for components
    // has to come before front(), which an empty list does not allow.
    if (parts.size() != 2 || area.areaComponents.empty()) return;
    // Looks at the first component alone; an area that does not begin with a cooker is left as it
    // is.
    if (const auto* cooker = dynamic_cast<CookAreaComponent*>(area.areaComponents.front()))
        cooker->cookContent->switchToPhaseProgress(engine::parseInt(parts[0]), GameUtil::floatParse(parts[1]));
}

// The tests exclude one another, so one call makes at most one change. `extraValue` matters to
// SetCookPhaseProgress alone.
void changeArea(MapSupplyArea& area, FTEStepChangeType type, const std::string& extraValue) {
    using enum FTEStepChangeType;
    if (type == PauseArea) area.pause();
    if (type == ResumeArea) area.resume();
    if (type == AccelerateAreaCook) area.setAccelerateMultiple(kFastCooking);
    if (type == ResumeAccelerateAreaCook) area.setAccelerateMultiple(1);
    if (type == SetCookPhaseProgress) setCookProgress(area, extraValue);
}

}

void FTEMan::_applyStep(const FTEStepConfig& step) {
    const bool teachesPudding = _doingConfig->fteId == FTEId::kPudding;
    // In the pudding tutorial taps do not pass through even if the step asks for it, because
    // awaitPuddingTap() handles them and dispatches the event itself.
    GuiderMan::getInstance()->initTouchEvent(step.clickThrough && !teachesPudding);
    // Clearing goes before showing, so a step can take away the old light spot and put up a new
    // one of the same type.
    for (const int type : step.clearList) _applyClear(Display(type));
    for (const auto& display : step.displayList) _applyDisplay(*display);
    if (teachesPudding) awaitPuddingTap();  // only now is the hole open
    _applyCircle(true);
    // Comes after the displays, so their targets are looked up in the kitchen as it was before
    // this change.
    _applyChange(FTEStepChangeType(step.changeType), step.changeValue, step.extraValue);
    // Has to stay last: if the step ends on Immediately, this enters the next step or ends the
    // tutorial, and _doingConfig may then be null or another guide.
    _checkNextEmptyStep();
}

/// The guide's callback serves one tap, and a tap for which nobody is waiting uses no pudding.
void FTEMan::awaitPuddingTap() {
    GuiderMan::getInstance()->regTouchClippingEvent([self = Ref(this)] {
        if (!self || !self->inDoing() || self->_doingConfig->fteId != FTEId::kPudding) return;
        // Registers again before dispatching, so the next tap is awaited even if the event moves
        // the tutorial on. Should it end the tutorial, the check above makes the leftover callback
        // do nothing.
        self->awaitPuddingTap();
        dispatch<WholeDiamondFoodClicked>();
    });
}

// The overlay

void FTEMan::_applyClear(Display type) const {
    const auto guider = GuiderMan::getInstance();
    switch (type) {
        case Display::Dark: return guider->hideGuide();
        // Both kinds of light spot are cut into the same stencil, so clearing either type removes
        // whichever is shown. The two arrow types below share hideArrow() in the same way.
        case Display::LightSpot:
        case Display::UntouchedLightSpot: return guider->clearClippingStencil();
        case Display::Arrow:
        case Display::ArrowWithOutHand: return guider->hideArrow();
        case Display::GuideInfo: return guider->hideTutorial();
        case Display::White: return guider->hideWhite();
        case Display::Circle: return guider->hideCircle();
        default: return;
    }
}

void FTEMan::_applyCircle(bool) const { GuiderMan::getInstance()->showCircle(); }

void FTEMan::report(const std::vector<NewGuideBM>& steps) {
    for (const NewGuideBM& step : steps) {
        BrightmoorHelper::Track("newGuide", {step.actionId, step.stepId});
        engine::logInfo("----------------------------newGuide:", step.actionId, " ", step.stepId);
    }
}

std::optional<DisplayRect> FTEMan::getDisplayRect(const FTEStepDisplayConfig& display) {
    if (!display.circleInfo) return std::nullopt;
    // A scale of 1.5 is kept, while 0 or less is passed on as -1.
    DisplayRect circle(display.circleInfo->scale > 0 ? display.circleInfo->scale : -1);
    circle.guideTipType = GuideTipType(display.circleInfo->guideTipType);
    return circle;
}

void FTEMan::_applyDisplay(const FTEStepDisplayConfig& display) const {
    const auto& binding = display.rectBindEvent;
    engine::logInfo("----------------------------_applyDisplay:", _doingConfig->fteId, " ", display.type, " ",
                    binding ? engine::toJson(*binding) : "", " ", _doingConfig->temp);
    // Reported before anything is drawn and whatever the display's type, which is why
    // _updateNewGuideInfo() can use a blank display as a mere carrier.
    report(display.newGuideBM);

    const auto guider = GuiderMan::getInstance();
    // Hints take the dark cover away and forced tutorials put it up. A new-food guide does neither
    // here and gets it through a Dark display.
    if (isUnforcedNewguide())
        guider->hideGuide();
    else if (!_doingNewFood)
        guider->showDark(false);

    FilterAction filter;
    // Fills `filter` as a side effect when the target is an area to be tapped; otherwise its
    // action stays empty and installFilter() does nothing.
    const ObjectRef target = _getDisplayRect(display, filter);
    const int direction = intOr(display.value, 0), animation = intOr(display.animateValue, 0);
    // Direction 1 flips across x, 2 across both axes, 3 across y. Zero, which also stands for a
    // missing value, flips neither and turns on the `direction <= 0` argument below.
    const bool flipX = direction == 1 || direction == 2, flipY = direction == 2 || direction == 3;
    // Animation 2 asks for three taps if the game is in that mode and falls back to two if not; 1
    // means two taps in either case, and other values give no special hand.
    const bool tapsThrice = animation == 2 && GameMan::getInstance()->getTribleClickMode();
    const char* hand = tapsThrice ? "tripleClick" : animation == 1 || animation == 2 ? "doubleClick" : "";
    const auto installFilter = [&] {
        // An empty filter is not installed, so a display without a tappable area keeps the one
        // that an earlier display of the same step has set.
        if (filter.action) guider->setClippingLayerFilter(filter);
    };
    switch (Display(display.type)) {
        case Display::Dark:
            if (!isUnforcedNewguide()) guider->showDark(false);
            break;
        case Display::LightSpot:
            guider->showRectGuide(target, kSpotOpacity, true,
                                  binding && binding->type == int(FTEEventType::ClickScorchFoodArea));
            installFilter();
            break;
        // Lights the target without installing a filter, so the guide does not tap the area for
        // the player.
        case Display::UntouchedLightSpot: guider->showRectGuide(target, kSpotOpacity, false, true); break;
        case Display::Arrow:
            guider->showArrow(target, flipX, flipY, direction <= 0, hand);
            installFilter();
            break;
        case Display::Hand:
            guider->showFlipArrowWithoutChalk(target, flipX, flipY, direction <= 0, hand);
            installFilter();
            break;
        case Display::ArrowWithOutHand:
            guider->showArrowWithoutHand(target);
            installFilter();
            break;
        case Display::GuideInfo: guider->showTutorial(intOr(display.value, 0)); break;
        case Display::White: guider->showWhite(); break;
        default: break;
    }

    // The display's own circle settings take precedence; the iPad refresh is used when it has
    // none.
    if (const auto circle = getDisplayRect(display))
        guider->refrechCircleInfo(*circle);
    else if (GameUtil::IsIpad())
        guider->RefreshCircleInfoIpad();
}

/// Where the target is an area that the player may tap, `filter` makes the guide tap it.
ObjectRef FTEMan::_getDisplayRect(const FTEStepDisplayConfig& display, FilterAction& filter) const {
    if (!display.rectBindEvent) return nullptr;
    const FTERectBindEvent& binding = *display.rectBindEvent;
    const Ref<Map> board = _fsm->map;
    const auto tapping = [&](const AreaList& areas, const ObjectRef& target) {
        // The wasted and burnt areas arrive as a list of one that may hold null, so an empty check
        // alone would not do.
        if (!areas.empty() && areas.front())
            filter = {[board](auto& object, auto& allowed) { board->setSpecifiedAreas(object, allowed); },
                      board->object(), Any(areas)};
        return target;
    };
    MapSupplyArea* const burnt = board->latelyFoodScorchedArea.get();
    MapSupplyArea* const wasted = board->latelyFoodWastedArea.get();
    // Becomes -1 for text, so cases that accept text have to read binding.param1 themselves, as
    // ClickUI and ClickArea do.
    const int first = intOr(binding.param1, -1);
    switch (FTEEventType(binding.type)) {
        // FoodScorched and FoodWasted just point at the area. The Click variants further down
        // point at the same node and also let the player tap it.
        case FTEEventType::FoodScorched: return nodeOf(burnt);
        case FTEEventType::FoodWasted: return nodeOf(wasted);
        case FTEEventType::SuperCookWorked: return progressBarOf(board->latelyWorkedSuperCookArea.get());
        case FTEEventType::ClickButton: return findButton(board->getGameStatusController(), first);
        case FTEEventType::ClickUI:
            // Text is looked up by name in the scene, while a number is one of the UiTarget
            // values.
            if (binding.param1.isText()) return engine::find(binding.param1.get<std::string>());  // part of the room
            return findUi(*_fsm, first, intOr(binding.param2, -1));
        case FTEEventType::ClickCustomer: return findCustomer(*_fsm->customerMan, first);
        case FTEEventType::ClickWastedFoodArea: return tapping({wasted}, nodeOf(wasted));
        case FTEEventType::ClickScorchFoodArea: return tapping({burnt}, nodeOf(burnt));
        case FTEEventType::ClickArea: {
            AreaList tappable;
            // findAreaTarget() also fills `tappable`, so it has to run before tapping() reads the
            // list; nesting the two calls would leave that order open.
            const ObjectRef target = findAreaTarget(binding, tappable);
            return tapping(tappable, target);
        }
        default: return nullptr;
    }
}

/// The first of the named areas that this kitchen has. A new dish is served from whichever tray it stands on.
ObjectRef FTEMan::findAreaTarget(const FTERectBindEvent& binding, AreaList& tappable) const {
    const Map& board = *_fsm->map;
    for (const int id : areaIdsOf(binding.param1)) {
        MapSupplyArea* const area = board.findAreaById(id);
        // An id that this kitchen lacks is skipped: for "5,7" without an area 5, area 7 becomes
        // the target.
        if (!area) continue;
        tappable = {area};
        // The naming step that _startGuide() put at the front carries the dish id. Zero means no
        // dish and leaves the list of trays empty.
        const int dish = _doingNewFood ? _doingConfig->stepList.front()->changeValue : 0;
        const AreaList trays = dish ? board.findAllAreasByFoodId(dish, AreaComponentType::TRAY) : AreaList();
        // The search through the trays is for a binding with a single number that is itself a tray
        // of the dish. Other bindings point at the area found, with its progress bar if the second
        // parameter is 1.
        if (!binding.param1.isInteger() || std::ranges::count(trays, area) == 0)
            return intOr(binding.param2, -1) == 1 ? progressBarOf(area) : nodeOf(area);

        // If the binding names tray 5 but the dish stands on tray 6, both the pointer and the
        // tappable area move to 6.
        for (MapSupplyArea* tray : trays)
            if (const auto tap = Map::getWinner(tray->areaComponents); tap && tap->component->currentOutput() == dish) {
                tappable = {tray};
                return nodeOf(tray);
            }
    }
    return nullptr;
}

// The level

void FTEMan::noteHold(Change change) {
    using enum FTEStepChangeType;
    const auto [type, value] = change;
    // The entry stored is the change that undoes the hold. Pausing area 5 inserts ResumeArea with
    // 5, and pausing it again adds nothing, since a set keeps one copy; resuming area 5 erases it.
    const auto track = [&](bool holds, bool releases, Change release) {
        if (holds) releases_.insert(release);
        if (releases) releases_.erase(release);
    };
    // GameState is its own opposite: 0 stops the clock and notes GameState with 1, and a later
    // nonzero value erases that note.
    track(type == GameState && value == 0, type == GameState && value != 0, {GameState, 1});
    // The area id is part of the entry, so two held areas are released independently.
    track(type == PauseArea, type == ResumeArea, {ResumeArea, value});
    track(type == AccelerateAreaCook, type == ResumeAccelerateAreaCook, {ResumeAccelerateAreaCook, value});
    track(type == SetCustomerBookingCount && value > 0, type == SetCustomerBookingCount && value <= 0,
          {SetCustomerBookingCount, 0});
    // Position 0 is a real position, so the hold begins at 0 and a negative value releases it. For
    // the booking count above, 0 is already the release.
    track(type == FixedCustomerTakeoutPositionIndex && value >= 0,
          type == FixedCustomerTakeoutPositionIndex && value < 0, {FixedCustomerTakeoutPositionIndex, -1});
    constexpr std::pair<FTEStepChangeType, FTEStepChangeType> kPlainPairs[] = {
        {PauseAllArea, ResumeAllArea},
        {AddSuperCooker, DeleteSuperCooker},
        {PauseCustomerQueue, ResumeCustomerQueue},
        {PauseCustomer, ResumeCustomer},
        {PauseCustomerPatience, ResumeCustomerPatience},
        {PauseCombo, ResumeCombo},
        {PauseComboWithoutSlow, ResumeCombo}};
    // These changes concern the whole level, so the value is stored as 0 whatever the step gives.
    // Both ways to pause the combo share one ResumeCombo entry.
    for (const auto& [hold, release] : kPlainPairs) track(type == hold, type == release, {release, 0});
}

/// Cookers go on with the clock, as after a lost focus. One that a step holds would finish before the step that waits
/// for it.
void FTEMan::pauseHeldAreas() const {
    // The entries are releases, so finding ResumeArea here means that the area is still held.
    // Pausing directly and not through _applyChange() leaves the set unchanged while it is walked.
    for (const auto& [release, areaId] : releases_) {
        if (release == FTEStepChangeType::ResumeAllArea) _fsm->map->pause();
        if (release != FTEStepChangeType::ResumeArea) continue;
        if (MapSupplyArea* area = _fsm->map->findAreaById(areaId)) area->pause();
    }
}

void FTEMan::_applyChange(FTEStepChangeType type, int value, const std::string& extraValue) {
    engine::logInfo("_applyChange:", engine::enumNames<FTEStepChangeType>().nameOf(int(type)));
    // Noted before the change is made, so a handler that runs during the change finds releases_ up
    // to date. A release passes through here too and erases its own entry.
    noteHold({type, value});
    // Needs a registered level; clear() and registerGameFSM() empty releases_ so that abandon()
    // brings no stale entry here.
    Map& board = *_fsm->map;
    CustomerMan& customers = *_fsm->customerMan;
    const auto hud = board.getGameStatusController();
    using enum FTEStepChangeType;
    switch (type) {
        case GameState: return value == 0 ? Timer::getInstance()->pause() : Timer::getInstance()->resume();

        case PauseArea:
        case ResumeArea:
        case AccelerateAreaCook:
        case ResumeAccelerateAreaCook:
        case SetCookPhaseProgress:
            // For these five types `value` is an area id; an id that the kitchen lacks changes
            // nothing.
            if (MapSupplyArea* area = board.findAreaById(value)) changeArea(*area, type, extraValue);
            return;
        case PauseAllArea: return board.pause();
        case ResumeAllArea: return board.resume();
        case AddSuperCooker: return board.setLimitScorchedForCook();
        case DeleteSuperCooker: return board.resetLimitScorchedForCook();
        case RecoverWastedFood:
            // The map remembers the last wasted area and food; if no area is noted, there is
            // nothing to bring back.
            if (board.latelyFoodWastedArea) board.latelyFoodWastedArea->recoverFood(board.latelyFoodWastedId);
            return;
        case WasteRecoveredFood:
            if (board.latelyFoodRecoveredArea) board.latelyFoodRecoveredArea->wasteFood();
            return;
        case ForceAddFoodInTray: return void(board.provideFoodToTrayArea(value));
        case ForceAddFoodInDish: return void(board.provideFoodToDishArea(value));
        case ForceAddFoodInCook: return void(board.forceAddFoodInCook(value));

        case PauseCustomerQueue: return customers.pauseQueue();
        case ResumeCustomerQueue: return customers.resumeQueue();
        case PauseCustomer: return customers.pauseCustomer();
        case ResumeCustomer: return customers.resumeCustomer();
        case PauseCustomerPatience: return customers.pauseCustomerPatience();
        case ResumeCustomerPatience: return customers.resumeCustomerPatience();
        case SetCustomerBookingCount: return customers.setCustomerBookingCount(value);
        case FixedCustomerTakeoutPositionIndex: return customers.setFixedTakeoutPositionIndex(value);
        case ForceProduceCustomer: return customers.addCustomerImmediate(value);
        case SetCustomerPatienceStage:
            // Reaches the customers waiting at this moment; those who arrive later keep their own
            // stage.
            for (const auto& customer : customers.getWaitingCustomers()) customer->setPatienceStage(value);
            return;

        case ShowSmallCake:
            // Here `value` is the number of boosts for a player who owns none. A missing HUD gives
            // a null button, which showBoostButton() accepts.
            return showBoostButton(findButton(hud, FTEEventValue::UseSmallCake), BoostType::CUPCAKE, value);
        case ShowBigCake: return showBoostButton(findButton(hud, FTEEventValue::UseBigCake), BoostType::PUDDING, value);
        case PauseCombo: return dispatch<COMBO_PAUSED>();
        case PauseComboWithoutSlow: return dispatch<COMBO_PAUSED_NO_SLOW>();
        case ResumeCombo: return dispatch<COMBO_RESUMED>();

        case None:
        // The two Enter types change nothing in the level: _startGuide() reads them from a
        // tutorial's beginning to choose the kind of guide.
        case EnterNewFoodGuide:
        case EnterSilenceGuide: return;
    }
}

}
