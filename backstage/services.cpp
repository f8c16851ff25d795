#include "backstage/services.h"

#include <httplib.h>
#include <openssl/crypto.h>
#include <poll.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "backstage/cipher.h"
#include "engine/core/faults.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/draw/texture.h"
#include "engine/net/request.h"

namespace backstage {

using engine::Any;

namespace {

constexpr int64_t kDay = 24 * 60 * 60, kWeek = 7 * kDay;
constexpr size_t kLongestRecordedBody = 64 << 10, kMostVersions = 16;

/// One week of events, which repeats for ever. They follow each other without a gap, so that a level counts for one at
/// a time. Kind and variants are those of the game's event table; the variants take turns from week to week.
struct WeeklyEvent {
    const char* id;
    int activityId, localIds[2], firstDay, days;  // weeks begin on Thursday, midnight UTC
};
constexpr WeeklyEvent kEvents[] = {
    {"collection", 10, {7, 8}, 0, 3}, {"boosts", 45, {1, 1}, 3, 2}, {"marathon", 17, {1, 1}, 5, 2}};

struct PromotedGame {
    const char *id, *name, *text;
    uint8_t color[3];
};
constexpr PromotedGame kGames[] = {
    {"tide", "Tide Garden", "Grow corals between two tides.", {38, 130, 150}},
    {"lantern", "Lantern Post", "Deliver letters before the lamps go out.", {214, 138, 44}},
    {"mole", "Mole & Mortar", "Dig, build, and never hit the pipe.", {122, 82, 150}}};

/// A plate on a coloured card, as an icon for games that do not exist.
std::string icon(const PromotedGame& game, int size) {
    engine::Pixels pixels(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float fromCentre = std::hypot(float(x) / float(size) - 0.5f, float(y) / float(size) - 0.5f);
            uint8_t* pixel = pixels.at(x, y);
            std::ranges::copy(game.color, pixel);
            if (fromCentre < 0.32f) std::fill_n(pixel, 3, 245);
            pixel[3] = 255;
        }
    return engine::encodePng(pixels);
}
/// The head of a film without pictures: what matters here is that it can be fetched and kept.
std::string film() {
    const std::string head(
        "\0\0\0\x18"
        "ftypisom\0\0\2\0isomiso2",
        24);
    return head + std::string(
                      "\0\0\0\x08"
                      "free",
                      8);
}

std::string textOf(const Any& value) {
    return value.isText() ? value.get<std::string>() : value.isInteger() ? engine::toText(value.get<int64_t>()) : "";
}
std::string managementReply(Any data) {
    return engine::writeJson(Any::Map{{"code", 200}, {"message", "ok"}, {"data", std::move(data)}});
}

template <class Pairs>
std::string valueOf(const Pairs& pairs, std::string_view name) {
    for (const auto& [key, value] : pairs)
        if (engine::lower(key) == engine::lower(name)) return value;
    return "";
}

using Time = std::chrono::steady_clock;

/// A client's socket. It fails when the head of the request grows too long, when the client keeps the services waiting,
/// and when the services end.
class Connection final : public httplib::Stream {
public:
    Connection(int socket, Time::time_point accepted, Time::duration patience, const std::atomic<bool>& isEnding)
        : socket_(socket), patience_(patience), isEnding_(isEnding) {
        constexpr std::chrono::milliseconds kGrace(10);  // while it waited for its turn, a request has arrived
        end_ = std::max(accepted + patience, Time::now() + kGrace);
    }
    ~Connection() override {
        ::shutdown(socket_, SHUT_RDWR);
        ::close(socket_);
    }
    void endHead() { room_ = SIZE_MAX; }  // the library limits the body

