#pragma once
#include "game/activities/shared/activity_reward.h"
#include "game/activities/streak/streak_activity.h"

namespace zr {

/// Kept in the preference `MarathonActivity::kForceQuitKey`.
enum class MarathonForceQuitEnum { NormalQuit, Enter, QuitPopupFail };

/// A run of wins past three boxes. At the first two the player takes the box or goes on; the last one ends the run. A
/// loss sends the run back to the start, and an opened box ends the event for this player.
class MarathonActivity : public StreakActivity {
public:
    static constexpr const char* kForceQuitKey = "MarathonActivityForceQuit";
    enum Choice { kChoosing = -1, kRunning = 0, kBoxDue = 1 };
    /// The actions of the analytics event "continuity".
    enum Action { kBoxOpened = 1, kTimeOver, kChoiceShown, kWentOn, kEnded, kLost };

    std::vector<int> steps;  ///< the wins at which the boxes stand
    std::vector<ActivityReward> rewards;
    std::string itemChangeReason;

    // Saved
    int choice = kRunning;
    int claimed = 0;
    int PinkNum = 0;  ///< replays won during the run
    bool isIconShow = false;

    bool back = false;  ///< a run with wins was lost, and the player has not been told yet
    bool is_claiming_reward = false;
    bool IsContinueStart = false;  ///< the player has just chosen to go on

    static std::shared_ptr<MarathonActivity> find();  ///< the manager's; null when it has none

    bool loadLocalConfig(const ActivityDataJson&) override;
    void onInit() override;
    void unmarshal(const ActivityDataJson& record) override;
    ActivityDataJson marshal() const override;
    bool isAllLevelPassed() const override { return claimed == 1; }
    void SetIconShow() override;
    std::string getIconPath() const override { return "Marathon/UI/MarathonUI"; }
    std::string getIconPic() const override { return "Little-chef-icon"; }
    void CheatData() { flushStorage(); }
    void resetGuide();

    // The run
    int getCurrentStep() const;      ///< the box that it stands at, from 1; 0 between two
    int getCurrentStepDUNL() const;  ///< the stage for the behaviour tracker, 1 to 3
    int getLength() const { return steps.empty() ? 0 : steps.back(); }
    const ActivityReward& getReward(int index) const { return rewards.at(index - 1); }
    bool canClaim() const { return choice == kBoxDue; }
    void select(bool claim);
    void claimReward(int index, Callback callback);  ///< only the flight to the counters
    void onRewardClaimed();
    void play();

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm) override;
    void onJudgePink(const LevelConfig& level, const LevelResult& result) override;
    void onLevelPassed(const LevelConfig& level, const LevelResult&) override;
    void onLevelFailed(const LevelConfig& level, bool, const LevelResult&) override;
    void onAbortGame(int levelId) override;
    void resetProgress() override;
    std::string getExitConfirmController(bool) const override { return "MarathonExitConfirmController"; }

    // A level in which the game was closed
    static MarathonForceQuitEnum GetForceQuitState();
    static void SetForceQuitState(MarathonForceQuitEnum state);
    bool ForceQuit() const override { return GetForceQuitState() == MarathonForceQuitEnum::QuitPopupFail; }
    void CheckForceQuit();

    // The main page. A popup that returns true has opened, and moves the arrival chain on.
    bool checkPopupNotice() const override { return choice != kRunning; }
    bool autoPopup(Callback, const std::string&) override;
    bool doChoosePopup();
    bool doRewardPopup();
    bool doFailNoticePopup();
    bool popupReward(Callback callback, bool isSelected);
    void popupNotice(Callback closeCallback) override;
    bool playAnimation() override { return success && showCollectAnimation(); }
    bool showCollectAnimation();

    // Analytics
    void track(Action action, std::vector<engine::Any> details = {}) const;
    void trackBehaviour(const std::string& what) const;

protected:
    bool wantsLevel() const override { return claimed == 0 && choice == kRunning; }
    void onLevelLeftUnfinished() override;

private:
    void loseRun();
    bool popupChoice(Callback closeCallback);
};

/// The same run, booked under a reason of its own.
class BeginnerMarathonActivity : public MarathonActivity {
public:
    void onInit() override;
};

}
