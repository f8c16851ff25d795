/*
 * Posts a platform's credential as JSON to the address in the settings and turns the web answer
 * into a user, or into none when the request fails, the JSON cannot be read or the user id is
 * empty, so that callers have a single failure case.
 */
#include "game/services/account/sign_in_provider.h"

#include "engine/data/json.h"
#include "engine/net/request.h"
#include "game/services/service_setting_asset.h"

namespace zr {

namespace {

constexpr int kTimeOutSeconds = 20;
constexpr size_t kLongestReply = 64 << 10;

std::optional<SignInProvider::User> readUser(const engine::WebAnswer& answer) {
    if (!answer.ok()) return std::nullopt;
    try {
        auto user = engine::fromRecordJson<SignInProvider::User>(answer.body);
        // Readable JSON is not enough: without an id there is no player to sign in, so this falls
        // through to nullopt.
        if (!user.userId.empty()) return user;
    } catch (const engine::DataError&) { engine::logError("the sign-in service's answer cannot be read"); }
    return std::nullopt;
}

}

void SignInProvider::signIn(const Credential& credential, const Ref<engine::Component>& owner,
                            std::function<void(const std::optional<User>&)> done) {
    const auto settings = ServiceSettingAsset::Instance();
    engine::send({.url = settings->signInUrl,
                  .method = "POST",
                  .headers = {{"Content-Type", "application/json"}, {"X-Api-Key", settings->signInKey}},
                  .body = engine::toRecordJson(credential),
                  .timeout = kTimeOutSeconds,
                  .redirects = 0,  // token and key go to this address only
                  .limit = kLongestReply},
                 owner, [done = std::move(done)](const engine::WebAnswer& answer) { done(readUser(answer)); });
}

}
