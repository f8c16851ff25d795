/*
 * Reads, writes and copies whole files, where the source may also be a web address. `isWebAddress`
 * chooses between a request and the local disk. Reading and `SyncCopyStreamingAssetsToFile` hold
 * the game up until there is an answer, while `CopyStreamingAssetsToFile` is a routine that lets
 * frames pass. Failures show as a missing value, false, an empty text or a log line; an encoding
 * that `iconv` does not know throws.
 */
#include "game/shell/bundles/file_helper.h"

#include <iconv.h>

#include <fstream>

#include "engine/net/request.h"

namespace zr {

namespace {
constexpr int kLongestWait = 10;            // seconds, in which the whole game stands still
constexpr size_t kBytesPerFrame = 4 << 20;  // of a copy
constexpr std::string_view kFileScheme = "file://", kByteOrderMark = "\xEF\xBB\xBF";

bool isWebAddress(const std::string& path) {
    return path.find("://") != std::string::npos && !path.starts_with(kFileScheme);
}

/// Ends before the first byte that the encoding does not know.
std::string toUtf8(std::string bytes, const std::string& encoding) {
    const iconv_t converter = iconv_open("UTF-8", encoding.c_str());
    if (converter == iconv_t(-1)) throw std::invalid_argument("there is no encoding " + encoding);
    // Four bytes of room for each byte read. `iconv` lowers `room` by what it writes: the four
    // Latin-1 bytes of "café" start with 16, leave 11, and the text is cut to 5.
    std::string text(bytes.size() * 4, '\0');
    char *from = bytes.data(), *to = text.data();
    size_t left = bytes.size(), room = text.size();
    if (iconv(converter, &from, &left, &to, &room) == size_t(-1)) engine::logError("a text is not in ", encoding);
    iconv_close(converter);
    text.resize(text.size() - room);
    return text;
}

// The answer is looked at only once the request is done; one that is still running counts as timed
// out.
bool storeAnswer(const engine::WebRequest& request, const std::string& src, const std::string& dest) {
    if (request.done() && request.answer().ok()) return FileHelper::WriteBytesToFile(dest, request.answer().body);
    engine::logError(request.done() ? request.answer().error : "Request timeout", "\nsrc :", src, "\ndest:", dest);
    return false;
}

/// `dest` appears only when it is whole.
engine::Routine copyInPieces(std::string src, std::string dest) {
    std::ifstream in;
    if (engine::files::length(src)) in.open(src, std::ios::binary);
    if (!in.is_open()) co_return engine::logError("Not exist: ", src);
    const std::string partial = dest + ".part";
    engine::files::Stream out(partial);
    std::string piece(kBytesPerFrame, '\0');
    // An earlier try may have left a longer partial file, whose tail would otherwise end up in the
    // copy.
    bool isGood = out.isOpen() && out.truncate(0);
    // 10 MiB go in pieces of 4, 4 and 2, with a frame after the first two. Exactly 4 MiB take a
    // second, empty read, since `eof` is set only by a read that falls short.
    while (isGood && !in.eof()) {
        in.read(piece.data(), std::streamsize(piece.size()));
        isGood = !in.bad() && out.write({piece.data(), size_t(in.gcount())});
        if (!in.eof()) co_await engine::nextFrame();
    }
    if (isGood && engine::files::rename(partial, dest)) co_return;
    engine::logError("cannot copy ", src, " to ", dest);
    engine::files::remove(partial);
}
}

bool FileHelper::WriteBytesToFile(const std::string& path, std::string_view bytes) {
    return engine::files::replace(path, bytes);
}

std::optional<std::string> FileHelper::ReadFileAllBytes(const std::string& fullPath, double longestWait) {
    if (!isWebAddress(fullPath)) return engine::files::read(fullPath);
    engine::WebRequest request = engine::send({.url = fullPath});
    if (!request.wait(longestWait) || !request.answer().ok()) return std::nullopt;
    return request.answer().body;
}

std::string FileHelper::ReadFileAllText(const std::string& fullPath, const std::string& encoding) {
    const auto bytes = ReadFileAllBytes(fullPath, kLongestWait);
    if (!bytes && !isWebAddress(fullPath)) engine::logError("File not exist at: ", fullPath);
    std::string text = bytes.value_or("");
    if (encoding != "UTF-8") text = toUtf8(std::move(text), encoding);
    // Looked for after the conversion, because only then does a mark from another encoding have
    // these three bytes.
    return text.starts_with(kByteOrderMark) ? text.substr(kByteOrderMark.size()) : text;
}
std::string FileHelper::ReadStreamingAssetsFileAllText(const std::string& path) {
    return ReadFileAllText(Platform::STREAMING_ASSETS_PATH() + "/" + path);
}

bool FileHelper::SyncCopyStreamingAssetsToFile(const std::string& src, const std::string& dest) {
    if (isWebAddress(src)) {
        engine::WebRequest request = engine::send({.url = src});
        request.wait(kLongestWait);
        return storeAnswer(request, src, dest);
    }
    const auto bytes = engine::files::read(src);
    if (!bytes) engine::logError("Not exist: ", src);
    return bytes && WriteBytesToFile(dest, *bytes);
}

engine::Routine FileHelper::CopyStreamingAssetsToFile(std::string src, std::string dest) {
    if (isWebAddress(src)) {
        // There is no time limit here: frames go on while the request runs.
        const engine::WebRequest request = engine::send({.url = src});
        while (!request.done()) co_await engine::nextFrame();
        storeAnswer(request, src, dest);
    } else {
        co_await copyInPieces(src.starts_with(kFileScheme) ? src.substr(kFileScheme.size()) : src, dest);
    }
    co_await engine::nextFrame();
}

}
