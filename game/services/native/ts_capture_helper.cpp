#include "game/services/native/ts_capture_helper.h"

#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"

namespace zr {

namespace {
struct Capture {
    bool isFullScreen = true;
    engine::Vec2 size;
    engine::Pixels whole;  // what clips are cut from
    std::unique_ptr<engine::Texture> texture;
    std::string fromFile;  // a copy of the file is better than a new one
    bool isTransparent = true;
    AppendWatermarkInfo watermark;
};
engine::Static<Capture> last;

Ref<engine::Texture> take(std::unique_ptr<engine::Texture> texture, std::string fromFile = "") {
    last->whole = texture ? texture->pixels() : engine::Pixels();
    last->texture = std::move(texture);
    last->fromFile = std::move(fromFile);
    return last->texture.get();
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
    const int width = last->isFullScreen ? screen.width : int(last->size.x);
    const int height = last->isFullScreen ? screen.height : int(last->size.y);
    last->isTransparent = isTransparent;
    return take(engine::Texture::of(withAlpha(engine::renderToPixels(width, height), isTransparent)));
}

Ref<engine::Texture> TSCaptureHelper::CaptureScreenFromFile(const std::string& fullPath) {
    const auto bytes = engine::files::read(fullPath);
    return take(bytes ? engine::Texture::decode(*bytes) : nullptr, fullPath);
}

Ref<engine::Texture> TSCaptureHelper::ClipCaptureScreenTexture(int x, int y, int w, int h, bool isTransparent) {
    if (!last->texture) {
        engine::logError("Please use CaptureScreen before call me!");
        return nullptr;
    }
    const engine::Pixels& from = last->whole;
    engine::Pixels part(std::max(w, 0), std::max(h, 0));
    for (int row = 0; row < part.height; ++row)
        for (int column = 0; column < part.width; ++column) {
            const int fromX = x + column, fromY = from.height - y - part.height + row;
            if (fromX >= 0 && fromX < from.width && fromY >= 0 && fromY < from.height)
                std::copy_n(from.at(fromX, fromY), 4, part.at(column, row));
        }
    last->texture = engine::Texture::of(withAlpha(std::move(part), isTransparent));
    last->fromFile.clear();
    return last->texture.get();
}

Ref<engine::Texture> TSCaptureHelper::GetLastScreenshotTexture2D() { return last->texture.get(); }
void TSCaptureHelper::ReleaseLastScreenshot() { take(nullptr); }

void TSCaptureHelper::AppendWatermarkTemplate(const ObjectRef& watermarkTemplate, EventAppendWatermarkOver callback,
                                              float waitTime) {
    AppendWatermarkInfo& pass = last->watermark;
    if (pass.CurWatermarkTemp) pass.CurWatermarkTemp->setActive(false);
    pass = {.WaitTime = 0};
    if (!last->texture) return engine::logError("Please use CaptureScreen before call me!");
    pass = {true, waitTime, watermarkTemplate, std::move(callback)};
    if (watermarkTemplate) watermarkTemplate->setActive(true);
}

void TSCaptureHelper::AppendWatermarkStep() {
    if (!last->watermark.NeedAppendWatermark) return;
    last->watermark.WaitTime -= float(engine::clock().delta);
    if (last->watermark.WaitTime >= 0) return;
    const AppendWatermarkInfo pass = std::exchange(last->watermark, {});  // the callback may begin another
    const auto texture = CaptureScreen(last->isTransparent);
    if (pass.CurWatermarkTemp) pass.CurWatermarkTemp->setActive(false);
    if (pass.OnAppendWatermarkOver) pass.OnAppendWatermarkOver(texture);
}

bool TSCaptureHelper::SaveLastScreenshot(const std::string& toFileNameFullPath, bool isTransparent) {
    if (!last->texture) return false;
    if (last->fromFile.empty())
        return engine::writePng(toFileNameFullPath, withAlpha(last->texture->pixels(), isTransparent));
    const auto bytes = engine::files::read(last->fromFile);
    return bytes && engine::files::replace(toFileNameFullPath, *bytes);
}
std::string TSCaptureHelper::GetTemporaryFolderPath() { return engine::folders().cache + "/"; }
std::string TSCaptureHelper::SaveTextureToTemporaryFolderPath(const engine::Texture& texture) {
    return SaveTextureToDisk(texture, GetTemporaryFolderPath() + "temptexture.png");
}
std::string TSCaptureHelper::SaveTextureToDisk(const engine::Texture& texture, const std::string& fileNameFullPath) {
    return engine::writePng(fileNameFullPath, texture.pixels()) ? fileNameFullPath : "";
}

}
