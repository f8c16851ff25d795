#include "tools/content/island/island_picture.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "tools/content/island/island_road.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::format;
using engine::Vec2;

namespace {

constexpr const char* kOnLand = R"svg(<g clip-path="url(#land)">)svg";
constexpr const char* kOnBeach = R"svg(<g clip-path="url(#beach)">)svg";
constexpr const char* kInShallows = R"svg(<g clip-path="url(#shallows)">)svg";

/// A river's banks, drawn out into the sea.
Line withMouths(Line banks) {
    const size_t turn = banks.size() / 2;  // up the east bank, down the west one
    const Vec2 out(0, 80);
    const Line north{banks[turn - 1] + out, banks[turn] + out}, south{banks.back() - out, banks.front() - out};
    banks.insert(banks.begin() + ptrdiff_t(turn), north.begin(), north.end());
    banks.insert(banks.end(), south.begin(), south.end());
    return banks;
}

class Painter {
public:
    Painter(const IslandPlan& plan, IslandSheet& sheet) : plan_(plan), sheet_(sheet) {}

    void draw() {
        const Scenery scenery = arrangeScenery(plan_, [this](const std::string& name) { return sheet_.boxOf(name); });
        sea();
        beachAndCliff();
        ground();
        sheet_.add(kOnLand);
        for (const Patch& patch : scenery.patches)
            if (patch.kind == Patch::Kind::Field) field(patch);
        sheet_.add("</g>");
        waters(scenery.patches);
        for (const Patch& patch : scenery.patches)
            if (patch.kind == Patch::Kind::Terraces) terraces(patch);
        for (const Placed& thing : scenery.things)
            if (thing.isFlat) sheet_.put(thing);
        for (const Brook& brook : scenery.brooks) pondAndBrook(brook);
        drawRoad(plan_, scenery.brooks, sheet_);
        for (const Placed& thing : scenery.things)
            if (!thing.isFlat) sheet_.put(thing);
        drawGarlands(plan_, sheet_);
    }

private:
    /// Around the island, `swell` outside of the ground (more in some bays, less in others), and lower by this share
    /// of the cliff's height.
    Line outline(float swell, float drop) const {
        Line ring, south;
        const float west = plan_.westCape(), east = plan_.eastCape();
        for (float x = west; ring.empty() || ring.back().x < east;) {
            ring.emplace_back(x, plan_.northCoast(x));
            south.emplace_back(x, plan_.southCoast(x));
            x = std::min(east, x + std::clamp(std::min(x - west, east - x) / 6, 0.1f, 14.f));
        }
        ring.insert(ring.end(), south.rbegin() + 1, south.rend() - 1);
        Line swollen;
        for (size_t i = 0; i < ring.size(); ++i) {
            const Vec2 ahead = (ring[(i + 3) % ring.size()] - ring[(i + ring.size() - 3) % ring.size()]).normalized();
            swollen.push_back(ring[i] + Vec2(-ahead.y, ahead.x) * swell * IslandPlan::bayAt(ring[i]) -
                              Vec2(0, drop * plan_.cliffAt(ring[i].x)));
        }
        return swollen;
    }

    void defineClip(const char* id, const Line& ring) {
        sheet_.add(concat("<clipPath id=\"", id, "\">"));
        sheet_.addRing(ring, filled("#000"));
        sheet_.add("</clipPath>");
    }

    void ripple(Vec2 at) {
        sheet_.add(at.x, 60, path(concat("M", xy(at), "q9 8 18 0q9 8 18 0"), stroked(foam_, 3.5f, 0.45f)));
    }

    void sea() {
        sheet_.add(format(R"(<rect y="{0}" width="{1}" height="{2}" fill="{3}"/>)", -kIslandHeight / 2, plan_.width,
                          kIslandHeight, sheet_.paintOf("sea", "open")));
        const Line shore = outline(IslandPlan::kBeach, 1), surf = outline(62, 1);
        for (const auto& [tone, width] : {std::pair{"deep", 330.f}, {"middle", 210.f}, {"shallow", 110.f}})
            sheet_.addRing(shore, stroked(sheet_.paintOf("sea", tone), width));
        for (float x = 0; x < plan_.width; x += 46) ripple({x, chance_.range(-kIslandHeight / 2, kIslandHeight / 2)});
        for (auto from = surf.begin(); surf.end() - from > 16;) {
            const auto to = from + int(chance_.range(3.f, 12.f));
            sheet_.addLine({from, to}, stroked(foam_, 4, 0.55f));
            from = to + int(chance_.range(1.f, 4.f));
        }
        defineClip("beach", outline(52, 1));
        defineClip("shallows", outline(72, 1));  // as far as the surf is seen, but nowhere past the lightest water
        sheet_.addRing(shore, stroked(foam_, 24, 0.85f));
        sheet_.addRing(shore, filled(sheet_.paintOf("coast", "sand")) + stroked(sheet_.paintOf("coast", "wet"), 9));
    }

    void beachAndCliff() {
        sheet_.addRing(outline(4, 1.2f), filled("#5a3a2b", 0.2f));
        sheet_.addRing(outline(0, 1), filled(sheet_.paintOf("coast", "foot")));
        for (const float drop : {0.67f, 0.33f})
            sheet_.addRing(outline(0, drop), filled(sheet_.paintOf("coast", "cliff")));
        for (float x = plan_.westCape() + 40; x < plan_.eastCape() - 60; x += chance_.range(26.f, 70.f)) {
            const float end = x + chance_.range(10.f, 26.f), height = plan_.cliffAt(x) - 2;
            const auto at = [&](float along, float below) { return Vec2(along, plan_.southCoast(along) - below); };
            sheet_.addRing({at(x, 0), at(end, 0), at(end - 4, height), at(x + 5, height)},
                           chance_.fraction() < 0.6 ? filled("#3b1d0c", 0.17f) : filled("#ffe9c0", 0.2f));
        }
    }

    void ground() {
        const Line edge = outline(0, 0);
        const std::string light = sheet_.paintOf("ground", "light"), deep = sheet_.paintOf("ground", "deep");
        sheet_.addRing(outline(3, 0.24f), filled(deep));
        for (float x = plan_.westCape() + 30; x < plan_.eastCape() - 30; x += chance_.range(14.f, 34.f)) {
            const float hang = std::min(46.f, plan_.cliffAt(x)) / 46;
            sheet_.add(x, 20,
                       path(concat("M", xy({x, plan_.southCoast(x) - 8 * hang}), "h6"),
                            stroked(deep, chance_.range(16.f, 28.f) * hang)));
        }
        sheet_.addRing(edge, filled(sheet_.paintOf("ground", "middle")));
        defineClip("land", edge);

        sheet_.add(kOnLand);
        for (float x = 0; x < plan_.width; x += 64) {
            const float radius = chance_.range(90.f, 210.f);
            const bool isLight = chance_.fraction() < 0.6;
            sheet_.addRing(blob({x, chance_.range(-420.f, 420.f)}, {radius, radius * 0.42f}, int(x)),
                           isLight ? filled(light, 0.4f) : filled(deep, 0.14f));
        }
        for (float x = 0; x < plan_.width; x += 7) {
            const bool isSand = plan_.stretchAt(x).source["ground"].has("bare");
            const std::string at = xy({x, chance_.range(-420.f, 420.f)});
            sheet_.add(x, 30,
                       path(concat("M", at, isSand ? "q6-4 12 0t12 0" : "l-4-8m9 8l0-11m5 11l4-8"),
                            stroked(chance_.fraction() < 0.7 ? deep : light, 2.6f, 0.6f)));
        }
        sheet_.addRing(edge, stroked(light, 12));
        sheet_.add("</g>");
    }

    void field(const Patch& patch) {
        if (!patch.source.has("soil")) return;
        const std::string soil = patch.source["soil"].get<std::string>();
        sheet_.addRing(patch.edge(22), filled(soil, 0.35f));
        sheet_.addRing(patch.edge(8), filled(soil));
    }

    /// Layer by layer for all of them, so that those that touch become one water.
    void waters(const std::vector<Patch>& patches) {
        const auto layer = [&](float swell, float lift, const std::string& attributes) {
            for (const Patch& patch : patches)
                if (patch.isWater()) sheet_.addRing(moved(patch.edge(swell), {0, lift}), attributes);
        };
        sheet_.add(kOnLand);
        layer(20, 2, filled(sheet_.paintOf("ground", "deep"), 0.5f));
        layer(8, 6, filled(sheet_.paintOf("coast", "cliff")));
        sheet_.add(concat("</g>", kOnBeach));
        layer(0, -2, stroked(foam_, 12));
        sheet_.add("</g>");
        sheet_.add(kInShallows);
        for (const Patch& patch : patches) {
            if (!patch.isWater()) continue;
            const Line edge = patch.kind == Patch::Kind::River ? withMouths(patch.edge()) : patch.edge();
            sheet_.addRing(moved(edge, {0, -3}), filled(sheet_.paintOf("sea", "shallow")));
        }
        sheet_.add("</g>");
        for (const auto& [tone, swell] : {std::pair{"middle", -26.f}, {"deep", -72.f}})
            for (const Patch& patch : patches)
                if (patch.kind == Patch::Kind::Lake && patch.radius.y > -swell * 1.4f)
                    sheet_.addRing(moved(patch.edge(swell), {0, -3}), filled(sheet_.paintOf("sea", tone)));
        for (const Patch& patch : patches)
            for (int left = int(patch.radius.x * patch.radius.y / 3000); patch.isWater() && left > 0; --left) {
                const Vec2 at = patch.middle + patch.radius * Vec2(chance_.range(-1.f, 1.f), chance_.range(-1.f, 1.f));
                if (patch.contains(at - Vec2(10, 0)) && patch.contains(at + Vec2(46, 0))) ripple(at);
            }
    }

    void terraces(const Patch& patch) {
        const std::string soil = patch.source["soil"].get<std::string>();
        const std::string wall = patch.source["wall"].get<std::string>();
        for (int step = 0; step < patch.steps(); ++step) {
            const Line top = patch.terrace(step);
            sheet_.addRing(moved(top, {10, -Patch::kWall - 7}), filled("#1d2a20", 0.2f));
            for (const float drop : {1.f, 0.66f, 0.33f})
                sheet_.addRing(moved(top, {0, -Patch::kWall * drop}), filled(wall));
            for (size_t i = top.size() / 2 + 2; i + 3 < top.size(); ++i) {
                const Line stone{top[i], top[i] + (top[i + 1] - top[i]) * 0.7f};
                sheet_.addLine(moved(stone, {0, i % 2 ? -9.f : -18.f}),
                               chance_.fraction() < 0.5 ? stroked("#3b1d0c", 7, 0.16f) : stroked("#fff", 7, 0.26f));
            }
            sheet_.addRing(top, filled(soil) + stroked(sheet_.paintOf("ground", "light"), 7));
        }
    }

    void pondAndBrook(const Brook& brook) {
        const auto layer = [&](const char* color, float rim, float drop) {
            sheet_.addRing(blob(brook.pond - Vec2(0, drop), {158, 72}, 2), filled(color) + stroked(color, rim));
            sheet_.addLine(moved(brook.course, {0, -drop}), stroked(color, 36 + rim) + R"( stroke-linecap="butt")");
        };
        layer("#e9d79a", 34, 0);
        layer("#2f9fc6", 16, -2);
        layer("#5fd0ea", 10, 3);
        sheet_.addRing(blob(brook.pond + Vec2(6, -4), {118, 46}, 4), filled("#42bde2"));
        sheet_.addLine(brook.course, stroked("#fff", 3.5f, 0.6f) + R"( stroke-dasharray="0 90 22 30 10 20")");
        sheet_.put("waterfall", brook.course.back());
    }

    const IslandPlan& plan_;
    IslandSheet& sheet_;
    const std::string foam_ = sheet_.paintOf("sea", "foam");
    engine::Random chance_{3};
};

}

std::vector<Picture> drawIsland(const IslandPlan& plan, const Any& drawings, Studio& studio, const std::string& place) {
    IslandSheet sheet(plan, drawings, studio, place);
    Painter(plan, sheet).draw();
    std::vector<Picture> panels;
    for (float left = 0; left < plan.width; left += kStripsOfPanel * kStripWidth)
        panels.push_back(sheet.panel(left, std::min(kStripsOfPanel * kStripWidth, plan.width - left)));
    return panels;
}

}
