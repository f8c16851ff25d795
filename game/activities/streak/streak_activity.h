#pragma once
#include "game/activities/activity_base.h"

namespace zr {

/// An activity of wins in a row. It marks one level of the current round, the one that the game recommends, and counts
/// how often the marked level is won. The marathon and the winning streak differ in what that earns and a loss costs.
class StreakActivity : public ActivityBase {
public:
    // Saved
    int64_t unlock = 0;
    int passed = 0;   ///< wins in a row
    int playing = 0;  ///< 1 from the start of the marked level to its end
    bool UIOpened = false;

    int nextLevel = 0, nextLevelIsland = 0;  ///< the marked level; 0 for none
    int recommendState = 0;                  ///< 1 when the map has something to show for "play"
    int passedLevel = 0;                     ///< the marked level that was won last
    bool success = false;                    ///< … and no level has begun since

    void onInit() override;
    void onStorageDataReady() override;
    void onAllActivitiesReady() override;
    void tryToUnlock(const std::string& passedLevel) override;
    bool isOpen() override;  ///< marks or clears its level when the answer changes
    bool isActivityLevelEx(const std::string& levelId) const override;
    bool isPassedActivityLevel(const std::string& levelId) const override;
    bool needExitConfirm(const std::string& levelId, bool isAbortGame) override;
    std::shared_ptr<LevelConfig> findLevel() override;
    void onEntranceControllerClicked() override { popupNotice({}); }
    void onEnterIsland() override { resetProgress(); }

    virtual bool canUnlock() { return ActivityBase::isOpen(); }
    virtual void popupNotice(Callback closeCallback) = 0;  ///< opens its main popup
    virtual void resetProgress() = 0;                      ///< the marked level was lost; nothing unless `playing`
    virtual void unmarshal(const ActivityDataJson& record);
    virtual ActivityDataJson marshal() const;
    void flushStorage();
    void refreshLevel();
    void onRoundRefreshed();
    bool isUIOpened() const { return UIOpened; }
    void setUIOpened();

protected:
    /// Hands kind, name and gate of a design row to the base.
    void loadDesignRow(const auto& row) {
        ActivityDataJson record;
        record.activityId = row.activityId;
        record.activityName = row.activityName;
        record.activityType = row.activityType;
        record.openLevel = row.openLevel;
        ActivityBase::loadLocalConfig(record);
    }
    virtual bool wantsLevel() const { return true; }
    virtual void onLevelLeftUnfinished() { resetProgress(); }
    bool startLevel(const std::shared_ptr<GameFSM>& fsm);  ///< true for the marked one; the caller then saves
    void winLevel();
    void showRecommendation() const;

    bool ignoresOptionalLevels_ = false, showsChefChallenge_ = false;

private:
    bool isOpening = false;
};

}
