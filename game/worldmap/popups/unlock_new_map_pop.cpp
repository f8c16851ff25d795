#include "game/worldmap/popups/unlock_new_map_pop.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/worldmap/island/island_item.h"

namespace zr {

void UnlockNewMapPop::Init(const Ref<IslandItem>& island) {
    _islandItem = island;
    Show();
}

void UnlockNewMapPop::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    GameUtil::AddClickButtonEvent(closeButton, [this](auto&, auto&) { Hide(); });
    const auto islands = IslandMan::getInstance();
    const auto next = _islandItem ? islands->getIslandConfig(_islandItem->nextIslandIndex) : nullptr;
    if (!next) return;
    GameUtil::SetDynImage(guidImg, next->imagpath, next->unlockImage, true, false);

    const auto keys = FragmentMan::getInstance();
    currentFragCount->setText(engine::toText(keys->getGrandTotalFragmentCount()));
    totalFragCount->setText(engine::concat("/", keys->getIslandTotalFragmentCount(*islands->getCurrentIslandConfig())));
    GameUtil::AddClickButtonEvent(findButton, [this](auto&, auto&) {
        if (_state != WindowState::ShowComplete) return;
        Hide();
        dispatch<FIND_LATEST_FRAGMENT>();
    });
}

}
