/*
 * Downloads one file over HTTP into a temporary file beside its target and can go on with it in a
 * later try. `Start` makes a job that the routine `run` shares with the request; `take` writes the
 * pieces, `report` passes progress on once a frame, and `finish` or `fail` ends the job. An
 * interrupted file carries the server's date as a trailer, from which the next try learns whether
 * its content still holds. Callbacks may abort the download, so `isDone` is checked again after
 * each report.
 */
#include "game/shell/bundles/web_request_download.h"

#include <atomic>
#include <mutex>

#include "engine/data/files.h"
#include "engine/net/request.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/file_helper.h"

namespace zr {

namespace {
// A time of s seconds since 1970 is stored as s * kTicks + kTicksUntil1970: 1445412480, which is
// 21 Oct 2015 07:28:00, becomes 635810092800000000.
constexpr int64_t kTicks = 10'000'000, kTicksUntil1970 = 621'355'968'000'000'000;  // a date in stored form

// HTTP dates use English names in every locale, hence the fixed tables. Sunday has the index 0.
const char* const kDays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
const char* const kMonths[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

std::string httpDate(int64_t seconds) {  // "Wed, 21 Oct 2015 07:28:00 GMT"
    const engine::Date date = engine::dateOf(seconds);
    return engine::concat(kDays[date.weekday], ", ", engine::formatDate(date, "dd "), kMonths[date.month - 1],
                          engine::formatDate(date, " yyyy HH:mm:ss"), " GMT");
}
int64_t readHttpDate(const std::string& text) {  // 0 for anything else
    engine::Date date;
    char month[4] = "";
    // The name of the day is skipped and not counted, which leaves six values for a full date.
    if (std::sscanf(text.c_str(), "%*3s, %d %3s %d %d:%d:%d", &date.day, month, &date.year, &date.hour, &date.minute,
                    &date.second) != 6)
        return 0;
    const auto found = std::ranges::find_if(kMonths, [&](const char* name) { return std::string_view(name) == month; });
    // An unknown month is found at the end of the table and becomes 13, which the next line turns
    // into 0.
    date.month = int(found - std::begin(kMonths)) + 1;
    return date.month > 12 ? 0 : engine::secondsOf(date);
}
}

// Held through shared pointers by the routine and by the request's callback, so it can outlive the
// download that began it. `download` is then null and nobody is called any more. The counters are
// atomic because a piece can be taken while the routine reads them.
struct WebRequestDownload::ContentDownload {
    WebRequestDownload* download;  // none once that is gone
    std::string url, fullName;
    Notify notify;
    Error error;
    std::mutex lock;  // of the temporary file: a request that was broken off may still write its last piece
    std::unique_ptr<engine::files::Stream> temporary;
    std::atomic<int64_t> position = 0, total = 0;
    std::atomic<bool> answered = false;
    int64_t askedFrom = 0, lastModified = 0;
    int64_t speedLimit = 0, completedSize = 0, reported = 0;  // reported: the position that `notify` knows
    double beginTime = 0;
    engine::WebRequest request;
    ErrorCodeEnum errorCode = ErrorCodeEnum::None;
    bool isDone = false;

    std::string temporaryName() const { return fullName + TEMP_EXTENSION_NAME; }

    /// What an earlier try left. Without a date behind it, it is worth nothing.
    void open() {
        temporary = std::make_unique<engine::files::Stream>(temporaryName());
        const std::string old = engine::files::read(temporaryName()).value_or("");
        // The content comes first, then a date of fixed width. A file 1000 bytes longer than that
        // date gives a position of 1000; a shorter one, or one whose end is no number, gives 0.
        if (old.size() > FILE_LAST_MODIFIED_SIZE) {
            const size_t size = old.size() - FILE_LAST_MODIFIED_SIZE;
            if (const auto ticks = engine::tryParseInt64(old.substr(size))) {
                lastModified = (*ticks - kTicksUntil1970) / kTicks;
                position = int64_t(size);
            }
        }
        // Cuts the date off, so that new pieces join the content directly; with a position of 0
        // nothing is kept.
        temporary->truncate(position);
    }

    // The first query asks from 0 and sends the old date if there is one. Only when the server
    // answers that nothing has changed does a second one ask for the rest. "identity" keeps the
    // body uncompressed, so that lengths and ranges count the bytes of the file. The limit is in
    // KB a second: 200 becomes 204800 bytes.
    engine::WebQuery query(int64_t from) {
        engine::WebQuery query{
            .url = url, .headers = {{"Accept-Encoding", "identity"}}, .speedLimit = speedLimit * 1024};
        if (from > 0)
            query.headers.emplace_back("Range", engine::concat("bytes=", from, "-"));
        else if (lastModified > 0)
            query.headers.emplace_back("If-Modified-Since", httpDate(lastModified));
        askedFrom = reported = from;
        answered = false;
        beginTime = engine::clock().realSeconds;
        return query;
    }

