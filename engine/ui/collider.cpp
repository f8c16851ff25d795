/*
 * Finds the colliders that a ray, a circle or a rectangle meets, the topmost drawn first.
 * Colliders join a shared list while enabled; collect filters it by layer and by the test of the
 * query, then topmostFirst sorts the hits. Points are tested in the collider's own space, edges in
 * world x and y. The queries need both tests, since a shape that lies wholly inside another
 * crosses none of its edges.
 */
#include "engine/ui/collider.h"

#include <numbers>

#include "engine/draw/renderer.h"
#include "engine/draw/visible.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

Static<std::vector<Collider2D*>> active;

using Outline = std::vector<Vec2>;
float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

/// Calls `visit` with both ends of each edge until it answers true.
template <class F>
bool anyEdge(const Outline& outline, F&& visit) {
    // The modulo joins the last corner to the first. An empty outline has no edges, so nothing is
    // visited.
    for (size_t i = 0; i < outline.size(); ++i)
        if (visit(outline[i], outline[(i + 1) % outline.size()])) return true;
    return false;
}
bool isInside(const Outline& outline, Vec2 p) {
    bool inside = false;
    anyEdge(outline, [&](Vec2 a, Vec2 b) {
        // Counts the edges to the right of p; an odd number means inside. Comparing with > on both
        // ends counts a corner shared by two edges once and skips level edges, which would divide
        // by zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
        return false;
    });
    return inside;
}
/// Whether the way from `p` along `way` (its whole length, or without an end) meets the edge from a to b.
bool meets(Vec2 p, Vec2 way, Vec2 a, Vec2 b, bool endless) {
    const Vec2 edge = b - a;
    const float turn = cross(way, edge);
    // Parallel lines count as a miss, even when they lie on each other.
    if (turn == 0) return false;
    // Both are shares of a length: from (0,0) along (2,0), the edge (1,-1) to (1,1) gives turn 4
    // and 0.5 for both, a hit.
    const float along = cross(a - p, edge) / turn, onEdge = cross(a - p, way) / turn;
    return along >= 0 && (endless || along <= 1) && onEdge >= 0 && onEdge <= 1;
}
float distance(Vec2 p, Vec2 a, Vec2 b) {
    const Vec2 edge = b - a;
    const float length = dot(edge, edge);
    // Clamping keeps the nearest point on the edge: for (0,0) to (4,0) and p (6,0) the share 1.5
    // becomes 1, the distance 2. An edge without length counts as its point a.
    const float share = length > 0 ? std::clamp(dot(p - a, edge) / length, 0.f, 1.f) : 0;
    return (a + edge * share - p).length();
}

Outline inWorld(const Collider2D& collider) {
    Outline outline = collider.outline();
    for (Vec2& corner : outline) corner = collider.object()->toWorld(Vec3(corner)).xy();
    return outline;
}

/// The topmost drawn first: what counts is the last thing drawn on the object or below it.
std::vector<Ref<Collider2D>> topmostFirst(std::vector<Ref<Collider2D>> found) {
    if (found.size() < 2) return found;
    const std::vector<Seen>& seen = seenThings();
    struct Place {
        int drawn = -1, depth = 0;
        float z = 0;
        Ref<Collider2D> collider;
    };
    std::vector<Place> places;
    for (const Ref<Collider2D>& c : found) {
        Place place{.z = c->object()->position().z, .collider = c};
        for (Ref<Object> o = c->object()->parent(); o; o = o->parent()) ++place.depth;
        // Searches from the end, so the first match is the last thing drawn; without a match
        // `drawn` stays -1.
        for (int i = int(seen.size()) - 1; i >= 0 && place.drawn < 0; --i) {
            const Component* thing = seen[size_t(i)].graphic;
            if (!thing) thing = seen[size_t(i)].renderer;
            if (thing->object()->isInside(*c->object())) place.drawn = i;
        }
        places.push_back(place);
    }
    std::ranges::stable_sort(places, [](const Place& a, const Place& b) {
        // Later drawn comes first, then smaller z, then deeper in the tree. Indices 7, 3 and -1
        // become -7, -3 and 1, which puts colliders without anything drawn last. Full ties keep
        // the order of enabling.
        return std::tuple(-a.drawn, a.z, -a.depth) < std::tuple(-b.drawn, b.z, -b.depth);
    });
    std::ranges::transform(places, found.begin(), &Place::collider);
    return found;
}

