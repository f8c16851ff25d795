#include "game/activities/milestone/rollback_level_begin_controller.h"

#include "game/activities/trucks/truck_activities.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guider_step.h"

namespace zr {

void RollbackLevelBeginController::onAwake() {
    BaseLevelBeginController::onAwake();
    BindCloseButton("close");
    bind(object()->findDeep("continue"), [this] { onClickContinue(); });
    bind(ndComboVideo, [this] { onClickCombo(); });
}

void RollbackLevelBeginController::initWithLevelConfig(const std::shared_ptr<LevelConfig>& level, int index,
                                                       const std::shared_ptr<MapDataConfig>& map, bool restart,
                                                       std::function<void(bool)> onRestartAnswer,
                                                       const std::shared_ptr<GameFSM>& runningLevel) {
    BaseLevelBeginController::initWithLevelConfig(level, index, mapDataConfig ? mapDataConfig : map, restart,
                                                  std::move(onRestartAnswer), runningLevel);
    if (auto progress = RollbackProgressController::findProgress(*level)) {
        progress->is_finish = true;
        rollback_progress_node->setProgress(*progress);
    }
    ndComboVideo->setActive(hasComboVideo(*level) && Util::canPlayVideo("RollbackLevelBegin"));
}

void RollbackLevelBeginController::onClickContinue() {
    if (!_isPlaying) Hide();
}

void RollbackLevelBeginController::startGuider() {
    checkGuide("301011", GuiderStep::COMBO_GOAL_AT_FOOD_TRUCK, 205);
    checkGuide("300011", GuiderStep::COMBO_COUNT_GOAL_AT_FOOD_TRUCK, 302015);
}

void RollbackLevelBeginController::checkGuide(const std::string& guidedLevel, GuiderStep step, int tutorialId) {
    const auto guide = GuiderMan::getInstance();
    if (hasGuide || levelId != guidedLevel || guide->isFinished(step)) return;
    hasGuide = true;
    guide->showDark(false);
    guide->registerFTETouchCallback([] {
        const auto shown = GuiderMan::getInstance();
        shown->hideAll();
        shown->registerFTETouchCallback({});
    });
    guide->showGuide(nullptr, 1);
    guide->showTutorial(tutorialId, false);
    guide->saveStep(step);
}

}
