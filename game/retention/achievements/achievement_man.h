#pragma once
#include "game/config/tables/tasks.h"
#include "game/foundation/singletons.h"

namespace zr {

/// A goal with three stars, and how far the player has come.
struct Achievement {
    int id = -1;
    EAchievementType type{};
    int achievementProgress = 0;  ///< towards the next star
    int currentStar = 0;          ///< claimed so far
};

/// Counts what the player does towards the achievements. `arg1` narrows a type down: the boost, the combo stage, the
/// name of the food.
class AchievementMan : public ZRMonoSingleton<AchievementMan> {
public:
    bool isUnlockAchievement() const;
    void addAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2, int delta);
    void setAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2, int value);
    const Achievement* getAchievement(EAchievementType type, const engine::Any& arg1 = {},
                                      const engine::Any& arg2 = {}) const;
    bool hasCompletedAchievement() const;  ///< a star waits to be claimed
    /// True when it shows the toast of a new one, whose end moves the arrival chain on.
    bool checkAndShowAchievementToast();
    void save() {}  ///< every change is stored at once

protected:
    void Initialize() override {}
};

}
