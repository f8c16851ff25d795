#pragma once
#include "game/state/save/player_prefs_ex.h"

namespace zr {

/// The window of the run that an instance's saved progress belongs to. The calendar may forget it, the player must not.
struct PlayedRun {
    std::string instanceId;

    int start() const { return PlayerPrefsEx::GetInt("activityRunStart" + instanceId); }
    int end() const { return PlayerPrefsEx::GetInt("activityRunEnd" + instanceId); }
    bool isSettled() const { return end() == 0; }

    void begin(int from, int to) const {
        PlayerPrefsEx::SetInt("activityRunStart" + instanceId, from);
        PlayerPrefsEx::SetInt("activityRunEnd" + instanceId, to);
    }
    void settle() const { begin(start(), 0); }
};

}
