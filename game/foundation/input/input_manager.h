#pragma once
#include "engine/ui/pointer.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/once.h"
#include "game/foundation/singletons.h"
#include "game/prelude.h"

namespace engine {
class Camera;
class Collider2D;
}

namespace zr {
class MouseEffect;

/// Taps on things in the world that lie under no canvas: begin, moves, end, and click, told to the
/// `CustomEventTriggerListener` of the collider that was pressed. A tap on nothing sparkles.
class InputManager : public ZRMonoSingleton<InputManager, endsWithSave(30)> {
public:
    /// Off: neither world nor canvases hear any pointer. For flows that nothing may interrupt; who switches it off is
    /// the one who switches it on again.
    static void SetTouchEnable(bool isEnable);
    static bool GetTouchEnable();

    /// The collider under a screen point: the topmost that somebody listens on, else the topmost.
    static bool TryRayCastCollider(engine::Vec3 screen, Ref<engine::Collider2D>& collider);

    bool CheckMouseOnUI();  ///< from the press to the release that began over a canvas

protected:
    void Initialize() override {}
    void onFrame() override;

private:
    void press();
    void move();
    void release();
    void click();  // on nothing

    Ref<engine::Camera> camera;
    Ref<engine::EventSystem> mEventSystem;
    Ref<engine::Collider2D> _mCollider;
    engine::PointerEvent _mPointerEventData;
    engine::Vec3 _mBeginPos, _mLastPos;
    float _mDistanceForClick = 0.5f;  // world units
    Ref<CustomEventTriggerListener> _CustomEventTriggerListener;
    Ref<MouseEffect> mouseEffect;
    bool isOnGUGI = false;
};

/// Touch is off until the answer is given or its last copy is lost. For an operation that ends by itself: it keeps a
/// copy in its last callback.
Once<> touchOff(engine::Component* page);
inline void touchOn() { InputManager::SetTouchEnable(true); }  ///< as a callback

/// Tells `CustomMultiTouchEventTriggerListener`s where each finger goes down. A finger on a canvas ends the frame's
/// look.
class InputMultiTouchManager : public ZRMonoSingleton<InputMultiTouchManager, endsWithSave(31)> {
public:
    static bool TryRayCastCollider(engine::Vec3 screen, Ref<engine::Collider2D>& collider);

protected:
    void Initialize() override {}
    void onFrame() override;

private:
    Ref<engine::Camera> camera;
    Ref<engine::EventSystem> mEventSystem;
    Ref<CustomMultiTouchEventTriggerListener> _CustomEventTriggerListener;
};

}
