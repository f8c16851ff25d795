#pragma once
#include "game/prelude.h"

/// Where the art of a kitchen lies, by the id of the map whose kitchen is played.
namespace zr::KitchenArt {

inline constexpr const char* kEffectFolder = "Particles/Partical_Prefab/P001_Chef/";

std::string folder(const std::string& mapId);                               ///< ".../island1/map5"
std::string prefabPath(const std::string& mapId, const std::string& file);  ///< ".../island1/map5/prefab/" + file
std::string foodAtlas(const std::string& mapId);
std::string spriteName(const std::string& image);  ///< "#bun.png" gives "bun"
/// Shows a picture of the food atlas on the object. False when the object or the atlas is missing.
bool showFood(const ObjectRef& object, const std::string& mapId, const std::string& image);

/// Reads all that this kitchen may show and puts its pictures on the graphics card for as long as the page lives, so
/// that nothing is left to do in the middle of a level. Sound effects are decoded at launch.
void preload(const std::string& mapId, const ObjectRef& page);
/// The same for a template with everything that it refers to; a path that ends in "/" means all of that folder.
void preloadTemplates(const std::string& path, const ObjectRef& page);
void preloadAtlas(const std::string& path, const ObjectRef& page);

}
