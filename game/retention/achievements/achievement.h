#pragma once
#include "game/config/tables/tasks.h"
#include "game/prelude.h"

namespace zr {

enum class AwardItemsState { NotGet, Getting, GotAll, Lock, PassStart };

/// What is stored of each achievement, by its id.
class AchievementData {
public:
    static int progress(int id);
    static void progress(int id, int value);
    static int star(int id);
    static void star(int id, int value);
    static bool animationPlayed(int id);
    static void animationPlayed(int id, bool value);
    static int lifetimeProgress(int id);  ///< all that was ever added, whatever was claimed
    static void lifetimeProgress(int id, int value);
};

/// A goal with three stars, and how far the player has come. Each target counts from the claim before it; only days in
/// a row count from zero.
struct Achievement {
    static constexpr int MAX_STAR = 3;

    int id = -1;
    EAchievementType type{};
    std::string title, desc, arg1;            ///< two text keys; the boost, the combo stage or the names of foods
    int arg3 = 0;                             ///< the map that serves the foods
    std::array<int, MAX_STAR + 1> targets{};  ///< the last one is out of reach
    std::array<int, MAX_STAR> coinSteps{}, diamondSteps{};
    std::vector<std::string> arg1Arr;  ///< the names of the foods, one by one
    int achievementProgress = 0;       ///< towards the next star
    int currentStar = 0;               ///< claimed so far
    bool animationPlayed = false;
    bool showedToast = true;  ///< not stored: only what is reached while the game runs is announced
    AwardItemsState itemState = AwardItemsState::NotGet;  ///< as the list showed it last

    Achievement() = default;
    explicit Achievement(const AchievementConfigTemplate& row);  ///< with what is stored of it

    bool matches(EAchievementType counted, const engine::Any& qualifier) const;
    bool isComplete() const { return currentStar >= MAX_STAR; }
    bool isAchieved() const { return !isComplete() && achievementProgress >= target(); }  ///< a star can be claimed
    int target() const { return targets[currentStar]; }
    int describedTarget() const { return targets[step()]; }
    int coins() const { return coinSteps[step()]; }
    int gems() const { return diamondSteps[step()]; }
    /// The first star, from 1, whose mark a lifetime sum passes when it grows by `delta`; 0 for none.
    int starCrossed(int sum, int delta) const;

    void setProgress(int progress);
    void advanceStar();

private:
    int step() const { return std::min(currentStar, MAX_STAR - 1); }
    bool isAbsolute() const { return type == EAchievementType::PLAY_FOR_N_DAYS; }
    void resetAnimation();
};

}
