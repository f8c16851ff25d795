#pragma once
#include "game/prelude.h"

namespace zr {

/// The service that turns a platform's id token into one of our players. Its address and key are settings.
class SignInProvider {
public:
    struct Credential {
        std::string provider;  ///< "google" or "apple"
        std::string idToken, accessToken, rawNonce;
        FIELDS(provider, idToken, accessToken, rawNonce)
    };
    struct User {
        std::string userId, displayName;
        FIELDS(userId, displayName)
    };

    /// Answers once on the main thread, never within the call; with none when the sign-in failed.
    static void signIn(const Credential& credential, const Ref<engine::Component>& owner,
                       std::function<void(const std::optional<User>&)> done);
};

}
