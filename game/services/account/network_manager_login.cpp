// What the player sees of the account: signing in and out, the first reward, the choice between two saves.
#include "game/config/level_config.h"
#include "game/foundation/once.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/services/account/fire_auth_manager.h"
#include "game/services/account/network_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/server_config_manager.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/ui/dialogs/account_popups.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

using namespace PopupWindow;

constexpr const char* kLoadingName = "PopupLoginLoading";
constexpr const char* kFirstLoginReward = "50301";
constexpr const char* kRewardReason = "facebook_login";
// Goes to SendShowDialogBM as the popupSrc of an invitation that ShowAutoLoginRewardDialog opens.
constexpr int kAskedOnArrival = 93;

enum Step { kStarted = 1, kSucceeded, kFailed, kChosen };
enum Way { kFromInvitation = 1, kDirectly };

void track(const BrightmoorHelper::Values& values) { BrightmoorHelper::Track("accountLogin", values); }

/// Above all other popups and the guides.
template <class T>
Ref<T> showOnTop() {
    const auto popup = PopupWindowFactory::Create<T>();
    if (popup) popup->Show("PopupUI5", true, "Common_PopupNormal");
    return popup;
}

void showNotice(const std::string& key) {
    if (const auto notice = showOnTop<PopupFacebookNotice02>()) notice->RefreshNotice(key);
}

void showLoading() {
    const ObjectRef layer = engine::find("PopupLogin");
    if (!layer) return;
    if (const auto overlay = GameUtil::InstantiateDump("Prefabs/PopupWindows/FaceBook/PopupLoginLoading.prefab", layer))
        overlay->setName(kLoadingName);
}

void hideLoading() {
    if (const ObjectRef layer = engine::find("PopupLogin")) engine::destroy(layer->find(kLoadingName));
}

void storeLogin() {
    ZRAuthSystem::getInstance()->SaveAuthInfo();
    PlayerPrefsEx::Save();
}

// Waits out the sign-in, the choice between two saves and whatever popup is on top, such as a
// notice or the reward, before it calls `next`.
engine::Routine goOnAfterSignIn(Once<> next) {
    co_await engine::until([] {
        const auto account = NetworkManager::getInstance();
        return !account->isLoginFaceBook && !account->IsShowChooseProfileWindows && !PopupWindowBase::getTopWindow();
    });
    next();
}

}

// Signing in

void NetworkManager::listenToLogins() {
    // The exchange lets only the first call register; a second handler would run onLogin twice for
    // one answer.
    if (!std::exchange(isListening_, true))
        FireAuthManager::getInstance()->loginCallback.add({this, &NetworkManager::onLogin});
}

// While the first reward is still open, the invitation comes first and _Login waits for its
// LoginCallback; otherwise the sign-in starts at once. The platform is kept in _platform because
// that callback and the later tracking read it after this call has returned.
void NetworkManager::LoginAuthSystem(ZRAuthLoginPlatform platform, int popupSrc) {
    if (ZRAuthSystem::getInstance()->IsLogin()) return;
    // Drops an earlier invitation, so that onLogin cannot hide one that does not belong to this
    // attempt.
    popupFacebookConnect = nullptr;
    _platform = platform;
    if (UserDataManager::getInstance()->IsGetFirstLoginReward()) {
        ShowFirstLoginRewardDialog(platform, popupSrc);
        return;
    }
    track({kStarted, _platform, "", "", kDirectly});
    _Login();
}

Ref<PopupFacebookConnect> NetworkManager::ShowFirstLoginRewardDialog(ZRAuthLoginPlatform platform, int popupSrc) {
    _platform = platform;
    popupFacebookConnect = showOnTop<PopupFacebookConnect>();
    if (!popupFacebookConnect) return nullptr;
    popupFacebookConnect->SendShowDialogBM(popupSrc);
    popupFacebookConnect->LoginCallback = [this] {
        track({kStarted, _platform, "", "", kFromInvitation});
        _Login();
    };
    // Closing gives up the attempt: the flag has to fall, or _Login would turn away the next one.
    popupFacebookConnect->CloseAction = [this] { isLoginFaceBook = false; };
    return popupFacebookConnect;
}

void NetworkManager::ShowAutoLoginRewardDialog(ZRAuthLoginPlatform platform) {
    const auto page = engine::findFirst<PBase>();
    const Once<> next(page.get(), [] { dispatch<ISLAND_CHECK_NEXT>(); });
    const auto invitation = ShowFirstLoginRewardDialog(platform, kAskedOnArrival);
    if (!invitation) return;
    invitation->CloseAction = [this, next] {
        isLoginFaceBook = false;
        next();
    };
    if (page) page->startRoutine(goOnAfterSignIn(next));  // a sign-in hides the invitation without its close action
}

