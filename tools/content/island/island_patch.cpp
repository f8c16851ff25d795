#include "tools/content/island/island_patch.h"

#include "engine/data/json.h"

namespace content {

using engine::Any;
using engine::Vec2;

namespace {

constexpr float kRiverMouth = 78;  // beyond the foot of the cliff: past the beach, in the shallows
constexpr float kRound = 70;       // of the beach's corners there
constexpr float kSurf = 12;        // the foam before the beach

/// How much wider a river is on each side, this far from the sea: the beach turns round its corners.
float flareAt(float inland) {
    const float turn = std::clamp(1 - inland / kRound, 0.f, 1.f);
    return kRound * (1 - std::sqrt(1 - turn * turn)) + std::max(-inland, 0.f) / 2;
}

}

Line blob(Vec2 middle, Vec2 radius, int seed, float squareness) {
    Line edge;
    const int count = radius.x > 220 ? 144 : 72;
    for (int step = 0; step < count; ++step) {
        const float angle = float(step) / float(count) * 6.2832f, shift = float(seed);
        const Vec2 way{std::cos(angle), std::sin(angle)};
        const float wobble = 0.09f * std::sin(3 * angle + shift) + 0.05f * std::sin(5 * angle + 2 * shift);
        const float corner = std::pow(std::abs(way.x), squareness) + std::pow(std::abs(way.y), squareness);
        edge.push_back(middle +
                       way * radius * (1 + wobble * 4 / squareness / squareness) / std::pow(corner, 1 / squareness));
    }
    return edge;
}

Line moved(Line line, Vec2 by) {
    for (Vec2& point : line) point = point + by;
    return line;
}

bool isInside(Vec2 point, const Line& ring) {
    bool inside = false;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vec2 a = ring[i], b = ring[(i + 1) % ring.size()];
        if ((a.y > point.y) != (b.y > point.y) && point.x < engine::lerp(a.x, b.x, (point.y - a.y) / (b.y - a.y)))
            inside = !inside;
    }
    return inside;
}

std::vector<Patch> Patch::allOf(const IslandPlan& plan) {
    std::vector<Patch> all;
    for (const IslandPlan::Stretch& stretch : plan.stretches)
        for (const auto& [list, kind] :
             {std::pair{"fields", Kind::Field}, {"waters", Kind::Lake}, {"terraces", Kind::Terraces}})
            for (const Any& source : stretch.source[list].list()) {
                Patch& patch = all.emplace_back();
                patch.plan_ = &plan;
                patch.kind = source.has("river") ? Kind::River : kind;
                patch.source = source;
                if (patch.kind == Kind::River) {
                    const float x = stretch.place(Any::List{source["river"], 0}).x;
                    const float north = plan.northCoast(x) - plan.cliffAt(x) + kRiverMouth;
                    const float south = plan.southCoast(x) - plan.cliffAt(x) - kRiverMouth;
                    patch.middle = {x, (north + south) / 2};
                    patch.radius = Vec2(source["width"].get<float>(), north - south) / 2;
                } else {
                    patch.middle = stretch.place(source["at"]);
                    patch.radius = pairOf(source["size"]) / 2;
                }
                patch.edge_ = patch.edge();
            }
    return all;
}

Line Patch::edge(float swell) const {
    if (kind == Kind::Terraces) return terrace(0, swell);
    if (kind != Kind::River) return blob(middle, radius + Vec2(swell, swell), seed(), kind == Kind::Field ? 3.2f : 2);
    Line banks;
    for (const float side : {1.f, -1.f})
        for (int step = -80; step <= 80; ++step) {
            const float y = float(step) / 80 * side * radius.y;
            const float half = radius.x * (1 + 0.2f * waves(y, 520, seed() + int(side))) + swell;
            const float meander = 80 * waves(y, 1100, seed());
            const Vec2 bank = middle + Vec2(meander + side * half, y);
            const float shore = plan_->shoreAt(bank.x + side * kRound, y > 0);  // where the corner meets it
            const float inland = std::abs(shore - middle.y) + kSurf - std::abs(y);
            banks.push_back(bank + Vec2(side * flareAt(inland), 0));
        }
    return banks;
}

bool Patch::contains(Vec2 point) const {
    return std::abs(point.x - middle.x) < radius.x * 1.2f + 160 && isInside(point, edge_);
}

Line Patch::terrace(int step, float swell) const {
    const float share = float(step) / (float(steps()) + 0.4f);
    const Vec2 size = radius * Vec2(1 - share * 0.9f, 1 - share * 0.92f) + Vec2(swell, swell * 0.7f);
    return blob(middle + Vec2(0, float(step) * (kWall + 4)), size, seed(), 2.4f);
}

}
