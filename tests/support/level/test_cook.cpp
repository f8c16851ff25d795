/*
 * Plays a kitchen level by choosing one tap at a time. The constructor turns cookers and menu into
 * a table of ways, each telling what a food is made from and how much work that is, and picks a
 * staple to make ahead. For every decision, nextTap lists the portions in the kitchen, turns
 * orders into wishes, and compares the work left now with the work left after each possible tap.
 * Stocks and plans are copies, so trying out a tap leaves the listed stock as it was. The sorted
 * choices then pass through fixed priorities, from rescuing food to clearing the way.
 */
#include "tests/support/level/test_cook.h"

#include "game/config/map_data_config.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/spare_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"

using namespace zr;
using engine::toText;
using Action = AreaComponentAction;
using Type = AreaComponentType;

namespace {

// kImpossible marks a food that cannot be reached; a sum that contains it never beats another
// plan. kNothing keeps rounding in the float sums from passing for progress.
constexpr float kImpossible = 1000, kNothing = 0.001f;  // work
constexpr int kLongestRecipe = 12;                      // steps; ends the search in formulas that go in circles
constexpr float kGuessWeight = 0.1f;                    // of a dish that nobody has ordered yet
constexpr float kLastSteps = 2.5f;                      // work: all parts of a dish are cooking or done
constexpr int kComboDishes = 4;                         // worth waiting for
constexpr float kLastPatience = 10, kLastSeconds = 8;   // from here on nobody is kept waiting

/// A portion is worth a little more with every step towards the guest, so that it is moved on.
float workToFetch(Type place) { return place == Type::COOK ? 0.5f : place == Type::TRAY ? 0 : 0.25f; }

bool needsCleaning(const BasicAreaComponent& component) {
    const auto* cooker = dynamic_cast<const CookAreaComponent*>(&component);
    return cooker && cooker->needClean();
}

/// A decoration that takes taps hands them to the first of its areas that has something to give.
ObjectRef findShortcutTo(const MapSupplyArea& wanted) {
    const Map& board = *wanted.map;
    // This leans on the order of the enum: only actions after THROW_FOOD count as giving
    // something.
    const auto hasToGive = [&](const std::string& areaId) {
        const MapSupplyArea* area = board.getAreaById(areaId);
        const auto tap = area ? Map::getWinner(area->areaComponents) : std::nullopt;
        return tap && tap->action > Action::THROW_FOOD;
    };
    for (const auto& decoration : board.mapConfig->decorationList) {
        const auto binding = board.mapDataConfig->getMapDecorationBindConfig(decoration->decorationId);
        if (!binding || binding->bindType != MapDecorationBindType::ClickArea) continue;
        // The first area with something to give takes the tap, so the decoration is of use only if
        // that area is the wanted one. If areas 3 and 4 are bound and both can give, it is a
        // shortcut to 3 and not to 4.
        const auto first = std::ranges::find_if(binding->bindValue, hasToGive);
        if (first == binding->bindValue.end() || *first != toText(wanted.areaId)) continue;
        const ObjectRef parent = engine::find("DecorationParent");
        if (const ObjectRef shown = parent ? parent->findDeep(toText(decoration->decorationId)) : nullptr)
            return shown->children().front();
    }
    return nullptr;
}

// Throwing away gets a 2 where other actions get a 1, and no shortcut, since findShortcutTo does
// not count a throw as something to give.
TestCook::Tap tapFor(const TriggerResult& tap) {
    const MapSupplyArea& area = *tap.component->area;
    if (tap.action == Action::THROW_FOOD) return {area.areaId, 2, nullptr};
    return {area.areaId, 1, findShortcutTo(area)};
}

}

// Learning the kitchen

TestCook::TestCook(GameFSM& level, engine::Seconds pace)
    : level_(level), board_(*level.map), menu_(*level.foodMan), burnWarning_(float(1 + 3 * pace)) {
    // The order matters: chooseStaple plans with the ways and the tray counts that the first two
    // steps collect. The burn warning grows with the pace; at a pace of 0.5 it is 1 + 3 * 0.5 =
    // 2.5.
    learnCookers();
    learnTrays();
    chooseStaple();
}

