#pragma once
#include "game/config/level_config.h"
#include "game/level/states/level_result.h"
#include "game/prelude.h"

namespace zr {

class BasicAreaComponent;
class Customer;
class GameFSM;
class LevelStatisticsData;
class MapCookContent;
class MapSupplyArea;

/// What kitchen, customers and score report to the level, each with the fields of `CInputEvent` that it sets.
enum class GameFSMEventType {
    CustomerFinished = 1,       ///< time is up, or the last customer has gone
    CustomerBreak = 2,          ///< a fail rule fired: `failedType`
    CustomerProvided = 3,       ///< a food reached a customer: `customer`, `comboStage`
    CustomerOrderFinished = 4,  ///< the score changed: `customer`, `passCount`, `delta`
    CustomerCombo = 5,          ///< `customer`, `stage`, `coinCount`
    CustomerComboClear = 6,
    FoodScorched = 7,
    FoodWasted = 8,        ///< `foodId`; from a cooker also `cookContent` and `isFoodScorched`
    FoodAutoGather = 9,    ///< `cookContent`
    DishAllTakeout = 10,   ///< `component`, `output`
    CustomerSuccess = 11,  ///< a customer has paid: `customer`
    SuperCookWorked = 12,
    TrayTakeout = 13,  ///< `component`
    AbortGame = 999,
};

/// One event of the running level, and the argument of the level's announcements on the event bus. Its plain pointers
/// are good for the call only.
///
///     fsm->inputEvent({.type = GameFSMEventType::TrayTakeout, .component = this});
struct CInputEvent {
    GameFSMEventType type{};
    float delta = 0;  ///< change of the pass count
    int passCount = 0;
    Ref<Customer> customer;
    int stage = 0, coinCount = 0;  ///< of a combo
    int comboStage = 0;            ///< when the food was served
    std::string foodId;
    Ref<GameFSM> fsm;
    float amount = 0;
    ELevelFailedType failedType = ELevelFailedType::None;
    LevelResult result;
    std::shared_ptr<const LevelStatisticsData> statistic;
    BasicAreaComponent* component = nullptr;
    int output = 0;  ///< a food id
    MapSupplyArea* area = nullptr;
    MapCookContent* cookContent = nullptr;
    bool isFoodScorched = false;
};

}
