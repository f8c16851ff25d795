/*
 * Carries a world object with the pointer, driven by polled input. press marks a candidate, a
 * later held frame begins the drag and moves the target, and release puts it down. begin saves the
 * target's place in cached_, which the release and the ways back restore from. It also changes the
 * sorting, which putBack undoes. Handlers may cancel the drag or end the target, so the state is
 * tested again after some of them. Animated ways back keep the component disabled until their
 * tween is complete.
 */
#include "game/ui/input/sprite_drag.h"

#include "engine/draw/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input.h"
#include "game/ui/input/input_tool.h"

namespace zr {

namespace {
/// The short way round, whatever the angles are.
engine::Tween turnBack(const ObjectRef& object, const engine::Quat& to, engine::Seconds seconds) {
    // From 350 to 10 degrees, for example, it turns through 20 and not 340. The starting rotation
    // is read once, when the tween is made.
    return engine::value(0, 1, seconds,
                         [object, from = object->localRotation(), to](float share) {
                             if (object) object->setLocalRotation(engine::slerp(from, to, share));
                         })
        .target(object);
}
}

void SpriteDrag::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f("dragTarget", dragTarget)("rayCastCamera", rayCastCamera)("dragRayCastMask", dragRayCastMask);
    f("dropRayCastMask", dropRayCastMask)("dragCheckUGUI", dragCheckUGUI)("dragIgnoreTop", dragIgnoreTop);
    f("dropIgnoreBottom", dropIgnoreBottom)("isDragOriginPoint", isDragOriginPoint)("dragOffset", dragOffset);
    f("dragOffsetZ", dragOffsetZ)("dragChangeScale", dragChangeScale)("dragChangeRotate", dragChangeRotate);
    f("dragSortLayerName", dragSortLayerName)("dragChangeOrder", dragChangeOrder)("triggerPos", triggerPos);
    f("triggerType", triggerType)("triggerRadius", triggerRadius)("triggerRange", triggerRange);
    f("sendHoverEvent", sendHoverEvent)("onHoverMethodName", onHoverMethodName);
    f("onHoverOutMethodName", onHoverOutMethodName)("onDropMethodName", onDropMethodName);
    f("releaseAutoBack", releaseAutoBack)("backEffect", backEffect)("backDuring", backDuring)("tweenEase", tweenEase);
}

void SpriteDrag::onFirstFrame() {
    if (!dragTarget) dragTarget = object();
    // dragTarget has to be settled first, because this fallback, place() and the search for a
    // picture all use it.
    if (!triggerPos) triggerPos = dragTarget;
    if (!rayCastCamera) rayCastCamera = engine::Camera::main();
    default_ = place();
    // The first picture found decides the layer to which putBack later returns all pictures of the
    // target.
    if (const auto picture = dragTarget->getInChildren<engine::SpriteRenderer>(true))
        ownLayer_ = picture->sortingLayer();
    if (dragSortLayerName.empty()) dragSortLayerName = ownLayer_;
}

void SpriteDrag::canDrag(bool value) {
    m_canDrag = value;
    if (!value) m_isDown = m_isDragging = false;
}

void SpriteDrag::onFrame() {
    const engine::Input& input = engine::input();
    if (!dragTarget || !rayCastCamera || input.touches().size() > 1) return;
    if (input.pressed())
        press();
    else if (m_isDown && input.held())
        drag();
    else if (m_isDown && input.released())
        release();
}

void SpriteDrag::onFocus(bool gained) {
    // The lifting of the finger may go unnoticed without focus, so a running drag ends here as if
    // it had been let go.
    if (!gained && m_canDrag && m_isDragging && dragTarget) release();
}

void SpriteDrag::press() {
    // A popup blocks the press even when dragCheckUGUI is off, because its flag is tested
    // separately.
    if (m_isDown || InputTool::isOnUI() || (dragCheckUGUI && InputTool::CheckMouseOnUI())) return;
    const Colliders hits = engine::collidersAlong(pointer().xy(), {}, dragRayCastMask);
    const auto own = std::ranges::find_if(hits, [this](auto& hit) { return hit->object() == object(); });
    // If the hits are another thing and then this one, the press counts only with dragIgnoreTop
    // off. If this one comes first, it counts either way.
    if (own == hits.end() || (dragIgnoreTop && own != hits.begin())) return;
    m_isDown = true;
    pressTime_ = engine::clock().realSeconds;
    pressPosition_ = engine::input().position();
}

