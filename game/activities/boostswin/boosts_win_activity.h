#pragma once
#include "game/activities/streak/streak_activity.h"
#include "game/config/item_types.h"

namespace zr {

struct BoostsWinConfigTemplate;

/// The winning streak. Wins in a row climb three stages, and each lends boosts for the first seconds of the marked
/// level. A loss costs one stage.
class BoostsWinActivity : public StreakActivity {
public:
    static constexpr int STAGE_NUM = 3;

    const BoostsWinConfigTemplate* baseConfig = nullptr;
    int stage = 0;                                     ///< saved; 0 to 3
    int levelStartProgress = 0, levelEndProgress = 0;  ///< the streak before and after the last marked level

    static std::shared_ptr<BoostsWinActivity> find();  ///< the manager's; null when it has none

    bool loadLocalConfig(const ActivityDataJson&) override;
    bool canUnlock() override;
    void unmarshal(const ActivityDataJson& record) override;
    ActivityDataJson marshal() const override;

    // Stages, from 1
    int getStepNeedNum(int index) const;  ///< wins; those of the last stage for any other index
    std::vector<std::string> getStepBoosts(int index) const;
    int getStepBoostsTime(int index) const;  ///< seconds
    int getNextStageNeedNum() const { return getStepNeedNum(stage + 1); }
    int getNextStageNeedNumWithProgress(int progress) const { return getStepNeedNum(getProgressStage(progress) + 1); }
    int getProgressStage(int progress) const;
    int getProgressAfterLoss() const { return stage >= 2 ? getStepNeedNum(stage - 1) : 0; }
    virtual std::vector<BoostType> getCurrentStepBoosts() const;
    virtual int getCurrentStepBoostsTime() const { return getStepBoostsTime(stage); }

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm) override;
    void onLevelPassed(const LevelConfig& level, const LevelResult&) override;
    void onLevelFailed(const LevelConfig&, bool, const LevelResult&) override { resetProgress(); }
    void onAbortGame(int) override { resetProgress(); }
    void resetProgress() override;
    std::string getExitConfirmController(bool) const override { return "BoostsWinExitConfirmController"; }
    void showLevelEffect(Callback callback);  ///< shows what it lends, then calls back; at once when it lends nothing

    // The main page
    void popupNotice(Callback closeCallback) override;
    void play();
    void recommend();
    void switchIsland();
};

}
