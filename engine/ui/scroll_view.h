#pragma once
#include "engine/core/handler.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

/// Shows which part of a content is seen: its handle fills that part by its anchors.
class Scrollbar : public Component {
public:
    Ref<Object> handle;
    bool vertical = true;
    float size() const { return size_; }    ///< share of the content that is seen
    float value() const { return value_; }  ///< 0 to 1 from the left or the bottom
    void set(float value, float size);
    FIELDS_OF(Component, handle, vertical)

private:
    float size_ = 1, value_ = 0;
};

/// Moves its content under the finger, runs on after a flick and comes back from beyond the ends. Content that is moved
/// by code or a tween stops the run. Content smaller than the viewport lies where its pivot says: at the top for 1.
class ScrollView : public Component, public PointerReceiver {
public:
    bool horizontal = true, vertical = true;
    bool inertia = true, elastic = true;
    float deceleration = 0.135f;    ///< share of the speed left after a second
    Ref<Object> content, viewport;  ///< without a viewport its own frame counts
    Ref<Scrollbar> horizontalBar, verticalBar;
    Handlers<Vec2> moved;  ///< the normalised position

    Vec2 normalizedPosition() const;  ///< 0 to 1 from the lower left end
    void setNormalizedPosition(Vec2 position);
    Vec2 velocity() const { return velocity_; }
    void stop() { velocity_ = {}; }
    void settle();  ///< a content beyond its ends comes back at once

    // Also called by code that passes a drag on
    virtual void beginDrag(const PointerEvent& event);
    virtual void drag(const PointerEvent& event);
    virtual void endDrag(const PointerEvent& event);

    Rect window() const;      ///< the frame through which the content is seen, in its own space
    Rect contentBox() const;  ///< the content in the same space

    bool receives(PointerKind kind) const override;
    void onPointer(PointerKind kind, PointerEvent& event) override;
    FIELDS_OF(Component, horizontal, vertical, inertia, elastic, deceleration, content, viewport, horizontalBar,
              verticalBar)

protected:
    void onLateFrame() override;
    void onDisable() override;

private:
    const Object& frame() const { return viewport ? *viewport : *object(); }
    Vec2 overshoot(Vec2 move) const;  // what would bring the content back inside after this move
    void run(float seconds);
    void report();
    Vec2 velocity_, dragStart_, contentStart_;
    Vec2 placed_;  // where this view left the content: elsewhere means somebody else moved it
    std::optional<std::pair<Rect, Rect>> reported_;  // window and content
    int finger_ = 0;
    bool dragging_ = false;
};

}
