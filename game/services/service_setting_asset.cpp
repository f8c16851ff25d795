/*
 * Returns the packaged settings or, if none load, registers a default asset under the same name
 * and loads that one.
 */
#include "game/services/service_setting_asset.h"

namespace zr {

namespace {
constexpr const char* kName = "ServiceSettingAsset";
}

engine::Ref<ServiceSettingAsset> ServiceSettingAsset::Instance() {
    if (const auto packaged = engine::load<ServiceSettingAsset>(kName)) return packaged;
    engine::resources().add(kName, std::make_unique<ServiceSettingAsset>());
    return engine::load<ServiceSettingAsset>(kName);
}

}
