#include "engine/data/registry.h"
#include "game/foundation/cc_node.h"
#include "game/foundation/custom_event_trigger_listener.h"
#include "game/foundation/game_util.h"
#include "game/foundation/setting_asset.h"
#include "game/game.h"
#include "game/ui/event_trigger_listener.h"

namespace zr {

void registerFoundation(engine::Registry& r) {
    r.add<SettingAsset, engine::Asset>("SettingAsset");
    r.add<RoadMeshData, engine::Asset>("RoadMeshData");
    r.add<EventTriggerListener, engine::Component>("EventTriggerListener");
    r.add<TAMSOR::MODULE::EventTriggerListener, engine::Component>("TAMSOR.MODULE::EventTriggerListener");
    r.add<CustomEventTriggerListener, engine::Component>("CustomEventTriggerListener");
    r.add<CustomMultiTouchEventTriggerListener, engine::Component>("CustomMultiTouchEventTriggerListener");
    r.add<CCNode, engine::Component>("CCNode");
}

}
