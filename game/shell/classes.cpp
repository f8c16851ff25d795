#include "engine/data/registry.h"
#include "game/game.h"
#include "game/shell/application_scene.h"
#include "game/shell/customer_language.h"
#include "game/shell/game_launch.h"
#include "game/shell/language_manager.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/plain_pages.h"

namespace zr {

void registerShell(engine::Registry& r) {
    r.add<VestaGameLaunch, engine::Component>("VestaGameLaunch");
    r.add<GameLaunchPrefab, engine::Component>("GameLaunchPrefab");
    r.add<ZRLaunchSceneScript, engine::Component>("ZRLaunchSceneScript");
    r.add<SwitchHuaweiLogo, engine::Component>("SwitchHuaweiLogo");
    r.add<ApplicationScene, engine::Component>("ApplicationScene");

    r.add<LoadingFadeBase, engine::Component>("LoadingFadeBase");
    r.add<LoadingFade, LoadingFadeBase>("LoadingFade");
    r.add<LoadingScene, engine::Component>("LoadingScene");
    r.add<MiddleLoadingScene, engine::Component>("MiddleLoadingScene");
    r.add<LoadingTipContentController, engine::Component>("LoadingTipContentController");
    r.add<LoadingBlankScene, engine::Component>("LoadingBlankScene");

    r.add<CustomerLanguage, engine::Component>("CustomerLanguage");
    r.add<FontsAdapter, engine::Component>("FontsAdapter");

    r.add<PBase, engine::Component>("PBase");
    r.add<MainScene, PBase>("MainScene");
    r.add<CookingScene, PBase>("CookingScene");
}

}
