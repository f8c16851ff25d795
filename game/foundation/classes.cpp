/*
 * Enters the foundation's asset, component and list item types in the engine's registry, pairing
 * each with the engine base it is registered under. A single function does it for the whole group,
 * so a new type of this kind needs its own entry here.
 */
#include "engine/data/registry.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/floating_graphic.h"
#include "game/foundation/effects/mouse_effect.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/object_pool.h"
#include "game/foundation/scroll_adaptor.h"
#include "game/foundation/setting_asset.h"
#include "game/foundation/util/game_util.h"
#include "game/game.h"

namespace zr {

void registerFoundation(engine::Registry& r) {
    r.add<SettingAsset, engine::Asset>();
    r.add<EventTriggerListener, engine::Component>();
    // Two classes in different namespaces are both called EventTriggerListener, so this one is
    // given an explicit name to tell it apart from the entry above.
    r.add<TAMSOR::MODULE::EventTriggerListener, engine::Component>("TAMSOR.MODULE::EventTriggerListener");
    r.add<CustomEventTriggerListener, engine::Component>();
    r.add<CustomMultiTouchEventTriggerListener, engine::Component>();
    r.add<CCNode, engine::Component>();
    r.add<TAMSOR::MODULE::FloatingGraphic, engine::Component>();
    r.add<RQObjectPool::PoolEventTrigger, engine::Component>();
    r.add<ScrollAdaptorBase, engine::Component>();
    r.add<ScrollListItem, engine::ListItem>();
    r.add<MouseEffect, engine::Component>();
    r.add<Game::Ovenvale::Scripts::Utils::AlphaFadeInOutLoop, engine::Component>();
}

}