    bool take(const engine::WebAnswer& head, std::string_view piece) {
        // The body of any other status, such as an error page, must not get into the file; `run`
        // deals with the status.
        if (head.status != 200 && head.status != 206) return true;
        const std::scoped_lock hold(lock);
        if (!temporary) return false;
        if (!answered) {
            if (head.status == 200) position = 0;  // the whole file: what was there before is worth nothing
            const int64_t date = readHttpDate(head.header("Last-Modified"));
            // A partial answer without a date leaves the known one in force. A whole file without
            // a date sets 0, and then a broken try is not kept.
            if (date > 0 || head.status == 200) lastModified = date;
            const int64_t length = engine::tryParseInt64(head.header("Content-Length")).value_or(0);
            // `Content-Length` counts only what is sent now: 500 bytes after a position of 1000
            // make a total of 1500. 0 stands for an unknown total.
            total = length > 0 ? position + length : 0;
            if (!temporary->truncate(position) || !temporary->seek(position)) return false;
            answered = true;  // from here on the position is that of this answer
        }
        if (!temporary->write(piece)) return false;
        position += int64_t(piece.size());
        return true;
    }

    void report() {
        const int64_t bytes = answered ? position - reported : 0;
        if (bytes <= 0) return;
        reported += bytes;
        completedSize += bytes;
        // The lower bound avoids a division by zero in the first moment. 204800 bytes in 2 seconds
        // are reported as 100 KB/s.
        const double seconds = std::max(engine::clock().realSeconds - beginTime, 0.001);
        if (notify && download)
            notify(*download, bytes, float(double(completedSize) / 1024 / seconds), download->progress());
    }
};

WebRequestDownload::WebRequestDownload(std::string baseUrl) : url_(std::move(baseUrl)) {}

// A download that was never started counts as done.
bool WebRequestDownload::isDone() const { return !job_ || job_->isDone; }
WebRequestDownload::ErrorCodeEnum WebRequestDownload::errorCode() const {
    return job_ ? job_->errorCode : ErrorCodeEnum::None;
}
int64_t WebRequestDownload::length() const { return job_ ? job_->total.load() : 0; }
float WebRequestDownload::progress() const { return length() > 0 ? float(job_->position) / float(length()) : 0; }

std::string WebRequestDownload::fullName() const { return job_ ? job_->fullName : ""; }

void WebRequestDownload::Start(const std::string& root, const std::string& localFileName, Notify notify, Error error,
                               int64_t speedLimit) {
    // An earlier job has to let go of its file first, as the new one may use the same temporary
    // name.
    Abort();
    rootPath_ = root;
    localName_ = localFileName;
    job_ = std::make_shared<ContentDownload>();
    job_->download = this;
    // No slash is put in between, so the base address has to end with one if it needs it; the
    // local path below gets its own.
    job_->url = url_ + localFileName;
    job_->fullName = root + "/" + localFileName;
    job_->notify = std::move(notify);
    job_->error = std::move(error);
    job_->speedLimit = speedLimit;
    AssetBundleManager::Instance()->startRoutine(run(job_));
}

engine::Routine WebRequestDownload::StartYield(std::string root, std::string localFileName, Notify notify, Error error,
                                               int64_t speedLimit) {
    Start(root, localFileName, std::move(notify), std::move(error), speedLimit);
    // Waits for the job of this call, even if a later `Start` puts another one in its place. An
    // aborted job is done as well.
    co_await engine::until([job = job_] { return job->isDone; });
}

void WebRequestDownload::Abort() {
    if (!job_) return;
    // Comes before `download` is cleared, so the error callback still hears of the abort.
    if (!job_->isDone) fail(*job_, ErrorCodeEnum::Abort);
    job_->download = nullptr;
}

engine::Routine WebRequestDownload::run(std::shared_ptr<ContentDownload> job) {
    job->open();
    if (!job->temporary->isOpen()) co_return fail(*job, ErrorCodeEnum::DownloadError);
    // The longest way is: from 0, answered 304; from 1000, answered 416; from 0 again without a
    // date, which brings the whole file. A further 304 or 416 then ends in a failure, so the loop
    // cannot go round forever.
    for (int64_t from = 0;; from = job->position) {
        engine::WebQuery query = job->query(from);
        query.onPiece = [job](const engine::WebAnswer& head, std::string_view piece) { return job->take(head, piece); };
        job->request = engine::send(std::move(query));
        while (!job->request.done()) {
            co_await engine::nextFrame();
            if (job->isDone) co_return;  // aborted
            // Limits only the wait for the first piece; once content arrives, there is no limit.
            if (!job->answered && engine::clock().realSeconds - job->beginTime > TIMEOUT_TIME)
                co_return fail(*job, ErrorCodeEnum::TimeOut);
            job->report();
            if (job->isDone) co_return;  // aborted by who heard that
        }
        const engine::WebAnswer& answer = job->request.answer();
        // Asked first, so that a write that failed for lack of space is reported as such, whatever
        // became of the request.
        if (job->temporary->diskFull()) co_return fail(*job, ErrorCodeEnum::SpaceNotEnough);
        if (answer.networkError) co_return fail(*job, ErrorCodeEnum::DownloadError);
        if (answer.status == 200 || answer.status == 206) co_return finish(*job);
        if (answer.status == 404) co_return fail(*job, ErrorCodeEnum::NotFound);
        if (answer.status == 403) co_return fail(*job, ErrorCodeEnum::Forbidden);
        if (answer.status == 416 && from > 0) {  // broken off after its last byte: there is no rest to ask for
            job->position = job->lastModified = 0;
            continue;
        }
        if (answer.status != 304) co_return fail(*job, ErrorCodeEnum::NoResponse);
        // After a 304 the rest can be asked for only once, and only if there is content to
        // continue.
        if (from > 0 || job->position == 0) co_return fail(*job, ErrorCodeEnum::Abort);
        // Nothing has changed there: the rest is enough.
    }
}

/// The file takes its place only when it is whole; until then an older one stays there.
void WebRequestDownload::finish(ContentDownload& job) {
    // Passes on what came since the last frame, before the final call with a progress of 1.
    job.report();
    if (job.isDone) return;                         // aborted by who heard that
    if (!job.answered) job.temporary->truncate(0);  // an empty answer: what an earlier try left is no whole file
    // Closed before the length is measured and the file renamed.
    job.temporary.reset();
    const int64_t length = engine::files::length(job.temporaryName()).value_or(-1);
    // An empty file is refused. If 1500 bytes were announced, 1400 are refused too; without an
    // announced length any other size passes.
    if (length <= 0 || (job.total > 0 && length != job.total))
        job.errorCode = length < 0 ? ErrorCodeEnum::FileMissing : ErrorCodeEnum::UnmatchedLength;
    else if (!engine::files::rename(job.temporaryName(), job.fullName))
        job.errorCode = ErrorCodeEnum::FileMissing;
    if (job.errorCode != ErrorCodeEnum::None) engine::files::remove(job.temporaryName());
    // Set before the callbacks, so an `Abort` or `Start` from inside them does not fail this job
    // again.
    job.isDone = true;
    if (!job.download) return;
    if (job.errorCode != ErrorCodeEnum::None && job.error)
        job.error(*job.download);
    else if (job.notify)
        job.notify(*job.download, 0, 0, 1);
}

void WebRequestDownload::fail(ContentDownload& job, ErrorCodeEnum code) {
    engine::logError("OnFailed: ", engine::enumNames<ErrorCodeEnum>().nameOf(int(code)), " ", job.url);
    job.request.abort();
    job.isDone = true;
    job.errorCode = code;
    // A late piece waits here until the file is closed and then finds no `temporary` in `take`.
    const std::scoped_lock hold(job.lock);
    // Without a date the next try could not tell whether the server's file has changed, so the
    // content is dropped.
    const bool worthKeeping = job.lastModified > 0 && job.position > 0;
    if (job.temporary && worthKeeping) {
        const std::string digits = engine::toText(job.lastModified * kTicks + kTicksUntil1970);
        job.temporary->truncate(job.position);  // half a piece may lie behind it
        job.temporary->seek(job.position);
        // Zeros in front bring the date to its fixed width, by which `open` finds where the
        // content ends.
        job.temporary->write(std::string(FILE_LAST_MODIFIED_SIZE - digits.size(), '0') + digits);
    }
    job.temporary.reset();
    if (!worthKeeping) engine::files::remove(job.temporaryName());
    if (job.error && job.download) job.error(*job.download);
}

// Only a network error throws; an answer with a status such as 404 is returned. The reference
// belongs to the request, which has to outlive it.
const engine::WebAnswer& WebRequestExtensions::BetterEndGetResponse(const engine::WebRequest& request) {
    const engine::WebAnswer& answer = request.answer();
    if (answer.networkError) throw std::runtime_error(answer.error);
    return answer;
}

engine::Routine WebRequestDownloadTest::run() {
    request = std::make_unique<WebRequestDownload>(url);
    // Fetches with a limit of 200 KB a second and logs each report; the routine goes on after a
    // failure too.
    co_await request->StartYield(
        Platform::PERSISTENT_DATA_PATH(), "p001main",
        [](WebRequestDownload&, int64_t bytes, float speed, float progress) {
            engine::logInfo("---->", bytes, "   ", speed, "KB/S  ", progress * 100, "%");
        },
        [](WebRequestDownload& failed) {
            engine::logError(engine::enumNames<WebRequestDownload::ErrorCodeEnum>().nameOf(int(failed.errorCode())));
        },
        200);
    engine::logError("----Finished");
}

}
