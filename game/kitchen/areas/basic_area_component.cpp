/*
 * Gives the components their common access to the level: orders, serving, food data and tutorial
 * events are all reached through `area`. Derived components use these helpers to choose a target
 * for a food or to report what became of it. Customers may be absent, while the area, its map and
 * its `fsm` have to exist whenever a helper needs them.
 */
#include "game/kitchen/areas/basic_area_component.h"

#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/tutorials/fte_config.h"

namespace zr {

// `type` reads the member `config`, as `row` has been moved from by then; this needs `config` to
// stay declared before `type`.
BasicAreaComponent::BasicAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> row)
    : config(std::move(row)), area(&owner), type(config->type) {}

void BasicAreaComponent::onCookFinished(int /*phaseId*/, int outputId) {
    area->fsm->inputFTEEvent(FTEEventType::AreaWorkFinished, area->areaId, outputId);
}

ComponentList BasicAreaComponent::getBinders(AreaComponentType binderType) const {
    // `find` adds no entry, so asking for an unbound type gives an empty list and leaves the map
    // unchanged.
    const auto found = binderMap.find(binderType);
    return found == binderMap.end() ? ComponentList() : found->second;
}

Map& BasicAreaComponent::map() const { return *area->map; }
const FoodMan& BasicAreaComponent::foodMan() const { return *area->fsm->foodMan; }
AreaDisplay& BasicAreaComponent::view() const { return area->view(); }

bool BasicAreaComponent::isOrdered(int foodId) const {
    const auto& customers = area->fsm->customerMan;
    // Without a customer manager nothing counts as ordered, and `serve` likewise reports that
    // nobody took the food.
    return customers && customers->queryCustomersFoodOrder(foodId).requireCount > 0;
}

bool BasicAreaComponent::serve(int foodId) const {
    const auto& customers = area->fsm->customerMan;
    return customers && customers->provideFood(foodId, area);
}

bool BasicAreaComponent::existsInLevel(int foodId) const {
    return foodMan().isFoodExistsInLevel(foodId, map().getMapMaxLevelId());
}

// False for an empty list. A text that is no number is looked up as 0, which is no food.
bool BasicAreaComponent::anyExistsInLevel(const std::vector<std::string>& foodIds) const {
    return std::ranges::any_of(
        foodIds, [this](const std::string& id) { return existsInLevel(engine::tryParseInt(id).value_or(0)); });
}

void BasicAreaComponent::rememberWaste(int foodId) const {
    map().latelyFoodWastedArea = area;
    map().latelyFoodWastedId = foodId;
}

bool BasicAreaComponent::lists(const std::vector<std::string>& ids, int id) {
    return std::ranges::find(ids, engine::toText(id)) != ids.end();
}

}
