#pragma once
#include "game/activities/boostswin/boosts_win_items.h"
#include "game/activities/streak/streak_exit_popup.h"

namespace zr {

/// Shows the streak as it is, beside what would be left of it.
class BoostsWinExitConfirmController : public StreakExitPopup {
public:
    Ref<engine::Text> lblTitle, lblDesc, lblProgress1, lblProgress2;
    Ref<BoostsWinExitConfirmItemController> ccbItem_1, ccbItem_2;
    ObjectRef CloseBut, OkBut;
    FIELDS_OF(PopupWindowBase, lblTitle, lblDesc, lblProgress1, lblProgress2, ccbItem_1, ccbItem_2, CloseBut, OkBut)

protected:
    void onFirstFrame() override;

private:
    void _initUI();
    void onClickClose();
    void onClickOk();
};

}
