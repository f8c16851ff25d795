#include "game/shell/plain_pages.h"

#include "game/foundation/input_manager.h"
#include "game/state/game_world.h"

namespace zr {

void MainScene::SuperAwake() {
    PBase::SuperAwake();
    GameWorld::getInstance()->currentScene = this;
}

void MainScene::OnFinishLoading() {
    PBase::OnFinishLoading();
    engine::destroy(std::exchange(GameWorld::getInstance()->lacunchCanvas, nullptr));
    InputManager::SetTouchEnable(true);
}

void CookingScene::OnFinishLoading() {
    PBase::OnFinishLoading();
    InputManager::SetTouchEnable(true);
}

}
