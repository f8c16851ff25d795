#include "game/retention/dailybonus/daily_bonus_controller.h"

#include "game/state/save/player_prefs_ex.h"

namespace zr {

void DailyBonusController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    PlayerPrefsEx::SetInt("DailyBonusFirstEnter", 0);
}

}
