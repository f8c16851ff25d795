#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/data/fields.h"

// In-level tutorials as the design table describes them: which level, which event starts them, and their steps.
// Members are named as in the table's JSON.
namespace zr {

class LevelConfig;
struct FTEConfigTemplate;

enum class FTEEventType {
    None = 0,
    EnterGameFSM = 1,
    StartLevel = 10,
    LevelFailed = 11,
    LevelSuccess = 12,
    FinishLevelEnterMap = 20,
    CustomerShowOrder = 101,
    CustomerProduced = 102,
    CustomerPatienceStage = 103,
    AreaWorkFinished = 201,
    AreaWorkStart = 202,
    FoodScorched = 210,
    FoodWasted = 211,
    SuperCookWorked = 212,
    ComboDelayWorked = 213,
    EarlierCloseWorked = 214,
    FoodIngredientsOrderError = 215,
    FTEFinished = 301,
    Immediately = 1000,
    ClickAny = 1001,
    ClickButton = 1002,
    ClickArea = 1003,
    ClickUI = 1004,
    ClickCustomer = 1005,
    GameTimeDelay = 1006,
    TouchArea = 2003,
    ClickWastedFoodArea = 2004,
    ClickScorchFoodArea = 2005,
    Silence = 3000,
    SmartInvalidate = 3001,
};
ENGINE_ENUM(FTEEventType, None, EnterGameFSM, StartLevel, LevelFailed, LevelSuccess, FinishLevelEnterMap,
            CustomerShowOrder, CustomerProduced, CustomerPatienceStage, AreaWorkFinished, AreaWorkStart, FoodScorched,
            FoodWasted, SuperCookWorked, ComboDelayWorked, EarlierCloseWorked, FoodIngredientsOrderError, FTEFinished,
            Immediately, ClickAny, ClickButton, ClickArea, ClickUI, ClickCustomer, GameTimeDelay, TouchArea,
            ClickWastedFoodArea, ClickScorchFoodArea, Silence, SmartInvalidate)

enum class FTEStepDisplayType {
    None = 0,
    Dark = 1,
    LightSpot = 2,
    Arrow = 3,
    GuideInfo = 4,
    White = 5,
    GuideNewFoodInfo = 6,
    ArrowWithOutHand = 7,
    UntouchedLightSpot = 8,
    Hand = 9,
    Circle = 10,
};
ENGINE_ENUM(FTEStepDisplayType, None, Dark, LightSpot, Arrow, GuideInfo, White, GuideNewFoodInfo, ArrowWithOutHand,
            UntouchedLightSpot, Hand, Circle)

enum class FTEStepChangeType {
    None = 0,
    GameState = 1,
    PauseArea = 10,
    ResumeArea = 11,
    PauseAllArea = 12,
    ResumeAllArea = 13,
    AddSuperCooker = 14,
    DeleteSuperCooker = 15,
    PauseCustomerQueue = 20,
    ResumeCustomerQueue = 21,
    PauseCustomer = 22,
    ResumeCustomer = 23,
    SetCustomerPatienceStage = 24,
    ShowSmallCake = 25,
    ShowBigCake = 26,
    SetCustomerBookingCount = 27,
    RecoverWastedFood = 28,
    WasteRecoveredFood = 29,
    FixedCustomerTakeoutPositionIndex = 30,
    PauseCustomerPatience = 31,
    ResumeCustomerPatience = 32,
    ForceProduceCustomer = 33,
    AccelerateAreaCook = 34,
    ResumeAccelerateAreaCook = 35,
    ForceAddFoodInTray = 36,
    ForceAddFoodInDish = 37,
    PauseCombo = 38,
    ResumeCombo = 39,
    ForceAddFoodInCook = 40,
    SetCookPhaseProgress = 41,
    PauseComboWithoutSlow = 42,
    EnterNewFoodGuide = 99,
    EnterSilenceGuide = 100,
};
ENGINE_ENUM(FTEStepChangeType, None, GameState, PauseArea, ResumeArea, PauseAllArea, ResumeAllArea, AddSuperCooker,
            DeleteSuperCooker, PauseCustomerQueue, ResumeCustomerQueue, PauseCustomer, ResumeCustomer,
            SetCustomerPatienceStage, ShowSmallCake, ShowBigCake, SetCustomerBookingCount, RecoverWastedFood,
            WasteRecoveredFood, FixedCustomerTakeoutPositionIndex, PauseCustomerPatience, ResumeCustomerPatience,
            ForceProduceCustomer, AccelerateAreaCook, ResumeAccelerateAreaCook, ForceAddFoodInTray, ForceAddFoodInDish,
            PauseCombo, ResumeCombo, ForceAddFoodInCook, SetCookPhaseProgress, PauseComboWithoutSlow, EnterNewFoodGuide,
            EnterSilenceGuide)

/// The levels that a tutorial belongs to. −1 stands for any; a member that the table leaves out is 0, which is not any.
class FTEInitEvent {
public:
    int originMapId = 0, mapId = 0, levelId = 0;
    int levelIdCompareType = 0;  ///< 0 exactly this level, above 0 from it on, below 0 up to it
    int timeout = 0, levelPassType = 0, levelFailType = 0;
    int gvID = 0;  ///< above 0: only for these groups of this test
    std::vector<std::string> gvGroups;
    FIELDS(originMapId, mapId, levelId, levelIdCompareType, timeout, levelPassType, levelFailType, gvID, gvGroups)

