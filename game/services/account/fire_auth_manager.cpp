#include "game/services/account/fire_auth_manager.h"

#include "game/services/native/ts_native.h"

namespace zr {

using enum ZRAuthLoginPlatform;

LoginFailReason failReasonByNetwork() {
    return TSNative::Instance()->IsNetworkAvailable() ? LoginFailReason::Other : LoginFailReason::NetError;
}

void FireAuthManager::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f.message("Google_Native_LoginCallback", &FireAuthManager::Google_Native_LoginCallback);
    f.message("iOSLoginNativeCallback", &FireAuthManager::iOSLoginNativeCallback);
    f.message("FaceBook_Native_LoginCallback", &FireAuthManager::FaceBook_Native_LoginCallback);
}

void FireAuthManager::fail(ZRAuthLoginPlatform platform, LoginFailReason reason) {
    loginCallback(platform, nullptr, false, reason);
}

void FireAuthManager::LoginOut() {
    engine::logInfo("Calling LoginOut");
    const auto login = ZRAuthSystem::getInstance();
    if (login->IsLogin(FaceBook)) FaceBookLoginOut();
    login->LoginState = None;
}

// Through the host alone

void FireAuthManager::FaceBookSignIn() {
    TSNative::Instance()->CallAction_Void_Callback(_ACTION_VOID_SOCIAL_FACEBOOK_LOGIN,
                                                   _ACTION_VOID_SOCIAL_FACEBOOK_LOGIN, "",
                                                   {this, &FireAuthManager::onFaceBookReply});
}

void FireAuthManager::FaceBookLoginOut() {
    TSNative::Instance()->CallAction_Void(_ACTION_VOID_SOCIAL_FACEBOOK_LOGOUT, "");
}

void FireAuthManager::onFaceBookReply(int tag, const std::string& value) {
    if (tag != _ACTION_VOID_SOCIAL_FACEBOOK_LOGIN) return;
    engine::logInfo("[Login] FaceBook CallAction_Void_Callback   111  ");
    engine::logInfo("[Login] FaceBook ", value);
    if (value == "0") return fail(FaceBook, failReasonByNetwork());
    if (value == "1") return fail(FaceBook, LoginFailReason::Cancle);
    const std::vector<std::string> parts = engine::split(value, ",");
    if (parts.size() < 3) return fail(FaceBook, LoginFailReason::Other);
    const AuthInfo info{.name = parts[1], .userid = parts[0], .photo_url = parts[2]};
    loginCallback(FaceBook, &info, true, LoginFailReason::None);
}

// With an id token. A token is as good as a password: only its length is logged.

void FireAuthManager::GoogleSignIn() { TSNative::Instance()->CallAction_Void(LOGIN_GOOGLE, ""); }

void FireAuthManager::Google_Native_LoginCallback(const std::string& idToken) {
    engine::logInfo("---Google_Native_LoginCallback= ", idToken.size());
    googleIdToken = idToken;
    signInWith(Google, {.provider = "google", .idToken = googleIdToken, .accessToken = googleAccessToken});
}

void FireAuthManager::Ios_Native_LoginCallback(const std::string& idToken, const std::string& rawNonce) {
    engine::logInfo("---Ios_Native_LoginCallback= ", idToken.size());
    appleIdToken = idToken;
    appleRawNonce = rawNonce;
    signInWith(Apple, {.provider = "apple", .idToken = appleIdToken, .rawNonce = appleRawNonce});
}

void FireAuthManager::iOSLoginNativeCallback(const std::string& message) {
    enum { kApple = 1, kGoogle, kFaceBook };  // the host's own numbers
    const std::vector<std::string> parts = engine::split(message, LOGIN_PARAM_SEPARATOR);
    switch (engine::tryParseInt(parts[0]).value_or(0)) {
        case kApple:
            if (parts.size() >= 3) return Ios_Native_LoginCallback(parts[1], parts[2]);
            return engine::logError("Invalid Apple Id Login Callback Parameter from iOS Native API");
        case kGoogle:
            if (parts.size() >= 2) return Google_Native_LoginCallback(parts[1]);
            return engine::logError("Invalid Google Id Login Callback Parameter from iOS Native API");
        case kFaceBook:
            if (parts.size() >= 2) return;
            return engine::logError("Invalid Facebook Login Callback Parameter from iOS Native API");
        default: return engine::logError("Invalid Login Callback Platform from iOS Native API");
    }
}

void FireAuthManager::GetTokenFail() {
    engine::logError("Token is Null");
    fail(None, failReasonByNetwork());
}

void FireAuthManager::signInWith(ZRAuthLoginPlatform platform, const SignInProvider::Credential& credential) {
    if (credential.idToken.empty()) return GetTokenFail();
    SignInProvider::signIn(credential, this, [this, platform](const std::optional<SignInProvider::User>& user) {
        if (!user) {
            if (platform == Apple) engine::logError("zz Firebase.Auth.FirebaseAccountLinkException");
            return fail(platform, failReasonByNetwork());
        }
        engine::logInfo(engine::format("User signed in successfully: {0} ({1})", user->displayName, user->userId));
        const AuthInfo info{.name = user->displayName, .userid = user->userId};
        loginCallback(platform, &info, true, LoginFailReason::None);
    });
}

}
