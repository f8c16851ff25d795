#include "game/services/analytics/brightmoor_setting_asset.h"

namespace zr {

namespace {
constexpr const char* kName = "BrightmoorSetting";
engine::Static<Ref<BrightmoorSettingAsset>> instance;
}

Ref<BrightmoorSettingAsset> BrightmoorSettingAsset::Instance() {
    if (*instance) return *instance;
    *instance = engine::load<BrightmoorSettingAsset>(kName);
    if (!*instance) {
        engine::logError("BrightmoorSetting is invalid! Please create it in editor!");
        auto blank = std::make_unique<BrightmoorSettingAsset>();
        *instance = blank.get();
        engine::resources().add(kName, std::move(blank));
    }
    return *instance;
}

}
