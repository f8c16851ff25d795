#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Where one tool, bar or decoration stands below its parent.
struct ZRAreaToolData {
    std::vector<float> localPosition, localScale, localRotation;
    FIELDS(localPosition, localScale, localRotation)
};

/// The layout file of a kitchen. Areas and bars go by area id, with "-lvN" when the art of that level is shown;
/// decorations go by the name of their template.
struct ZRToolData {
    using Places = engine::OrderedMap<std::string, ZRAreaToolData>;
    std::string cookerParentName, progressParentName, decorationParantName, islandId, mapId;
    Places areaInfo, areaProgressInfo, decorationInfo;
    FIELDS(cookerParentName, progressParentName, decorationParantName, islandId, mapId, areaInfo, areaProgressInfo,
           decorationInfo)
};

/// Holds the layout of the kitchen that is played. An unknown key has position and scale zero.
class ZRAreaToolMan : public ZRMonoSingleton<ZRAreaToolMan, endsWithSave(36)> {
public:
    std::optional<ZRToolData> toolData;

    static std::string layoutPath(const std::string& islandId, const std::string& mapId);
    /// False when the file is missing or damaged; the layout loaded before then stays.
    bool loadFromJson(const std::string& islandId, const std::string& mapId);

    bool ContainsAreaToolKey(const std::string& areaId) const;
    bool ContainsAreaProgressKey(const std::string& areaId) const;
    bool ContainsDecorationKey(const std::string& areaId) const;
    engine::Vec3 getAreaToolLocalPosition(const std::string& areaId) const;
    engine::Vec3 getAreaToolLocalScale(const std::string& areaId) const;
    engine::Vec3 getAreaProgressLocalPosition(const std::string& areaId) const;
    engine::Vec3 getAreaProgressLocalScale(const std::string& areaId) const;
    engine::Vec3 getDecorationLocalPosition(const std::string& areaId) const;
    engine::Vec3 getDecorationLocalScale(const std::string& areaId) const;

    const ZRToolData::Places& getAllAreaToolInfo() const { return layout().areaInfo; }
    const ZRToolData::Places& getAllAreaProgressInfo() const { return layout().areaProgressInfo; }
    const ZRToolData::Places& getAllAreaDecorationInfo() const { return layout().decorationInfo; }
    const std::string& getCookerParentName() const { return layout().cookerParentName; }
    const std::string& getProgressParentName() const { return layout().progressParentName; }
    const std::string& getDecorationParentName() const { return layout().decorationParantName; }

protected:
    void Initialize() override {}

private:
    const ZRToolData& layout() const;  // an empty one while none is loaded
};

}
