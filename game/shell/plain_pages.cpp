/*
 * Registers the main page as the current scene and, once loading has ended, removes the launch
 * canvas, plays the HUD's entrance and lets touches in.
 */
#include "game/shell/plain_pages.h"

#include "game/foundation/input/input_manager.h"
#include "game/state/game_world.h"
#include "game/ui/hud/common_ui.h"

namespace zr {

void MainScene::SuperAwake() {
    PBase::SuperAwake();
    GameWorld::getInstance()->currentScene = this;
}

void MainScene::OnFinishLoading() {
    PBase::OnFinishLoading();
    // The exchange empties the shared pointer, so nothing keeps pointing at the destroyed canvas.
    engine::destroy(std::exchange(GameWorld::getInstance()->lacunchCanvas, nullptr));
    if (const auto& hud = *CommonUI::Instance) hud->ListAni(true, true, 0.4f);
    InputManager::SetTouchEnable(true);
}

}
