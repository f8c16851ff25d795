#include "engine/draw/visible.h"

#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/scene/world.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

/// What sorts by itself: a renderer, or a canvas with all its graphics.
struct Item {
    bool overlay;
    Sorting sorting;
    float z;
    int place;  // in the tree
    int count = 0;

    bool operator<(const Item& other) const {  // lies behind it
        if (overlay != other.overlay) return other.overlay;
        if (sorting != other.sorting) return sorting < other.sorting;
        return z != other.z ? z > other.z : place < other.place;
    }
};

struct Walk {
    struct Surroundings {
        int item = -1;  // of the canvas above; -1: none that is drawn
        Canvas* canvas = nullptr;
        bool overlay = false;
        std::optional<Rect> clip;
        float alpha = 1;
    };
    // Kept from call to call for their memory
    std::vector<Item> items;
    std::vector<Seen> seen, sorted;
    std::vector<int> itemOf;  // of each seen thing
    std::vector<size_t> order, next;
    std::optional<Matrix> camera;

    void begin() {
        camera = worldToScreen();
        items.clear();
        seen.clear();
        itemOf.clear();
    }

    void visit(const Object& object, Surroundings around) {
        std::optional<Rect> inner;  // a viewport cuts what is below it, not itself
        for (Component* c : object.components()) {
            if (auto* canvas = componentCast<Canvas>(c)) {
                if (!canvas->enabled()) return;  // hides all below
                enter(*canvas, around);
            } else if (auto* group = componentCast<CanvasGroup>(c); group && group->enabled()) {
                around.alpha *= std::clamp(group->alpha, 0.f, 1.f);
            } else if (auto* cut = componentCast<ClipRect>(c); cut && cut->enabled()) {
                inner = cutOut(object, around);
            }
        }
        for (Component* c : object.components()) {
            if (!c->enabled()) continue;
            if (auto* renderer = componentCast<Renderer>(c))
                add({renderer, nullptr, nullptr, around.overlay, around.clip, around.alpha},
                    addItem(around.overlay, renderer->sorting(), object));
            else if (auto* graphic = componentCast<Graphic>(c); graphic && around.item >= 0)
                add({nullptr, graphic, around.canvas, around.overlay, around.clip, around.alpha}, around.item);
        }
        if (inner) around.clip = inner;
        for (int i = 0; i < object.childCount(); ++i)
            if (const Ref<Object> child = object.child(i); child->activeSelf()) visit(*child, around);
    }

private:
    void enter(Canvas& canvas, Surroundings& around) {
        const bool isRoot = !around.canvas;
        if (isRoot) around.overlay = canvas.mode == Canvas::Mode::Overlay;
        if (isRoot || canvas.overridesSorting())
            around.item = addItem(around.overlay, canvas.sorting(), *canvas.object());
        around.canvas = &canvas;
    }
    int addItem(bool overlay, const Sorting& sorting, const Object& object) {
        items.push_back({overlay, sorting, object.toWorld().origin.z, int(items.size())});
        return int(items.size()) - 1;
    }
    void add(Seen thing, int item) {
        seen.push_back(std::move(thing));
        itemOf.push_back(item);
        ++items[size_t(item)].count;
    }
    std::optional<Rect> cutOut(const Object& viewport, const Surroundings& around) const {
        if (!viewport.rect() || (!around.overlay && !camera)) return around.clip;
        const Matrix toScreen = around.overlay ? overlayToScreen() : *camera;
        const auto corners = viewport.rect()->worldCorners();
        const Vec2 a = toScreen.point(corners[0]).xy(), b = toScreen.point(corners[2]).xy();
        Vec2 low{std::min(a.x, b.x), std::min(a.y, b.y)}, high{std::max(a.x, b.x), std::max(a.y, b.y)};
        if (around.clip) {
            low = {std::max(low.x, around.clip->x), std::max(low.y, around.clip->y)};
            high = {std::min(high.x, around.clip->right()), std::min(high.y, around.clip->top())};
        }
        return Rect(low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y));
    }
};

}

const std::vector<Seen>& seenThings() {
    static Static<Walk> kept;
    Walk& walk = *kept;
    walk.begin();
    for (const Object* root : world().roots())
        if (root->isActive()) walk.visit(*root, {});
    walk.order.resize(walk.items.size());
    for (size_t i = 0; i < walk.order.size(); ++i) walk.order[i] = i;
    std::ranges::sort(walk.order, [&](size_t a, size_t b) { return walk.items[a] < walk.items[b]; });
    walk.next.resize(walk.order.size());  // where the next thing of each item goes
    size_t from = 0;
    for (const size_t item : walk.order) {
        walk.next[item] = from;
        from += size_t(walk.items[item].count);
    }
    walk.sorted.resize(walk.seen.size());
    for (size_t i = 0; i < walk.seen.size(); ++i) walk.sorted[walk.next[size_t(walk.itemOf[i])]++] = walk.seen[i];
    return walk.sorted;
}

}
