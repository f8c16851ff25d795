#include "game/level/difficulty/dda_config.h"

#include "game/config/tables/customers.h"
#include "game/foundation/util/extensions.h"
#include "game/state/util.h"

namespace zr {

namespace {
std::vector<int> ints(const std::string& list) { return Extensions::ListString2Int(bracketList(list)); }
std::vector<float> floats(const std::string& list) { return Extensions::ListString2Float(bracketList(list)); }
}

DDAConfig DDAConfig::fromTables() {
    DDAConfig config;
    for (const auto* row : DDACoefficientConfigTemplateByte::Lis())
        config.coefficient.push_back(
            {row->isTimeLimited, row->passType, row->passValue, row->patience, row->customerTime});
    for (const auto* row : DDACommonConfigTemplateByte::Lis())
        config.common.push_back({.referredMapCount = row->referredMapCount,
                                 .minHandSpeedCount = row->minHandSpeedCount,
                                 .speedRatioLowerBound = row->speedRatioLowerBound,
                                 .invalidMaps = ints(row->invalidMaps),
                                 .defaultStandardSpeed = row->defaultStandardSpeed,
                                 .defaultRatioThreshold = row->defaultRatioThreshold,
                                 .maxCustomerTime = row->maxCustomerTime,
                                 .difficultyUpThreshold = floats(row->difficultyUpThreshold),
                                 .difficultyDownThreshold = floats(row->difficultyDownThreshold),
                                 .levelDifficultyMin = row->levelDifficultyMin,
                                 .levelDifficultyMax = row->levelDifficultyMax,
                                 .difficultyAdjustRatio = row->difficultyAdjustRatio});
    for (const auto* row : DDAMapConfigTemplateByte::Lis())
        config.map.push_back({.mapId = Util::toId(row->key),
                              .referredMaps = ints(row->referredMaps),
                              .standardSpeed = row->standardSpeed,
                              .ratioThreshold = row->ratioThreshold,
                              .adjustDifficulty = row->adjustDifficulty,
                              .roundStandardTryTimes = floats(row->roundStandardTryTimes)});
    return config;
}

}
