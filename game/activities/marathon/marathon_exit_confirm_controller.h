#pragma once
#include "game/activities/marathon/marathon_progress_controller.h"
#include "game/activities/streak/streak_exit_popup.h"

namespace zr {

/// In a level it warns that leaving loses the run. On the main page it tells that the run is lost.
class MarathonExitConfirmController : public StreakExitPopup {
public:
    Ref<MarathonNoticeProgressController> ccbProgress;
    Ref<engine::Text> GoOnText, tittleTip;
    ObjectRef GoOnButton, close, NPC, exitButton, GoOnPos, Bubble;
    FIELDS_OF(PopupWindowBase, ccbProgress, GoOnText, tittleTip, GoOnButton, close, NPC, exitButton, GoOnPos, Bubble)

protected:
    void onFirstFrame() override;

private:
    void leave();
    void goOn();
};

}
