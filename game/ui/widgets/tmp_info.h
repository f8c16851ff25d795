#pragma once
#include "engine/ui/graphic.h"
#include "game/prelude.h"

/// Small authored records that describe the parts of a settings panel.
namespace TAMSOR::CommonUI {

/// What a label says and how it looks.
struct TMPInfo {
    std::string text;
    std::string i18NKey;  ///< of the two-language table; wins over the text
    Ref<engine::Material> material;
    engine::Color color{0, 0, 0, 0};  ///< clear: the label keeps its own. A material overrides it
    FIELDS(text, i18NKey, material, color)
};

struct TMPInfoExtensions {
    static void Set(const Ref<engine::Text>& label, const TMPInfo& info);
};

struct ParticleInfo {
    engine::Vec3 localPosition, localScale{1, 1, 1};
    FIELDS(localPosition, localScale)
};

/// A Chinese label for a field in authoring tools.
struct PrefixAttribute {
    std::string cnPrefix;
};

}
