#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Files by UTF-8 paths. Nothing here throws: a failure is the answer, and its reason stands in the log.
namespace engine::files {

/// The bytes of a regular file, or only its first ones; also by a "file:///…" address.
std::optional<std::string> read(const std::string& path, size_t most = SIZE_MAX);
bool write(const std::string& path, std::string_view bytes);
/// The new content is there completely or not at all: a temporary file takes the old one's place. Makes missing
/// folders.
bool replace(const std::string& path, std::string_view bytes);
bool append(const std::string& path, std::string_view bytes);
bool rename(const std::string& from, const std::string& to);  ///< replaces `to`
/// Renames a damaged file to "name.damaged", "name.damaged-2" …, whichever is free, and returns that path.
std::optional<std::string> putAside(const std::string& path);

bool exists(const std::string& path);  ///< a file or a folder
bool isFolder(const std::string& path);
std::optional<int64_t> length(const std::string& path);
std::optional<int64_t> lastWriteTime(const std::string& path);  ///< UTC seconds
bool touch(const std::string& path, int secondsLater = 0);      ///< as if written now, or that much later
bool remove(const std::string& path);                           ///< a file; a missing one is fine
bool removeFolder(const std::string& path);                     ///< with all its content
bool makeFolders(const std::string& path);
std::vector<std::string> list(const std::string& folder,
                              bool deep = false);  ///< full paths of files, as the disk lists them

/// A file open for writing in the middle, for downloads that go on where they stopped.
class Stream {
public:
    explicit Stream(const std::string& path);  ///< keeps what is there; makes missing folders
    ~Stream();
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    bool isOpen() const { return handle_ >= 0; }
    int64_t length() const;
    bool seek(int64_t position);
    bool truncate(int64_t length);
    bool write(std::string_view bytes);
    bool flush();
    bool diskFull() const { return full_; }           ///< the reason why the last write failed
    static void makeParent(const std::string& path);  ///< the folder that will hold this file

private:
    int handle_ = -1;
    bool full_ = false;
};

}

namespace engine {

/// The game's own folders; all exist once the game runs.
struct Folders {
    std::string persistent;  ///< kept between runs
    std::string cache;       ///< may be emptied at any time
    std::string streaming;   ///< packaged, read-only
};
const Folders& folders();

}
