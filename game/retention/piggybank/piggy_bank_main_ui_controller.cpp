#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"

#include "game/state/events/event_dispatcher.h"

namespace zr {

void PiggyBankMainUIController::OnHideComplete() {
    if (isClose) dispatch(ISLAND_CHECK_NEXT);
}

}
