/*
 * Shows and removes a single button in the popup layer, and starts the promotion manager on the
 * first frame. The button is known only by its name: creation sets it, and both showing and hiding
 * search for it, so no pointer is kept between calls.
 */
#include "game/services/promotion/more_game_util.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/services/promotion/promote_manager.h"
#include "game/shell/p_base.h"

namespace zr {

namespace {

constexpr const char* kButtonName = "KPMoreGameBtn";

// The prefab carries a big and a small variant; one is destroyed and the other gets the shake
// effect and its click handlers. The kept variant must exist, as it is used unchecked.
void keepOnly(const ObjectRef& button, const char* keptName, const char* droppedName) {
    engine::destroyNow(button->find(droppedName));
    const ObjectRef kept = button->find(keptName);
    Interaction::PlayShakeRotateEffect(kept->findDeep("MoreGameBigButton"), 6, 4, 3, 0.5f, true);
    for (const char* language : {"en", "zh"})  // a tap is only swallowed
        GameUtil::AddClickEvent(kept->findDeep(language)->find("icon"), [](auto&, auto&) {});
}

ObjectRef createButton(const ObjectRef& layer) {
    const ObjectRef button = GameUtil::InstantiateDump("Prefabs/DiyMoreGame", layer);
    if (!button) return nullptr;
    button->rect()->setSizeDelta({0, 0});
    // Without this name the next show would build a second button and hiding would find none.
    button->setName(kButtonName);
    if (PBase::isMainPage()) keepOnly(button, "BigMoreGame", "SmallMoreGame");
    if (PBase::isKitchenPage()) keepOnly(button, "SmallMoreGame", "BigMoreGame");
    return button;
}

}

void MoreGameUtil::onFirstFrame() { TAMSOR::MoreGame::PromoteManager::Instance()->Startup(); }

bool MoreGameUtil::IsShowMoreGame() const {
    const auto native = TSNative::Instance();
    return native->GetChannelName() != "AUDIT" && native->IsMoreGameEnable();
}

void MoreGameUtil::ShowMiniGameMoreGame() {
    if (!IsShowMoreGame()) return;
    const ObjectRef layer = engine::find("PopupUI");
    if (!layer) return;
    ObjectRef button = layer->findDeep(kButtonName);
    if (!button) button = createButton(layer);
    if (button) button->setActive(true);
}

void MoreGameUtil::HideMiniGameMoreGame() {
    // Destroys instead of deactivating, so the next show picks the variant for the page then open.
    if (const ObjectRef layer = engine::find("PopupUI")) engine::destroyNow(layer->findDeep(kButtonName));
}

}
