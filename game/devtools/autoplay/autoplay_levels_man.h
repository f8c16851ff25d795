#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// The switches of the automatic play.
struct test {
    static inline engine::Static<bool> bAutoPlay;        ///< a run is going on
    static inline engine::Static<bool> bAutoPlayLevels;  ///< set before its start; all guides count as finished
};

/// Plays a range of levels by itself, popups and map included.
class AutoplayLevelsMan : public Singleton<AutoplayLevelsMan> {
public:
    static Ref<AutoplayLevelsMan> getInstance() { return Instance(); }

    void start(int startLevelId, int endLevelId, int winLoop, int failLoop);
    void stop();
    void updateLevelInfo(int startLevelId, int endLevelId);  ///< another range for the run that is going on

    bool bStarted = false;
};

}
