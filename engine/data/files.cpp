/*
 * Reads, writes, renames and lists files with POSIX calls and std::filesystem, using error codes
 * so that a failure becomes false, an empty optional or a shorter list. The free functions strip a
 * file address down to a path before they touch the disk. Whole-file writes and appends meet in
 * put, and replace adds a rename on top. Stream instead keeps one handle open for its lifetime,
 * and its calls share that handle's position.
 */
#include "engine/data/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <filesystem>

#include "engine/core/log.h"

namespace engine::files {

namespace fs = std::filesystem;

namespace {
std::string plain(const std::string& path) { return path.starts_with("file://") ? path.substr(7) : path; }

// Returns false so that callers can log and answer in one expression; behind "good ||" it runs on
// failure alone.
bool failed(std::string_view what, const std::string& path, std::string_view why) {
    logWarning("cannot ", what, " ", path, ": ", why);
    return false;
}
// Expects a stripped path. O_TRUNC empties the file on opening, so a later failure leaves it cut
// short; O_APPEND keeps the old content.
bool put(const std::string& path, std::string_view bytes, int flags) {
    Stream::makeParent(path);
    const int handle = ::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0644);
    if (handle < 0) return failed("write", path, std::strerror(errno));
    size_t done = 0;
    while (done < bytes.size()) {
        // The system may take fewer bytes than offered: if 4096 of 10000 go through, the next turn
        // offers the other 5904. An interrupted call wrote nothing and is repeated.
        const ssize_t count = ::write(handle, bytes.data() + done, bytes.size() - done);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) break;
        done += size_t(count);
    }
    // A truncating write succeeds only once fsync has, so replace renames a file that is already
    // flushed. Appends skip the flush.
    const bool good = done == bytes.size() && (!(flags & O_TRUNC) || ::fsync(handle) == 0);
    // Kept before close, which may set errno anew.
    const int reason = errno;
    ::close(handle);
    return good || failed("write", path, std::strerror(reason));
}
}

std::optional<std::string> read(const std::string& path, size_t most) {
    const int handle = ::open(plain(path).c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // a pipe would block
    if (handle < 0) return std::nullopt;
    std::optional<std::string> bytes;
    if (struct stat info{}; ::fstat(handle, &info) == 0 && S_ISREG(info.st_mode)) {
        // A 10-byte file with a limit of 4 gives a string of 4 bytes.
        bytes.emplace(std::min(size_t(info.st_size), most), '\0');
        size_t done = 0;
        while (done < bytes->size()) {
            const ssize_t count = ::read(handle, bytes->data() + done, bytes->size() - done);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) break;
            done += size_t(count);
        }
        // The file may have shrunk since fstat, so the unfilled zero bytes at the end are cut off.
        bytes->resize(done);
    }
    ::close(handle);
    return bytes;
}
bool write(const std::string& path, std::string_view bytes) { return put(plain(path), bytes, O_TRUNC); }
bool append(const std::string& path, std::string_view bytes) { return put(plain(path), bytes, O_APPEND); }
bool replace(const std::string& path, std::string_view bytes) {
    // Stands in the target's own folder, because a rename cannot cross file systems.
    const std::string temporary = plain(path) + ".new";
    // The old file stays untouched until the new content is complete.
    if (write(temporary, bytes) && rename(temporary, path)) return true;
    remove(temporary);
    return false;
}
bool rename(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::rename(plain(from), plain(to), error);
    return !error || failed("rename", from, error.message());
}
std::optional<std::string> putAside(const std::string& path) {
    std::string aside = path + ".damaged";
    // With "a.damaged" and "a.damaged-2" taken, the next file becomes "a.damaged-3".
    for (int number = 2; exists(aside); ++number) aside = concat(path, ".damaged-", number);
    return rename(path, aside) ? std::optional(aside) : std::nullopt;
}

bool exists(const std::string& path) {
    std::error_code error;
    return fs::exists(plain(path), error);
}
bool isFolder(const std::string& path) {
    std::error_code error;
    return fs::is_directory(plain(path), error);
}
std::optional<int64_t> length(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(plain(path), error);
    return error ? std::nullopt : std::optional(int64_t(size));
}
std::optional<int64_t> lastWriteTime(const std::string& path) {
    // st_mtime counts from 1970, whereas the epoch of the fs::last_write_time clock is left to the
    // library.
    struct stat info {};
    if (::stat(plain(path).c_str(), &info)) return std::nullopt;
    return int64_t(info.st_mtime);
}
bool touch(const std::string& path, int secondsLater) {
    std::error_code error;
    fs::last_write_time(plain(path), fs::file_time_type::clock::now() + std::chrono::seconds(secondsLater), error);
    return !error || failed("touch", path, error.message());
}
bool remove(const std::string& path) {
    std::error_code error;
    // A missing file sets no error, so replace can call this even if its temporary file was never
    // created.
    fs::remove(plain(path), error);
    return !error || failed("delete", path, error.message());
}
bool removeFolder(const std::string& path) {
    std::error_code error;
    fs::remove_all(plain(path), error);
    return !error || failed("delete", path, error.message());
}
bool makeFolders(const std::string& path) {
    std::error_code error;
    fs::create_directories(plain(path), error);
    return !error || failed("make the folder", path, error.message());
}
std::vector<std::string> list(const std::string& folder, bool deep) {
    std::vector<std::string> all;
    std::error_code error;
    // An error here drops just this entry, because the increment sets the error afresh before the
    // loop condition looks at it.
    auto take = [&](const fs::directory_entry& entry) {
        if (entry.is_regular_file(error)) all.push_back(entry.path().string());
    };
    if (deep)
        for (fs::recursive_directory_iterator it(plain(folder), error), end; !error && it != end; it.increment(error))
            take(*it);
    else
        for (fs::directory_iterator it(plain(folder), error), end; !error && it != end; it.increment(error)) take(*it);
    return all;
}

void Stream::makeParent(const std::string& path) {
    const fs::path parent = fs::path(path).parent_path();
    std::error_code error;
    // A bare name such as "a.txt" has no parent. A failure is not logged here; the open that
    // follows in put and in the constructor reports it.
    if (!parent.empty()) fs::create_directories(parent, error);
}
Stream::Stream(const std::string& path) {
    makeParent(plain(path));
    // Without O_TRUNC the old content stays, but the position starts at 0: to go on at the end,
    // seek to length() before writing.
    handle_ = ::open(plain(path).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (handle_ < 0) failed("open", path, std::strerror(errno));
}
Stream::~Stream() {
    if (handle_ >= 0) ::close(handle_);
}
int64_t Stream::length() const {
    struct stat info {};
    return ::fstat(handle_, &info) ? 0 : int64_t(info.st_size);
}
bool Stream::seek(int64_t position) { return ::lseek(handle_, position, SEEK_SET) == position; }
// Does not move the position, so after cutting the file to before it, seek first; otherwise the
// next write leaves a gap of zeros.
bool Stream::truncate(int64_t length) { return ::ftruncate(handle_, length) == 0; }
bool Stream::write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = ::write(handle_, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) {
            // A later success does not reset this, so it has meaning only right after a write that
            // returned false. Bytes taken before the failure stay in the file.
            full_ = errno == ENOSPC || errno == EDQUOT;
            return false;
        }
        bytes.remove_prefix(size_t(count));
    }
    return true;
}
bool Stream::flush() { return ::fsync(handle_) == 0; }

}
