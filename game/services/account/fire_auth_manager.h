#pragma once
#include "game/services/account/sign_in_provider.h"
#include "game/services/account/zr_auth_system.h"

namespace zr {

enum class LoginFailReason { None = -1, Other, Cancle, NetError };

struct AuthInfo {
    std::string name, userid, email, photo_url;
};

/// Signs the player in: on one platform the host does all of it, on the other two it hands over an id token for the
/// sign-in provider. Every outcome goes to `loginCallback`; nothing is tried again.
class FireAuthManager : public ZRMonoSingleton<FireAuthManager, kOutlivesSave> {
public:
    static constexpr int _ACTION_VOID_SOCIAL_FACEBOOK_LOGIN = 21203, _ACTION_VOID_SOCIAL_OPEN_FACEBOOK_PAGE = 21204,
                         _ACTION_VOID_SOCIAL_FACEBOOK_LOGOUT = 21205, LOGIN_GOOGLE = 7550, LOGIN_FACEBOOK = 7551;
    static constexpr std::string_view LOGIN_PARAM_SEPARATOR = "|||";

    /// Platform, the player (null after a failure), success, and why not.
    engine::Handlers<ZRAuthLoginPlatform, const AuthInfo*, bool, LoginFailReason> loginCallback;

    void FaceBookSignIn();
    void GoogleSignIn();
    void AppleSignIn() {}  ///< the host begins this one itself
    void LoginOut();       ///< in memory only: the caller stores the login state

    // Messages of the host
    void Google_Native_LoginCallback(const std::string& idToken);
    void iOSLoginNativeCallback(const std::string& message);  ///< a platform number and its values
    void Ios_Native_LoginCallback(const std::string& idToken, const std::string& rawNonce);
    void FaceBook_Native_LoginCallback(const std::string& /*accessToken*/) {}
    void fields(engine::Fields& f) override;

protected:
    void Initialize() override {}

private:
    void FaceBookLoginOut();
    void onFaceBookReply(int tag, const std::string& value);
    void signInWith(ZRAuthLoginPlatform platform, const SignInProvider::Credential& credential);
    void GetTokenFail();
    void fail(ZRAuthLoginPlatform platform, LoginFailReason reason);

    std::string appleIdToken, appleRawNonce, googleIdToken, googleAccessToken;  // of the current attempt
};

LoginFailReason failReasonByNetwork();  ///< `NetError` without a network, else `Other`

}
