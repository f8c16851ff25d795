#pragma once
#include "engine/draw/camera.h"
#include "game/prelude.h"

namespace zr {

/// Tells the things of the world what the finger does to them, by the messages "OnDown", "OnMove", "OnUp", "OnClick"
/// and "OnClickNone", each with a `TouchEvent`.
class GameViewInputManager : public engine::Component {
public:
    struct TouchEvent {
        engine::Vec3 pressPosition, position, delta;  ///< in the world
        ObjectRef pressObject;                        ///< none: the press hit nothing
        ObjectRef pointerOnObject;                    ///< what lies under the finger now
    };
    bool isCheckOnUGUI = true;          ///< touches of the interface are not for the world
    int layerMask = -1;                 ///< of object layers
    Ref<engine::Camera> raycastCamera;  ///< none: the main camera
    ObjectRef messageReceiver;          ///< gets all messages in place of the things that are touched
    float clickDelta = 0.5f;            ///< a longer press is no click
    FIELDS_OF(engine::Component, isCheckOnUGUI, layerMask, raycastCamera, messageReceiver, clickDelta)

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void press();
    void move();
    void release();
    engine::Vec3 pointer() const;
    ObjectRef objectAt(engine::Vec3 world) const;
    void tell(std::string_view message) const;

    TouchEvent touch_;
    double pressTime_ = 0;  // real seconds
    bool isDown_ = false;
};

}
