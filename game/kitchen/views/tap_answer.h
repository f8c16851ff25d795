#pragma once
#include "engine/motion/tween.h"
#include "game/prelude.h"

namespace zr {

constexpr float kSqueezeStep = 0.1f;

/// Makes a tapped object a little larger and back again, in place of the squeeze that still runs.
void squeeze(const ObjectRef& object, engine::Tween& running);

/// On what has no work to do, such as a guest or the bin: a tap gets a little squeeze and a soft knock all the same.
class TapAnswer : public engine::Component {
public:
    ObjectRef squeezed;  ///< this object when the template names none
    FIELDS_OF(engine::Component, squeezed)

protected:
    void onAwake() override;

private:
    void answer();

    engine::Tween squeeze_;
};

}
