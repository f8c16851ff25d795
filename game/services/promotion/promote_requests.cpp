/*
 * Sends the requests of cross-promotion and hands their replies to callbacks. The templates in the
 * header wrap a parser around the caller's callback and go through `post`, while pictures take
 * `RequestImage`, which decodes them itself. `Requests` adds a signature made from the body and a
 * key. Each routine ends quietly on a failure, so whoever waits for a callback must cope with none
 * coming.
 */
#include "game/services/promotion/promote_requests.h"

#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/host/host.h"
#include "game/services/promotion/promote_manager.h"
#include "game/services/service_setting_asset.h"

namespace TAMSOR::MoreGame {

namespace {

constexpr int kTimeOutSeconds = 5, kRedirects = 1;
constexpr int kTinyWidth = 64;
constexpr int64_t kCacheSeconds = 24 * 60 * 60;
// 1 MiB for a JSON reply and 16 MiB for a picture.
constexpr size_t kLongestReply = 1 << 20, kLongestPicture = 16 << 20;

bool requireNetwork() {
    if (engine::device().reachability != engine::Reachability::NotReachable) return true;
    engine::logError("Internet not reachable!");
    return false;
}

std::string failureOf(const std::string& url, const engine::WebAnswer& answer) {
    return engine::concat(url, "  \n< ", answer.status, "  <- MOREGAME: ", answer.error, " ", answer.body);
}

}

bool G::IsCacheValid(const std::string& path) {
    if (!engine::files::exists(path)) return false;
    const std::optional<int64_t> written = engine::files::lastWriteTime(path);
    // A file written exactly 86,400 seconds ago still counts, one second more does not. If the
    // write time can't be read, the file is stale.
    return written && engine::clock().utcSeconds() - *written <= kCacheSeconds;
}

engine::Routine CommonRequests::post(std::string url, std::string body, std::string signName, std::string signValue,
                                     ReplyCallback<std::string> read) {
    if (!requireNetwork()) co_return;
    engine::WebQuery query{.url = url,
                           .method = "POST",
                           .headers = {{"Content-Type", "application/json;charset=utf-8"}},
                           .body = body,
                           .timeout = kTimeOutSeconds,
                           .redirects = kRedirects,
                           .limit = kLongestReply};
    // `sign` returns an empty value for an empty key, and such a request goes out without the
    // header.
    if (!signValue.empty()) query.headers.emplace_back(signName, signValue);
    const engine::WebRequest request = engine::send(query);
    co_await request;
    const engine::WebAnswer& answer = request.answer();
    if (!answer.ok()) {
        engine::logError(failureOf(url, answer));
        co_return;
    }
    if (answer.body.empty()) co_return;
    // `read` both parses the reply and runs the caller's callback, so exceptions from either end
    // here as a log line.
    try {
        read(query, answer.body);
    } catch (const std::exception& failure) { engine::logError(url, "\n-> ", failure.what(), "\n\n\n", answer.body); }
}

engine::Routine CommonRequests::RequestImage(std::string url, ImageCallback callback) {
    if (!requireNetwork()) co_return;
    if (url.empty()) {
        engine::logWarning("You are request a null/empty url of image!");
        co_return;
    }
    const engine::WebRequest request =
        engine::send({.url = url, .timeout = kTimeOutSeconds, .redirects = kRedirects, .limit = kLongestPicture});
    co_await request;
    if (!request.answer().ok()) {
        engine::logWarning(failureOf(url, request.answer()));
        co_return;
    }
    const auto texture = engine::Texture::decode(request.answer().body);
    if (!texture)
        engine::logError(url, " is no picture");
    else if (texture->width() > kTinyWidth && callback)
        callback(*texture, url);
}

std::string Requests::GetSignValue(const std::string& appKey, const std::string& body) {
    // The key goes after the body, and the digest is in lower case. The body signed must be byte
    // for byte the one that is sent.
    return engine::lower(engine::md5(body + appKey));
}

std::string Requests::sign(const std::string& appKey, const std::string& body) {
    if (appKey.empty()) return "";
    std::string signature = GetSignValue(appKey, body);
    PromoteManager::Log(engine::concat("KEY: ", signature, "  <-  ", body));
    return signature;
}

std::string Requests::moreGamesUrl() {
    return zr::ServiceSettingAsset::Instance()->promotionUrl + "/promote_app/more/icon_info/v1";
}

std::string Requests::interstitialUrl() {
    return zr::ServiceSettingAsset::Instance()->promotionUrl + "/promote_app/cross/ad_info/v1";
}

engine::Routine Report::Resend(std::string appKey, std::string body) {
    const std::string url = zr::ServiceSettingAsset::Instance()->trackingUrl + "/v2/promo";
    // The null callback means the reply is parsed and then discarded.
    return Requests::RequestInfo<ReportResponseModel>(url, std::move(body), nullptr, std::move(appKey));
}

}
