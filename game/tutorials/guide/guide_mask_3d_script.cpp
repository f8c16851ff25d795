/*
 * Lays the mask's hole over a world sprite and uses that sprite's picture as the hole's shape. The
 * sprite's bounds are scaled into canvas units through the target camera, and the base class
 * builds and animates the mesh from them. Without a sprite, camera or root canvas there is no
 * hole, so both target and camera have to be set, in either order.
 */
#include "game/tutorials/guide/guide_mask_3d_script.h"

namespace TAMSOR::Guidance {

using engine::Vec2;

void GuideMask3DScript::onAwake() { *GuideUtility::active3DMask = this; }

void GuideMask3DScript::onDestroy() {
    // Leaves the entry alone if a later mask has taken it.
    if (*GuideUtility::active3DMask == this) *GuideUtility::active3DMask = nullptr;
}

void GuideMask3DScript::takeTargetShape() { shape = target && target->sprite() ? target->sprite() : DefaultShape(); }

Ref<engine::SpriteRenderer> GuideMask3DScript::Target() {
    // Refreshes the shape without rebuilding the mesh; the picture reaches the material with the
    // next draw.
    takeTargetShape();
    return target;
}

void GuideMask3DScript::Target(const Ref<engine::SpriteRenderer>& sprite) {
    if (target == sprite) return;
    target = sprite;
    takeTargetShape();
    if (IsValid()) RefreshMesh();
}

void GuideMask3DScript::TargetCamera(const Ref<engine::Camera>& camera) {
    if (std::exchange(targetCamera, camera) != camera) RefreshMesh();
}

void GuideMask3DScript::ChangeTargetAnimated(float duration, const Ref<engine::SpriteRenderer>& otherTarget) {
    if (!IsValid() || otherTarget == Target()) return;
    // The target changes only on arrival, which also brings the new sprite's shape; until then the
    // old shape glides.
    if (const auto corners = CornersInMaskCanvas(otherTarget))
        glideTo(holeAround(*corners), duration, [this, otherTarget] { Target(otherTarget); });
}

Vec2 GuideMask3DScript::screenSize() const {
    const auto root = rootCanvas();
    return root ? root->pixelRect().size() : Vec2();
}

std::optional<GuideMask::Corners> GuideMask3DScript::CornersInMaskCanvas(
    const Ref<engine::SpriteRenderer>& sprite) const {
    if (!sprite || !targetCamera || !rootCanvas()) return std::nullopt;
    const engine::Vec3 topRight = targetCamera->viewportToWorld({1, 1});
    // The world point at the view's top right serves as half the view's extent, which holds only
    // for a camera centred on the origin. With half a screen of 800 and that point at x = 8, one
    // world unit is 100 canvas units, so bounds from 1 to 3 become 100 to 300.
    const Vec2 scale = screenSize() / 2 * Vec2(1 / topRight.x, 1 / topRight.y);
    const engine::Rect bounds = sprite->bounds();
    const Vec2 low = bounds.position() * scale, high = Vec2(bounds.right(), bounds.top()) * scale;
    return Corners{low, {low.x, high.y}, high, {high.x, low.y}};
}

bool GuideMask3DScript::isOnTarget(Vec2 screen, const Ref<engine::Camera>& camera) const {
    return target && camera && target->bounds().contains(camera->screenToWorld(screen).xy());
}

}
