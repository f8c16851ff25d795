/*
 * Decides what stands where on an island and returns it as a Scenery of patches, brooks and placed
 * things. The Gardener works from the fixed to the random: places named in the description first,
 * then lamps, crops, woods, low plants and the shore. What must stay clear goes into a shared list
 * of rectangles, and later steps drop a candidate that hits one. A fixed seed makes the result
 * repeatable, so the order of the steps and of their random draws is part of the result.
 */
#include "tools/content/island/island_scenery.h"

#include <algorithm>

#include "engine/core/random.h"

namespace content {

using engine::Any;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr float kRoadRoom = 66;  // from its middle

Rect shrunk(const Rect& box, float share) { return around(box.center(), box.size() * share); }

class Gardener {
public:
    Gardener(const IslandPlan& plan, const BoxOfDrawing& boxOf) : plan_(plan), boxOf_(boxOf) {}

    // Works once per Gardener, since the scenery is moved out at the end. Patches must come first
    // because the tests for water and terraces ask them, and the reserved places must be complete
    // before anything is planted.
    Scenery arrange() {
        scenery_.patches = Patch::allOf(plan_);
        // Reaches from 15 below the stand's foot to 135 above it.
        for (const auto& [boost, at] : plan_.boostStands) taken_.push_back(around(at + Vec2(0, 60), {130, 150}));
        for (const IslandPlan::Stretch& stretch : plan_.stretches) {
            taken_.push_back(around(stretch.place(stretch.source["market"]) + Vec2(0, 75), {400, 330}));
            if (stretch.source.has("pond")) digBrook(stretch.place(stretch.source["pond"]));
            for (const Any& thing : stretch.source["things"].list()) placeThing(stretch, thing);
        }
        lineRoad();
        for (const Patch& patch : scenery_.patches) {
            if (patch.kind == Patch::Kind::Terraces)
                plantTerraces(patch);
            else if (patch.source.has("crop"))
                plantRows(patch);
            if (patch.isWater()) plantBanks(patch);
        }
        strew("woods", 62, [this](Vec2 at) { return woodiness(at); });
        // The index of the first low plant. It must be taken between the two passes, and used
        // before sorting mixes them.
        const auto trees = ptrdiff_t(scenery_.things.size());
        strew("plants", 58, [](Vec2) { return 0.34f; });
        weed(trees);
        strewShore();
        // From north to south, so that what stands nearer is drawn over what is behind it. Things
        // with equal feet keep the order in which they were added.
        std::ranges::stable_sort(scenery_.things, std::greater{}, [](const Placed& thing) { return thing.foot.y; });
        return std::move(scenery_);
    }

private:
    Placed at(const std::string& drawing, Vec2 foot, float scale = 1) const {
        return Placed::at(drawing, boxOf_(drawing), foot, scale);
    }

    // Things from the description are put down without asking whether the place is taken. An entry
    // without a drawing can still reserve a square: a "room" of 200 reaches from 80 below its foot
    // to 120 above.
    void placeThing(const IslandPlan::Stretch& stretch, const Any& thing) {
        const Vec2 foot = stretch.place(thing["at"]);
        if (!thing.has("draw")) {
            if (thing.has("room"))
                taken_.push_back(around(foot + Vec2(0, 20), Vec2(1, 1) * thing["room"].get<float>()));
            return;
        }
        Placed placed =
            at(thing["draw"].get<std::string>(), foot, thing.has("scale") ? thing["scale"].get<float>() : 1);
        // Only the presence of "flat", "mirror" and "open" counts; their values are not read.
        placed.isFlat = thing.has("flat");
        placed.isMirrored = thing.has("mirror");
        // Of what stands upright only the lower part is kept clear: woods may grow behind it.
        Rect clear = shrunk(placed.box, 0.9f);
        // The lower edge stays and the top comes down. A box 200 high shrinks to 180, of which
        // about 112 are kept clear.
        if (!placed.isFlat) clear.height *= 0.62f;
        if (!thing.has("open")) taken_.push_back(clear);
        scenery_.things.push_back(std::move(placed));
    }

