#pragma once
#include "game/prelude.h"

namespace zr {

/// On a skeleton or another renderer inside a popup: keeps it just above the canvas that it stands on, whatever order
/// the popup gets, and fades it with the popup.
class CanvasFigure : public engine::Component {
protected:
    void onEnable() override { follow(); }  // or it would show for a frame behind the popup's shade
    void onLateFrame() override { follow(); }

private:
    void follow();
};

}
