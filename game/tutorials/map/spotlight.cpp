/*
 * Builds the popup that darkens the screen around one target and arms it for a single tap. The
 * onButton and onMarker paths create the popup, give it the target and text, then apply the hand
 * settings through shape; onIsland first moves the map and then acts as onMarker. The caller
 * passes the guide to awaitTap, which turns touch back on.
 */
#include "game/tutorials/map/spotlight.h"

#include "engine/draw/camera.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using Guide = Ref<UserGuidPopup>;

constexpr float kFarthestFromMiddle = 4.5f;  // world units; inside the HUD's columns on every screen

Guide createFor(const ObjectRef& target) {
    return target ? PopupWindow::PopupWindowFactory::Create<UserGuidPopup>() : nullptr;
}
std::string localText(const std::string& key) { return key.empty() ? "" : GameUtil::GetLocalText(key); }

}

Guide Spotlight::onButton(const ObjectRef& button) const {
    const Guide guide = createFor(button);
    if (!guide) return nullptr;
    guide->Init(button, MASKSHAPE::circle, localText(text), textAt);
    shape(*guide);
    return guide;
}

Guide Spotlight::onMarker(const ObjectRef& marker) const {
    const Guide guide = createFor(marker);
    if (!guide) return nullptr;
    guide->Init(engine::Camera::main()->worldToScreen(marker->position()), MASKSHAPE::circle, localText(text), textAt,
                {}, "Common_PopupNormal");
    guide->RefreshMesh(marker);
    shape(*guide);
    return guide;
}

Guide Spotlight::onIsland(const ObjectRef& marker) const {
    // A marker at x = 5 or -5 is moved into view, one at 4 stays. The move comes before onMarker
    // turns the world position into a screen position, or the hole would be placed for the old
    // view.
    if (marker && std::abs(marker->position().x) > kFarthestFromMiddle)
        MainScene::current()->Move2Target(marker->position(), 0);
    return onMarker(marker);
}

void Spotlight::shape(UserGuidPopup& guide) const {
    if (flipsHand) guide.FlipFinger();
    // Unset options leave the popup's own hand untouched.
    if (hand) guide.SetFingerPos(*hand);
    if (handAngle) guide.SetFingerAngle({0, 0, *handAngle});
}

void awaitTap(const Guide& guide, const ObjectRef& target, Callback tapped, engine::Seconds wait) {
    guide->SetCircleVisible(true);
    // The button under the hole does not get the tap, so the callback has to click it itself.
    guide->unmask->clickThrough = false;
    guide->filterAction = {[tapped = std::move(tapped)](auto&, auto&) { tapped(); }, target, true};
    if (wait > 0)
        engine::delay(wait, guide, [guide] {
            if (guide->filterAction.action) InputManager::SetTouchEnable(true);  // not after an early tap
        });
    else
        InputManager::SetTouchEnable(true);
}

void hideGuide(const Guide& guide, float delay) {
    if (guide) guide->Hide(delay);
}

void putOffLesson() {
    // The step is dropped without SetFinish, so it still counts as unfinished.
    GuiderMan::getInstance()->CurrentGuid(-1);
    InputManager::SetTouchEnable(true);
}

void reportGuideShown(int id) { BrightmoorHelper::Track("newGuide", {0, id}); }
void reportGuideDone(int id) { BrightmoorHelper::Track("newGuide", {1, id}); }

}