void SpriteDrag::begin() {
    bool valid = true;
    // valid starts as true, so without handlers the drag is allowed.
    DragValidCheckEvent(valid);
    m_canDrag = valid;
    if (!valid) return;  // asked again in the next frame
    OnPrevBeginDragAction(*this);
    // A handler called just before may have used canDrag(false) or ended the target.
    if (!m_isDown || !dragTarget) return;
    damping_ = 0.3f;
    m_isDragging = true;
    // Done before the place is saved, so that no older tween goes on changing the target during
    // the drag.
    engine::killTweensOf(dragTarget);
    cached_ = place();
    if (dragChangeScale != 1) engine::scaleTo(dragTarget, cached_.scale * dragChangeScale, 0.25);
    if (dragChangeRotate != 0) engine::turnBy(dragTarget, {0, 0, dragChangeRotate}, 0.4);
    dragTarget->setPosition(cached_.position + engine::Vec3(0, 0, dragOffsetZ));
    sortAs(dragSortLayerName, dragChangeOrder);
    // Measured after the shift in z, because pointer() works at the target's present depth. A
    // target at x 5 that is grabbed at x 4 gives an offset of 1, so a finger at 7 draws it towards
    // 8.
    grabOffset_ = isDragOriginPoint ? engine::Vec3(dragOffset) : dragTarget->position() - pointer();
    OnBeginDragAction(*this);
}

void SpriteDrag::drag() {
    if (!m_isDragging) begin();
    if (!m_isDragging || !dragTarget) return;
    if (damping_ < 1) damping_ += 0.01f;  // it follows slowly at first, then sticks to the finger
    // Each frame covers the damping_ share of the remaining gap. The first one uses 0.31, at which
    // a gap of 10 shrinks to 6.9; after about 70 frames the share reaches 1 and the target lands
    // on its goal. The clamp catches a float sum slightly above 1.
    dragTarget->setPosition(
        engine::lerp(dragTarget->position(), pointer() + grabOffset_, std::clamp(damping_, 0.f, 1.f)));
    // These messages repeat in each dragged frame. With nothing below, the hover-out message goes
    // to this object alone.
    if (sendHoverEvent) {
        if (const Colliders found = below(); !found.empty())
            tellBelow(onHoverMethodName, found);
        else
            object()->send(onHoverOutMethodName);
    }
    OnDragAction(*this);
}

void SpriteDrag::release() {
    m_isDown = false;
    // A short tap that never became a drag ends here, without events or a way back. The flag is
    // already cleared when handlers run.
    if (!std::exchange(m_isDragging, false)) return;
    // The scaling and turning begun at pick-up may still be running and would work against the
    // tweens started below.
    engine::killTweensOf(dragTarget);
    if (dragChangeScale != 1) engine::scaleTo(dragTarget, cached_.scale, 0.25);
    if (dragChangeRotate != 0) turnBack(dragTarget, cached_.rotation, 0.25);
    if (releaseAutoBack) {
        BackPosition();
    } else {
        // The target stays where it was dropped, and just the depth shift is taken back: with a
        // dragOffsetZ of -2, one carried at z 3 is left at z 5.
        dragTarget->setPosition(dragTarget->position() - engine::Vec3(0, 0, dragOffsetZ));
        putBack();
    }
    if (sendHoverEvent)
        if (const Colliders found = below(); !found.empty()) tellBelow(onDropMethodName, found);
    OnEndDragAction(*this);
}

