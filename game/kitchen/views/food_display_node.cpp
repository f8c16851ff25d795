#include "game/kitchen/views/food_display_node.h"

#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/skeleton_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/state/util.h"

namespace zr {

namespace {
constexpr float kFlightBend = 0.5f;  // world units beside the straight way
}

FoodPlace FoodPlace::ofPortion(const std::vector<ObjectRef>& portions, int index, const engine::Object& tool) {
    const bool isShown = index >= 0 && index < std::ssize(portions) && portions[size_t(index)];
    return isShown ? of(portions[size_t(index)]) : FoodPlace{tool.position()};
}

Ref<FoodDisplayNode> FoodDisplayNode::create(const ObjectRef& parent, int foodId) {
    const ObjectRef food = GameUtil::InstantiateDump(kTemplate, parent);
    if (!food) return nullptr;
    food->setName(engine::toText(foodId));
    return food->get<FoodDisplayNode>();
}

void FoodDisplayNode::fly(Map& map, const std::string& mapId, int foodId, engine::Vec3 from, const FoodPlace& to,
                          float seconds) {
    if (seconds <= 0 || !map.fsm) return;
    const auto food = create(map.EffectLayer, foodId);
    if (!food) return;
    food->init(mapId, foodId, *map.fsm->foodMan, /*isListenTouch=*/false, /*isOrder=*/false, /*isFly=*/true);
    const ObjectRef flyer = food->object();
    GameUtil::SetSpriteRenderSortLayer(flyer, "EffectLayer");
    flyer->setPosition(from);
    const auto arc = CCBezierTo::create(
        seconds, {.endPosition = to.position.xy(),
                  .controlPoint_1 = from.xy(),
                  .controlPoint_2 = Util::getCenterPerpendicularPoint(from, to.position, kFlightBend)});
    arc->startWithTarget(flyer);
    const auto land = [flyer] {
        flyer->setActive(false);
        engine::destroy(flyer);
    };
    engine::value(0, 1, seconds, [arc](float share) { arc->update(share); })
        .ease(engine::Ease::Linear)
        .owner(flyer)
        .onComplete(land);
    engine::scaleTo(flyer, flyer->localScale() * to.scale, seconds);
}

void FoodDisplayNode::init(const std::string& mapId, int foodId, FoodMan& foodMan, bool isListenTouch, bool isOrder,
                           bool isFly, bool isTutorial, bool /*isFrameLoadSprite*/) {
    _mapId = mapId;
    _foodId = foodId;
    _isListenTouch = isListenTouch;
    _isOrder = isOrder;
    _isFly = isFly;
    _isTutorial = isTutorial;
    _createDisplayNode(foodMan);
}

void FoodDisplayNode::setInOrder() {
    if (_isOrder && _config) object()->setLocalScale(_config->scaleInOrder);
}

void FoodDisplayNode::_createDisplayNode(FoodMan& foodMan) {
    const TrayItem* item = foodMan.getTrayItemConfig(_foodId);
    if (!item) return;
    _config = std::make_shared<const TrayItem>(*item);
    object()->setLocalScale(item->scale);
    const std::string image = chooseImage();
    if (image.empty()) return;

    ObjectRef art;
    if (_isOrder && !item->orderCombineFoodPrefab.empty())
        art = createCombinedOrder(image);
    else if (image.ends_with(".prefab"))
        art = createSkeleton(foodMan, image);
    else
        art = createIcon(image);
    if (art) showOrderPlate(foodMan, art);
}

std::string FoodDisplayNode::chooseImage() const {
    if (_isOrder && !_config->ccbOrderImage.empty()) return _config->ccbOrderImage;
    if (_isOrder && !_config->orderImage.empty()) return _config->orderImage;
    if (_isFly && !_config->transitionImage.empty()) return _config->transitionImage;
    if (_isTutorial && !_config->tutorialImage.empty()) return _config->tutorialImage;
    return _config->image;
}

ObjectRef FoodDisplayNode::createCombinedOrder(const std::string& image) {
    const ObjectRef art =
        GameUtil::InstantiateDump(KitchenArt::prefabPath(_mapId, _config->orderCombineFoodPrefab), object());
    if (art) KitchenArt::showFood(art->findDeep(_config->combinePoint), _mapId, image);
    return art;
}

ObjectRef FoodDisplayNode::createSkeleton(FoodMan& foodMan, const std::string& file) {
    // A table may write the file with a "#" in front, like a picture; in a path that would name a sprite.
    const ObjectRef art =
        GameUtil::InstantiateDump(KitchenArt::prefabPath(_mapId, KitchenArt::spriteName(file)), object());
    const auto skeleton = art ? art->get<SkeletonController>() : nullptr;
    if (!skeleton) return nullptr;
    skeleton->reset();

    FoodMan::Ids ingredients = foodMan.getIngredientsOrder(_mapId, engine::toText(_foodId));
    if (ingredients.empty()) ingredients = foodMan.getViewFormulaForOutput(_foodId);
    const std::string atlas = KitchenArt::foodAtlas(_mapId);
    const bool complete = hangIngredients(foodMan, ingredients, [&](const TrayItem& part) {
        const std::string& image = part.hungPointOrderImage.empty() ? part.image : part.hungPointOrderImage;
        if (!skeleton->useHungPoint(part.hungPoint, atlas, image)) return false;
        if (!part.hungPoint2.empty() && !part.image2.empty())
            skeleton->useHungPoint(part.hungPoint2, atlas, part.image2);
        return true;
    });
    return complete ? art : nullptr;
}

ObjectRef FoodDisplayNode::createIcon(const std::string& image) {
    const ObjectRef icon = GameUtil::InstantiateDump(kIconTemplate, object());
    KitchenArt::showFood(icon, _mapId, image);
    return icon;
}

void FoodDisplayNode::showOrderPlate(FoodMan& foodMan, const ObjectRef& art) {
    const std::vector<std::string>& plates = _config->orderPlateImage;
    if (!_isOrder || _config->orderPlateAreaId <= 0 || !foodMan._map || plates.empty()) return;
    const int level = std::max(0, foodMan._map->getOrderPlateLevel(_config->orderPlateAreaId));
    const std::string image = KitchenArt::spriteName(entryOfLevel(plates, level));
    for (const std::string suffix : {"", "_s"}) {
        const ObjectRef plate = art->findDeep("plate" + suffix);
        if (!plate) continue;
        plate->setActive(true);
        KitchenArt::showFood(plate, _mapId, image + suffix);
    }
}

}
