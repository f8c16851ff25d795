#include "game/worldmap/arrival/next_step.h"

#include "game/foundation/input/input_manager.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

NextStep::NextStep(engine::Component* island)
    : island_(island), once_(island, [alive = island_](const engine::Any& argument) {
          if (alive) dispatch<ISLAND_CHECK_NEXT>(argument);
      }) {}

void NextStep::after(engine::Seconds wait) const {
    engine::delay(wait, island_, [once = once_] { once({}); });
}

void NextStep::end() const {
    drop();
    dispatch<ISLAND_CHECK_KILL>();
}

void NextStep::leaveToPopup() const {
    drop();
    InputManager::SetTouchEnable(true);
}

}
