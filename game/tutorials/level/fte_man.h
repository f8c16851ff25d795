#pragma once
#include <set>

#include "game/foundation/singletons.h"
#include "game/state/events/timer.h"
#include "game/tutorials/fte_config.h"

namespace zr {

class GameFSM;
class LevelConfig;
class MapSupplyArea;
class MapUpgradeData;
struct DisplayRect;
struct FilterAction;
enum class AreaComponentType;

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

/// The tutorials of the table that have rules of their own.
namespace FTEId {
constexpr int kFirstLevel = 1, kPatience = 3, kWastedFood = 8, kRetired = 10, kPudding = 11, kLevelFailed = 12;
constexpr int kCombo = 18, kSecondCombo = 19, kBeforeStart = 846;
}

/// Runs the tutorials inside a level: the level's events start one and move it from step to step. It calls itself
/// through `inputEvent`, so after each step that it applies another tutorial may be running, or none.
///
/// A tutorial that the level's end or a replay cuts off is not saved, and gives back all that its steps held.
class FTEMan : public ZRMonoSingleton<FTEMan, endsWithSave(38)>, public UpdateHandler {
public:
    using Tutorial = std::shared_ptr<FTEConfig>;

    std::vector<int> _fteLevels;           ///< the levels that have a tutorial; their difficulty is never adjusted
    std::vector<Tutorial> _fteConfigList;  ///< those of the player's test groups
    Tutorial _doingConfig;                 ///< the running one
    size_t _curStepIndex = 0;
    bool _doingNewFood = false;     ///< the running guide teaches a new dish
    bool _doingSmartGuide = false;  ///< it is the hint for an idle player

    // The level
    void registerGameFSM(GameFSM& fsm);
    void inputInitEvent(const LevelConfig& level);  ///< at every start and restart
    void inputEvent(const FTEEvent& event);
    void update(double elapsed, double dtMs) override;  ///< while a step waits for time
    void clearUpdateAndDelayTime();
    void clear();

    // The running tutorial
    bool inDoing() const { return _doingConfig != nullptr; }
    bool isNewFoodDoing() const { return _doingNewFood; }
    bool IsDoingSmartGuide() const { return _doingSmartGuide; }
    bool isUnforcedNewguide() const;  ///< it only hints, and the player may ignore it
    bool getIsPauseAutoServe() const { return inDoing() && _doingConfig->canAutoServe == 0; }
    bool getCanClickPause() const;
    bool waitsForMoreThanATap() const;

    // The tutorials of the table
    void loadFteConfigs();
    const std::vector<int>& getFTELevels() const { return _fteLevels; }
    std::vector<std::string> getFoodsByLevel(const LevelConfig& level) const;  ///< what its first customers order
    int getTimeLineStartTime(const LevelConfig& level) const;
    std::string getComboFTELevel() const { return levelOf(FTEId::kCombo); }  ///< empty without that tutorial
    std::string getComboFTE2Level() const { return levelOf(FTEId::kSecondCombo); }
    bool hasFinishedId(int fteId) const;
    bool hasFinishedPudding() const { return hasFinishedId(FTEId::kPudding); }

protected:
    void Initialize() override { loadFteConfigs(); }

private:
    /// The areas that make or hold one food in the same way.
    struct C_CacheArea {
        std::vector<MapSupplyArea*> area;
        AreaComponentType componentType;
    };
    using Change = std::pair<FTEStepChangeType, int>;

    // Which tutorials are due: fte_man_progress.cpp
    Tutorial findTutorial(int fteId) const;
    std::string levelOf(int fteId) const;
    const MapUpgradeData* _mapData() const;
    bool _isFTEFinished(const FTEConfig& tutorial) const;
    void saveFinished(const FTEConfig& tutorial) const;
    bool isCandidate(const FTEConfig& tutorial, const LevelConfig& level) const;
    void _initFTE(const LevelConfig& level);
    std::vector<Tutorial> _getSortedFTEList(const LevelConfig& level) const;

    // From step to step
    void _checkStartGuide(const FTEEvent& event);
    void _startGuide(const Tutorial& tutorial);
    void _updateNewGuideInfo();
    void enterStep(size_t index);
    bool checkIsOpenDelayTime(const FTEStepConfig& step);
    void _checkNextStep(const FTEEvent& event);
    void _checkNextEmptyStep();
    void onLevelDecided();
    void _finishCurrentFTE();
    void _stopCurrentFTE();
    void abandon();

    // What a step does: fte_man_effects.cpp
    void _applyStep(const FTEStepConfig& step);
    void _applyClear(FTEStepDisplayType type) const;
    void _applyDisplay(const FTEStepDisplayConfig& display) const;
    void _applyCircle(bool show) const;
    void _applyChange(FTEStepChangeType type, int value, const std::string& extraValue);
    void noteHold(Change change);
    void pauseHeldAreas() const;
    void awaitPuddingTap();
    ObjectRef _getDisplayRect(const FTEStepDisplayConfig& display, FilterAction& filter) const;
    ObjectRef findAreaTarget(const FTERectBindEvent& binding, std::vector<MapSupplyArea*>& tappable) const;
    static std::optional<DisplayRect> getDisplayRect(const FTEStepDisplayConfig& display);
    static void report(const std::vector<NewGuideBM>& steps);

    // Guides that are made from the kitchen: fte_man_generated.cpp
    Tutorial _generateNewFoodGuideConfig(int fteId, int foodId) const;
    static void _addFoodStepByArea(FTEConfig& guide, const C_CacheArea& group);
    void _fillSmartGuide(FTEConfig& guide) const;
    static std::shared_ptr<FTEStepDisplayConfig> _createDisplayConfig(FTEStepDisplayType type, int areaId);

    Ref<GameFSM> _fsm;
    std::string _mapId;
    std::vector<Tutorial> _fteConfigCheckList;  // those that may start in this level
    std::vector<FTEUnForcedBMInfo> fteUnForcedBMInfo;
    float _nTimeElapse = 0;
    std::set<Change> releases_;  // undo what steps still hold in the level
};

}