template <class F>
std::vector<Ref<Collider2D>> collect(int layers, F&& wanted) {
    std::vector<Ref<Collider2D>> found;
    // Bit n of the mask stands for layer n; the default -1 has all bits set.
    for (Collider2D* c : *active)
        if ((layers >> c->object()->layer() & 1) && wanted(*c)) found.emplace_back(c);
    return topmostFirst(std::move(found));
}

}

void Collider2D::onEnable() { active->push_back(this); }
void Collider2D::onDisable() { std::erase(*active, this); }

bool Collider2D::contains(Vec2 world) const {
    if (!isActiveAndEnabled()) return false;
    const std::optional<Vec2> local = object()->toWorld().onPlane(world);
    return local && containsLocal(*local);
}
bool Collider2D::containsLocal(Vec2 local) const { return isInside(outline(), local); }

Rect Collider2D::bounds() const {
    const Outline outline = inWorld(*this);
    // A polygon may have no points, and minmax must not be given an empty range.
    if (outline.empty()) return {};
    const auto [left, right] = std::ranges::minmax(outline, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(outline, {}, &Vec2::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

std::vector<Vec2> BoxCollider2D::outline() const {
    const Vec2 half = size / 2;
    return {offset - half, offset + Vec2(-half.x, half.y), offset + half, offset + Vec2(half.x, -half.y)};
}

// The edges cut slightly inside the true circle, by less than one percent of the radius. Only edge
// tests and bounds use them; containsLocal measures the exact distance.
std::vector<Vec2> CircleCollider2D::outline() const {
    constexpr int kCorners = 24;
    std::vector<Vec2> corners;
    for (int i = 0; i < kCorners; ++i) {
        const float angle = float(i) * 2 * std::numbers::pi_v<float> / kCorners;
        corners.push_back(offset + Vec2(std::cos(angle), std::sin(angle)) * radius);
    }
    return corners;
}
bool CircleCollider2D::containsLocal(Vec2 local) const { return (local - offset).length() <= radius; }

std::vector<Ref<Collider2D>> collidersAlong(Vec2 from, Vec2 direction, int layers) {
    return collect(layers, [&](const Collider2D& c) {
        if (c.contains(from)) return true;
        return direction != Vec2() &&
               anyEdge(inWorld(c), [&](Vec2 a, Vec2 b) { return meets(from, direction, a, b, true); });
    });
}

std::vector<Ref<Collider2D>> collidersInCircle(Vec2 center, float radius, int layers) {
    return collect(layers, [&](const Collider2D& c) {
        return c.contains(center) ||
               anyEdge(inWorld(c), [&](Vec2 a, Vec2 b) { return distance(center, a, b) <= radius; });
    });
}

std::vector<Ref<Collider2D>> collidersInRect(const Rect& rect, int layers) {
    const Outline sides{rect.position(), {rect.x, rect.top()}, {rect.right(), rect.top()}, {rect.right(), rect.y}};
    return collect(layers, [&](const Collider2D& c) {
        // One corner is enough here: if the collider holds the whole rectangle it holds this one,
        // and if it holds only a part, the edge test below finds it.
        if (c.contains(rect.position())) return true;
        return anyEdge(inWorld(c), [&](Vec2 a, Vec2 b) {
            // A corner inside the rectangle also covers a collider that lies wholly within it;
            // crossing sides cover the rest.
            return rect.contains(a) || anyEdge(sides, [&](Vec2 p, Vec2 q) { return meets(a, b - a, p, q, false); });
        });
    });
}

}
