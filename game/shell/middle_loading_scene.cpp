/*
 * Replaces the running page with another under a loading screen. A static request stores its
 * options in statics and loads the screen's scene on top of the old page; the screen's component
 * then fades in and runs a coroutine that unloads the old page, optionally ends the managers and
 * takes over the downloaded save, and loads sNextScene alone. The statics carry the request across
 * because the component does not exist yet when the request is made. IsLoading stays set from the
 * accepted request until the new page has loaded, and further requests are dropped meanwhile.
 */
#include "game/shell/middle_loading_scene.h"

#include "engine/ui/graphic.h"
#include "game/config/config_man.h"
#include "game/foundation/singletons.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/account/network_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/account/zr_auth_system.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/game_launch.h"
#include "game/shell/language_manager.h"
#include "game/shell/p_base.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/currency_ui.h"

namespace zr {

namespace {
/// Within one frame and with one write: whenever the game ends, it finds the old save or the new one, whole.
bool restoreDownloadedSave() {
    const auto user = UserDataManager::getInstance();
    if (!user->LoadUserData(user->UpdateData)) return false;  // none has come: the player keeps what is here
    ZRAuthSystem::getInstance()->SaveAuthInfo();
    user->LastSaveTime(user->UpdateTime);  // the cloud text lacks it, and the next check compares it
    PlayerPrefsEx::Save();
    return true;
}
}

void MiddleLoadingScene::GotoScene(float loadingWait, bool ClearGameData) {
    CurrencyUi::deliverPaid();  // first: what it delivers may leave the page itself
    if (*IsLoading) return;
    *sClearGameData = ClearGameData;
    *sLoadingWait = loadingWait;
    // With clearing, the language waits until Proload has rebuilt the managers.
    if (!ClearGameData) LanguageManager::getInstance()->SetUserSelectedLanguage();
    leavePage();
    *sLastSceneKey = GameUtil::GetPageName(*PBase::s_curRunGameNumber);
    *IsLoading = true;
    silencePage();
    // The additive load keeps the old page in place until the screen covers it. No component of
    // this class exists yet, so another object has to run the routine.
    AssetBundleManager::Instance()->startRoutine(
        SceneManager::LoadSceneAsync("MiddleLaunchScene", engine::SceneMode::Additive));
}

void MiddleLoadingScene::onAwake() {
    // The old page is still loaded with its own event system, so the screen's stays off until
    // Proload has unloaded that page.
    if (_EventSystem) _EventSystem->setActive(false);
    start::showLogo(logo);
    mLaunchSceneScript = get<ZRLaunchSceneScript>();
    mLoadingFadeFunction = get<LoadingFadeBase>();
    if (mLoadingFadeFunction)
        mLoadingFadeFunction->Init();
    else
        engine::logError("需要在此处挂上 LoadingFade 接口来实现切场景动画!");
}

void MiddleLoadingScene::onFirstFrame() {
    // The screen has to outlive the single-mode load in Proload, which destroys it by hand at the
    // end.
    engine::keep(object());
    // Passed to FadeIn as its callback, so that the old page is not unloaded in plain view.
    // Without a fade the work starts at once.
    const auto go = [self = Ref(this)] { AssetBundleManager::Instance()->startRoutine(Proload(self)); };
    if (mLoadingFadeFunction)
        mLoadingFadeFunction->FadeIn(go);
    else
        go();
}

void MiddleLoadingScene::progressTo(float part) {
    if (mLaunchSceneScript) mLaunchSceneScript->ProgressTo(part);
}

engine::Routine MiddleLoadingScene::Proload(Ref<MiddleLoadingScene> self) {
    // During the launch no page has been made yet, so there is nothing to unload.
    // PBase::SuperAwake ends that state.
    if (!sLastSceneKey->empty() && !*IsLaunchScene) co_await engine::unloadScene(*sLastSceneKey);
    // After the unloading, when what only the old page used has become free.
    engine::resources().freeUnused();
    if (self->_EventSystem) self->_EventSystem->setActive(true);
    if (*sClearGameData) {
        co_await ClearGameData(self);
        co_await secondPhase(self);
        self->progressTo(1);
        co_await engine::nextFrame();
        LanguageManager::getInstance()->SetUserSelectedLanguage();
    } else {
        start::showLogo(self->logo);
        self->progressTo(0.3f);
        co_await engine::seconds(2);
        self->progressTo(1);
    }
    // Off before the new page arrives: engine::find skips inactive objects, so PBase::onAwake
    // cannot take this one for the page's own.
    if (self->_EventSystem) self->_EventSystem->setActive(false);
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::none;
    co_await SceneManager::LoadSceneAsync(*sNextScene, engine::SceneMode::Single);
    // After the load, so the new page is there when the result is told. hasRestored_ is false when
    // no save could be loaded, and the reload finishes all the same.
    if (*sClearGameData) NetworkManager::getInstance()->endReload(self->hasRestored_);
    *IsLoading = false;
    if (self) engine::destroyNow(self->object());
}

engine::Routine MiddleLoadingScene::ClearGameData(Ref<MiddleLoadingScene> self) {
    self->progressTo(0.1f);
    co_await engine::nextFrame();
    co_await engine::seconds(2);
    Initializer::DestroyWithSave();
    self->progressTo(0.2f);
    co_await engine::nextFrame();
    co_await engine::seconds(2);
    co_await engine::nextFrame();
    self->progressTo(0.3f);
    co_await engine::nextFrame();

    const auto network = NetworkManager::getInstance();
    ZRAuthSystem::getInstance()->SaveAuthInfo();
    network->ForceDownUserDataSilentlyRecycle();
    // The second condition lets a failed download through as well; restoreDownloadedSave then
    // decides whether there is anything to take.
    co_await engine::until([network] { return network->IsForceDownUserDataSuccess || !network->IsForceDowning; });
    self->progressTo(0.4f);
    co_await engine::nextFrame();
    self->hasRestored_ = restoreDownloadedSave();
    Initializer::ClearSingletonStatus();  // not earlier: a manager made meanwhile would keep the old save
    self->progressTo(0.5f);
    co_await engine::nextFrame();

    co_await start::touchTables();
    co_await ConfigMan::getInstance()->PreLoadDataCor();
    start::loadIslands();
    self->progressTo(0.6f);
    // Read anew here, after the restored save is in place and the old singletons are cleared.
    storage().initFromJson();
    co_await engine::nextFrame();
    self->progressTo(0.65f);
    start::repairNewestLevel();
    *sNextScene = GameUtil::GetPageName(start::chooseFirstPage());
    self->progressTo(0.7f);
    co_await engine::nextFrame();
}

// Needs ClearGameData to have run first, since that chooses the sNextScene which is named here.
engine::Routine MiddleLoadingScene::secondPhase(Ref<MiddleLoadingScene> self) {
    DunlinTrackHelper::login();
    start::askForOwnedItems();
    AdUtil::getInstance()->readSave();
    self->progressTo(0.85f);
    GameDataManager::setRunPageName(*sNextScene);
    co_await engine::nextFrame();
}

}
