#pragma once
#include "game/devtools/strategy/robot_order.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"

namespace zr {

/// The strategy robot's picture of the kitchen: which area gives which food to which, built once for a level, and
/// answers about what lies where now. A search that finds nothing returns null.
class AreaRobot {
public:
    using NextStops = std::map<int, AreaList>;  ///< by food: the areas that can take it next
    using Ids = std::vector<std::string>;
    static constexpr float MIN_TIME_COLLECT = 3;  ///< seconds before a food burns

    AreaList prepareList;  ///< cookers that a tap starts
    AreaList collectList;  ///< cookers that a tap empties
    AreaList provideList;  ///< areas whose food goes to the customers

    void init(const Ref<GameFSM>& level);  // "area_robot_graph.cpp"
    void printNextDict() const {}

    // The graph
    const NextStops& getAreaNextStops(const MapSupplyArea& area) const;
    int getNextStopCount(const CookAreaComponent& component, const NextStops* nexts) const;
    AreaList getPrepareAreas(int food) const;  ///< 0: for any food
    bool canAreaProduce(const MapSupplyArea& area, int food) const { return getAreaNextStops(area).contains(food); }
    const AreaList& getCollectAreas() const { return collectList; }
    const AreaList& getProvideAreas() const { return provideList; }
    int getCookerInput(const MapSupplyArea& cooker, int index) const;  ///< 0: it needs none

    // Cookers now
    int getAreaOutput(const MapSupplyArea& area) const;
    MapSupplyArea* findOutputArea(int food) const;
    int getAcceptableCount(const CookAreaComponent& component, const NextStops& nexts) const;
    int getCookingCount(int food) const;  ///< portions that cook or are done
    CookAreaComponent* findScorchedComponent() const;
    CookAreaComponent* getDoneComponent(const MapSupplyArea& cooker) const;
    CookAreaComponent* getHurryCollectComponent() const;
    MapSupplyArea* getCollectBlockArea(int output) const;  ///< a busy tray behind the one that would get the food
    MapSupplyArea* canCollectFood(int food) const;
    static int portionsOf(const CookAreaComponent& cooker);

    // Formulas. The content of a food is its ingredients, or the food itself when it has none.
    const Ids& getIngredients(int output) const;
    bool canMakeUpWith(int output, int input) const;  ///< all the content of `input` belongs to `output`
    Ids getNextIngredients(int food, const BasicAreaComponent& component) const;
    bool canEasyMakeUp(int food, const BasicAreaComponent& component) const;  ///< with taps on stacks alone

    // Producers: the trays that can hold a food, else the stacks of it, else its cookers
    BasicAreaComponent* getComponentForFood(int food) const;  ///< a stack that offers it
    BasicAreaComponent* getAcceptTrayComponent(int food) const;
    BasicAreaComponent* findTargetComponent(int food) const;   ///< the free tray that is closest to it
    BasicAreaComponent* findPerfectComponent(int food) const;  ///< a free tray that holds it
    MapSupplyArea* findBaseArea(int food) const;               ///< a stack whose tap begins it on a free, empty tray
    bool needAlloc(int food) const;                            ///< it comes together on a tray
    int getDoneCount(int food) const;
    std::vector<int> getDoneFoods() const;
    bool isAllComponentHadFood() const;

    // The mark that ties a tray to an order
    static void freeArea(MapSupplyArea& area) { area._alloc = kFree; }
    static void allocArea(MapSupplyArea& area) { area._alloc = kBusy; }
    static void markArea(MapSupplyArea& area) { area._alloc = kDone; }
    static bool isAreaAlloc(const MapSupplyArea& area) { return area._alloc > kFree; }
    static bool isAreaBusy(const MapSupplyArea& area) { return area._alloc == kBusy; }
    static bool isAreaDone(const MapSupplyArea& area) { return area._alloc == kDone; }

    // Orders
    /// Without a `component` it asks about the order's own tray, or the best free one.
    MakeCheck canMakeOrder(const Order& order, BasicAreaComponent* component) const;
    MapSupplyArea* findOrderProvider(const Order& order) const;
    BasicAreaComponent* getOrderComponent(const Order& order) const { return order.component.get(); }

private:
    static constexpr int kFree = 0, kBusy = 1, kDone = 2;

    void loadFormulas();
    void buildAreaDict();
    void buildNextStopDict();
    void buildPrepareList();
    void buildCollectList();
    void buildProvideList();
    void buildProduceList();
    void addCookerStops(const MapSupplyArea& area);
    bool addStops(const MapSupplyArea& area, int food, AreaComponentType takerType);  // false: nothing takes it
    bool takes(const MapSupplyArea& area, int food) const;

    const AreaList& areasOf(AreaComponentType type) const;
    const ComponentList& producersOf(int food) const;
    Ids contentOf(int food) const;
    static bool isEuqalTrayComponent(const BasicAreaComponent& a, const BasicAreaComponent& b);

    Ref<GameFSM> fsm;
    std::vector<std::shared_ptr<FormulaConfig>> formulas;
    AreaList _activeAreas;
    std::map<int, MapSupplyArea*> _areaIdDict;
    std::map<AreaComponentType, AreaList> _areaTypeDict;
    std::map<int, NextStops> _nextDict;  // by area id; no list is empty
    engine::OrderedMap<int, ComponentList> _foodComponentDict;
};

}
