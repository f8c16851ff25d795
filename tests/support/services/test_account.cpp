/*
 * Runs the account service on a local port and plays the person who signs in, signs out and picks
 * a save. `TestCloud` points the game at that port and can also talk to the service directly, to
 * store a save or read it back. `TestAccount` taps through the account popups and waits for each
 * before the next tap. Both use the same player id, so a save put by the one is found by the login
 * that the other stores.
 */
#include "tests/support/services/test_account.h"

#include "backstage/cipher.h"
#include "engine/data/json.h"
#include "engine/net/request.h"
#include "game/services/account/network_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/service_setting_asset.h"
#include "game/ui/popup/popup_window_base.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {
// Shared by the service, the game's settings and `sealed`/`opened`; if one differed, its messages
// could not be read by the others.
constexpr const char *kKey = "test-request-key-24-abcd", *kVector = "test-vector-0016";
constexpr const char* kPlayer = "local-player";
}

TestCloud::TestCloud() : services({.saveKey = kKey, .saveVector = kVector}) {}

std::function<void()> TestCloud::connecting(std::function<void()> then) {
    // Takes the port by value, so the function does not refer to this object; the service must
    // still be up when the game sends. `then` runs last and finds the settings in place.
    return [port = services.port(), then = std::move(then)] {
        const auto settings = ServiceSettingAsset::Instance();
        settings->gameCentreUrl = "http://cloud.test";
        settings->Akey = kKey;
        settings->Aiv = kVector;
        engine::web().localHosts["cloud.test"] = port;
        if (then) then();
    };
}

std::string TestCloud::sealed(const std::string& json) { return backstage::encipher(json, kKey, kVector); }
engine::Any TestCloud::opened(const std::string& body) {
    return engine::parseJson(backstage::decipher(body, kKey, kVector));
}

engine::Any TestCloud::ask(const std::string& path, engine::Any::Map request) {
    // Set here for every request, so callers pass just what is special to theirs.
    request.set("player_id", kPlayer);
    request.set("platform", int(ZRAuthLoginPlatform::FaceBook));
    request.set("game_id", 1);
    engine::WebRequest sent =
        engine::send({.url = "http://cloud.test" + path, .method = "POST", .body = sealed(engine::writeJson(request))});
    // Blocks the test until the answer is there, for at most 30 seconds.
    sent.wait(30);
    return opened(sent.answer().body);
}

void TestCloud::put(const std::string& plainSave, int64_t time) {
    // The save is encrypted twice: by the game's own method as `progress`, then with the whole
    // request in `ask`. `held` undoes both in reverse.
    ask("/saveprogress", {{"progress", UserDataManager::EncryptData(plainSave)}, {"update_time", time}});
}

std::string TestCloud::held() {
    const engine::Any progress = ask("/getprogress", {})["data"]["progress"];
    // An answer without a text there gives an empty string instead of a failed conversion.
    return progress.isText() ? UserDataManager::DecryptData(progress.get<std::string>()) : "";
}

void TestCloud::answer(const std::string& path, backstage::Services::Scripted answer) {
    // Copies path and answer, so they may go out of scope. For other paths the script returns
    // nothing.
    services.script([=](const backstage::Services::Call& call) {
        return call.path == path ? std::optional(answer) : std::nullopt;
    });
}

// The player

void TestAccount::waitFor(const std::string& popup, engine::Seconds limit) {
    game_.until([&] { return TestGame::isOpen(popup); }, limit);
}

void TestAccount::openSettings() {
    if (TestGame::isOpen("PopupGameSetting")) return;
    game_.tap("settingBtn");
    waitFor("PopupGameSetting");
}

void TestAccount::signIn() {
    const auto account = NetworkManager::getInstance();
    openSettings();
    // Read before the tap on the account button, because the flag decides whether the invitation
    // popup comes in between.
    const bool isInvited = UserDataManager::getInstance()->IsGetFirstLoginReward();
    game_.tap("frame/account");
    if (isInvited) {
        waitFor("PopupFacebookConnect");
        game_.tap("frame/login");
    }
    // The flag is up while the login runs. Its rise is awaited first; otherwise the second wait
    // would be over before the login began. That one lasts 2 seconds longer than the manager's own
    // time limit.
    game_.until([&] { return account->isLoginFaceBook; }, 1);
    game_.until([&] { return !account->isLoginFaceBook; }, NetworkManager::TIME_OUT + 2);
    game_.advance(1);
}

void TestAccount::signOut() {
    openSettings();
    game_.tap("frame/account");
    waitFor("PopupFacebookYesOrNo");
    game_.tap("frame/exit");
    game_.advance(1);
}

void TestAccount::choose(const std::string& side) {
    waitFor("PopupFacebookLoad");
    // `side` is the name of a child of the frame and becomes part of the path to its button.
    game_.tap("frame/" + side + "/use");
    waitFor("PopupFacebookNotice01");
    game_.tap("frame/yes");
    game_.step();
}

void TestAccount::closePopups() {
    // At most six popups, with 1.5 seconds for each to leave; `expectIdle` then checks that the
    // screen is free.
    for (int tries = 0; tries < 6 && PopupWindowBase::getTopWindow(); ++tries) {
        game_.back();
        game_.advance(1.5);
    }
    game_.expectIdle();
}

void TestAccount::storeLogin(int64_t lastUpload) {
    const auto login = ZRAuthSystem::getInstance();
    // The fields are set before `SaveAuthInfo`, which stores them. With the reward flag off,
    // `signIn` expects no invitation.
    login->LoginState = ZRAuthLoginPlatform::FaceBook;
    login->UserId = kPlayer;
    login->SaveAuthInfo();
    UserDataManager::getInstance()->LastSaveTime(engine::toText(lastUpload));
    UserDataManager::getInstance()->IsGetFirstLoginReward(false);
}

std::function<void()> TestAccount::keepPhone() {
    // Saved first, so that the copy holds the latest values. The copy is made now; the returned
    // function writes it back later, each value with the setter of its type. Keys that the copy
    // lacks are left alone.
    engine::preferences().save();
    return [kept = engine::preferences().saved()] {
        engine::Preferences& store = engine::preferences();
        for (const auto& [key, value] : kept) {
            if (const int* number = std::get_if<int>(&value)) store.setInt(key, *number);
            if (const float* number = std::get_if<float>(&value)) store.setFloat(key, *number);
            if (const auto* text = std::get_if<std::string>(&value)) store.setText(key, *text);
        }
    };
}