    ssize_t read(char* to, size_t size) override {
        const ssize_t count = room_ > 0 && is_readable() ? ::recv(socket_, to, std::min(size, room_), 0) : -1;
        if (count > 0) room_ -= size_t(count);
        return count;
    }
    ssize_t write(const char* from, size_t size) override {
        for (size_t done = 0; done < size;) {
            end_ = Time::now() + patience_;  // a large file may be fetched slowly
            const ssize_t count =
                is_writable() ? ::send(socket_, from + done, size - done, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
            if (count < 0) return -1;
            done += size_t(count);
        }
        return ssize_t(size);
    }
    bool is_readable() const override { return waitFor(POLLIN); }
    bool is_writable() const override { return waitFor(POLLOUT); }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    int socket() const override { return socket_; }

private:
    bool waitFor(short event) const {
        constexpr int kMilliseconds = 50;  // until it looks again whether the services end
        pollfd wanted{socket_, event, 0};
        while (!isEnding_ && Time::now() < end_)
            if (const int ready = TEMP_FAILURE_RETRY(::poll(&wanted, 1, kMilliseconds))) return ready > 0;
        return false;
    }
    int socket_;
    const Time::duration patience_;
    const std::atomic<bool>& isEnding_;
    Time::time_point end_;
    size_t room_ = Services::kLongestHead;
};

/// Serves the connections in their order. With `kMostConnections` open, new ones wait outside: more would use up the
/// files of the game, which could not save any more.
class Threads final : public httplib::ThreadPool {
public:
    Threads() : ThreadPool(8) {}
    void enqueue(std::function<void()> serve) override {
        std::unique_lock guard(lock_);
        ++open_;
        ThreadPool::enqueue([this, serve = std::move(serve), accepted = Time::now()] {
            accepted_ = accepted;
            serve();
            const std::scoped_lock done(lock_);
            --open_;
            closed_.notify_one();
        });
        closed_.wait(guard, [this] { return open_ < Services::kMostConnections; });
    }
    static Time::time_point accepted() { return accepted_; }  ///< the connection that this thread serves

private:
    static inline thread_local Time::time_point accepted_;
    std::mutex lock_;
    std::condition_variable closed_;
    int open_ = 0;
};

/// One request for each connection, as an idle one would hold a thread. Left alone, the library keeps a head of any
/// length in memory before the secret can be asked for.
class Server final : public httplib::Server {
public:
    explicit Server(double patience)
        : patience_(std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(patience))) {
        new_task_queue = [] { return new Threads; };
    }
    void end() {
        isEnding_ = true;
        stop();
    }

private:
    bool process_and_close_socket(int socket) override {
        Connection connection(socket, Threads::accepted(), patience_, isEnding_);
        bool isClosed = false;
        return process_request(connection, true, isClosed, [&](httplib::Request&) { connection.endHead(); });
    }
    const Time::duration patience_;
    std::atomic<bool> isEnding_ = false;
};

}

std::string Services::Call::parameter(std::string_view name) const { return valueOf(query, name); }
std::string Services::Call::header(std::string_view name) const { return valueOf(headers, name); }

struct Services::Impl {
    explicit Impl(Options given) : options(std::move(given)), server(options.patience) {
        versions.insert(options.version);
        loadSaves();
        int listener = -1;
        server.set_socket_options([&listener](int socket) {  // the default would share a taken port instead of failing
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
            listener = socket;
        });
        server.set_payload_max_length(kLongestBody);
        server.set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
            const int status = refusal(request);  // before the body is read
            if (status == 0) return httplib::Server::HandlerResponse::Unhandled;
            const_cast<httplib::Request&>(request).ranges.clear();  // the library would cut the refusal into them
            response.status = status;
            return httplib::Server::HandlerResponse::Handled;
        });
        const auto handler = [this](const httplib::Request& request, httplib::Response& response) {
            handle(request, response);
        };
        server.Get(".*", handler);
        server.Post(".*", handler);
        port = options.port ? (server.bind_to_port("127.0.0.1", options.port) ? options.port : -1)
                            : server.bind_to_any_port("127.0.0.1");
        if (port <= 0) throw std::runtime_error(engine::concat("port ", options.port, " is taken"));
        listen(listener, 100);  // with the library's five places, requests of a busy moment wait for seconds
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();  // `stop` before the start would be lost
    }
    ~Impl() {
        server.end();
        thread.join();
    }

    /// The status with which a request is turned away; 0 lets it in.
    int refusal(const httplib::Request& request) const {
        if (request.has_header("Origin") || !knowsSecret(request)) return 403;
        if (request.has_header("Transfer-Encoding")) return 411;  // the limit holds only for a stated length
        if (request.method == "POST" && !request.has_header("Content-Length")) return 411;
        return request.ranges.size() > 1 ? 416 : 0;
    }
    bool knowsSecret(const httplib::Request& request) const {
        const std::string given = request.get_header_value(engine::Web::kSecretHeader);
        return options.secret.empty() || (given.size() == options.secret.size() &&
                                          CRYPTO_memcmp(given.data(), options.secret.data(), given.size()) == 0);
    }

    void record(const Call& call) {
        if (calls.size() == kMostCalls) calls.pop_front();
        calls.push_back({call.method, call.path, call.body.substr(0, kLongestRecordedBody), call.query, call.headers});
    }

    void handle(const httplib::Request& request, httplib::Response& response) {
        Call call{request.method, request.path, request.body, {}, {}};
        for (const auto& [key, value] : request.params) call.query.emplace_back(key, value);
        for (const auto& [key, value] : request.headers)
            if (key != engine::Web::kSecretHeader) call.headers.emplace_back(key, value);
        std::optional<Scripted> scripted;
        {
            const std::scoped_lock guard(lock);
            record(call);
            if (script) scripted = script(call);
            if (!scripted) return answer(call, response);
        }
        std::this_thread::sleep_for(std::chrono::duration<double>(scripted->delay));
        response.status = scripted->status;
        if (!scripted->cut) return response.set_content(scripted->body, "application/json");
        const std::string begin = scripted->body;
        response.set_content_provider(begin.size() + 1, "application/json",
                                      [begin](size_t, size_t, httplib::DataSink& sink) {
                                          sink.write(begin.data(), begin.size());
                                          return false;
                                      });
    }

    int64_t now() const {
        using namespace std::chrono;
        return time.value_or(duration_cast<seconds>(system_clock::now().time_since_epoch()).count());
    }

    void answer(const Call& call, httplib::Response& response) {
        const std::string& path = call.path;
        const std::string base = "http://" + call.header("Host");
        auto json = [&](const std::string& text) { response.set_content(text, "application/json"); };

        if (path == "/manager517/config/switch") {
            if (versions.size() < kMostVersions) versions.insert(call.parameter("version"));
            json(managementReply(switches(call)));
        } else if (path == "/manager517/config/calendar") {
            json(managementReply(Any::Map{{"cdnUrl", base + "/calendar.json"}}));
        } else if (path == "/calendar.json") {
            json(ownCalendar ? *ownCalendar : engine::writeJson(Any::Map{{"calendar", calendar()}}));
        } else if (path == "/manager517/config/ban") {
            json(managementReply(banned.contains(call.parameter("accountUid")) ? "1" : "0"));
        } else if (path == "/tm") {
            response.set_content(engine::toText(now()), "text/plain");
        } else if (path.starts_with("/v1/track/")) {
            json(isSigned(call, call.body) ? R"({"errorCode":0})" : R"({"errorCode":1,"message":"wrong signature"})");
        } else if (path == "/sign-in") {
            signIn(call, response);
        } else if (path == "/getprogress" || path == "/saveprogress") {
            json(cloudSave(call));
        } else if (path == "/promote_app/more/icon_info/v1") {
            json(engine::writeJson(Any::Map{{"act", 1}, {"data", Any::Map{{"appInfo", promotedGames(base)}}}}));
        } else if (path == "/promote_app/cross/ad_info/v1") {
            json(engine::writeJson(Any::Map{{"act", 1}, {"msg", ""}, {"data", houseAdvert(base)}}));
        } else if (path.starts_with("/promoted/")) {
            promotedFile(path.substr(10), response);
        } else if (const std::string name = fileName(path); !name.empty()) {
            file(name, call, response);
        } else if (path.starts_with("/installs.do/") || path == "/v2/promo") {
            json("{}");
        } else {
            response.status = 404;
        }
    }

    Any switches(const Call& call) const {
        return Any::Map{{"versionNo", call.parameter("version")},
                        {"platform", call.parameter("platform")},
                        {"releaseType", call.parameter("releaseType")},
                        {"activity", 0},
                        {"giftBag", 0},
                        {"inspireVideo", 0},
                        {"screenAds", 0},
                        {"praisePopup", 1},
                        {"forceUpdate", 0},
                        {"updateTips", 0},
                        {"sendNotice", int(sendsNotices)}};
    }

    /// Last week, this week and the next.
    Any::List calendar() const {
        Any::List entries;
        for (const std::string& version : versions)
            for (int64_t week = now() / kWeek - 1, last = week + 2; week <= last; ++week)
                for (const WeeklyEvent& event : kEvents) {
                    const int64_t start = week * kWeek + event.firstDay * kDay;
                    entries.push_back(Any::Map{{"calendarId", engine::concat(event.id, "-", week)},
                                               {"activityId", event.activityId},
                                               {"localId", event.localIds[week & 1]},
                                               {"version", version},
                                               {"platform", "all"},
                                               {"startTime", start},
                                               {"endTime", start + event.days * kDay}});
                }
        return entries;
    }

    bool isSigned(const Call& call, const std::string& text) const {
        return options.analyticsKey.empty() ||
               call.header("sign") == engine::lower(engine::md5(text + options.analyticsKey));
    }

    /// A local id token proves nothing: it is the player's record in Base64.
    static void signIn(const Call& call, httplib::Response& response) {
        try {
            const std::string token = textOf(engine::parseJson(call.body)["idToken"]);
            const Any player = engine::parseJson(engine::fromBase64(token).value_or(""));
            response.set_content(engine::writeJson(player), "application/json");
        } catch (const engine::DataError&) { response.status = 401; }
    }

    // ---- cloud saves: one record for each player, platform and game

    std::string cloudSave(const Call& call) {
        Any::Map reply{{"code", 0}, {"msg", "ok"}, {"data", ""}};
        try {
            const Any request = engine::parseJson(decipher(call.body, options.saveKey, options.saveVector));
            const std::string owner = engine::concat(textOf(request["platform"]), ":", textOf(request["game_id"]), ":",
                                                     textOf(request["player_id"]));
            if (call.path == "/saveprogress") {
                saves.set(owner, Any::Map{{"update_time", request["update_time"]}, {"progress", request["progress"]}});
                if (!options.folder.empty() && !engine::files::replace(savesFile(), engine::writeJson(saves)))
                    reply = {{"code", 1}, {"msg", "not stored"}, {"data", ""}};
            } else if (const Any* save = saves.find(owner)) {
                reply.set("data", *save);
            }
        } catch (const engine::DataError&) { reply = {{"code", 1}, {"msg", "not readable"}, {"data", ""}}; }
        return encipher(engine::writeJson(reply), options.saveKey, options.saveVector);
    }
    std::string savesFile() const { return options.folder + "/cloud-saves.json"; }
    void loadSaves() {
        if (options.folder.empty() || !engine::files::exists(savesFile())) return;
        try {
            saves = engine::parseJson(engine::files::read(savesFile()).value_or("")).map();
        } catch (const engine::DataError&) {
            engine::logFault(savesFile(), " cannot be read and is put aside");
            engine::files::putAside(savesFile());
        }
    }

    // ---- other games

    static Any::List promotedGames(const std::string& base) {
        Any::List games;
        for (const PromotedGame& game : kGames)
            games.push_back(Any::Map{{"markType", "ad"},
                                     {"roundAngle", 30},
                                     {"highIconUrl", engine::concat(base, "/promoted/", game.id, "-large.png")},
                                     {"lowIconUrl", engine::concat(base, "/promoted/", game.id, "-small.png")},
                                     {"appLaunchUrl", engine::concat(base, "/promoted/", game.id)},
                                     {"appName", game.name}});
        return games;
    }
    /// A picture and a film by turns.
    Any houseAdvert(const std::string& base) {
        const size_t turn = advertsServed++;
        const PromotedGame& game = kGames[turn % std::size(kGames)];
        const std::string address = engine::concat(base, "/promoted/", game.id);
        const bool isFilm = turn % 2 == 1;
        Any::Map materials{{"pic", address + "-large.png"}};
        if (isFilm)
            materials = {
                {"vid", address + ".mp4"}, {"name", game.name}, {"pic", address + "-large.png"}, {"desc", game.text}};
        return Any::Map{{"appLink", address},
                        {"appName", game.name},
                        {"appId", engine::concat("com.example.", game.id)},
                        {"materialType", isFilm ? "vid" : "pic"},
                        {"icon", address + "-small.png"},
                        {"linkType", "web"},
                        {"appLaunchUrl", address},
                        {"videoJumpDelay", 3.0},
                        {"isVideoSkip", true},
                        {"materials", std::move(materials)}};
    }
    static void promotedFile(const std::string& name, httplib::Response& response) {
        for (const PromotedGame& game : kGames) {
            if (!name.starts_with(game.id)) continue;
            const std::string rest = name.substr(std::string_view(game.id).size());
            if (rest == "-large.png") return response.set_content(icon(game, 256), "image/png");
            if (rest == "-small.png") return response.set_content(icon(game, 128), "image/png");
            if (rest == ".mp4") return response.set_content(film(), "video/mp4");
            if (rest.empty()) return response.set_content(game.text, "text/plain");
        }
        response.status = 404;
    }

    // ---- files, with their time of change; ranges are cut by the server itself

    static std::string fileName(const std::string& path) {  // "" for other paths; empty folders on the way are fine
        for (const std::string_view start : {"/files/", "/web/", "/cdn/", "/instant/"})
            if (path.starts_with(start))
                return path.substr(std::min(path.find_first_not_of('/', start.size()), path.size()));
        return "";
    }
    void file(const std::string& name, const Call& call, httplib::Response& response) const {
        const std::string path = options.files + "/" + name;
        const bool isInside = !options.files.empty() && name.find("..") == std::string::npos;
        // Settings hold keys. A zero byte would end the path early, and hide its ending.
        const bool isPublic = !name.ends_with(".asset") && name.find('\0') == std::string::npos;
        if (!isInside || !isPublic || engine::files::isFolder(path) || !engine::files::exists(path)) {
            response.status = 404;
            return;
        }
        constexpr const char* kDays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
        constexpr const char* kMonths[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                           "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
        const engine::Date date = engine::dateOf(engine::files::lastWriteTime(path).value_or(0));
        const std::string changed =
            engine::format("{0}, {1:D2} {2} {3} {4:D2}:{5:D2}:{6:D2} GMT", kDays[date.weekday], date.day,
                           kMonths[date.month - 1], date.year, date.hour, date.minute, date.second);
        response.set_header("Last-Modified", changed);
        if (call.header("If-Modified-Since") == changed)
            response.status = 304;
        else
            response.set_content(engine::files::read(path).value_or(""), "application/octet-stream");
    }

    Options options;
    int port = 0;
    mutable std::mutex lock;  // of all that follows
    std::optional<int64_t> time;
    std::optional<std::string> ownCalendar;
    bool sendsNotices = true;
    std::deque<Call> calls;
    std::function<std::optional<Scripted>(const Call&)> script;
    std::set<std::string> versions, banned;
    Any::Map saves;
    size_t advertsServed = 0;
    Server server;
    std::thread thread;
};

