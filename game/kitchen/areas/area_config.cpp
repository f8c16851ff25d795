/*
 * Turns rows of the config tables into the typed configs of the kitchen. Each config lets the row
 * fill its fields first and then sets the rest, such as `type`. Cookers also get their count texts
 * brought to one form and their phases built; the getters later pick the value for a level from
 * these.
 */
#include "game/kitchen/areas/area_config.h"

#include "game/config/tables/kitchen.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace {
std::string countText(const std::string& text, const char* otherwise) {
    if (text.empty()) return otherwise;
    // A list such as "[2,3,4]" is kept whole for `countOf` to pick from; "[2]" has no comma and is
    // cut down to "2", which then holds for every level.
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
    // An entry of 8 seconds with a multiple of 2 gives 4; the −1 for a missing time is not
    // divided.
    return time.empty() ? -1 : GameUtil::floatParse(entryOfLevel(time, level)) / accelerateMultiple;
}

void CookComponentConfig::unmarshal(const CookAreaConfigTemplate& row) {
    // Has to come first, so that the assignments below have the last word on their fields.
    row.fill(*this);
    type = AreaComponentType::COOK;
    autoGatherCount = countText(row.autoGatherCount, "0");
    gatherCount = countText(row.gatherCount, "1");
    cookTypeParam = countText(row.cookTypeParam, "0");

    phases.clear();
    const auto add = [this](const std::string& time, int formulaId) {
        // `emplace_back` runs before the arguments are evaluated, so the size already counts the
        // new phase and ids start at 1.
        phases.emplace_back().unmarshal(int(phases.size()), time, formulaId);
    };
    // Without a first phase the cooker gets none at all. A `CLEAN` cooker needs only the time, as
    // its phase may make nothing.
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
    row.fill(*this);
    type = AreaComponentType::DISH;
}

void TrayComponentConfig::unmarshal(const TrayAreaConfigTemplate& row) {
    row.fill(*this);
    type = AreaComponentType::TRAY;
}

int TrayComponentConfig::getDestroyTime(int level) const {
    // A level outside the list, say 3 with three entries, gives 0.
    return level < 0 || size_t(level) >= destroyTime.size() ? 0 : intOf(destroyTime[size_t(level)]);
}

void SpareComponentConfig::unmarshal(const SpareAreaConfigTemplate& row) {
    row.fill(*this);
    type = AreaComponentType::SPARE;
}

void AnimComponentConfig::unmarshal(const AnimAreaConfigTemplate& row) {
    row.fill(*this);
    type = AreaComponentType::ANIM;
}

float AnimComponentConfig::getAnimTime(int stage) const {
    return stage < 0 || size_t(stage) >= animTimes.size() ? 1 : GameUtil::floatParse(animTimes[size_t(stage)]);
}

void MapSupplyConfig::unmarshal(const MapSupplyConfigTemplate& row) {
    row.fill(*this);
    areaId = intOf(row.key);
}

}
