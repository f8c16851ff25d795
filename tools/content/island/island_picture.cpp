#include "tools/content/island/island_picture.h"

#include <map>
#include <set>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/data/json.h"
#include "tools/content/island/island_scenery.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::format;
using engine::Vec2;
using Line = std::vector<Vec2>;

namespace {

constexpr float kCliff = 46;  // height of the grass above the beach
constexpr float kRoadWidth = 84;

/// A drawing's y runs downwards.
std::string xy(Vec2 p) { return concat(std::round(p.x * 10) / 10, " ", std::round(-p.y * 10) / 10); }

std::string pathThrough(const Line& points) {
    std::string path;
    for (const Vec2 point : points) path += concat(path.empty() ? "M" : "L", xy(point));
    return path;
}

std::string stroke(const std::string& path, std::string_view color, float width, std::string_view more = "") {
    return format(R"(<path d="{0}" fill="none" stroke="{1}" stroke-width="{2}" {3}/>)", path, color, width, more);
}

/// A round shape with an uneven edge.
std::string blob(Vec2 middle, Vec2 radius, int seed) {
    Line edge;
    for (int step = 0; step < 72; ++step) {
        const float angle = float(step) / 72 * 6.2832f, shift = float(seed);
        const float swell = 1 + 0.09f * std::sin(3 * angle + shift) + 0.05f * std::sin(5 * angle + 2 * shift);
        edge.push_back(middle + Vec2(std::cos(angle), std::sin(angle)) * radius * swell);
    }
    return pathThrough(edge) + "z";
}

std::string colorOf(const IslandPlan::Stretch& stretch, const char* of, const char* tone) {
    const Any& color = stretch.source[of][tone];
    if (!color.isText())
        throw engine::DataError(format(R"(the "{0}" of map {1} needs the colour "{2}")", of, stretch.map, tone));
    return color.get<std::string>();
}

class Painter {
public:
    Painter(const IslandPlan& plan, const Any& drawings, Studio& studio, const std::string& place)
        : plan_(plan), variants_(drawings), studio_(studio), place_(place) {}

    std::vector<Picture> draw() {
        const Scenery scenery = arrangeScenery(plan_, [this](const std::string& name) { return boxOf(name); });
        sea();
        beachAndCliff();
        grass();
        for (const Placed& thing : scenery.things)
            if (thing.isFlat) put(thing);
        for (const Brook& brook : scenery.brooks) water(brook);
        road();
        for (const Brook& brook : scenery.brooks) bridge(brook.bridge);
        for (const IslandPlan::Slot& slot : plan_.slots) put(standing("slot", slot.at));
        for (const Placed& thing : scenery.things)
            if (!thing.isFlat) put(thing);

        std::vector<Picture> strips;
        for (int strip = 0; strip < plan_.stripCount(); ++strip) strips.push_back(cut(strip));
        return strips;
    }

private:
    /// A piece of the picture, with how far it reaches: a strip takes only what touches it.
    struct Piece {
        float left, right;
        std::string svg, drawing;
    };
    void add(std::string svg) { pieces_.push_back({0, plan_.width, std::move(svg), ""}); }
    void add(float x, float reach, std::string svg) { pieces_.push_back({x - reach, x + reach, std::move(svg), ""}); }

    // Drawings

    const engine::Rect& boxOf(const std::string& name) {
        if (const auto known = boxes_.find(name); known != boxes_.end()) return known->second;
        const Picture picture =
            studio_.describe(name, variants_.has(name) ? variants_[name] : Any("island/" + name), {}, place_);
        studio_.provide("placed/" + name, picture.svg);
        const Vec2 size{float(picture.width), float(picture.height)};
        return boxes_[name] = {-picture.pivot.x * size.x, -picture.pivot.y * size.y, size.x, size.y};
    }

    Placed standing(const std::string& name, Vec2 foot) {
        const engine::Rect box = boxOf(name);
        return {name, foot, {foot.x + box.x, foot.y + box.y, box.width, box.height}};
    }

