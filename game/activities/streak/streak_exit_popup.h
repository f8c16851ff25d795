#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Asks whether a streak is really to be given up. The level waits for the answer, so the back key does not close it.
class StreakExitPopup : public PopupWindow::PopupWindowBase {
public:
    /// `abort`: the player asked to leave, from the pause. Otherwise the level has failed, and true for `funClosed`
    /// brings its offer back.
    void createAndPopup(const std::shared_ptr<IActivity>&, const std::shared_ptr<LevelConfig>& levelConfig,
                        const std::shared_ptr<GameFSM>& fsm, bool abort, std::function<void(bool)> funClosed,
                        Callback GoOn) override;
    void EscapeEvent() override;

protected:
    void bindAnswer(const ObjectRef& button, Callback answer);  ///< only the first answer counts
    void answer(bool keepPlaying);
    void abortLevel();  ///< the popup stays until the page ends

    std::shared_ptr<LevelConfig> _levelConfig;
    std::shared_ptr<GameFSM> _fsm;
    bool _abort = false;
    Callback _GoOnCB;

private:
    std::function<void(bool)> closeCallback;
    bool isAnswered_ = false;
};

}
