#pragma once
#include "game/foundation/singletons.h"
#include "game/retention/achievements/achievement.h"

namespace zr {

class LevelConfig;
class MapDataConfig;
class PopAchievement;

/// All achievements, in the order of their table.
class AchievementConfig {
public:
    engine::OrderedMap<std::string, Achievement> achievements;  ///< by id
    int flyIndex = 0;                                           ///< claims whose gems are still in the air

    void load();
    Achievement* find(EAchievementType type, const engine::Any& arg1);
    void addProgress(EAchievementType type, const engine::Any& arg1, int delta);
    void addProgress(int id, int delta);
    /// Without those of boosts that the player does not know yet.
    engine::OrderedMap<std::string, const Achievement*> getUnlockedAchievementList() const;
};

/// Counts what the player does towards the achievements. `arg1` narrows a type down: the boost, the combo stage, the
/// name of the food.
class AchievementMan : public ZRMonoSingleton<AchievementMan, endsWithSave(2)> {
public:
    AchievementConfig cfg;
    Ref<PopAchievement> pController;  ///< the list, while it is open

    bool isUnlockAchievement() const;
    /// Counts from the first level on.
    void addAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2, int delta);
    /// Does nothing until achievements are unlocked.
    void setAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2, int value);
    const Achievement* getAchievement(EAchievementType type, const engine::Any& arg1 = {},
                                      const engine::Any& arg2 = {});
    bool hasCompletedAchievement() const;     ///< a star waits to be claimed
    void claimReward(const std::string& id);  ///< pays the star that waits, if one does
    /// True when it shows the toast of a new one, whose end moves the arrival chain on.
    bool checkAndShowAchievementToast();
    void save() {}  ///< every change is stored at once

    // Where the foods of an achievement can be served
    static bool checkIsUnlockFood(const MapDataConfig& mapCfg, const Achievement& achievement);
    static std::shared_ptr<LevelConfig> getRecommendedResult(const MapDataConfig& mapCfg,
                                                             const Achievement& achievement);

protected:
    void Initialize() override;

private:
    void payGems(int gems);
};

}
