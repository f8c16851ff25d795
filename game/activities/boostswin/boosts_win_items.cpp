/*
 * Draws the boost icons, seconds and stage rows that the streak's popups share, by looking up
 * children whose names end in a number. The icon and row loops stop at the first missing number,
 * so the layout decides how many there are and its numbering must have no gaps.
 */
#include "game/activities/boostswin/boosts_win_items.h"

#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/rewards_man.h"

namespace zr {

std::string boostSecondsText(int seconds) {
    return engine::concat(seconds, GameUtil::GetLocalText("UI_time_second_desc"));
}

void BoostsWinBoostItemController::setBoost(const std::string& boostType) {
    const auto reward = RewardsMan::getInstance()->getRewardCfg(boostType);
    // An id without a reward entry, or a picture that could not be set, hides the icon.
    object()->setActive(reward && GameUtil::SetDynImage(object(), reward->imagePath, reward->image));
}

void BoostsWinBoostItemController::fill(const ObjectRef& parent, const std::string& prefix, int first,
                                        const std::vector<std::string>& boosts) {
    // With first at 0 and two boosts, numbers 0 and 1 are filled and an icon numbered 2 is hidden.
    // Boosts beyond the last icon are not shown.
    for (size_t i = 0; const ObjectRef icon = parent->findDeep(engine::concat(prefix, first + int(i))); ++i) {
        if (i < boosts.size())
            icon->get<BoostsWinBoostItemController>()->setBoost(boosts[i]);
        else
            icon->setActive(false);
    }
}

void BoostsWinStageRows::fillRows(int firstIconNumber) {
    const auto streak = BoostsWinActivity::find();
    if (!streak) return;
    for (int stage = 1; stage <= BoostsWinActivity::STAGE_NUM; ++stage) {
        if (const ObjectRef time = object()->findDeep(engine::concat("lblTime_", stage)))
            time->get<engine::Text>()->setText(boostSecondsText(streak->getStepBoostsTime(stage)));
        BoostsWinBoostItemController::fill(object(), engine::concat("ccbBoost_", stage, "_"), firstIconNumber,
                                           streak->getStepBoosts(stage));
    }
}

// A number without a row, such as 0 before the first stage, leaves the rows all faint.
void BoostsWinStageRows::showStage(int stage) {
    for (int i = 1; const ObjectRef row = object()->find(engine::concat("stage_", i)); ++i)
        row->get<engine::CanvasGroup>()->alpha = i == stage ? 1 : 0.35f;
}

void BoostsWinTagItemController::showStage(int stage, bool, bool) {
    showingStage = stage;
    BoostsWinStageRows::showStage(stage);
}

}
