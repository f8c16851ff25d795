/*
 * Switches pages behind a loading screen. `GotoScene` notes the old and the new page in static
 * fields, clears up the old page and loads the screen on top of it; the screen's first frame then
 * leads to `Proload`, which unloads the old page, loads the new one and removes the screen. These
 * routines run on `AssetBundleManager`, because the page that asked for the switch ends while they
 * work. `IsLoading` spans the whole switch and keeps a second one out.
 */
#include "game/shell/loading_scene.h"

#include "engine/draw/skeleton.h"
#include "engine/ui/graphic.h"
#include "game/foundation/actions/cc_action_manager.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/level/page/cooking_scene.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/ads/banner_util.h"
#include "game/services/native/ts_native.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/language_manager.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/input/input_tool.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/ui/popup/popup_window_manager.h"

namespace zr {

void LoadingFade::FadeIn(const Callback& done) {
    object()->setActive(true);
    done();
}
void LoadingFade::FadeOut(const Callback& done) {
    object()->setActive(false);
    done();
}

std::string loadingText(float progress) {
    return engine::replaceAll(GameUtil::GetLocalText("UI_loading_progress_text"), "%d", engine::toText(progress));
}

void leavePage() {
    *CookingScene::s_isLanunchEditorLevelId = false;
    InputTool::isOnUI(false);
    AdUtil::getInstance()->isGetfreeRewardReady = false;
    PopupWindow::PopupWindowBase::ClearOnLoading(false);
    // `GotoScene`, which calls this, does not turn touch on again afterwards.
    InputManager::SetTouchEnable(false);
    PlayerPrefsEx::Save();
    PBase::SetSceneTouchEnable(false);
    BannerUtil::getInstance()->HideBanner();
}

// The switch

void LoadingScene::GotoScene(const std::string& toSceneKey, const std::string&, float loadingWait) {
    CurrencyUi::deliverPaid();  // first: what it delivers may leave the page itself
    // Tested after the delivery: if that has started a switch of its own, `IsLoading` is already
    // set and this request is dropped.
    if (*IsLoading) return;
    *PBase::s_bBackGameEnbale = false;
    leavePage();
    *sLastSceneKey = GameUtil::GetPageName(*PBase::s_curRunGameNumber);
    *sNextScene = toSceneKey;
    *sLoadingWait = loadingWait;
    *IsLoading = true;
    silencePage();
    // `Additive` leaves the old page standing under the screen until `Proload` unloads it.
    AssetBundleManager::Instance()->startRoutine(SceneManager::LoadSceneAsync("Loading", engine::SceneMode::Additive));
}

void silencePage() {
    SoundManager::ExecuteEvent("Stopall_SFX");
    PopupWindowManager::getInstance()->closeAll();
    GameUtil::clearAllAudioCount();
    CCActionManager::getInstance()->clearAllActions();
}

void LoadingScene::onAwake() {
    RefreshLoading(0);
    const bool own = TSNative::Instance()->GetChannelName() == "HUAWEI_GAME";
    if (content) content->setActive(!own);
    if (huaweiContent) huaweiContent->setActive(own);
    // The fade is optional: without one an error asks for it, and `onFirstFrame` starts the switch
    // directly.
    mLoadingFadeFunction = get<LoadingFadeBase>();
    if (mLoadingFadeFunction)
        mLoadingFadeFunction->Init();
    else
        engine::logError("需要在此处挂上 LoadingFade 接口来实现切场景动画!");
    if (HealthNoticeGo) HealthNoticeGo->setActive(false);
    showPicture();
    if (GameUtil::IsIpad() && tipDes) {
        engine::TextStyle style = tipDes->style();
        style.align = engine::Align::Top;
        tipDes->setStyle(style);
        tipDes->object()->setLocalPosition({0, -480, 0});
    }
}

void LoadingScene::showPicture() {
    // A language without a picture of its own gets the English one; with neither, the screen goes
    // without.
    auto picture = object()->findDeep("Loading_" + nameOf(currentLanguage()));
    if (!picture) picture = object()->findDeep("Loading_English");
    if (!picture) return;
    picture->setActive(true);
    if (const auto figure = picture->get<engine::Skeleton>()) {
        figure->initialize();
        // The first animation plays once; the second is queued behind it and repeats.
        figure->set(0, "aniIdle", false);
        figure->add(0, "aniShow", true);
    }
}

void LoadingScene::onFirstFrame() {
    // The new page is loaded in `Single` mode, which would otherwise take this screen away too
    // early. `Proload` destroys it at the end instead.
    engine::keep(object());
    const auto go = [self = Ref(this)] { AssetBundleManager::Instance()->startRoutine(Proload(self)); };
    if (mLoadingFadeFunction)
        mLoadingFadeFunction->FadeIn(go);
    else
        go();
}

engine::Routine LoadingScene::Proload(Ref<LoadingScene> self) {
    if (!sLastSceneKey->empty()) co_await engine::unloadScene(*sLastSceneKey);
    // The clock starts after the old page is unloaded, so that time does not count towards
    // `sLoadingWait`.
    const double start = GameUtil::GetMonotonicMilliseconds();
    const auto isDoneProgress = std::make_shared<bool>(false);
    AssetBundleManager::Instance()->startRoutine(DoProgress(self, isDoneProgress));
    co_await SceneManager::LoadSceneAsync(*sNextScene, engine::SceneMode::Single);
    co_await engine::until([isDoneProgress] { return *isDoneProgress; });
    // A wait of this routine, not a delayed call: those end when the new page is left at once.
    const double left = *sLoadingWait - (GameUtil::GetMonotonicMilliseconds() - start) / 1000;
    // With the default of 2 seconds, a page loaded in 0.4 waits for the progress until about 1.0
    // and then 1 second more; one that took 3 leaves -1 and no further wait.
    if (left > 0) co_await engine::seconds(left);
    *IsLoading = false;
    if (self) engine::destroyNow(self->object());
}

engine::Routine LoadingScene::DoProgress(Ref<LoadingScene> self, std::shared_ptr<bool> isDoneProgress) {
    // Each value stands for the seconds beside it, 1 second in all. The bar follows this clock and
    // not the real loading, so it may show 100% while the page still loads.
    static constexpr std::pair<float, double> stages[] = {{0.01f, 0.1}, {0.1f, 0.1}, {0.2f, 0.15}, {0.55f, 0.15},
                                                          {0.75f, 0.1}, {0.9f, 0.2}, {1.f, 0.2}};
    for (const auto& [value, wait] : stages) {
        // Even if the screen is gone, the loop runs on to set the flag, without which `Proload`
        // would wait forever.
        if (self) self->DOValue(value);
        co_await engine::seconds(wait);
    }
    *isDoneProgress = true;
    engine::resources().freeUnused();
}

void LoadingScene::DOValue(float value) {
    RefreshLoading(value * 100);
    if (_loadingProgress) _loadingProgress->setFillAmount(value);
}
void LoadingScene::RefreshLoading(float progress) {
    if (_loading) _loading->setText(loadingText(progress));
}

// Tips

/// No sequence: it would end with the old page's tweens.
void LoadingTipContentController::onAwake() {
    repeat(
        "switchTip", [this] { switchTip(); }, 0, 3);
}

void LoadingTipContentController::switchTip() {
    int index = PlayerPrefsEx::GetInt("LoadingTipContentIndex", 1);
    // Tips run from 1 to 12. Tip 7 uses "UI_loading_tipcontent07" and stores 8; tip 12 stores 13,
    // which the next call turns into 1.
    if (index < 1 || index >= 13) index = 1;
    PlayerPrefsEx::SetInt("LoadingTipContentIndex", index + 1);
    const std::string key = engine::format("UI_loading_tipcontent{0:D2}", index);
    if (const auto label = get<engine::Text>())
        label->setText(GameUtil::GetLocalText("UI_loading_tip") + GameUtil::GetLocalText(key));
    engine::logError("-----------------------", key);
}

}
