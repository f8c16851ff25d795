#include "engine/app/parts.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

/// What sorts by itself: a renderer, or a canvas with all its graphics.
struct Item {
    Renderer* renderer = nullptr;
    Canvas* canvas = nullptr;
    const Canvas* root = nullptr;  // the canvas that everything above belongs to; none in the open world
    // This frame's place in the order
    bool overlay = false;
    Sorting sorting;
    float z = 0;

    const Object& object() const { return renderer ? *renderer->object() : *canvas->object(); }
    void place() {
        overlay = root && root->mode == Canvas::Mode::Overlay;
        sorting = renderer ? renderer->sorting() : canvas->sorting();
        z = object().position().z;
    }
    bool isBehind(const Item& other) const {
        if (overlay != other.overlay) return other.overlay;
        return sorting != other.sorting ? sorting < other.sorting : z > other.z;
    }
};

/// All items in the order of the trees; listed anew when something came, went or was switched.
struct ItemList {
    int version = -1;
    std::vector<Item> items;

    void update() {
        if (version == world().treeVersion()) return;
        version = world().treeVersion();
        items.clear();
        for (Object* root : world().roots()) add(*root, nullptr);
    }
    void add(const Object& object, const Canvas* root) {
        if (!object.isActive()) return;
        const Ref<Canvas> canvas = object.get<Canvas>();
        if (canvas && !canvas->enabled()) return;  // hides all below
        if (canvas && !root) root = canvas.get();
        if (canvas && canvas->isItem()) items.push_back({nullptr, canvas.get(), root});
        for (Component* c : object.components())
            if (auto* renderer = detail::fast<Renderer>(c); renderer && renderer->enabled())
                items.push_back({renderer, nullptr, root});
        for (int i = 0; i < object.childCount(); ++i) add(*object.child(i), root);
    }
};

/// Groups fade, and viewports cut, what stands on a canvas without being part of it.
struct Surroundings {
    float alpha = 1;
    std::optional<Rect> clip;

    Surroundings(const Object& object, const Matrix& toScreen) {
        for (const Object* o = &object; o; o = o->parent().get()) {
            if (const auto group = o->get<CanvasGroup>(); group && group->enabled()) alpha *= group->alpha;
            if (const auto cut = o->get<ClipRect>(); cut && cut->enabled() && o->rect()) narrow(*o, toScreen);
        }
    }
    void narrow(const Object& viewport, const Matrix& toScreen) {
        Vec2 low{-1e9f, -1e9f}, high{1e9f, 1e9f};
        if (clip) low = clip->position(), high = {clip->right(), clip->top()};
        const auto corners = viewport.rect()->worldCorners();
        const Vec2 a = toScreen.point(corners[0]).xy(), b = toScreen.point(corners[2]).xy();
        low = {std::max(low.x, std::min(a.x, b.x)), std::max(low.y, std::min(a.y, b.y))};
        high = {std::min(high.x, std::max(a.x, b.x)), std::min(high.y, std::max(a.y, b.y))};
        clip = Rect(low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y));
    }
};

void draw(Renderer& renderer, bool onCanvas, const Matrix& toScreen, DrawList& list) {
    list.setSpace(toScreen * renderer.object()->toWorld());
    list.setMaterial(renderer.paintedWith().get());
    std::optional<Rect> clip;
    if (onCanvas) {
        const Surroundings around(*renderer.object(), toScreen);
        if (around.alpha <= 0) return;
        list.setAlpha(around.alpha);
        clip = around.clip;
    }
    if (clip) list.pushClip(*clip);
    guarded("drawing", renderer, [&] { renderer.draw(list); });
    if (clip) list.popClip();
    list.setAlpha(1);
}

void collect(DrawList& list) {
    static Static<ItemList> all;
    all->update();
    std::vector<Item> items = all->items;
    for (Item& item : items) item.place();
    std::ranges::stable_sort(items, [](const Item& a, const Item& b) { return a.isBehind(b); });

    const Ref<Camera> camera = Camera::main();
    const Matrix page = camera ? camera->toScreen() : Matrix(), overlay = overlayToScreen();
    for (const Item& item : items) {
        if (!item.overlay && (!camera || !camera->shows(item.z))) continue;
        if (item.canvas)
            item.canvas->draw(list);
        else
            draw(*item.renderer, item.root != nullptr, item.overlay ? overlay : page, list);
    }
}

void drawInto(Painter& painter, const std::function<void()>& beforeShown) {
    static Static<DrawList> list;  // keeps its memory from frame to frame
    list->clear();
    collect(*list);
    const Ref<Camera> camera = Camera::main();
    painter.begin(camera ? camera->background : Color(0, 0, 0));
    list->paint(painter);
    if (beforeShown) beforeShown();
    painter.end();
}

}

void drawWorld(Painter& painter) { drawInto(painter, {}); }

Pixels renderToPixels(int width, int height) {
    Painter* painter = App::current()->parts().painter.get();
    Pixels result(width, height);
    if (painter) drawInto(*painter, [&] { result = painter->readBack().scaledTo(width, height); });
    return result;
}

}
