#pragma once
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

enum class MarketItemUpgradeViewDecriptioType { coin, time, count };

/// One figure of an item in the upgrade popup: what it is now, and what it will be.
class MarketItemUpgradeViewDecription : public engine::Component {
public:
    using Kind = MarketItemUpgradeViewDecriptioType;
    static constexpr const char* path = "Prefabs/PopupWindows/MapMarket/MarketItemDescription.prefab";
    static constexpr const char *coinIcon = "update_icon2_m", *timeIcon = "update_icon2", *countIcon = "update_icon3";

    void Init(int level, Kind kind, const std::string& text);  ///< at the highest level
    void Init(int level, Kind kind, const std::string& before, const std::string& after);
    void InitType(Kind kind);

    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> _icon;
    ObjectRef _arrow;
    Ref<engine::Text> _levelBefore, _levelAfter, _levelDes, _title;
    FIELDS_OF(Component, _icon, _arrow, _levelBefore, _levelAfter, _levelDes, _title)
};

}
