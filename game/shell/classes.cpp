#include "engine/data/registry.h"
#include "game/game.h"
#include "game/shell/application_scene.h"
#include "game/shell/bundles/asset_load_checker.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/bundles/web_request_download.h"
#include "game/shell/container/daddy.h"
#include "game/shell/container/page_view.h"
#include "game/shell/container/screen_helpers.h"
#include "game/shell/container/ts_drawingboard.h"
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

    r.add<GameLaunch, engine::Component>("GameLaunch");
    r.add<WebRequestDownloadTest, engine::Component>("WebRequestDownloadTest");
    r.add<AssetLoadingCheckerScript, engine::Component>("AssetLoadingCheckerScript");
    r.add<AssetLoadRecordAsset, engine::Asset>("AssetLoadRecordAsset");
    r.add<CheckReportAsset, engine::Asset>("CheckReportAsset");
    r.add<SafeAreaUGUI, engine::Component>("SafeAreaUGUI");
    r.add<SortLayerHelperScript, engine::Component>("SortLayerHelperScript");
    r.add<FocusInputFields, engine::Component>("FocusInputFields");
    r.add<PageView, engine::ScrollView>("PageView");
    r.add<PageIndicator, engine::Component>("PageIndicator");
    r.add<TSDrawingboard, engine::Component>("TSDrawingboard");
    r.add<Daddy, engine::Component>("Daddy");
}

}
