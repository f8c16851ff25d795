#pragma once
#include "engine/core/handler.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

/// Clips its descendants to its own rectangle, for drawing and for pointers.
class ClipRect : public Component {};

class Scrollbar : public Component {
public:
    Ref<Object> handle;
    bool vertical = true;
    float size() const { return size_; }  ///< share of the content that is seen
    float value() const { return value_; }
    void set(float value, float size);
    FIELDS_OF(Component, handle, vertical)

private:
    float size_ = 1, value_ = 0;
};

/// Moves its content under the finger, runs on after a flick and comes back from beyond the ends. Content that is moved
/// by code or a tween stops the run.
class ScrollView : public Component, public PointerReceiver {
public:
    bool horizontal = true, vertical = true;
    bool inertia = true, elastic = true;
    float deceleration = 0.135f;  ///< share of the speed left after a second
    Ref<Object> content, viewport;
    Ref<Scrollbar> horizontalBar, verticalBar;
    Handlers<Vec2> moved;  ///< the normalised position

    Vec2 normalizedPosition() const;  ///< 0 to 1 from the lower left end
    void setNormalizedPosition(Vec2 position);
    Vec2 velocity() const { return velocity_; }
    void stop() { velocity_ = {}; }

    // Also called by code that passes a drag on
    virtual void beginDrag(const PointerEvent& event);
    virtual void drag(const PointerEvent& event);
    virtual void endDrag(const PointerEvent& event);

    bool receives(PointerKind kind) const override;
    void onPointer(PointerKind kind, PointerEvent& event) override;
    FIELDS_OF(Component, horizontal, vertical, inertia, elastic, deceleration, content, viewport, horizontalBar,
              verticalBar)

protected:
    void onLateFrame() override;
    void onDisable() override;

private:
    Vec2 overshoot(Vec2 at) const;
    Vec2 velocity_, dragStart_, contentStart_, seen_;
    bool dragging_ = false;
};

}
