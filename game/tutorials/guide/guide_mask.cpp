/*
 * Builds and animates a screen-wide mesh with a hole in it, for subclasses that say where the
 * target lies. RefreshMesh asks for the target's corners, scales them about their centre, lets the
 * subclass append a border and hands the hole to the material; fill then copies vertices and
 * triangles out. Zooming changes the scale and rebuilds the mesh, while gliding moves the existing
 * hole vertices and leaves the rebuilding to its arrival callback. Both run as routines that end
 * when the mask is disabled.
 */
#include "game/tutorials/guide/guide_mask.h"

namespace TAMSOR::Guidance {

using engine::Vec2;

namespace {

constexpr const char* kMaterial = "GuideMaskMaterial";
constexpr size_t kHole = 4, kVerticesWithoutBorder = 8;

// clang-format off
constexpr int kTrianglesWithoutBorder[] = {
    0, 7, 3,  0, 4, 7,  1, 4, 0,  1, 5, 4,  2, 5, 1,  2, 6, 5,  3, 6, 2,  3, 7, 6,  // around the hole
    5, 6, 7,  5, 7, 4};
// The indices go up to 19, so this table needs all twelve border vertices. The last two triangles
// fill the middle of the hole, as the last two of the other table do.
constexpr int kTrianglesWithBorder[] = {
    0, 7, 3,  0, 4, 7,  1, 4, 0,  1, 5, 4,  2, 5, 1,  2, 6, 5,  3, 6, 2,  3, 7, 6,
    12, 8, 19,  12, 19, 4,  13, 9, 8,  13, 8, 12,  5, 14, 9,  5, 9, 13,  14, 15, 10,  14, 10, 9,  // the border
    15, 6, 16,  15, 16, 10,  10, 16, 17,  10, 17, 11,  11, 17, 7,  11, 7, 18,  8, 11, 18,  8, 18, 19,
    9, 10, 11,  9, 11, 8};
// clang-format on

bool isAbout(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b)); }

// Expects the order of Corners: width is taken along the top edge and height along the right one.
// The centre below starts from corner 0, the bottom left.
Vec2 halfSizeOf(const GuideMask::Corners& c) { return Vec2(c[2].x - c[1].x, c[2].y - c[3].y) / 2; }
Vec2 centreOf(const GuideMask::Corners& c) { return c[0] + halfSizeOf(c); }

}

Ref<engine::Sprite> GuideMask::DefaultShape() { return engine::load<engine::Sprite>("DefaultGuideMaskShape"); }

Ref<engine::Canvas> GuideMask::rootCanvas() const {
    const auto nearest = canvas();
    return nearest ? nearest->root() : nullptr;
}

bool GuideMask::IsValid() const {
    const auto root = rootCanvas();
    return !root || root->mode != engine::Canvas::Mode::World;
}

engine::Canvas::Mode GuideMask::RootCanvasRenderMode() {
    // Without a canvas it answers with the mode that was seen last.
    if (const auto root = rootCanvas()) rootCanvasRenderMode = root->mode;
    return rootCanvasRenderMode;
}

void GuideMask::onEnable() {
    if (engine::UiRect* rect = object()->rect()) {
        rect->setAnchors({0, 0}, {1, 1});
        rect->setOffsets({}, {});
    }
    if (const auto root = rootCanvas()) object()->setPosition(root->object()->position());
    if (const auto material = engine::load<engine::Material>(kMaterial)) setMaterial(material);
    if (IsValid()) RefreshMesh();
}

void GuideMask::onDisable() {
    stopRoutine(zoom_);
    stopRoutine(glide_);
}

// The hole

float GuideMask::MaxSize() const {
    // Example: half a screen of (400, 300) and a target of half size (50, 50) centred at (100, 0)
    // give distances of 500, 300, 300 and 300. The left edge is farthest, so the result is 500 /
    // 50 = 10. Without a target it is 1, and a target without extent on that axis has no limit.
    const auto target = targetCorners();
    if (!target) return 1;
    const Vec2 half = halfSizeOf(*target), centre = centreOf(*target), screen = halfReferenceSize();
    const std::pair<float, float> edges[] = {{screen.x + centre.x, half.x},
                                             {screen.y - centre.y, half.y},
                                             {screen.x - centre.x, half.x},
                                             {screen.y + centre.y, half.y}};
    const auto [distance, extent] = std::ranges::max(edges, {}, &std::pair<float, float>::first);
    return extent > 0 ? distance / extent : std::numeric_limits<float>::max();
}

float GuideMask::Size() {
    // Reading also writes the limit back, so a size that was too large for one target stays
    // reduced for the next.
    size = std::min(size, MaxSize());
    return size;
}

void GuideMask::Size(float scale) {
    // Compares with the limited value, so asking for more than the maximum again and again builds
    // no new mesh once the maximum is reached. The raw value is stored and gets limited when
    // Size() is next read.
    if (isAbout(size, std::min(scale, MaxSize()))) return;
    size = scale;
    if (IsValid()) RefreshMesh();
}