    /// It passes below the road halfway between two slots.
    void digBrook(Vec2 pond) {
        const auto after = std::ranges::find_if(plan_.slots, [&](const auto& slot) { return slot.at.x > pond.x; });
        // A bridge needs a slot on either side. Without one the pond stays, but gets no brook.
        if (after == plan_.slots.begin() || after == plan_.slots.end()) return;
        // Slots at 232 and 464 put the bridge at 348.
        Brook brook{pond, (after->distance + (after - 1)->distance) / 2, {}};
        const Vec2 bridge = plan_.roadAt(brook.bridge);
        for (float y = pond.y; y > plan_.southCoast(bridge.x); y -= 8) {
            // 1 at the pond, 0 at the bridge and south of it. The meander fades with it, so the
            // brook meets the bridge exactly and then runs straight to the sea. This needs a pond
            // that lies north of the bridge.
            const float upstream = std::max(0.f, (y - bridge.y) / (pond.y - bridge.y));
            const float meander = 46 * std::sin(upstream * 6.2832f) * upstream;
            brook.course.emplace_back(engine::lerp(bridge.x, pond.x, upstream * upstream) + meander, y);
            // The pieces are 10 high and 8 apart, so they overlap and leave no gap in the strip.
            taken_.push_back(around(brook.course.back(), {84, 10}));
        }
        // Ends exactly on the coast. The shore is strewn around this last point, taken as the
        // brook's mouth.
        brook.course.emplace_back(bridge.x, plan_.southCoast(bridge.x));
        taken_.push_back(around(pond, {350, 170}));
        scenery_.brooks.push_back(std::move(brook));
    }

    void lineRoad() {
        // Takes every other gap between slots: first and second, third and fourth, and so on.
        for (size_t i = 0; i + 1 < plan_.slots.size(); i += 2) {
            const float between = (plan_.slots[i].distance + plan_.slots[i + 1].distance) / 2;
            const Vec2 foot = plan_.besideRoad(between, kRoadRoom + 10);
            const Any& drawing = plan_.stretchAt(foot.x).source["roadside"];
            if (!drawing.isText()) continue;
            const Placed lamp = at(drawing.get<std::string>(), foot);
            // The top is tested too, since a bend may bring the road behind a tall lamp.
            if (isTaken(lamp) || plan_.distanceToRoad({foot.x, lamp.box.top()}) < kRoadRoom + 20) continue;
            taken_.push_back(shrunk(lamp.box, 0.8f));
            scenery_.things.push_back(lamp);
        }
    }

    // Drops the thing silently when nothing is picked, the place is taken or it would hide the
    // road. It reserves nothing itself, so things from the same pass may overlap.
    void plant(const Any& choice, Vec2 foot) {
        const std::string drawing = pick(choice);
        if (drawing.empty()) return;
        const Placed thing = at(drawing, foot, chance_.range(0.88f, 1.08f));
        if (!isTaken(thing) && !coversRoad(thing)) scenery_.things.push_back(thing);
    }

    /// On water and in a "wild" field the rows are not seen.
    void plantRows(const Patch& patch) {
        const Vec2 step = pairOf(patch.source["step"]), reach = patch.radius * 1.2f;
        // A share of the step: with a step of 50 plants stray up to 19 in the wild and 2 in rows.
        const float stray = patch.isWater() || patch.source.has("wild") ? 0.38f : 0.04f;
        const Line inner = patch.edge(patch.isWater() ? -34 : -10);
        float shift = 0;
        for (float y = -reach.y; y < reach.y; y += step.y) {
            // Alternates between half a step and none, so neighbouring rows are staggered.
            shift = step.x / 2 - shift;
            for (float x = shift - reach.x; x < reach.x; x += step.x) {
                const Vec2 foot =
                    patch.middle + Vec2(x, y) + step * Vec2(chance_.range(-stray, stray), chance_.range(-stray, stray));
                // Water is exempt from the last test, which would otherwise refuse its own
                // surface.
                if (isInside(foot, inner) && isOnLand(foot) && (patch.isWater() || !isOffGround(foot)))
                    plant(patch.source["crop"], foot);
            }
        }
    }

