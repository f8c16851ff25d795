#pragma once
#include "game/foundation/singletons.h"
#include "game/shell/bundles/file_helper.h"

namespace engine {
class Renderer;
}

namespace zr {

/// A still picture above everything, until the game has something to show. One at a time; it outlives scene loads.
class StaticSplash : public engine::Component {
public:
    /// `splashPath` is a packaged folder with the pictures "Default-Landscape.png" and "Default-Portrait.png".
    static void Show(const std::string& splashPath);
    static void Hide();  ///< fades out

private:
    void build(const std::string& splashPath);
    void fadeOut();
    static inline engine::Static<engine::Ref<StaticSplash>> shown;
};

/// Keeps a panel clear of the notches of tall screens.
class SafeAreaUGUI : public engine::Component {
public:
    bool ConformX = true, ConformY = true;
    FIELDS_OF(engine::Component, ConformX, ConformY)

    static bool IsIphoneXSeries();  ///< the long side is more than 1.8277777 times the short one

protected:
    void onAwake() override;
    void onFrame() override { Refresh(); }

private:
    void Refresh();
    engine::Ref<engine::Object> Panel;
    engine::Rect LastSafeArea;
};

/// Gives all renderers below it one sorting layer and order.
class SortLayerHelperScript : public engine::Component {
public:
    bool autoSet = false;
    std::string layerName;
    int layerValue = 0;
    FIELDS_OF(engine::Component, autoSet, layerName, layerValue)

    void AutoGetContent();
    void ResetValue();
    void LayerName(const std::string& name);
    void LayerValue(int value);

protected:
    void onAwake() override;
    void onFirstFrame() override { onAwake(); }

private:
    std::vector<engine::Ref<engine::Renderer>> renderers;
};

/// Empties the input field beside it whenever the player selects that.
class FocusInputFields : public engine::Component {
public:
    void OnSelect();

protected:
    void onFirstFrame() override;
};

/// Who wants to hear of downloads that the program around the game makes.
class GameManager : public MonoSingleton<GameManager> {
public:
    engine::Handlers<float, float, float> OnAssetBundleDownloadUpdate, OnAssetBundleDownloadUpdateMain;
    engine::Handlers<> OnStartGameCallback;
    bool isStartedNative = false;
};

struct GameResourceManager {
    static std::string RES_ROOT() { return Platform::PERSISTENT_DATA_PATH() + "/AssetBundle/"; }
};

/// Common waits, and a speed.
struct G {
    static constexpr engine::Seconds QuarterSeconds = 0.25, HalfSeconds = 0.5, OneSecond = 1, TwoSeconds = 2,
                                     ThreeSeconds = 3, FiveSeconds = 5, TenSeconds = 10;
    static constexpr int64_t SPEED_LIMITATION = 400;
};

}
