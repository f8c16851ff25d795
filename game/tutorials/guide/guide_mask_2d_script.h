#pragma once
#include "game/prelude.h"

namespace TAMSOR::Guidance {

/// The dark layer of a guide, with a hole over its target.
// TODO: a graphic that draws the layer and sorts taps into those on the hole and those beside it.
class GuideMask2DScript : public engine::Component {
public:
    bool clickThrough = true;  ///< taps on the hole reach what lies below
    FIELDS_OF(engine::Component, clickThrough)
};

}
