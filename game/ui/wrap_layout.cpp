#include "game/ui/wrap_layout.h"

namespace TAMSOR::CommonUI {

namespace {
struct Line {
    std::vector<engine::UiRect*> items;
    float along = 0, across = 0;
};
/// Where something of `size` begins in a room that begins at `from`: 0 at its start, 1 in its middle, 2 at its end.
float aligned(int place, float from, float room, float size) { return from + (room - size) * float(place) / 2; }
}

std::vector<engine::UiRect*> WrapLayout::items() const {
    std::vector<engine::UiRect*> found;
    for (const auto& child : object()->children())
        if (child->activeSelf() && child->rect() && std::ranges::find(ignoreList, child) == ignoreList.end())
            found.push_back(child->rect());
    return found;
}

void WrapLayout::onLateFrame() {
    size_t now = 0;
    for (const engine::UiRect* item : items()) {
        const engine::Vec2 size = item->sizeDelta();
        now = now * 31 + std::hash<float>()(size.x) + 7 * std::hash<float>()(size.y) + 1;
    }
    if (now != known_) RebuildLayout();
    known_ = now;
}

void WrapLayout::RebuildLayout() {
    engine::UiRect* own = object()->rect();
    if (!own) return;
    const bool rows = constraint == Constraint::FixedWidth;
    auto along = [rows](engine::Vec2 v) { return rows ? v.x : v.y; };
    auto across = [rows](engine::Vec2 v) { return rows ? v.y : v.x; };
    const engine::Vec2 margins{padding.left + padding.right, padding.top + padding.bottom};
    const float limit = along(own->size() - margins);

    std::vector<Line> lines(1);
    for (engine::UiRect* item : items()) {
        const engine::Vec2 size = item->sizeDelta();
        const float gap = lines.back().items.empty() ? 0 : along(spacing);
        if (!lines.back().items.empty() && lines.back().along + gap + along(size) > limit) lines.emplace_back();
        Line& line = lines.back();
        line.along += (line.items.empty() ? 0 : along(spacing)) + along(size);
        line.across = std::max(line.across, across(size));
        line.items.push_back(item);
    }
    if (lines.back().items.empty()) lines.pop_back();

    float needed = lines.empty() ? 0 : across(spacing) * float(lines.size() - 1);
    for (const Line& line : lines) needed += line.across;
    own->setSize(rows ? engine::Vec2(limit + margins.x, needed + margins.y)
                      : engine::Vec2(needed + margins.x, limit + margins.y));

    const int alongPlace = rows ? childAlignment % 3 : childAlignment / 3;
    const int acrossPlace = rows ? childAlignment / 3 : childAlignment % 3;
    float lineStart = rows ? padding.top : padding.left;
    for (const Line& line : lines) {
        float at = aligned(alongPlace, rows ? padding.left : padding.top, limit, line.along);
        for (engine::UiRect* item : line.items) {
            const engine::Vec2 size = item->sizeDelta();
            const float side = aligned(acrossPlace, lineStart, line.across, across(size));
            const engine::Vec2 corner = rows ? engine::Vec2(at, side) : engine::Vec2(side, at);  // from the upper left
            item->setAnchors({0, 1}, {0, 1});
            item->setAnchoredPosition(
                {corner.x + size.x * item->pivot().x, -corner.y - size.y * (1 - item->pivot().y)});
            at += along(size) + along(spacing);
        }
        lineStart += line.across + across(spacing);
    }
}

}
