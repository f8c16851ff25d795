#include "engine/data/registry.h"
#include "game/game.h"
#include "game/services/brightmoor_setting_asset.h"
#include "game/services/qv_application.h"
#include "game/services/service_setting_asset.h"
#include "game/services/time_setting_asset.h"

namespace zr {

void registerServices(engine::Registry& r) {
    r.add<QVApplication, engine::Component>("QVApplication");
    r.add<BrightmoorSettingAsset, engine::Asset>("BrightmoorSettingAsset");
    r.add<ServiceSettingAsset, engine::Asset>("ServiceSettingAsset");
    r.add<TimeSettingAsset, engine::Asset>("TimeSettingAsset");
}

}
