/*
 * Carries HTTP requests through libcurl on one worker thread, or answers them from a script, and
 * hands the results to the main thread. Sending makes a state for the caller and, unless scripted,
 * a transfer shared with the worker, plus an entry in the list of flights. The worker fills the
 * transfer's answer and then raises its finished flag; before that the main thread must not read
 * the answer. The step on the main thread moves finished answers into their states, drops
 * abandoned requests and runs the callbacks last.
 */
#include "engine/net/request.h"

#include <curl/curl.h>

#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace engine {

namespace {

constexpr double kLongestLocalWait = 10;  // real seconds
constexpr const char* kTimeout = "Request timeout";

/// One request as the worker sees it. The main thread reads the answer only after `finished`.
struct Transfer {
    // Stays here unchanged for the whole transfer, because libcurl keeps a pointer to the body and
    // does not copy it.
    WebQuery query;
    std::string host;
    int localPort = 0;  // where to find that host on this machine; 0: wherever it is
    WebAnswer answer;
    std::atomic<bool> finished = false, cancelled = false;
    bool tooLong = false;
    CURL* handle = nullptr;
    curl_slist *headers = nullptr, *route = nullptr;

    // Runs on whichever thread lets go last. The worker takes the handle out of the multi handle
    // before it gives up its share, and the lists go after the handle that uses them.
    ~Transfer() {
        if (handle) curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
        curl_slist_free_all(route);
    }
};

size_t takeHeader(char* bytes, size_t, size_t count, void* to) {
    WebAnswer& answer = static_cast<Transfer*>(to)->answer;
    const std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) {  // after a redirect the headers begin anew
        answer.headers.clear();
        // The status line stands in as the error text; `finish` clears it again for a status below
        // 400, so a 404 keeps its line.
        answer.error = trim(line);
        const size_t blank = line.find(' ');
        answer.status = blank == line.npos ? 0 : tryParseInt(line.substr(blank, 4)).value_or(0);
    } else if (const size_t colon = line.find(':'); colon != line.npos) {
        answer.headers.emplace_back(trim(line.substr(0, colon)), trim(line.substr(colon + 1)));
    }
    return count;
}

size_t takeBody(char* bytes, size_t, size_t count, void* to) {
    Transfer& transfer = *static_cast<Transfer*>(to);
    // Returning fewer bytes than came makes libcurl end the transfer with an error, which is how
    // cancelling, a refusing `onPiece` and the limit all stop it.
    if (transfer.cancelled) return 0;
    if (transfer.query.onPiece) return transfer.query.onPiece(transfer.answer, {bytes, count}) ? count : 0;
    // A body of exactly the limit passes. With a limit of 100 and 90 bytes held, a piece of 20 is
    // refused whole and the 90 stay.
    if (transfer.answer.body.size() + count > transfer.query.limit) {
        transfer.tooLong = true;
        return 0;
    }
    transfer.answer.body.append(bytes, count);
    return count;
}

// Runs on the worker thread, just before the handle joins the multi handle.
void prepare(Transfer& t) {
    const WebQuery& query = t.query;
    t.handle = curl_easy_init();
    // `curl_easy_setopt` is variadic and converts nothing, so each value must already have the
    // exact type its option expects, hence the `long` and `curl_off_t` casts.
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(t.handle, option, value); };
    set(CURLOPT_URL, query.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_TIMEOUT, long(query.timeout));
    if (query.speedLimit > 0) {
        set(CURLOPT_MAX_RECV_SPEED_LARGE, curl_off_t(query.speedLimit));
        set(CURLOPT_BUFFERSIZE, 1024L);  // the speed is looked at only after a hundred full buffers
    }
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, long(query.redirects));
    set(CURLOPT_HEADERFUNCTION, &takeHeader);
    set(CURLOPT_HEADERDATA, &t);
    set(CURLOPT_WRITEFUNCTION, &takeBody);
    set(CURLOPT_WRITEDATA, &t);
    set(CURLOPT_PRIVATE, &t);
    // Setting post fields turns the request into a POST; any other method, such as PUT, only
    // replaces the verb and sends its body the same way.
    if (query.method != "GET") {
        if (query.method != "POST") set(CURLOPT_CUSTOMREQUEST, query.method.c_str());
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(query.body.size()));
        set(CURLOPT_POSTFIELDS, query.body.data());
    }
    for (const auto& [name, value] : query.headers)
        t.headers = curl_slist_append(t.headers, (name + ": " + value).c_str());
    t.headers = curl_slist_append(t.headers, "Expect:");  // no second round trip before a long body
    set(CURLOPT_HTTPHEADER, t.headers);
    if (t.localPort) {
        t.route = curl_slist_append(t.route, concat(t.host, "::127.0.0.1:", t.localPort).c_str());
        set(CURLOPT_CONNECT_TO, t.route);
        set(CURLOPT_PROXY, "");
    }
}