// Turns the corners, which begin at the bottom left, into vertex order, which begins at the top
// left. The scale is limited by the present target even if `target` belongs to another one.
GuideMask::Points GuideMask::holeAround(const Corners& target) {
    const Vec2 centre = centreOf(target);
    const float scale = Size();
    const auto scaled = [&](size_t corner) { return (target[corner] - centre) * scale + centre; };
    return {scaled(1), scaled(2), scaled(3), scaled(0)};
}

void GuideMask::RefreshMesh() {
    const Vec2 half = screenSize() / 2;
    const auto target = targetCorners();
    // Without a target the four hole vertices coincide, which closes the hole. The vertices are
    // reset to eight before addBorder, since that appends to them.
    const Points hole = target ? holeAround(*target) : Points(4);
    vertices = {{-half.x, half.y}, half, {half.x, -half.y}, -half, hole[0], hole[1], hole[2], hole[3]};
    uv = {{0, 1}, {1, 1}, {1, 0}, {0, 0}, {0, 1}, {1, 1}, {1, 0}, {0, 0}};
    if (target) addBorder();
    writeMaterial();
    markShape();
}

bool GuideMask::isHit(Vec2 screen, const Ref<engine::Camera>& camera) const {
    if (!isActiveAndEnabled() || !IsValid() || !clickThrough) return true;
    const auto root = rootCanvas();
    // True means that the mask catches the tap. Only a tap on the target of a valid, enabled mask
    // with `clickThrough` falls through.
    return !isOnTarget(screen, root && root->mode == engine::Canvas::Mode::Overlay ? overlayEventCamara : camera);
}

// Drawing

std::span<const int> GuideMask::triangles() const {
    // The number of vertices alone picks the table, so addBorder must append its whole set or
    // nothing.
    if (vertices.size() > kVerticesWithoutBorder) return kTrianglesWithBorder;
    return kTrianglesWithoutBorder;
}

void GuideMask::fill(Shape& mesh) {
    if (!IsValid()) return;
    for (size_t i = 0; i < vertices.size(); ++i) mesh.corners.push_back({vertices[i], color(), uv[i]});
    mesh.triangles.assign(triangles().begin(), triangles().end());
}

void GuideMask::writeMaterial() {
    const auto material = sharedMaterial();
    if (!material) return;
    const Vec2 topLeft = vertices[kHole], bottomRight = vertices[kHole + 2];
    material->setVector("_VisibleMin", {topLeft.x, topLeft.y, 0, 0});
    material->setVector("_VisibleMax", {bottomRight.x, bottomRight.y, 0, 0});
    if (shape) material->setTexture("_BaseMap", shape->texture);
}

/// All masks share one material, and two guides may be on the screen at once.
void GuideMask::draw(engine::DrawList& list) {
    writeMaterial();
    CustomGraphic::draw(list);
}

// Animations

void GuideMask::StartZoomIn(float duration, float finalSize) {
    if (!IsValid()) return;
    stopRoutine(zoom_);
    zoom_ = startRoutine(ZoomIn(duration, finalSize));
}

engine::Routine GuideMask::ZoomIn(float duration, float finalSize) {
    if (!IsValid()) co_return;
    // The upper limit is applied last and wins, even where MaxSize is below 1.
    finalSize = std::min(std::max(finalSize, 1.f), MaxSize());
    for (float time = 0; duration > 0 && time <= duration; time += engine::clock().delta) {
        // From a maximum of 10 to a final size of 2, half the duration gives 6. The maximum is
        // read anew in each frame, so a changed screen is taken into account.
        Size(engine::lerp(MaxSize(), finalSize, time / duration));
        co_await engine::nextFrame();
    }
    // The loop stops at the first time beyond the duration, short of the end value, so the exact
    // size is set here. A duration of 0 comes straight here.
    Size(finalSize);
}

void GuideMask::glideTo(Points end, float duration, Callback arrived) {
    // A glide that is cut off never calls `arrived`, so its target is not taken over; the new one
    // starts from wherever the vertices are now.
    stopRoutine(glide_);
    glide_ = startRoutine(ChangeTarget(std::move(end), duration, std::move(arrived)));
}

engine::Routine GuideMask::ChangeTarget(Points end, float duration, Callback arrived) {
    const Points start(vertices.begin() + kHole, vertices.end());
    for (float time = 0; duration > 0 && time <= duration; time += engine::clock().delta) {
        // The count is taken anew in each frame, because a rebuild during the glide can add or
        // drop border vertices, and start and end may differ in having a border.
        const size_t moving = std::min({start.size(), end.size(), vertices.size() - kHole});
        for (size_t i = 0; i < moving; ++i) vertices[kHole + i] = engine::lerp(start[i], end[i], time / duration);
        // Only the mesh is marked here; the material gets the moved corners when draw writes it.
        markShape();
        co_await engine::nextFrame();
    }
    arrived();
}

}
