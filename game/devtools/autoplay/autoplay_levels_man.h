#pragma once
#include "game/foundation/singletons.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

class LevelConfig;

/// The switches of the automatic play.
struct test {
    static inline engine::Static<bool> bAutoPlay;        ///< a run is going on
    static inline engine::Static<bool> bAutoPlayLevels;  ///< set before its start; all guides count as finished
};

/// Hands a level to the robots: enters it without a tap, and ends the run when its result is shown. It answers what
/// pages and popups announce, each after a pause in which a tester can follow.
class AutoplayLevelsMan : public Singleton<AutoplayLevelsMan> {
public:
    static Ref<AutoplayLevelsMan> getInstance() { return Instance(); }

    /// Both robots play this level once. Like `start`, it does nothing while the cheat switch is off.
    void playLevel(const LevelConfig& level) { playLevels(level, level); }
    void playLevels(const LevelConfig& first, const LevelConfig& last);  ///< the run ends with the result of `first`
    void start(int firstLevelId, int lastLevelId, int winLoops, int failLoops);
    void stop();
    void updateLevelInfo(int firstLevelId, int lastLevelId);  ///< another range for the run that is going on

    void onMapChooserEntered();
    void onLevelChooserEntered() { answer<AUTOPLAY_NEXT_LEVEL>(currentLevel); }
    void onLevelBeginEntered() { answer<AUTOPLAY_LEVEL_BEGIN>(); }
    void onLevelProcceedEntered();
    void onAutoplayBuyMoreEntered() { answer<AUTOPLAY_BUY_MORE_REJECT>(); }
    void onAutoplayNewFoodGuidePaused() { answer<AUTOPLAY_NEW_FOOD_GUIDE_CONTINUE>(); }
    void onAutoplayUpgradeEntered() { answer<AUTOPLAY_UPGRADE_END>(); }
    void onAutoplayLikeUsEntered() { answer<AUTOPLAY_GOTO_END>(); }
    void onAutoplayLevelUpEntered() { answer<AUTOPLAY_LEVELUP_END>(); }
    void onAutoplayScoreSettled() {}

    bool bStarted = false;
    int currentMap = 1, currentLevel = 101;
    int timeoutPeriod = 2000;  ///< milliseconds before each answer
    int winLoop = 1, failLoop = 1, winLoopLeft = 1, failLoopLeft = 1;
    int startLevelId = 5011, endLevelId = 6011;

private:
    Subscriptions listeners();
    void afterPause(Callback step);
    template <CommonEvent event, class... V>
    void answer(V... value) {
        afterPause([value...] { dispatch<event>(value...); });
    }
    void enterLevel(int levelId);
};

}
