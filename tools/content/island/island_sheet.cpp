#include "tools/content/island/island_sheet.h"

#include <algorithm>
#include <set>

#include "engine/core/text.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::format;
using engine::Vec2;

namespace {

constexpr float kLineReach = 220;  // more than half of the widest stroke

}

/// A drawing's y runs downwards.
std::string xy(Vec2 p) { return concat(std::round(p.x * 10) / 10, " ", std::round(-p.y * 10) / 10); }

std::string pathThrough(const Line& points) {
    std::string steps;
    for (const Vec2 point : points) steps += concat(steps.empty() ? "M" : "L", xy(point));
    return steps;
}

std::string filled(std::string_view paint, float alpha) {
    return format(R"( fill="{0}" fill-opacity="{1}")", paint, alpha);
}

std::string stroked(std::string_view paint, float width, float alpha) {
    return format(R"( stroke="{0}" stroke-width="{1}" stroke-opacity="{2}")", paint, width, alpha);
}

std::string path(std::string_view steps, std::string_view attributes) {
    return concat("<path d=\"", steps, "\"", attributes, "/>");
}

void IslandSheet::add(std::string svg) { add(0, plan_.width, std::move(svg)); }

void IslandSheet::add(float x, float reach, std::string svg) {
    pieces_.push_back({.left = x - reach, .right = x + reach, .svg = std::move(svg)});
}

void IslandSheet::addLine(Line points, std::string attributes) {
    const auto [west, east] = std::ranges::minmax(points, {}, &Vec2::x);
    pieces_.push_back({west.x - kLineReach, east.x + kLineReach, std::move(attributes), "", std::move(points)});
}

void IslandSheet::addRing(Line points, std::string attributes) {
    addLine(std::move(points), std::move(attributes));
    pieces_.back().isRing = true;
}

void IslandSheet::put(const Placed& thing) {
    const float scale = thing.box.width / boxOf(thing.drawing).width;
    add(thing.foot.x, thing.box.width,
        format(R"svg(<use href="#{0}" transform="translate({1}) scale({2} {3})"/>)svg", thing.drawing, xy(thing.foot),
               thing.isMirrored ? -scale : scale, scale));
    pieces_.back().drawing = thing.drawing;
}

const engine::Rect& IslandSheet::boxOf(const std::string& drawing) {
    if (const auto known = boxes_.find(drawing); known != boxes_.end()) return known->second;
    const Picture picture =
        studio_.describe(drawing, variants_.has(drawing) ? variants_[drawing] : Any("island/" + drawing), {}, place_);
    studio_.provide("placed/" + drawing, picture.svg);
    const Vec2 size{float(picture.width), float(picture.height)};
    return boxes_[drawing] = {-picture.pivot.x * size.x, -picture.pivot.y * size.y, size.x, size.y};
}

std::string IslandSheet::paintOf(const char* of, const char* tone) {
    const std::string id = concat(of, "-", tone);
    if (!gradients_.contains(id)) {
        std::string stops;
        for (const IslandPlan::Stretch& stretch : plan_.stretches)
            for (const float x : {stretch.left + kBlend, stretch.right - kBlend})
                stops += format(R"(<stop offset="{0}" stop-color="{1}"/>)", x / plan_.width, stretch.color(of, tone));
        gradients_[id] =
            format(R"(<linearGradient id="{0}" gradientUnits="userSpaceOnUse" x2="{1}">{2}</linearGradient>)", id,
                   plan_.width, stops);
    }
    return concat("url(#", id, ")");
}

Picture IslandSheet::panel(float left, float width) {
    const float right = left + width;
    std::set<std::string> used;
    std::string definitions, body;
    for (const auto& [id, gradient] : gradients_) definitions += gradient;
    for (const Piece& piece : pieces_) {
        if (piece.right < left || piece.left > right) continue;
        if (piece.points.empty()) {
            body += piece.svg;
        } else {
            Line near;
            std::ranges::copy_if(piece.points, std::back_inserter(near),
                                 [&](Vec2 p) { return p.x > left - kLineReach && p.x < right + kLineReach; });
            if (!near.empty()) body += path(pathThrough(near) + (piece.isRing ? "z" : ""), piece.svg);
        }
        if (piece.drawing.empty() || !used.insert(piece.drawing).second) continue;
        const engine::Rect box = boxOf(piece.drawing);
        definitions +=
            format(R"(<g id="{0}" fill="#000"><image href="placed/{0}" x="{1}" y="{2}" width="{3}" height="{4}"/></g>)",
                   piece.drawing, box.x, -box.top(), box.width, box.height);
    }
    studio_.provide("placed/panel",
                    format(R"svg(<svg width="{0}" height="{1}"><defs>{2}</defs><g transform="translate({3} {4})")svg"
                           R"( fill="none" stroke-linecap="round" stroke-linejoin="round">{5}</g></svg>)",
                           width, kIslandHeight, definitions, -left, kIslandHeight / 2, body));
    return studio_.describe("panel", "placed/panel", {}, place_);
}

}
