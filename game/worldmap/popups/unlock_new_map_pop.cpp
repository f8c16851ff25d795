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
    const int found = keys->getGrandTotalFragmentCount();
    const int needed = keys->getIslandTotalFragmentCount(*islands->getCurrentIslandConfig());
    currentFragCount->setText(engine::toText(found));
    totalFragCount->setText(engine::concat("/", needed));
    if (found >= needed) {  // only the last chest is still closed
        currentFragCount->setColor(totalFragCount->color());
        hint->setText("UI_key_guide_desc_1");  // the labels translate their keys when they appear
        lbFind->setText("Lbl_DailyTask_go");
    }
    GameUtil::AddClickButtonEvent(findButton, [this](auto&, auto&) {
        if (_state != WindowState::ShowComplete) return;
        Hide();
        dispatch<FIND_LATEST_FRAGMENT>();
    });
}

}