void NetworkManager::_Login() {
    // IsLogin is tested first, so a player who is signed in leaves the flag alone. Otherwise the
    // exchange sets it and turns away a second call while one attempt runs.
    if (ZRAuthSystem::getInstance()->IsLogin() || std::exchange(isLoginFaceBook, true)) return;
    showLoading();
    hasLoginTimedOut_ = false;
    // The number ties the timer to its attempt: if attempt 1 fails early and attempt 2 starts, the
    // timer of 1 finds loginAttempts_ at 2 and does nothing. It also does nothing once
    // isLoginCheckAuth is set, so the limit covers the platform's answer and not the download
    // after it.
    engine::delay(kSignInTimeOut, this, [this, attempt = ++loginAttempts_] {
        if (attempt != loginAttempts_ || !isLoginFaceBook || isLoginCheckAuth) return;
        hasLoginTimedOut_ = true;
        failLogin(failReasonByNetwork());
    });
    if (_platform == ZRAuthLoginPlatform::FaceBook) FireAuthManager::getInstance()->FaceBookSignIn();
    if (_platform == ZRAuthLoginPlatform::Google) FireAuthManager::getInstance()->GoogleSignIn();
}

void NetworkManager::failLogin(LoginFailReason reason) {
    hideLoading();
    isLoginFaceBook = false;
    ShowLoginFailDialog(reason);
}

void NetworkManager::onLogin(ZRAuthLoginPlatform platform, const AuthInfo* info, bool success, LoginFailReason reason) {
    if (ZRAuthSystem::getInstance()->IsLogin()) return;  // a late answer; another attempt has succeeded
    // True when the timer has already shown the failure. A late failure then stays silent, while a
    // late success still signs the player in.
    const bool wasTold = std::exchange(hasLoginTimedOut_, false);
    if (!success) {
        if (!wasTold) failLogin(reason);
        return;
    }
    if (const auto invitation = std::exchange(popupFacebookConnect, nullptr)) invitation->Hide();
    // From here the timer in _Login leaves this attempt alone; onFirstDownload or forgetLogin
    // clears the flag.
    isLoginCheckAuth = true;
    isServerSaveUndecided_ = true;
    const auto login = ZRAuthSystem::getInstance();
    // Setting LoginState makes IsLogin true, which the download below requires. So far the login
    // is in memory only; storeLogin waits until it is settled which save counts.
    login->LoginState = platform;
    login->UserId = info->userid;
    login->LoginName = info->name;
    engine::logInfo(nameOf(platform), ",", info->userid);
    TryDownloadUserDataInSilentlyRecycle();
}

void NetworkManager::TryDownloadUserDataInSilentlyRecycle() {
    const auto login = ZRAuthSystem::getInstance();
    if (!login->IsLogin()) {
        engine::logInfo("未登录账号");
        isLoginFaceBook = false;
        return;
    }
    engine::logInfo("---Start DownLoad UserData---  state=", nameOf(login->LoginState), " id=", login->UserId);
    // forgetLogin raises logouts_, so the answer to a download begun before it no longer matches:
    // begun at 2, now 3, dropped. Otherwise it could act for an account that has been left.
    startRoutine(download([this, logouts = logouts_](const Answer& answer) {
        if (logouts == logouts_) onFirstDownload(answer.reply);
    }));
}

// Ends the attempt. No reply undoes the login, a reply that is not accepted keeps it in memory,
// and a save judged Other returns before anything is uploaded or stored. The remaining cases
// upload and store the login, and those other than Ours also try for the first reward.
void NetworkManager::onFirstDownload(const std::optional<CloudReply>& reply) {
    hideLoading();
    isLoginFaceBook = false;
    isLoginCheckAuth = false;
    if (!reply) {
        forgetLogin();
        return ShowDownloadDataFailDialog();
    }
    const auto login = ZRAuthSystem::getInstance();
    DunlinTrackHelper::SendLoginChannel(login->LoginState);
    DunlinTrackHelper::SendUserLogin(login->UserId, login->LoginState);
    DunlinTrackHelper::SendFirstLoginData();
    DunlinTrackHelper::SendLastLoginData();
    track({kSucceeded, _platform});
    dispatch<FACEBOOK_IS_LOGIN_IN>(true);

    if (!reply->isAccepted()) return;  // signed in for this run only
    const ServerSave save = judge(*reply);
    if (save == ServerSave::Other) return;
    uploadProgress();
    if (save != ServerSave::Ours) ShowFirstLoginReward();
    // Comes after the reward, so the same save also holds the closed reward flag.
    storeLogin();
    if (save == ServerSave::Damaged) showNotice("UI_account_damaged_save");
}

void NetworkManager::ShowLoginFailDialog(LoginFailReason reason) {
    track({kFailed, _platform, reason});
    showNotice("UI_facebook_bindfaild");
}

void NetworkManager::ShowDownloadDataFailDialog() {
    track({kFailed, _platform, failReasonByNetwork()});
    showNotice("UI_facebook_failedlink");
}

