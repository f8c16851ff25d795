#pragma once
#include "game/prelude.h"

namespace engine {
class Camera;
class Collider2D;
}

namespace zr {

/// Where a ray met a collider, which lies flat at the depth of its object.
struct RaycastHit {
    Ref<engine::Collider2D> collider;
    engine::Vec3 point;
    float distance = 0;
};

/// Small helpers that came with the native bridge.
class TSVestaHelper {
public:
    /// "" for a missing file, with an error line. An address on the net holds the game up for ten seconds at most.
    static std::string ReadFileAllText(const std::string& fullPath, const std::string& encoding = "UTF-8");
    static std::string GetSystemYMDHMS();  ///< the device's local time, "20260131235959"
    static std::string GetSystemYMD();
    static int RandomInt(int count);
    static bool CanClick(float t) { return CanClick("_default_", t); }
    static bool CanClick(const std::string& key, float t);

    static engine::Vec2 ParsePositionString(std::string_view text);  ///< "(320,50)"
    static engine::Vec3 ParseVector3String(std::string_view text);   ///< "(1.0, 2.0, 3.0)"
    static engine::Vec2 ParseVector2String(std::string_view text);

    static float Dp2Pixel(float dp);
    static float Pixel2Dp(float pixel);
    static engine::Vec2 Dp2Pixel(engine::Vec2 dp) { return {Dp2Pixel(dp.x), Dp2Pixel(dp.y)}; }
    static engine::Vec2 Pixel2Dp(engine::Vec2 pixel) { return {Pixel2Dp(pixel.x), Pixel2Dp(pixel.y)}; }
    static engine::Vec3 Dp2Pixel(engine::Vec3 dp) { return {Dp2Pixel(dp.x), Dp2Pixel(dp.y), Dp2Pixel(dp.z)}; }
    static engine::Vec3 Pixel2Dp(engine::Vec3 pixel) {
        return {Pixel2Dp(pixel.x), Pixel2Dp(pixel.y), Pixel2Dp(pixel.z)};
    }

    // Hit tests. The forms without a camera take the main one. `rayCastAll` also finds a target behind another collider.
    using Camera = Ref<engine::Camera>;
    static bool ScreenPointRaycastClosestPoint(engine::Vec2 screenPt, RaycastHit& hitInfo, int layerMask = -1,
                                               float distance = INFINITY, Camera camera = nullptr);
    static bool IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, const Camera& camera,
                                       RaycastHit& hitInfo, bool rayCastAll);
    static bool IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, const Camera& camera,
                                       bool rayCastAll = false);
    static bool IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, RaycastHit& hitInfo,
                                       bool rayCastAll);
    static bool IsScreenPointHitObject(engine::Vec2 point, const ObjectRef& target, bool rayCastAll);
    /// Along the ray from the camera towards the point.
    static bool IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, const Camera& camera,
                                      RaycastHit& hitInfo, bool rayCastAll);
    static bool IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, const Camera& camera,
                                      bool rayCastAll = false);
    static bool IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, RaycastHit& hitInfo,
                                      bool rayCastAll);
    static bool IsWorldPointHitObject(engine::Vec3 point, const ObjectRef& target, bool rayCastAll);
    /// Outlines a box of the world in this frame.
    static void DebugDrawBounds(const engine::Rect& bounds, engine::Color color = {1, 1, 1, 1});

    // Texts for the program around the game, which reads them up to a 0. Who creates one releases it.
    static char* CreateAnsi(const std::string& str);
    static void ReleaseAnsi(char* ptr);
    static std::string AnsiToStr(const char* ptr) { return ptr ? ptr : ""; }

    /// Walks down nested maps, one key for each level; none where a key is missing.
    static engine::Any ReadDictObjectByKeys(const engine::Any& map, const std::vector<std::string>& keys);
    static std::string ReadDictStringByKeys(const engine::Any& map, const std::vector<std::string>& keys);
    static float ReadDictFloatByKeys(const engine::Any& map, const std::vector<std::string>& keys);
    static int ReadDictIntByKeys(const engine::Any& map, const std::vector<std::string>& keys);

    /// Every file below a folder, but for folders that end with one of the excluded texts. The list is shared: the next
    /// call fills it anew.
    static const std::vector<std::string>& QueryAllFilePaths(const std::string& rootDir, bool needMeta,
                                                             const std::vector<std::string>& excludeDir = {});
};

}
