/*
 * Hands the registry the shell's component and asset classes, each paired with its base class. The
 * one function is a plain run of add calls and keeps no state of its own. Where a base belongs to
 * this list too, it is added ahead of the class that derives from it. Classes whose short name
 * occurs twice get a full name as well.
 */
#include "engine/data/registry.h"
#include "game/game.h"
#include "game/shell/application_scene.h"
#include "game/shell/bundles/asset_load_checker.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/bundles/web_request_download.h"
#include "game/shell/container/daddy.h"
#include "game/shell/container/focus_input_fields.h"
#include "game/shell/container/page_view.h"
#include "game/shell/container/safe_area_ugui.h"
#include "game/shell/container/sort_layer_helper.h"
#include "game/shell/container/ts_drawingboard.h"
#include "game/shell/customer_language.h"
#include "game/shell/game_launch.h"
#include "game/shell/language_manager.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"

namespace zr {

void registerShell(engine::Registry& r) {
    r.add<VestaGameLaunch, engine::Component>();
    r.add<GameLaunchPrefab, engine::Component>();
    r.add<ZRLaunchSceneScript, engine::Component>();
    r.add<SwitchHuaweiLogo, engine::Component>();
    r.add<ApplicationScene, engine::Component>();

    // LoadingFade names this class as its base, so the base goes in first.
    r.add<LoadingFadeBase, engine::Component>();
    r.add<LoadingFade, LoadingFadeBase>();
    r.add<LoadingScene, engine::Component>();
    r.add<MiddleLoadingScene, engine::Component>();
    r.add<LoadingTipContentController, engine::Component>();
    r.add<LoadingBlankScene, engine::Component>();

    r.add<CustomerLanguage, engine::Component>();
    r.add<FontsAdapter, engine::Component>();

    r.add<PBase, engine::Component>();

    r.add<GameLaunch, engine::Component>();
    r.add<WebRequestDownloadTest, engine::Component>();
    r.add<AssetLoadingCheckerScript, engine::Component>();
    r.add<AssetLoadRecordAsset, engine::Asset>();
    r.add<CheckReportAsset, engine::Asset>();
    r.add<SafeAreaUGUI, engine::Component>();
    r.add<SortLayerHelperScript, engine::Component>();
    r.add<FocusInputFields, engine::Component>();
    // The base is the engine's ScrollView, whose fields PageView lists ahead of its own.
    r.add<PageView, engine::ScrollView>();
    r.add<PageIndicator, engine::Component>();
    // Only the namespace tells these two from the classes added just above, which are also their
    // bases, so each is given its qualified name.
    r.add<toolkit::PageView, PageView>("zr::toolkit::PageView");
    r.add<toolkit::PageIndicator, PageIndicator>("zr::toolkit::PageIndicator");
    r.add<TSDrawingboard, engine::Component>();
    r.add<Daddy, engine::Component>();
}

}
