#pragma once
#include "game/foundation/singletons.h"
#include "game/shell/bundles/file_helper.h"

namespace zr {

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
