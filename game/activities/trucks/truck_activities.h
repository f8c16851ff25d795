#pragma once
#include "game/activities/milestone/milestone_activity.h"

namespace zr {

struct TruckGeneralConfigTemplate;

/// The food truck: one branch of milestones, from a row of the truck table. It stays closed beside a combo truck.
class TruckActivity : public MilestoneActivity {
public:
    std::string titleText, titleText1;  ///< on its own map, and on the alternative one
    std::string _infoCCB;               ///< the layout of its help

    bool loadLocalConfig(const ActivityDataJson& configJson) override;  ///< false without a usable row
    void onInit() override;
    bool isOpen() override;
    bool isBeginnerVisible() const override { return false; }
    bool isCheckRealMapId() const override { return true; }

private:
    void readMilestones(const TruckGeneralConfigTemplate& row);
    void readAlternativeTitle(const TruckGeneralConfigTemplate& row);
};

class ComboTruckActivity : public TruckActivity {
public:
    int unlockTimestamp = 0, levelCount = 0;

    void onInit() override;
    bool isOpen() override { return MilestoneActivity::isOpen(); }  // NOLINT: it does not yield to itself
    bool isBeginnerVisible() const override { return true; }
    bool hasUnlocked() const { return unlockTimestamp > 0; }
    bool hasFinished();
};

/// A truck for new players, whose time starts when it unlocks.
class BeginnerTruckActivity : public TruckActivity {
public:
    int preActivity = 0;  ///< the kind of beginner activity that comes first; 0 or less for none
    int64_t finish = 0;   ///< when it was finished early

    void onInit() override;
    bool isBeginnerActivity() const override { return true; }
    bool isBeginnerVisible() const override { return true; }
    void tryToUnlock(const std::string& passedLevel) override;
    bool canUnlock() const;
    void unlock();
    bool isAboutToUnlock() const override;
    int64_t getFinishTime() const override { return finish > 0 ? finish : _endTimeInUTCSeconds; }
    std::string getUnlockTipShort() const override;

private:
    bool isStillToCome() const;
};

/// The level is a beginner truck's, and the film that explains combos is installed.
bool hasComboVideo(const LevelConfig& level);

}
