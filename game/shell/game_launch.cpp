/*
 * Takes the game from its first scene to its first page. `GameLaunchPrefab` does this in a chain
 * of routines: `launch` waits for the preloaded bundles, loads tables, configuration and save,
 * picks the page and hands over to `enterFirstPage`, which waits for server answers and prompts
 * and then opens it. Progress goes to the `ZRLaunchSceneScript` found in the scene, rising from
 * 0.05 to 0.98. The order matters, because later steps read what earlier ones left. The functions
 * in `start` hold the steps that do not need the launch object.
 */
#include "game/shell/game_launch.h"

#include "engine/core/faults.h"
#include "engine/ui/graphic.h"
#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/config/tables/all.h"
#include "game/level/page/cooking_scene.h"
#include "game/services/account/network_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/qv_application.h"
#include "game/services/native/ts_native.h"
#include "game/services/promotion/promote_manager.h"
#include "game/services/server_config_manager.h"
#include "game/services/time_setting_asset.h"
#include "game/shell/application_scene.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/language_manager.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/resources_manager.h"
#include "game/sound/sound_manager.h"
#include "game/sound/ts_sound_script.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/ui/widgets/anchors.h"
#include "game/ui/widgets/culture.h"

namespace zr {

void start::prepare() {
    TimeSettingAsset::InitLoader();
    TSLibraryVestaSound::SoundEnterScript::SoundObjectInit();
    TAMSOR::MoreGame::Initializer::InitLoader();
}

// Steps that are shared

void start::showLogo(const Ref<engine::Image>& logo) {
    // German asks for "LaunchScene/logo_German". If there is no such picture, the logo keeps the
    // one it has.
    const auto sprite = ResourcesManager::Load<engine::Sprite>("LaunchScene/logo_" + nameOf(currentLanguage()), false);
    if (!sprite || !logo) return;
    logo->setSprite(sprite);
    logo->setNativeSize();
}

// Yields after tables 1, 9, 17 and so on, so one table is loaded before the first wait and up to
// eight between later ones. The multimap sorts by `launchPlace` and keeps equal places in the
// order of `allTables`; a place of 0 leaves a table out.
engine::Routine start::touchTables() {
    std::multimap<int, const void* (*)()> tables;
    for (const TableInfo& table : allTables())
        if (table.launchPlace) tables.emplace(table.launchPlace, table.loaded);
    constexpr size_t kTablesAFrame = 8;  // a few milliseconds together
    for (size_t i = 0; const auto& [place, load] : tables) {
        load();
        if (i++ % kTablesAFrame == 0) co_await engine::nextFrame();
    }
}

void start::loadIslands() {
    const auto config = ConfigMan::getInstance();
    config->loadIslandLevelConfigsByIslands(config->isLandList);
}

// Tries the highest level of the first island, then the first level to unlock. If neither has a
// configuration, the id stays empty.
void start::repairNewestLevel() {
    if (!UserDataManager::getInstance()->MaxUnlockLevelId().empty()) return;
    auto level = LevelHelper::GetMaxLevelConfig(engine::toText(GlobalConfig::firstIslandId));
    if (!level) level = IslandMan::getInstance()->getLevelConfig(GlobalConfig::firstUnlockLevelId);
    if (level) UserDataManager::getInstance()->MaxUnlockLevelId(level->levelId);
}

// A player who has not passed the first level goes straight into it, unless the energy is used up.
// That branch also stores the level to enter, since the returned page number does not say which
// one.
PageNumber start::chooseFirstPage() {
    if (LevelHelper::isPassedFirstLevel() || EnergyMan::getInstance()->isOutOfEnergy()) return PageNumber::P000;
    BMUtils::getInstance()->SetBMLevelStartSource(BMLevelStartSource::FirstGameLaunch);
    GameWorld::getInstance()->LastEnterLevel(
        IslandMan::getInstance()->getLevelConfig(GlobalConfig::firstUnlockLevelId));
    return PageNumber::P001;
}

void start::askForOwnedItems() {
    engine::logInfo("CHANNEL:", TSNative::Instance()->GetChannelName());
    TSNative::Instance()->CallAction_Void_Callback(137, -1, "", [](int tag, const std::string& item) {
        // Only an answer with tag -1 and an item marks something as bought.
        if (tag == -1 && !item.empty()) TSNative::Instance()->SetInAppPurchased(item, true);
    });
}

// First launch

void VestaGameLaunch::onFirstFrame() {
    *s_GameLaunchStartTime = GameUtil::GetLocalTimeNow();
    engine::logError("---------------StartTime:", *s_GameLaunchStartTime);
    const auto settings = SettingReader::ScriptableObject();
    const bool logs = settings && settings->IsLogEnabled;
    // The messages say that logging is on and must be turned off for a release package, or that it
    // is off and can be turned on for debugging. They are written before the setting is applied,
    // so turning logging off here does not suppress them.
    engine::logInfo(logs ? "SettingAsset中日志已开启，上线包请关闭！！"
                         : "SettingAsset中日志已关闭，需要调试请打开！！");
    engine::setLogEnabled(logs);
}

// The view

void ZRLaunchSceneScript::onAwake() {
    if (version) version->setText(TSNative::Instance()->GetThisAppVerName());
    ProgressBar = ProgressBar_EN;
}
// A fill begun by `ProgressToCoroutine` may still be running and must not outlive the bar.
void ZRLaunchSceneScript::onDestroy() { engine::killTweensOf(ProgressBar); }

void ZRLaunchSceneScript::ProgressTo(float p) {
    // The text counts to 100 and the bar to 1: for 0.5 the text gets 50 and the bar is half full.
    RefreshLoading(p * 100);
    if (ProgressBar) ProgressBar->setFillAmount(p);
}
void ZRLaunchSceneScript::RefreshLoading(float progress) {
    if (_loading) _loading->setText(loadingText(progress));
}
// Moves only the bar; the text keeps its number. Without a bar it ends at once.
engine::Routine ZRLaunchSceneScript::ProgressToCoroutine(float p) {
    if (ProgressBar) co_await engine::fillTo(ProgressBar, p, 0.3);
}

void SwitchHuaweiLogo::onAwake() {
    const bool own = TSNative::Instance()->GetChannelName() == "HUAWEI";
    if (logo) logo->setActive(!own);
    if (logo_huawei) logo_huawei->setActive(own);
}

// The launch

void GameLaunchPrefab::onAwake() {
    *CookingScene::s_isLanunchEditorLevelId = false;
    // Has to come before `showLogo`, which reads the language that this writes into the settings
    // asset.
    LanguageManager::getInstance()->SetUserSelectedLanguage();
    *MiddleLoadingScene::IsLaunchScene = true;
    GameDataManager::setRunPageName("");
    ServerConfigManager::getInstance()->Startup();
    start::showLogo(logo);
}

void GameLaunchPrefab::onFirstFrame() { startRoutine(launch()); }

engine::Routine GameLaunchPrefab::launch() {
    // The labels stay hidden until the bundles are ready and their fonts have been refreshed.
    for (const auto& label : {loadingTip, loadingProgress})
        if (label) label->object()->setActive(false);
    const auto bundles = AssetBundleManager::Instance();
    co_await engine::until([bundles] { return bundles->isPreloadAssetReady; });

    engine::logError("---------------------isPreloadAssetReady ok");
    for (const auto& label : {loadingProgress, loadingTip}) {
        if (!label) continue;
        if (const auto font = label->get<TextMeshProFontAdaptor>()) font->RefreshTextMeshPro(-1);
        label->object()->setActive(true);
    }
    Tamsor2DURP::getInstance()->ModifyURPRenderScale();
    mLaunchSceneScript = engine::findFirst<ZRLaunchSceneScript>();
    mLaunchSceneScript->ProgressTo(0.05f);
    co_await start::touchTables();
    mLaunchSceneScript->ProgressTo(0.08f);
    co_await ConfigMan::getInstance()->PreLoadDataCor();
    mLaunchSceneScript->ProgressTo(0.1f);
    co_await loadGameData();

    // Comes after `loadGameData`, which reads the level lists and the save, and before the choice
    // of a page.
    start::repairNewestLevel();
    createApplicationObject();
    chooseFirstPage();
    *Config::s_isDataInited = true;
    co_await engine::until([bundles] { return bundles->WaitForLaunch(); });

    SoundManager::PreloadTSSoundResources();
    mLaunchSceneScript->ProgressTo(0.6f);
    startRoutine(enterFirstPage());
}

engine::Routine GameLaunchPrefab::loadGameData() {
    mLaunchSceneScript->ProgressTo(0.3f);
    // The steps that follow block, so a frame passes first to let the bar be drawn.
    co_await engine::nextFrame();
    start::loadIslands();
    mLaunchSceneScript->ProgressTo(0.4f);
    storage().initFromJson();
    co_await engine::nextFrame();
    mLaunchSceneScript->ProgressTo(0.5f);
}

void GameLaunchPrefab::createApplicationObject() {
    // If an application object already exists, no second one is made.
    if (engine::findFirst<QVApplication>()) return;
    const auto receiver = ResourcesManager::Load<engine::Template>("Prefabs/_TSLibraryVesta_", true);
    if (receiver) engine::instantiate(receiver)->add<ApplicationScene>();
}

// Later choices win: the player's own page, then `begin->page`, then `begin->level`, which forces
// the level page. The player's choice is worked out in any case, so the level it stores is set
// even when `begin` replaces the page. An unknown level is logged and the page chosen so far
// stays.
void GameLaunchPrefab::chooseFirstPage() {
    sceneName = GameUtil::GetPageName(start::chooseFirstPage());
    if (!begin->page.empty()) sceneName = begin->page;
    if (begin->level.empty()) return;
    const auto islands = IslandMan::getInstance();
    const auto level = islands->getLevelConfig(Util::toId(begin->level));
    if (!level) return engine::logFault("there is no level ", begin->level);
    // Read before `moveTo`, so that the island from before the visit can be written back. With a
    // highest island of 3 and a level on island 5, 5 > 3 holds and `home` is stored as the last
    // island again.
    const int home = islands->getLastIslandId();
    GameWorld::getInstance()->moveTo(level);
    if (islands->getCurrentIslandID() > islands->getMaxIslandId())  // a visit: nothing there is open yet
        PlayerPrefsEx::SetInt(IslandMan::getLastIslandIdKey(), home);
    sceneName = GameUtil::GetPageName(PageNumber::P001);
}

engine::Routine GameLaunchPrefab::enterFirstPage() {
    mLaunchSceneScript->ProgressTo(0.65f);
    DunlinTrackHelper::login();
    BMUtils::getInstance()->Startup();
    // The wait lasts while the flag is true and ends when it turns false.
    co_await engine::until([] { return !ServerConfigManager::getInstance()->IsGetSwitchConfig; });
    if (ServerConfigManager::getInstance()->CheckAppVersion())
        if (const auto prompt = PopupWindow::PopupWindowFactory::Create<PopupWindow::PopupUpdateTips>()) {
            prompt->Show();
            prompt->RefreshUI(ServerConfigManager::getInstance()->IsForceUpdate());
            // Holds the launch until the prompt is passed. Testing the reference as well keeps a
            // prompt that is gone from blocking the launch for good.
            co_await engine::until([prompt] { return !prompt || prompt->IsPass; });
        }

    start::askForOwnedItems();
    TSNative::Instance()->Start();
    mLaunchSceneScript->ProgressTo(0.85f);
    co_await WaitUntilSceneIsReady(sceneName);
    mLaunchSceneScript->ProgressTo(0.9f);
    co_await engine::until([] { return !NetworkManager::getInstance()->IsShowChooseProfileWindows; });

    GameDataManager::setRunPageName(sceneName);
    if (sceneName == GameUtil::GetPageName(PageNumber::P000)) {  // stays above the map until that has built itself
        // Loading in `Single` mode removes the launch scene with its objects, so for the map this
        // one must be kept and handed to `GameWorld`. For a level it goes with the scene.
        engine::keep(object());
        GameWorld::getInstance()->lacunchCanvas = object();
    }
    mLaunchSceneScript->ProgressTo(0.98f);
    if (_EventSystem) _EventSystem->setActive(false);
    co_await SceneManager::LoadSceneAsync(sceneName, engine::SceneMode::Single);
}

}
