#include "tools/content/island/island_scenery.h"

#include <algorithm>

#include "engine/core/random.h"

namespace content {

using engine::Any;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr float kRoadRoom = 66;  // from its middle

bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top();
}
Rect around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }
Rect shrunk(const Rect& box, float share) { return around(box.center(), box.size() * share); }

class Gardener {
public:
    Gardener(const IslandPlan& plan, const BoxOfDrawing& boxOf) : plan_(plan), boxOf_(boxOf) {}

    Scenery arrange() {
        for (const auto& [boost, at] : plan_.boostStands) taken_.push_back(around(at + Vec2(0, 60), {130, 150}));
        for (const IslandPlan::Stretch& stretch : plan_.stretches) {
            taken_.push_back(around(stretch.place(stretch.source["market"]) + Vec2(0, 90), {400, 280}));
            if (stretch.source.has("pond")) digBrook(stretch.place(stretch.source["pond"]));
            for (const Any& thing : stretch.source["things"].list()) placeThing(stretch, thing);
        }
        lineRoad();
        strew("woods", 62, [this](Vec2 at) { return woodiness(at); });
        strew("plants", 58, [](Vec2) { return 0.34f; });
        strewShore();
        std::ranges::stable_sort(scenery_.things, std::greater{}, [](const Placed& thing) { return thing.foot.y; });
        return std::move(scenery_);
    }

private:
    Placed at(const std::string& drawing, Vec2 foot, float scale = 1) const {
        const Rect box = boxOf_(drawing);
        return {drawing, foot, {foot.x + box.x * scale, foot.y + box.y * scale, box.width * scale, box.height * scale}};
    }

    void placeThing(const IslandPlan::Stretch& stretch, const Any& thing) {
        const Vec2 foot = stretch.place(thing["at"]);
        if (!thing.has("draw")) {
            if (thing.has("room"))
                taken_.push_back(around(foot + Vec2(0, 20), Vec2(1, 1) * thing["room"].get<float>()));
            return;
        }
        Placed placed = at(thing["draw"].get<std::string>(), foot);
        placed.isFlat = thing.has("flat");
        placed.isMirrored = thing.has("mirror");
        // Of what stands upright only the lower part is kept clear: woods may grow behind it.
        Rect clear = shrunk(placed.box, 0.9f);
        if (!placed.isFlat) clear.height *= 0.62f;
        taken_.push_back(clear);
        scenery_.things.push_back(std::move(placed));
    }

    /// It passes below the road halfway between two slots.
    void digBrook(Vec2 pond) {
        const auto after = std::ranges::find_if(plan_.slots, [&](const auto& slot) { return slot.at.x > pond.x; });
        if (after == plan_.slots.begin() || after == plan_.slots.end()) return;
        Brook brook{pond, (after->distance + (after - 1)->distance) / 2, {}};
        const Vec2 bridge = plan_.roadAt(brook.bridge);
        for (float y = pond.y; y > plan_.southCoast(bridge.x); y -= 8) {
            const float upstream = std::max(0.f, (y - bridge.y) / (pond.y - bridge.y));
            const float meander = 46 * std::sin(upstream * 6.2832f) * upstream;
            brook.course.emplace_back(engine::lerp(bridge.x, pond.x, upstream * upstream) + meander, y);
            taken_.push_back(around(brook.course.back(), {84, 10}));
        }
        brook.course.emplace_back(bridge.x, plan_.southCoast(bridge.x));
        taken_.push_back(around(pond, {350, 170}));
        scenery_.brooks.push_back(std::move(brook));
    }

    void lineRoad() {
        for (size_t i = 0; i + 1 < plan_.slots.size(); i += 2) {
            const float between = (plan_.slots[i].distance + plan_.slots[i + 1].distance) / 2;
            const Vec2 foot = plan_.besideRoad(between, kRoadRoom + 10);
            const Any& drawing = plan_.stretchAt(foot.x).source["roadside"];
            if (!drawing.isText()) continue;
            const Placed lamp = at(drawing.get<std::string>(), foot);
            if (isTaken(lamp) || plan_.distanceToRoad({foot.x, lamp.box.top()}) < kRoadRoom + 20) continue;
            taken_.push_back(shrunk(lamp.box, 0.8f));
            scenery_.things.push_back(lamp);
        }
    }

