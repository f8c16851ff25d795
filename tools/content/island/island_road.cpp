/*
 * Turns the road of an island plan into strokes, rings and placed drawings on a sheet. Each
 * stretch gets its own short-lived Paver, which picks a surface by name and builds it from bands
 * laid along the road, the broad and dark ones first. Geometry comes from the plan as distances
 * along the road plus an offset across it, so one straight recipe follows each bend. The order of
 * calls is the order of the layers: jetties, paving, bridge rails, slot plates. Garlands are a
 * separate call because they hang in front of the rest.
 */
#include "tools/content/island/island_road.h"

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/data/json.h"

namespace content {

using engine::concat;
using engine::Vec2;

namespace {

constexpr float kRoadWidth = 84;
constexpr const char* kShadow = "#1d2a20";
// Ends a stroke flat at its last point, so that a deck stops exactly at the border of its stretch.
constexpr const char* kCutOff = R"( stroke-linecap="butt")";

// Samples the road each 10 units and adds the exact end, so neighbouring stretches meet: from 0 to
// 25 gives points at 0, 10, 20 and 25. The offset goes across the road and turns with it; the lift
// is straight up on the picture, which makes it fit for shadows and side faces.
Line alongRoad(const IslandPlan& plan, float from, float to, float offset = 0, float lift = 0) {
    Line line;
    for (float distance = from; distance < to; distance += 10) line.push_back(plan.besideRoad(distance, offset));
    line.push_back(plan.besideRoad(to, offset));
    return moved(std::move(line), {0, lift});
}

/// Draws the road of one stretch.
class Paver {
public:
    Paver(const IslandPlan& plan, const IslandPlan::Stretch& stretch, IslandSheet& sheet)
        : plan_(plan), stretch_(stretch), sheet_(sheet), from_(stretch.roadFrom), to_(stretch.roadTo) {}

    void pave() {
        const std::string surface = stretch_.color("road", "surface");
        if (surface == "asphalt") return asphalt();
        if (surface == "track") return track();
        if (surface == "planks") return planks();
        if (surface == "cobbles") return cobbles();
        if (surface == "sandbank") return sandbank();
        throw engine::DataError(concat("no road has the surface \"", surface, "\""));
    }

private:
    std::string tone(const char* name) const { return stretch_.color("road", name); }
    std::string anyTone() {
        // "middle" is listed twice, so it comes up half the time and the other two a quarter each.
        // The index needs a fraction below 1.
        return tone(std::array{"middle", "middle", "marks", "kerb"}[size_t(chance_.fraction() * 4)]);
    }
    void band(const std::string& attributes, float offset = 0, float lift = 0) {
        sheet_.addLine(alongRoad(plan_, from_, to_, offset, lift), attributes);
    }
    void dab(Vec2 from, Vec2 to, const std::string& attributes) {
        sheet_.add(from.x, 120, path(pathThrough({from, to}), attributes));
    }
    /// A band whose edges swell and shrink by `by`.
    void unevenBand(const std::string& color, float width, float by, float lift = 0, float alpha = 1) {
        Line north, south;
        for (float at = from_; at < to_; at += 10) {
            // Grows from 0 at either end to 1 at 160 units inside. At the ends the band is thus
            // straight and at most 104 wide, whatever its full width, and fits the neighbouring
            // stretch. A band of 168 is 104 wide at its end and 120 wide 40 units further in.
            const float calm = std::min(1.f, std::min(at - from_, to_ - at) / 160);
            const float half = engine::lerp(std::min(width, kRoadWidth + 20), width, calm) / 2;
            // Different seeds and wave lengths keep the two edges from mirroring each other.
            north.push_back(plan_.besideRoad(at, half + calm * by * waves(at, by * 36, 1)));
            south.push_back(plan_.besideRoad(at, -half - calm * by * waves(at, by * 42, 2)));
        }
        // The south edge is added backwards, so the outline runs round the band without crossing
        // itself.
        north.insert(north.end(), south.rbegin(), south.rend());
        sheet_.addRing(moved(std::move(north), {0, lift}), filled(color, alpha));
    }
    void kerbs() {
        band(stroked(kShadow, kRoadWidth + 34, 0.16f), 0, -6);
        // The same width as the kerb but 6 lower, so it shows as the kerb's front face. The last
        // band is 22 narrower and leaves 11 of kerb on either side.
        band(stroked(tone("kerbSide"), kRoadWidth + 22), 0, -6);
        band(stroked(tone("kerb"), kRoadWidth + 22));
        band(stroked(tone("deep"), kRoadWidth));
    }

