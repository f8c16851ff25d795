#pragma once
#include "engine/draw/camera.h"
#include "engine/ui/collider.h"
#include "game/prelude.h"

namespace zr {

/// Lets the player pick up a thing of the world that has a collider, carry it over others and drop it. Those under its
/// trigger point hear of it by messages.
class SpriteDrag : public engine::Component {
public:
    enum class TriggerType { Point, Circle, Range };
    enum class DragBackEffect { None, Immediately, TweenPosition, TweenScale, ScaleDestroy, FadeOutDestroy, Destroy };
    using Event = engine::Handlers<SpriteDrag&>;
    using Colliders = std::vector<Ref<engine::Collider2D>>;

    ObjectRef dragTarget;                            ///< what moves; none: its own object
    Ref<engine::Camera> rayCastCamera;               ///< none: the main camera
    int dragRayCastMask = -1, dropRayCastMask = -1;  ///< object layers that count for the press, and below the thing
    bool dragCheckUGUI = true;                       ///< presses on the interface do not count
    bool dragIgnoreTop = true;                       ///< false: picked up from below other things too
    bool dropIgnoreBottom = true;                    ///< false: messages go to all things below
    bool isDragOriginPoint = false;                  ///< its origin follows the finger, not the point that was grabbed
    engine::Vec2 dragOffset;                         ///< from the finger, with `isDragOriginPoint`

    // How it looks while it is carried
    float dragOffsetZ = 0, dragChangeScale = 1, dragChangeRotate = 0;
    std::string dragSortLayerName;  ///< "": its own
    int dragChangeOrder = 0;

    ObjectRef triggerPos;  ///< the point that looks for things below; none: the target
    TriggerType triggerType = TriggerType::Point;
    float triggerRadius = 0.5f;             ///< of a circle
    engine::Vec2 triggerRange{0.5f, 0.5f};  ///< from the middle of a range to its edges
    /// Things below get the carried object with each message. This one hears of the same by the list of their
    /// colliders.
    bool sendHoverEvent = false;
    std::string onHoverMethodName = "OnHover", onHoverOutMethodName = "OnHoverOut", onDropMethodName = "OnDrop";

    bool releaseAutoBack = false;
    DragBackEffect backEffect = DragBackEffect::None;
    float backDuring = 0.5f;
    engine::Ease tweenEase = engine::Ease::Linear;

    Event OnPrevBeginDragAction, OnBeginDragAction, OnDragAction, OnEndDragAction;
    Event OnTweenStartAction, OnTweenBackAction;  ///< around the way back
    engine::Handlers<bool&> DragValidCheckEvent;  ///< writes whether it may be picked up now; the last one decides

    double mouseDownTime() const { return pressTime_; }  ///< real seconds
    engine::Vec2 mousePressPosition() const { return pressPosition_; }
    bool isDragging() const { return m_isDragging && m_isDown; }
    bool canDrag() const { return m_canDrag; }
    void canDrag(bool value);  ///< false lets it go where it is, without any message
    engine::Vec3 orginToTriggerOffset() const { return dragTarget->position() - triggerPos->position(); }
    void SetDefaultPosition() { dragTarget->setPosition(default_.position); }
    void SetDefaultRotation() { dragTarget->setLocalRotation(default_.rotation); }
    void SetDefaultScale() { dragTarget->setLocalScale(default_.scale); }
    void BackPosition();
    void fields(engine::Fields& f) override;

protected:
    void onFirstFrame() override;
    void onEnable() override { m_isDown = m_isDragging = false; }
    void onDisable() override { m_isDown = m_isDragging = false; }
    void onFrame() override;
    void onFocus(bool gained) override;

private:
    struct Place {
        engine::Vec3 position, scale;  // the scale is local, as is the rotation
        engine::Quat rotation;
    };
    Place place() const;
    void press();
    void begin();
    void drag();
    void release();
    engine::Vec3 pointer() const;
    Colliders below() const;
    void tellBelow(const std::string& message, const Colliders& found);
    void sortAs(const std::string& layer, int orderChange);
    void putBack();  // into its own layer
    void lockUntil(engine::Tween way, Callback end);

    Place default_, cached_;  // at the start, and where the drag began
    engine::Vec3 grabOffset_;
    engine::Vec2 pressPosition_;
    double pressTime_ = 0;
    float damping_ = 0;
    std::string ownLayer_;
    bool m_isDown = false, m_isDragging = false, m_canDrag = true;
};
ENGINE_ENUM(SpriteDrag::TriggerType, Point, Circle, Range)
ENGINE_ENUM(SpriteDrag::DragBackEffect, None, Immediately, TweenPosition, TweenScale, ScaleDestroy, FadeOutDestroy,
            Destroy)

}
