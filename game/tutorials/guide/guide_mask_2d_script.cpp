/*
 * Puts the mask's hole over a UI rectangle by converting its world corners into the space of its
 * root canvas. The result feeds the base class's mesh building, to which this adds the nine-slice
 * vertices and their texture coordinates. Changing target, shape or border rebuilds the mesh, and
 * an animated change takes over the new target only on arrival. Clicks that the mask catches are
 * sorted into hole and surroundings and reported through handlers shared by all masks.
 */
#include "game/tutorials/guide/guide_mask_2d_script.h"

namespace TAMSOR::Guidance {

using engine::Vec2;

namespace {

/// The twelve points that cut the rectangle from `low` to `high` into nine cells, in the order of the mask's vertices.
/// Borders that would cross meet in the middle.
GuideMask::Points slicePoints(Vec2 low, Vec2 high, engine::Border border) {
    const Vec2 size = high - low;
    // With a width of 100 and borders of 70 and 50, the sum of 120 does not fit, so both become 50
    // and the middle column has no width. Height is treated likewise.
    if (border.left + border.right >= size.x) border.left = border.right = size.x / 2;
    if (border.bottom + border.top >= size.y) border.bottom = border.top = size.y / 2;
    const float left = low.x + border.left, right = high.x - border.right;
    const float bottom = low.y + border.bottom, top = high.y - border.top;
    // Four inner corners clockwise from the top left, then the edge points clockwise from the left
    // one on the top edge. The index table with border relies on this order.
    return {{left, top},   {right, top},     {right, bottom}, {left, bottom}, {left, high.y},  {right, high.y},
            {high.x, top}, {high.x, bottom}, {right, low.y},  {left, low.y},  {low.x, bottom}, {low.x, top}};
}

engine::Border scaled(const engine::Border& border, Vec2 by) {
    return {border.left * by.x, border.bottom * by.y, border.right * by.x, border.top * by.y};
}

void append(GuideMask::Points& points, const GuideMask::Points& more) {
    points.insert(points.end(), more.begin(), more.end());
}

}

GuideMask2DScript::TargetHelper::TargetHelper(const ObjectRef& rectangle) : target(rectangle) {
    const auto canvas = target && target->rect() ? target->getInParents<engine::Canvas>(true) : nullptr;
    // Stays empty without a rectangle, a canvas or a scaler on the root, and IsValid then fails.
    if (canvas) rootCanvasScaler = canvas->root()->get<engine::CanvasScaler>();
}

GuideMask::Corners GuideMask2DScript::TargetHelper::CornersInRootCanvas() const {
    Corners corners;
    // Call only on a valid helper, as target and scaler are used unchecked.
    std::ranges::transform(target->rect()->worldCorners(), corners.begin(),
                           [this](engine::Vec3 corner) { return rootCanvasScaler->object()->toLocal(corner).xy(); });
    return corners;
}

void GuideMask2DScript::onAwake() { *GuideUtility::active2DMask = this; }

void GuideMask2DScript::onDestroy() {
    // Another mask may have awoken since; its entry must survive the end of this one.
    if (*GuideUtility::active2DMask == this) *GuideUtility::active2DMask = nullptr;
}

engine::Canvas::Mode GuideMask2DScript::RootCanvasRenderMode() {
    const auto mode = GuideMask::RootCanvasRenderMode();
    engine::logInfo("RootCanvasRenderMode: ", int(mode));
    return mode;
}

// The hole

void GuideMask2DScript::Target(const ObjectRef& rectangle) {
    if (target == rectangle) return;
    target = rectangle;
    if (IsValid()) RefreshMesh();
}

Ref<engine::Sprite> GuideMask2DScript::Shape() {
    // Reading the shape can change the mask: with none set, the default is stored and the border
    // switched on, and either may rebuild the mesh.
    if (!shape && DefaultShape()) {
        Shape(DefaultShape());
        UseBorder(true);
    }
    return shape;
}

void GuideMask2DScript::Shape(const Ref<engine::Sprite>& sprite) {
    if (shape == sprite) return;
    shape = sprite ? sprite : DefaultShape();
    RefreshMesh();
}

void GuideMask2DScript::UseBorder(bool use) {
    // Without a target there is no border to build, so only the flag is kept until the next
    // rebuild.
    if (std::exchange(useBorder, use) != use && IsValid() && targetCorners()) RefreshMesh();
}

std::optional<GuideMask::Corners> GuideMask2DScript::targetCorners() const {
    const TargetHelper helper(target);
    return helper.IsValid() ? std::optional(helper.CornersInRootCanvas()) : std::nullopt;
}

Vec2 GuideMask2DScript::screenSize() const {
    const auto root = rootCanvas();
    return root && root->object()->rect() ? root->object()->rect()->size() : Vec2();
}

// Needs a valid target. MaxSize asks for it only after targetCorners has found one.
Vec2 GuideMask2DScript::halfReferenceSize() const { return TargetHelper(target).rootCanvasScaler->reference / 2; }

GuideMask::Points GuideMask2DScript::borderOf(const Points& hole, const ObjectRef& rectangle) {
    // Hole points 3 and 1 are the bottom left and the top right. The border grows with the
    // rectangle's scale and the hole: 20 units at local scale 1 and hole size 2 become 40.
    return slicePoints(hole[3], hole[1], scaled(shape->border, rectangle->localScale().xy() * Size()));
}

void GuideMask2DScript::addBorder() {
    if (useBorder && !shape) shape = DefaultShape();
    if (!useBorder || !shape) return;
    // Works on a copy of the four hole points, because appending to `vertices` may move its
    // storage.
    append(vertices, borderOf({vertices.begin() + 4, vertices.end()}, target));
    // Texture coordinates run from 0 to 1, so the border is divided by the sprite's size: 20 of
    // 100 gives 0.2.
    append(uv, slicePoints({0, 0}, {1, 1}, scaled(shape->border, {1 / shape->size().x, 1 / shape->size().y})));
}

void GuideMask2DScript::ChangeTargetAnimated(float duration, const ObjectRef& otherTarget,
                                             const Ref<engine::Sprite>& otherShape) {
    if (!IsValid()) return;
    // The shape comes first, since the border of the end position is cut from it. It is changed
    // even if the target turns out to be the same or unusable.
    if (otherShape) Shape(otherShape);
    const TargetHelper other(otherTarget);
    if (otherTarget == target || !other.IsValid()) return;
    Points end = holeAround(other.CornersInRootCanvas());
    // The end then has 16 points, like the vertices from 4 on of a mask with border; without one
    // it has 4.
    if (useBorder && shape) append(end, borderOf(end, otherTarget));
    glideTo(std::move(end), duration, [this, otherTarget] { Target(otherTarget); });
}

// Taps

bool GuideMask2DScript::isOnTarget(Vec2 screen, const Ref<engine::Camera>&) const {
    return target && engine::isScreenPointInside(*target, screen);
}

/// An enlarged hole lights more than the target, and the player takes all that is lit for the thing to tap.
bool GuideMask2DScript::isInHole(Vec2 screen) const {
    if (isOnTarget(screen, nullptr)) return true;
    const auto point = engine::screenToRect(*object(), screen);
    // Vertices 7 and 5 are the hole's bottom left and top right as now drawn, so during a glide
    // the moving hole counts.
    const Vec2 low = vertices[7], extent = vertices[5] - low;
    return target && point && engine::Rect{low.x, low.y, extent.x, extent.y}.contains(*point);
}

void GuideMask2DScript::onPointer(engine::PointerKind, engine::PointerEvent& event) {
    if (!clickThrough && isInHole(event.position))
        (*onClickTarget)();
    else
        (*onClickMask)();
}

}