// Records each output of a cooker's first phase once per input. Several cookers with the same
// recipe add only one way, with the time of the first one found. An input of 0 means that the
// cooker needs nothing put in. A phase of 4 seconds becomes 1 + 4 / 2 = 3 work.
void TestCook::learnCookers() {
    for (const MapSupplyArea* area : board_.areas)
        for (const CookAreaComponent* cooker : area->cookers()) {
            const MapCookContent& content = *cooker->cookContent;
            const int input = content.noInput() ? 0 : cooker->row().supplyMaterial;
            for (const int output : content.getAllOutputsByPhase(0)) {
                const auto [first, last] = ways_.equal_range(output);
                if (std::any_of(first, last, [&](const auto& known) { return known.second.base == input; })) continue;
                // Its time counts as work, so what takes long is begun first.
                ways_.insert({output, {Way::Cook, input, 0, 1 + content.phases[0].getPhaseTime(area->level) / 2}});
            }
        }
}

// Tries every food as if it lay on a tray: changed by a tap, combined with nothing, and combined
// with every other food. An output of 0 means that there is no such recipe. A food that turns into
// another just by lying there costs no work, while a change or a join costs 1.
void TestCook::learnTrays() {
    for (const auto& [id, food] : menu_.foods) {
        for (const BasicAreaComponent* tray : board_.findAllComponentsByType(Type::TRAY))
            trays_[id] += tray->isOutput(id);
        const FoodMan::Ids held{food.id};
        if (const int changed = menu_.getFoodChangeOutput(held)) ways_.insert({changed, {Way::Change, id, 0, 1}});
        if (const int alone = menu_.getCombineOutput(held, 0); alone && alone != id)
            ways_.insert({alone, {Way::Change, id, 0, 0}});
        for (const int added : menu_.foods.keys())
            if (const int joined = menu_.getCombineOutput(held, added))
                ways_.insert({joined, {Way::Join, id, added, 1}});
    }
}

/// The first dish, or else the last stage on the way to it that would be in no other dish's way: where several dishes
/// begin alike and end on the same plates, only their beginning is made ahead.
void TestCook::chooseStaple() {
    const Stock stock = takeStock();
    // Only dishes that this kitchen can make from what it holds now come into question, in the
    // order of the menu.
    std::vector<int> dishes;
    for (const auto& [id, food] : menu_.foods)
        if (food.canServeCustomer() && planAnywhere(id, stock, 0).work < kImpossible) dishes.push_back(id);
    // A stage is in the way if it shares a tray with another food that leads to a dish the stage
    // cannot become. Say a bun can become a burger or a hot dog: a bun with a patty blocks the hot
    // dog, but the plain bun leads to both and passes.
    const auto hindersNone = [&](int stage) {
        for (const BasicAreaComponent* tray : board_.findAllComponentsByType(Type::TRAY))
            for (const int other : menu_.foods.keys())
                for (const int dish : dishes)
                    if (tray->isOutput(stage) && tray->isOutput(other) && leadsTo(other, dish) && !leadsTo(stage, dish))
                        return false;
        return true;
    };
    if (dishes.empty() || !fitsOnTray(dishes.front())) return;
    staple_ = dishes.front();
    // Walks back from the dish along the bases until a stage passes. The walk ends with 0, no
    // staple, when no way is left or the recipe goes in circles.
    for (int steps = 0; staple_ && !(fitsOnTray(staple_) && hindersNone(staple_)); ++steps) {
        const auto way = ways_.find(staple_);
        staple_ = way == ways_.end() || steps > kLongestRecipe ? 0 : way->second.base;
    }
}

// Follows only the bases, not what is added to them: in a join of bun and patty the bun leads to
// the burger, the patty only if the reverse join is known too. A food leads to itself.
bool TestCook::leadsTo(int stage, int food, int depth) const {
    if (stage == food) return true;
    const auto [first, last] = ways_.equal_range(food);
    return depth < kLongestRecipe &&
           std::any_of(first, last, [&](const auto& way) { return leadsTo(stage, way.second.base, depth + 1); });
}

