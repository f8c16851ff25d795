/*
 * Runs the life that pages share: it starts managers and shared objects on awake, polls until the
 * loading screen is gone, then handles the back key, focus and playing time until the page ends.
 * The engine's callbacks keep the order, and the virtual Super steps and OnFinishLoading are where
 * a page adds its own work. An exception during awake or the first frame ends the game through
 * endWithPage. The current page, the EventSystem and the back key switch are static, so they are
 * shared between pages and with code that holds no page.
 */
#include "game/shell/p_base.h"

#include "engine/app/app.h"
#include "engine/core/faults.h"
#include "engine/data/preferences.h"
#include "engine/ui/input.h"
#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/foundation/actions/cc_action_manager.h"
#include "game/foundation/input/drag_manager.h"
#include "game/foundation/input/input_manager.h"
#include "game/level/difficulty/ab_test.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/native/qv_application.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/shell/application_scene.h"
#include "game/shell/game_launch.h"
#include "game/shell/language_manager.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/page_failure.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/dialogs/account_popups.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/ui/popup/popup_window_manager.h"

namespace zr {

const engine::OrderedMap<PageNumber, std::string>& PBase::gamename() {
    static const engine::OrderedMap<PageNumber, std::string> scenes = [] {
        engine::OrderedMap<PageNumber, std::string> all;
        // A page number missing from this list has no entry in the map, so a new page must be
        // added here too.
        for (const PageNumber page : {PageNumber::None, PageNumber::P000, PageNumber::P001, PageNumber::P002})
            all.set(page, GameUtil::GetPageName(page));
        return all;
    }();
    return scenes;
}

// Touch

void PBase::SetSceneTouchEnable(bool isEnable) {
    // Looked up only while no reference is held. Once switched off, the object could not be found
    // again, and touch could not be switched back on.
    if (!*EventSystem) *EventSystem = engine::find("EventSystem");
    if (*EventSystem) (*EventSystem)->setActive(isEnable);
}
// Without an EventSystem the answer is true, as nothing has been switched off.
bool PBase::IsSceneTouchEable() { return !*EventSystem || (*EventSystem)->isActive(); }

// Creation

namespace {
// Stays empty until a page fails; pageFailure hands it out.
engine::Static<std::string> failure;

// Runs one stage of a page's construction. The first std::exception skips the rest of that stage
// and ends the game; other thrown types pass through.
template <class Step>
void build(PBase& page, Step step) {
    try {
        step();
    } catch (const std::exception& error) { endWithPage(page, error); }
}
}

// The message is stored before anything else, so pageFailure can already give it while the game is
// shutting down.
void endWithPage(PBase& page, const std::exception& error) {
    *failure =
        engine::concat("the page ", GameUtil::GetPageName(page.GetPageNum()), " cannot be shown: ", error.what());
    engine::logFault(*failure);
    page.setEnabled(false);  // what is half built does not start
    engine::quitGame();
}
const std::string& pageFailure() { return *failure; }

void PBase::onAwake() {
    build(*this, [this] {
        subscribe({on<BACKGAME_ENBALE_EVENT>(this, &PBase::OnBackGameEnable)});
        LanguageManager::getInstance()->SetUserSelectedLanguage();
        engine::input().multiTouch = false;
        // Before startManagers, so that the managers start with the save record loaded.
        storage().initFromJson();
        startManagers();

        *s_curRunGameNumber = getStartGameNumber();
        *EventSystem = engine::find("EventSystem");
        GameDataManager::setRunPageName(GameUtil::GetPageName(GetPageNum()));

        // One kept object serves all pages: the first page creates it and later ones find it by
        // name. DragManager is checked separately, since the receiver may exist without it.
        ObjectRef receiver = engine::find("_TSLibraryVesta_");
        if (!receiver) {
            receiver = engine::create("_TSLibraryVesta_");
            receiver->add<QVApplication>();
            engine::keep(receiver);
        }
        if (!Sable::DragManager::Instance()) receiver->add<Sable::DragManager>();

        // isMainPage reads s_curRunGameNumber, so this must follow its assignment above.
        if (isMainPage()) CommonUI::Create();
        // Virtual, and placed after the managers and the HUD so that a page's override can use
        // both.
        SuperAwake();
        resetDailyCounters();
        *playingTime = PlayerPrefsEx::GetInt("playingTime");
        // Starts only after playingTime has been read; an earlier tick would write a count from
        // the wrong base over the stored one.
        repeat(
            "CalculateTime", [this] { CalculateTime(); }, 0, 1);
    });
}

// Runs on each page's awake, while the managers are singletons that can outlast a page. Whatever
// is added here has to bear being started again.
void PBase::startManagers() {
    BoostsMan::getInstance()->Startup();
    Timer::getInstance()->Startup();
    GlobalConfig::getInstance()->Startup();
    ConfigMan::getInstance()->Startup();
    AdControlMan::getInstance()->Startup();
    IslandMan::getInstance()->Startup();
    GuiderMan::getInstance()->Init();
    GameMan::getInstance()->onGameReady();
    InputManager::getInstance()->Startup();
    InputMultiTouchManager::getInstance()->Startup();
    CCActionManager::getInstance()->Startup();
    BMUtils::getInstance()->Startup();
    NewDailyTaskMan::getInstance()->Startup();
    PopupWindowManager::getInstance()->InitBlackOverLay();
    ABTest::onGetABTestFromProfile();
}

// Zeroes the daily counters when the day has changed since the stored stamp. With a stamp from day
// 100 that believedTime lets stand, and today being day 101, the four counters become 0 and the
// stamp becomes now; the next page on day 101 returns early. Without a stamp the counters are left
// alone and only the stamp is written.
void PBase::resetDailyCounters() {
    const std::string key = "FreeCoinAndDiamondCreatTime";
    const double now = GameUtil::GetTimeStampMilliseconds();
    std::optional<double> stamp;
    PlayerPrefsEx::ReadText(key, [&](const std::string& text) {
        // An empty text counts as no stamp, not as time zero, which would look like another day
        // and cause a reset.
        if (!text.empty()) stamp = engine::parseDouble(text);
    });
    const int today = Util::getDayByTs(now);
    if (stamp && believedTime(key, Util::getDayByTs(*stamp), today) == today) return;
    if (stamp)
        for (const char* counter :
             {"PopupFreeDiamond", "PopupFreeCoin", "PopupPowerWatchAdTimes", "PopupBillWinDoubleCoinTimes"})
            PlayerPrefsEx::SetInt(counter, 0);
    PlayerPrefsEx::SetString(key, engine::toText(now));
}

// The static holds the running count and the stored value is overwritten, not added to: 120 read
// on awake becomes 121 on the first tick.
void PBase::CalculateTime() { PlayerPrefsEx::SetInt("playingTime", ++*playingTime); }

// Clearing IsLaunchScene here tells MiddleLoadingScene that there is now a page to unload on the
// next reload. An override that skipped the base would leave that page loaded.
void PBase::SuperAwake() {
    AdUtil::getInstance()->Startup();
    GameMan::getInstance()->start();
    *MiddleLoadingScene::IsLaunchScene = false;
    NetworkManager::getInstance()->CheckMailAndAutoUploadData();
}

// The end of loading

namespace {
/// The disk is full, as a rule. The game goes on trying, and once is enough.
void tellOfFailedSave() {
    static engine::Static<bool> isTold;
    // hasFailed is asked first, so an arrival without a failure does not use up the one notice.
    if (!engine::preferences().hasFailed() || std::exchange(*isTold, true)) return;
    using PopupWindow::PopupFacebookNotice02;
    const auto notice = PopupWindow::PopupWindowFactory::Create<PopupFacebookNotice02>();
    if (!notice) return;
    notice->Show("PopupUI5", true, "Common_PopupNormal");  // above what the arrival opens
    notice->RefreshNotice("UI_save_failed");
}
}

void PBase::onFirstFrame() {
    build(*this, [this] {
        SuperStart();
        // Begins after SuperStart, so OnFinishLoading cannot come before the first-frame step is
        // complete.
        repeat(
            "OnIsLoadingCheck", [this] { OnIsLoadingCheck(); }, 0.1, 0.1);
    });
}

// SuperDestroy removes the same pair of object and method; the two must stay alike, or the
// listener would outlive the page.
void PBase::SuperStart() { TSNative::Instance()->OnRewardedVideoClose.add({this, &PBase::OnNotifyGetFree}); }

void PBase::OnIsLoadingCheck() {
    if (*LoadingScene::IsLoading) return;
    // Stopped before the call, so that OnFinishLoading runs once for a page.
    stopRepeating("OnIsLoadingCheck");
    OnFinishLoading();
}

void PBase::OnFinishLoading() {
    *s_bBackGameEnbale = getStartGameNumber() != PageNumber::P001;  // a level switches it on by itself
    // Measured once, by whichever page first finishes loading: the time now less the launch's
    // start time.
    if (*VestaGameLaunch::s_FirstGameLaunch) {
        *VestaGameLaunch::s_FirstGameLaunch = false;
        const int64_t now = GameUtil::GetLocalTimeNow();
        engine::logError("---------------EndTime:", now);
        BrightmoorHelper::Track("load", {now - *VestaGameLaunch::s_GameLaunchStartTime});
    }
    if (GetPageNum() == PageNumber::P000) tellOfFailedSave();
    // What follows belongs to the level page only; common work goes above this line.
    if (GetPageNum() != PageNumber::P001) return;
    if (*Config::s_isOpenCheatSystem && GameUI)
        GameUtil::InstantiateDump("Prefabs/CheatButton.prefab", GameUI->findDeep("Screen_BottomLeft"));
    BrightmoorHelper::Track("enter", {2});
}

// Back key

void PBase::OnBackGameEnable(std::optional<bool> enable) {
    // An event without a value leaves the switch as it is.
    if (enable) *s_bBackGameEnbale = *enable;
}

void PBase::onLateFrame() {
    VestaGameLaunch::hideRuntimeDebugNumber();
    if (engine::input().backKey()) onBackKey();
}

// The first checks drop the key while something must not be interrupted: a login, a leading guide,
// a gift being opened, or a tutorial other than a new food's or an unforced one. After that the
// key goes to one receiver: the open window, else the level, else the question on other pages.
void PBase::onBackKey() {
    if (!*s_bBackGameEnbale || NetworkManager::getInstance()->isLoginFaceBook) return;
    if (GuiderMan::getInstance()->isLeading() || NewDailyTaskMan::getInstance()->IsClickGift) return;
    const auto tutorial = FTEMan::getInstance();
    if (tutorial->inDoing() && !tutorial->isNewFoodDoing() && !tutorial->isUnforcedNewguide()) return;
    using PopupWindow::PopupWindowBase;
    const auto top = PopupWindowBase::getTopWindow();
    if (top && top->GetState() > PopupWindowBase::WindowState::ShowComplete) return;  // it closes, and counts no more
    // While windows are open the key goes no further. One that is still opening has not reached
    // ShowComplete, so the key is swallowed and neither the level nor the question hears it.
    if (*PopupWindowBase::openedWindowNums > 0) {
        if (top && top->GetState() == PopupWindowBase::WindowState::ShowComplete) top->EscapeEvent();
    } else if (GetPageNum() == PageNumber::P001) {
        dispatch<AFTER_TRIGGER_BACK_EVENT>();
    } else if (InputManager::GetTouchEnable()) {  // a lesson may be about to begin, and would darken the question
        if (const auto question = PopupWindow::PopupCommonYesOrNo::create()) question->Show();
    }
}

// Focus

void PBase::onFocus(bool gained) {
    // m_bPauseGame remembers whether the loss of focus was announced. The return is announced only
    // then, even if the back key switch has changed meanwhile, so listeners get EVENT_HIDE in
    // pairs: false on leaving, true on coming back.
    if (gained) {
        engine::logInfo("...........游戏进入前台");
        if (m_bPauseGame) dispatch<EVENT_HIDE>(true);
    } else {
        engine::logError("...........游戏进入后台");
        m_bPauseGame = *s_bBackGameEnbale;
        if (m_bPauseGame) dispatch<EVENT_HIDE>(false);
    }
}

// Small things

std::string PBase::QueryCurrentPage() const {
    return std::string(engine::enumNames<PageNumber>().nameOf(int(GetPageNum())));
}

bool PBase::ShowBlockAccount() {
    engine::logError("[ShowBlockAccount]");
    if (GetPageNum() != PageNumber::P000) {
        engine::logError("[ShowBlockAccount]", QueryCurrentPage());
        return false;
    }
    // No window is created for a player who is not banned. That case and a failed creation both
    // end in the null check below and return false.
    const auto notice = ServerConfigManager::getInstance()->IsBanAccount
                            ? PopupWindow::PopupWindowFactory::Create<PopupWindow::BlockAccount>()
                            : nullptr;
    if (!notice) {
        engine::logError("[ShowBlockAccount]IsBanAccount = false");
        return false;
    }
    engine::logError("[ShowBlockAccount]blockAccount show");
    notice->Show("Watermark");
    return true;
}

// The end

void PBase::onQuit() { PlayerPrefsEx::Save(); }

// Takes back what SuperStart registered and notes this page as the one ended last.
void PBase::SuperDestroy() {
    engine::killAllTweens();
    *s_lastGameNumber = getStartGameNumber();
    TSNative::Instance()->OnRewardedVideoClose.remove({this, &PBase::OnNotifyGetFree});
}

// The timer stops first, so it cannot tick during the teardown. EventSystem is emptied at the end,
// so that a later SetSceneTouchEnable searches again and does not use the ended page's object.
void PBase::onDestroy() {
    stopRepeating("CalculateTime");
    SuperDestroy();
    unsubscribe({on<BACKGAME_ENBALE_EVENT>(this, &PBase::OnBackGameEnable)});
    *EventSystem = nullptr;
}

engine::Routine PBase::InitBm() {
    return ApplicationScene::InitBm([] { return true; });
}

}
