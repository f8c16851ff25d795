#include "game/retention/piggybank/piggy_bank_entrance_controller.h"

namespace zr {

// TODO: show the time that is left, and end with the bank.
void PiggyBankEntranceController::updateTime() {}

// TODO: fly gems from the level's slot and count the label up.
void PiggyBankEntranceController::updateGemsAnimated() {}

}
