#pragma once
#include "game/activities/milestone/rollback_progress_controller.h"
#include "game/levelentry/begin/base_level_begin_controller.h"

namespace zr {

enum class GuiderStep;

/// The popup before a level of a milestone.
class RollbackLevelBeginController : public BaseLevelBeginController {
public:
    Ref<RollbackProgressController> rollback_progress_node;
    ObjectRef ndComboVideo;
    FIELDS_OF(BaseLevelBeginController, rollback_progress_node, ndComboVideo)

    void initWithLevelConfig(const std::shared_ptr<LevelConfig>& level, int index,
                             const std::shared_ptr<MapDataConfig>& map, bool restart = false,
                             std::function<void(bool)> onRestartAnswer = {},
                             const std::shared_ptr<GameFSM>& runningLevel = {}) override;
    void startGuider();  ///< explains the combo targets of the trucks' first levels
    void onClickCombo() { _isPlaying = true; }
    void onClickContinue();

protected:
    void onAwake() override;

private:
    void checkGuide(const std::string& guidedLevel, GuiderStep step, int tutorialId);

    bool hasGuide = false, _isPlaying = false;
};

}
