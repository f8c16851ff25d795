/*
 * Builds the picture of a decoration under a node of its own and, for one bound to clicks, turns a
 * touch into a tap on a cooker. `bindView` starts it: `chooseSource` reads the binding and yields
 * an index or nothing, and `_createDisplay` makes the prefab at that index and places it by the
 * kitchen's layout. The result stays in `_clickNode`, which `reset` replaces and `onTouch`
 * animates. A touch walks the bound area ids and asks `_getCanClickArea` for the first view where
 * a tap would do something.
 */
#include "game/kitchen/views/zr_map_decoration_view.h"

#include "engine/core/faults.h"
#include "engine/motion/animator.h"
#include "game/config/world_config.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/map_view.h"
#include "game/kitchen/views/zr_area_tool_man.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/states/game_fsm.h"
#include "game/shell/container/safe_area_ugui.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/util.h"

namespace zr {

MapDecorationView::MapDecorationView(Map& map, Config config, Binding bindConfig)
    : _map(&map), _config(std::move(config)), _bindConfig(std::move(bindConfig)) {}

ZRMapDecorationView::ZRMapDecorationView(Map& map, Config config, Binding bindConfig)
    : MapDecorationView(map, std::move(config), std::move(bindConfig)),
      _node(engine::create(engine::toText(_config->decorationId))) {}

void ZRMapDecorationView::bindView(Map& map) {
    if (const auto board = map.get<MapView>()) board->addMapDecorationView(*this);
    _initView();
}

void ZRMapDecorationView::reset() {
    // The other bindings keep the picture they got in `bindView`, and one bound to clicks keeps
    // its listener, which hangs on `_clickNode` and would go with it.
    if (!_bindConfig || _bindConfig->bindType != MapDecorationBindType::AreaSuper) return;
    if (_clickNode) engine::destroy(_clickNode);
    _initView();
}

void ZRMapDecorationView::_initView() {
    if (const auto source = chooseSource()) _createDisplay(*source);
    if (_clickNode && _bindConfig && _bindConfig->bindType == MapDecorationBindType::ClickArea)
        CustomMultiTouchEventTriggerListener::Get(_clickNode)
            ->OnBegin.connect(this, [this](const ObjectRef&, engine::PointerEvent&) { onTouch(); });
}

std::optional<int> ZRMapDecorationView::chooseSource() const {
    if (!_bindConfig) return 0;
    const std::string first = _bindConfig->bindValue.empty() ? "" : _bindConfig->bindValue.front();
    const auto firstSourceIf = [](bool shown) { return shown ? std::optional(0) : std::nullopt; };
    switch (_bindConfig->bindType) {
        case MapDecorationBindType::None: return 0;
        case MapDecorationBindType::AreaSuper:
            return BoostManZRImp::isBoostInEffect(BoostType::SUPER_COOK, NAN) ? 1 : 0;
        case MapDecorationBindType::AreaUpgrade:
        case MapDecorationBindType::ClickArea:
            // The level is the index itself: with three sources, level 2 shows the third, while
            // level 3 is past the end and `_createDisplay` falls back to the first. Without a
            // bound area nothing is shown.
            if (const MapSupplyArea* area = findBoundArea()) return area->level;
            return std::nullopt;
        case MapDecorationBindType::SideCurtain:
        case MapDecorationBindType::CommonPic: return firstSourceIf(SafeAreaUGUI::IsIphoneXSeries());
        case MapDecorationBindType::Food: return _map->fsm->foodMan->getFoodLevelById(first);
        // The bound level itself counts as reached, so the picture is there from that level on.
        case MapDecorationBindType::LevelBeyond: return firstSourceIf(_map->getMapMaxLevelId() >= Util::toId(first));
    }
    return std::nullopt;
}

const MapSupplyArea* ZRMapDecorationView::findBoundArea() const {
    // The order of the map's areas decides which one is found, not the order of the ids in the
    // binding.
    for (const MapSupplyArea* area : _map->areas)
        if (std::ranges::count(_bindConfig->bindValue, engine::toText(area->areaId))) return area;
    return nullptr;
}

void ZRMapDecorationView::_createDisplay(int index) {
    const std::vector<std::string>& sources = _config->srcList;
    if (sources.empty()) return engine::logFault("decoration ", _config->decorationId, " has no source");
    const std::string& source = sources[index >= 0 && index < std::ssize(sources) ? index : 0];
    _clickNode = GameUtil::InstantiateDump(KitchenArt::prefabPath(_map->mapConfig->mapId, source), _node);
    if (!_clickNode) return;
    // The layout is keyed by the name before the first dot, so "lamp.prefab" is looked up as
    // "lamp". A source without a dot is its own key.
    const std::string key = source.substr(0, source.find('.'));
    const auto layout = ZRAreaToolMan::getInstance();
    _clickNode->setLocalPosition(layout->getDecorationLocalPosition(key));
    _clickNode->setLocalScale(layout->getDecorationLocalScale(key));
}

void ZRMapDecorationView::onTouch() {
    if (const auto animator = _clickNode->get<engine::Animator>()) animator->play("tapped");
    for (const std::string& areaId : _bindConfig->bindValue) {
        const auto view = _getCanClickArea(Util::toId(areaId));
        if (!view) continue;
        const engine::Vec3 centre = view->getCenterPosition();
        engine::PointerEvent tap;
        // The tap is put at the centre of the cooker, the same point at which `_getCanClickArea`
        // asked the board, not where the finger touched the decoration.
        tap.position = {centre.x, centre.y};
        return view->onClickArea(view->getViewRect(), &tap, false);
    }
}

Ref<ZRAreaView> ZRMapDecorationView::_getCanClickArea(int areaId) const {
    if (!_map) return nullptr;
    for (const MapSupplyArea* area : _map->areas) {
        const auto view = area->areaId == areaId ? ZRAreaView::of(*area) : nullptr;
        if (!view || !view->getViewRect()) continue;
        const auto winner = _map->getWinner(view->getCenterPosition());
        // A tap that would do nothing or only throw food away does not count, so `onTouch` goes on
        // to the next bound area.
        if (winner && winner->action != AreaComponentAction::NONE && winner->action != AreaComponentAction::THROW_FOOD)
            return view;
    }
    return nullptr;
}

}