    /// Two rows along the rim of each, but not where the next one hides them.
    void plantTerraces(const Patch& patch) {
        const float gap = patch.source["gap"].get<float>();
        for (int step = 0; step < patch.steps(); ++step) {
            const Line above = step + 1 < patch.steps() ? patch.terrace(step + 1, 8) : Line();
            for (const float inset : {16.f, 58.f}) {
                const Line row = patch.terrace(step, -inset);
                // The row is a closed ring, so its end counts as the plant before the first one.
                Vec2 last = row.back();
                for (const Vec2 foot : row) {
                    // The second test looks one wall height up, and so finds feet in the strip
                    // that the next terrace's wall covers.
                    const bool isHidden = isInside(foot, above) || isInside(foot + Vec2(0, Patch::kWall), above);
                    if (isHidden || (foot - last).length() < gap) continue;
                    plant(patch.source["crop"], foot);
                    last = foot;
                }
            }
        }
    }

    /// In clumps, with open bank between them.
    void plantBanks(const Patch& water) {
        Vec2 last;
        for (const Vec2 foot : water.edge(10)) {
            // The slow wave decides where clumps are, and the chance thins them out.
            const bool isInClump = waves(foot.x + foot.y, 420, 8) > -0.1f && chance_.fraction() < 0.7;
            if (!isInClump || (foot - last).length() < 26 || !isOnLand(foot) || isOffGround(foot)) continue;
            plant(plan_.stretchAt(foot.x).source["banks"], foot);
            last = foot;
        }
    }

    /// Dense along the north coast and in some groves, with a lone tree elsewhere.
    float woodiness(Vec2 at) const {
        // A belt 95 deep along the north coast, with gaps where the wave is low.
        if (at.y > plan_.northCoast(at.x) - 95) return waves(at.x, 900, 5) > -0.35f ? 0.95f : 0.1f;
        // Two waves in crossing directions make the groves: 0.3 and 0.1 add up to 0.4, which is
        // above the limit and gives dense wood.
        return waves(at.x + at.y * 0.6f, 760, 3) + waves(at.y - at.x * 0.2f, 620, 4) > 0.25f ? 0.85f : 0.1f;
    }

    void strew(const char* kind, float step, const std::function<float(Vec2)>& density) {
        const size_t before = scenery_.things.size();
        for (float x = plan_.westCape(); x < plan_.eastCape(); x += step)
            for (float y = -kIslandHeight / 2; y < kIslandHeight / 2; y += step * 0.8f) {
                // Shifts each point of the grid, so no rows are seen. For woods the points are 62
                // by 49.6 apart and move by up to 24.8 and 18.6.
                const Vec2 foot = Vec2(x, y) + Vec2(chance_.range(-0.4f, 0.4f), chance_.range(-0.3f, 0.3f)) * step;
                if (chance_.fraction() > density(foot) || !isOnLand(foot) || isInPatch(foot)) continue;
                // Asks a stretch up to 224 to either side, so the plants of two stretches mix near
                // their border.
                plant(plan_.stretchAt(x + chance_.range(-kBlend, kBlend) * 0.7f).source[kind], foot);
            }
        // Reserved only after the whole pass: trees may crowd each other, but the next pass keeps
        // off their stems.
        for (size_t i = before; i < scenery_.things.size(); ++i)
            taken_.push_back(around(scenery_.things[i].foot + Vec2(0, 12), {30, 30}));
    }

    /// Low plants that would seem to grow on the crown or the roof that hides their foot, or half in the water.
    void weed(ptrdiff_t firstPlant) {
        const auto first = scenery_.things.begin() + firstPlant;
        const auto seemsToGrowOn = [](const Placed& tall, Vec2 foot) {
            // The middle 80 % of the width and the upper 60 % of the height. For a box of 100 by
            // 200 that is 10 to 90 across and 80 to 200 up. Only a thing that stands further south
            // can hide the foot.
            const Vec2 from = tall.box.center() - tall.box.size() * Vec2(0.4f, 0.1f);
            return tall.foot.y < foot.y && !tall.isFlat &&
                   Rect{from.x, from.y, tall.box.width * 0.8f, tall.box.height * 0.6f}.contains(foot);
        };
        const auto isHidden = [&](const Placed& low) {
            return std::any_of(scenery_.things.begin(), first,
                               [&](const Placed& tall) { return seemsToGrowOn(tall, low.foot); });
        };
        const auto isWet = [this](const Placed& low) {
            const Vec2 side(low.box.width / 2, 0);
            return isOffGround(low.foot - side) || isOffGround(low.foot + side);
        };
        const auto isMisplaced = [&](const Placed& low) { return isHidden(low) || isWet(low); };
        // Moves only low plants, so the taller things that the test reads stay in place meanwhile.
        scenery_.things.erase(std::remove_if(first, scenery_.things.end(), isMisplaced), scenery_.things.end());
    }

