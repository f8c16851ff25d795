// The guides whose steps the runner makes from the running kitchen: a new food, and the hint for an idle player.
#include "game/config/tutorial_config.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

using Display = FTEStepDisplayType;
using Type = AreaComponentType;

namespace {

// The list keeps the step through a pointer, so the returned reference stays usable after this
// handle is gone and after later steps are appended.
FTEStepConfig& addFoodStep(FTEConfig& guide, FTEEventType endsOn) {
    const auto step = guide.stepList.emplace_back(FTEStepConfig::create());
    step->clearList = {int(Display::Dark), int(Display::LightSpot), int(Display::Arrow), int(Display::Circle)};
    step->finishInputEvent->type = int(endsOn);
    return *step;
}

}

std::shared_ptr<FTEStepDisplayConfig> FTEMan::_createDisplayConfig(Display type, int areaId) {
    const auto display = std::make_shared<FTEStepDisplayConfig>();
    display->type = int(type);
    display->rectBindEvent =
        std::make_shared<FTERectBindEvent>(FTERectBindEvent{int(FTEEventType::ClickArea), areaId, {}});
    return display;
}

// Steps follow the order of cooking: an optional recipe card, then the parts, then the food
// itself. With the procedure "11", "12" and food 20, it tries 11 on COOK and DISH, 12 on COOK and
// DISH, then 20 on COOK, DISH and TRAY.
FTEMan::Tutorial FTEMan::_generateNewFoodGuideConfig(int fteId, int foodId) const {
    const Tutorial guide = FTEConfig::create();
    guide->fteId = fteId;

    // An unknown food only costs the recipe card; the area steps below are still tried.
    const FoodConfig* food = _fsm->foodMan->getFoodById(foodId);
    const auto tip = food ? GuiderMan::getInstance()->getTutorialConfig(food->guideHintId) : nullptr;
    if (tip && tip->needFormula) {
        const auto recipe = std::make_shared<FTEStepDisplayConfig>();
        recipe->type = int(Display::GuideNewFoodInfo);
        recipe->value = foodId;
        addFoodStep(*guide, FTEEventType::Immediately).displayList = {recipe};
    }

    // A kitchen without such an area gets no step for it. The check also keeps the promise that
    // _addFoodStepByArea relies on: the group is never empty.
    const auto addSteps = [&](int made, std::initializer_list<Type> types) {
        for (const Type type : types)
            if (const C_CacheArea group{_fsm->map->findAllAreasByFoodId(made, type), type}; !group.area.empty())
                _addFoodStepByArea(*guide, group);
    };
    for (const std::string& part : _fsm->foodMan->getMakeProcedureForFood(engine::toText(foodId)))
        addSteps(engine::parseInt(part), {Type::COOK, Type::DISH});
    addSteps(foodId, {Type::COOK, Type::DISH, Type::TRAY});
    return guide;
}

/// The hand points at the first area of the group, but any of them ends the step.
void FTEMan::_addFoodStepByArea(FTEConfig& guide, const C_CacheArea& group) {
    // Needs a group with at least one area. The first one also decides for the whole group which
    // steps are added.
    const MapSupplyArea& first = *group.area.front();
    engine::Any::List ids;
    for (const MapSupplyArea* area : group.area) ids.emplace_back(area->areaId);
    // This step sets no arrow, since the player has nothing to tap until the work is over.
    const auto wait = [&] { addFoodStep(guide, FTEEventType::AreaWorkFinished).finishInputEvent->param1 = ids; };
    const auto tap = [&] {
        FTEStepConfig& step = addFoodStep(guide, FTEEventType::ClickArea);
        step.finishInputEvent->param1 = ids;
        step.displayList = {_createDisplayConfig(Display::Arrow, first.areaId)};
    };

    const BasicAreaComponent* component = first.getComponent(group.componentType);
    // A cooker that neither starts nor gathers by itself gets three steps: tap, wait, tap. One
    // that does both gets only the wait.
    if (const auto* cooker = dynamic_cast<const CookAreaComponent*>(component)) {
        if (!cooker->isAutoStart()) tap();
        wait();
        if (!cooker->isAutoGather()) tap();
        return;
    }
    // A dish area that depends on input must finish its work before the tap; others get the tap
    // alone.
    if (const auto* stack = dynamic_cast<const DishAreaComponent*>(component); stack && stack->isDependInput()) wait();
    tap();
}

// Keeps the first step and replaces what an earlier hint put behind it. Without an area to point
// at, the guide stays at that one step and _work is left as it was.
void FTEMan::_fillSmartGuide(FTEConfig& guide) const {
    guide.stepList.resize(1);
    SmartMan& hint = *_fsm->smartMan;
    hint.currentActionArea = hint._getNextActionArea();
    if (hint.currentActionArea <= 0) return;
    // From here on checkInvalidate and onClickArea may withdraw the hint, so the area they compare
    // with has to be stored already.
    hint._work = true;
    const auto step = guide.stepList.emplace_back(FTEStepConfig::create());
    step->clearList = {int(Display::Dark), int(Display::LightSpot), int(Display::Arrow)};
    step->displayList = {_createDisplayConfig(Display::Hand, hint.currentActionArea)};
    // SmartMan::invalidate sends this event, so the step ends whether the player taps or the
    // kitchen changes.
    step->finishInputEvent->type = int(FTEEventType::SmartInvalidate);
}

}