    /// Dense along the north coast and in some groves, with a lone tree elsewhere.
    float woodiness(Vec2 at) const {
        if (at.y > plan_.northCoast(at.x) - 95) return waves(at.x, 900, 5) > -0.35f ? 0.95f : 0.1f;
        return waves(at.x + at.y * 0.6f, 760, 3) + waves(at.y - at.x * 0.2f, 620, 4) > 0.25f ? 0.85f : 0.1f;
    }

    void strew(const char* kind, float step, const std::function<float(Vec2)>& density) {
        const size_t before = scenery_.things.size();
        for (float x = plan_.westCape(); x < plan_.eastCape(); x += step)
            for (float y = -kIslandHeight / 2; y < kIslandHeight / 2; y += step * 0.8f) {
                const Vec2 foot = Vec2(x, y) + Vec2(chance_.range(-0.4f, 0.4f), chance_.range(-0.3f, 0.3f)) * step;
                if (chance_.fraction() > density(foot) || !isOnGrass(foot)) continue;
                const std::string drawing = pick(plan_.stretchAt(x).source[kind]);
                if (drawing.empty()) continue;
                const Placed thing = at(drawing, foot, chance_.range(0.88f, 1.08f));
                if (!isTaken(thing) && !coversRoad(thing)) scenery_.things.push_back(thing);
            }
        for (size_t i = before; i < scenery_.things.size(); ++i)
            taken_.push_back(around(scenery_.things[i].foot + Vec2(0, 12), {30, 30}));
    }

    void strewShore() {
        for (float x = plan_.westCape() + 200; x < plan_.eastCape() - 200; x += chance_.range(130.f, 330.f)) {
            const std::string drawing = pick(plan_.stretchAt(x).source["shore"]);
            if (drawing.empty()) continue;
            const Placed thing = at(drawing, {x, plan_.southCoast(x) - chance_.range(66.f, 80.f)});
            const auto isNear = [&](const Brook& brook) { return std::abs(brook.course.back().x - x) < 110; };
            if (!isTaken(thing) && std::ranges::none_of(scenery_.brooks, isNear)) scenery_.things.push_back(thing);
        }
    }

    /// One of {"drawing": weight, …}; empty when there is none.
    std::string pick(const Any& choice) {
        if (!choice.isMap()) return "";
        float left = 0;
        for (const auto& [drawing, weight] : choice.map()) left += weight.get<float>();
        left *= float(chance_.fraction());
        for (const auto& [drawing, weight] : choice.map())
            if ((left -= weight.get<float>()) <= 0) return drawing;
        return "";
    }

    bool isOnGrass(Vec2 foot) const {
        return std::ranges::all_of(std::array{foot.x - 34, foot.x + 34}, [&](float x) {
            return foot.y < plan_.northCoast(x) - 16 && foot.y > plan_.southCoast(x) + 18;
        });
    }
    bool isTaken(const Placed& thing) const {
        return std::ranges::any_of(taken_, [&](const Rect& box) { return overlap(box, shrunk(thing.box, 0.66f)); });
    }
    bool coversRoad(const Placed& thing) const {
        const float radius = thing.box.width * 0.36f;
        return plan_.distanceToRoad(thing.foot) < kRoadRoom + radius ||
               plan_.distanceToRoad({thing.foot.x, thing.box.top() - radius}) < kRoadRoom + radius;
    }

    const IslandPlan& plan_;
    const BoxOfDrawing& boxOf_;
    engine::Random chance_{7};
    Scenery scenery_;
    std::vector<Rect> taken_;
};

}

Scenery arrangeScenery(const IslandPlan& plan, const BoxOfDrawing& boxOf) { return Gardener(plan, boxOf).arrange(); }

}
