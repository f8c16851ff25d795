#include "game/worldmap/island/dynamic_asset.h"

#include "game/state/game_world.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

bool isNearView(const engine::Object& space, float x, float margin, float pixelsPerUnit) {
    const auto page = MainScene::current();
    if (!page) return false;
    const float distance = std::abs(space.toLocal(page->GameView->position()).x - x) * pixelsPerUnit;
    return distance <= float(GameWorld::ScreenWidth()) * 0.5f + margin;
}

}
