/*
 * Converts between world, screen and UI object space. Enabled cameras queue up in `active`, and
 * the first is the main one, whose matrix is used for everything outside overlay canvases.
 * Overlays use a fixed 100 pixels a unit instead and so work without a camera.
 */
#include "engine/draw/camera.h"

#include "engine/core/static.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {
Static<std::vector<Camera*>> active;

/// The space that `object` is seen through: the overlay's when its root canvas is one.
std::optional<Matrix> screenSpaceOf(const Object& object) {
    const Canvas* top = nullptr;
    // The climb goes on to the root, so the topmost canvas decides and the mode of a nested one
    // does not count.
    for (const Object* o = &object; o; o = o->parent().get())
        if (const Ref<Canvas> canvas = o->get<Canvas>()) top = canvas.get();
    return top && top->mode == Canvas::Mode::Overlay ? overlayToScreen() : worldToScreen();
}

// Puts the origin of the space in the middle of the screen.
Matrix pixels(float perUnit) {
    const Vec2 middle = Vec2(float(screen().width), float(screen().height)) / 2;
    return {{perUnit, 0, 0}, {0, perUnit, 0}, {0, 0, 1}, middle};
}
}

void Camera::fields(Fields& f) {
    Component::fields(f);
    f("matchScreen", matchScreen)("halfHeight", halfHeight_)("background", background)("near", near)("far", far);
}

void Camera::onEnable() { active->push_back(this); }
void Camera::onDisable() { std::erase(*active, this); }
Ref<Camera> Camera::main() { return active->empty() ? nullptr : active->front(); }

// A screen 1080 high gives 5.4 units.
float Camera::halfHeight() const { return matchScreen ? float(screen().height) / 200 : halfHeight_; }
void Camera::setHalfHeight(float units) {
    matchScreen = false;
    halfHeight_ = units;
}

Matrix Camera::toScreen() const {
    const Matrix view = Matrix::of(object()->position(), object()->rotation(), {1, 1, 1}).inverse();
    // Half the screen height over half the visible height: 540 / 5.4 is 100 pixels a unit. The
    // lower limit prevents a division by zero.
    return pixels(float(screen().height) / 2 / std::max(halfHeight(), 0.0001f)) * view;
}

Vec3 Camera::screenToWorld(Vec2 point, float z) const {
    const Vec3 world = toScreen().inverse().point(point);
    return {world.xy(), z};
}
Vec2 Camera::worldToScreen(Vec3 world) const { return toScreen().point(world).xy(); }
Vec3 Camera::viewportToWorld(Vec2 viewport, float z) const {
    return screenToWorld(viewport * Vec2(float(screen().width), float(screen().height)), z);
}
bool Camera::shows(float z) const {
    const float distance = z - object()->position().z;
    return distance >= near && distance <= far;
}

std::optional<Matrix> worldToScreen() {
    const Ref<Camera> camera = Camera::main();
    return camera ? std::optional(camera->toScreen()) : std::nullopt;
}
Matrix overlayToScreen() { return pixels(100); }

std::optional<Vec2> screenToRect(const Object& uiObject, Vec2 point) {
    const std::optional<Matrix> space = screenSpaceOf(uiObject);
    if (!space) return std::nullopt;
    const Matrix m = *space * uiObject.toWorld();
    // Only the object's own plane counts, so its depth and a flattened z take no part.
    const float size = m.right.x * m.up.y - m.right.y * m.up.x;
    // An object scaled to nothing has no inverse, so no point can be given.
    if (std::abs(size) < 1e-12f) return std::nullopt;
    const Vec2 d = point - m.origin.xy();
    // Solves d = x * right + y * up for x and y by Cramer's rule, with `size` as the determinant.
    return Vec2((d.x * m.up.y - d.y * m.up.x) / size, (m.right.x * d.y - m.right.y * d.x) / size);
}

bool isScreenPointInside(const Object& uiObject, Vec2 point) {
    const std::optional<Vec2> local = screenToRect(uiObject, point);
    return local && uiObject.rect() && uiObject.rect()->rect().contains(*local);
}

Vec2 worldToScreen(const Object& object) {
    const std::optional<Matrix> space = screenSpaceOf(object);
    // Without a camera the answer is (0, 0), which cannot be told from a real point there.
    return space ? space->point(object.position()).xy() : Vec2();
}

}