    void put(const Placed& thing) {
        const float scale = thing.box.width / boxOf(thing.drawing).width;
        pieces_.push_back({thing.foot.x - thing.box.width, thing.foot.x + thing.box.width,
                           format(R"svg(<use href="#{0}" transform="translate({1}) scale({2} {3})"/>)svg",
                                  thing.drawing, xy(thing.foot), thing.isMirrored ? -scale : scale, scale),
                           thing.drawing});
    }

    // Sea and land

    /// Around the island, `swell` outside of the grass: more in some bays, less in others.
    std::string outline(float swell, float drop) const {
        Line north, south;
        const float west = plan_.westCape(), east = plan_.eastCape();
        for (float x = west; north.empty() || north.back().x < east;) {
            north.emplace_back(x, plan_.northCoast(x));
            south.emplace_back(x, plan_.southCoast(x));
            x = std::min(east, x + std::clamp(std::min(x - west, east - x) / 6, 0.1f, 14.f));
        }
        Line ring = north;
        ring.insert(ring.end(), south.rbegin() + 1, south.rend() - 1);
        Line moved;
        for (size_t i = 0; i < ring.size(); ++i) {
            const Vec2 ahead = (ring[(i + 3) % ring.size()] - ring[(i + ring.size() - 3) % ring.size()]).normalized();
            const float bay = 1 + 0.45f * waves(ring[i].x + ring[i].y, 640, 6);
            moved.push_back(ring[i] + Vec2(-ahead.y, ahead.x) * swell * bay - Vec2(0, drop));
        }
        return pathThrough(moved) + "z";
    }

