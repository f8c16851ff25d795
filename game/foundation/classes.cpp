#include "engine/data/registry.h"
#include "game/foundation/cc_node.h"
#include "game/foundation/custom_event_trigger_listener.h"
#include "game/foundation/floating_graphic.h"
#include "game/foundation/game_util.h"
#include "game/foundation/mouse_effect.h"
#include "game/foundation/object_pool.h"
#include "game/foundation/scroll_adaptor.h"
#include "game/foundation/setting_asset.h"
#include "game/foundation/tween_effects.h"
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
    r.add<TAMSOR::MODULE::FloatingGraphic, engine::Component>("FloatingGraphic");
    r.add<RQObjectPool::PoolEventTrigger, engine::Component>("PoolEventTrigger");
    r.add<ScrollAdaptorBase, engine::Component>("ScrollAdaptorBase");
    r.add<ScrollListItem, engine::ListItem>("ScrollListItem");
    r.add<MouseEffect, engine::Component>("MouseEffect");
    r.add<Game::Ovenvale::Scripts::Utils::AlphaFadeInOutLoop, engine::Component>("AlphaFadeInOutLoop");
}

}
