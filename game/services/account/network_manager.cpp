#include "game/services/account/network_manager.h"

#include "engine/data/json.h"
#include "engine/host/host.h"
#include "engine/net/request.h"
#include "game/config/item_types.h"
#include "game/foundation/util/crypt_utils.h"
#include "game/foundation/util/game_util.h"
#include "game/services/account/cloud_save_text.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/service_setting_asset.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {

using TAMSOR::CryptUtils;

constexpr engine::Seconds kCheckInterval = 90, kRetryInterval = 3;
constexpr size_t kLongestReply = 16 << 20;

std::optional<CloudReply> readReply(const std::string& body) {
    const auto settings = ServiceSettingAsset::Instance();
    try {
        return CloudReply::read(CryptUtils::Decrypt(body, settings->Akey, settings->Aiv, CryptUtils::EncryptType::T));
    } catch (const std::invalid_argument&) { return std::nullopt; }
}

bool requireLogin() {
    if (ZRAuthSystem::getInstance()->IsLogin()) return true;
    engine::logInfo("未登录账号");
    return false;
}

bool isOneOf(const std::vector<std::string>& times, const std::string& time) {
    return !time.empty() && std::ranges::count(times, time) > 0;
}

/// Not in a level, and not on a page that is being left.
bool canAskPlayer() {
    const std::string page = GameDataManager::GetRunPageName();
    engine::logInfo("--------------->", page);
    return page != GameUtil::GetPageName(PageNumber::P001) && !*LoadingScene::IsLoading &&
           !*MiddleLoadingScene::IsLoading;
}

}

// Requests

engine::Routine NetworkManager::post(std::string path, engine::Any::Map request, ReplyHandler handler) {
    const auto settings = ServiceSettingAsset::Instance();
    return exchange({.url = settings->gameCentreUrl + path,
                     .method = "POST",
                     .headers = {{"Content-Type", "application/json"}},
                     .body = CryptUtils::Encrypt(engine::writeJson(request), settings->Akey, settings->Aiv,
                                                 CryptUtils::EncryptType::T)},
                    std::move(handler));
}

engine::Routine NetworkManager::httpGet(std::string path, ReplyHandler handler) {
    return exchange({.url = ServiceSettingAsset::Instance()->gameCentreUrl + path}, std::move(handler));
}

engine::Routine NetworkManager::exchange(engine::WebQuery query, ReplyHandler handler) {
    if (const auto network = engine::device().reachability; network == engine::Reachability::NotReachable) {
        engine::logInfo(query.method == "POST" ? "Post" : "Get", " 网络不通:", nameOf(network));
        handler({});
        co_return;
    }
    query.timeout = TIME_OUT;
    query.limit = kLongestReply;
    const engine::WebRequest sent = engine::send(query);
    co_await sent;
    const engine::WebAnswer& answer = sent.answer();
    const Answer result{answer.ok(), answer.ok() ? readReply(answer.body) : std::nullopt};
    if (!result.reply) engine::logWarning(query.url, ": ", answer.ok() ? "the answer cannot be read" : answer.error);
    handler(result);
}

engine::Routine NetworkManager::download(ReplyHandler handler) {
    const auto login = ZRAuthSystem::getInstance();
    const engine::Any::Map request{
        {"player_id", login->UserId}, {"platform", int(login->LoginState)}, {"game_id", UserDataManager::game_id}};
    // Crossing an upload of our own, the answer would look like another device's save.
    while (runningUploads_ > 0) co_await engine::nextFrame();
    const ReplyHandler logged = [handler](const Answer& answer) {
        if (answer.reply)
            engine::logInfo("---End DownLoad UserData--- code=", answer.reply->code, " msg=", answer.reply->msg);
        handler(answer);
    };
    co_await post("/getprogress", request, logged);
}

bool NetworkManager::mayUseServer() const {
    if (!requireLogin()) return false;
    const bool isDownloading = isDownloadData || isLoginCheckAuth;
    if (isDownloading)
        engine::logInfo("正在拉取数据");
    else if (IsShowChooseProfileWindows)
        engine::logInfo("正在选择进度");
    return !isDownloading && !IsShowChooseProfileWindows;
}

// Uploads

bool NetworkManager::mayUpload() const {
    if (!mayUseServer()) return false;
    if (isServerSaveUndecided_) engine::logInfo("no upload: the server's save is undecided");
    return !isServerSaveUndecided_;
}

/// Another device may have uploaded a moment ago, so the server is asked each time.
void NetworkManager::UploadUserDataInSilently() {
    if (mayUpload()) TryDownloadUserDataInSilently();
}

void NetworkManager::uploadProgress() {
    const std::string save = UserDataManager::getInstance()->GetUserData(false);
    if (save.empty()) return engine::logError("no upload: the save is empty");
    upload(uploadRequest(UserDataManager::EncryptData(save)));
}

/// For a player who signs out: the answers come when nobody is signed in any more.
void NetworkManager::uploadLastProgress() {
    const std::string save = mayUpload() ? UserDataManager::getInstance()->GetUserData(false) : "";
    if (save.empty()) return;
    const auto request = uploadRequest(UserDataManager::EncryptData(save));
    startRoutine(download([this, request, known = replaceableTimes()](const Answer& answer) {
        if (!answer.isAccepted()) return;
        const CloudReply& held = *answer.reply;
        if (isOneOf(known, held.update_time) || UserDataManager::DecryptData(held.progress).empty()) upload(request);
    }));
}

void NetworkManager::UploadNullUserDataInSilently(const Callback& done) {
    if (mayUpload())
        upload(uploadRequest(UserDataManager::GetNullUserData()), done);
    else if (done)
        done();
}

