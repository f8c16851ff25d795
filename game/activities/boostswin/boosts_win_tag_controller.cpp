/*
 * Drives the progress tag on a level's popup. Init picks the level test by the kind of popup and
 * draws the bar at rest; after a win that is the count before it, until showEffect animates to the
 * current one. showingStage keeps the stage last drawn, which tells showProgress when a win has
 * climbed one.
 */
#include "game/activities/boostswin/boosts_win_tag_controller.h"

#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/boostswin/boosts_win_items.h"
#include "game/foundation/input/touch_binding.h"
#include "game/shell/p_base.h"

namespace zr {

void BoostsWinTagController::fields(engine::Fields& f) {
    Component::fields(f);
    f("spProgress", spProgress)("lbProgress", lbProgress)("ndItem", ndItem);
}

void BoostsWinTagController::onFirstFrame() {
    GameUtil::AddClickEvent(object(), [this](auto&, auto&) { onClick(); });
}

void BoostsWinTagController::Init(int level, int uiType) {
    levelId = level;
    UIType = uiType;
    _initUI();
}

void BoostsWinTagController::_initUI() {
    activity = BoostsWinActivity::find();
    const std::string level = engine::toText(levelId);
    shouldShow = activity && activity->isOpen() &&
                 (UIType == kAfterWin ? activity->isPassedActivityLevel(level) : activity->isActivityLevelEx(level));
    object()->setActive(shouldShow);
    if (!shouldShow) return;
    ndItem->initUI();
    showProgress(UIType == kAfterWin ? activity->levelStartProgress : activity->passed, false);
}

void BoostsWinTagController::showEffect() {
    if (shouldShow && UIType == kAfterWin) showProgress(activity->passed, true);
}

void BoostsWinTagController::showProgress(int progress, bool needAnim) {
    // Both values follow from the progress to be drawn, not from the streak's present stage, so
    // the count before a win appears against its own target.
    const int total = activity->getNextStageNeedNumWithProgress(progress), stage = activity->getProgressStage(progress);
    if (!needAnim) return setProgress(progress, total, stage, false);
    // When a stage is climbed the bar first runs to its end, and setProgress then drops it to its
    // share of the next target. If the stages need 3 and 6 wins, going from 2 to 3 fills the bar,
    // then shows 3/6 at half.
    engine::fillTo(spProgress, showingStage < stage ? 1 : float(progress) / float(total), 0.3)
        .owner(this)
        .onComplete([=, this] { setProgress(progress, total, stage, true); });
}

void BoostsWinTagController::setProgress(int progress, int total, int stage, bool needAnim) {
    spProgress->setFillAmount(float(progress) / float(total));
    lbProgress->setText(engine::concat(progress, "/", total));
    showingStage = stage;
    ndItem->showStage(stage, needAnim, false);
}

void BoostsWinTagController::onClick() {
    // A tap works only before a level and on the main page; nothing has to follow the notice,
    // hence the empty callback.
    if (activity && UIType == kBeforeLevel && PBase::isMainPage()) activity->popupNotice({});
}

}
