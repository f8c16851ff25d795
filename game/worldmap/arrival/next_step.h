#pragma once
#include "game/foundation/once.h"

namespace zr {

/// A step's right to move the arrival chain on. Copies share it, and it works once. When the last copy is lost unused,
/// with a popup that could not open or was destroyed, the chain moves on by itself. After the island's end it is silent,
/// so that it never moves the chain of the next visit.
class NextStep {
public:
    explicit NextStep(engine::Component* island);

    void operator()(const engine::Any& argument = {}) const { once_(argument); }
    void after(engine::Seconds wait) const;
    void drop() const { once_.drop(); }  ///< something else moves the chain on, or a lesson takes over
    void end() const;                    ///< nothing follows: what waits for a free map need not wait any longer

    /// Switches touch on and leaves the chain to a popup that sends `ISLAND_CHECK_NEXT` itself.
    void leaveToPopup() const;

private:
    Ref<engine::Component> island_;
    Once<engine::Any> once_;
};

}