int TestCook::trayCount(int food) const {
    const auto found = trays_.find(food);
    return found == trays_.end() ? 0 : found->second;
}

// The work that a food needs

namespace {
// Only strictly less work replaces the best plan, so on a tie the one found first stays.
template <class Plan>
void keepBetter(Plan& best, Plan other, float moreWork) {
    other.work += moreWork;
    if (other.work < best.work) best = std::move(other);
}

/// Takes the handiest portion of the food from the trays, or from everywhere else.
template <class Plan, class Stock>
Plan takePortion(int food, const Stock& stock, bool fromTray) {
    Plan best{kImpossible, stock};
    size_t taken = stock.size();
    for (size_t i = 0; i < stock.size(); ++i) {
        const Type place = stock[i].place->type;
        // Among portions of the same food the cheapest to fetch wins, so one on a shelf at 0.25 is
        // taken before one in a cooker at 0.5.
        if (stock[i].food != food || (place == Type::TRAY) != fromTray || workToFetch(place) >= best.work) continue;
        best.work = workToFetch(place);
        taken = i;
    }
    // The portion leaves the rest, so that no second dish can count on it. An endless stack keeps
    // its entry.
    if (taken < stock.size() && !stock[taken].isEndless) best.rest.erase(best.rest.begin() + ptrdiff_t(taken));
    return best;
}
}

TestCook::Plan TestCook::planAnywhere(int food, const Stock& stock, int depth) const {
    Plan best = planOnTray(food, stock, depth);
    keepBetter(best, planLoose(food, stock, depth), 0);
    return best;
}

// A portion that already lies on a tray ends the search. Otherwise the food is laid there loose
// for 1 more, or made from a base on a tray. With a bun on a tray and a patty on a shelf, a burger
// costs 0 + 0.25 + 1 = 1.25.
TestCook::Plan TestCook::planOnTray(int food, const Stock& stock, int depth) const {
    Plan best = takePortion<Plan>(food, stock, true);
    if (best.work < kImpossible || !fitsOnTray(food) || depth > kLongestRecipe) return best;
    keepBetter(best, planLoose(food, stock, depth + 1), 1);
    for (auto [at, end] = ways_.equal_range(food); at != end; ++at) {
        const Way& way = at->second;
        // Cooked food does not appear on a tray; planLoose covers it, and laying it down is paid
        // for above.
        if (way.kind == Way::Cook) continue;
        const Plan base = planOnTray(way.base, stock, depth + 1);
        if (base.work >= kImpossible) continue;
        if (way.kind == Way::Change)
            keepBetter(best, base, way.work);
        else
            keepBetter(best, planLoose(way.added, base.rest, depth + 1), base.work + way.work);
    }
    return best;
}

// Loose means anywhere but on a tray. Without a ready portion only cooking helps, and the food
// must then be fetched from the cooker: a cooking time of 4 with no input costs 3 + 0.5 = 3.5.
TestCook::Plan TestCook::planLoose(int food, const Stock& stock, int depth) const {
    Plan best = takePortion<Plan>(food, stock, false);
    if (best.work < kImpossible || depth > kLongestRecipe) return best;
    for (auto [at, end] = ways_.equal_range(food); at != end; ++at)
        if (const Way& way = at->second; way.kind == Way::Cook)
            keepBetter(best, planInput(way.base, stock, depth + 1), way.work + workToFetch(Type::COOK));
    return best;
}

/// An input that fits on no tray may come together in the cooker itself.
TestCook::Plan TestCook::planInput(int food, const Stock& stock, int depth) const {
    // Food 0 is the input of a cooker that needs none: no work, and the stock stays whole.
    if (food == 0) return {0, stock};
    Plan best = planAnywhere(food, stock, depth);
    if (fitsOnTray(food)) return best;
    // Both parts are planned loose here, and the join itself adds no work.
    for (auto [at, end] = ways_.equal_range(food); at != end; ++at)
        if (const Way& way = at->second; way.kind == Way::Join) {
            const Plan base = planLoose(way.base, stock, depth + 1);
            keepBetter(best, planLoose(way.added, base.rest, depth + 1), base.work);
        }
    return best;
}