void finish(Transfer& t, CURLcode result) {
    WebAnswer& answer = t.answer;
    if (result != CURLE_OK) {
        answer.networkError = true;
        answer.error = result == CURLE_OPERATION_TIMEDOUT ? kTimeout
                       : t.tooLong                        ? "the answer is too long"
                                                          : curl_easy_strerror(result);
    } else {
        answer.httpError = answer.status >= 400;
        if (!answer.httpError) answer.error.clear();
    }
    // Must stay the last write: the release pairs with the acquire in `takeAnswer`, so whoever
    // sees the flag also sees the complete answer.
    t.finished.store(true, std::memory_order_release);
}

/// All requests of a game on one thread.
class Worker {
public:
    Worker() {
        // A static, so that libcurl is set up once per process however many workers are made.
        static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
        (void)started;
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }
    ~Worker() {
        // The wake cuts the poll short, and the join must come before the cleanup because the
        // thread uses the multi handle until it ends.
        stop_ = true;
        wake();
        thread_.join();
        curl_multi_cleanup(multi_);
    }
    void add(std::shared_ptr<Transfer> transfer) {
        {
            const std::scoped_lock lock(lock_);
            incoming_.push_back(std::move(transfer));
        }
        wake();
    }
    // The one multi call made while the worker runs that libcurl allows from another thread; all
    // others stay inside `run`.
    void wake() { curl_multi_wakeup(multi_); }

private:
    void run() {
        while (!stop_) {
            {
                const std::scoped_lock lock(lock_);
                for (auto& transfer : incoming_) {
                    prepare(*transfer);
                    curl_multi_add_handle(multi_, transfer->handle);
                    running_.push_back(std::move(transfer));
                }
                incoming_.clear();
            }
            int active = 0, left = 0;
            curl_multi_perform(multi_, &active);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                // Copied out first, since the message is no longer valid once its handle is
                // removed.
                const CURLcode result = message->data.result;
                Transfer* transfer = nullptr;
                curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
                curl_multi_remove_handle(multi_, message->easy_handle);
                finish(*transfer, result);
            }
            // Finished transfers have already left the multi handle above, so only cancelled ones
            // are taken out here, before their handles can be freed.
            std::erase_if(running_, [this](const std::shared_ptr<Transfer>& transfer) {
                if (transfer->cancelled && !transfer->finished) curl_multi_remove_handle(multi_, transfer->handle);
                return transfer->finished || transfer->cancelled;
            });
            // Sleeps until there is traffic, a wake or a second has passed. A wake that comes
            // before the poll makes it return at once, so a new request is not left waiting.
            curl_multi_poll(multi_, /*extra_fds=*/nullptr, /*extra_nfds=*/0, 1000, /*ret=*/nullptr);
        }
        for (const auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->handle);
        running_.clear();
    }

    CURLM* multi_;
    std::atomic<bool> stop_ = false;
    std::mutex lock_;
    std::vector<std::shared_ptr<Transfer>> incoming_, running_;
    std::thread thread_;
};

std::string hostOf(const std::string& url) {
    const size_t begin = url.find("://");
    if (begin == url.npos) return "";
    const std::string host = url.substr(begin + 3, url.find_first_of("/?#", begin + 3) - begin - 3);
    return lower(host.substr(0, host.find(':')));
}

}

// Compares without regard to case and returns the first match when a header came several times.
std::string WebAnswer::header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (lower(key) == lower(name)) return value;
    return "";
}

struct WebRequest::State {
    std::shared_ptr<Transfer> transfer;
    std::optional<double> due;  // of a scripted answer, in real seconds
    WebAnswer answer;
    bool done = false;
    // The worker holds its own share of the transfer, so letting go is not enough; the flag tells
    // it to stop.
    ~State() {
        if (transfer) transfer->cancelled = true;
    }
    bool isLocal() const { return transfer && (transfer->localPort || transfer->host == "127.0.0.1"); }
    // Moves the answer over once and then keeps returning true. A scripted answer without a due
    // time never gets done here.
    bool takeAnswer(double now) {
        if (done) return true;
        if (transfer) {
            if (!transfer->finished.load(std::memory_order_acquire)) return false;
            answer = std::move(transfer->answer);
            transfer.reset();
        } else if (!due || now < *due) {
            return false;
        }
        return done = true;
    }
};

bool WebRequest::done() const { return state_ && state_->done; }
const WebAnswer& WebRequest::answer() const {
    static const WebAnswer none;
    return done() ? state_->answer : none;
}
bool WebRequest::wait(double realSeconds) {
    using namespace std::chrono;
    const auto end = steady_clock::now() + duration<double>(realSeconds);
    // Scripted answers are asked for as of the end of the wait, so one due in 1.5 seconds is there
    // at once for a wait of 2. The state is tried before the time, so a wait of 0 still looks
    // once.
    while (state_ && !state_->takeAnswer(clock().realSeconds + realSeconds) && steady_clock::now() < end)
        std::this_thread::sleep_for(microseconds(200));
    return done();
}
// The flight stays listed, so a callback still gets this error at the next step.
void WebRequest::abort() {
    if (!state_ || state_->done) return;
    if (state_->transfer) state_->transfer->cancelled = true;
    state_->transfer.reset();
    state_->answer = {.networkError = true, .error = "Request aborted"};
    state_->done = true;
}

