#pragma once
#include "game/activities/activity_base.h"
#include "game/config/tables/activities.h"

namespace zr {

/// An activity that counts customers, dishes or combos. What a level brings is kept only when it is won.
class Collection2Activity : public ActivityBase {
public:
    int lastLevelCollectedItems = 0;      ///< won or lost with the last level
    int lastLevelCollectedItemsShow = 0;  ///< won, and not yet shown on the popup's bar
    int itemCollectedOfThisLevel = 0;
    int isPinkLevelInvalid = 0;  ///< 1: levels that were opened for replay do not count
    int customerBornOfThisLevel = 0;
    bool shouldShowCollectAnim = false, _isProgressingInLevel = false;
    CommonCollectionTarget collectionTarget = CommonCollectionTarget::Customer;
    std::string islandShowIconName, smallIconName, collectionTargetBgIcon;  ///< sprites in the atlas `getIconPath`
    int isPink = 0;  ///< for analytics: 2 when a star of the last level is open for replay, else 1

    bool loadLocalConfig(const ActivityDataJson& o) override;
    void onInit() override;
    virtual void setCollectionTarget(int target);
    virtual void addCollectionItemCount(int /*n*/) {}

    // Which levels count
    virtual bool isCompatibleWithLevel(const std::string& levelId) const;
    bool isCompatibleWithCurrentIsland() const;
    bool isProgressingById(const std::string& levelId) { return isProgressing() && isCompatibleWithLevel(levelId); }
    bool isProgressingInLevel() { return isProgressing() && _isProgressingInLevel; }

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm) override;
    void onAbortGame(int levelId) override;
    void onJudgePink(const LevelConfig& level, const LevelResult& result) override;
    void onLevelPassed(const LevelConfig& level, const LevelResult& result) override;
    void onLevelFailed(const LevelConfig& level, bool keepProgress, const LevelResult& result) override;
    bool needExitConfirm(const std::string& levelId, bool isAbortGame) override;
    std::string getExitConfirmController(bool isAbortGame) const override;

    // For its views
    bool playAnimation() override;
    int getItemCollectedOfThisLevel() const { return itemCollectedOfThisLevel; }
    int getCollectedItemOfThisLevel() const { return itemCollectedOfThisLevel; }
    int getLastLevelCollectedItems() const { return lastLevelCollectedItems; }
    int getAndSetLastLevelCollectedItemsShow() { return std::exchange(lastLevelCollectedItemsShow, 0); }
    std::string getIslandShowAnimIconName() const;
    const std::string& getCollectionBgIcon() const { return collectionTargetBgIcon; }
    const std::string& getSmallIconName() const { return smallIconName; }
    bool isComboCollection() const { return collectionTarget == CommonCollectionTarget::Combo; }

private:
    bool runsBeside(const std::shared_ptr<IActivity>& other) const;
    void count(CommonCollectionTarget kind);
    void dropItems(int pink);
    void reportLevel(int pink, int items) const;
};

}