// What the kitchen holds, now and after a tap

TestCook::Stock TestCook::takeStock() const {
    Stock stock;
    for (const BasicAreaComponent* place : board_.findAllComponentsByType(Type::NONE)) {
        if (const auto* cooker = dynamic_cast<const CookAreaComponent*>(place)) {
            // Food that is still cooking counts as a portion already, so the plans do not start
            // the same thing twice. Burnt food and idle cookers count for nothing.
            if (!cooker->cookContent->cooking || cooker->isFoodScorch()) continue;
            for (const int food : cooker->cookContent->getAllOutputsByPhase(0)) stock.push_back({food, place});
        } else if (const auto* stack = dynamic_cast<const DishAreaComponent*>(place)) {
            // Reserved portions are still on their way to the stack but are counted, or they would
            // be made again. A stack without a limit is entered once and marked endless.
            const int count = stack->count + stack->reserveCount;
            const bool isEndless = stack->row().limit <= 0 && (count > 0 || stack->currentOutput() > 0);
            stock.insert(stock.end(), size_t(isEndless ? 1 : count), {stack->row().supplyMaterial, place, isEndless});
        } else if (const auto* tray = dynamic_cast<const TrayAreaComponent*>(place)) {
            if (tray->foodId > 0) stock.push_back({tray->foodId, place});
        } else if (place->currentOutput() > 0) {
            stock.push_back({place->currentOutput(), place});
        }
    }
    return stock;
}

/// Where the food lands that the tap sends to a tray.
const TrayAreaComponent& TestCook::trayFor(const TriggerResult& tap) const {
    // Meant for a FOOD_TO_TRAY tap, where some tray is known to take the food. Cookers and stacks
    // carry opposite flags: a cooker combines first unless told to ignore it, a stack only if told
    // to.
    const int food = tap.component->currentOutput();
    const auto* cooker = dynamic_cast<const CookAreaComponent*>(tap.component);
    const auto* stack = dynamic_cast<const DishAreaComponent*>(tap.component);
    const AreaList among = cooker ? cooker->getBindTrayAreas() : AreaList();
    const bool joinsFirst = cooker ? !cooker->row().ignoreCombineFirst : stack && stack->row().combineFirst;
    const TrayAreaComponent* tray = joinsFirst ? board_.getCombineTrayForFood(food, among) : nullptr;
    return tray ? *tray : *board_.getTrayForFood(food, among);
}

/// The board names the receiver. Further portions of the same tap are left out: they are a gift.
TestCook::Stock TestCook::stockAfter(const TriggerResult& tap, Stock stock) const {
    // Clears by area and type, so all portions of one kind of place in an area go together, not
    // just those of a single component.
    const auto emptyArea = [&](const BasicAreaComponent& place) {
        std::erase_if(stock,
                      [&](const Portion& p) { return p.place->area == place.area && p.place->type == place.type; });
    };
    const auto start = [&](const CookAreaComponent& cooker) {
        emptyArea(cooker);
        for (const int output : cooker.cookContent->getAllOutputsByPhase(0)) stock.push_back({output, &cooker});
    };
    const BasicAreaComponent& giver = *tap.component;
    const auto* cooker = dynamic_cast<const CookAreaComponent*>(&giver);
    const auto* stack = dynamic_cast<const DishAreaComponent*>(&giver);
    const int food = giver.currentOutput();

    // A limited stack gives up one portion and an endless one nothing; any other giver is emptied.
    if (!stack)
        emptyArea(giver);
    else if (stack->row().limit > 0)
        stock.erase(std::ranges::find(stock, &giver, &Portion::place));

    switch (tap.action) {
        case Action::FOOD_TO_TRAY: {
            const TrayAreaComponent& tray = trayFor(tap);
            // What lay on the tray is replaced by the combined food, or it would be counted next
            // to the dish it became. If the tray feeds a cooker by itself, the cooker's outputs
            // are entered instead.
            emptyArea(tray);
            const int held = tray.foodId > 0 ? menu_.getCombineOutput(tray.ingredients, food) : food;
            if (const CookAreaComponent* next = tray.row().autoToCook ? board_.getCookerForInput(held) : nullptr)
                start(*next);
            else
                stock.push_back({held, &tray});
            break;
        }
        case Action::FOOD_TO_DISH:
            // One tap can send several outputs to different shelves; an output without a shelf
            // drops out of the stock.
            for (const int output : cooker->currentAllOutputs())
                if (const DishAreaComponent* shelf = board_.getDishForFood(output, cooker->getBindDishAreas()))
                    stock.push_back({output, shelf});
            break;
        case Action::FOOD_CHANGE:
            stock.push_back({static_cast<const TrayAreaComponent&>(giver).getChangedFood(), &giver});
            break;
        case Action::FOOD_TO_SPARE: stock.push_back({food, board_.getSpareForFood(food)}); break;
        case Action::FOOD_TO_COOKER: start(*board_.getCookerForInput(food)); break;
        case Action::START_COOK:
        case Action::TAKE_AND_START_COOK: start(*cooker); break;
        // Serving and throwing add nothing: the food has left the kitchen with the giver's
        // portion.
        default: break;
    }
    return stock;
}

