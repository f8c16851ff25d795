/*
 * Keeps the picture on a tray in step with the tray's foodId. init binds the component and finds
 * the nodes, then shows what already lies there; later changes go through onTrayFoodChange, which
 * swaps the picture and picks an entrance by how recently the tray last held a food.
 */
#include "game/kitchen/views/tray_controller.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/effect_man.h"

namespace zr {

namespace {
constexpr int kChangeSeconds = 10;  // a food that follows another this soon changes rather than enters
constexpr float kDefaultSquash = 1.1f;
}

void TrayController::init(BasicAreaComponent& bound) {
    component = &bound;
    ui_foodRoot = object()->findDeep("refPos");
    findNodes();
    if (auto* tray = dynamic_cast<TrayAreaComponent*>(&bound)) onTrayFoodChange(*tray, false);
}

void TrayController::findNodes() {
    emptyNodes.clear();
    for (int i = 0; i < MAX_NODE_COUNT; ++i) {
        const ObjectRef mark = object()->findDeep(engine::concat("emptyNode", i));
        // Numbers must run without a gap: with emptyNode0 and emptyNode2, the second is not found.
        if (!mark) break;
        emptyNodes.push_back(mark);
    }
}

void TrayController::onTrayFoodChange(TrayAreaComponent& tray, bool /*isThrow*/) {
    if (tray.foodId == food) return;
    const int64_t now = GameUtil::GetTimeStampL();
    // Notes when the old food left, so that the next one can measure the gap.
    if (food > 0) lastHaveFoodTime = now;
    food = tray.foodId;
    for (const ObjectRef& mark : emptyNodes) mark->setActive(food <= 0);
    if (foodSprite) {
        foodSprite->object()->setActive(false);
        engine::destroy(foodSprite->object());
    }
    foodSprite = food > 0 ? FoodDisplayNode::create(ui_foodRoot, food) : nullptr;
    if (!foodSprite) return;

    foodSprite->init(tray.area->mapSupplyConfig->mapId, food, *tray.area->fsm->foodMan);
    foodSprite->setInOrder();
    GameUtil::SetSpriteRenderSortLayer(foodSprite->object(), "GameUI");
    // A direct swap has a gap of 0 and plays the change; a food that comes 12 after the last one
    // left plays the entrance.
    playEntrance(tray, now - lastHaveFoodTime < kChangeSeconds);
    lastHaveFoodTime = now;
}

void TrayController::playEntrance(const TrayAreaComponent& tray, bool isChange) {
    const FoodConfig* row = tray.area->fsm->foodMan->getFoodById(food);
    const ObjectRef scaleRoot = object()->findDeep("scaleRoot");
    if (!row || !scaleRoot) return;
    // The two scales lie evenly around 1: 1.1 goes with 0.9, and 1.25 with 0.75.
    const float most = row->maxScaleInTray > 0 ? row->maxScaleInTray : kDefaultSquash, least = 2 - most;
    if (isChange)
        EffectMan::playChangeFoodAnim(scaleRoot, most, least, 1);
    else if (row->noEnterTrayAnim)
        foodSprite->object()->setLocalScale(1);
    else
        EffectMan::playEnterTrayAnim(scaleRoot, most, least, most - 1, 1);
}

void TrayController::playFlyAction(Map& mapView, engine::Vec3 beginPosition, int foodId, float flyDuration) {
    // Before init there is no component to name the area and its map.
    if (!component) return;
    const MapSupplyArea& area = *component->area;
    FoodDisplayNode::fly(mapView, area.mapSupplyConfig->mapId, foodId, beginPosition, placeOfFood(), flyDuration);
}

}
