#pragma once
#include "engine/draw/texture.h"

namespace zr {

/// Pictures of the screen. There is one at a time: each capture replaces the last.
class TSCaptureHelper {
public:
    static void SetCaptureScreenParm(bool isfullscreen, engine::Vec2 size = {});  ///< what the next capture covers
    static engine::Ref<engine::Texture> CaptureScreen();  ///< none, with an error line, without a main camera
    static engine::Ref<engine::Texture> CaptureScreenFromFile(const std::string& fullPath);
    /// Keeps only a part of the last capture; pixels from its lower left corner.
    static engine::Ref<engine::Texture> ClipCaptureScreenTexture(int x, int y, int w, int h);
    static engine::Ref<engine::Texture> GetLastScreenshotTexture2D();
    static void ReleaseLastScreenshot();

    static bool SaveLastScreenshot(const std::string& toFileNameFullPath);  ///< false when there is none
    static std::string SaveLastScreenshot();  ///< into the temporary folder; "" when there is none
    static std::string GetTemporaryFolderPath();
    static std::string SaveTextureToTemporaryFolderPath(const engine::Texture& texture);
    static std::string SaveTextureToDisk(const engine::Texture& texture, const std::string& fileNameFullPath);
};

}