    void sea() {
        add(format(R"(<rect y="{0}" width="{1}" height="{2}" fill="#31aedb"/>)", -kIslandHeight / 2, plan_.width,
                   kIslandHeight));
        const std::string shore = outline(40, kCliff);
        for (const auto& [color, width] : {std::pair{"#3cbbe0", 330.f}, {"#52cbe2", 210.f}, {"#7adfe2", 110.f}})
            add(stroke(shore, color, width));
        for (float x = 0; x < plan_.width; x += 46) {
            const Vec2 at{x, chance_.range(-kIslandHeight / 2, kIslandHeight / 2)};
            add(x, 60, stroke(concat("M", xy(at), "q9 8 18 0q9 8 18 0"), "#fff", 3.5f, R"(opacity=".45")"));
        }
        add(stroke(outline(62, kCliff), "#fff", 4, R"(opacity=".55" stroke-dasharray="90 26 30 40 150 60")"));
        add(stroke(shore, "#fff", 24, R"(opacity=".85")"));
        add(format(R"(<path d="{0}" fill="#fbe3a6" stroke="#eccb88" stroke-width="9"/>)", shore));
    }

    void beachAndCliff() {
        add(format(R"(<path d="{0}" fill="#8a5a2b" opacity=".22"/>)", outline(4, kCliff + 9)));
        for (float drop = kCliff; drop > 0; drop -= kCliff / 3)
            add(format(R"(<path d="{0}" fill="{1}"/>)", outline(0, drop), drop == kCliff ? "#b4763f" : "#cf9456"));
        for (float x = plan_.westCape() + 40; x < plan_.eastCape() - 60; x += chance_.range(26.f, 70.f)) {
            const float width = chance_.range(10.f, 26.f);
            add(x, 40,
                format(R"(<path d="M{0}L{1}L{2}L{3}z" fill="{4}" opacity=".4"/>)", xy({x, plan_.southCoast(x)}),
                       xy({x + width, plan_.southCoast(x + width)}),
                       xy({x + width - 4, plan_.southCoast(x + width - 4) - kCliff + 2}),
                       xy({x + 5, plan_.southCoast(x + 5) - kCliff + 2}),
                       chance_.fraction() < 0.6 ? "#8f5a2e" : "#f0bd7c"));
        }
    }

    /// A paint that has each stretch's own colour along it.
    std::string paintOf(const char* of, const char* tone) {
        const std::string id = concat(of, "-", tone);
        std::string stops;
        for (const IslandPlan::Stretch& stretch : plan_.stretches)
            for (const float x : {stretch.left + 150, stretch.right - 150})
                stops +=
                    format(R"(<stop offset="{0}" stop-color="{1}"/>)", x / plan_.width, colorOf(stretch, of, tone));
        add(format(R"(<linearGradient id="{0}" gradientUnits="userSpaceOnUse" x2="{1}">{2}</linearGradient>)", id,
                   plan_.width, stops));
        return concat("url(#", id, ")");
    }

    void grass() {
        const std::string edge = outline(0, 0);
        const std::string light = paintOf("ground", "light"), deep = paintOf("ground", "deep");
        add(format(R"(<path d="{0}" fill="{1}"/>)", outline(3, 11), deep));
        for (float x = plan_.westCape() + 30; x < plan_.eastCape() - 30; x += chance_.range(14.f, 34.f))
            add(x, 20, stroke(concat("M", xy({x, plan_.southCoast(x) - 8}), "h6"), deep, chance_.range(16.f, 28.f)));
        add(format(R"(<path d="{0}" fill="{1}"/><clipPath id="land"><path d="{0}"/></clipPath>)", edge,
                   paintOf("ground", "middle")));

        add(R"svg(<g clip-path="url(#land)">)svg");
        for (float x = 0; x < plan_.width; x += 64) {
            const float radius = chance_.range(90.f, 210.f);
            const bool isLight = chance_.fraction() < 0.6;
            add(x, radius * 1.2f,
                format(R"(<path d="{0}" fill="{1}" opacity="{2}"/>)",
                       blob({x, chance_.range(-420.f, 420.f)}, {radius, radius * 0.42f}, int(x)),
                       isLight ? light : deep, isLight ? 0.4f : 0.14f));
        }
        for (float x = 0; x < plan_.width; x += 7)
            add(x, 20,
                stroke(concat("M", xy({x, chance_.range(-420.f, 420.f)}), "l-4-8m9 8l0-11m5 11l4-8"),
                       chance_.fraction() < 0.7 ? deep : light, 2.6f, R"(opacity=".6")"));
        add(stroke(edge, light, 12) + "</g>");
    }

    void water(const Brook& brook) {
        const std::string course = pathThrough(brook.course), pond = blob(brook.pond, {158, 72}, 2);
        const Vec2 mouth = brook.course.back();
        std::string svg;
        const auto layer = [&](const char* color, float rim, float drop) {
            svg += format(
                R"svg(<g stroke="{0}" stroke-linecap="butt" transform="translate(0 {1})">)svg"
                R"(<path d="{2}" fill="{0}" stroke-width="{3}"/><path d="{4}" fill="none" stroke-width="{5}"/></g>)",
                color, drop, pond, rim, course, 36 + rim);
        };
        layer("#e9d79a", 34, 0);
        layer("#2f9fc6", 16, -2);
        layer("#5fd0ea", 10, 3);
        svg += format(R"(<path d="{0}" fill="#42bde2"/>)", blob(brook.pond + Vec2(6, -4), {118, 46}, 4));
        svg += stroke(course, "#fff", 3.5f, R"(opacity=".6" stroke-dasharray="0 90 22 30 10 20")");
        add(brook.pond.x, 600, svg);
        put(standing("waterfall", mouth));
    }

    // The road

    std::string roadBetween(float from, float to, float offset = 0, float lift = 0) const {
        Line line;
        for (float distance = from; distance < to; distance += 10)
            line.push_back(plan_.besideRoad(distance, offset) + Vec2(0, lift));
        line.push_back(plan_.besideRoad(to, offset) + Vec2(0, lift));
        return pathThrough(line);
    }

    void road() {
        const float length = plan_.road.length();
        Placed east = standing("jetty", plan_.roadAt(length));
        east.isMirrored = true;
        put(standing("jetty", plan_.roadAt(0)));
        put(east);

        const std::string middle = roadBetween(0, length), sunk = roadBetween(0, length, 0, -6);
        add(stroke(sunk, "#2c5a1c", kRoadWidth + 34, R"(opacity=".2")"));
        add(stroke(sunk, paintOf("road", "kerbSide"), kRoadWidth + 22));
        add(stroke(middle, paintOf("road", "kerb"), kRoadWidth + 22));
        add(stroke(middle, paintOf("road", "deep"), kRoadWidth));
        add(stroke(roadBetween(0, length, 0, -3), paintOf("road", "middle"), kRoadWidth - 6));
        const std::string marks = paintOf("road", "marks");
        for (size_t i = 0; i + 1 < plan_.slots.size(); ++i)
            dashes(plan_.slots[i].distance + 58, plan_.slots[i + 1].distance - 58, marks);
        dashes(0, plan_.slots.front().distance - 58, marks);
        dashes(plan_.slots.back().distance + 58, length, marks);
    }

    /// As many as fit, with a gap at neither end.
    void dashes(float from, float to, const std::string& paint) {
        const int count = int(std::round((to - from + 22) / 46));
        const float step = (to - from + 22) / float(count);
        for (int dash = 0; dash < count; ++dash) {
            const float start = from + float(dash) * step;
            add(plan_.roadAt(start).x, 60, stroke(roadBetween(start, start + step - 22, 0, -2), paint, 7));
        }
    }

    void bridge(float distance) {
        std::string svg;
        for (const float side : {kRoadWidth / 2 + 7, -kRoadWidth / 2 - 9}) {
            svg += stroke(roadBetween(distance - 46, distance + 46, side, -6), "#1d4a5c", 16, R"(opacity=".3")");
            svg += stroke(roadBetween(distance - 46, distance + 46, side, 14), "#a83a2c", 9);
            svg += stroke(roadBetween(distance - 46, distance + 46, side, 17), "#ef6a52", 7);
            for (const float along : {-46.f, -15.f, 15.f, 46.f}) {
                const std::string post = concat("M", xy(plan_.besideRoad(distance + along, side)), "v-22");
                svg +=
                    stroke(post, "#c9b48c", 10) + stroke(post, "#fffaee", 7, R"svg(transform="translate(-1 -1)")svg");
            }
        }
        add(plan_.roadAt(distance).x, 140, svg);
    }

    Picture cut(int strip) {
        const float left = float(strip) * kStripWidth;
        std::set<std::string> used;
        std::string definitions, body;
        for (const Piece& piece : pieces_) {
            if (piece.right < left || piece.left > left + kStripWidth) continue;
            body += piece.svg;
            if (piece.drawing.empty() || !used.insert(piece.drawing).second) continue;
            const engine::Rect box = boxOf(piece.drawing);
            definitions +=
                format(R"(<g id="{0}"><image href="placed/{0}" x="{1}" y="{2}" width="{3}" height="{4}"/></g>)",
                       piece.drawing, box.x, -box.top(), box.width, box.height);
        }
        studio_.provide(
            "placed/strip",
            format(
                R"(<svg width="{0}" height="{1}"><defs>{2}</defs>)"
                R"svg(<g transform="translate({3} {4})" stroke-linecap="round" stroke-linejoin="round">{5}</g></svg>)svg",
                kStripWidth, kIslandHeight, definitions, -left, kIslandHeight / 2, body));
        return studio_.describe("strip", "placed/strip", {}, place_);
    }

    const IslandPlan& plan_;
    const Any& variants_;
    Studio& studio_;
    const std::string& place_;
    engine::Random chance_{3};
    std::vector<Piece> pieces_;  // from the back to the front
    std::map<std::string, engine::Rect> boxes_;
};

}

std::vector<Picture> drawIsland(const IslandPlan& plan, const Any& drawings, Studio& studio, const std::string& place) {
    return Painter(plan, drawings, studio, place).draw();
}

}