Services::Services(Options options) : impl_(std::make_unique<Impl>(std::move(options))) {}
Services::~Services() = default;
int Services::port() const { return impl_->port; }

std::vector<Services::Call> Services::calls(std::string_view path) const {
    const std::scoped_lock guard(impl_->lock);
    std::vector<Call> found;
    std::ranges::copy_if(impl_->calls, std::back_inserter(found),
                         [&](const Call& call) { return call.path.starts_with(path); });
    return found;
}
void Services::script(std::function<std::optional<Scripted>(const Call&)> script) {
    const std::scoped_lock guard(impl_->lock);
    impl_->script = std::move(script);
}
void Services::setTime(int64_t utcSeconds) {
    const std::scoped_lock guard(impl_->lock);
    impl_->time = utcSeconds;
}
void Services::setCalendar(std::optional<std::string> document) {
    const std::scoped_lock guard(impl_->lock);
    impl_->ownCalendar = std::move(document);
}
void Services::sendNotices(bool on) {
    const std::scoped_lock guard(impl_->lock);
    impl_->sendsNotices = on;
}
void Services::ban(std::string account, bool banned) {
    const std::scoped_lock guard(impl_->lock);
    if (banned)
        impl_->banned.insert(std::move(account));
    else
        impl_->banned.erase(account);
}

}
