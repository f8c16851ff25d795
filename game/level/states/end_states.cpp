/*
 * Carries out the end of a level: a win or loss is first announced to the map, then patience and
 * map are stopped and the statistics closed, while an abort goes straight to `LogicZRImpl`.
 */
#include "game/level/states/end_states.h"

#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/logic_zr_impl.h"

namespace zr {

namespace {
void freeze(FinateStateMachine& level) {
    level.customerMan->pauseCustomerPatience();
    level.map->pause();
    level.finishGameStatistic(GameEndType::PlayThrough);
}
}

void WinState::onEnter() {
    fsm->map->onGameWin();
    freeze(*fsm);
}

void FailState::onEnter() {
    fsm->map->onGameFailed();
    freeze(*fsm);
    engine::logError("playCookingEffect:snd_Lose");
}

void AbortGameState::onEnter() { LogicZRImpl::getInstance()->abortGame(); }

}
