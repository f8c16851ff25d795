/*
 * Builds island, map and round settings from their table rows. An island gathers its maps in
 * initIslandMapConfig, which has to run before hasMapId and GetNextMap can find anything. A map
 * picks its kitchen areas and decorations out of two further tables by the `mapId` it was
 * constructed with. A round answers questions about levels from the first and last level id parsed
 * out of its row.
 */
#include "game/config/world_config.h"

#include "engine/core/faults.h"
#include "game/config/item_types.h"
#include "game/config/tables/world_rows.h"
#include "game/kitchen/areas/area_config.h"

namespace zr {

void MapCommonConfig::unmarshal(const MapCommonConfigTemplate& row) {
    row.fill(*this);
    // "island3:12" gives "12". Without a colon, npos + 1 wraps to 0 and the whole key would become
    // the id, which is why initIslandMapConfig skips such rows.
    mapId = row.key.substr(row.key.find(':') + 1);
    dynamicTimeLine = row.dynamicTimeLine > 0;
    spawnMode = row.spawnMode > 0;
}

void IslandConfig::unmarshal(const IslandConfigTemplate& row) {
    row.fill(*this);
    islandId = row.key;
    imagpath = row.imagePath;
}

void IslandConfig::initIslandMapConfig(const std::vector<const MapCommonConfigTemplate*>& rows) {
    for (const MapCommonConfigTemplate* row : rows) {
        if (row->key.find(':') == std::string::npos) {
            engine::logFault("MapCommonConfigTemplateByte ", row->key, ": its key names no map");
            continue;
        }
        auto map = std::make_shared<MapCommonConfig>();
        map->unmarshal(*row);
        mapCommonConfigs.push_back(std::move(map));
    }
    // Stable, so maps of equal priority keep the order of their rows.
    std::ranges::stable_sort(mapCommonConfigs, {}, [](auto& map) { return map->priority; });
}

bool IslandConfig::hasMapId(const std::string& mapId) const {
    return std::ranges::any_of(mapCommonConfigs, [&](auto& map) { return map->mapId == mapId; });
}

std::shared_ptr<MapCommonConfig> IslandConfig::GetNextMap(const std::string& mapId) const {
    const auto map = std::ranges::find(mapCommonConfigs, mapId, [](auto& m) { return m->mapId; });
    // The distance to the end is 0 for an unknown map and 1 for the last one; both give null.
    return mapCommonConfigs.end() - map > 1 ? map[1] : nullptr;
}

void MapDecorationConfig::unmarshal(const DecorationConfigTemplate& row) { row.fill(*this); }

void MapDecorationBindConfig::unmarshal(const DecorationBindConfigTemplate& row) { row.fill(*this); }

void MapConfig::unmarshal(const MapConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    // Areas are appended in table order and the list is not cleared first, so a second call on the
    // same object would double them.
    forEachRow<MapSupplyConfigTemplateByte>([this](const MapSupplyConfigTemplate& area) {
        if (area.mapId != mapId) return;
        auto config = std::make_shared<MapSupplyConfig>();
        config->unmarshal(area);
        supplyAreas.push_back(std::move(config));
    });
    forEachRow<DecorationConfigTemplateByte>([this](const DecorationConfigTemplate& decoration) {
        if (engine::toText(decoration.mapId) != mapId) return;
        auto config = std::make_shared<MapDecorationConfig>();
        config->unmarshal(decoration);
        decorationList.push_back(std::move(config));
    });
}

void RoundConfig::unmarshal(const RoundConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    // "[12011,12203]" becomes "12011" and "12203".
    levelRegion = engine::split(engine::replaceAll(engine::replaceAll(row.levelRegion, "[", ""), "]", ""), ",");
}

bool RoundConfig::isInRound(const std::string& levelId) const {
    if (levelRegion.size() < 2) return false;
    const int level = intOf(levelId);
    // Both ends count as inside, and ids are compared as numbers, whereas isFirstLevel compares
    // text.
    return intOf(levelRegion[0]) <= level && level <= intOf(levelRegion[1]);
}

bool RoundConfig::isFirstLevel(const std::string& levelId) const {
    return levelRegion.size() >= 2 && levelRegion[0] == levelId;
}

std::string RoundConfig::getFirstLevel() const { return levelRegion.size() < 2 ? "" : levelRegion[0]; }
std::string RoundConfig::getLastLevel() const { return levelRegion.size() < 2 ? "-1" : levelRegion[1]; }

int RoundConfig::getCountDiamondRoundBox() const {
    // Guards the substr below, where `size() - 2` would wrap around on shorter text.
    if (roundboxReward.size() < 2) return 0;
    int gems = 0;
    for (const std::string& reward : engine::split(roundboxReward.substr(1, roundboxReward.size() - 2), "#")) {
        const std::vector<std::string> parts = engine::split(reward, ",");
        // Entries for gems add up, so counts of 5 and 3 give 8; one without a count adds nothing.
        if (parts[0] == reward_id::kGems && parts.size() > 1) gems += intOf(parts[1]);
    }
    return gems;
}

}