void NetworkManager::ShowFirstLoginReward() {
    const auto user = UserDataManager::getInstance();
    if (!user->IsGetFirstLoginReward()) return;
    engine::logInfo("ShowFirstLoginReward");
    // Closed before anything is handed out, so a second call returns above and the reward is given
    // once. It stays closed even if the list turns out empty.
    user->IsGetFirstLoginReward(false);
    const auto rewards = RewardsMan::getInstance();
    std::vector<RewardData> goods;
    std::vector<Reward> flying;
    for (const NewReward& good : rewards->GetNewReward(kFirstLoginReward)) {
        goods.push_back({rewards->getRewardCfg(good.id), good.count});
        flying.emplace_back(Util::toId(good.id), good.count);
    }
    if (goods.empty()) return;
    // The goods are booked here, at once. The flight after the popup passes onlyAni and just shows
    // them, so a missing popup costs the player nothing.
    rewards->AddRewardsData(goods, kRewardReason, ResourcesFromType::get_fblogin);
    const auto fly = [flying] {
        RewardsMan::getInstance()->addRewardsWithAnimation(flying, kRewardReason, ResourcesFromType::get_fblogin,
                                                           {.onlyAni = true});
    };
    if (const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>())
        popup->showGoods(
            goods, [fly] { engine::delay(0.1, fly); }, "Common_PopupSpecial");
}

// Two saves

void NetworkManager::OnGameDataChangedEvent() {
    if (IsShowChooseProfileWindows) return;
    const auto user = UserDataManager::getInstance();
    const auto localLevel = IslandMan::getInstance()->getLevelConfig(Util::toId(user->MaxUnlockLevelId()));
    const auto serverLevel = IslandMan::getInstance()->getLevelConfig(user->GetServerMaxUnlockLevelId());
    // A server level that the config does not know cannot be compared, so the player gets a notice
    // instead of a choice. The exchange stands last: the flag is set only when the notice is due,
    // and forgetLogin resets it.
    if (localLevel && !serverLevel && !std::exchange(hasToldOfNewerSave_, true)) showNotice("UI_account_newer_save");
    if (!localLevel || !serverLevel) return;
    const auto choice = showOnTop<PopupFacebookLoad>();
    if (!choice) return;
    IsShowChooseProfileWindows = true;

    struct Side {
        int level, gems;
    };
    const Side local{localLevel->displayId, GameDataManager::GetCoinNumberActual(CoinType::Diamond)};
    const Side server{serverLevel->displayId, user->GetServerDiamond()};
    choice->RefreshTime(user->LastSaveTime(), user->UpdateTime);
    choice->RefreshDiamond(local.gems, server.gems);
    choice->RefreshLevel(local.level, server.level);
    choice->SureAction = [=, this](bool isLocal, bool) {
        const auto question = showOnTop<PopupFacebookNotice01>();
        if (!question) return;
        const Side& chosen = isLocal ? local : server;
        question->RefreshLevel(chosen.level);
        question->RefreshDiamond(chosen.gems);
        // The choice stays open under the question and is hidden only on yes, so until then
        // nothing is decided.
        question->YesAction = [=, this] {
            if (choice) choice->Hide();
            onSaveChosen(isLocal);
        };
    };
}

// For the server's save this only changes the scene and leaves the flags as they are; everything
// after that is for keeping the local one.
void NetworkManager::onSaveChosen(bool isLocal) {
    track({kChosen, _platform, "", isLocal ? 1 : 2});
    if (!isLocal) return MiddleLoadingScene::GotoScene(2, true);
    // Keeping the local save closes the first reward without giving it; storeLogin then saves this
    // together with the login.
    UserDataManager::getInstance()->IsGetFirstLoginReward(false);
    storeLogin();
    IsShowChooseProfileWindows = false;
    isServerSaveUndecided_ = false;
    givenUpTime_ = UserDataManager::getInstance()->UpdateTime;
    UploadUserDataInSilently();
}

// Signing out

void NetworkManager::LogoutAuthSystem() {
    if (!ZRAuthSystem::getInstance()->IsLogin()) return engine::logInfo("未登录账号");
    const auto question = showOnTop<PopupFacebookYesOrNo>();
    if (!question) return;
    question->YesAction = [this] {
        // Has to come first: logging out clears the user id and the upload times.
        uploadLastProgress();
        logOutWithoutUpload();
    };
}

void NetworkManager::logOutWithoutUpload() {
    forgetLogin();
    ServerConfigManager::getInstance()->IsBanAccount = false;
    dispatch<FACEBOOK_IS_LOGIN_IN>(false);
}

void NetworkManager::forgetLogin() {
    ++logouts_;
    hideLoading();
    isLoginFaceBook = false;
    isLoginCheckAuth = false;
    isDownloadData = false;
    isServerSaveUndecided_ = hasToldOfNewerSave_ = false;
    givenUpTime_.clear();
    const auto user = UserDataManager::getInstance();
    user->UpdateTime.clear();
    user->UpdateData.clear();
    UserDataManager::forgetUploads();
    FireAuthManager::getInstance()->LoginOut();
    const auto login = ZRAuthSystem::getInstance();
    login->UserId.clear();
    login->LoginName.clear();
    // Stored last, when the id is empty; otherwise the next LoadAuthInfo would bring the old one
    // back.
    storeLogin();
}

}
