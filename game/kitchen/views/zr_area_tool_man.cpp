/*
 * Reads a kitchen's layout from JSON and answers lookups of position and scale by key.
 * loadFromJson fills toolData; the getters go through layout, which supplies an empty layout until
 * then, so they work before a load as well.
 */
#include "game/kitchen/views/zr_area_tool_man.h"

#include "engine/core/faults.h"
#include "engine/data/json.h"
#include "game/state/util.h"

namespace zr {

using engine::Vec3;

namespace {

Vec3 vectorOf(const ZRToolData::Places& places, const std::string& key, std::vector<float> ZRAreaToolData::*member) {
    const ZRAreaToolData* place = places.find(key);
    if (!place) return {};
    // The member pointer lets one lookup serve positions and scales. A missing key gives zero
    // silently, a list under three numbers also logs a fault, and numbers past the third are
    // ignored.
    const std::vector<float>& numbers = place->*member;
    if (numbers.size() < 3) {
        engine::logFault("kitchen layout: position and scale of ", key, " need three numbers");
        return {};
    }
    return {numbers[0], numbers[1], numbers[2]};
}

}

std::string ZRAreaToolMan::layoutPath(const std::string& islandId, const std::string& mapId) {
    // Island 3 and map 12 give Island3/map12/isLandId3_mapId12.json below the cooking folder.
    return engine::concat(PathConst::COOKING_DIR, "/Island", islandId, "/map", mapId, "/isLandId", islandId, "_mapId",
                          mapId, ".json");
}

bool ZRAreaToolMan::loadFromJson(const std::string& islandId, const std::string& mapId) {
    const std::string path = layoutPath(islandId, mapId), text = Util::loadJson(path);
    if (text.empty()) return false;
    try {
        // A parse error is thrown before the assignment, so toolData keeps its former value.
        toolData = engine::fromJson<ZRToolData>(text);
    } catch (const engine::DataError& error) {
        engine::logFault(path, ": ", error.what());
        return false;
    }
    return true;
}

const ZRToolData& ZRAreaToolMan::layout() const {
    // Static, since the getters hand out references into it that must outlive the call.
    static const ZRToolData none;
    return toolData ? *toolData : none;
}

bool ZRAreaToolMan::ContainsAreaToolKey(const std::string& areaId) const { return layout().areaInfo.contains(areaId); }
bool ZRAreaToolMan::ContainsAreaProgressKey(const std::string& areaId) const {
    return layout().areaProgressInfo.contains(areaId);
}
bool ZRAreaToolMan::ContainsDecorationKey(const std::string& areaId) const {
    return layout().decorationInfo.contains(areaId);
}

Vec3 ZRAreaToolMan::getAreaToolLocalPosition(const std::string& areaId) const {
    return vectorOf(layout().areaInfo, areaId, &ZRAreaToolData::localPosition);
}
Vec3 ZRAreaToolMan::getAreaToolLocalScale(const std::string& areaId) const {
    // An unknown key gives a zero scale, which makes an object vanish; the Contains methods tell
    // such a key apart.
    return vectorOf(layout().areaInfo, areaId, &ZRAreaToolData::localScale);
}
Vec3 ZRAreaToolMan::getAreaProgressLocalPosition(const std::string& areaId) const {
    return vectorOf(layout().areaProgressInfo, areaId, &ZRAreaToolData::localPosition);
}
Vec3 ZRAreaToolMan::getAreaProgressLocalScale(const std::string& areaId) const {
    return vectorOf(layout().areaProgressInfo, areaId, &ZRAreaToolData::localScale);
}
Vec3 ZRAreaToolMan::getDecorationLocalPosition(const std::string& areaId) const {
    return vectorOf(layout().decorationInfo, areaId, &ZRAreaToolData::localPosition);
}
Vec3 ZRAreaToolMan::getDecorationLocalScale(const std::string& areaId) const {
    return vectorOf(layout().decorationInfo, areaId, &ZRAreaToolData::localScale);
}

}