// Counts portions reserved on a stack and cookers in their first phase. Food that is done and
// waits in a later phase will not move by waiting, so it does not count.
bool TestCook::isFoodOnItsWay() const {
    return board_.walkAllComponents([](BasicAreaComponent& place) {
        if (const auto* stack = dynamic_cast<DishAreaComponent*>(&place)) return stack->reserveCount > 0;
        const auto* cooker = dynamic_cast<CookAreaComponent*>(&place);
        return cooker && cooker->cookContent->currentPhaseId == 0;
    });
}

// Looks at food that is done and whose current phase ends in something scorched. The first find
// must have less time left than the warning, each later one less than the soonest so far. The
// result is null when nothing is that close.
const BasicAreaComponent* TestCook::findAboutToBurn() const {
    const CookAreaComponent* soonest = nullptr;
    for (const MapSupplyArea* area : board_.areas)
        for (const CookAreaComponent* cooker : area->cookers()) {
            const MapCookContent& content = *cooker->cookContent;
            const bool burnsNext =
                cooker->isFoodDone() && menu_.isFoodScorched(content.getOutputByPhase(content.currentPhaseId));
            if (burnsNext && content.phaseTime < (soonest ? soonest->cookContent->phaseTime : burnWarning_))
                soonest = cooker;
        }
    return soonest;
}

/// The tap lays out what the food goes on.
bool TestCook::makesRoomFor(int food, const TriggerResult& tap, const Stock& stock) const {
    // The action is checked first because stockAfter then enters the result of the tap last, which
    // is why back() is the food just laid out.
    return tap.action == Action::FOOD_TO_TRAY &&
           menu_.getCombineOutput({toText(stockAfter(tap, stock).back().food)}, food) > 0;
}

/// The tap starts a cooker that drops its food onto a tray by itself, and no tray would take it.
bool TestCook::wouldSpill(const TriggerResult& tap) const {
    if (tap.action != Action::START_COOK) return false;
    // The cast holds because START_COOK is an action of cookers; wouldBlock and worksAhead rely on
    // the same.
    const auto& cooker = static_cast<const CookAreaComponent&>(*tap.component);
    return cooker.cookContent->getAutoGatherCount() > 0 && cooker.getBindDishAreas().empty() &&
           !board_.getTrayForFood(cooker.cookContent->getOutputByPhase(0));
}

