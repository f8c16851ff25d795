/*
 * Gathers static helpers for parsing coordinates, converting screen units, finding what lies under
 * a point, outlining areas, reading nested data and listing files. The hit tests share one path: a
 * point becomes a ray, castRay returns the colliders it meets in order of distance, and the caller
 * takes the nearest or searches for its target. The parsers share numbers(), and the typed
 * dictionary readers share ReadDictObjectByKeys. Click times and the list of found files are
 * static and survive between calls.
 */
#include "game/services/native/ts_vesta_helper.h"

#include <filesystem>

#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/collider.h"
#include "game/shell/bundles/file_helper.h"

namespace zr {

namespace {
engine::Static<std::unordered_map<std::string, double>> clickTimes;
// Filled by QueryAllFilePaths and handed out by reference, so each query overwrites the result of
// the one before.
engine::Static<std::vector<std::string>> filePaths;

float number(std::string_view text) { return engine::tryParseFloat(text).value_or(0); }

/// The numbers between a bracket at each end; the separators are as long as given.
std::vector<float> numbers(std::string_view text, size_t count, size_t separatorLength) {
    std::vector<float> values;
    // Skips the opening bracket without checking that it is one.
    size_t from = 1;
    while (values.size() + 1 < count) {
        const size_t comma = text.find(',', from);
        // A missing comma discards what was read so far: "(3)" with a count of 2 gives two zeros,
        // not 3 and 0.
        if (comma == text.npos) return std::vector<float>(count);
        values.push_back(number(text.substr(from, comma - from)));
        from = comma + separatorLength;
    }
    // The last number ends before the closing bracket. In "(320,50)" it starts at 5 and the size
    // is 8, so 8 - 5 - 1 = 2 characters, "50", are read. The check keeps the subtraction from
    // wrapping below zero when the text ends early.
    values.push_back(from < text.size() ? number(text.substr(from, text.size() - from - 1)) : 0);
    return values;
}

/// The nearest first; at the same distance the topmost drawn.
std::vector<RaycastHit> castRay(engine::Vec3 from, engine::Vec3 direction, int layers = -1) {
    std::vector<RaycastHit> hits;
    // A ray that does not move in z never crosses the flat colliders, and the division below needs
    // a non-zero z.
    if (direction.z == 0) return hits;
    for (const auto& collider : engine::collidersAlong(from.xy(), direction.xy(), layers)) {
        // How many lengths of direction lead to the collider's plane. From z -10 with direction
        // (3, 0, 5) to an object at z 0 it is 2, so the point lies 6 further in x. Negative steps
        // lie behind the start and are skipped.
        const float steps = (collider->object()->position().z - from.z) / direction.z;
        const engine::Vec3 way = direction * steps, point = from + way;
        if (steps >= 0 && collider->contains(point.xy()))
            hits.push_back({collider, point, std::hypot(way.x, way.y, way.z)});
    }
    // Stable, so that hits at the same distance keep the drawing order in which they were
    // collected.
    std::ranges::stable_sort(hits, {}, &RaycastHit::distance);
    return hits;
}

std::vector<RaycastHit> castThrough(engine::Vec2 screenPoint, const Ref<engine::Camera>& camera, int layers = -1) {
    if (!camera) return {};
    const engine::Vec2 at = camera->screenToWorld(screenPoint).xy();
    // Starts at the camera's own depth and runs straight along z, so colliders at a smaller z than
    // the camera are not hit.
    return castRay({at.x, at.y, camera->object()->position().z}, {0, 0, 1}, layers);
}

// With rayCastAll the target is found behind other objects too. Without it only the nearest hit
// counts, and hitInfo then names the object in the way although the result is false. For hits A, B
// and target B, that is true with B, or false with A.
bool findTarget(const std::vector<RaycastHit>& hits, const ObjectRef& target, RaycastHit& hitInfo, bool rayCastAll) {
    hitInfo = {};
    for (const RaycastHit& hit : hits) {
        const bool isTarget = ObjectRef(hit.collider->object()) == target;
        if (!isTarget && rayCastAll) continue;
        hitInfo = hit;
        return isTarget;
    }
    return false;
}

/// One white pixel, a world unit wide.
Ref<engine::Sprite> lineSprite() {
    static engine::Static<Ref<engine::Sprite>> line;
    if (*line) return *line;
    engine::Pixels white(1, 1);
    std::ranges::fill(white.bytes, 255);
    auto texture = engine::Texture::of(std::move(white));
    auto sprite = engine::Sprite::whole(texture.get());
    // Makes the scale of a line equal to its size in world units, which DebugDrawBounds relies on.
    sprite->pixelsPerUnit = 1;
    *line = sprite.get();
    // The resources take over both objects. The static reference was taken before the move, while
    // the pointer still held the sprite.
    engine::resources().add("Debug/white", std::move(texture));
    engine::resources().add("Debug/line", std::move(sprite));
    return *line;
}
}

std::string TSVestaHelper::ReadFileAllText(const std::string& fullPath, const std::string& encoding) {
    return FileHelper::ReadFileAllText(fullPath, encoding);
}
std::string TSVestaHelper::GetSystemYMDHMS() { return formatDate(engine::clock().local(), "yyyyMMddHHmmss"); }
std::string TSVestaHelper::GetSystemYMD() { return formatDate(engine::clock().local(), "yyyyMMdd"); }
int TSVestaHelper::RandomInt(int count) { return engine::random().range(0, count); }

bool TSVestaHelper::CanClick(const std::string& key, float t) {
    const double now = engine::clock().realSeconds;
    const auto [last, isNew] = clickTimes->emplace(key, now);
    // The first click of a key has to be let through separately, as its stored time is the current
    // one and the difference is zero.
    if (!isNew && now - last->second <= t) return false;
    last->second = now;
    return true;
}

engine::Vec2 TSVestaHelper::ParsePositionString(std::string_view text) {
    // Without this check the skipped first character would be the comma itself.
    if (text.starts_with(',')) return {};
    const auto parts = numbers(text, 2, 1);
    return {parts[0], parts[1]};
}
engine::Vec3 TSVestaHelper::ParseVector3String(std::string_view text) {
    // Expects a comma and a space, as in "(1, 2, 3)". Without the space, the first character of
    // the next number would be skipped.
    const auto parts = numbers(text, 3, 2);
    return {parts[0], parts[1], parts[2]};
}
engine::Vec2 TSVestaHelper::ParseVector2String(std::string_view text) {
    const auto parts = numbers(text, 2, 2);
    return {parts[0], parts[1]};
}

float TSVestaHelper::Dp2Pixel(float dp) {
    const float dpi = engine::screen().dpi;
    // At 160 dpi one dp is one pixel, so 10 dp at 320 dpi are 20 pixels. A dpi of 0 leaves the
    // value unchanged.
    return dpi == 0 ? dp : dp * dpi / 160;
}
float TSVestaHelper::Pixel2Dp(float pixel) {
    const float dpi = engine::screen().dpi;
    // The reverse of Dp2Pixel, where the zero check also prevents a division by zero.
    return dpi == 0 ? pixel : pixel * 160 / dpi;
}

bool TSVestaHelper::ScreenPointRaycastClosestPoint(engine::Vec2 screenPt, RaycastHit& hitInfo, int layerMask,
                                                   float distance, Camera camera) {
    const auto hits = castThrough(screenPt, camera ? camera : engine::Camera::main(), layerMask);
    // Only the nearest hit is considered. If it is too far away, hitInfo is emptied and the result
    // is false.
    hitInfo = !hits.empty() && hits.front().distance <= distance ? hits.front() : RaycastHit();
    return bool(hitInfo.collider);
}

// The other screen overloads end here. They fill in the main camera or throw the hit away. A
// missing camera gives no hits and so false.
bool TSVestaHelper::IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, const Camera& camera,
                                           RaycastHit& hitInfo, bool rayCastAll) {
    return findTarget(castThrough(point, camera), target, hitInfo, rayCastAll);
}
bool TSVestaHelper::IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, const Camera& camera,
                                           bool rayCastAll) {
    RaycastHit hitInfo;
    return IsScreenPointHitObject(point, target, camera, hitInfo, rayCastAll);
}
bool TSVestaHelper::IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, RaycastHit& hitInfo,
                                           bool rayCastAll) {
    return IsScreenPointHitObject(point, target, engine::Camera::main(), hitInfo, rayCastAll);
}
bool TSVestaHelper::IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, bool rayCastAll) {
    return IsScreenPointHitObject(point, target, engine::Camera::main(), rayCastAll);
}

