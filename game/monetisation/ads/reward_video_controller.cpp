#include "game/monetisation/ads/reward_video_controller.h"

#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/worldmap/arrival/pop_window_info.h"

namespace zr {

void RewardVideoController::createFromCCB(Callback cb, RewardAdPlaceType place) {
    closeCB = std::move(cb);
    ad_place = place;
}

/// A player who has lost and refuses the chest is offered coins or gems next.
void RewardVideoController::OnHideComplete() {
    if (!isClose) return;
    const bool hasLost = GameWorld::getInstance()->enterMainSceneReason == EnterMainSceneReason::fail;
    dispatch(ISLAND_CHECK_NEXT, hasLost ? PopWindowInfo::coinsOrGems() : PopWindowInfo());
}

}
