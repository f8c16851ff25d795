/*
 * Takes pictures of the screen, cuts parts out of them and saves them, all around one shared state
 * that holds the whole capture, the current picture and a waiting watermark pass. A capture fills
 * both pixels and picture; a clip replaces only the picture, so several clips can be cut from one
 * capture. The watermark pass is begun by one call and finished frames later by
 * AppendWatermarkStep, which captures again while the template is visible.
 */
#include "game/services/native/ts_capture_helper.h"

#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "game/shell/bundles/file_helper.h"

namespace zr {

namespace {
struct Capture {
    bool isFullScreen = true;
    engine::Vec2 size;
    engine::Pixels whole;  // the screen as it was captured: what clips are cut from
    std::unique_ptr<engine::Texture> texture;
    std::string file;  // the bytes that the picture was read from: a copy is better than a new encoding
    bool isTransparent = true;
    AppendWatermarkInfo watermark;
};
engine::Static<Capture> last;

constexpr double kLongestWait = 3;  // seconds, for a picture from an address

// Every new picture goes through here, so the file bytes are replaced along with it. The state
// keeps ownership: the returned reference is to a texture that the next picture replaces.
Ref<engine::Texture> take(std::unique_ptr<engine::Texture> texture, std::string file = "") {
    last->texture = std::move(texture);
    last->file = std::move(file);
    return last->texture.get();
}

bool hasCaptured() {
    // A picture read from a file sets only the texture, so it does not count as a capture by
    // itself.
    if (last->whole.width > 0 && last->texture) return true;
    engine::logError("Please use CaptureScreen before call me!");
    return false;
}

engine::Pixels withAlpha(engine::Pixels pixels, bool isTransparent) {
    if (!isTransparent)
        for (size_t alpha = 3; alpha < pixels.bytes.size(); alpha += 4) pixels.bytes[alpha] = 255;
    return pixels;
}
}

void TSCaptureHelper::SetCaptureScreenParm(bool isfullscreen, engine::Vec2 size) {
    last->isFullScreen = isfullscreen;
    last->size = size;
}

Ref<engine::Texture> TSCaptureHelper::CaptureScreen(bool isTransparent) {
    if (!engine::Camera::main()) {
        engine::logError("QVUtils CaptureScreen: not found the mainCamera.");
        return nullptr;
    }
    const engine::Screen& screen = engine::screen();
    // Fractions of the set size are cut off: 100.9 becomes 100 pixels.
    const int width = last->isFullScreen ? screen.width : int(last->size.x);
    const int height = last->isFullScreen ? screen.height : int(last->size.y);
    // Remembered so that the watermark pass can repeat the capture in the same way.
    last->isTransparent = isTransparent;
    last->whole = withAlpha(engine::renderToPixels(width, height), isTransparent);
    return take(engine::Texture::of(last->whole));
}

Ref<engine::Texture> TSCaptureHelper::CaptureScreenFromFile(const std::string& fullPath) {
    // A failed read becomes empty bytes. The earlier whole capture is left alone, so later clips
    // are still cut from that and not from this picture.
    const std::string bytes = FileHelper::ReadFileAllBytes(fullPath, kLongestWait).value_or("");
    return take(engine::Texture::decode(bytes), bytes);
}

Ref<engine::Texture> TSCaptureHelper::ClipCaptureScreenTexture(int x, int y, int w, int h, bool isTransparent) {
    if (!hasCaptured()) return nullptr;
    const engine::Pixels& from = last->whole;
    // A negative width or height becomes 0 instead of a bad size.
    engine::Pixels part(std::max(w, 0), std::max(h, 0));
    for (int row = 0; row < part.height; ++row)
        for (int column = 0; column < part.width; ++column) {
            // Rows are stored from the top while y counts from the bottom. With a capture 100
            // high, y = 10 and h = 20, row 0 reads row 70 and row 19 reads row 89.
            const int fromX = x + column, fromY = from.height - y - part.height + row;
            // Pixels outside the capture are skipped, so the part keeps the requested size even
            // where it hangs over the edge.
            if (fromX >= 0 && fromX < from.width && fromY >= 0 && fromY < from.height)
                std::copy_n(from.at(fromX, fromY), 4, part.at(column, row));
        }
    return take(engine::Texture::of(withAlpha(std::move(part), isTransparent)));
}

Ref<engine::Texture> TSCaptureHelper::GetLastScreenshotTexture2D() { return last->texture.get(); }
void TSCaptureHelper::ReleaseLastScreenshot() {
    // Clearing the pixels too makes clips and watermarks ask for a new capture. The chosen size is
    // kept.
    last->whole = {};
    take(nullptr);
}

void TSCaptureHelper::AppendWatermarkTemplate(const ObjectRef& watermarkTemplate, EventAppendWatermarkOver callback,
                                              float waitTime) {
    AppendWatermarkInfo& pass = last->watermark;
    // Hides the template of a pass that is still waiting; its callback is dropped without being
    // called.
    if (pass.CurWatermarkTemp) pass.CurWatermarkTemp->setActive(false);
    pass = {.WaitTime = 0};
    // The old pass is already cancelled here, and the new callback is never called.
    if (!hasCaptured()) return;
    pass = {true, waitTime, watermarkTemplate, std::move(callback)};
    if (watermarkTemplate) watermarkTemplate->setActive(true);
}

void TSCaptureHelper::AppendWatermarkStep() {
    if (!last->watermark.NeedAppendWatermark) return;
    last->watermark.WaitTime -= float(engine::clock().delta);
    // The wait must fall below zero: with 1 second and frames of 0.25, the fourth step reaches 0
    // and the fifth captures.
    if (last->watermark.WaitTime >= 0) return;
    const AppendWatermarkInfo pass = std::exchange(last->watermark, {});  // the callback may begin another
    // Must come before the template is hidden, or the watermark would be absent from the picture.
    // Without a main camera the callback receives null.
    const auto texture = CaptureScreen(last->isTransparent);
    if (pass.CurWatermarkTemp) pass.CurWatermarkTemp->setActive(false);
    if (pass.OnAppendWatermarkOver) pass.OnAppendWatermarkOver(texture);
}

bool TSCaptureHelper::SaveLastScreenshot(const std::string& toFileNameFullPath, bool isTransparent) {
    if (!last->texture) return false;
    // The bytes are written as they were read, so isTransparent has no effect on a picture from a
    // file.
    if (!last->file.empty()) return engine::files::replace(toFileNameFullPath, last->file);
    return engine::writePng(toFileNameFullPath, withAlpha(last->texture->pixels(), isTransparent));
}
std::string TSCaptureHelper::GetTemporaryFolderPath() { return engine::folders().cache + "/"; }
std::string TSCaptureHelper::SaveTextureToTemporaryFolderPath(const engine::Texture& texture) {
    // The name is fixed, so each call overwrites the previous file.
    return SaveTextureToDisk(texture, GetTemporaryFolderPath() + "temptexture.png");
}
std::string TSCaptureHelper::SaveTextureToDisk(const engine::Texture& texture, const std::string& fileNameFullPath) {
    return engine::writePng(fileNameFullPath, texture.pixels()) ? fileNameFullPath : "";
}

}