/// The tap adds to a tray into which a cooker will drop its food too, and nobody wants all of it together.
bool TestCook::wouldSpoil(const TriggerResult& tap, const std::vector<Wish>& wishes) const {
    if (tap.action != Action::FOOD_TO_TRAY) return false;
    const TrayAreaComponent& tray = trayFor(tap);
    auto all = tray.ingredients;
    all.push_back(toText(tap.component->currentOutput()));
    return std::ranges::any_of(board_.findAllComponentsByType(Type::COOK), [&](const BasicAreaComponent* place) {
        const auto& cooker = static_cast<const CookAreaComponent&>(*place);
        const MapCookContent& content = *cooker.cookContent;
        if (!content.cooking || content.getAutoGatherCount() <= 0 || !cooker.row().autoGatherCanCombine) return false;
        // Say the tray holds a bun, the tap adds sauce and a patty is about to drop: if all three
        // make a dish that is not among the wishes, the tap is refused. An output of 0 is no
        // objection, as the patty would then not join.
        const int drop = content.getOutputByPhase(0), dish = menu_.getCombineOutput(all, drop);
        return dish > 0 && std::ranges::count(wishes, dish, &Wish::dish) == 0 &&
               board_.getCombineTrayForFood(drop, cooker.getBindTrayAreas()) == &tray;
    });
}

/// The dish would be served from its cooker, were it not for the base on a tray, which takes it first.
bool TestCook::isDrawnBy(int base, int dish) const {
    return menu_.canServeCustomer(dish) && !fitsOnTray(dish) && menu_.getCombineOutput({toText(base)}, dish) > 0;
}

/// While a tray holds such a base, or soon will, nothing can be served past it: the order that uses it up comes alone.
std::vector<TestCook::Wish> TestCook::clearingTheWay(const std::vector<Wish>& wishes, const Stock& stock) const {
    for (const Portion& base : stock) {
        if (!fitsOnTray(base.food) ||
            std::ranges::none_of(menu_.foods.keys(), [&](int dish) { return isDrawnBy(base.food, dish); }))
            continue;
        std::optional<Wish> nearest;
        // Picks the wish that needs the least work among those this base can become. On a tie the
        // earlier one stays, which belongs to the less patient guest.
        for (const Wish& wish : wishes)
            if (leadsTo(base.food, wish.dish) &&
                (!nearest || planAnywhere(wish.dish, stock, 0).work < planAnywhere(nearest->dish, stock, 0).work))
                nearest = wish;
        // Uses `nearest` unchecked, so the test for it must come first in the condition below.
        // Once the order is nearly done, the other wishes may go on.
        const auto isOnItsWay = [&] { return planAnywhere(nearest->dish, stock, 0).work <= kLastSteps; };
        if (nearest && !isOnItsWay()) return {*nearest};
    }
    return wishes;
}

/// The tap starts such a base before there is anything that a guest wants on it.
bool TestCook::wouldBlock(const TriggerResult& tap, const std::vector<Wish>& wishes, const Stock& stock) const {
    if (tap.action != Action::START_COOK) return false;
    const int base = static_cast<const CookAreaComponent*>(tap.component)->cookContent->getOutputByPhase(0);
    if (std::ranges::none_of(menu_.foods.keys(), [&](int dish) { return isDrawnBy(base, dish); })) return false;
    const auto isWanted = [&](int dish) { return std::ranges::count(wishes, dish, &Wish::dish) > 0; };
    const auto usesItUp = [&](const Portion& p) { return isWanted(menu_.getCombineOutput({toText(base)}, p.food)); };
    // Two things allow the start: the base by itself is a wanted dish, or some portion in stock
    // makes a wanted dish with it.
    return !isWanted(menu_.getCombineOutput({toText(base)}, 0)) && std::ranges::none_of(stock, usesItUp);
}

/// The tap parks a dish, or begins one that can wait without being in the way: in a cooker that makes nothing else and
/// never burns it, or in a spare slot.
bool TestCook::worksAhead(const TriggerResult& tap) const {
    const BasicAreaComponent& giver = *tap.component;
    if (giver.type == Type::TRAY) return false;
    if (tap.action == Action::FOOD_TO_SPARE) return true;
    const CookAreaComponent* cooker = nullptr;
    if (tap.action == Action::START_COOK) cooker = static_cast<const CookAreaComponent*>(&giver);
    if (tap.action == Action::FOOD_TO_COOKER) cooker = board_.getCookerForInput(giver.currentOutput());
    if (!cooker || cooker->area->cookers().size() > 1) return false;
    const MapCookContent& content = *cooker->cookContent;
    const int dish = content.getOutputByPhase(0);
    // A cooker that drops its food by itself cannot keep the dish until somebody orders it.
    if (!menu_.canServeCustomer(dish) || content.getAutoGatherCount() > 0) return false;
    return content.phases.size() == 1 || board_.getSpareForFood(dish);
}

