#pragma once
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace zr {

/// Drags an object of the world sideways between two limits: with a rubber band beyond them, inertia and an elastic
/// return. Hears the pointer on its own collider, and leaves presses on the interface alone.
class SpriteScrollRect : public engine::Component, public engine::PointerReceiver {
public:
    using SpriteScrollRectEvent = engine::Handlers<float>;

    float limitRight = -12, limitLeft = -180;  ///< of the target's local x
    ObjectRef target;
    float decelerationRate = 0.135f;  ///< share of the speed left after a second
    float elasticity = 0.1f;          ///< smoothing time of the return
    bool inertia = true;
    FIELDS_OF(engine::Component, limitRight, limitLeft, target, decelerationRate, elasticity, inertia)

    /// 0 at the right limit, 1 at the left one.
    SpriteScrollRectEvent& onValueChanged() { return m_OnValueChanged; }
    void onValueChanged(SpriteScrollRectEvent event) { m_OnValueChanged = std::move(event); }

    float CalculateOffset(float delta) const;  ///< what would bring the target back between the limits after this move
    static float RubberDelta(float overStretching, float viewSize);
    void SetTargetPosition(float pos);
    void UpdatePrevData();

    bool receives(engine::PointerKind kind) const override;
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;

protected:
    void onLateFrame() override;

private:
    void press(float pointerX);
    void drag(float pointerX);
    void coast(float seconds);

    SpriteScrollRectEvent m_OnValueChanged;
    bool m_Dragging = false;
    engine::Vec3 m_targetStartPos;
    float m_pointerStartPos = 0, m_Velocity = 0;
    float m_PrevPosition = 0;  // while dragging, 0 also means none
};

}