engine::Any::Map NetworkManager::uploadRequest(const std::string& progress) {
    const auto login = ZRAuthSystem::getInstance();
    return {{"player_id", login->UserId},
            {"progress", progress},
            {"update_time", BMUtils::GetTimeStampL()},
            {"platform", int(login->LoginState)},
            {"game_id", UserDataManager::game_id}};
}

void NetworkManager::upload(const engine::Any::Map& request, const Callback& done) {
    const auto time = request.get("update_time").get<int64_t>();
    engine::logInfo("---Start Upload UserData---  ", time);
    const auto answered = [this, time, done](const Answer& answer) {
        --runningUploads_;
        if (answer.isAccepted()) {
            engine::logInfo("上传后台成功");
            givenUpTime_.clear();
            UserDataManager::getInstance()->LastSaveTime(engine::toText(time));
            PlayerPrefsEx::Save();  // or the next start would take this upload for another device's
        }
        if (done) done();
    };
    ++runningUploads_;
    UserDataManager::getInstance()->sentSaveTime(engine::toText(time));
    PlayerPrefsEx::Save();  // if the answer is lost, this device must hold at least what the server got
    startRoutine(post("/saveprogress", request, answered));
}

// The periodic check

void NetworkManager::CheckMailAndAutoUploadData() {
    const bool isRestoring = *MiddleLoadingScene::IsLoading && *MiddleLoadingScene::sClearGameData;
    if (!isRestoring) IsShowChooseProfileWindows = false;  // an open choice ended with its page; the next check asks
    listenToLogins();
    if (!std::exchange(isInitLoop, true)) startRoutine(checkPeriodically());
}

engine::Routine NetworkManager::checkPeriodically() {
    for (;;) {
        TryDownloadUserDataInSilently();
        co_await engine::seconds(kCheckInterval);
    }
}

/// The device was put away or offline: another one may have uploaded meanwhile.
bool NetworkManager::isCheckOutdated() const {
    return double(std::abs(engine::clock().utcSeconds() - lastCheckTime_)) > kCheckInterval;
}

void NetworkManager::onPause(bool paused) {
    if (!paused && isInitLoop && isCheckOutdated()) TryDownloadUserDataInSilently();
}

void NetworkManager::TryDownloadUserDataInSilently() {
    if (!mayUseServer()) return;
    isDownloadData = true;
    engine::logInfo("---Start DownLoad UserData---  state=", nameOf(ZRAuthSystem::getInstance()->LoginState));
    startRoutine(download([this, logouts = logouts_](const Answer& answer) {
        if (logouts != logouts_) return;
        isDownloadData = false;
        if (answer.isAccepted() && judge(*answer.reply) != ServerSave::Other) uploadProgress();
    }));
}

/// Under these times the server may hold saves that this device has uploaded, also when the answer was lost, and the one
/// that the player gave up.
std::vector<std::string> NetworkManager::replaceableTimes() const {
    const auto user = UserDataManager::getInstance();
    return {user->storedSaveTime(), user->sentSaveTime(), givenUpTime_};
}

/// Another device's save is kept, and the player is asked where that is possible.
NetworkManager::ServerSave NetworkManager::judge(const CloudReply& reply) {
    const auto user = UserDataManager::getInstance();
    const bool isEmpty = UserDataManager::DecryptData(reply.progress).empty();
    lastCheckTime_ = engine::clock().utcSeconds();
    isServerSaveUndecided_ = !isEmpty && !isOneOf(replaceableTimes(), reply.update_time);
    if (isEmpty) {
        const bool isMeantEmpty = reply.progress.empty() || reply.progress == UserDataManager::GetNullUserData();
        if (!isMeantEmpty) engine::logError("Data Decrypt is fail.");
        return isMeantEmpty ? ServerSave::Empty : ServerSave::Damaged;
    }
    if (reply.update_time == user->sentSaveTime()) user->LastSaveTime(reply.update_time);  // its answer was lost
    if (!isServerSaveUndecided_) return ServerSave::Ours;
    if (canAskPlayer()) {
        user->UpdateTime = reply.update_time;
        user->ParseServerData(reply.progress);
        OnGameDataChangedEvent();
    }
    return ServerSave::Other;
}

// The full reload

void NetworkManager::ForceDownUserDataSilentlyRecycle() {
    IsForceDownUserDataSuccess = false;
    IsForceDowning = requireLogin();
    if (!IsForceDowning) return;
    startRoutine(download([this](const Answer& answer) { onForcedDownload(answer); }));
}

void NetworkManager::onForcedDownload(const Answer& answer) {
    if (!answer.hasArrived) {
        engine::delay(kRetryInterval, this, [this] { ForceDownUserDataSilentlyRecycle(); });
        return;
    }
    IsForceDowning = false;
    if (!answer.isAccepted()) return;
    if (!answer.reply->hasSave)
        return engine::logError("ForceDownloadUserDataCallbackInSilentlyRecycle userDataStr is null.");
    // What was kept at the choice stays until there is something usable in its place.
    std::string save = UserDataManager::DecryptData(answer.reply->progress);
    if (CloudSaveEntry::readAll(save).empty()) return engine::logError("Data Decrypt is fail.");
    const auto user = UserDataManager::getInstance();
    user->UpdateData = std::move(save);
    user->UpdateTime = answer.reply->update_time;
    IsForceDownUserDataSuccess = true;
}

void NetworkManager::endReload(bool hasRestored) {
    IsShowChooseProfileWindows = false;
    if (!hasRestored) return ShowDownloadDataFailDialog();
    isServerSaveUndecided_ = false;
    UserDataManager::getInstance()->IsGetFirstLoginReward(false);
}

}