// Deciding

std::vector<TestCook::Wish> TestCook::orders() const {
    auto waiting = level_.customerMan->getWaitingCustomers();
    // The least patient guest comes first. Urgency falls by guest and not by dish: 1, 0.7, 0.49,
    // with all dishes of one guest sharing the same value. The plain weight stays 1.
    std::ranges::stable_sort(waiting, {}, [](const auto& customer) { return customer->_curPatience; });
    std::vector<Wish> wishes;
    float urgency = 1;
    for (const auto& customer : waiting) {
        for (const int dish : customer->_foodList) wishes.push_back({dish, 1, urgency});
        urgency *= 0.7f;
    }
    return wishes;
}

/// The staple for every tray that has nothing else to do. More of it would find no place, and burn.
void TestCook::addGuesses(std::vector<Wish>& wishes, const Stock& stock) const {
    // Orders take their portions and trays first. With three trays for the staple, one order that
    // fits on a tray leaves room for two; if a leftover on another such tray is of no use to
    // either, one guess remains. Room can fall below zero, and then nothing is added.
    Stock rest = stock;
    int room = trayCount(staple_);
    for (const Wish& wish : wishes) {
        rest = planAnywhere(wish.dish, rest, 0).rest;
        room -= fitsOnTray(wish.dish);
    }
    // Staples are planned before leftovers are counted, so a tray that already holds one, or a
    // stage of it, does not count as occupied.
    for (int i = 0; i < room; ++i) rest = planAnywhere(staple_, rest, 0).rest;
    for (const Portion& leftOver : rest)
        room -= leftOver.place->type == Type::TRAY && leftOver.place->isOutput(staple_);
    for (int i = 0; i < room; ++i) wishes.push_back({staple_, kGuessWeight, kGuessWeight});
}

std::vector<TestCook::Choice> TestCook::choices(const std::vector<Wish>& wishes, const Stock& stock) const {
    // Wishes draw on the stock in turn, so a single portion counts for the first wish only and the
    // next must have its own made.
    const auto workFor = [&](Stock rest) {
        std::pair<float, float> sum;
        for (const Wish& wish : wishes) {
            Plan plan = planAnywhere(wish.dish, rest, 0);
            sum.first += plan.work * wish.weight;
            sum.second += plan.work * wish.urgency;
            rest = std::move(plan.rest);
        }
        return sum;
    };
    // Where dropped food can fail the level, throwing is not even offered.
    const bool mayThrow = !level_.getLevelConfig()->hasLevelFailType(ELevelFailedType::Drop);
    const auto [work, urgentWork] = workFor(stock);
    std::vector<Choice> all;
    for (const MapSupplyArea* area : board_.areas) {
        const auto tap = Map::getWinner(area->areaComponents);
        if (!tap || tap->action == Action::NONE || (tap->action == Action::THROW_FOOD && !mayThrow)) continue;
        if (wouldSpill(*tap) || wouldSpoil(*tap, wishes) || wouldBlock(*tap, wishes, stock)) continue;
        // The gain of a tap is the work it takes off the wishes. Starting a cooker can bring a
        // dish from 3.5 down to 0.5: that is 3 in plain work, and 3 * 0.7 = 2.1 for the second
        // guest in line. The gain can be negative.
        const auto [left, urgentLeft] = workFor(stockAfter(*tap, stock));
        all.push_back({*tap, work - left, urgentWork - urgentLeft});
    }
    // The sort is stable, so taps of equal worth keep the order of the areas on the board.
    std::ranges::stable_sort(all, std::greater(), &Choice::worth);
    return all;
}

