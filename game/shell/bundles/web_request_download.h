#pragma once
#include "engine/engine.h"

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
    using Notify = std::function<void(WebRequestDownload&, float progress)>;
    using Error = std::function<void(WebRequestDownload&)>;

    explicit WebRequestDownload(std::string baseUrl);
    ~WebRequestDownload() { Abort(); }
    /// Fetches "base address + name". A running download is aborted first.
    void Start(const std::string& root, const std::string& localFileName, Notify notify = {}, Error error = {});
    void Abort();

    bool isDone() const;
    bool done() const { return isDone(); }
    ErrorCodeEnum errorCode() const;
    float progress() const;  ///< 0 to 1
    int64_t length() const;  ///< of the whole file; 0 before the server told

private:
    struct Job;
    static engine::Routine run(std::shared_ptr<Job> job);
    static void finish(Job& job);
    static void fail(Job& job, ErrorCodeEnum code);
    std::string url_;
    std::shared_ptr<Job> job_;
};
ENGINE_ENUM(WebRequestDownload::ErrorCodeEnum, None, Cancel, NoResponse, DownloadError, TimeOut, Abort, NotFound,
            Forbidden, SpaceNotEnough, FileMissing, UnmatchedLength)

}
