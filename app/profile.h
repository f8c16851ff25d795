#pragma once
#include <string>

namespace zr {

/// The player's folder while one game runs on it: locked against a second game, and holding the log. The lock ends with
/// the process, however that ends.
///
/// All log lines go to "log.txt"; the run before is kept as "log-previous.txt". The terminal shows faults only.
class Profile {
public:
    static constexpr size_t kLongestLog = 1 << 20;  ///< bytes; the older half then gives way
    static std::string defaultFolder();

    /// Throws std::runtime_error when the folder is in use or cannot be written. `verbose`: the terminal shows all.
    Profile(const std::string& folder, bool verbose);
    ~Profile();
    Profile(const Profile&) = delete;

private:
    struct Descriptor {
        int number = -1;
        ~Descriptor();
    };
    void write(const std::string& line);
    void dropOlderHalf();

    Descriptor lock_, log_;
    size_t logLength_ = 0;
};

}
