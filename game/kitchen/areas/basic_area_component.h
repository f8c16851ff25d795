#pragma once
#include "game/config/item_types.h"
#include "game/kitchen/areas/area_config.h"
#include "game/prelude.h"

namespace zr {

class AreaDisplay;
class BasicAreaComponent;
class FoodMan;
class Map;
class MapSupplyArea;

/// What a tap on a component can do. Of several possible ones the highest wins.
enum class AreaComponentAction {
    NONE = 0,
    THROW_FOOD = 1,
    FOOD_TO_SPARE = 2,
    FOOD_TO_CUSTOMER = 3,
    FOOD_TO_TRAY = 4,
    FOOD_CHANGE = 5,  ///< a change by hand on a tray: rolling, folding
    FOOD_TO_COOKER = 6,
    START_COOK = 7,
    STIR = 8,
    TAKE_AND_START_COOK = 9,  ///< go on with the food that waits in another cooker of the area
    FOOD_TO_DISH = 10,
};
ENGINE_ENUM(AreaComponentAction, NONE, THROW_FOOD, FOOD_TO_SPARE, FOOD_TO_CUSTOMER, FOOD_TO_TRAY, FOOD_CHANGE,
            FOOD_TO_COOKER, START_COOK, STIR, TAKE_AND_START_COOK, FOOD_TO_DISH)

// The board owns its areas and they own their components. Whoever may outlive the level keeps a `Ref` instead.
using AreaList = std::vector<MapSupplyArea*>;
using ComponentList = std::vector<BasicAreaComponent*>;
using ComponentTest = std::function<bool(BasicAreaComponent&)>;
using ActionList = std::vector<AreaComponentAction>;

/// One kind of work in an area of the kitchen: a cooker, a stack, a tray, a spare slot or a worker. Foods are ids; 0
/// is no food.
class BasicAreaComponent : public engine::Tracked {
public:
    BasicAreaComponent(const BasicAreaComponent&) = delete;

    double __stateTimeForAutoServe = 0;  ///< level time of the last change, kept by `AutoServeMan`
    const std::shared_ptr<const BasicAreaConfig> config;
    MapSupplyArea* const area;
    const AreaComponentType type;

    // Taps
    virtual ActionList getValidActions() const { return {}; }
    virtual bool startWork(AreaComponentAction) { return true; }

    // Foods
    virtual int currentOutput() const { return 0; }                ///< what could be taken from it now
    virtual bool isOutput(int /*foodId*/) const { return false; }  ///< it can ever hold this food
    virtual bool canAcceptFood(int foodId) const = 0;
    virtual bool acceptFood(int foodId, BasicAreaComponent* from) = 0;  ///< `from` may be null
    virtual bool canPlaceFood(int /*foodId*/, bool /*needEmpty*/) const { return false; }
    virtual bool isIdle() const { return true; }
    virtual bool isClosed() const { return false; }          ///< none of its foods exists in this level
    virtual bool affectAreaClosed() const { return true; }   ///< it has a say in whether its area is closed
    virtual void onCookFinished(int phaseId, int outputId);  ///< tells the tutorials what it holds now

    // Life cycle
    virtual void onViewInit() {}
    virtual void onMapInit() {}           ///< all open areas exist
    virtual void update(float /*dt*/) {}  ///< seconds of the level
    virtual void pause() {}
    virtual void resume() {}
    virtual void reset() {}
    virtual void dispose() {}

    // Boosts and tutorials
    virtual void onInGameUseBoosts(const std::vector<BoostType>&) {}
    virtual void switchToScorch() {}
    virtual void switchToStartScorch() {}
    virtual void setAccelerateMultiple(int /*multiple*/) {}
    virtual void stopAreaAnim(MapSupplyArea&) {}

    void addBinder(BasicAreaComponent& component) { binderMap[component.type].push_back(&component); }
    ComponentList getBinders(AreaComponentType binderType) const;  ///< the components that deliver to this one

protected:
    BasicAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> config);

    Map& map() const;
    const FoodMan& foodMan() const;
    AreaDisplay& view() const;
    bool isOrdered(int foodId) const;  ///< a waiting customer wants it
    bool serve(int foodId) const;      ///< false: nobody took it
    bool existsInLevel(int foodId) const;
    bool anyExistsInLevel(const std::vector<std::string>& foodIds) const;
    void rememberWaste(int foodId) const;
    static bool lists(const std::vector<std::string>& ids, int id);

private:
    std::unordered_map<AreaComponentType, ComponentList> binderMap;
};

}
