#include "game/level/difficulty/dda_man.h"

#include "game/config/config_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

// The numbers of a level

float DDAMan::getLevelDifficulty(const LevelConfig& level) {
    return _calculateMapQualified(Util::toId(level.originMapId)) ? speedRatio : 1;
}

float DDAMan::getCustomerPatience(const LevelConfig& level) {
    const float exponent = exponentsOf(level).patience;
    const float own = float(level.getPatience());
    const float patience = exponent > 0 ? lengthened(own, exponent) : own;
    patienceDescription = engine::concat(exponent > 0 ? "*动态难度耐心值:" : "*标准耐心值:", patience);
    return patience;
}

DDAMan::Timeline DDAMan::adjustCustomerTimes(const LevelConfig& level, Timeline timeline) {
    const float exponent = exponentsOf(level).customerTime;
    if (exponent <= 0) {
        timeDescription = "*标准时间间隔";
        return timeline;
    }
    timeDescription = engine::concat("*动态难度时间间隔，参考评分:", speedRatio);
    auto adjusted = std::make_shared<CustomerLevelConfig>();
    for (const auto& entry : timeline->customerList) {
        float& gap = adjusted->customerList.emplace_back(entry->clone())->_timeLineConfig.time;
        gap = std::min(lengthened(gap, exponent), std::max(gap, float(getCommonConfig()->maxCustomerTime)));
    }
    return adjusted;
}

int DDAMan::getLevelPassValue(const LevelConfig& level) {
    const float exponent = exponentsOf(level).passValue;
    if (exponent <= 0) {
        valueDescription = "*标准目标值";
        return level.levelPassValue;
    }
    valueDescription = engine::concat("*动态难度目标值，参考评分:", speedRatio);
    const int step = level.passType() == ELevelPassType::Coin ? 10 : 1;
    const double target = std::pow(double(speedRatio), double(exponent)) * level.levelPassValue;
    return int(std::floor(float(target / step))) * step;
}

float DDAMan::lengthened(float seconds, float exponent) const {
    return float(engine::roundHalfEven(std::pow(double(1 / speedRatio), double(exponent)) * seconds, 1));
}

DDAConfig::Coefficient DDAMan::exponentsOf(const LevelConfig& level) {
    if (!_calculateMapQualified(Util::toId(level.originMapId))) return {};
    return getAdjustCoefficient(level.isLimitedTime(), level.levelPassType);
}

DDAConfig::Coefficient DDAMan::getAdjustCoefficient(bool isTimeLimited, int levelPassType) const {
    DDAConfig::Coefficient last;
    for (const DDAConfig::Coefficient& row : config->coefficient)
        if (row.isTimeLimited == int(isTimeLimited) && row.passType == levelPassType) last = row;
    return last;
}

// The ratio of a map

bool DDAMan::_calculateMapQualified(int mapId) {
    if (mapId == currentMapId && isQualified) return true;  // its numbers must not move while the player is in it
    _setQualifiedAndSpeedRatio(mapId, false, 1);
    const DDAConfig::Common* common = getCommonConfig();
    if (!common || std::ranges::count(common->invalidMaps, mapId) > 0) return false;
    const auto map = ConfigMan::getInstance()->getMapCommonConfig(engine::toText(mapId));
    if (map && map->activity) return false;

    const float threshold = ratioThreshold(mapId);
    if (threshold <= 0)
        engine::logInfo("No speed Threshold for map: ", mapId);
    else if (const float ratio = _calculateSpeedRatio(mapId); ratio > 0)
        _setQualifiedAndSpeedRatio(mapId, ratio <= threshold, ratio);
    return isQualified;
}

void DDAMan::_setQualifiedAndSpeedRatio(int mapId, bool qualified, float ratio) {
    currentMapId = mapId;
    isQualified = qualified;
    speedRatio = ratio;
}

float DDAMan::_calculateSpeedRatio(int mapId) const {
    float best = 0;
    for (const int reference : getReferredMaps(mapId)) best = std::max(best, passedSpeedRatio(reference));
    return best > 0 ? std::max(best, getCommonConfig()->speedRatioLowerBound) : 0;
}

std::vector<int> DDAMan::getReferredMaps(int mapId) const {
    if (const auto* row = getMapConfig(mapId); row && !row->referredMaps.empty()) return row->referredMaps;
    const int wanted = getCommonConfig() ? getCommonConfig()->referredMapCount : 0;
    std::vector<int> maps;
    for (int place = placeInPlayOrder(mapId) - 1; place >= 0 && int(maps.size()) < wanted; --place)
        maps.push_back(Util::toId(ConfigMan::getInstance()->mapIdOrders[place]));
    return maps;
}

float DDAMan::passedSpeedRatio(int mapId) const {
    const float standard = standardSpeed(mapId);
    if (standard <= 0) {
        engine::logInfo("No standard speed for map: ", mapId);
        return 0;
    }
    int samples = 0;
    float fastest = 0;
    for (const auto& [levelId, speed] : storage().handSpeed) {
        if (Util::convertToMapId(levelId) != mapId) continue;
        ++samples;
        fastest = std::max(fastest, speed);
    }
    // A few samples can show that the player is fast, but not that the player is slow.
    const float ratio = fastest / standard;
    return samples >= getCommonConfig()->minHandSpeedCount || ratio > ratioThreshold(mapId) ? ratio : 0;
}

float DDAMan::standardSpeed(int mapId) const {
    if (const auto* row = getMapConfig(mapId); row && row->standardSpeed > 0) return row->standardSpeed;
    engine::logInfo("DDA no standard speed, using default -> ", mapId);
    return float(getCommonConfig()->defaultStandardSpeed);
}

float DDAMan::ratioThreshold(int mapId) const {
    if (const auto* row = getMapConfig(mapId); row && row->ratioThreshold > 0) return row->ratioThreshold;
    engine::logInfo("DDA no ratio threshold, using default ->", mapId);
    return getCommonConfig()->defaultRatioThreshold;
}

}
