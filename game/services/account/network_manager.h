#pragma once
#include "game/prelude.h"
#include "game/services/account/cloud_save_text.h"
#include "game/services/account/zr_auth_system.h"

namespace engine {
struct WebQuery;
}
namespace PopupWindow {
class PopupFacebookConnect;
}

namespace zr {

enum class LoginFailReason;
struct AuthInfo;

/// The player's account and its cloud save. The server holds one save for each account, stamped with the time of its
/// upload. While that stamp is the one that this device stored, the device uploads; any other save is the player's to
/// choose or to give up. Outlives the full reload.
class NetworkManager : public ZRMonoSingleton<NetworkManager, kOutlivesSave> {
public:
    static constexpr int TIME_OUT = 20;  ///< seconds
    /// Seconds of running game for the host's sign-in. An answer after that still signs the player in.
    static constexpr int kSignInTimeOut = 60;

    bool isLoginFaceBook = false;             ///< a sign-in is running
    bool IsShowChooseProfileWindows = false;  ///< the player chooses between two saves, or the chosen one is loaded
    bool IsForceDowning = false;              ///< the chosen save is on its way; also a refused answer ends it
    bool IsForceDownUserDataSuccess = false;

    void CheckMailAndAutoUploadData();  ///< on every page; the first call starts the periodic check

    // Signing in and out
    bool IsLogin(ZRAuthLoginPlatform platform) { return ZRAuthSystem::getInstance()->IsLogin(platform); }
    void LoginAuthSystem(ZRAuthLoginPlatform platform, int popupSrc);
    /// Moves the arrival chain on when the player declines, or when the sign-in and its popups are over.
    void ShowAutoLoginRewardDialog(ZRAuthLoginPlatform platform);
    void LogoutAuthSystem();     ///< asks first
    void logOutWithoutUpload();  ///< at once

    // The cloud save
    void UploadUserDataInSilently();  ///< unless the server turns out to hold another device's save
    /// Empties the cloud save. `done` runs when the request is over, or at once when none may be sent.
    void UploadNullUserDataInSilently(const Callback& done = {});
    void TryDownloadUserDataInSilently();
    /// For the full reload: leaves the server's save in `UserDataManager`, or else the one that the player chose.
    void ForceDownUserDataSilentlyRecycle();
    void endReload(bool hasRestored);  ///< the page after a clearing reload stands

protected:
    void Initialize() override {}
    void onPause(bool paused) override;

private:
    struct Answer {
        bool hasArrived = false;          // no network error, no HTTP error
        std::optional<CloudReply> reply;  // none when it cannot be read
        bool isAccepted() const { return reply && reply->isAccepted(); }
    };
    using ReplyHandler = std::function<void(const Answer&)>;

    // network_manager_login.cpp
    void listenToLogins();
    Ref<PopupWindow::PopupFacebookConnect> ShowFirstLoginRewardDialog(ZRAuthLoginPlatform platform, int popupSrc);
    void _Login();
    void failLogin(LoginFailReason reason);
    void onLogin(ZRAuthLoginPlatform platform, const AuthInfo* info, bool success, LoginFailReason reason);
    void TryDownloadUserDataInSilentlyRecycle();
    void onFirstDownload(const std::optional<CloudReply>& reply);
    void ShowLoginFailDialog(LoginFailReason reason);
    void ShowDownloadDataFailDialog();
    void ShowFirstLoginReward();
    void OnGameDataChangedEvent();
    void onSaveChosen(bool isLocal);
    void forgetLogin();

    // network_manager.cpp
    enum class ServerSave { Empty, Damaged, Ours, Other };
    bool mayUseServer() const;
    bool mayUpload() const;
    bool isCheckOutdated() const;
    std::vector<std::string> replaceableTimes() const;
    ServerSave judge(const CloudReply& reply);
    void uploadProgress();
    void uploadLastProgress();
    static engine::Any::Map uploadRequest(const std::string& progress);
    void upload(const engine::Any::Map& request, const Callback& done = {});
    engine::Routine download(ReplyHandler handler);
    static engine::Routine post(std::string path, engine::Any::Map request, ReplyHandler handler);
    static engine::Routine httpGet(std::string path, ReplyHandler handler);
    static engine::Routine exchange(engine::WebQuery query, ReplyHandler handler);
    engine::Routine checkPeriodically();
    void onForcedDownload(const Answer& answer);

    ZRAuthLoginPlatform _platform = ZRAuthLoginPlatform::None;  // of the running attempt
    Ref<PopupWindow::PopupFacebookConnect> popupFacebookConnect;
    bool isInitLoop = false, isListening_ = false;
    bool isLoginCheckAuth = false, isDownloadData = false;  // the first download runs; a periodic one runs
    /// The server may hold progress that the player has not given up, so nothing is uploaded. Also true until the
    /// first answer of a run or of a login: a check that failed has proved nothing.
    bool isServerSaveUndecided_ = true;
    int64_t lastCheckTime_ = 0;  // UTC seconds at which the server last said what it holds
    std::string givenUpTime_;    // of the server save that the player chose to overwrite
    bool hasToldOfNewerSave_ = false;
    int runningUploads_ = 0;
    int loginAttempts_ = 0;  // tells the time-out of an earlier attempt
    bool hasLoginTimedOut_ = false;
    int logouts_ = 0;  // tells answers that belong to an earlier login
};

}
