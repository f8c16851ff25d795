#include "game/ui/widgets/wrap_layout.h"

#include "engine/ui/layout.h"

namespace TAMSOR::CommonUI {

namespace {
/// Where something of `size` begins in a room that begins at `from`: 0 at its start, 1 in its middle, 2 at its end.
float aligned(int place, float from, float room, float size) { return from + (room - size) * float(place) / 2; }
}

std::vector<ObjectRef> WrapLayout::items() const {
    std::vector<ObjectRef> found;
    for (const auto& child : object()->children())
        if (child->activeSelf() && !child->isDestroying() && child->rect() &&
            std::ranges::find(ignoreList, child) == ignoreList.end())
            found.push_back(child);
    return found;
}

void WrapLayout::onLateFrame() {
    size_t now = 0;
    for (const auto& item : items()) {
        const engine::Vec2 size = item->rect()->sizeDelta();
        now = now * 31 + std::hash<float>()(size.x) + 7 * std::hash<float>()(size.y) + 1;
    }
    if (now != known_) RebuildLayout();
    known_ = now;
}

void WrapLayout::Axis::Enable() {
    enable = true;
    rect = {};
    children.clear();
}
std::string WrapLayout::Axis::ToString() const {
    const std::string frame =
        engine::format("(x:{0}, y:{1}, width:{2}, height:{3})", rect.x, rect.y, rect.width, rect.height);
    return engine::format("i:{0} enable:{1} rect:{2}", index, enable, frame);
}
void WrapLayout::Axis::SetChildrenAlongAxis(const SetChild& setChildAlongAxis, Constraint constraint,
                                            int childAlignment, engine::Vec2 spacing) const {
    engine::Vec2 corner{rect.x, rect.y};
    for (const auto& child : children) {
        const engine::Vec2 size = child->rect()->sizeDelta();
        if (constraint == Constraint::FixedWidth) {
            setChildAlongAxis(*child->rect(), {corner.x, aligned(childAlignment / 3, rect.y, rect.height, size.y)});
            corner.x += size.x + spacing.x;
        } else {
            setChildAlongAxis(*child->rect(), {aligned(childAlignment % 3, rect.x, rect.width, size.x), corner.y});
            corner.y += size.y + spacing.y;
        }
    }
}

void WrapLayout::RebuildLayout() {
    engine::UiRect* own = object()->rect();
    if (!own) return;
    engine::layoutNow(object());  // an item may take its size from what is in it
    const bool rows = constraint == Constraint::FixedWidth;
    auto along = [rows](engine::Vec2 v) { return rows ? v.x : v.y; };
    auto across = [rows](engine::Vec2 v) { return rows ? v.y : v.x; };
    const engine::Vec2 margins{padding.left + padding.right, padding.top + padding.bottom};
    const float limit = along(own->size() - margins);

    for (Axis& axis : _axes) axis.Disable();
    size_t used = 0;
    float length = 0, needed = 0;  // of the line in work, of all lines
    for (const auto& item : items()) {
        const engine::Vec2 size = item->rect()->sizeDelta();
        if (used == 0 || length + along(spacing) + along(size) > limit) {
            if (used == _axes.size()) _axes.emplace_back(int(used));
            _axes[used++].Enable();
            length = along(size);
        } else {
            length += along(spacing) + along(size);
        }
        Axis& axis = _axes[used - 1];
        axis.children.push_back(item);
        (rows ? axis.rect.width : axis.rect.height) = length;
        float& thickness = rows ? axis.rect.height : axis.rect.width;
        thickness = std::max(thickness, across(size));
    }

    float lineStart = rows ? padding.top : padding.left;
    for (Axis& axis : _axes) {
        if (!axis.enable) break;
        if (axis.index > 0) needed += across(spacing);
        needed += rows ? axis.rect.height : axis.rect.width;
        if (rows) {
            axis.rect.x = aligned(childAlignment % 3, padding.left, limit, axis.rect.width);
            axis.rect.y = lineStart;
        } else {
            axis.rect.x = lineStart;
            axis.rect.y = aligned(childAlignment / 3, padding.top, limit, axis.rect.height);
        }
        lineStart += across({axis.rect.width, axis.rect.height}) + across(spacing);
    }
    own->setSize(rows ? engine::Vec2(limit + margins.x, needed + margins.y)
                      : engine::Vec2(needed + margins.x, limit + margins.y));

    const auto place = [](engine::UiRect& child, engine::Vec2 corner) {
        const engine::Vec2 size = child.sizeDelta(), pivot = child.pivot();
        child.setAnchors({0, 1}, {0, 1});
        child.setAnchoredPosition({corner.x + size.x * pivot.x, -corner.y - size.y * (1 - pivot.y)});
    };
    for (const Axis& axis : _axes)
        if (axis.enable) axis.SetChildrenAlongAxis(place, constraint, childAlignment, spacing);
}

}
