/*
 * Sizes root canvases to the screen and works out what a canvas or a group takes from the objects
 * above it. Enabled canvases stand in one shared list, which fitAll runs through; fit changes only
 * roots that are not in World mode. scaleFactor reads back the scale that fit wrote, so it is
 * right only after a fit. Parents are not cached: root and the group checks walk up the tree at
 * each call.
 */
#include "engine/ui/canvas.h"

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

namespace engine {

Ref<Canvas> Canvas::root() const {
    Ref<Canvas> top(const_cast<Canvas*>(this));
    for (Ref<Object> o = object()->parent(); o; o = o->parent())
        if (const auto above = o->get<Canvas>()) top = above;
    return top;
}
bool Canvas::isRoot() const { return root() == this; }
Ref<Camera> Canvas::camera() const { return root()->mode == Mode::Overlay ? nullptr : Camera::main(); }

Rect Canvas::pixelRect() const {
    const Ref<Canvas> root = this->root();
    if (root->mode != Mode::World) return {0, 0, float(screen().width), float(screen().height)};
    const Ref<Camera> camera = Camera::main();
    if (!camera || !root->object()->rect()) return {};
    const Rect box = worldBounds(*root->object(), root->object()->rect()->rect());
    const Vec2 low = camera->worldToScreen(box.position()), high = camera->worldToScreen({box.right(), box.top()});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Canvas::fit() {
    if (!isRoot() || mode == Mode::World) return;
    const Vec2 size{float(screen().width), float(screen().height)};
    // With match 1 only the height counts: a 2400×1080 screen and a 1920×1080 reference give
    // factor 1 and a canvas 2400 wide, not a stretched one.
    float factor = 1;
    if (const auto scaler = get<CanvasScaler>(); scaler && scaler->enabled())
        factor = std::pow(size.x / scaler->reference.x, 1 - scaler->match) *
                 std::pow(size.y / scaler->reference.y, scaler->match);
    UiRect& rect = object()->makeRect();
    const Vec2 middle{0.5f, 0.5f};
    if (rect.anchorMin() != middle || rect.anchorMax() != middle) rect.setAnchors(middle, middle);
    if (rect.pivot() != middle) rect.setPivot(middle);
    rect.setSizeDelta(size / factor);
    if (object()->localPosition() != Vec3()) object()->setLocalPosition({});
    const float scale = 0.01f * factor;
    if (object()->localScale() != Vec3(scale, scale, scale)) object()->setLocalScale(scale);
}

float Canvas::scaleFactor() const {
    const Ref<Canvas> root = this->root();
    // Undoes the 0.01 of fit: a scale of 0.0125 answers 1.25.
    return root->mode == Mode::World ? 1 : root->object()->localScale().x * 100;
}

namespace {
Static<std::vector<Canvas*>> active;
}
void Canvas::onEnable() { active->push_back(this); }
void Canvas::onDisable() { std::erase(*active, this); }
void Canvas::fitAll() {
    // fit must not enable or disable a canvas, as that would change the list under this loop.
    for (Canvas* canvas : *active) canvas->fit();
}

void Canvas::fields(Fields& f) {
    Component::fields(f);
    f("mode", mode)("sortingLayer", sorting_.layer)("sortingOrder", sorting_.order)("overrideSorting", override_);
}

// The object's own group counts too. One enabled group that refuses is enough, and no group below
// can lift that.
bool CanvasGroup::isInteractable(const Object& object) {
    for (const Object* o = &object; o; o = o->parent().get())
        if (const auto group = o->get<CanvasGroup>(); group && group->enabled() && !group->interactable) return false;
    return true;
}
bool CanvasGroup::blocks(const Object& object) {
    for (const Object* o = &object; o; o = o->parent().get())
        if (const auto group = o->get<CanvasGroup>(); group && group->enabled() && !group->blocksRaycasts) return false;
    return true;
}

}