bool TSVestaHelper::IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, const Camera& camera,
                                          RaycastHit& hitInfo, bool rayCastAll) {
    hitInfo = {};
    if (!camera) return false;
    const engine::Vec3 eye = camera->object()->position();
    // The ray runs from the camera through the point and on beyond it, so a target behind the
    // point is hit as well.
    return findTarget(castRay(eye, point - eye), target, hitInfo, rayCastAll);
}
bool TSVestaHelper::IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, const Camera& camera,
                                          bool rayCastAll) {
    RaycastHit hitInfo;
    return IsWorldPointHitObject(point, target, camera, hitInfo, rayCastAll);
}
bool TSVestaHelper::IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, RaycastHit& hitInfo,
                                          bool rayCastAll) {
    return IsWorldPointHitObject(point, target, engine::Camera::main(), hitInfo, rayCastAll);
}
bool TSVestaHelper::IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, bool rayCastAll) {
    return IsWorldPointHitObject(point, target, engine::Camera::main(), rayCastAll);
}

void TSVestaHelper::DebugDrawBounds(const engine::Rect& bounds, engine::Color color) {
    constexpr float kThickness = 0.02f;
    const ObjectRef box = engine::create("DebugBounds");
    const auto edge = [&](engine::Vec2 middle, engine::Vec2 length) {
        const ObjectRef line = engine::create("edge", box);
        line->setPosition({middle.x, middle.y, 0});
        // The added thickness gives each edge its width and closes the corners: an area 2 wide
        // gets horizontal edges of 2.02 by 0.02.
        line->setLocalScale({length.x + kThickness, length.y + kThickness, 1});
        const auto renderer = line->add<engine::SpriteRenderer>();
        renderer->setSprite(lineSprite());
        renderer->setColor(color);
        renderer->setSortingLayer("Watermark");
    };
    for (const float y : {bounds.y, bounds.top()}) edge({bounds.center().x, y}, {bounds.size().x, 0});
    for (const float x : {bounds.x, bounds.right()}) edge({x, bounds.center().y}, {0, bounds.size().y});
    engine::destroy(box);  // at the end of the frame, after drawing
}

