#include "game/services/ts_capture_helper.h"

#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"

namespace zr {

namespace {
struct Capture {
    bool isFullScreen = true;
    engine::Vec2 size;
    std::unique_ptr<engine::Texture> texture;
    std::string fromFile;  // a copy of the file is better than a new one
};
engine::Static<Capture> last;

engine::Ref<engine::Texture> take(std::unique_ptr<engine::Texture> texture, std::string fromFile = "") {
    last->texture = std::move(texture);
    last->fromFile = std::move(fromFile);
    return last->texture.get();
}
}

void TSCaptureHelper::SetCaptureScreenParm(bool isfullscreen, engine::Vec2 size) {
    last->isFullScreen = isfullscreen;
    last->size = size;
}

engine::Ref<engine::Texture> TSCaptureHelper::CaptureScreen() {
    if (!engine::Camera::main()) {
        engine::logError("QVUtils CaptureScreen: not found the mainCamera.");
        return nullptr;
    }
    const engine::Screen& screen = engine::screen();
    const int width = last->isFullScreen ? screen.width : int(last->size.x);
    const int height = last->isFullScreen ? screen.height : int(last->size.y);
    return take(engine::Texture::of(engine::renderToPixels(width, height)));
}

engine::Ref<engine::Texture> TSCaptureHelper::CaptureScreenFromFile(const std::string& fullPath) {
    const auto bytes = engine::files::read(fullPath);
    return take(bytes ? engine::Texture::decode(*bytes) : nullptr, fullPath);
}

engine::Ref<engine::Texture> TSCaptureHelper::ClipCaptureScreenTexture(int x, int y, int w, int h) {
    if (!last->texture) {
        engine::logError("Please use CaptureScreen before call me!");
        return nullptr;
    }
    const engine::Pixels& from = last->texture->pixels();
    engine::Pixels part(std::max(w, 0), std::max(h, 0));
    for (int row = 0; row < part.height; ++row)
        for (int column = 0; column < part.width; ++column) {
            const int fromX = x + column, fromY = from.height - y - part.height + row;
            if (fromX >= 0 && fromX < from.width && fromY >= 0 && fromY < from.height)
                std::copy_n(from.at(fromX, fromY), 4, part.at(column, row));
        }
    return take(engine::Texture::of(std::move(part)));
}

engine::Ref<engine::Texture> TSCaptureHelper::GetLastScreenshotTexture2D() { return last->texture.get(); }
void TSCaptureHelper::ReleaseLastScreenshot() { take(nullptr); }

bool TSCaptureHelper::SaveLastScreenshot(const std::string& toFileNameFullPath) {
    if (!last->texture) return false;
    if (last->fromFile.empty()) return !SaveTextureToDisk(*last->texture, toFileNameFullPath).empty();
    const auto bytes = engine::files::read(last->fromFile);
    return bytes && engine::files::replace(toFileNameFullPath, *bytes);
}
std::string TSCaptureHelper::SaveLastScreenshot() {
    const std::string path = GetTemporaryFolderPath() + "screenshot.png";
    return SaveLastScreenshot(path) ? path : "";
}
std::string TSCaptureHelper::GetTemporaryFolderPath() { return engine::folders().cache + "/"; }
std::string TSCaptureHelper::SaveTextureToTemporaryFolderPath(const engine::Texture& texture) {
    return SaveTextureToDisk(texture, GetTemporaryFolderPath() + "temptexture.png");
}
std::string TSCaptureHelper::SaveTextureToDisk(const engine::Texture& texture, const std::string& fileNameFullPath) {
    return engine::writePng(fileNameFullPath, texture.pixels()) ? fileNameFullPath : "";
}

}
