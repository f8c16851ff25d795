#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace backstage {

/// The servers of the game, answered on this machine: feature switches, a calendar of weekly events, the ban
/// list, the time, analytics, cloud saves, cross-promotion and files. Reachable from this machine only.
class Services {
public:
    struct Options {
        int port = 0;                     ///< 0: any free one
        std::string folder;               ///< keeps the cloud saves; "" forgets them at the end
        std::string files;                ///< a folder served below "/files/", "/web/", "/cdn/" and "/instant/"
        std::string version = "1.0.0";    ///< of the game that the calendar is for, besides those that ask
        std::string analyticsKey;         ///< signs analytics; "" accepts every signature
        std::string saveKey, saveVector;  ///< cipher the requests for cloud saves
        std::string secret;               ///< only requests that carry it are answered; "" answers all but web pages
        double patience = 10;             ///< seconds for a request to arrive, and for each wait for its reader
    };
    explicit Services(Options options);  ///< answers from now on; throws std::runtime_error when the port is taken
    ~Services();
    int port() const;

    struct Call {
        std::string method, path, body;
        std::vector<std::pair<std::string, std::string>> query, headers;
        std::string parameter(std::string_view name) const;
        std::string header(std::string_view name) const;
    };
    static constexpr size_t kLongestHead = 64 << 10, kLongestBody = 4 << 20, kMostCalls = 256;
    static constexpr int kMostConnections = 64;
    /// The last `kMostCalls` at most, whose path begins so; long bodies are cut.
    std::vector<Call> calls(std::string_view path = "") const;

    struct Scripted {
        int status = 200;
        std::string body;
        double delay = 0;  ///< real seconds
        bool cut = false;  ///< breaks the connection off in the middle of the body
    };
    /// Answers in place of the services where it returns something. Called by their threads, one at a time.
    void script(std::function<std::optional<Scripted>(const Call&)> script);
    void setTime(int64_t utcSeconds);  ///< it stands there until the next call; without any the machine's clock counts
    void setCalendar(std::optional<std::string> document);  ///< served in place of the weekly events
    void sendNotices(bool on);                              ///< the switch for announcements
    void ban(std::string account, bool banned = true);

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

}