struct Web::Impl {
    struct Flight {
        // Weak, so that the list does not keep a request alive whose last copy is gone.
        std::weak_ptr<WebRequest::State> state;
        std::shared_ptr<WebRequest::State> kept;  // held for the callback
        Ref<Tracked> owner;
        // Tells a request sent without an owner from one whose owner has died; both have an empty
        // `owner`.
        bool owned = false;
        std::function<void(const WebAnswer&)> call;
    };
    std::vector<Flight> flights;
    std::unique_ptr<Worker> worker;
};

Web::Web() : impl_(std::make_unique<Impl>()) {}
Web::~Web() = default;

WebRequest Web::send(WebQuery query) {
    WebRequest request;
    request.state_ = std::make_shared<WebRequest::State>();
    WebRequest::State& state = *request.state_;
    if (script) {
        Scripted scripted = script(query);
        // Plays the time-out for scripts: a timeout of 5 and a delay of 8 give the time-out error
        // after 5 seconds. Without a timeout, `never` leaves no due time at all.
        const bool late = query.timeout > 0 && (scripted.never || scripted.delay > query.timeout);
        state.answer = late ? WebAnswer{.networkError = true, .error = kTimeout} : std::move(scripted.answer);
        if (late || !scripted.never) state.due = clock().realSeconds + (late ? query.timeout : scripted.delay);
    } else {
        state.transfer = std::make_shared<Transfer>();
        state.transfer->host = hostOf(query.url);
        if (const auto local = localHosts.find(state.transfer->host); local != localHosts.end()) {
            state.transfer->localPort = local->second;
            if (!localSecret.empty()) query.headers.emplace_back(kSecretHeader, localSecret);
        }
        state.transfer->query = std::move(query);
        if (!impl_->worker) impl_->worker = std::make_unique<Worker>();
        impl_->worker->add(state.transfer);
    }
    impl_->flights.push_back({.state = request.state_});
    return request;
}

void Web::send(WebQuery query, const Ref<Tracked>& owner, bool owned, std::function<void(const WebAnswer&)> answer) {
    const WebRequest request = send(std::move(query));
    // Relies on the other `send` adding its flight last.
    Impl::Flight& flight = impl_->flights.back();
    flight.kept = request.state_;
    flight.owner = owner;
    flight.owned = owned;
    flight.call = std::move(answer);
}

// Waits for one request after another, each up to the limit, and leaves those still open to a
// later step. Answers already taken no longer count as local.
void Web::settle() {
    if (!isSteady) return;
    for (const Impl::Flight& flight : impl_->flights)
        if (const auto state = flight.state.lock(); state && state->isLocal())
            WebRequest(state).wait(kLongestLocalWait);
}

void Web::step() {
    settle();
    const double now = clock().realSeconds;
    std::vector<Impl::Flight> answered;
    bool dropped = false;
    std::erase_if(impl_->flights, [&](Impl::Flight& flight) {
        // For a dead owner this gives up the state held for the callback, which cancels the
        // transfer.
        if (flight.owned && !flight.owner) flight.kept.reset();
        const auto state = flight.state.lock();
        if (!state) return dropped = true;
        if (!state->takeAnswer(now)) return false;
        if (flight.call) answered.push_back(std::move(flight));
        return true;
    });
    if (dropped && impl_->worker) impl_->worker->wake();  // breaks the transfers off
    // Called only after the list is settled, because a callback may send again and so change
    // `flights`. The owner is checked once more, as an earlier callback may have ended it.
    for (const Impl::Flight& flight : answered)
        if (!flight.owned || flight.owner) guarded("a web answer", "", [&] { flight.call(flight.kept->answer); });
}

bool Web::isBusy() const { return !impl_->flights.empty(); }

WebRequest send(WebQuery query) { return web().send(std::move(query)); }
void send(WebQuery query, const Ref<Tracked>& owner, std::function<void(const WebAnswer&)> answer) {
    web().send(std::move(query), owner, true, std::move(answer));
}
void send(WebQuery query, std::function<void(const WebAnswer&)> answer) {
    web().send(std::move(query), nullptr, false, std::move(answer));
}

// Works byte by byte: "/" becomes "%2F", and a UTF-8 letter of two bytes becomes two groups. The
// cast keeps bytes from 128 on from giving a negative index.
std::string percentEncode(std::string_view value) {
    std::string encoded;
    for (const char c : value) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                           c == '.' || c == '_' || c == '~';
        if (plain)
            encoded += c;
        else
            encoded += {'%', "0123456789ABCDEF"[uint8_t(c) >> 4], "0123456789ABCDEF"[uint8_t(c) & 15]};
    }
    return encoded;
}

}
