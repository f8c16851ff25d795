#include "game/kitchen/areas/area_config.h"

#include "game/config/tables/kitchen.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace {
std::string countText(const std::string& text, const char* otherwise) {
    if (text.empty()) return otherwise;
    if (text.find('[') == std::string::npos || text.find(',') != std::string::npos) return text;
    return entryOfLevel(bracketList(text), 0);
}

int countOf(const std::string& text, int level) {
    return intOf(text.find('[') == std::string::npos ? text : entryOfLevel(bracketList(text), level));
}
}

void Phase::unmarshal(int phaseId, const std::string& phaseTime, int phaseFormulaId) {
    id = phaseId;
    time = bracketList(phaseTime);
    formulaId = phaseFormulaId;
}

float Phase::getPhaseTime(int level) const {
    return time.empty() ? -1 : GameUtil::floatParse(entryOfLevel(time, level)) / accelerateMultiple;
}

void CookComponentConfig::unmarshal(const CookAreaConfigTemplate& row) {
    type = AreaComponentType::COOK;
    mapId = row.mapId;
    name = row.name;
    areaId = intOf(row.areaId);
    supplyMaterial = intOf(row.supplyMaterial);
    cookType = row.cookType;
    autoStart = row.autoStart != 0;
    autoGatherCount = countText(row.autoGatherCount, "0");
    gatherCount = countText(row.gatherCount, "1");
    cookTypeParam = countText(row.cookTypeParam, "0");
    audioBegin = row.audioBegin;
    audioWork = row.audioWork;
    audioEnd = row.audioEnd;
    audioBurnt = row.audioBurnt;
    audioPutToTray = row.audioPutToTray;
    audioWorkStop = row.audioWorkStop;
    effectInstantCook = row.effectInstantCook;
    actionInstantCook = row.actionInstantCook;
    throwable = row.throwable != 0;
    foodToDishOnly = row.foodToDishOnly != 0;
    autoGatherCanCombine = row.autoGatherCanCombine != 0;
    bindDishAreas = bracketList(row.bindDishAreas);
    recook = row.recook;

    phases.clear();
    const auto add = [this](const std::string& time, int formulaId) {
        phases.emplace_back().unmarshal(int(phases.size()), time, formulaId);
    };
    if (row.phaseTime1.empty() || (row.phaseFormulaId1 <= 0 && cookType != int(CookSubType::CLEAN))) return;
    add(row.phaseTime1, row.phaseFormulaId1);
    if (row.phaseTime2.empty() || row.phaseFormulaId2 <= 0) return;
    add(row.phaseTime2, row.phaseFormulaId2);
    add("[9999, 9999, 9999]", -1);  // what is burnt stays as it is
}

int CookComponentConfig::getAutoGatherCount(int level) const { return countOf(autoGatherCount, level); }
int CookComponentConfig::getGatherCount(int level) const { return countOf(gatherCount, level); }
int CookComponentConfig::getCookTypeParam(int level) const { return countOf(cookTypeParam, level); }

void DishComponentConfig::unmarshal(const DishAreaConfigTemplate& row) {
    type = AreaComponentType::DISH;
    mapId = row.mapId;
    areaId = intOf(row.areaId);
    supplyMaterial = row.supplyMaterial;
    limit = row.limit;
    originalCount = row.originalCount;
    status = row.status;
    duration = row.duration;
    combineFirst = row.combineFirst;
    audioClickFood = row.audioClickFood;
    audioFoodShow = row.audioFoodShow;
}

void TrayComponentConfig::unmarshal(const TrayAreaConfigTemplate& row) {
    type = AreaComponentType::TRAY;
    mapId = row.mapId;
    areaId = intOf(row.areaId);
    supplyMaterials = bracketList(row.supplyMaterials);
    bindCookAreas = bracketList(row.bindCookAreas);
    autoToCook = row.autoToCook;
    destroyFoodId = bracketList(row.destroyFoodId);
    destroyTime = bracketList(row.destroyTime);
    noThrow = row.noThrow;
    combineOneMaterial = row.combineOneMaterial;
}

int TrayComponentConfig::getDestroyTime(int level) const {
    return level < 0 || size_t(level) >= destroyTime.size() ? 0 : intOf(destroyTime[size_t(level)]);
}

void SpareComponentConfig::unmarshal(const SpareAreaConfigTemplate& row) {
    type = AreaComponentType::SPARE;
    mapId = row.mapId;
    areaId = intOf(row.areaId);
    supplyMaterials = bracketList(row.supplyMaterials);
}

void AnimComponentConfig::unmarshal(const AnimAreaConfigTemplate& row) {
    type = AreaComponentType::ANIM;
    mapId = row.mapId;
    name = row.name;
    areaId = intOf(row.areaId);
    animTimes = bracketList(row.animTimes);
    supplyAreaIds = bracketList(row.supplyAreaIds);
    instantMoveAnim = row.instantMoveAnim != 0;
    adjustZOrder = row.adjustZOrder != 0;
    zOrderOffset = row.zOrderOffset;
    halfAnim = row.halfAnim != 0;
}

float AnimComponentConfig::getAnimTime(int stage) const {
    return stage < 0 || size_t(stage) >= animTimes.size() ? 1 : GameUtil::floatParse(animTimes[size_t(stage)]);
}

void MapSupplyConfig::unmarshal(const MapSupplyConfigTemplate& row) {
    mapId = row.mapId;
    areaId = intOf(row.key);
    areaName = row.areaName;
    ccbName = row.ccbName;
    zorder = row.zorder;
}

}
