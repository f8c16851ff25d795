#pragma once
#include "game/prelude.h"

namespace engine {
class WebRequest;
struct WebAnswer;
}

namespace zr {

/// Downloads one file into a folder, by way of a temporary file "name.download". After a failure that file stays, with
/// the server's date of it in 32 digits at its end: the next try fetches only the rest, when nothing has changed there.
class WebRequestDownload {
public:
    static constexpr double TIMEOUT_TIME = 30;  ///< seconds until the first answer
    static constexpr int FILE_LAST_MODIFIED_SIZE = 32;
    static constexpr const char* TEMP_EXTENSION_NAME = ".download";
    enum class ErrorCodeEnum {
        None,
        Cancel,
        NoResponse,
        DownloadError,
        TimeOut,
        Abort,
        NotFound,
        Forbidden,
        SpaceNotEnough,
        FileMissing,
        UnmatchedLength
    };
    /// Gets the bytes that are new, the average speed in KB/s and the progress from 0 to 1.
    using Notify = std::function<void(WebRequestDownload&, int64_t bytes, float speed, float progress)>;
    using Error = std::function<void(WebRequestDownload&)>;

    explicit WebRequestDownload(std::string baseUrl);
    ~WebRequestDownload() { Abort(); }
    /// Fetches "base address + name". A running download is aborted first. The limit is in KB/s; 0 has none.
    void Start(const std::string& root, const std::string& localFileName, Notify notify = {}, Error error = {},
               int64_t speedLimit = 0);
    /// The same, for a routine that waits for the end.
    engine::Routine StartYield(std::string root, std::string localFileName, Notify notify = {}, Error error = {},
                               int64_t speedLimit = 0);
    void Abort();

    bool isDone() const;
    bool done() const { return isDone(); }
    ErrorCodeEnum errorCode() const;
    float progress() const;  ///< 0 to 1
    int64_t length() const;  ///< of the whole file; 0 before the server told
    const std::string& rootPath() const { return rootPath_; }
    const std::string& localName() const { return localName_; }
    std::string fullName() const;  ///< "" before the start

private:
    struct ContentDownload;
    static engine::Routine run(std::shared_ptr<ContentDownload> job);
    static void finish(ContentDownload& job);
    static void fail(ContentDownload& job, ErrorCodeEnum code);
    std::string url_, rootPath_, localName_;
    std::shared_ptr<ContentDownload> job_;
};
ENGINE_ENUM(WebRequestDownload::ErrorCodeEnum, None, Cancel, NoResponse, DownloadError, TimeOut, Abort, NotFound,
            Forbidden, SpaceNotEnough, FileMissing, UnmatchedLength)

/// Something to wait for. The download must outlive the wait.
class WaitForWebRequestDownload {
public:
    explicit WaitForWebRequestDownload(const WebRequestDownload& request) : request_(&request) {}
    bool keepWaiting() const { return !request_->isDone(); }
    bool done() const { return !keepWaiting(); }

private:
    const WebRequestDownload* request_;
};

struct WebRequestExtensions {
    /// An error status is an answer like any other; only a transfer that failed throws.
    static const engine::WebAnswer& BetterEndGetResponse(const engine::WebRequest& request);
};

/// Fetches one file for a developer and logs how it goes.
class WebRequestDownloadTest : public engine::Component {
public:
    std::string url;  ///< the folder on the server
    std::unique_ptr<WebRequestDownload> request;
    FIELDS_OF(engine::Component, url)

protected:
    void onFirstFrame() override { startRoutine(run()); }

private:
    engine::Routine run();
};

}
