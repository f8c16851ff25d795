/*
 * Fills the streak's main popup on the first frame, then refreshes the time left on each update
 * and closes once showTimeLeft returns true. The close button, the play button and the timer all
 * go through close, which runs the caller's step, then the stored close callback, and hides last.
 */
#include "game/activities/boostswin/boosts_win_main_controller.h"

#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/boostswin/boosts_win_items.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

void BoostsWinMainController::onFirstFrame() {
    StreakPopup::onFirstFrame();
    // Stays null when there is no streak, which is why play and update test it.
    _activity = BoostsWinActivity::find();
    if (!_activity) return;
    _initUI();
    onUIOpened();
}

void BoostsWinMainController::_initUI() {
    // Only the first stage is searched for in depth. The others are looked up directly under its
    // parent, since a deep search for ccbItem_2 could end at a boost icon inside stage 1.
    const ObjectRef first = object()->findDeep("ccbItem_1");  // the icons inside the stages have the same names
    for (int i = 1; i <= BoostsWinActivity::STAGE_NUM; ++i) {
        if (const ObjectRef label = object()->findDeep(engine::concat("lblStep", i)))
            label->get<engine::Text>()->setText(engine::toText(_activity->getStepNeedNum(i)));
        if (const ObjectRef item = first ? first->parent()->find(engine::concat("ccbItem_", i)) : nullptr)
            item->get<BoostsWinMainItemController>()->setData(i, _activity->getStepBoosts(i),
                                                              _activity->getStepBoostsTime(i));
    }
    showProgress(_activity->passed, _activity->stage);
}

void BoostsWinMainController::showProgress(int passed, int stage) {
    lblCurrent->setText(engine::toText(passed));
    for (int i = 1; i <= BoostsWinActivity::STAGE_NUM; ++i) {
        // Each bar covers only its own stage's span. If the stages need 3 and 6 wins, 4 wins at
        // stage 1 fill the first bar and give the second (4 - 3) / (6 - 3), a third. Neighbouring
        // stages must need different numbers, as their gap is the divisor.
        const int from = i > 1 ? _activity->getStepNeedNum(i - 1) : 0, to = _activity->getStepNeedNum(i);
        if (const ObjectRef bar = object()->findDeep(engine::concat("progressTimer", i)))
            bar->get<engine::Image>()->setFillAmount(stage == i ? 1 : float(passed - from) / float(to - from));
    }
}

/// The help opens by itself once for the player, not once for each event.
void BoostsWinMainController::onUIOpened() {
    constexpr const char* kHelpShown = "boosts_win_help";
    const auto noteHelp = [] { StorageController::getInstance()->setItem(kHelpShown, "1"); };
    // An event that was opened before skips the help but still writes the mark, so a later event
    // does not open it either.
    if (_activity->isUIOpened()) return noteHelp();
    if (StorageController::getInstance()->getItem(kHelpShown, "0") == "0") onClickInfo(noteHelp);
    _activity->setUIOpened();
}

void BoostsWinMainController::onClickInfo(const Callback& infoCallBack) {
    showHelp();
    if (infoCallBack) infoCallBack();
}

void BoostsWinMainController::onClickPlay() {
    close([this] {
        if (_activity) _activity->play();
    });
}

void BoostsWinMainController::close(const Callback& cb) {
    if (cb) cb();
    // Emptying the field before the call keeps the callback from running twice if it leads back
    // here.
    if (const auto tell = std::exchange(closeCallback, nullptr)) tell();
    Hide();
}

void BoostsWinMainController::update() {
    if (_activity && showTimeLeft(_activity->getLeftTime())) close({});
}

void BoostsWinMainItemController::onFirstFrame() {
    GameUtil::AddClickEvent(object(), [this](auto&, auto&) { onClick(); });
}

// The stage number is not used. The seconds are kept for the tip that a tap opens.
void BoostsWinMainItemController::setData(int, const std::vector<std::string>& boosts, int boostTime) {
    _boostTime = boostTime;
    lblTime->setText(boostSecondsText(boostTime));
    BoostsWinBoostItemController::fill(object(), "ccbItem_", 1, boosts);
}

void BoostsWinMainItemController::onClick() {
    const ObjectRef tip = GameUtil::InstantiateDump("BoostsWinActivity/Prefabs/BoostsWinTips.prefab", ndTip);
    _parentController->showTip(tip);
    if (!tip) return;
    // Only the bare number replaces {1}, so the unit has to come from the localized text, unlike
    // in lblTime.
    tip->get<BoxDescriptionController>()->Init2(
        engine::replaceAll(GameUtil::GetLocalText("UI_teaparty_bubble_text"), "{1}", engine::toText(_boostTime)));
}

}
