#pragma once
#include "engine/data/json.h"
#include "engine/net/request.h"
#include "game/foundation/util/json_object.h"
#include "game/services/promotion/promote_models.h"

/// The requests of cross-promotion. None throws or tries again: a failure is a log line, and no callback comes.
namespace TAMSOR::MoreGame {

struct G {
    static constexpr engine::Seconds FiveSeconds = 5, TenSeconds = 10;
    static bool IsCacheValid(const std::string& path);  ///< the file exists and is at most a day old
};

template <class Reply>
using ReplyCallback = std::function<void(const engine::WebQuery&, const Reply&)>;

class CommonRequests {
public:
    /// Posts JSON. `Reply` is a record or `JSONObject`. Without a sign value no such header is sent.
    template <class Reply>
    static engine::Routine RequestInfo(std::string url, std::string body, std::string signName, std::string signValue,
                                       ReplyCallback<Reply> callback) {
        const auto read = [callback](const engine::WebQuery& request, const std::string& text) {
            const Reply reply = parse<Reply>(text);
            if (callback) callback(request, reply);
        };
        return post(url, body, signName, signValue, read);
    }

    using ImageCallback = std::function<void(const engine::Texture&, const std::string& url)>;
    static engine::Routine RequestImage(std::string url, ImageCallback callback);  ///< drops tiny pictures

private:
    template <class Reply>
    static Reply parse(const std::string& text) {
        if constexpr (std::is_same_v<Reply, zr::JSONObject>)
            return zr::JSONObject(text);
        else
            return engine::fromRecordJson<Reply>(text);
    }
    static engine::Routine post(std::string url, std::string body, std::string signName, std::string signValue,
                                ReplyCallback<std::string> read);
};

class Requests {
public:
    /// Signed, unless the key is empty.
    template <class Reply>
    static engine::Routine RequestInfo(std::string url, std::string body, ReplyCallback<Reply> callback,
                                       std::string appKey = "") {
        return CommonRequests::RequestInfo<Reply>(url, body, "sign", sign(appKey, body), std::move(callback));
    }
    static std::string GetSignValue(const std::string& appKey, const std::string& body);

    static std::string moreGamesUrl();
    static std::string interstitialUrl();

private:
    static std::string sign(const std::string& appKey, const std::string& body);
};

class Report {
public:
    static engine::Routine Resend(std::string appKey, std::string body);
};

}
