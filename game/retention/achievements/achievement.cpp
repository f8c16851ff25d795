/*
 * Keeps an achievement's progress and stars, in memory and in the player's preferences. The
 * constructor joins a table row with what is stored; `matches` tells whether an event counts,
 * `setProgress` stores the new progress, and `advanceStar` claims a star. Changes go through these
 * two, so that memory and storage stay equal.
 */
#include "game/retention/achievements/achievement.h"

#include "game/config/table.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"

namespace zr {

namespace {

using engine::concat;
using Prefs = PlayerPrefsEx;

constexpr int kOutOfReach = 999'999'999;

// Extra entries are dropped, and a missing one leaves its step as it was: out of reach for a
// target, 0 for coins and gems.
void readSteps(const std::string& list, std::span<int> steps) {
    const std::vector<std::string> entries = bracketList(list);
    for (size_t i = 0; i < std::min(entries.size(), steps.size()); ++i) steps[i] = engine::parseInt(entries[i]);
}

}

// The keys name saved data: changing a prefix or an id loses what players have stored.
int AchievementData::progress(int id) { return Prefs::GetInt(concat("AchievementProgress", id)); }
void AchievementData::progress(int id, int value) { Prefs::SetInt(concat("AchievementProgress", id), value); }
int AchievementData::star(int id) { return Prefs::GetInt(concat("AchievementStar", id)); }
void AchievementData::star(int id, int value) { Prefs::SetInt(concat("AchievementStar", id), value); }
bool AchievementData::animationPlayed(int id) { return Prefs::GetBool(concat("AchievementAnimationPlayed", id)); }
void AchievementData::animationPlayed(int id, bool value) {
    Prefs::SetBool(concat("AchievementAnimationPlayed", id), value);
}
int AchievementData::lifetimeProgress(int id) { return Prefs::GetInt(concat("lastAchievementProBm", id)); }
void AchievementData::lifetimeProgress(int id, int value) { Prefs::SetInt(concat("lastAchievementProBm", id), value); }

// `id` is declared first and so is set before the reads that use it. The clamp keeps `currentStar`
// a valid index into the four targets.
Achievement::Achievement(const AchievementConfigTemplate& row)
    : id(Util::toId(row.key)),
      type(EAchievementType(row.type)),
      title(row.title),
      desc(row.desc),
      arg1(row.arg1),
      arg3(row.arg3),
      achievementProgress(AchievementData::progress(id)),
      currentStar(std::clamp(AchievementData::star(id), 0, MAX_STAR)),
      animationPlayed(AchievementData::animationPlayed(id)) {
    targets.fill(kOutOfReach);
    // Leaves the fourth target out of reach whatever the row lists, for `target` reads it once all
    // three stars are claimed.
    readSteps(row.targets, std::span(targets).first(MAX_STAR));
    readSteps(row.coinSteps, coinSteps);
    readSteps(row.diamondSteps, diamondSteps);
    if (type == EAchievementType::DISH_SENT) arg1Arr = engine::split(arg1, ",");
}

bool Achievement::matches(EAchievementType counted, const engine::Any& qualifier) const {
    if (counted != type) return false;
    // No qualifier matches whatever `arg1` says; a number must equal it as text. Dishes always
    // need a name.
    if (type != EAchievementType::DISH_SENT)
        return qualifier.isNone() || (qualifier.isInteger() && arg1 == engine::toText(qualifier.get<int>()));
    if (!qualifier.isText()) return false;
    const auto food = qualifier.get<std::string>();
    return food == arg1 || std::ranges::count(arg1Arr, food) > 0;
}

// Targets 10, 20, 30 put the marks at 10, 30 and 60, so a sum of 25 growing by 10 passes 30 and
// gives 2. For days in a row the marks are the targets themselves, and the same step gives 3.
int Achievement::starCrossed(int sum, int delta) const {
    int mark = 0;
    for (int i = 0; i < MAX_STAR; ++i) {
        mark = isAbsolute() ? targets[i] : mark + targets[i];
        if (sum < mark && mark <= sum + delta) return i + 1;
    }
    return 0;
}

void Achievement::setProgress(int progress) {
    const bool wasAchieved = isAchieved();
    achievementProgress = progress;
    AchievementData::progress(id, progress);
    // Goes on only when this change reaches the target, so further progress past it does not
    // announce the star again.
    if (wasAchieved || !isAchieved()) return;
    showedToast = false;
    resetAnimation();
}

void Achievement::advanceStar() {
    if (!isAchieved()) return;
    // Must precede the increment, because `target` reads `currentStar`. With 14 of 10 reached, 4
    // carry over to the next star; days in a row keep their full count.
    if (!isAbsolute()) setProgress(achievementProgress - target());
    AchievementData::star(id, ++currentStar);
    resetAnimation();
}

void Achievement::resetAnimation() {
    animationPlayed = false;
    AchievementData::animationPlayed(id, false);
}

}
