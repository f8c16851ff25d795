#pragma once
#include <string>

#include "engine/core/ordered_map.h"
#include "engine/draw/texture.h"

namespace engine {

/// How a drawable is painted. Game code reads and writes its properties by name; each kind knows some of them:
///
///   Fill      shows the part `_FillAmount` (0 to 1) of a picture, from the left, or from the bottom with `_Vertical` 1
///   Mask      triangles inside `_VisibleMin` to `_VisibleMax` show the picture `_BaseMap`, all others only colour
///   Font      texts: colours `face` (times the text's own), `outline` and `shadow`; numbers `outline` (width),
///   `shadowX`,
///             `shadowY` and `shadowBlur`, all as shares of the text size: 0.08 is a strong outline
///   Additive  adds its light to what lies behind
class Material : public Asset {
public:
    enum class Kind { Plain, Fill, Mask, Font, Additive };
    Kind kind = Kind::Plain;
    OrderedMap<std::string, float> floats;
    OrderedMap<std::string, Vec4> vectors;
    OrderedMap<std::string, Ref<Texture>> textures;
    OrderedMap<std::string, Color> colors;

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
