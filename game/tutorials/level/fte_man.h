#pragma once
#include "game/foundation/singletons.h"
#include "game/tutorials/fte_config.h"

namespace zr {

class GameFSM;
class LevelConfig;

/// The buttons that `FTEEventType::ClickButton` tells of and that a step may point at.
struct FTEEventValue {
    enum ClickButton {
        PlayGame = 101,
        UpgradeEntry,
        UpgradeFoodItem,
        UpgradeFoodUpgrade,
        CollectHourlyBonus,
        UseSuperCooker,
        UseDoubleProfit,
        UseInstanceCook,
        LevelIcon,
        UnlockIcon,
        ShopEntry,
        ShopFreeBuySuperCooker,
        UseSmallCake = 201,
        UseBigCake,
        Combo,
        ComboTimer,
        EarlierClose,
    };
};

/// Runs the tutorials inside a level: the level's events start one and move it from step to step.
class FTEMan : public ZRMonoSingleton<FTEMan> {
public:
    std::vector<int> _fteLevels;              ///< the levels that have a tutorial; their difficulty is never adjusted
    std::shared_ptr<FTEConfig> _doingConfig;  ///< the running one
    bool _doingNewFood = false;               ///< the running guide teaches a new dish

    // The level
    void registerGameFSM(GameFSM& fsm);
    void inputInitEvent(const LevelConfig& level);  ///< at every start and restart
    void inputEvent(const FTEEvent& event);
    void clear();

    // The running tutorial
    bool inDoing() const { return _doingConfig != nullptr; }
    bool isNewFoodDoing() const { return _doingNewFood; }
    bool isUnforcedNewguide() const;  ///< it only hints, and the player may ignore it
    bool getIsPauseAutoServe() const { return inDoing() && _doingConfig->canAutoServe == 0; }
    bool getCanClickPause() const;

    // The tutorials of the table
    const std::vector<int>& getFTELevels() const { return _fteLevels; }
    std::vector<std::string> getFoodsByLevel(const LevelConfig& level) const;  ///< what its first customers order
    int getTimeLineStartTime(const LevelConfig& level) const;
    std::string getComboFTELevel() const;  ///< empty without that tutorial
    bool hasFinishedPudding() const;

protected:
    void Initialize() override;
};

}
