#pragma once
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

struct WebAnswer {
    bool networkError = false;  ///< nothing usable came back
    bool httpError = false;     ///< a status from 400 on
    int status = 0;
    std::string error;  ///< "Request timeout" for a time-out
    std::string body;   ///< also of error statuses
    std::vector<std::pair<std::string, std::string>> headers;
    std::string header(std::string_view name) const;  ///< "" when it did not come
    bool ok() const { return !networkError && !httpError; }
};

struct WebQuery {
    std::string url;  ///< http or https
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    int timeout = 0;  ///< whole real seconds; 0 has none
    int redirects = 32;
    size_t limit = 256 << 20;  ///< a longer answer is a network error
    int64_t speedLimit = 0;    ///< bytes a second; 0 has none
    /// Takes the body piece by piece instead of collecting it, for large files. Runs on a worker thread with status and
    /// headers in `head`; answering false breaks the request off.
    std::function<bool(const WebAnswer& head, std::string_view piece)> onPiece;
};

/// A request on its way. It runs on without the frame loop; its answer becomes visible at the start of a frame, so that
/// `done()` is steady within one. The last copy that goes breaks it off.
class WebRequest {
public:
    WebRequest() = default;
    bool done() const;
    const WebAnswer& answer() const;  ///< empty before it is done
    bool wait(double realSeconds);    ///< holds the whole game up until it is done or the time is over
    void abort();                     ///< done at once, with a network error

private:
    friend class Web;
    struct State;
    explicit WebRequest(std::shared_ptr<State> state) : state_(std::move(state)) {}
    std::shared_ptr<State> state_;
};

WebRequest send(WebQuery query);
/// Calls `answer` on the main thread, never within this call; never when `owner` is gone.
void send(WebQuery query, const Ref<Tracked>& owner, std::function<void(const WebAnswer&)> answer);
void send(WebQuery query, std::function<void(const WebAnswer&)> answer);
std::string percentEncode(std::string_view value);  ///< letters, digits, "-", ".", "_", "~" stay

/// What carries requests: libcurl on a worker thread, or a test's own answers.
class Web {
public:
    Web();
    ~Web();
    /// Takes over all requests: an answer, or nothing for one that never comes. `delay` are real seconds.
    struct Scripted {
        WebAnswer answer;
        double delay = 0;
        bool never = false;
    };
    std::function<Scripted(const WebQuery&)> script;
    /// Host names that lead to a port of this machine.
    std::unordered_map<std::string, int> localHosts;
    /// Goes with every request to `localHosts`, by which they know the game from other programs. Never logged.
    std::string localSecret;
    static constexpr const char* kSecretHeader = "X-Local-Secret";
    /// Each frame first waits for all answers of `localHosts`: a run that is stepped faster than real time then goes
    /// the same way every time.
    bool isSteady = false;

    WebRequest send(WebQuery query);
    void send(WebQuery query, const Ref<Tracked>& owner, bool owned, std::function<void(const WebAnswer&)> answer);
    void settle();        ///< waits for those answers now, when `isSteady`
    void step();          ///< makes finished answers visible; done by the frame
    bool isBusy() const;  ///< some request has no visible answer yet

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

Web& web();

}
