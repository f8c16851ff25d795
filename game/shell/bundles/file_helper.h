#pragma once
#include "engine/data/files.h"
#include "game/prelude.h"

namespace zr {

/// Where all paths begin.
struct Platform {
    static std::string STREAMING_ASSETS_PATH() { return engine::folders().streaming; }  ///< shipped, only to read
    static std::string PERSISTENT_DATA_PATH() { return engine::folders().persistent; }
};

/// Files of the bundle library and of the store.
class FileHelper {
public:
    static bool WriteBytesToFile(const std::string& path, std::string_view bytes);  ///< makes its folder
    /// The content of a file or of a web address. An address holds the game up for `longestWait` seconds at most.
    static std::optional<std::string> ReadFileAllBytes(const std::string& fullPath, double longestWait);
    /// As UTF-8, whatever `encoding` the bytes have. "" for a missing file, with a log line. A web address holds the
    /// game up for ten seconds at most.
    static std::string ReadFileAllText(const std::string& fullPath, const std::string& encoding = "UTF-8");
    static std::string ReadStreamingAssetsFileAllText(const std::string& path);
    /// Copies a file out of the package or from a web address, over as many frames as it takes. A failure is logged.
    static engine::Routine CopyStreamingAssetsToFile(std::string src, std::string dest);
    static bool SyncCopyStreamingAssetsToFile(const std::string& src, const std::string& dest);
};

}
