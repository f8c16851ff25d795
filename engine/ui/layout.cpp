/*
 * Gives interface objects their sizes and places. Enabled groups and fitters register in one
 * shared list, which layoutAll() orders by depth and hands to settle(); layoutNow() gathers its
 * own for one object instead. In each round fitters ask needOf() for a size, then groups collect
 * items(), compare a sum over them with the last one and, if it differs, place the children
 * through put(). Rounds repeat because each size may change another.
 */
#include "engine/ui/layout.h"

#include "engine/ui/graphic.h"

namespace engine {

namespace {

struct Active {
    std::vector<LayoutGroup*> groups;  // outer ones first
    std::vector<SizeFitter*> fitters;  // inner ones first
};
Static<Active> active;

float& part(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }
float part(const Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }

/// How wide (axis 0) or high the components on an object want it; nothing when none of them says. Texts want one line,
/// and the height that they have at their present width.
std::optional<float> needOf(const Object& object, int axis) {
    // The first component with an answer wins: an enabled group, then a text, then an image with a
    // sprite. A disabled group is passed over.
    if (const auto group = object.get<LayoutGroup>(); group && group->enabled())
        return part(group->contentSize(), axis);
    if (const auto text = object.get<Text>())
        return axis == 0 ? text->preferredSize(0).x : text->preferredSize(object.rect()->size().x).y;
    if (const auto image = object.get<Image>(); image && image->sprite())
        return part(image->sprite()->size() * 100 / image->sprite()->pixelsPerUnit, axis);
    return std::nullopt;
}

/// A short sum over numbers, to see whether any of them changed.
struct Sum {
    uint64_t value = 1469598103934665603ull;
    template <class T>
    Sum& add(const T& number) {
        // The value is read as 32-bit words, so its size must be a multiple of four.
        static_assert(std::is_trivially_copyable_v<T> && sizeof(T) % 4 == 0);
        uint32_t words[sizeof(T) / 4];
        std::memcpy(words, &number, sizeof(T));
        for (const uint32_t word : words) {
            // Each word is mixed into the result so far, so the same numbers in another order give
            // another sum. Swapped children are noticed that way.
            value = (value ^ word) * 1099511628211ull;
            value ^= value >> 29;
        }
        return *this;
    }
};

int depthOf(const Component* component) {
    int depth = 0;
    for (Ref<Object> o = component->object()->parent(); o; o = o->parent()) ++depth;
    return depth;
}

/// Sizes grow from the inside out, places follow from the outside in. A new width may break texts anew and so change
/// heights again; that settles after a few rounds.
void settle(std::vector<LayoutGroup*> groups, std::vector<SizeFitter*> fitters) {
    // The limit ends layouts that keep changing each other; what is still open goes on at the next
    // call.
    for (int round = 0; round < 8; ++round) {
        bool changed = false;
        // With |= each fitter runs even when an earlier one has reported a change; || would skip
        // the rest.
        for (SizeFitter* fitter : fitters) changed |= fitter->fit();
        for (LayoutGroup* group : groups) changed |= group->update();
        if (!changed) return;
    }
}

}

// --- LayoutGroup

void LayoutGroup::onEnable() {
    active->groups.push_back(this);
    // Forgets the last sum, so the group places its children again even if nothing changed while
    // it was disabled.
    markDirty();
}
void LayoutGroup::onDisable() { std::erase(active->groups, this); }

std::vector<LayoutGroup::Item> LayoutGroup::items() const {
    std::vector<Item> all;
    all.reserve(size_t(object()->childCount()));
    for (int i = 0; i < object()->childCount(); ++i) {
        Object& child = *object()->child(i);
        // Only the child's own switch is asked, not its parents', so a group inside something
        // inactive can be laid out too.
        if (!child.activeSelf() || !child.rect()) continue;
        if (child.isDestroying()) continue;  // or what replaces it would stand beside its place for a frame
        const auto own = child.get<LayoutItem>();
        if (own && own->enabled() && own->ignore) continue;
        Vec2 size = child.rect()->size();
        // On an axis that the layout sets, the present size is its own earlier result and says
        // nothing about the need. A child without any need counts as 0 there.
        if (sets(0)) size.x = needOf(child, 0).value_or(0);
        if (sets(1)) size.y = needOf(child, 1).value_or(0);
        // Each axis is overridden by itself; a negative number leaves the size found above.
        if (own && own->enabled() && own->preferred.x >= 0) size.x = own->preferred.x;
        if (own && own->enabled() && own->preferred.y >= 0) size.y = own->preferred.y;
        all.push_back({&child, size});
    }
    return all;
}

bool LayoutGroup::update() {
    if (!object()->rect()) return false;
    Sum sum;
    sum.add(padding).add(align).add(settings()).add(object()->rect()->size());
    // Identity, order and size of the children count, their positions do not. That is why a child
    // that was only moved stays there.
    for (const Item& item : items()) sum.add(item.object->id()).add(item.size);
    if (sum.value == placedFor_) return false;
    // Stored before placing, so if placing changes what the children need, the next round finds
    // another sum and places again.
    placedFor_ = sum.value;
    place();
    return true;
}

// The nine values run row by row from the top: 5 is column 2 in row 1 and gives {1, 0.5}.
Vec2 LayoutGroup::alignment() const { return {float(int(align) % 3) / 2, 1 - float(int(align) / 3) / 2}; }

void LayoutGroup::put(Object& child, Vec2 corner, Vec2 size) const {
    UiRect& rect = *child.rect();
    const Vec2 anchor{0, 1};
    if (rect.anchorMin() != anchor || rect.anchorMax() != anchor) rect.setAnchors(anchor, anchor);
    rect.setSizeDelta(size);
    // Turns a lower left corner into a pivot position measured from the group's top left. In a
    // group 200 high, corner (10, 150) with size (40, 50) and a central pivot gives (30, -25).
    rect.setAnchoredPosition(corner + size * rect.pivot() - Vec2(0, object()->rect()->size().y));
}

// --- Lines

uint64_t LineLayout::settings() const {
    // The three switches take one bit each, so no two combinations give the same number.
    return Sum().add(spacing).add(int(expand) + 2 * int(controlWidth) + 4 * int(controlHeight)).value;
}

Vec2 LineLayout::contentSize() const {
    const std::vector<Item> all = items();
    const int along = vertical_ ? 1 : 0, across = 1 - along;
    Vec2 size;
    for (const Item& item : all) {
        part(size, along) += part(item.size, along) + spacing;
        part(size, across) = std::max(part(size, across), part(item.size, across));
    }
    // Each item brought a spacing, one more than there are gaps: three of 50 with spacing 10 make
    // 180, less 10.
    if (!all.empty()) part(size, along) -= spacing;
    return size + Vec2(padding.left + padding.right, padding.bottom + padding.top);
}

void LineLayout::place() {
    const std::vector<Item> all = items();
    const int along = vertical_ ? 1 : 0, across = 1 - along;
    const Vec2 edge{padding.left, padding.bottom};
    const Vec2 room = object()->rect()->size() - Vec2(padding.left + padding.right, padding.bottom + padding.top);
    const Vec2 share = alignment();
    // One spacing in advance makes up for the one subtracted after the last item. Room 300 with
    // three of 50 and spacing 10 leaves 310 - 180 = 130.
    float free = part(room, along) + spacing;
    for (const Item& item : all) free -= part(item.size, along) + spacing;
    // Only free room is shared out. When the items need more than there is, free is negative,
    // nobody shrinks and the alignment decides on which side they stick out.
    const float extra = expand && free > 0 && !all.empty() ? free / float(all.size()) : 0;
    if (extra > 0) free = 0;
    // Along the line from the left, or from the top down.
    float at = vertical_ ? part(room, along) - free * (1 - share.y) : free * share.x;
    for (const Item& item : all) {
        const float cell = part(item.size, along) + extra;
        Vec2 size = item.size, corner;
        // A child whose size is set here fills its cell; otherwise it keeps its size and is
        // aligned inside the cell.
        if (sets(along)) part(size, along) = cell;
        if (sets(across)) part(size, across) = part(room, across);
        part(corner, across) = (part(room, across) - part(size, across)) * part(share, across);
        // Going down, `at` is the upper edge of the cell, while put() wants the lower one.
        part(corner, along) = (vertical_ ? at - cell : at) + (cell - part(size, along)) * part(share, along);
        put(*item.object, edge + corner, size);
        at += vertical_ ? -cell - spacing : cell + spacing;
    }
}

// --- Grid

uint64_t GridLayout::settings() const { return Sum().add(cell).add(spacing).add(columns).add(rows).value; }

Vec2 GridLayout::cells(int count) const {
    int across = columns;
    // Rounded up: 7 children in 3 rows need (7 + 2) / 3 = 3 columns.
    if (columns <= 0 && rows > 0) across = (count + rows - 1) / rows;
    if (columns <= 0 && rows <= 0) {
        const float room = object()->rect()->size().x - padding.left - padding.right;
        const float step = cell.x + spacing.x;
        // The last column needs no spacing, so one is added to the room: 320 wide with cells of
        // 100 and spacing 10 gives 330 / 110 = 3. The small addition keeps rounding from losing a
        // column that just fits.
        across = step > 0 ? int(std::floor((room + spacing.x + 0.001f) / step)) : count;
    }
    // At least one column, also without children, since the next line divides by it.
    across = std::clamp(across, 1, std::max(1, count));
    return {float(across), float((count + across - 1) / across)};
}

Vec2 GridLayout::contentSize() const {
    const int count = int(items().size());
    const Vec2 edges{padding.left + padding.right, padding.bottom + padding.top};
    // Without children the formula would still count a column and a negative gap, so only the
    // padding remains.
    return count == 0 ? edges : cells(count) * (cell + spacing) - spacing + edges;
}

void GridLayout::place() {
    const std::vector<Item> all = items();
    const Vec2 cells = this->cells(int(all.size()));
    const Vec2 edge{padding.left, padding.bottom};
    const Vec2 room = object()->rect()->size() - Vec2(padding.left + padding.right, padding.bottom + padding.top);
    const Vec2 free = room - (cells * (cell + spacing) - spacing);
    const Vec2 start = edge + free * alignment();
    const bool byColumn = columns <= 0 && rows > 0;
    // How many children are placed before the next row or column starts. With 7 children in 3
    // rows, child 4 stands in column 1, row 1.
    const int line = byColumn ? int(cells.y) : int(cells.x);
    for (int i = 0; i < int(all.size()); ++i) {
        const int column = byColumn ? i / line : i % line, row = byColumn ? i % line : i / line;
        // Row 0 is the top one, but places count from below, so rows are turned round.
        const Vec2 place{float(column), cells.y - 1 - float(row)};
        put(*all[size_t(i)].object, start + place * (cell + spacing), cell);
    }
}

// --- SizeFitter

void SizeFitter::onEnable() { active->fitters.push_back(this); }
void SizeFitter::onDisable() { std::erase(active->fitters, this); }

bool SizeFitter::fit() {
    if (!object()->rect()) return false;
    UiRect& rect = *object()->rect();
    const Vec2 old = rect.size();
    if (width) rect.setWidth(needOf(*object(), 0).value_or(old.x));
    // Asked after the width is set, because a text's height depends on the width it now has.
    if (height) rect.setHeight(needOf(*object(), 1).value_or(old.y));
    const Vec2 change = rect.size() - old;
    // Smaller differences count as none, or rounding could keep settle() going to its last round.
    return std::abs(change.x) + std::abs(change.y) > 0.01f;
}

// --- All of them

void layoutNow(const Ref<Object>& object) {
    std::vector<LayoutGroup*> inside;
    std::vector<SizeFitter*> fitting;
    auto take = [&](const Object& o) {
        if (const auto group = o.get<LayoutGroup>(); group && group->enabled()) inside.push_back(group.get());
        if (const auto fitter = o.get<SizeFitter>(); fitter && fitter->enabled()) fitting.push_back(fitter.get());
    };
    // Climbs as long as each parent has a group or a fitter. The first without either ends the
    // chain, as it passes no change of size upwards.
    for (Ref<Object> o = object->parent(); o && (o->get<LayoutGroup>() || o->get<SizeFitter>()); o = o->parent())
        take(*o);
    // Collected from the inside out; turned round, the outermost comes first and walk() can append
    // parents before children.
    std::ranges::reverse(inside);
    std::ranges::reverse(fitting);
    auto walk = [&](auto& self, const Object& o) -> void {
        take(o);
        for (int i = 0; i < o.childCount(); ++i) self(self, *o.child(i));
    };
    walk(walk, *object);
    // Forces placing even where the sum is the same, which also brings back children that were
    // moved by hand.
    for (LayoutGroup* group : inside) group->markDirty();
    // Fitters were gathered outer first like the groups, but must run inner first.
    std::ranges::reverse(fitting);
    settle(inside, fitting);
}

void layoutAll() {
    Canvas::fitAll();
    // Depths can change whenever objects get another parent, so the order is tested each time and
    // sorted only if it is broken.
    if (!std::ranges::is_sorted(active->groups, {}, depthOf)) std::ranges::stable_sort(active->groups, {}, depthOf);
    if (!std::ranges::is_sorted(active->fitters, std::greater(), depthOf))
        std::ranges::stable_sort(active->fitters, std::greater(), depthOf);
    settle(active->groups, active->fitters);
}

}
