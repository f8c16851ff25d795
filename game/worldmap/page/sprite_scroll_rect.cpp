#include "game/worldmap/page/sprite_scroll_rect.h"

#include "game/foundation/input/input_manager.h"
#include "game/ui/input/input_tool.h"

namespace zr {

using engine::PointerKind;

namespace {

constexpr float kTolerance = 0.001f, kLeastSpeed = 1;

/// One step of a critically damped spring.
float smoothDamp(float from, float to, float& speed, float smoothTime, float seconds) {
    const float omega = 2 / std::max(smoothTime, 0.0001f), x = omega * seconds;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float pull = (speed + omega * (from - to)) * seconds;
    speed = (speed - omega * pull) * decay;
    const float next = to + (from - to + pull) * decay;
    if ((to > from) != (next > to)) return next;
    speed = 0;  // it would swing past its goal
    return to;
}

float worldX(engine::Vec2 screenPoint) { return engine::Camera::main()->screenToWorld(screenPoint).x; }

}

float SpriteScrollRect::CalculateOffset(float delta) const {
    const float x = target->localPosition().x + delta;
    if (x - limitRight > kTolerance) return limitRight - x;
    if (x - limitLeft < -kTolerance) return limitLeft - x;
    return 0;
}

float SpriteScrollRect::RubberDelta(float overStretching, float viewSize) {
    return (overStretching >= 0 ? 1.f : -1.f) * (1 - 1 / (std::abs(overStretching) * 0.1f / viewSize + 1)) * viewSize;
}

void SpriteScrollRect::SetTargetPosition(float pos) { target->setLocalPosition({pos, 0, 0}); }

void SpriteScrollRect::UpdatePrevData() { m_PrevPosition = target->localPosition().x; }

bool SpriteScrollRect::receives(PointerKind kind) const {
    return kind == PointerKind::Down || kind == PointerKind::Drag || kind == PointerKind::Up;
}

void SpriteScrollRect::onPointer(PointerKind kind, engine::PointerEvent& event) {
    if (!target || !InputManager::GetTouchEnable()) return;
    if (kind == PointerKind::Up) {
        m_Dragging = false;
        return;
    }
    if (InputTool::CheckMouseOnUI()) return;
    if (kind == PointerKind::Down)
        press(worldX(event.position));
    else if (m_Dragging)
        drag(worldX(event.position));
}

void SpriteScrollRect::press(float pointerX) {
    m_pointerStartPos = pointerX;
    m_targetStartPos = target->localPosition();
    m_Dragging = true;
}

void SpriteScrollRect::drag(float pointerX) {
    const float wanted = m_targetStartPos.x + pointerX - m_pointerStartPos;
    const float offset = CalculateOffset(wanted - target->localPosition().x);
    SetTargetPosition(wanted + offset - (offset != 0 ? RubberDelta(offset, limitRight - limitLeft) : 0));
}

void SpriteScrollRect::coast(float seconds) {
    const float offset = CalculateOffset(0), x = target->localPosition().x;
    if (offset != 0) {
        SetTargetPosition(smoothDamp(x, x + offset, m_Velocity, elasticity, seconds));
        if (std::abs(m_Velocity) < kLeastSpeed) m_Velocity = 0;
    } else if (m_Velocity != 0) {
        m_Velocity = inertia ? m_Velocity * std::pow(decelerationRate, seconds) : 0;
        if (std::abs(m_Velocity) < kLeastSpeed) m_Velocity = 0;
        SetTargetPosition(x + m_Velocity * seconds);
    }
}

void SpriteScrollRect::onLateFrame() {
    if (!target) return;
    const float seconds = engine::clock().unscaledDelta;
    if (!m_Dragging) coast(seconds);
    const float x = target->localPosition().x;
    if (m_Dragging && inertia && seconds > 0) {
        if (m_PrevPosition == 0) m_PrevPosition = x;
        m_Velocity = engine::lerp(m_Velocity, (x - m_PrevPosition) / seconds, std::min(seconds * 10, 1.f));
    }
    if (x == m_PrevPosition) return;
    m_OnValueChanged(std::clamp(1 - (x - limitLeft) / (limitRight - limitLeft), 0.f, 1.f));
    UpdatePrevData();
}

}
