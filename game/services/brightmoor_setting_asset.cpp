/*
 * Loads the packaged setting asset or, failing that, logs an error and registers a default one in
 * its place.
 */
#include "game/services/brightmoor_setting_asset.h"

namespace zr {

namespace {
constexpr const char* kName = "BrightmoorSetting";
}

engine::Ref<BrightmoorSettingAsset> BrightmoorSettingAsset::Instance() {
    if (const auto packaged = engine::load<BrightmoorSettingAsset>(kName)) return packaged;
    engine::logError("BrightmoorSetting is invalid! Please create it in editor!");
    // Stored under the same name, so the load below and later calls find this one.
    engine::resources().add(kName, std::make_unique<BrightmoorSettingAsset>());
    return engine::load<BrightmoorSettingAsset>(kName);
}

}
