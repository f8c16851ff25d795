/*
 * Reacts to what happens in the kitchen while the player cooks. Events sent to the machine arrive
 * in `onEvent`, which updates the run's statistics, passes them to the board or dispatches them to
 * the rest of the game. Finished and break events end the level. Scorched and wasted food also
 * goes to the score, whose fail rules may answer with a break event.
 */
#include "game/level/states/in_game_state.h"

#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/tutorials/fte_config.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

namespace {
constexpr int kFirstCountedComboStage = 3;
}

void announcePayment(const LevelConfig& level, const CInputEvent& e) {
    // A payment may leave the measured count alone: 30 coins without a like in a Happy level
    // arrive with a delta of 0 and are not announced.
    if (e.delta > 0 && level.passType() != ELevelPassType::Dish) dispatch<LEVEL_PASS_COUNT_CHANGE>(e);
}

void InGameState::onEnter() {
    // After a return from the calculate state the score is still marked finished and would ignore
    // further earnings.
    if (fsm->levelDataMan) fsm->levelDataMan->resetFinished();
}

void InGameState::onEvent(const CInputEvent& e) {
    using enum GameFSMEventType;
    LevelStatisticsData& statistics = fsm->levelDataMan->getLevelStatisticData();
    switch (e.type) {
        case CustomerFinished:
        case CustomerBreak: return fsm->onLevelEnd();
        case CustomerProvided: return onCustomerProvided(e);
        case CustomerOrderFinished: return announcePayment(*fsm->config->levelConfig, e);
        case CustomerCombo: statistics.tellCombo(e.stage); return dispatch<COMBO_CHANGED>(e);
        case CustomerComboClear: statistics.tellCombo(0); return statistics.tellComboInterrupt();
        case CustomerSuccess: {
            // The event is const, so a copy carries the level to the listeners.
            CInputEvent checkout = e;
            checkout.fsm = dynamic_cast<GameFSM*>(fsm);
            return dispatch<ORDER_CHECKOUTED>(checkout);
        }
        case FoodScorched: return onFoodScorched();
        case FoodWasted: return onFoodWasted(e.isFoodScorched);
        case FoodAutoGather: return fsm->map->gatherCookFood(*e.cookContent, true, true);
        case DishAllTakeout: return fsm->map->onDishAllTakeout(e.output, e.component);
        case TrayTakeout: return fsm->map->onTrayTakeout(e.component);
        case SuperCookWorked: return fsm->inputFTEEvent(FTEEventType::SuperCookWorked);
        case AbortGame: return fsm->onAbortGame();
    }
}

void InGameState::onCustomerProvided(const CInputEvent& e) {
    const ELevelPassType passType = fsm->config->levelConfig->passType();
    // In a ComboCount level, stages 1 and 2 announce nothing, and each serve from stage 3 on
    // announces 1.
    const bool isCountedCombo = passType == ELevelPassType::ComboCount && e.comboStage >= kFirstCountedComboStage;
    if (isCountedCombo || passType == ELevelPassType::Dish)
        dispatch<LEVEL_PASS_COUNT_CHANGE>(CInputEvent{.delta = 1, .customer = e.customer});
    dispatch<FOOD_PROVIDED>(e);
    fsm->levelDataMan->getLevelStatisticData().addFoodCompleteCount(1);
}

void InGameState::onFoodScorched() {
    // Can end the level at once: the fail rule sends a break event back through `inputEvent`,
    // which switches the state before this call returns. The lines below still run, as the outer
    // `inputEvent` keeps this state alive.
    fsm->levelDataMan->addFailedBurntData();
    fsm->levelDataMan->getLevelStatisticData().incFoodBurnedCount();
    fsm->smartMan->checkInvalidate();
    fsm->inputFTEEvent(FTEEventType::FoodScorched);
    fsm->customerMan->addCustomerBurntFoodCount();
}

void InGameState::onFoodWasted(bool isFoodScorched) {
    if (isFoodScorched)
        fsm->customerMan->addCustomerDropBurntFoodCount();
    else
        fsm->customerMan->addCustomerDropNormalFoodCount();
    dispatch<SHACK_TRASH>();
    fsm->levelDataMan->addFailedDropData();
    fsm->levelDataMan->getLevelStatisticData().incThrowedFoodCount();
    SoundManager::ExecuteEvent("P000Cooking_Rubbish");
    fsm->inputFTEEvent(FTEEventType::FoodWasted);
}

}
