#pragma once
#include "game/activities/milestone/rollback_progress_controller.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Warns a player who is about to give a level up that its milestone will start again. A boost keeps the progress.
class RollbackExitConfirmController : public PopupWindow::PopupWindowBase {
public:
    ObjectRef ndPay, ndComboVideo, ndWatch, btnWathVideo;
    Ref<RollbackProgressController> _progress_node;
    Ref<engine::Text> _faiil_confirm_content;
    FIELDS_OF(PopupWindowBase, ndPay, ndComboVideo, ndWatch, _progress_node, btnWathVideo, _faiil_confirm_content)

    /// `funClosed` hears whether the player plays on. When there is a `Goon`, that hears of playing on in its place.
    void createAndPopup(const std::shared_ptr<IActivity>& activity, const std::shared_ptr<LevelConfig>& level,
                        const std::shared_ptr<GameFSM>& runningLevel, bool isAbort, std::function<void(bool)> funClosed,
                        Callback Goon) override;
    /// With no progress to lose, the level is left without a question.
    void Show(const std::string& sortingLayerName = "", bool withani = true,
              const std::string& soundEvent = "") override;
    void OnBeginShow() override;
    void OnHideComplete() override;
    void EscapeEvent() override { onClickOk(); }

    void onClickOk();  ///< plays on
    void onClose();    ///< gives up
    void onClickReplay();
    void onClickReplay2() { onClickReplay(); }
    void onWatchVideo();
    void onClickCombo() { _isPlaying = false; }
    void onClickContinue();

protected:
    void onAwake() override;

private:
    void onVideoChecked();
    void answer();

    std::optional<RollbackProgressController::Progress> progress_;  ///< empty: nothing to lose
    std::shared_ptr<LevelConfig> levelConfig;
    std::weak_ptr<GameFSM> fsm;
    std::function<void(bool)> closeCallback;
    Callback goOn_;
    bool abort = false, keepPlaying = false, _isPlaying = false, keepsProgress_ = false;
};

}