/// Where combos are the goal, ready dishes wait for each other as long as guests, clock and cookers allow.
bool TestCook::savesUpForCombo(const std::vector<Wish>& ordered, Stock stock) const {
    const ELevelPassType goal = level_.getLevelConfig()->passType();
    const CustomerMan& guests = *level_.customerMan;
    // Once a combo is running there is nothing to save up for: dishes are then served as they
    // come.
    if ((goal != ELevelPassType::Combo && goal != ELevelPassType::ComboCount) || guests.getComboStage() > 0)
        return false;
    if (guests.hasTimeLimit() && guests.getRemainTime() < kLastSeconds) return false;
    if (findAboutToBurn()) return false;
    for (const auto& guest : guests.getWaitingCustomers())
        if (guest->_curPatience < kLastPatience) return false;

    int ready = 0;
    for (const Wish& wish : ordered) {
        Plan plan = planAnywhere(wish.dish, stock, 0);
        // Ready means on a tray, shelf or spare slot, at 0 to 0.25; a dish still to be fetched
        // from its cooker costs 0.5 and does not count.
        ready += plan.work < workToFetch(Type::COOK);
        stock = std::move(plan.rest);
    }
    return ready < kComboDishes;
}

// An empty result means that waiting is better than any tap. `ordered` keeps all orders for
// serving, while `wishes` may be narrowed to one and filled up with guesses, and decides what is
// cooked.
std::optional<TestCook::Tap> TestCook::nextTap() const {
    const Stock stock = takeStock();
    const std::vector<Wish> ordered = orders();
    std::vector<Wish> wishes = clearingTheWay(ordered, stock);
    addGuesses(wishes, stock);
    const std::vector<Choice> all = choices(wishes, stock);
    const auto serves = [](const Choice& c) { return c.tap.action == Action::FOOD_TO_CUSTOMER; };
    // The choices are sorted, so the first that passes the test is also the one of greatest worth.
    const auto first = [&](const auto& test) {
        const auto found = std::ranges::find_if(all, test);
        return found == all.end() ? std::nullopt : std::optional(tapFor(found->tap));
    };

    if (const BasicAreaComponent* hot = findAboutToBurn()) {
        // Three attempts, from direct to roundabout: take the hot food away, lay out something it
        // can go on, or serve a dish from a tray so that the tray is free. If none is possible,
        // the normal order of decisions goes on.
        auto rescue =
            first([&](const Choice& c) { return c.tap.component == hot && c.tap.action != Action::THROW_FOOD; });
        if (!rescue) rescue = first([&](const Choice& c) { return makesRoomFor(hot->currentOutput(), c.tap, stock); });
        if (!rescue) rescue = first([&](const Choice& c) { return serves(c) && c.tap.component->type == Type::TRAY; });
        if (rescue) return rescue;
    }

    const bool savesUp = savesUpForCombo(ordered, stock);
    if (!savesUp)
        for (const Wish& wish : ordered)
            if (const auto tap =
                    first([&](const Choice& c) { return serves(c) && c.tap.component->currentOutput() == wish.dish; }))
                return tap;

    // Comes before cooking, because a dirty cooker or burnt food holds a place that the next steps
    // may need.
    if (const auto chore = first([&](const Choice& c) {
            return needsCleaning(*c.tap.component) || menu_.isFoodScorched(c.tap.component->currentOutput());
        }))
        return chore;
    // Serving is left out here, or a combo that is being saved up would be broken by the tap that
    // saves most work.
    if (const auto step = first([&](const Choice& c) { return !serves(c) && c.saved > kNothing; })) return step;
    if (const auto ahead = first([&](const Choice& c) { return worksAhead(c.tap); })) return ahead;

    // Nobody else can come and nothing else gets ready: the combo will not grow by waiting.
    const CustomerMan& guests = *level_.customerMan;
    if (savesUp && !isFoodOnItsWay() && guests.getCustomerWaitingCount() == guests.getTakeoutListCount())
        return first(serves);

    // Guests wait and nothing leads to their dishes: something is in the way, and goes where it costs least.
    if (ordered.empty() || savesUp || isFoodOnItsWay()) return std::nullopt;
    // The choices still run from greatest worth down, so the first one sets the wishes back least.
    // A throw can be among them only if the level allows it.
    return first([](const Choice& c) { return c.tap.component->type != Type::DISH; });
}