char* TSVestaHelper::CreateAnsi(const std::string& str) {
    // The caller owns the copy and must return it to ReleaseAnsi, because memory from new[] needs
    // delete[]. The extra character is the closing zero.
    char* copy = new char[str.size() + 1];
    std::copy_n(str.c_str(), str.size() + 1, copy);
    return copy;
}
void TSVestaHelper::ReleaseAnsi(char* ptr) { delete[] ptr; }

engine::Any TSVestaHelper::ReadDictObjectByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    engine::Any at = map;
    // Goes one level deeper per key: {"a": {"b": 5}} with the keys a and b gives 5. With no keys
    // the map itself comes back.
    for (const std::string& key : keys) at = engine::Any(at[key]);
    return at;
}
std::string TSVestaHelper::ReadDictStringByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    // A value of another type is not converted: the number 5 gives an empty text here.
    return value.isText() ? value.get<std::string>() : "";
}
float TSVestaHelper::ReadDictFloatByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    return value.isNumber() ? value.get<float>() : 0;
}
int TSVestaHelper::ReadDictIntByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    return value.isNumber() ? value.get<int>() : 0;
}

const std::vector<std::string>& TSVestaHelper::QueryAllFilePaths(const std::string& rootDir, bool needMeta,
                                                                 const std::vector<std::string>& excludeDir) {
    filePaths->clear();
    auto wanted = [&](const std::string& path) {
        if (!path.ends_with(".meta")) return true;
        // A .meta file is kept only on request, and only if it belongs to something other than a
        // folder. Cutting the five characters of ".meta" gives the path it describes.
        return needMeta && !engine::files::isFolder(path.substr(0, path.size() - 5));
    };
    auto walk = [&](auto& self, const std::string& folder) -> void {
        // Compares endings, not whole names: "Temp" also excludes a folder called "OldTemp". An
        // excluded folder is skipped with everything below it, even when it is rootDir itself.
        const bool excluded = std::ranges::any_of(excludeDir, [&](auto& end) { return folder.ends_with(end); });
        if (excluded || !engine::files::isFolder(folder)) return;
        std::ranges::copy_if(engine::files::list(folder), std::back_inserter(*filePaths), wanted);
        std::error_code failure;
        // The error code makes a folder that cannot be opened yield no entries instead of
        // throwing. The lambda receives itself as self, since it cannot call itself by name.
        for (const auto& entry : std::filesystem::directory_iterator(folder, failure))
            if (entry.is_directory(failure)) self(self, entry.path().string());
    };
    walk(walk, rootDir);
    return *filePaths;
}

}
