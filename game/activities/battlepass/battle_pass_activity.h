#pragma once
#include "game/activities/activity_base.h"

namespace zr {

struct BattlePassBenefitConfigTemplate;
struct BattlepassRewardConfigTemplate;

/// A track of stages that are reached with points. Each stage has a free reward, and one for holders of the pass.
/// Whoever creates it fills in its design data and the player's state.
class BattlePassActivity : public ActivityBase {
public:
    using StageRow = BattlepassRewardConfigTemplate;
    static constexpr int64_t kNoDoublePoints = -1;

    // Design data
    std::vector<const StageRow*> stageList;
    const BattlePassBenefitConfigTemplate* benefitConfig = nullptr;
    std::string resType, pointName, entranceIcon, iconPic, bigRewardTitle, benefitId;
    std::string titleTheme;                      ///< a text key
    int pointId = 0;                             ///< the reward id of a point
    int64_t doublePointsTime = kNoDoublePoints;  ///< seconds

    // Saved
    int64_t unlock = 0;
    int actPassed = 0, playing = 0, currentLevelTryTime = 0, mainOpened = 0, passCount = 0;
    int stage = 0, score = 0, totalScore = 0;
    int lastOpenStage = 0, lastOpenScore = 0;                      ///< when the main popup last closed
    std::vector<Flag> passRewardClaimState, freeRewardClaimState;  ///< by stage number
    int64_t lastTimePopBuy = 0, beginTimeDouble = 0, endTimeDouble = 0;
    bool popedDoublePoints = false;

    BattlePassActivity() { _needUnlock = true; }
    void onInit() override;
    bool isOpen() override;  ///< a change since the last call starts the double points
    bool isBeginnerVisible() const override { return true; }
    bool isAllLevelPassed() const override { return actPassed == 1 || (isDisplay() && mainOpened == 1); }
    bool isActivityDone() const override { return isAllLevelPassed(); }
    void tryToUnlock(const std::string& passedLevel) override;
    bool canUnlock();

    // Stages and rewards
    const StageRow* getStageConfig(int level) const;  ///< null without a row
    int getScoreForNextLevel(int level) const;
    int getMaxStage();  ///< 0 while no row is the last one
    bool isOnLastStage() { return stage == getMaxStage(); }
    bool canClaimReward(int index, bool isPass, int reachedStage) const;
    bool getRewardClaimed(int index, bool isPass) const;
    const std::string& getTitleTheme() const { return titleTheme; }
    const std::string& getPointName();  ///< a text key

    // The pass
    bool haveBattlePass() const { return passCount > 0; }
    int getItemId() const;
    int getExtraEnergyLimit() const;
    int getBattlePassShopId() const;
    std::string getExtraBonus() const;

    // Double points
    void checkOpenedDoubleTime();  ///< starts the window, once for each instance
    bool getIsOpenDoublePoints();
    int64_t getEndTimeDoublePoints() const { return endTimeDouble; }

    // Every level earns points, so the pass marks none on the map and leads to none.
    std::shared_ptr<LevelConfig> findLevel() override;
    void clickToPlayForMainController();
    void recommend() {}
    void switchIsland() {}
    void popupNotice(const Callback& /*closeCallback*/) {}

    // Saving
    void setLastTimePopBuy(int64_t nTime);
    void setLastOpenStageAndScore(int shownStage, int shownScore);
    void setMainUIOpend();
    ActivityDataJson marshal() const;
    void flushStorage() const;

private:
    void onOpenChanged(bool open);
    void onRoundRefreshed();
    void refreshLevel();
    bool mayHaveDoublePoints();

    bool isOpening = false;
    int maxStage = 0;
    int nextLevel = 0, nextLevelIsland = 0, recommendState = 0;
};

}
