#pragma once
#include "engine/draw/material.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer.h"
#include "game/prelude.h"

/// Helpers for objects, which managers and panels share. Without an object or a name they return null.
namespace TAMSOR {

namespace VestaHelper {

// Objects
ObjectRef FindGameObjectByName(const ObjectRef& parent, const std::string& name);  ///< a direct child
/// Direct children first, then depth first; inactive ones too.
ObjectRef FindGameObjectByNameInAllChildren(const ObjectRef& parent, const std::string& name);
template <class T>
Ref<T> FindComponent(const ObjectRef& go, const std::string& name) {
    const auto found = FindGameObjectByNameInAllChildren(go, name);
    return found ? found->template get<T>() : nullptr;
}
ObjectRef InstantiatePrefab(const std::string& path, const ObjectRef& parent = nullptr);
ObjectRef InstantiatePrefab(const std::string& path, engine::Vec3 position, const engine::Quat& rotation,
                            const ObjectRef& parent);
inline ObjectRef InstantiateDump(const std::string& path, const ObjectRef& parent) {
    return InstantiatePrefab(path, parent);
}
ObjectRef AddChild(const ObjectRef& parent, const ObjectRef& child, bool layerFollowParent = true);
int CalcLayer(const std::vector<std::string>& layers);  ///< a mask; an unknown name sets its highest bit
void SetAllRenderersLayer(const ObjectRef& go, const std::string& layerName);
void SetShader(const ObjectRef& go, engine::Material::Kind shader);  ///< of everything in the tree

/// Around the meshes of the tree and the places of its other objects; what is inactive does not count.
engine::Rect CalcGamaObjectBoundsInWorld(const ObjectRef& go);

// Geometry, in degrees
float CalcIncludedAngle(engine::Vec2 from, engine::Vec2 to);  ///< positive to the left; opposite ones are -180
float CalcIncludedAngle(engine::Vec3 from, engine::Vec3 to);  ///< seen from above
float IsPointOnLine(engine::Vec2 p, engine::Vec2 start, engine::Vec2 end);  ///< 0 on it, else the sign tells the side
engine::Vec2 CalcLineIntersection(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, engine::Vec2 p4);
bool IsPointInPoly(engine::Vec2 point, const std::vector<engine::Vec2>& poly);
/// The nearest point of a piece of line and its distance. False when it is one of the ends.
bool ClosestPointOnLine(engine::Vec2 linePt1, engine::Vec2 linePt2, engine::Vec2 point, engine::Vec2& retPoint,
                        float& d);
/// Drops points between which the outline hardly bends.
void OptimizePolygon(const std::vector<engine::Vec2>& inpoints, std::vector<engine::Vec2>& outpoints,
                     float optimization);
/// Lets a dragged value go beyond its ends, ever more slowly.
float Clamp(float value, float min, float max, float bufferFactor, float damping);
float HighPerformanceSin(float angle);  ///< whole degrees only
float HighPerformanceCos(float angle);
float Sqrt(float number);  ///< an estimate

// Colours
engine::Color Hue2RGB(float hue, float alpha);
float RGB2Hue(engine::Color color);

}

namespace MyCollections {

template <class T>
const T& GetRandom(const std::vector<T>& collection) {  ///< of at least one
    return collection.at(size_t(engine::random().range(0, int(collection.size()))));
}
template <class List>
bool IsNullOrEmpty(const List& collection) {
    return collection.empty();
}
template <class T>
int IndexOfItem(const std::vector<T>& collection, const T& item) {  ///< -1 when absent
    const auto found = std::ranges::find(collection, item);
    return found == collection.end() ? -1 : int(found - collection.begin());
}

}

namespace MyReflection {
/// Whether this kind of record or object has a listed field of that name.
template <class T>
bool HasField(const T& target, std::string_view fieldName) {
    const engine::TypeInfo* info = &engine::typeInfo<T>();
    if constexpr (std::is_base_of_v<engine::Tracked, T>)
        if (const auto* own = engine::classOf(target)) info = own;
    return info->field(fieldName) != nullptr;
}
}

/// Not the game's own `Extensions`.
namespace Extensions {

inline constexpr std::array mPowerOfTwo{2, 4, 8, 16, 32, 64, 128, 256, 512, 1024, 2048, 4096, 8192};
inline constexpr int mPowerLength = int(mPowerOfTwo.size());

template <class List>
bool IsEmpty(const List& list) {
    return list.empty();
}
template <class List>
bool IsNotEmpty(const List& list) {
    return !list.empty();
}
template <class T, class Script>
Ref<T> GetOrAddComponent(const Ref<Script>& script) {
    return script->object()->template getOrAdd<T>();
}
/// A button that answers when it has sprung back, 0.2 s after its release. Replaces what was bound to down and up.
void OnUpClick(const ObjectRef& go, std::function<void(const ObjectRef&, engine::PointerEvent&)> onClick,
               bool doScale = true);

}

// Short names for what the engine has.
template <class K, class V>
using OrderedDictionary = engine::OrderedMap<K, V>;
struct ZipHelper {
    static inline engine::Static<std::string> rootPath;
};

}

namespace ZOVovezizur {
template <class T>
using BetterList = std::vector<T>;
}
