#pragma once
#include "game/prelude.h"

namespace zr {

/// On the kitchen's bin: it shakes whenever a food is thrown away.
class TrashController : public engine::Component {
protected:
    void onAwake() override;

private:
    void shake();
};

}
