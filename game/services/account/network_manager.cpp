#include "game/services/account/network_manager.h"

#include "game/state/events/event_dispatcher.h"

namespace zr {

void NetworkManager::ShowAutoLoginRewardDialog(ZRAuthLoginPlatform) {
    engine::delay(0, this, [] { dispatch(CommonEvent::ISLAND_CHECK_NEXT); });
}

}
