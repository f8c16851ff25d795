#include "game/ui/widgets/anchors.h"

#include "engine/draw/screen.h"

namespace zr {

namespace {

float longByShort() {
    const auto [width, height] = std::pair(float(engine::screen().width), float(engine::screen().height));
    return std::max(width, height) / std::min(width, height);
}
bool isTablet() { return engine::screen().aspect() < 1.6777778f; }

/// Beside a notch 100 pixels at both ends are left free.
engine::Rect withoutNotch(engine::Rect area, bool tall) {
    if (!tall) return area;
    if (engine::screen().height < engine::screen().width) {
        area.x = 100;
        area.width -= 200;
    } else {
        area.y = 100;
        area.height -= 200;
    }
    return area;
}
engine::Rect conform(engine::Rect area, bool x, bool y) {
    if (!x) {
        area.x = 0;
        area.width = float(engine::screen().width);
    }
    if (!y) {
        area.y = 0;
        area.height = float(engine::screen().height);
    }
    return area;
}
void report(const engine::Component& to, const engine::Rect& area) {
    engine::logInfo(engine::format(
        "New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}", to.name(), area.x,
        area.y, area.width, area.height, engine::screen().width, engine::screen().height));
}

}

bool GameViewAnchor::IsIphoneXSeries() { return longByShort() > 1.8277777f; }

engine::Rect GameViewAnchor::GetSafeArea() { return withoutNotch(engine::screen().safeArea, IsIphoneXSeries()); }

void GameViewAnchor::onFrame() {
    const Seen now{GetSafeArea(), int(anchorPostion), engine::screen().width, engine::screen().height,
                   object()->worldScale()};
    if (now == seen_) return;
    seen_ = now;
    ApplySafeArea(now.area);
}

void GameViewAnchor::ApplySafeArea(engine::Rect area) {
    if (!followCamera) followCamera = engine::Camera::main();
    if (!followCamera) {
        seen_ = {};  // tried again as soon as there is one
        return;
    }
    area = conform(area, ConformX, ConformY);
    const engine::Vec2 center = area.center();
    const float left = area.x, right = area.right(), bottom = area.y, top = area.top();
    const engine::Vec2 points[] = {{left, top},      {right, top},      {center.x, top},
                                   {left, center.y}, {right, center.y}, {center.x, bottom},
                                   {left, bottom},   {right, bottom},   center};
    if (int(anchorPostion) < 0 || int(anchorPostion) >= int(std::size(points)))
        throw std::out_of_range(engine::concat("no anchor has the number ", int(anchorPostion)));
    const engine::Vec2 at = points[int(anchorPostion)];
    object()->setPosition(
        followCamera->viewportToWorld({at.x / engine::screen().width, at.y / engine::screen().height}));
    const engine::Vec3 local = object()->localPosition();
    object()->setLocalPosition({local.x, local.y, 0});
    report(*this, area);
}

void GameViewLayerScalar::follow() {
    if (referenceCanvas) object()->setLocalScale(referenceCanvas->object()->localScale() * 100);
}

void UGUIAnchor::SetSide(Side to) {
    side = to;
    engine::UiRect* rect = object()->rect();
    if (!rect) return;
    constexpr engine::Vec2 kPoints[] = {{0, 0},    {0, 0.5f}, {0, 1},    {0.5f, 1},   {1, 1},
                                        {1, 0.5f}, {1, 0},    {0.5f, 0}, {0.5f, 0.5f}};
    if (int(side) >= 0 && int(side) < int(std::size(kPoints))) rect->setAnchors(kPoints[int(side)], kPoints[int(side)]);
    rect->setAnchoredPosition({});
}

void UGUIAnchorFitNotchScreen::Fit() {
    const float shift = GameViewAnchor::IsIphoneXSeries() ? 120 : adjustOffset;
    m_Anchor = get<UGUIAnchor>();
    if (shift <= 0 || !m_Anchor || !object()->rect()) return;
    using Side = UGUIAnchor::Side;
    auto isOneOf = [&](std::initializer_list<Side> sides) {
        return std::ranges::find(sides, m_Anchor->side) != sides.end();
    };
    if (engine::screen().width >= engine::screen().height) {
        if (isOneOf({Side::TopRight, Side::Right, Side::BottomRight})) mOffset = {-shift, 0};
        if (isOneOf({Side::BottomLeft, Side::Left, Side::TopLeft})) mOffset = {shift, 0};
    } else {
        if (isOneOf({Side::TopLeft, Side::Top, Side::TopRight})) mOffset = {0, -shift};
        if (isOneOf({Side::BottomLeft, Side::BottomRight, Side::Bottom})) mOffset = {0, shift};
    }
    object()->rect()->setAnchoredPosition(object()->rect()->anchoredPosition() + mOffset);
}

void IpadScreen::onAwake() {
    const auto scaler = get<engine::CanvasScaler>();
    if (!scaler || !isTablet()) return;
    scaler->match = matchWidthOrHeight;
    if (const auto canvas = get<engine::Canvas>())
        canvas->fit();  // world layers copy its scale before the first layout
}

float Tamsor2DURP::ModifyURPRenderScale() {
    const engine::Screen& screen = engine::screen();
    return std::max(screen.width, screen.height) >= 1600 && isTablet() ? 0.8f : 1;
}

bool SafeArea::IsNotchScreen() { return longByShort() > 1.9f; }

void SafeArea::onAwake() {
    if (!object()->rect()) {
        engine::logError("Cannot apply safe area - no RectTransform found on ", name());
        return engine::destroy(object());
    }
    Refresh();
}

void SafeArea::Refresh() {
    const engine::Rect safe = withoutNotch(engine::screen().safeArea, IsNotchScreen());
    if (safe == last_ || !object()->rect()) return;
    last_ = safe;
    const engine::Rect area = conform(safe, ConformX, ConformY);
    const engine::Vec2 whole(float(engine::screen().width), float(engine::screen().height));
    object()->rect()->setAnchors({area.x / whole.x, area.y / whole.y}, {area.right() / whole.x, area.top() / whole.y});
    report(*this, area);
}

}
