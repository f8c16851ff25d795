#pragma once
#include "game/activities/milestone/rollback_progress_controller.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class ActivityTagFinishController;

/// How a level of a milestone ended, and where that leaves the player in its group.
class RollbackResultPopup : public PopupWindow::PopupWindowBase {
public:
    Ref<RollbackProgressController> _progress_node;
    ObjectRef _btn_continue, _btn_map;
    Ref<engine::Text> _button_label, _title;
    FIELDS_OF(PopupWindowBase, _progress_node, _btn_continue, _btn_map, _button_label, _title)

    virtual void onClose();  ///< back to the island
    void EscapeEvent() override { engine::click(_btn_continue); }

protected:
    void onAwake() override;
    void prepare(const std::shared_ptr<LevelConfig>& level, const std::shared_ptr<GameFSM>& endedLevel);
    void recordLastLevel(bool success) const;

    /// Finished, with the level's place as `from`. Empty when no milestone activity holds the level.
    std::optional<RollbackProgressController::Progress> progress_;
    std::shared_ptr<LevelConfig> levelConfig;
    std::weak_ptr<GameFSM> fsm;
};

class RollbackLevelFailController : public RollbackResultPopup {
public:
    /// Without a result the level was given up.
    void createFromCCB(bool result, const std::shared_ptr<LevelConfig>& level,
                       const std::shared_ptr<GameFSM>& endedLevel);
    void onClose() override;
    void onClickMap() { onClose(); }
    void OnBeginShow() override;
    void OnBeginHide() override;

private:
    bool abort = false;
};

class RollbackLevelWinController : public RollbackResultPopup {
public:
    Ref<ActivityTagFinishController> ndCommonCollection;
    void fields(engine::Fields& f) override;

    void createAndPopup(const std::shared_ptr<IActivity>& activity, const std::shared_ptr<LevelConfig>& level,
                        const std::shared_ptr<GameFSM>& endedLevel, bool abort, std::function<void(bool)> funClosed,
                        Callback Goon) override;
    void showTag();
    void onClickContinue() { onClose(); }
    void OnBeginShow() override;
    void OnBeginHide() override;
};

}
