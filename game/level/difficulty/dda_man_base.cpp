/*
 * Holds the tables that the difficulty schemes share and the lookups into them, with null or -1
 * for what is not found. init has to supply the tables first; until then the config is empty and
 * the row lookups find nothing.
 */
#include "game/level/difficulty/dda_man_base.h"

#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/state/session_man.h"

namespace zr {

void DDAManBase::init(std::shared_ptr<const DDAConfig> tables, bool isEnabled) {
    config = std::move(tables);
    valid = isEnabled;
}

const DDAConfig::Common* DDAManBase::getCommonConfig() const {
    return config->common.empty() ? nullptr : &config->common.front();
}

const DDAConfig::Map* DDAManBase::getMapConfig(int mapId) const {
    // The first row with the id wins. The result points into the tables, so do not keep it across
    // another init.
    const auto row = std::ranges::find(config->map, mapId, &DDAConfig::Map::mapId);
    return row == config->map.end() ? nullptr : &*row;
}

DDAManBase::Timeline DDAManBase::findAuthoredTimeline(const LevelConfig& level) {
    const auto timelines = ConfigMan::getInstance()->getCustomerMapConfig(level.originMapId);
    return timelines ? timelines->getCustomerLevelConfig(level.levelId) : nullptr;
}

bool DDAManBase::hasDeveloperMark(const std::string& name) {
    return Config::isOpenCheatSystem() && SessionMan::getInstance()->hasMark(name);
}

int DDAManBase::placeInPlayOrder(int mapId) {
    const std::vector<std::string>& order = ConfigMan::getInstance()->mapIdOrders;
    const auto place = std::ranges::find(order, engine::toText(mapId));
    return place == order.end() ? -1 : int(place - order.begin());
}

}
