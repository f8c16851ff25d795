#include "game/retention/achievements/achievement_man.h"

#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"

namespace zr {

bool AchievementMan::isUnlockAchievement() const {
    const auto islands = IslandMan::getInstance();
    const std::string highest = islands->getHighestLevelId(true);
    return !highest.empty() &&
           islands->compareLevel(highest, engine::toText(GlobalConfig::achievementUnlockLevel)) >= 0;
}

// TODO: load the achievements, count and store their progress, and announce the ones that are reached.
void AchievementMan::addAchievementProgress(EAchievementType, const engine::Any&, const engine::Any&, int) {}
void AchievementMan::setAchievementProgress(EAchievementType, const engine::Any&, const engine::Any&, int) {}
const Achievement* AchievementMan::getAchievement(EAchievementType, const engine::Any&, const engine::Any&) const {
    return nullptr;
}
bool AchievementMan::hasCompletedAchievement() const { return false; }
bool AchievementMan::checkAndShowAchievementToast() { return false; }

}