    void asphalt() {
        kerbs();
        band(stroked(tone("middle"), kRoadWidth - 6), 0, -3);
        float start = from_;
        for (const IslandPlan::Slot& slot : plan_.slots) {
            // Slots of other stretches are passed over. The rest must come in order of distance,
            // since each gap between dashes starts where the last slot ended.
            if (slot.distance < from_ || slot.distance > to_) continue;
            dashes(start, slot.distance - 58);
            start = slot.distance + 58;
        }
        dashes(start, to_);
    }

    /// As many as fit, with a gap at neither end.
    void dashes(float from, float to) {
        // A dash is about 24 long and a gap 22. Between slots 232 apart 116 are free, which gives
        // (116 + 22) / 46 = 3 dashes with a step of 46. When a slot lies at the start the span is
        // -58, the count is negative and nothing is drawn.
        const int count = int(std::round((to - from + 22) / 46));
        for (int dash = 0; dash < count; ++dash) {
            const float step = (to - from + 22) / float(count), start = from + float(dash) * step;
            sheet_.addLine(alongRoad(plan_, start, start + step - 22, 0, -2), stroked(tone("marks"), 7));
        }
    }

    void track() {
        // This even band reaches the exact end of the stretch, while the uneven ones above it stop
        // at their last step of 10.
        band(stroked(tone("middle"), kRoadWidth + 22));
        unevenBand(tone("kerbSide"), kRoadWidth + 30, 5, 3);
        unevenBand(tone("middle"), kRoadWidth + 24, 5, -2);
        for (const float rut : {-25.f, 25.f}) {
            band(stroked(tone("deep"), 15), rut);
            // The light strip lies just south of the 15 wide rut, from 8 to 12 off its middle.
            band(stroked(tone("kerb"), 4, 0.7f), rut - 10);
        }
        for (float at = from_; at < to_; at += chance_.range(9.f, 22.f)) {
            // Tufts stay between the ruts, and pebbles outside them.
            const Vec2 tuft = plan_.besideRoad(at, chance_.range(-9.f, 3.f));
            sheet_.add(tuft.x, 20, path(concat("M", xy(tuft), "l-3-6m7 6v-9m4 9l3-6"), stroked(tone("marks"), 3)));
            const Vec2 pebble = plan_.besideRoad(at, chance_.range(36.f, 48.f) * (chance_.fraction() < 0.5 ? 1 : -1));
            if (chance_.fraction() < 0.4) dab(pebble, pebble + Vec2(3, 0), stroked(tone("kerb"), 6));
        }
    }

    void planks() {
        const float half = kRoadWidth / 2 + 8;
        band(stroked(kShadow, half * 2, 0.28f) + kCutOff, 0, -26);
        // The posts come before the deck, which then covers their tops. They start 44 south of the
        // road's middle and reach 32 down, past the deck's edge at 50.
        for (float at = from_ + 20; at < to_; at += 58) {
            const Vec2 top = plan_.besideRoad(at, 6 - half);
            dab(top, top - Vec2(0, 32), stroked(tone("kerbSide"), 11));
        }
        band(stroked(tone("deep"), half * 2) + kCutOff, 0, -9);
        band(stroked(tone("kerbSide"), half * 2 - 6) + kCutOff);
        for (float at = from_; at < to_; at += 21) {
            // A plank takes 15 of each 21 units, so the dark layer below shows through the joints.
            // Its ends vary from 48 to 54 off the middle, which makes the edge ragged.
            const float north = half + chance_.range(-2.f, 4.f), south = -half - chance_.range(-2.f, 4.f);
            const std::string color = anyTone();
            sheet_.addRing({plan_.besideRoad(at, north), plan_.besideRoad(at + 15, north),
                            plan_.besideRoad(at + 15, south), plan_.besideRoad(at, south)},
                           filled(color) + stroked(color, 3));
            for (const float side : {half - 11, 11 - half})
                dab(plan_.besideRoad(at + 7, side), plan_.besideRoad(at + 8, side), stroked(tone("deep"), 3));
        }
    }

    void cobbles() {
        kerbs();
        for (int row = -2; row <= 2; ++row)
            for (float at = from_ - 30 + float(std::abs(row)) * 9; at < to_ + 20;) {
                const float length = chance_.range(3.f, 13.f), offset = float(row) * 16;
                dab(plan_.besideRoad(at, offset), plan_.besideRoad(at + length, offset), stroked(anyTone(), 13));
                at += length + 16;
            }
    }

