#include "app/profile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <filesystem>

#include "engine/core/faults.h"

namespace zr {

namespace {
std::runtime_error notWritable(const std::string& folder, const std::string& reason) {
    return std::runtime_error("the profile " + folder + " cannot be written: " + reason);
}
}

std::string Profile::defaultFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return std::string(data) + "/copper-ladle";  // empty and relative ones do not count
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/copper-ladle";
}

Profile::Profile(const std::string& folder, bool verbose) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) throw notWritable(folder, error.message());
    lock_.number = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (lock_.number < 0 || ::access(folder.c_str(), W_OK)) throw notWritable(folder, std::strerror(errno));
    // A file system without locks is no reason not to play.
    if (::flock(lock_.number, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK)
        throw std::runtime_error("the game is already running on the profile " + folder);

    const std::string log = folder + "/log.txt";
    std::filesystem::rename(log, folder + "/log-previous.txt", error);
    log_.number = ::open(log.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0644);
    if (log_.number < 0) throw notWritable(folder, std::strerror(errno));
    engine::setLogWriter([this, verbose](const std::string& line, bool isFault) {
        if (isFault || verbose) std::fputs(line.c_str(), stderr);
        write(line);
    });
}

Profile::~Profile() { engine::setLogWriter({}); }

Profile::Descriptor::~Descriptor() {
    if (number >= 0) ::close(number);
}

// Unbuffered: the last lines before a crash are the ones that count. Failures here have no log to go to.
void Profile::write(const std::string& line) {
    const size_t length = std::min(line.size(), kLongestLog / 2);
    if (logLength_ + length > kLongestLog) dropOlderHalf();
    logLength_ += size_t(std::max<ssize_t>(::write(log_.number, line.data(), length), 0));
}

void Profile::dropOlderHalf() {
    std::string newer(kLongestLog / 2, '\0');
    const ssize_t count = ::pread(log_.number, newer.data(), newer.size(), off_t(logLength_ - newer.size()));
    if (count < 0 || ::ftruncate(log_.number, 0)) return;
    newer.resize(size_t(count));
    logLength_ = 0;
    write(newer.substr(newer.find('\n') + 1));
}

}
