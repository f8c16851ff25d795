#include "game/shell/bundles/file_helper.h"

namespace zr {

bool FileHelper::WriteBytesToFile(const std::string& path, std::string_view bytes) {
    return engine::files::replace(path, bytes);
}
std::string FileHelper::ReadFileAllText(const std::string& fullPath) {
    if (auto text = engine::files::exists(fullPath) ? engine::files::read(fullPath) : std::nullopt) return *text;
    engine::logError("File not exist at: ", fullPath);
    return "";
}
std::string FileHelper::ReadStreamingAssetsFileAllText(const std::string& path) {
    return ReadFileAllText(Platform::STREAMING_ASSETS_PATH() + "/" + path);
}

bool FileHelper::SyncCopyStreamingAssetsToFile(const std::string& src, const std::string& dest) {
    const auto bytes = engine::files::exists(src) ? engine::files::read(src) : std::nullopt;
    if (!bytes) {
        engine::logError("Not exist: ", src);
        return false;
    }
    return WriteBytesToFile(dest, *bytes);
}
engine::Routine FileHelper::CopyStreamingAssetsToFile(std::string src, std::string dest) {
    SyncCopyStreamingAssetsToFile(src, dest);
    co_await engine::nextFrame();
}

}
