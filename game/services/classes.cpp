/*
 * Registers the service components and setting assets with the engine, each together with its
 * engine base class. A type must be listed under the base it derives from: components first, then
 * assets.
 */
#include "engine/data/registry.h"
#include "game/game.h"
#include "game/services/account/fire_auth_manager.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/native/qv_application.h"
#include "game/services/service_setting_asset.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/services/time_setting_asset.h"

namespace zr {

void registerServices(engine::Registry& r) {
    r.add<QVApplication, engine::Component>();
    r.add<FireAuthManager, engine::Component>();
    r.add<AiHelperMono, engine::Component>();
    r.add<BrightmoorSettingAsset, engine::Asset>();
    r.add<ServiceSettingAsset, engine::Asset>();
    r.add<TimeSettingAsset, engine::Asset>();
}

}