    bool checkTrigger(const LevelConfig& level) const;
};

/// An event, or the pattern that one must match: a parameter is −1 for any; a missing one never matches.
class FTEEvent {
public:
    int type = 0;
    engine::Any param1, param2;
    FIELDS(type, param1, param2)

    FTEEvent() = default;
    /// An event to send: a missing parameter becomes −1.
    explicit FTEEvent(FTEEventType kind, const engine::Any& first = {}, const engine::Any& second = {});

    bool is(FTEEventType kind) const { return type == int(kind); }
    /// Whether the event fits this pattern. A first parameter written as "[3,5]" becomes the list that it stands for.
    bool checkTrigger(const FTEEvent& event);
};

struct NewGuideBM {
    int stepId = 0, actionId = 0;
    FIELDS(stepId, actionId)
};

struct CircleInfo {
    float scale = -1;
    int guideTipType = 1;
    FIELDS(scale, guideTipType)
};

struct FTERect {
    int x = 0, y = 0, width = 0, height = 0;
    FIELDS(x, y, width, height)
};

struct FTERectBindEvent {
    int type = 0;
    engine::Any param1, param2;
    FIELDS(type, param1, param2)
};

/// One thing that a step shows.
class FTEStepDisplayConfig {
public:
    int type = 0;  ///< an `FTEStepDisplayType`
    engine::Any value, animateValue;
    FTERect rect;
    std::shared_ptr<FTERectBindEvent> rectBindEvent;  ///< what it points at
    std::vector<NewGuideBM> newGuideBM;
    std::shared_ptr<CircleInfo> circleInfo;
    FIELDS(type, value, animateValue, rect, rectBindEvent, newGuideBM, circleInfo)
};

class FTEStepConfig {
public:
    std::vector<int> clearList;  ///< kinds of displays that go before the step shows its own
    std::vector<std::shared_ptr<FTEStepDisplayConfig>> displayList;
    bool clickThrough = false;
    int changeType = 0, changeValue = 0;  ///< `changeType` is an `FTEStepChangeType`
    std::string extraValue;
    std::shared_ptr<FTEEvent> finishInputEvent;  ///< what ends the step
    std::string temp;
    std::shared_ptr<FTEEvent> finishInputEvent2;
    FIELDS(clearList, displayList, clickThrough, changeType, changeValue, extraValue, finishInputEvent, temp,
           finishInputEvent2)

    static std::shared_ptr<FTEStepConfig> create();  ///< an empty step for a generated guide
    bool mayEndOn(FTEEventType kind) const {
        return finishInputEvent->is(kind) || (finishInputEvent2 && finishInputEvent2->is(kind));
    }
};

struct FTEUnForcedBMInfo {
    int areaId = 0, eventType = 0;
    std::vector<NewGuideBM> newGuideBM;
    CircleInfo circleInfo;
    FIELDS(areaId, eventType, newGuideBM, circleInfo)
};

/// One tutorial.
class FTEConfig {
public:
    int fteId = 0;
    std::shared_ptr<FTEInitEvent> initEvent;
    std::shared_ptr<FTEEvent> triggerEvent;
    std::vector<std::shared_ptr<FTEStepConfig>> stepList;
    std::string temp;
    std::vector<std::string> foodsInOrder;  ///< what the level's first customers order
    int startTime = 0;
    bool clickThrough = false;
    int repeatGuide = 0, clearGuide = 0, canAutoServe = 0, lowerZOrder = 0;
    std::vector<FTEUnForcedBMInfo> fteUnForcedBMInfo;

    static std::shared_ptr<FTEConfig> create();  ///< an empty one for a generated guide
    void unmarshal(const FTEConfigTemplate& row);
    bool beginsWith(FTEStepChangeType change) const {
        return !stepList.empty() && stepList.front()->changeType == int(change);
    }
};

class FTEConfigScheme {
public:
    std::vector<std::shared_ptr<FTEConfig>> fteConfigList;  ///< in table order

    void unmarshal();
};

}
