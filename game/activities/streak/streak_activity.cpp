/*
 * Runs an activity of consecutive wins, from unlocking to marking a level and saving the progress
 * under its instance. Refreshing clears the mark and searches again if the activity is open and
 * wants a level. That happens on unlocking, on a new round, after a win, and when isOpen notices
 * that its answer changed. Starting the marked level sets playing and winning it clears the flag
 * again, so a loaded record that still has it set stands for a level that was never finished.
 */
#include "game/activities/streak/streak_activity.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/level/states/game_fsm.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

void StreakActivity::onInit() {
    _hasEntranceControllerClicked = _hasAllActivitiesReady = true;
    subscribe({on<ROUND_REFRESHED>(this, &StreakActivity::onRoundRefreshed)});
}

// The saved record

void StreakActivity::onStorageDataReady() {
    if (const ActivityDataJson* record = findSavedRecord()) unmarshal(*record);
    if (playing == 1) onLevelLeftUnfinished();  // only the main page restores, so no level is running
}

void StreakActivity::unmarshal(const ActivityDataJson& record) {
    unlock = record.unlock;
    passed = record.passed;
    playing = record.playing;
    UIOpened = record.UIOpened;
}

ActivityDataJson StreakActivity::marshal() const {
    ActivityDataJson record;
    record.unlock = unlock;
    record.passed = passed;
    record.playing = playing;
    record.UIOpened = UIOpened;
    return record;
}

void StreakActivity::flushStorage() {
    // The end report has removed the record, and the next event of this name must not inherit a new one.
    const int reportedEnd = PlayerPrefsEx::GetInt(engine::concat("actEnd", _activityId));
    // Both conditions must hold. With a reported end of 1000, a finished window that ended at 1000
    // is not written again, while one ending at 2000 still is.
    if (getLeftTime() <= 0 && reportedEnd >= _endTimeInUTCSeconds) return;
    storage().setActivityData(_instanceId, marshal());
    PlayerPrefsEx::Save();  // a process that is killed must not take a started level or an opened box with it
}

void StreakActivity::setUIOpened() {
    UIOpened = true;
    flushStorage();
}

// Opening

bool StreakActivity::isOpen() {
    // refreshLevel calls back into this method. The exchange below stores the new answer before
    // that, so the nested call sees no change and the recursion ends.
    const bool open = unlock != 0 && ActivityBase::isOpen();
    // Nothing announces that a window opens or ends: whoever asks first finds out.
    if (std::exchange(isOpening, open) != open && unlock != 0) refreshLevel();
    return open;
}

void StreakActivity::tryToUnlock(const std::string&) {
    if (unlock != 0 || isStashed() || !canUnlock()) return;
    unlock = 1;
    flushStorage();
    refreshLevel();
}

void StreakActivity::onRoundRefreshed() {
    // Taken before the attempt, so the notice is queued only in the round refresh that unlocks the
    // activity, not in later ones.
    const bool wasLocked = unlock == 0;
    tryToUnlock("");
    if (wasLocked && unlock != 0)
        RoundsMan::getInstance()->setAfterUnlock([self = Ref(this)](Callback goOn) {
            // This runs later, when the activity may be gone or closed. One of the branches must
            // pass goOn along or call it, or whatever waits behind it would never continue.
            if (self && self->isOpen()) {
                InputManager::SetTouchEnable(true);
                self->popupNotice(std::move(goOn));
            } else if (goOn) {
                goOn();
            }
        });
    refreshLevel();
}

void StreakActivity::onAllActivitiesReady() {
    if (isOpen()) refreshLevel();
}

// The marked level

void StreakActivity::refreshLevel() {
    // Cleared first, so that a closed activity or a search without result leaves no old mark
    // behind.
    nextLevel = nextLevelIsland = recommendState = 0;
    if (isOpen() && wantsLevel()) findLevel();
    // Sent whether or not a level was found, so listeners also learn that a mark has gone.
    dispatch<SKINNED_LEVEL_ENTRANCE_REFRESHED>();
}

std::shared_ptr<LevelConfig> StreakActivity::findLevel() {
    // Only this field is reset here. A direct call that finds nothing leaves the earlier mark
    // standing, which refreshLevel avoids by clearing it beforehand.
    recommendState = 0;
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    if (!round) return nullptr;
    ConfigMan::getInstance()->loadIslandLevelConfigsByIslands({round->islandId});
    const auto map = ConfigMan::getInstance()->loadMapDataConfig(round->mapId);
    if (!map) return nullptr;
    const auto found = IslandMan::getInstance()->getRecommendedResult(
        *map, {.ignoreOptionalLevel = ignoresOptionalLevels_, .showChefChallenge = showsChefChallenge_});
    if (!found.level) return nullptr;
    nextLevel = Util::toId(found.level->levelId);
    nextLevelIsland = Util::toId(round->islandId);
    recommendState = 1;
    return found.level;
}

void StreakActivity::showRecommendation() const {
    const auto page = MainScene::current();
    const auto map =
        ConfigMan::getInstance()->getMapDataConfig(RoundsMan::getInstance()->getCurrentRoundConfig()->mapId);
    if (page && page->islandItem && map) page->islandItem->tryShowRecommendResult(*map, false);
}

bool StreakActivity::isActivityLevelEx(const std::string& levelId) const {
    // Zero stands for no mark, so an id that converts to 0 must not count as a match.
    return nextLevel != 0 && Util::toId(levelId) == nextLevel;
}

bool StreakActivity::isPassedActivityLevel(const std::string& levelId) const {
    return success && passedLevel != 0 && Util::toId(levelId) == passedLevel;
}

bool StreakActivity::needExitConfirm(const std::string& levelId, bool) {
    // Without a win there is no streak to lose and no question; from the first win on there is.
    return isActivityLevelEx(levelId) && passed > 0;
}

bool StreakActivity::startLevel(const std::shared_ptr<GameFSM>& fsm) {
    // Cleared for whatever level begins, marked or not, so an earlier win is not credited to it.
    success = false;
    const auto level = fsm && fsm->config ? fsm->getLevelConfig() : nullptr;
    if (!level || !isActivityLevelEx(level->levelId)) return false;
    playing = 1;
    return true;
}

void StreakActivity::winLevel() {
    success = true;
    // Must be copied before refreshLevel below moves the mark to another level.
    passedLevel = nextLevel;
    playing = 0;
    // playing has to be 0 by now, or the next load would treat the won level as unfinished. The
    // win itself is not counted here, so passed must be raised before the call to be saved with
    // it.
    flushStorage();
    refreshLevel();
}

}
