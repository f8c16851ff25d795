#pragma once
#include "engine/draw/texture.h"
#include "game/prelude.h"

namespace zr {

using EventAppendWatermarkOver = std::function<void(const Ref<engine::Texture>&)>;

/// A capture that waits for its watermark to be seen.
struct AppendWatermarkInfo {
    bool NeedAppendWatermark = false;
    float WaitTime = 1;  ///< seconds
    ObjectRef CurWatermarkTemp;
    EventAppendWatermarkOver OnAppendWatermarkOver;
};

/// Pictures of the screen. There is one at a time: each capture replaces the last. One that is not transparent has no
/// alpha: what was not drawn is black.
class TSCaptureHelper {
public:
    static void SetCaptureScreenParm(bool isfullscreen, engine::Vec2 size = {});  ///< what the next capture covers
    /// None, with an error line, without a main camera.
    static Ref<engine::Texture> CaptureScreen(bool isTransparent = true);
    /// A picture from a file or a web address becomes the last screenshot. None when it cannot be read.
    static Ref<engine::Texture> CaptureScreenFromFile(const std::string& fullPath);
    /// A part of the whole last capture, in pixels from its lower left corner, becomes the last screenshot. None, with
    /// an error line, when the screen was not captured.
    static Ref<engine::Texture> ClipCaptureScreenTexture(int x, int y, int w, int h, bool isTransparent = true);
    static Ref<engine::Texture> GetLastScreenshotTexture2D();
    static void ReleaseLastScreenshot();

    /// Shows the template, captures the screen anew after `waitTime` seconds, hides the template and hands the picture
    /// over. Needs an earlier capture. Another call takes the place of a pass that still waits.
    static void AppendWatermarkTemplate(const ObjectRef& watermarkTemplate, EventAppendWatermarkOver callback,
                                        float waitTime = 1);
    static void AppendWatermarkStep();  ///< once in each frame, after its updates

    /// False when there is none.
    static bool SaveLastScreenshot(const std::string& toFileNameFullPath, bool isTransparent = true);
    /// Into the temporary folder; "" when there is none. Only a true bool fits, as a path in quotes would pass for one.
    static std::string SaveLastScreenshot(std::same_as<bool> auto isTransparent) {
        const std::string path = GetTemporaryFolderPath() + "screenshot.png";
        return SaveLastScreenshot(path, isTransparent) ? path : "";
    }
    static std::string SaveLastScreenshot() { return SaveLastScreenshot(true); }
    static std::string GetTemporaryFolderPath();
    static std::string SaveTextureToTemporaryFolderPath(const engine::Texture& texture);
    static std::string SaveTextureToDisk(const engine::Texture& texture, const std::string& fileNameFullPath);
};

}
