// The board's life cycle and what it tells all its areas. Searches and moving food are in map_food.cpp, taps in
// map_taps.cpp.
#include "game/kitchen/board/map.h"

#include "engine/core/faults.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/kitchen/areas/anim_area_component.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/auto_serve_man.h"
#include "game/kitchen/board/map_display.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

using engine::toText;

void Map::init(GameFSM& level, std::shared_ptr<MapConfig> layout, std::shared_ptr<MapDataConfig> mapData,
               std::shared_ptr<LevelConfig> rules, bool levelsSpecified) {
    fsm = &level;
    mapConfig = std::move(layout);
    mapDataConfig = std::move(mapData);
    levelConfig = std::move(rules);
    upgradeLevelsSpecified = levelsSpecified;
    initSupplyAreas();
    if (const auto shown = display()) shown->initMapDecorations(*this);
    initDone();
}

void Map::initSupplyAreas() {
    areas.clear();
    specifiedAreas.clear();
    ownedAreas_.clear();
    const LevelMap levels = mapDataConfig->getAreaLevelMap(fsm->upgradeLevelMap);
    for (const auto& row : mapConfig->supplyAreas) {
        try {
            addSupplyArea(row, intOf(levels.get(toText(row->areaId))));
        } catch (const engine::ParseError& error) {
            engine::logFault("Area ", row->areaId, " is left out: ", error.what());
        }
    }
}

void Map::addSupplyArea(const std::shared_ptr<MapSupplyConfig>& row, int level) {
    auto area = std::make_unique<MapSupplyArea>(*this, row, mapDataConfig, level);
    if (area->isClosed()) return area->showAreaLock(area->areaId);
    area->init();
    areas.push_back(area.get());
    ownedAreas_.push_back(std::move(area));
}

void Map::initDone() {
    for (MapSupplyArea* area : areas)
        for (BasicAreaComponent* component : area->areaComponents) component->onMapInit();
}

Ref<MapDisplay> Map::display() const { return get<MapDisplay>(); }

void Map::update(float dt) {
    for (MapSupplyArea* area : areas) area->update(dt);
}

void Map::pause() {
    for (MapSupplyArea* area : areas) area->pause();
}

void Map::resume() {
    for (MapSupplyArea* area : areas) area->resume();
}

void Map::reset() {
    isPlaySoundSFX = true;
    latelyFoodWastedArea = latelyFoodRecoveredArea = latelyFoodScorchedArea = nullptr;
    latelyFoodWastedId = 0;
    for (MapSupplyArea* area : areas) area->reset();
    if (const auto shown = display()) shown->reset();
    if (_gameStatusController) _gameStatusController->reset();
}

void Map::dispose(bool clearobject) {
    for (MapSupplyArea* area : areas) area->dispose(clearobject);
    if (const auto shown = display()) shown->dispose(clearobject);
}

int Map::getMapMaxLevelId() const {
    const int own = levelConfig->refLevelId > 0 ? levelConfig->refLevelId : std::max(intOf(levelConfig->levelId), 0);
    if (!TimeLineMan::getInstance()->isPriorForLevel(*levelConfig) || levelConfig->isPartlyReferenceLevel()) return own;
    return std::max(own, MapHelper::getNewestLevel(intOf(levelConfig->mapId), true));  // replays have the whole menu
}

int Map::getOrderPlateLevel(int areaId) const {
    return intOf(mapDataConfig->getAreaLevelMap(fsm->upgradeLevelMap).get(toText(areaId)));
}

void Map::inputFTEEvent(FTEEventType type, const engine::Any& param1, const engine::Any& param2) {
    FTEMan::getInstance()->inputEvent(FTEEvent(type, param1, param2));
}

void Map::inputInitFTEEvent(const std::shared_ptr<LevelConfig>& config) {
    FTEMan::getInstance()->inputInitEvent(*config);
}

// For all areas

void Map::onInGameUseBoosts(const std::vector<BoostType>& boosts) {
    for (MapSupplyArea* area : areas) {
        area->onInGameUseBoosts(AreaComponentType::COOK, boosts);
        area->onInGameUseBoosts(AreaComponentType::TRAY, boosts);
    }
    if (fsm->autoServeveMan) fsm->autoServeveMan->onInGameUseBoosts(boosts);
}

void Map::switchToStartScorch() {
    for (MapSupplyArea* area : areas) {
        area->switchToStartScorch(AreaComponentType::COOK);
        area->switchToStartScorch(AreaComponentType::TRAY);
    }
}

void Map::setLimitScorchedForCook() {
    for (MapSupplyArea* area : areas)
        for (CookAreaComponent* cooker : area->cookers()) cooker->setLimitScorched();
}

void Map::resetLimitScorchedForCook() {
    for (MapSupplyArea* area : areas)
        for (CookAreaComponent* cooker : area->cookers()) cooker->resetLimitScorched();
}

void Map::showCookAnim(int areaId, float animTime) {
    AnimAreaComponent* worker = getAnimAreaForAreaId(toText(areaId));
    MapSupplyArea* area = findAreaById(areaId);
    if (worker && area) worker->showAreaAnim(*area, animTime);
}

void Map::stopCookAnim(int areaId) {
    AnimAreaComponent* worker = getAnimAreaForAreaId(toText(areaId));
    MapSupplyArea* area = findAreaById(areaId);
    if (worker && area) worker->stopAreaAnim(*area);
}

// New areas

void Map::checkUnlockAnim() {
    const std::string instance = "MainLine";
    const std::string& levelId = levelConfig->levelId;
    const auto world = IslandMan::getInstance();
    const C_UnlockAreaAnim shown = storage().getUnlockAreaAnim(instance, levelId);
    if (shown.mapId > 0 && world->compareMap(intOf(levelId) / 1000, shown.mapId) < 0) return;
    const auto wasShown = [&](int areaId) { return std::ranges::find(shown.areaList, areaId) != shown.areaList.end(); };

    std::vector<int> bought, fresh;  // areas that an upgrade has opened, and those that open with this level
    for (const MapSupplyArea* area : areas) {
        const auto rule = mapDataConfig->getAreaUnlockConfig(area->areaId);
        if (!rule || wasShown(area->areaId)) continue;
        if (intOf(entryOfLevel(rule->level, 0)) != 0)
            bought.push_back(area->areaId);
        else if (!rule->levelRange.empty() && rule->levelRange.front() == levelId)
            fresh.push_back(area->areaId);
    }

    std::vector<int> celebrated = bought;
    const std::string highest = world->getHighestLevelId(true);
    const bool isReplay = (intOf(highest) > 0 && world->compareLevel(levelId, highest) < 0) ||
                          world->compareLevel(levelId, shown.levelId) < 0;
    if (!isReplay) {
        for (const int area : mapDataConfig->getUnlockAreaList(levelId))
            if (!wasShown(area) && findAreaById(area)) fresh.push_back(area);
        storage().updateUnlockAreaAnim(instance, levelId, fresh);
        const bool isFirstOfMap = intOf(levelId) % 1000 == 11;  // where everything is new
        if (!isFirstOfMap) celebrated.insert(celebrated.end(), fresh.begin(), fresh.end());
    }
    storage().updateUnlockAreaAnim(instance, levelId, bought);
    for (MapSupplyArea* area : areas)
        if (std::ranges::find(celebrated, area->areaId) != celebrated.end()) area->playUnlockAnim();
}

}
