#include "game/kitchen/areas/map_supply_area.h"

#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/kitchen/areas/area_component_factory.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/board/map_display.h"
#include "game/level/states/game_fsm.h"

namespace zr {

namespace {
constexpr int kLastLevel = 999999;
}

MapSupplyArea::MapSupplyArea(Map& board, std::shared_ptr<const MapSupplyConfig> supplyConfig,
                             std::shared_ptr<const MapDataConfig> mapData, int upgradeLevel)
    : level(upgradeLevel),
      map(&board),
      fsm(board.fsm),
      mapDataConfig(std::move(mapData)),
      mapSupplyConfig(std::move(supplyConfig)),
      areaId(mapSupplyConfig->areaId) {
    initComponents();
}

void MapSupplyArea::initComponents() {
    if (!mapDataConfig) return;
    for (const auto& row : mapDataConfig->getAreaConfigs(engine::toText(areaId)))
        addComponent(AreaComponentFactory::create(*this, row));
}

void MapSupplyArea::addComponent(std::unique_ptr<BasicAreaComponent> component) {
    if (!component) return;
    areaComponents.push_back(component.get());
    if (auto* cooker = dynamic_cast<CookAreaComponent*>(component.get())) cookers_.push_back(cooker);
    ownedComponents_.push_back(std::move(component));
}

void MapSupplyArea::initAreaView() {
    const Ref<MapDisplay> display = map->display();
    areaView = display ? display->createMapSupplyAreaView(*this) : std::make_unique<AreaDisplay>();
    areaView->init();
    for (BasicAreaComponent* component : areaComponents) component->onViewInit();
}

AreaDisplay& MapSupplyArea::view() const {
    static engine::Static<AreaDisplay> none;
    return areaView ? *areaView : *none;
}

bool MapSupplyArea::isClosed() const {
    if (!fsm->config || !fsm->config->levelConfig) return false;
    if (isRegionLocked()) return true;
    return std::ranges::all_of(areaComponents, [](const BasicAreaComponent* component) {
        return !component->affectAreaClosed() || component->isClosed();
    });
}

bool MapSupplyArea::isRegionLocked() const {
    const auto rule = mapDataConfig ? mapDataConfig->getAreaUnlockConfig(areaId) : nullptr;
    if (!rule) return false;
    if (level < intOf(entryOfLevel(rule->level, 0))) return true;
    if (map->upgradeLevelsSpecified) return false;
    const int levelId = map->getMapMaxLevelId();
    const int first = intOf(entryOfLevel(rule->levelRange, 0));
    const int last = rule->levelRange.size() < 2 ? kLastLevel : intOf(rule->levelRange[1]);
    return levelId < first || levelId > last;
}

// Searches

BasicAreaComponent* MapSupplyArea::findActiveComponent() const {
    const auto found = std::ranges::find_if_not(areaComponents, &BasicAreaComponent::isIdle);
    return found == areaComponents.end() ? nullptr : *found;
}

BasicAreaComponent* MapSupplyArea::getComponent(AreaComponentType type) const {
    return type == AreaComponentType::NONE ? nullptr : findComponentByType(type);
}

AreaComponentType MapSupplyArea::getComponentType() const {
    return areaComponents.empty() ? AreaComponentType(-1) : areaComponents.front()->type;
}

ComponentList MapSupplyArea::getComponentsOfType(AreaComponentType type) const {
    ComponentList found;
    for (BasicAreaComponent* component : areaComponents)
        if (component->type == type) found.push_back(component);
    return found;
}

BasicAreaComponent* MapSupplyArea::findComponentByType(AreaComponentType type, const ComponentTest& cb) const {
    for (BasicAreaComponent* component : areaComponents)
        if ((type == AreaComponentType::NONE || component->type == type) && (!cb || cb(*component))) return component;
    return nullptr;
}

bool MapSupplyArea::walkComponentsByType(AreaComponentType type, const ComponentTest& cb) const {
    return cb && findComponentByType(type, cb);
}

bool MapSupplyArea::walkAllComponents(const ComponentTest& cb) const {
    return walkComponentsByType(AreaComponentType::NONE, cb);
}

void MapSupplyArea::addComponentBinder(AreaComponentType type, BasicAreaComponent& binder) {
    for (BasicAreaComponent* component : areaComponents)
        if (type == AreaComponentType::NONE || component->type == type) component->addBinder(binder);
}

// Play

void MapSupplyArea::startWork(BasicAreaComponent& component, AreaComponentAction action) {
    if (component.area == this) component.startWork(action);
}

bool MapSupplyArea::acceptFood(int foodId) {
    return walkAllComponents([foodId](BasicAreaComponent& component) { return component.acceptFood(foodId, nullptr); });
}

void MapSupplyArea::playUnlockAnim() {
    if (fsm->config && fsm->config->levelConfig) view().playUnlockAnim();
}

void MapSupplyArea::update(float dt) {
    for (BasicAreaComponent* component : areaComponents) component->update(dt);
}

void MapSupplyArea::pause() {
    for (BasicAreaComponent* component : areaComponents) component->pause();
}

void MapSupplyArea::resume() {
    for (BasicAreaComponent* component : areaComponents) component->resume();
}

void MapSupplyArea::reset() {
    for (BasicAreaComponent* component : areaComponents) component->reset();
    view().reset();
}

void MapSupplyArea::dispose(bool clearobject) {
    view().dispose(clearobject);
    areaView.reset();
    for (BasicAreaComponent* component : areaComponents) component->dispose();
}

// Boosts and tutorials

void MapSupplyArea::onInGameUseBoosts(AreaComponentType type, const std::vector<BoostType>& boosts) {
    for (BasicAreaComponent* component : getComponentsOfType(type)) component->onInGameUseBoosts(boosts);
}

void MapSupplyArea::switchToStartScorch(AreaComponentType type) {
    for (BasicAreaComponent* component : getComponentsOfType(type)) component->switchToStartScorch();
}

void MapSupplyArea::switchToScorch() {
    for (BasicAreaComponent* component : areaComponents) component->switchToScorch();
}

void MapSupplyArea::setAccelerateMultiple(int multiple) {
    for (BasicAreaComponent* component : areaComponents) component->setAccelerateMultiple(multiple);
}

void MapSupplyArea::recoverFood(int foodId) {
    map->latelyFoodRecoveredArea = this;
    if (!acceptFood(foodId)) switchToScorch();
}

void MapSupplyArea::wasteFood() {
    for (BasicAreaComponent* component : areaComponents) component->startWork(AreaComponentAction::THROW_FOOD);
}

}
