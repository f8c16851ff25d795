/*
 * Keeps a streak of won levels that climbs through stages, each lending its own boosts.
 * `onLevelStart` notes the progress, `onLevelPassed` raises it and at most one stage with it, and
 * `resetProgress` takes a stage back after a loss. `stage` is saved beside the state of the base
 * class and selects the boosts in `getCurrentStepBoosts`. The stage getters read `baseConfig`, so
 * `loadLocalConfig` must have succeeded first.
 */
#include "game/activities/boostswin/boosts_win_activity.h"

#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_limited_time_props.h"
#include "game/activities/boostswin/boosts_win_main_controller.h"
#include "game/config/level_config.h"
#include "game/config/tables/activities.h"
#include "game/foundation/util/game_util.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

/// A boost is named by its number or by its name.
std::optional<BoostType> parseBoost(const std::string& token) {
    // A token that matches neither a name nor a number gives no boost, and `getCurrentStepBoosts`
    // skips it.
    for (const auto& [name, value] : engine::enumNames<BoostType>().items)
        if (token == name || token == engine::toText(value)) return BoostType(value);
    return std::nullopt;
}

}

std::shared_ptr<BoostsWinActivity> BoostsWinActivity::find() {
    return ActivityMan::getInstance()->getActivity<BoostsWinActivity>(ActivityId::BOOSTS_WIN);
}

bool BoostsWinActivity::loadLocalConfig(const ActivityDataJson&) {
    _needUnlock = ignoresOptionalLevels_ = true;
    baseConfig = BoostsWinConfigTemplateByte::Tem({engine::toText(_localId)});
    if (baseConfig) loadDesignRow(*baseConfig);
    // False without a design row for this variant; `baseConfig` is then null and the stage getters
    // must not be called.
    return baseConfig != nullptr;
}

// `findLevel` runs before `nextLevel` is read, and only if the base class allows unlocking.
bool BoostsWinActivity::canUnlock() { return StreakActivity::canUnlock() && findLevel() && nextLevel != 0; }

void BoostsWinActivity::unmarshal(const ActivityDataJson& record) {
    StreakActivity::unmarshal(record);
    // `marshal` must write what is read here, or the stage is lost between sessions.
    stage = record.stage;
}

ActivityDataJson BoostsWinActivity::marshal() const {
    ActivityDataJson record = StreakActivity::marshal();
    record.stage = stage;
    return record;
}

// Stages

int BoostsWinActivity::getStepNeedNum(int index) const {
    // Any index other than 1 or 2 gets the third milestone, unlike the boost getters below, which
    // return nothing outside 1 to 3.
    return index == 1 ? baseConfig->milestone1Num : index == 2 ? baseConfig->milestone2Num : baseConfig->milestone3Num;
}

std::vector<std::string> BoostsWinActivity::getStepBoosts(int index) const {
    switch (index) {
        case 1: return bracketList(baseConfig->milestone1BoostsId);
        case 2: return bracketList(baseConfig->milestone2BoostsId);
        case 3: return bracketList(baseConfig->milestone3BoostsId);
        default: return {};
    }
}

int BoostsWinActivity::getStepBoostsTime(int index) const {
    switch (index) {
        case 1: return baseConfig->milestone1BoostsTime;
        case 2: return baseConfig->milestone2BoostsTime;
        case 3: return baseConfig->milestone3BoostsTime;
        default: return 0;
    }
}

int BoostsWinActivity::getProgressStage(int progress) const {
    // Searches from the top down for the highest stage whose need is met. With needs of 1, 3 and
    // 5, a progress of 4 misses 5, meets 3 and gives stage 2; a progress of 0 gives stage 0.
    int reached = STAGE_NUM;
    while (reached > 0 && progress < getStepNeedNum(reached)) --reached;
    return reached;
}

std::vector<BoostType> BoostsWinActivity::getCurrentStepBoosts() const {
    std::vector<BoostType> boosts;
    // Stage 0 has no list, so nothing is lent before the first milestone.
    for (const std::string& token : getStepBoosts(stage))
        if (const auto boost = parseBoost(token)) boosts.push_back(*boost);
    return boosts;
}

// A level

void BoostsWinActivity::onLevelStart(const std::shared_ptr<GameFSM>& fsm) {
    if (!startLevel(fsm)) return;
    // Start and end are equal until the level is decided, so no gain shows before a win.
    levelStartProgress = levelEndProgress = passed;
    flushStorage();
}

void BoostsWinActivity::onLevelPassed(const LevelConfig& level, const LevelResult&) {
    if (!isActivityLevelEx(level.levelId)) return;
    // At the top stage the left test fails first, so `passed` stops growing too. Below it, with 2
    // passed and a need of 3, this win makes 3 and moves the stage up by one.
    if (stage < STAGE_NUM && ++passed >= getNextStageNeedNum()) ++stage;
    levelEndProgress = passed;
    winLevel();
}

void BoostsWinActivity::resetProgress() {
    // Works only while a level is being played. `playing` is cleared below, so a second call for
    // the same loss costs no further stage.
    if (playing != 1) return;
    // Computed while `stage` still holds the value from before the loss; keep it ahead of the
    // decrement.
    levelEndProgress = passed = getProgressAfterLoss();
    stage = std::max(stage - 1, 0);
    playing = 0;
    flushStorage();
    refreshLevel();
}

void BoostsWinActivity::showLevelEffect(Callback callback) {
    const bool lends = playing == 1 && !getCurrentStepBoosts().empty();
    if (const auto popup = lends ? PopupWindowFactory::Create<BoostsWinLimitedTimeProps>() : nullptr) {
        // The popup takes over the callback. In the other branch it runs at once, so the caller
        // goes on even if there is nothing to lend or no popup could be created.
        popup->init(1.5f, std::move(callback));
        popup->Show();
    } else if (callback) {
        callback();
    }
}

// The main page

void BoostsWinActivity::popupNotice(Callback closeCallback) {
    if (const auto popup = PopupWindowFactory::Create<BoostsWinMainController>(true)) {
        popup->createAndPopup(std::move(closeCallback));
        popup->Show();
    } else if (closeCallback) {
        // Without a popup nothing would ever report closing, so the callback runs here.
        closeCallback();
    }
}

void BoostsWinActivity::play() {
    // On the island of the next level the level is recommended; from elsewhere the player is taken
    // there, provided there is a next level.
    if (nextLevelIsland == IslandMan::getInstance()->getCurrentIslandID())
        recommend();
    else if (nextLevel != 0)
        switchIsland();
}

void BoostsWinActivity::recommend() {
    if (recommendState == 1) showRecommendation();
}

void BoostsWinActivity::switchIsland() {
    const std::string island = engine::toText(nextLevelIsland);
    const auto owner = ActivityMan::getInstance()->getActivityByIsland(island);
    // An island that belongs to an activity is entered only while that activity is open; one
    // without an owner always may be.
    if (!owner || owner->isOpen()) GameMan::getInstance()->startTargetIsland(island);
}

}
