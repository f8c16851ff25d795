#include "game/kitchen/views/dish_count_controller.h"

#include "engine/ui/collider.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"
#include "game/state/effect_man.h"

namespace zr {

namespace {

constexpr std::string_view kNoFlight = "disable_fly_anim", kNoAnimation = "disable_all_anim";
constexpr float kLastDrop = 0.35f;  // the scale at which a dwindling food goes

void squash(const ObjectRef& object) { EffectMan::playEnterTrayAnim(object, 1.1f, 0.9f, 0.1f, 1); }

}

void DishCountController::init(BasicAreaComponent& bound) {
    component = dynamic_cast<DishAreaComponent*>(&bound);
    if (!component) return;
    mapId = bound.area->mapSupplyConfig->mapId;
    limit = component->row().limit;
    duration = component->row().duration;
    currentCount = component->row().originalCount;
    collectFoodSprite();
    refreshItemImage(shows(currentCount), imageName(), true);
    showPortions();
}

void DishCountController::collectFoodSprite() {
    foodSprite.clear();
    foodSpriteAlwaysShow.clear();
    for (const auto& renderer : object()->getAllInChildren<engine::SpriteRenderer>(true)) {
        const std::string& name = renderer->name();
        if (name.starts_with(DishItemAlwaysShowVarNamePattern))
            foodSpriteAlwaysShow[name.substr(DishItemAlwaysShowVarNamePattern.size())].push_back(renderer->object());
        else if (name.starts_with(DishItemVarNamePattern))
            foodSprite[name.substr(DishItemVarNamePattern.size())].push_back(renderer->object());
    }
}

std::string DishCountController::imageName() const {
    const TrayItem* item = component->area->fsm->foodMan->getTrayItemConfig(component->row().supplyMaterial);
    return item && !item->imageKey.empty() ? item->imageKey.substr(1) : "";
}

void DishCountController::onItemCountUpdate(DishAreaComponent& stack) {
    if (component) refreshByItemCount(stack.count);
}

void DishCountController::refreshByItemCount(int count) {
    const bool isShow = shows(count);
    if (isShow) {
        if (!component->row().audioFoodShow.empty()) SoundManager::ExecuteEvent(component->row().audioFoodShow);
        const ObjectRef scaleRoot = object()->findDeep("scaleRoot");
        squash(scaleRoot ? scaleRoot : ObjectRef(object()));
    }
    refreshItemImage(isShow, imageName(), false);
    currentCount = count;
    showPortions();
    showKeepTime();
}

void DishCountController::refreshItemImage(bool isShow, const std::string& image, bool inited) {
    const auto paint = [&](const SpritesBySuffix& groups, bool squashes) {
        for (const auto& [suffix, sprites] : groups) {
            for (const ObjectRef& sprite : sprites) {
                KitchenArt::showFood(sprite, mapId, image + suffix);
                sprite->setActive(isShow);
                if (squashes) squash(sprite);
            }
        }
    };
    paint(foodSprite, !inited && component->row().status == kNoFlight);
    paint(foodSpriteAlwaysShow, false);
    if (const auto collider = get<engine::Collider2D>(); collider && !foodSprite.empty()) collider->setEnabled(isShow);
}

void DishCountController::showPortions() {
    for (int i = 0; i < std::ssize(portions); ++i)
        if (portions[i]) portions[i]->setActive(i < currentCount);
}

void DishCountController::showKeepTime() {
    if (!dwindles || !component || duration <= 0) return;
    dwindles->setLocalScale(engine::lerp(kLastDrop, 1.f, float(component->keepTime / duration)));
}

void DishCountController::playFlyAction(Map& mapView, engine::Vec3 beginPosition, int foodId, float flyDuration) {
    if (!component || component->row().status == kNoFlight || component->row().status == kNoAnimation) return;
    const int arriving = component->count + component->reserveCount - 1;
    FoodDisplayNode::fly(mapView, mapId, foodId, beginPosition, FoodPlace::ofPortion(portions, arriving, *object()),
                         flyDuration);
}

}
