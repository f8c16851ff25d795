#pragma once
#include <string>

#include "engine/core/ordered_map.h"
#include "engine/draw/texture.h"

namespace engine {

/// How a drawable is painted. Game code writes its properties by name; a class of materials reads those it knows:
/// `Fill` shows the part `_FillAmount` (0 to 1) from the left or bottom, `Mask` darkens all but `_VisibleMin` to
/// `_VisibleMax` of `_BaseMap`, `Font` gives texts their outline, shadow and colour.
class Material : public Asset {
public:
    enum class Kind { Plain, Fill, Mask, Font, Additive };
    Kind kind = Kind::Plain;
    OrderedMap<std::string, float> floats;
    OrderedMap<std::string, Vec4> vectors;
    OrderedMap<std::string, Ref<Texture>> textures;
    OrderedMap<std::string, Color> colors;  ///< of fonts: `face`, `outline`, `shadow`

    float getFloat(std::string_view name, float otherwise = 0) const { return floats.get(name, otherwise); }
    void setFloat(const std::string& name, float value) { floats[name] = value; }
    Vec4 getVector(std::string_view name) const { return vectors.get(name); }
    void setVector(const std::string& name, Vec4 value) { vectors[name] = value; }
    Ref<Texture> getTexture(std::string_view name) const { return textures.get(name); }
    void setTexture(const std::string& name, const Ref<Texture>& value) { textures[name] = value; }
    FIELDS_OF(Asset, kind, floats, vectors, textures, colors)
};
ENGINE_ENUM(Material::Kind, Plain, Fill, Mask, Font, Additive)

}