void SpriteDrag::BackPosition() {
    OnTweenStartAction(*this);
    if (!dragTarget) return;
    switch (backEffect) {
        // None does not mean staying put: once a way back is asked for, it acts like Immediately.
        case DragBackEffect::None:
        case DragBackEffect::Immediately:
            putBack();
            engine::killTweensOf(dragTarget);  // what the release began would undo this
            dragTarget->setPosition(cached_.position);
            dragTarget->setLocalRotation(cached_.rotation);
            dragTarget->setLocalScale(cached_.scale);
            break;
        case DragBackEffect::TweenPosition: {
            turnBack(dragTarget, cached_.rotation, backDuring).ease(tweenEase);
            engine::scaleTo(dragTarget, cached_.scale, backDuring).ease(tweenEase);
            // The target travels at its present z and in its carried sorting. The saved z and its
            // own layer come back at the end.
            const engine::Vec3 to(cached_.position.xy(), dragTarget->position().z);
            lockUntil(engine::moveTo(dragTarget, to, backDuring), [this] {
                dragTarget->setPosition(cached_.position);
                putBack();
            });
            break;
        }
        case DragBackEffect::TweenScale:
            putBack();
            dragTarget->setPosition(cached_.position);
            dragTarget->setLocalRotation(cached_.rotation);
            // It is already at its saved place, so it grows back there instead of travelling.
            dragTarget->setLocalScale(0);
            lockUntil(engine::scaleTo(dragTarget, cached_.scale, backDuring), [] {});
            break;
        case DragBackEffect::ScaleDestroy:
            lockUntil(engine::scaleTo(dragTarget, 0, backDuring), [this] { engine::destroy(dragTarget); });
            break;
        case DragBackEffect::FadeOutDestroy:
            // The fade works on a CanvasGroup, which a target without one receives here.
            lockUntil(engine::alphaTo(dragTarget->getOrAdd<engine::CanvasGroup>(), 0, backDuring),
                      [this] { engine::destroy(dragTarget); });
            break;
        // This does not pass through lockUntil, so OnTweenBackAction is not raised, just as with
        // the immediate ways.
        case DragBackEffect::Destroy: engine::destroy(dragTarget); break;
    }
}

/// Nobody can take it again before it is back; what is destroyed at the end stays locked.
void SpriteDrag::lockUntil(engine::Tween way, Callback end) {
    setEnabled(false);
    m_canDrag = false;
    way.ease(tweenEase).owner(this).onComplete([this, end = std::move(end)] {
        // Must come before the test, since it may destroy the target, and that decides whether the
        // lock is lifted.
        end();
        if (!dragTarget->isDestroying()) {
            setEnabled(true);
            m_canDrag = true;
        }
        OnTweenBackAction(*this);
    });
}

SpriteDrag::Place SpriteDrag::place() const {
    return {dragTarget->position(), dragTarget->localScale(), dragTarget->localRotation()};
}

engine::Vec3 SpriteDrag::pointer() const {
    return rayCastCamera->screenToWorld(engine::input().position(), dragTarget->position().z);
}

SpriteDrag::Colliders SpriteDrag::below() const {
    const engine::Vec3 at = triggerPos ? triggerPos->position() : dragTarget->position();
    switch (triggerType) {
        case TriggerType::Point: return engine::collidersAlong(at.xy(), {}, dropRayCastMask);
        case TriggerType::Circle: return engine::collidersInCircle(at.xy(), triggerRadius, dropRayCastMask);
        case TriggerType::Range: {
            const engine::Quat turn = triggerPos ? triggerPos->rotation() : dragTarget->rotation();
            // The rectangle is described by position and size alone, so a turned corner supplies
            // its half sizes. With a range of (2, 1) and a quarter turn, the corner (2, -1)
            // becomes (1, 2), and the area is 2 wide and 4 high.
            const engine::Vec2 corner = (turn * engine::Vec3(triggerRange.x, -triggerRange.y)).xy();
            const engine::Vec2 half(std::abs(corner.x), std::abs(corner.y));
            return engine::collidersInRect({at.x - half.x, at.y - half.y, 2 * half.x, 2 * half.y}, dropRayCastMask);
        }
    }
    return {};
}

void SpriteDrag::tellBelow(const std::string& message, const Colliders& found) {
    for (const auto& collider : found) {
        // The carried thing's own collider may be among those found. Skipping it before the break
        // means it does not use up the single message that dropIgnoreBottom allows.
        if (!collider || collider->object() == object()) continue;
        collider->object()->send(message, dragTarget);
        if (dropIgnoreBottom) break;
    }
    // Sent once, with the full list, however many of the others were told.
    object()->send(message, found);
}

void SpriteDrag::sortAs(const std::string& layer, int orderChange) {
    for (const auto& picture : dragTarget->getAllInChildren<engine::SpriteRenderer>(true)) {
        picture->setSortingLayer(layer);
        // The order is shifted, not set, so the pictures keep their order among themselves: 1 and
        // 3 with a change of 10 become 11 and 13, and a shift of -10 restores them.
        picture->setSortingOrder(picture->sortingOrder() + orderChange);
    }
}

// Has to pair with one earlier change of sorting, as each call lowers the orders again.
void SpriteDrag::putBack() { sortAs(ownLayer_, -dragChangeOrder); }

}
