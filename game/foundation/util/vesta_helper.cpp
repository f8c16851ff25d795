/*
 * Finds, places and measures objects, does plane geometry, estimates a few maths functions and
 * converts hues. The functions share no state but the sine table, filled on first use. Much of the
 * geometry rests on `cross`, whose sign tells the side and whose size is twice a triangle's area.
 * `OnUpClick` alone works over time: it leaves handlers on the object, which later start the
 * tweens and call back.
 */
#include "game/foundation/util/vesta_helper.h"

#include <bit>

#include "engine/draw/renderer.h"
#include "engine/ui/controls.h"
#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/input/pointer_listener.h"

namespace TAMSOR {

using engine::Color;
using engine::Vec2;
using engine::Vec3;

ObjectRef VestaHelper::FindGameObjectByName(const ObjectRef& parent, const std::string& name) {
    if (!parent || name.empty()) return nullptr;
    for (const ObjectRef& child : parent->children())
        if (child->name() == name) return child;
    return nullptr;
}

ObjectRef VestaHelper::FindGameObjectByNameInAllChildren(const ObjectRef& parent, const std::string& name) {
    return parent && !name.empty() ? parent->findDeep(name) : nullptr;
}

ObjectRef VestaHelper::InstantiatePrefab(const std::string& path, const ObjectRef& parent) {
    const auto prefab = engine::load<engine::Template>(path);
    return prefab ? engine::instantiate(prefab, parent) : nullptr;
}

ObjectRef VestaHelper::InstantiatePrefab(const std::string& path, Vec3 position, const engine::Quat& rotation,
                                         const ObjectRef& parent) {
    const auto prefab = engine::load<engine::Template>(path);
    return prefab ? engine::instantiateAt(prefab, position, rotation, parent) : nullptr;
}

ObjectRef VestaHelper::AddChild(const ObjectRef& parent, const ObjectRef& child, bool layerFollowParent) {
    if (layerFollowParent) child->setLayer(parent->layer());
    child->setParent(parent);
    // Reset after the parent is set, because these values are relative to it.
    child->setLocalScale(1);
    child->setLocalRotation({});
    child->setLocalPosition({});
    return child;
}

int VestaHelper::CalcLayer(const std::vector<std::string>& layers) {
    uint32_t mask = 0;
    // The remainder keeps the shift below 32, beyond which it would be undefined: -1 becomes bit
    // 31. Layers 3 and 5 give 8 + 32 = 40.
    for (const std::string& name : layers) mask |= 1u << (uint32_t(engine::objectLayer(name)) % 32);
    return int(mask);
}

void VestaHelper::SetAllRenderersLayer(const ObjectRef& go, const std::string& layerName) {
    for (const auto& renderer : go->getAllInChildren<engine::Renderer>())
        renderer->object()->setLayer(engine::objectLayer(layerName));
}

void VestaHelper::SetShader(const ObjectRef& go, engine::Material::Kind shader) {
    for (const auto& renderer : go->getAllInChildren<engine::Renderer>(true)) renderer->material()->kind = shader;
}

engine::Rect VestaHelper::CalcGamaObjectBoundsInWorld(const ObjectRef& go) {
    if (!go || !go->isActive()) return {};
    const auto renderer = go->get<engine::MeshRenderer>();
    engine::Rect all = renderer ? renderer->bounds() : engine::Rect();
    // An object without a mesh counts as a point at its own place, so that the default rectangle
    // does not stand in for it.
    if (all == engine::Rect()) all = {go->position().x, go->position().y, 0, 0};
    for (const ObjectRef& child : go->children())
        if (child->isActive()) all = all.united(CalcGamaObjectBoundsInWorld(child));
    return all;
}

namespace {
float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
}

float VestaHelper::CalcIncludedAngle(Vec2 from, Vec2 to) {
    const float s = std::sqrt(dot(from, from) * dot(to, to));
    if (s < 1e-15f) return 0;
    // Rounding can push the cosine slightly past 1, where acos gives NaN, hence the clamp. From
    // (1, 0) to (0, 1) the cross product is 1 and the angle 90; the other way round it is -90.
    const float angle = std::acos(std::clamp(dot(from, to) / s, -1.f, 1.f)) * engine::kDegrees;
    return cross(from, to) > 0 ? angle : -angle;
}

float VestaHelper::CalcIncludedAngle(Vec3 from, Vec3 to) {
    return CalcIncludedAngle(Vec2(from.x, from.z), Vec2(to.x, to.z));
}

// Grows with the length of the piece as well as the distance: for p (0, 1), start (0, 0) and end
// (2, 0) it is 2.
float VestaHelper::IsPointOnLine(Vec2 p, Vec2 start, Vec2 end) { return cross(start - p, end - p); }

// Treats both pairs as endless lines, so the point may lie outside the pieces. They must not be
// parallel, as a - b is then 0.
Vec2 VestaHelper::CalcLineIntersection(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4) {
    const Vec2 d1 = p2 - p1, d2 = p4 - p3;
    const float a = d1.y * d2.x, b = d1.x * d2.y;
    return {(d1.x * d2.x * (p3.y - p1.y) + p1.x * a - p3.x * b) / (a - b),
            (d1.y * d2.y * (p3.x - p1.x) + p1.y * b - p3.y * a) / (b - a)};
}

bool VestaHelper::IsPointInPoly(Vec2 point, const std::vector<Vec2>& poly) {
    bool inside = false;
    for (size_t i = 0, j = poly.size() - 1; i < poly.size(); j = i++)
        if ((point.y < poly[j].y) != (point.y < poly[i].y) &&
            point.x > poly[i].x + (poly[i].y - point.y) * (poly[j].x - poly[i].x) / (poly[i].y - poly[j].y))
            inside = !inside;
    return inside;
}

bool VestaHelper::ClosestPointOnLine(Vec2 linePt1, Vec2 linePt2, Vec2 point, Vec2& retPoint, float& d) {
    const Vec2 along = (linePt2 - linePt1).normalized();
    const float length = (linePt2 - linePt1).length(), foot = dot(point - linePt1, along);
    // Equal answers mean the foot lies off the piece: at length 10, a foot of 12 passes both tests
    // and -3 neither, while 4 passes only the first. A piece of no length also ends up here.
    if ((foot > 0) == (foot > length)) {
        const float first = (point - linePt1).length(), second = (point - linePt2).length();
        retPoint = first < second ? linePt1 : linePt2;
        d = std::min(first, second);
        return false;
    }
    retPoint = linePt1 + along * foot;
    d = std::abs(cross(along, point - linePt1));
    return true;
}

void VestaHelper::OptimizePolygon(const std::vector<Vec2>& inpoints, std::vector<Vec2>& outpoints, float optimization) {
    outpoints = inpoints;
    for (size_t i = 0; i < outpoints.size() && outpoints.size() > 2;) {
        const size_t next = (i + 1) % outpoints.size(), after = (i + 2) % outpoints.size();
        const Vec2 n = outpoints[next];
        // The limit is twice the area of the triangle of three neighbours, not a distance. After a
        // removal `i` stays, so that the same point is tested against its new neighbours.
        if (std::abs(cross(outpoints[i] - n, outpoints[after] - n)) >= optimization)
            ++i;
        else
            outpoints.erase(outpoints.begin() + ptrdiff_t(next));
    }
}

float VestaHelper::Clamp(float value, float min, float max, float bufferFactor, float damping) {
    const float inside = std::clamp(value, min, max), beyond = std::abs(value - inside);
    if (beyond <= 0.001f) return inside;
    // The overshoot follows a quarter sine wave and stops growing at `bufferFactor` times the
    // range. With 0 to 100, factor 0.2 and damping 1, a value of 150 gives k = 0.5 and about
    // 114.1.
    const float range = std::abs(max - min), k = std::min(beyond / range / damping, 1.f);
    const float offset = std::abs(bufferFactor) * range * std::sin(k * 3.1415927f * 0.5f);
    return value > inside ? inside + offset : inside - offset;
}

float VestaHelper::HighPerformanceSin(float angle) {
    static const auto s_sin_values = [] {
        std::array<float, 360> values;
        for (int i = 0; i < 360; ++i)
            values[size_t(i)] = float(engine::roundHalfAway(std::sin(i / 57.29577951308232), 5));
        return values;
    }();
    const int i = int(angle) % 360;
    // The remainder keeps the sign of the angle, and sine is odd: -30 reads entry 30 and returns
    // -0.5.
    return i >= 0 ? s_sin_values[size_t(i)] : -s_sin_values[size_t(-i)];
}

float VestaHelper::HighPerformanceCos(float angle) { return HighPerformanceSin(angle + 90); }

float VestaHelper::Sqrt(float number) {
    if (number == 0) return 0;
    // Halving the bits roughly halves the exponent, which gives a first guess at 1 / sqrt(number).
    // The next line refines it with one Newton step and multiplies by the number to get the root.
    // Negative input has no meaning here.
    const float y = std::bit_cast<float>(0x5F375A86 - (std::bit_cast<int32_t>(number) >> 1));
    return (1.5f - 0.5f * number * y * y) * y * number;
}

Color VestaHelper::Hue2RGB(float hue, float alpha) {
    // `h` picks one of six sectors and `f` is the way through it: 90 gives sector 1 and f = 0.5,
    // so (0.5, 1, 0).
    const float h = std::fmod(std::abs(hue), 360.f), f = std::fmod(h, 60.f) / 60;
    switch (int(h / 60)) {
        case 0: return {1, f, 0, alpha};
        case 1: return {1 - f, 1, 0, alpha};
        case 2: return {0, 1, f, alpha};
        case 3: return {0, 1 - f, 1, alpha};
        case 4: return {f, 0, 1, alpha};
        default: return {1, 0, 1 - f, alpha};
    }
}

float VestaHelper::RGB2Hue(Color color) {
    const auto [r, g, b, a] = color;
    const float max = std::max({r, g, b}), diff = max - std::min({r, g, b});
    if (diff == 0) return 0;
    // Reds leaning to blue come out negative and are turned into the range below 360: (1, 0, 0.5)
    // gives -30, so 330.
    if (r == max) return (g - b) * 60 / diff + (g >= b ? 0 : 360);
    return g == max ? (b - r) * 60 / diff + 120 : (r - g) * 60 / diff + 240;
}

void Extensions::OnUpClick(const ObjectRef& go, std::function<void(const ObjectRef&, engine::PointerEvent&)> onClick,
                           bool doScale) {
    constexpr const char* kId = "common_button_rotate";
    if (const auto button = go->get<engine::Button>(); button && doScale)  // two press animations would fight
        button->transition = engine::Button::Transition::None;
    const auto listener = MODULE::EventTriggerListener::Get(go);
    listener->OnDown = [doScale](const ObjectRef& pressed, engine::PointerEvent&) {
        if (doScale) engine::scaleTo(pressed, 0.8f, 0.1).ease(engine::Ease::InBack).id(kId);
    };
    listener->OnUp = [onClick = std::move(onClick)](const ObjectRef& pressed, engine::PointerEvent& event) {
        // Runs without `doScale` too, so the click comes equally late. The event is captured by
        // value because the callback runs after this handler has returned.
        engine::scaleTo(pressed, 1, 0.1)
            .ease(engine::Ease::OutBack)
            .delay(0.1)
            .id(kId)
            .onComplete([onClick, pressed, event]() mutable {
                // The id is shared by the buttons bound here, so a tween still running under it
                // drops this click.
                if (!engine::isTweening(kId)) onClick(pressed, event);  // another button was pressed meanwhile
            });
    };
}

}
