#pragma once
#include "game/kitchen/areas/area_display.h"
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

class GameFSM;
class MapDataConfig;

/// One place of the board: its components, in the order of their rows, and its view.
class MapSupplyArea : public engine::Tracked {
public:
    MapSupplyArea(Map& map, std::shared_ptr<const MapSupplyConfig> mapSupplyConfig,
                  std::shared_ptr<const MapDataConfig> mapDataConfig, int level);

    int _alloc = 0;   ///< the mark of a robot that plans with this area
    const int level;  ///< of its upgrade
    const Ref<Map> map;
    const Ref<GameFSM> fsm;
    const std::shared_ptr<const MapDataConfig> mapDataConfig;
    const std::shared_ptr<const MapSupplyConfig> mapSupplyConfig;
    const int areaId;
    ComponentList areaComponents;
    std::unique_ptr<AreaDisplay> areaView;  ///< null before `init` and after `dispose`

    int getAreaId() const { return areaId; }
    AreaDisplay& view() const;  ///< `areaView`, or one that shows nothing
    bool isIdle() const { return !findActiveComponent(); }
    bool isClosed() const;  ///< not unlocked yet, or of no use in this level

    // In the searches that take a test, the type `NONE` stands for every type.
    void addComponent(std::unique_ptr<BasicAreaComponent> component);
    BasicAreaComponent* findActiveComponent() const;  ///< the first that is not idle
    BasicAreaComponent* getComponent(AreaComponentType type) const;
    AreaComponentType getComponentType() const;  ///< of the first component; −1 without any
    ComponentList getComponentsOfType(AreaComponentType type) const;
    const std::vector<CookAreaComponent*>& cookers() const { return cookers_; }
    BasicAreaComponent* findComponentByType(AreaComponentType type, const ComponentTest& cb = {}) const;
    bool walkComponentsByType(AreaComponentType type, const ComponentTest& cb) const;  ///< until one returns true
    bool walkAllComponents(const ComponentTest& cb) const;
    void addComponentBinder(AreaComponentType type, BasicAreaComponent& binder);

    void startWork(BasicAreaComponent& component, AreaComponentAction action);
    bool acceptFood(int foodId);

    void init() { initAreaView(); }
    void showAreaLock(int /*areaId*/) {}  ///< a closed area leaves its place empty
    void playUnlockAnim();
    void update(float dt);
    void pause();
    void resume();
    void reset();
    void dispose(bool clearobject);

    // Boosts and tutorials
    void onInGameUseBoosts(AreaComponentType type, const std::vector<BoostType>& boosts);
    void switchToStartScorch(AreaComponentType type);
    void switchToScorch();
    void setAccelerateMultiple(int multiple);
    void recoverFood(int foodId);  ///< puts a wasted food back; a cooker gets its burnt one
    void wasteFood();

private:
    void initComponents();
    void initAreaView();
    bool isRegionLocked() const;

    std::vector<std::unique_ptr<BasicAreaComponent>> ownedComponents_;
    std::vector<CookAreaComponent*> cookers_;
};

}