    void sandbank() {
        // These three bands share the same sway of 16 and therefore the same waves. Their edges
        // run in parallel, and the rims of foam and wet sand keep an even width away from the
        // ends.
        unevenBand("#fff", kRoadWidth + 104, 16, -4, 0.6f);
        unevenBand(stretch_.color("coast", "wet"), kRoadWidth + 84, 16, -5);
        unevenBand(stretch_.color("ground", "middle"), kRoadWidth + 74, 16);
        band(stroked(tone("deep"), kRoadWidth));
        band(stroked(tone("middle"), kRoadWidth - 6), 0, -3);
        for (float at = from_; at < to_; at += 7) {
            const Vec2 grain = plan_.besideRoad(at, chance_.range(-30.f, 28.f));
            dab(grain, grain + Vec2(2, 0), stroked(anyTone(), 5));
        }
        // The loop below asks for an empty list before it picks, as there would be nothing to
        // index.
        const engine::Any::List& edging = stretch_.source["road"]["edging"].list();
        for (const float side : {kRoadWidth / 2 + 2, -kRoadWidth / 2 - 2})
            for (float at = from_; at < to_ && !edging.empty(); at += chance_.range(27.f, 33.f))
                sheet_.put(edging[size_t(chance_.fraction() * double(edging.size()))].get<std::string>(),
                           plan_.besideRoad(at, side));
    }

    const IslandPlan& plan_;
    const IslandPlan::Stretch& stretch_;
    IslandSheet& sheet_;
    const float from_, to_;
    // The fixed seed gives the same road on each run. Each stretch starts it anew, and an added or
    // dropped draw changes what follows in that stretch.
    engine::Random chance_{5};
};

// Adds just the rails and posts; the paving already there serves as the deck. The rail reaches 46
// to both sides of the bridge's middle, and the posts are drawn last so that they stand in front
// of it.
void drawBridge(const IslandPlan& plan, float distance, IslandSheet& sheet) {
    for (const float side : {kRoadWidth / 2 + 7, -kRoadWidth / 2 - 9}) {
        const auto rail = [&](float lift) { return alongRoad(plan, distance - 46, distance + 46, side, lift); };
        sheet.addLine(rail(-6), stroked("#1d4a5c", 16, 0.3f));
        sheet.addLine(rail(14), stroked("#a83a2c", 9));
        sheet.addLine(rail(17), stroked("#ef6a52", 7));
        for (const float along : {-46.f, -15.f, 15.f, 46.f}) {
            const Vec2 foot = plan.besideRoad(distance + along, side);
            const Line post{foot, foot + Vec2(0, 22)};
            sheet.addLine(post, stroked("#c9b48c", 10));
            sheet.addLine(moved(post, {-1, 1}), stroked("#fffaee", 7));
        }
    }
}

}

// Jetties go first so that the paving covers their inner ends, and the slot plates last. The plan
// must hold at least the last box, because one is subtracted from the number of slots. The eastern
// jetty is the western drawing mirrored.
void drawRoad(const IslandPlan& plan, const std::vector<Brook>& brooks, IslandSheet& sheet) {
    Placed east = Placed::at("jetty", sheet.boxOf("jetty"), plan.roadAt(plan.road.length()));
    east.isMirrored = true;
    sheet.put("jetty", plan.roadAt(0));
    sheet.put(east);
    for (const IslandPlan::Stretch& stretch : plan.stretches) Paver(plan, stretch, sheet).pave();
    for (const Brook& brook : brooks) drawBridge(plan, brook.bridge, sheet);
    // No plate for the last box: no level follows it.
    for (const IslandPlan::Slot& slot : plan.slots | std::views::take(plan.slots.size() - 1))
        sheet.put("slot", slot.at);
}

/// A pole stands between each two slots, and a rope sags from one to the next.
void drawGarlands(const IslandPlan& plan, IslandSheet& sheet) {
    constexpr float kPole = 104, kSag = 22;
    for (const IslandPlan::Stretch& stretch : plan.stretches) {
        const engine::Any::List& lights = stretch.source["garland"].list();
        if (lights.empty()) continue;
        size_t hung = 0;
        // The extra 1 absorbs rounding, so the final pole is not lost. A stretch of 696 gets poles
        // at 0, 232, 464 and 696, and the check below ends the loop before a fourth rope.
        for (float at = stretch.roadFrom; at < stretch.roadTo + 1; at += kSlotStep) {
            const Vec2 foot = plan.besideRoad(at, kRoadWidth / 2 + 14);
            sheet.put("pole", foot);
            if (at + kSlotStep > stretch.roadTo + 1) break;
            const Vec2 next = plan.besideRoad(at + kSlotStep, kRoadWidth / 2 + 14);
            Line rope;
            for (int step = 0; step <= 16; ++step) {
                const float share = float(step) / 16;
                // A parabola: the rope is 104 above the ground line at both poles and 104 - 22 =
                // 82 in the middle.
                rope.push_back(foot + (next - foot) * share + Vec2(0, kPole - 4 * kSag * share * (1 - share)));
            }
            sheet.addLine(rope, stroked(stretch.color("road", "kerbSide"), 2.5f));
            // The counter runs on from rope to rope: with four lights the second rope starts with
            // the fourth.
            for (const size_t step : {3u, 8u, 13u})
                sheet.put(lights[hung++ % lights.size()].get<std::string>(), rope[step]);
        }
    }
}

}
