/*
 * Builds and runs the visible side of one supply area: its art node, the bar for cookers and some
 * dishes, and the touch listener. build picks the template path first, and the layout key that
 * places node and bar comes from that path. Afterwards the game's calls are passed on to whichever
 * controllers the art carries. A food that flies in marks its frame, so that the change it brings
 * waits for the landing. The art is rebuilt in reset when the path changes, and dispose cuts the
 * tie to the area.
 */
#include "game/kitchen/views/zr_area_view.h"

#include "engine/core/faults.h"
#include "engine/ui/collider.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/cooking_anim_controller.h"
#include "game/kitchen/views/cooking_phases_controller.h"
#include "game/kitchen/views/dish_count_controller.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/progress_bar_controller.h"
#include "game/kitchen/views/spare_controller.h"
#include "game/kitchen/views/tap_answer.h"
#include "game/kitchen/views/tray_controller.h"
#include "game/kitchen/views/zr_area_tool_man.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/util.h"

namespace zr {

using engine::Vec3;

namespace {

constexpr float kStackFlightTime = 0.5f;
constexpr int kSmokeOrder = 300;  // above the bars and the top bar

/// "-lv2" of ".../pan-lv2.prefab"; empty for the art of level 0.
std::string _getAreaSuffix(const std::string& path) {
    const size_t begin = path.find("-lv");
    if (begin == std::string::npos) return "";
    const std::string suffix = path.substr(begin, path.find('.', begin) - begin);
    return suffix == "-lv" ? "" : suffix;
}

bool hasBar(const MapSupplyArea& area) {
    const AreaComponentType type = area.getComponentType();
    if (type != AreaComponentType::DISH) return type == AreaComponentType::COOK;
    return static_cast<const DishAreaComponent*>(area.areaComponents.front())->row().duration <= 0;
}

ObjectRef findParent(const std::string& name) { return name.empty() ? nullptr : engine::find(name); }

}

ZRAreaView::ZRAreaView(MapSupplyArea& area) : area(&area) {}

Ref<ZRAreaView> ZRAreaView::of(const MapSupplyArea& area) { return dynamic_cast<ZRAreaView*>(area.areaView.get()); }

// Building

void ZRAreaView::init() {
    if (!std::exchange(inited, true)) build();
}

void ZRAreaView::reset() {
    // The same path means the same art, so the nodes stay; a new level or the super cook boost can
    // lead to another path.
    if (!area || _getCCBFileName() == name) return;
    destroyObjects();
    build();
}

void ZRAreaView::dispose(bool clearobject) {
    // The waiting landing callbacks would otherwise still run after the view has let go of its
    // area.
    cookerLanding_.kill();
    trayLanding_.kill();
    if (clearobject) destroyObjects();
    area = nullptr;
}

void ZRAreaView::destroyObjects() {
    for (const ObjectRef& object : {_node, getViewRectWithProgress()}) {
        if (!object) continue;
        object->setActive(false);
        engine::destroy(object);
    }
    _node = nullptr;
    controller = nullptr;
    progressController = nullptr;
}

void ZRAreaView::build() {
    // Comes first: both steps below derive their layout key from name.
    name = _getCCBFileName();
    initAreaNode();
    initProgressNode();
}

std::string ZRAreaView::findAreaCCBByKey(const std::string& key) const {
    const std::string root = KitchenArt::prefabPath(area->mapSupplyConfig->mapId, key);
    // Falls back to the nearest lower level: at level 3 with files for -lv1 and the plain art,
    // -lv3 and -lv2 are tried and -lv1 is used. Level 0 goes straight to the plain file.
    for (int level = area->level; level >= 1; --level)
        if (std::string path = engine::concat(root, "-lv", level, ".prefab"); Util::isFileExist(path)) return path;
    return Util::isFileExist(root + ".prefab") ? root + ".prefab" : "";
}

std::string ZRAreaView::_getCCBFileName() const {
    const std::string& key = area->mapSupplyConfig->ccbName;
    if (key.empty()) return "";
    if (BoostManZRImp::isBoostInEffect(BoostType::SUPER_COOK, NAN))
        if (std::string path = findAreaCCBByKey(key + "-super"); !path.empty()) return path;
    return findAreaCCBByKey(key);
}

// Area 7 with pan-lv2.prefab gives 7-lv2. The suffix follows the art found, not the area's level,
// and a -super name drops out, so super art shares the layout entry of the usual art.
std::string ZRAreaView::layoutKey() const { return engine::concat(area->areaId, _getAreaSuffix(name)); }

void ZRAreaView::initAreaNode() {
    // An area with no template name is quietly left without art, while a name without a file is
    // logged.
    if (area->mapSupplyConfig->ccbName.empty()) return;
    if (name.empty()) return engine::logFault(area->areaId, "---not found file");
    const auto layout = ZRAreaToolMan::getInstance();
    _node = GameUtil::InstantiateDump(name, findParent(layout->getCookerParentName()));
    if (!_node) return;
    // Must be set before initAreaComponent, which binds it to the component.
    controller = display<CookingPhasesController>();
    initAreaComponent();

    const std::string key = layoutKey();
    _node->setName(key);
    _node->setLocalPosition(layout->getAreaToolLocalPosition(key));
    _node->setLocalScale(layout->getAreaToolLocalScale(key));
    CustomMultiTouchEventTriggerListener::Get(_node)->OnBegin.connect(
        this, [this](const ObjectRef& touched, engine::PointerEvent& event) { onClickArea(touched, &event, false); });
}

void ZRAreaView::initAreaComponent() {
    if (area->areaComponents.empty()) return;
    BasicAreaComponent& first = *area->areaComponents.front();
    if (controller) controller->init(first);
    if (const auto tray = display<TrayController>()) tray->init(first);
    if (const auto stack = display<DishCountController>()) stack->init(first);
    if (const auto worker = display<CookingAnimController>()) worker->init(first);
}

void ZRAreaView::initProgressNode() {
    if (!hasBar(*area)) return;
    const auto layout = ZRAreaToolMan::getInstance();
    progressController = ProgressBarController::create(findParent(layout->getProgressParentName()));
    const ObjectRef bar = getViewRectWithProgress();
    if (!bar) return;
    const std::string key = layoutKey();
    bar->setName(key);
    bar->setLocalPosition(layout->getAreaProgressLocalPosition(key));
    bar->setLocalScale(layout->getAreaProgressLocalScale(key));
}

// Places

bool ZRAreaView::isHit(Vec3 point) const {
    const auto collider = display<engine::Collider2D>();
    return collider && collider->contains({point.x, point.y});
}

Vec3 ZRAreaView::getCenterPosition() const { return _node ? _node->position() : Vec3(); }

FoodPlace ZRAreaView::placeOfFood() const {
    // The kinds of art are tried in turn: tray, then the last portion of a stack or spare area,
    // then the cooker, and at the end the node's own position. Counts are turned into indexes, so
    // three portions give index 2.
    if (const auto tray = display<TrayController>()) return tray->placeOfFood();
    if (const auto stack = display<DishCountController>())
        return FoodPlace::ofPortion(stack->portions, stack->currentCount - 1, *_node);
    if (const auto spare = display<SpareController>())
        return FoodPlace::ofPortion(spare->portions, SpareController::countFilled(*area) - 1, *_node);
    return {controller ? controller->placeOfFood() : getCenterPosition()};
}

Vec3 ZRAreaView::getAnimNodePosition() const {
    return controller && controller->AnimNodePosition ? controller->AnimNodePosition->position() : Vec3();
}

ObjectRef ZRAreaView::getViewRectWithProgress() const {
    return progressController ? progressController->object() : nullptr;
}

// Taps

void ZRAreaView::onClickArea(const ObjectRef& go, const engine::PointerEvent* eventData, bool /*isNewGuideClick*/) {
    if (!area || !area->fsm || !area->map || area->map->_isGameOver || (!eventData && !go)) return;
    if (_node && !_node->findDeep("NoScaleRoot")) playAreaQAction();
    SoundManager::ExecuteEvent("Kitchen_Tap");  // also a tap that can do nothing is heard
    const Vec3 point = eventData ? Vec3(eventData->position.x, eventData->position.y, 0) : go->position();
    // The map decides what the tap does; the flag tells a real touch from a call made with an
    // object alone.
    area->map->onTouchBegan(point, eventData != nullptr);
}

ObjectRef ZRAreaView::_getContent() const {
    // Must not be called without a node. The squeeze goes to the inner content when there is one,
    // which leaves the node's laid-out scale alone.
    const ObjectRef content = _node->findDeep("content");
    return content ? content : _node;
}

void ZRAreaView::playAreaQAction() { squeeze(_getContent(), bounce_); }

void ZRAreaView::resetAreaNodeScale() {
    if (!_node) return;
    const ObjectRef content = _getContent();
    // Stops a squeeze halfway and eases back to rest, so the art does not stay at the size it had.
    bounce_.kill();
    bounce_ = engine::scaleTo(content, DataManagerShortcuts::RestingLocalScale(content), kSqueezeStep);
}

// What the rules tell

void ZRAreaView::playFoodMove(int foodId, Vec3 startPosition) {
    if (!area || !area->map || !_node) return;
    const auto spare = display<SpareController>();
    // The count of filled portions used as an index points just past the last one: with two filled
    // the food flies to index 2, the third.
    const FoodPlace place =
        spare ? FoodPlace::ofPortion(spare->portions, SpareController::countFilled(*area), *_node) : placeOfFood();
    FoodDisplayNode::fly(*area->map, area->mapSupplyConfig->mapId, foodId, startPosition, place, kHandOverTime);
    // Tells showChange that a change in this same frame belongs to the flight.
    flightFrame_ = engine::clock().frame;
}

/// The change that a flying food brings is shown when it lands, so the food is never seen twice. Any later change is
/// shown at once, and in place of that one.
void ZRAreaView::showChange(engine::Tween& landing, Callback show) {
    landing.kill();
    // The exchange uses the mark up, so one change waits per flight: with a flight in frame 500,
    // the first change in that frame is delayed and the second is shown at once. A mark from an
    // earlier frame does not match.
    if (std::exchange(flightFrame_, -1) == engine::clock().frame)
        landing = engine::delay(kHandOverTime, this, std::move(show));
    else
        show();
}

void ZRAreaView::onCookingPhaseChange(CookAreaComponent& component, bool isThrow) {
    const Phase* phase = component.cookContent->getCurrentPhase();
    // A phase no longer than the flight would be over by the landing, so the change is shown now.
    if (phase && phase->getPhaseTime(component.area->level) <= kHandOverTime) flightFrame_ = -1;  // instant cook
    // The controller is tested again inside, since reset may have removed it before the landing.
    showChange(cookerLanding_, [this, cooker = Ref(&component), isThrow] {
        if (controller && cooker) controller->onPhaseUpdate(*cooker, isThrow);
    });
    // The bar does not wait for the landing, so cooking time counts from the start of the flight.
    if (progressController) progressController->onCookingPhaseUpdate(component);
}

void ZRAreaView::onTrayFoodChange(TrayAreaComponent& component, bool isThrow) {
    showChange(trayLanding_, [this, tray = Ref(&component), isThrow] {
        if (const auto shown = display<TrayController>(); shown && tray) shown->onTrayFoodChange(*tray, isThrow);
    });
}

void ZRAreaView::onSpareFoodChange(SpareAreaComponent&, bool /*isThrow*/) {
    // Shares trayLanding_ with the tray, so a change of either kind replaces one that still waits.
    showChange(trayLanding_, [this] {
        if (const auto shown = display<SpareController>(); shown && area) shown->show(*area);
    });
}

void ZRAreaView::onSetPhaseProgress(CookAreaComponent& component, int phaseId, float progress) {
    // Without a bar, as on a tray, the call has no effect; the same holds for the three resets
    // below.
    if (progressController) progressController->onSetPhaseProgress(component, phaseId, progress);
}

void ZRAreaView::onResetScorchPhase(CookAreaComponent& component) {
    if (progressController) progressController->onResetScorchPhase(component);
}

void ZRAreaView::onResetScorchPhaseDuration(CookAreaComponent& component) {
    if (progressController) progressController->onResetScorchPhaseDuration(component);
}

void ZRAreaView::onResetFoodDonePhase(CookAreaComponent& component) {
    if (progressController) progressController->onResetFoodDonePhase(component);
}

void ZRAreaView::onDishCountChange(DishAreaComponent& component) {
    if (const auto stack = display<DishCountController>()) stack->onItemCountUpdate(component);
}

void ZRAreaView::playReceiveOutput(int foodId, Vec3 startPosition) {
    if (!area || !area->map) return;
    // Leaves flightFrame_ alone, unlike playFoodMove, so these flights do not hold back a change
    // of the picture.
    if (const auto stack = display<DishCountController>())
        stack->playFlyAction(*area->map, startPosition, foodId, kStackFlightTime);
    if (const auto tray = display<TrayController>())
        tray->playFlyAction(*area->map, startPosition, foodId, kStackFlightTime);
}

void ZRAreaView::onShowAreaAnim(MapSupplyArea& served, float cookTime) {
    if (const auto worker = display<CookingAnimController>()) worker->onShowAreaAnim(served, cookTime);
}

void ZRAreaView::onStopAreaAnim(MapSupplyArea& served) {
    if (const auto worker = display<CookingAnimController>()) worker->onStopAreaAnim(served);
}

void ZRAreaView::playThrowSmoke(const std::string& particlePath) {
    if (!_node) return;
    // Hung beside the node rather than below it, so the node's scale does not act on the smoke.
    GameUtil::PlayParticleFromResource(particlePath, _node->parent(), _node->localPosition(), /*scale=*/1, "GameUI",
                                       kSmokeOrder, /*autoDestroy=*/true);
}

void ZRAreaView::playUnlockAnim() {
    if (!_node) return;
    const std::string effect = engine::concat(KitchenArt::kEffectFolder, "item_upgrade.prefab");
    ParticleUtil::playEffectInSequence(effect, _node, "GameUI");
}

}
