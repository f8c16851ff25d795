/*
 * Drives a run of automatic play from events. start() subscribes the handlers and starts
 * AutoplayMan, and a handler that answers does so through afterPause(), which drops the answer if
 * the run has ended meanwhile. Entering the map leads to enterLevel(), which prepares the world,
 * requests the level and loads its scene. The result popup leads to onLevelProcceedEntered(),
 * which ends the run. bStarted guards both ends, so a repeated start or stop changes nothing.
 */
#include "game/devtools/autoplay/autoplay_levels_man.h"

#include "game/config/config.h"
#include "game/config/level_config.h"
#include "game/devtools/autoplay/autoplay_man.h"
#include "game/foundation/object_pool.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/upgrade_man.h"
#include "game/retention/energy/popup_power.h"
#include "game/shell/loading_scene.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

Subscriptions AutoplayLevelsMan::listeners() {
    return {on<AUTOPLAY_ISLAND_ENTERED>(this, &AutoplayLevelsMan::onMapChooserEntered),
            on<AUTOPLAY_LEVEL_CHOOSER_ENTERED>(this, &AutoplayLevelsMan::onLevelChooserEntered),
            on<AUTOPLAY_LEVEL_BEGIN_ENTERED>(this, &AutoplayLevelsMan::onLevelBeginEntered),
            on<AUTOPLAY_LEVEL_PROCCEED_ENTERED>(this, &AutoplayLevelsMan::onLevelProcceedEntered),
            on<AUTOPLAY_BUY_MORE_ENTERED>(this, &AutoplayLevelsMan::onAutoplayBuyMoreEntered),
            on<AUTOPLAY_NEW_FOOD_GUIDE_PAUSED>(this, &AutoplayLevelsMan::onAutoplayNewFoodGuidePaused),
            on<AUTOPLAY_UPGRADE_ENTERED>(this, &AutoplayLevelsMan::onAutoplayUpgradeEntered),
            on<AUTOPLAY_GOTO_ENTERED>(this, &AutoplayLevelsMan::onAutoplayLikeUsEntered),
            on<AUTOPLAY_LEVELUP_ENTERED>(this, &AutoplayLevelsMan::onAutoplayLevelUpEntered),
            on<AUTOPLAY_SCORE_SETTLED>(this, &AutoplayLevelsMan::onAutoplayScoreSettled)};
}

// The flag, GameMan and the upgrade map are set up before start(), because the handlers begin to
// answer from there. playLevel() passes the same level twice, so its range is that one level, with
// one win loop and one fail loop.
void AutoplayLevelsMan::playLevels(const LevelConfig& first, const LevelConfig& last) {
    if (Config::isRelease()) return;
    GameMan::getInstance()->start();
    *test::bAutoPlayLevels = true;
    GameMan::getInstance()->setRobot2Open(true);
    UpgradeMan::getInstance()->mapDataConfig = first.getMapDataConfig();
    start(Util::toId(first.levelId), Util::toId(last.levelId), 1, 1);
}

void AutoplayLevelsMan::start(int firstLevelId, int lastLevelId, int winLoops, int failLoops) {
    // A second start during a run is ignored, so the listeners are not subscribed twice and the
    // loop counters keep their values.
    if (bStarted || Config::isRelease()) return;
    currentLevel = startLevelId = firstLevelId;
    endLevelId = lastLevelId;
    winLoopLeft = winLoop = winLoops;
    failLoopLeft = failLoop = failLoops;
    bStarted = true;
    GlobalConfig::getInstance()->guideFlag = 0;
    subscribe(listeners());
    // With no level running, the run begins as if the map had just been entered. With a level
    // running there is nothing to enter, and the run waits for the next event.
    if (!GameMan::getInstance()->fsm) onMapChooserEntered();
    AutoplayMan::getInstance()->start();
    *test::bAutoPlay = true;
}

void AutoplayLevelsMan::stop() {
    // The exchange clears the flag first, so steps still waiting in afterPause() find the run
    // over, and a second stop() returns here without unsubscribing again.
    if (!std::exchange(bStarted, false)) return;
    unsubscribe(listeners());
    AutoplayMan::getInstance()->stop();
    *test::bAutoPlay = false;
}

void AutoplayLevelsMan::updateLevelInfo(int firstLevelId, int lastLevelId) {
    if (!bStarted) return;
    startLevelId = firstLevelId;
    endLevelId = lastLevelId;
}

// Answers

void AutoplayLevelsMan::afterPause(Callback step) {
    // DelayCall takes seconds: the default 2000 becomes 2.0. The Ref and bStarted are checked
    // after the wait, since the object may be gone or the run stopped by then.
    GameUtil::DelayCall(float(timeoutPeriod) / 1000, [self = Ref(this), step = std::move(step)] {
        if (self && self->bStarted) step();
    });
}

void AutoplayLevelsMan::onMapChooserEntered() {
    // The level id is copied now, so a change of currentLevel during the pause does not alter
    // which level is entered.
    afterPause([this, levelId = currentLevel] { enterLevel(levelId); });
}

void AutoplayLevelsMan::enterLevel(int levelId) {
    const auto world = IslandMan::getInstance();
    const auto level = world->getLevelConfig(levelId);
    // A run that starts while the map arrives is asked twice: by its start, and by the map.
    if (!level || GameMan::getInstance()->fsm) return;
    // The map id is the level id without its last three digits: 5011 / 1000 gives map 5.
    world->setCurrentMap(engine::toText(levelId / 1000));
    world->setCurrentLevelConfig(level);
    GameWorld::getInstance()->moveTo(level);
    GameMan::getInstance()->requestStartLevel(engine::toText(levelId));
    winLoopLeft = winLoop;
    failLoopLeft = failLoop;
    // The level is already requested when this check is made. Without energy the refill popup
    // comes up and the scene stays as it is.
    if (GameDataManager::GetCoinNumber(CoinType::Power) < 1) {
        if (const auto refill = PopupWindow::PopupWindowFactory::Create<PopupPower>()) refill->Show();
        return;
    }
    RQObjectPool::ObjectPoolManager::getInstance()->Clear();
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P001));
}

/// The popup with the result stays open for the tester.
void AutoplayLevelsMan::onLevelProcceedEntered() {
    *test::bAutoPlayLevels = false;
    // Ending the run before GameMan stops makes pending answers lapse, so none of them acts on a
    // game that is shutting down.
    stop();
    GameMan::getInstance()->stop();
    GameMan::getInstance()->setRobot2Open(false);
}

}
