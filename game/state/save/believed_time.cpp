/*
 * Replaces a stored time that lies ahead of the clock with the moment this was first noticed, and
 * remembers that moment in the preferences so later calls agree.
 */
#include "game/state/save/believed_time.h"

#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {
struct Doubt {
    int64_t stored = 0, since = 0;
    FIELDS(stored, since)
};
}

int64_t believedTime(const std::string& what, int64_t stored, int64_t now) {
    if (stored <= now) return stored;
    const std::string key = "clockWasAhead_" + what;
    const auto known = PlayerPrefsEx::GetJson<Doubt>(key);
    // For a stored 120 first seen at 100, a call at 105 still answers 100. A different stored time
    // starts a new record.
    if (known.stored == stored && known.since <= now) return known.since;
    PlayerPrefsEx::SetJson(key, Doubt{stored, now});
    return now;
}

}