    void strewShore() {
        for (float x = plan_.westCape() + 200; x < plan_.eastCape() - 200; x += chance_.range(130.f, 330.f)) {
            const std::string drawing = pick(plan_.stretchAt(x).source["shore"]);
            if (drawing.empty()) continue;
            // Below the cliff and 20 to 34 out, which is still on a beach about 40 wide.
            const Placed thing = at(drawing, {x, plan_.southCoast(x) - plan_.cliffAt(x) - chance_.range(20.f, 34.f)});
            const auto isNear = [&](const Brook& brook) { return std::abs(brook.course.back().x - x) < 110; };
            if (!isTaken(thing) && !isOffGround(thing.foot) && std::ranges::none_of(scenery_.brooks, isNear))
                scenery_.things.push_back(thing);
        }
    }

    /// One of {"drawing": weight, …}; empty when there is none.
    std::string pick(const Any& choice) {
        if (!choice.isMap()) return "";
        float left = 0;
        for (const auto& [drawing, weight] : choice.map()) left += weight.get<float>();
        left *= float(chance_.fraction());
        // With weights 3 and 1 and a draw of 0.8, 3.2 is left: the first takes it to 0.2, the
        // second below 0 and is picked. An empty map falls through to the empty text.
        for (const auto& [drawing, weight] : choice.map())
            if ((left -= weight.get<float>()) <= 0) return drawing;
        return "";
    }

    bool isOnLand(Vec2 foot) const {
        // Tests 34 to both sides as well, because the coast may cut in beside a foot that is
        // itself on land.
        return std::ranges::all_of(std::array{foot.x - 34, foot.x + 34}, [&](float x) {
            return foot.y < plan_.northCoast(x) - 16 && foot.y > plan_.southCoast(x) + 18;
        });
    }
    /// In water or on terraces.
    bool isOffGround(Vec2 foot) const {
        return std::ranges::any_of(scenery_.patches, [&](const Patch& patch) {
            return patch.kind != Patch::Kind::Field && patch.contains(foot);
        });
    }
    /// Also just in front of one, where a tree would hide it.
    bool isInPatch(Vec2 foot) const {
        return std::ranges::any_of(scenery_.patches, [&](const Patch& patch) {
            return patch.contains(foot) || patch.contains(foot + Vec2(0, 50));
        });
    }
    bool isTaken(const Placed& thing) const {
        // Only the middle two thirds of the thing count, so edges may overlap a little.
        return std::ranges::any_of(taken_, [&](const Rect& box) { return overlap(box, shrunk(thing.box, 0.66f)); });
    }
    bool coversRoad(const Placed& thing) const {
        // Treats the crown as a circle below the top of the box. A thing 100 wide needs 66 + 36 =
        // 102 to the road from foot and crown. The distance is exact only below 300, so this holds
        // for widths under 650.
        const float radius = thing.box.width * 0.36f;
        return plan_.distanceToRoad(thing.foot) < kRoadRoom + radius ||
               plan_.distanceToRoad({thing.foot.x, thing.box.top() - radius}) < kRoadRoom + radius;
    }

    const IslandPlan& plan_;
    const BoxOfDrawing& boxOf_;
    // One sequence serves all steps, so a draw added early changes everything strewn after it.
    engine::Random chance_{7};
    Scenery scenery_;
    std::vector<Rect> taken_;
};

}

// The box is given relative to the foot and scales about it. A box at -50, 0 of 100 by 200, with
// foot 300, 40 and scale 0.5, becomes 275, 40 of 50 by 100.
Placed Placed::at(const std::string& drawing, const Rect& box, Vec2 foot, float scale) {
    return {drawing, foot, {foot.x + box.x * scale, foot.y + box.y * scale, box.width * scale, box.height * scale}};
}

Scenery arrangeScenery(const IslandPlan& plan, const BoxOfDrawing& boxOf) { return Gardener(plan, boxOf).arrange(); }

}
