// How the strategy robot reads the kitchen when a level begins.
#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/devtools/robot/robot_search.h"
#include "game/devtools/strategy/area_robot.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"

namespace zr {

using Type = AreaComponentType;
using robotSearch::has;

namespace {
/// The foods of a stack or a tray, or the first food of a cooker.
std::vector<int> foodsOf(const BasicAreaComponent& component) {
    std::vector<int> foods;
    if (const auto* stack = dynamic_cast<const DishAreaComponent*>(&component))
        foods.push_back(stack->row().supplyMaterial);
    if (const auto* tray = dynamic_cast<const TrayAreaComponent*>(&component))
        for (const std::string& food : tray->row().supplyMaterials) foods.push_back(intOf(food));
    if (const auto* cooker = dynamic_cast<const CookAreaComponent*>(&component))
        if (const FormulaConfig* formula = cooker->cookContent->formulaOf(0)) foods.push_back(formula->output);
    return foods;
}
}

// The order matters. The next stops are found by searching the areas by type and, for trays, the
// formulas, so both come first. The collect and provide lists then read the next stops.
void AreaRobot::init(const Ref<GameFSM>& level) {
    fsm = level;
    loadFormulas();
    buildAreaDict();
    buildNextStopDict();
    buildPrepareList();
    buildCollectList();
    buildProvideList();
    buildProduceList();
}

void AreaRobot::loadFormulas() { formulas = fsm->config->mapDataConfig->formulaConfigs; }

void AreaRobot::buildAreaDict() {
    _activeAreas.clear();
    _areaIdDict.clear();
    _areaTypeDict.clear();
    for (MapSupplyArea* area : fsm->map->areas) {
        // Areas left out here can't be found as takers or producers, and they enter none of the
        // three lists.
        if (area->isClosed() || area->getComponentType() == Type::ANIM) continue;
        _activeAreas.push_back(area);
        _areaIdDict[area->areaId] = area;
        _areaTypeDict[area->getComponentType()].push_back(area);
    }
}

// Next stops

void AreaRobot::buildNextStopDict() {
    _nextDict.clear();
    // This goes over the whole map, so an area that buildAreaDict() left out can still have stops,
    // but its takers are among those that were kept.
    for (const MapSupplyArea* area : fsm->map->areas) {
        const Type type = area->getComponentType();
        if (type == Type::COOK) addCookerStops(*area);
        if (type != Type::DISH && type != Type::TRAY) continue;
        // Food on a stack may go to trays and cookers, food on a tray only to cookers. A tray
        // whose foods no cooker takes thus has no stops and ends up in `provideList`.
        for (const int food : foodsOf(*area->areaComponents.front())) {
            if (type == Type::DISH) addStops(*area, food, Type::TRAY);
            addStops(*area, food, Type::COOK);
        }
    }
}

void AreaRobot::addCookerStops(const MapSupplyArea& area) {
    const MapCookContent& content = *area.cookers().front()->cookContent;
    for (const int food : {content.getOutputByPhase(0), content.getOutput2ByPhase(0), content.getOutput3ByPhase(0),
                           content.getOutput4ByPhase(0)}) {
        // The loop ends at the first output that is unset or that a stack or tray takes; trays are
        // tried only if no stack takes it. With outputs 5, 6 and 7, where only cookers take 5 and
        // a tray takes 6, both are recorded and 7 is not looked at.
        if (food <= 0 || addStops(area, food, Type::DISH) || addStops(area, food, Type::TRAY)) return;
        addStops(area, food, Type::COOK);
    }
}

bool AreaRobot::addStops(const MapSupplyArea& area, int food, Type takerType) {
    bool isTaken = false;
    for (MapSupplyArea* taker : areasOf(takerType)) {
        if (!takes(*taker, food)) continue;
        // The entry is created only once a taker is found. canAreaProduce() and buildProvideList()
        // rely on this, since they read a present key as a real destination.
        _nextDict[area.areaId][food].push_back(taker);
        isTaken = true;
    }
    return isTaken;
}

bool AreaRobot::takes(const MapSupplyArea& area, int food) const {
    const BasicAreaComponent& first = *area.areaComponents.front();
    // A stack takes back nothing but the food it can give out itself.
    if (first.type == Type::DISH) return first.isOutput(food);
    if (first.type == Type::TRAY)
        return std::ranges::any_of(formulas, [&](const auto& formula) {
            return formula->ingredients.size() > 1 && first.isOutput(formula->output) &&
                   has(formula->ingredients, engine::toText(food));
        });
    // A machine may name its own food as the ingredient, but it takes nothing: that food is for the customers.
    return std::ranges::any_of(area.cookers(), [food](const CookAreaComponent* cooker) {
        const FormulaConfig* formula = cooker->cookContent->formulaOf(0);
        return formula && !cooker->cookContent->noInput() && has(formula->ingredients, engine::toText(food));
    });
}

// The lists

void AreaRobot::buildPrepareList() {
    prepareList = areasOf(Type::COOK);
    std::erase_if(prepareList, [this](const MapSupplyArea* area) {
        // Only cookers with a single component stay. One that starts by itself and needs no input
        // is dropped, as no tap is needed; one that starts by itself but waits for an ingredient
        // stays.
        return area->areaComponents.size() != 1 ||
               (area->cookers().front()->row().autoStart && getCookerInput(*area, 0) <= 0);
    });
}

void AreaRobot::buildCollectList() {
    collectList.clear();
    for (MapSupplyArea* area : areasOf(Type::COOK)) {
        const auto isEmptiedByHand = [&](const CookAreaComponent* cooker) {
            return !cooker->isAutoGather() && getNextStopCount(*cooker, &getAreaNextStops(*area)) > 0;
        };
        // One component that must be emptied by hand is enough for the whole area. Food that no
        // area takes next doesn't count, so cookers that serve customers directly are left out.
        if (std::ranges::any_of(area->cookers(), isEmptiedByHand)) collectList.push_back(area);
    }
}

void AreaRobot::buildProvideList() {
    provideList = _activeAreas;
    // Food that nothing in the kitchen takes further is treated as ready for the customers.
    std::erase_if(provideList, [this](const MapSupplyArea* area) { return !getAreaNextStops(*area).empty(); });
}

void AreaRobot::buildProduceList() {
    _foodComponentDict.clear();
    // The order sets the priority: the first type to offer a food claims its list, and later types
    // are refused. If a tray and a stack both offer food 8, only trays are listed. needAlloc()
    // depends on these lists never mixing types.
    for (const Type type : {Type::TRAY, Type::DISH, Type::COOK})
        for (const MapSupplyArea* area : areasOf(type))
            for (BasicAreaComponent* component : area->getComponentsOfType(type))
                for (const int food : foodsOf(*component))
                    if (ComponentList& producers = _foodComponentDict[food];
                        producers.empty() || producers[0]->type == type)
                        producers.push_back(component);
}

}
