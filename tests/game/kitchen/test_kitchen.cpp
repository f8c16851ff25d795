/*
 * Turns short texts into the config rows of a kitchen, runs the game's own level code on them and
 * reports the outcome as text. Naming a food or an area creates it, and its position in the list
 * becomes its id, so the lists may grow but must not be reordered. The row methods fill config_;
 * open() passes it to a NotingLevel and a Map, whose display makes NotingViews. From then on taps
 * and orders act on the running level, and the views note in told_ what they are asked to show.
 */
#include "tests/game/kitchen/test_kitchen.h"

#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/game.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map_display.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/fte_config.h"
#include "game/tutorials/level/fte_man.h"

using namespace zr;
using engine::toText;
using Type = AreaComponentType;

namespace {

// Food ids count up from here in the order in which foods are first named: the first is 1001, the
// second 1002.
constexpr int kFirstFood = 1001;

std::vector<std::string> words(const std::string& text) {
    std::vector<std::string> all = engine::split(text, " ");
    // Double or outer spaces would give empty words, which would shift the positions that
    // formula() relies on.
    std::erase(all, "");
    return all;
}

// The config keeps times as a list of texts, hence the conversion.
Phase phase(int id, double seconds, int formulaId) {
    return {.id = id, .time = {toText(seconds)}, .formulaId = formulaId};
}

/// A disc on the x axis that notes what it is told.
class NotingView : public AreaDisplay {
public:
    NotingView(TestKitchen& kitchen, int areaId) : kitchen_(kitchen), areaId_(areaId) {}

    // The place is looked up at each hit, so place() moves an area even after open(). A point
    // exactly on the rim still hits.
    bool isHit(engine::Vec3 point) const override {
        return (point - getCenterPosition()).length() <= kitchen_.placeOf(areaId_).radius;
    }
    engine::Vec3 getCenterPosition() const override { return {kitchen_.placeOf(areaId_).x, 0, 0}; }
    // Noted under the same word as playReceiveOutput(), so told("flight") lists both kinds in the
    // order they came.
    void playFoodMove(int, engine::Vec3) override { kitchen_.tell("flight", areaId_); }
    void playReceiveOutput(int, engine::Vec3) override { kitchen_.tell("flight", areaId_); }
    void playThrowSmoke(const std::string&) override { kitchen_.tell("smoke", areaId_); }
    void playUnlockAnim() override { kitchen_.tell("unlock", areaId_); }
    void onTrayCountDown(TrayAreaComponent&) override { kitchen_.tell("keep", areaId_); }
    void onShowAreaAnim(MapSupplyArea& area, float) override { kitchen_.tell("worker", area.areaId); }
    void onStopAreaAnim(MapSupplyArea& area) override { kitchen_.tell("worker stops", area.areaId); }

private:
    TestKitchen& kitchen_;
    int areaId_;
};

class NotingDisplay : public MapDisplay {
public:
    // Set by open() right after the display is created; it must be there before the first view is
    // made.
    TestKitchen* kitchen = nullptr;
    std::unique_ptr<AreaDisplay> createMapSupplyAreaView(MapSupplyArea& area) override {
        return std::make_unique<NotingView>(*kitchen, area.areaId);
    }
};

class NotingLevel : public GameFSM {
public:
    explicit NotingLevel(TestKitchen& kitchen) : kitchen_(kitchen) {}
    // Notes the hint with its area and then passes every event on, so the level behaves as it does
    // without the notes.
    void inputFTEEvent(FTEEventType type, const engine::Any& param1, const engine::Any& param2) override {
        if (type == FTEEventType::FoodIngredientsOrderError) kitchen_.tell("hint", param1.get<int>());
        GameFSM::inputFTEEvent(type, param1, param2);
    }

private:
    TestKitchen& kitchen_;
};

// Adds the display, with its base class, to the game's own classes, so that it can be put on an
// object.
void registerClasses(engine::Registry& r) {
    registerGame(r);
    r.add<NotingDisplay, MapDisplay>("NotingDisplay");
}

}

TestKitchen::TestKitchen() : game({.classes = registerClasses, .content = {CONTENT_FOLDER}}) {
    const auto world = ConfigMan::getInstance();
    world->loadIslandLevelConfigsByIslands(world->isLandList);
    storage().initFromJson();
    world->loadMapConfig("5");
    world->loadCustomerMapConfig("5");
    // Empties the list after loading, so no lesson can start and hold up the taps.
    FTEMan::getInstance()->_fteConfigList.clear();  // the lessons are about other kitchens
    config_ = world->getLevelGameConfig(toText(kLevel));
    // Works on a copy, so what a test changes through level() does not reach the loaded
    // LevelConfig.
    config_->levelConfig = std::make_shared<LevelConfig>(*config_->levelConfig);
    // Begins with blank configs, so a kitchen holds just the areas and foods that its test names.
    config_->mapConfig = std::make_shared<MapConfig>("5");
    config_->mapDataConfig = std::make_shared<MapDataConfig>();
    config_->menu = std::make_shared<MenuConfig>();
}

TestKitchen::~TestKitchen() {
    // A test may end without open(), and then there is no level to dispose of.
    if (fsm_) fsm_->dispose(true);
}

// The rows

FoodConfig& TestKitchen::food(const std::string& name) {
    auto& foods = config_->menu->foods;
    for (const auto& known : foods)
        if (known->name == name) return *known;
    // An unknown name adds a food, so a misspelt one is not reported but becomes a food of its
    // own.
    FoodConfig& added = *foods.emplace_back(std::make_shared<FoodConfig>());
    // The list has grown already, hence the - 1: the first food gets 1001 + 1 - 1 = 1001.
    added.id = toText(kFirstFood + int(foods.size()) - 1);
    added.mapId = level().mapId;
    added.name = name;
    return added;
}

// The reverse of the numbering in food(): 1003 is entry 2. An id outside the list makes at()
// throw.
std::string TestKitchen::nameOf(int foodId) const { return config_->menu->foods.at(size_t(foodId - kFirstFood))->name; }

std::vector<std::string> TestKitchen::ids(const std::string& foodNames) {
    std::vector<std::string> all;
    for (const std::string& name : words(foodNames)) all.push_back(food(name).id);
    return all;
}

void TestKitchen::dishes(const std::string& names) {
    // Marks foods as dishes. A food that is not known yet is created by this.
    for (const std::string& name : words(names)) food(name).type = "f";
}

FormulaConfig& TestKitchen::formula(const std::string& text) {
    const std::vector<std::string> parts = words(text);
    // The last word is the output and the one before it the sign, so a text needs at least these
    // two, as in "> soup".
    const std::string& sign = parts[parts.size() - 2];
    FormulaConfig& added = *config_->menu->formulas.emplace_back(std::make_shared<FormulaConfig>());
    added.id = toText(int(config_->menu->formulas.size()));
    added.mapId = level().mapId;
    added.output = id(parts.back());
    // "=" sets autoApply, ">" marks a cooking formula, and "~" leaves both off.
    added.autoApply = sign == "=";
    added.isCookFormula = sign == ">";
    // Ingredients stand at the even positions. "bun + patty = burger" has five words, so i takes 0
    // and 2; "> soup" has two, so the loop does not run.
    for (size_t i = 0; i + 2 < parts.size(); i += 2) {
        added.ingredients.push_back(food(parts[i]).id);
        added.priority.push_back(i == 0 ? "2" : "1");
    }
    return added;
}

// Gives the position in places_ plus 1, and adds the area if the name is new. Places lie at 100,
// 200, 300 and so on with radius 1, so they do not overlap until place() moves them.
int TestKitchen::areaId(const std::string& name) {
    const auto known = std::ranges::find(places_, name, &Place::name);
    if (known != places_.end()) return int(known - places_.begin()) + 1;
    places_.push_back({name, 100 * float(places_.size() + 1), 1});
    config_->mapConfig->supplyAreas.emplace_back(std::make_shared<MapSupplyConfig>())->areaId = int(places_.size());
    return int(places_.size());
}

std::vector<std::string> TestKitchen::areaIds(const std::string& areaNames) {
    std::vector<std::string> all;
    for (const std::string& name : words(areaNames)) all.push_back(toText(areaId(name)));
    return all;
}

// Every call appends a new row, even for an area that has one, so an area can get several
// components. The caller fills in the rest through the reference.
template <class Row>
Row& TestKitchen::add(const std::string& area, Type type) {
    const auto row = std::make_shared<Row>();
    row->type = type;
    row->areaId = areaId(area);
    config_->mapDataConfig->areaConfigs.push_back(row);
    return *row;
}

DishComponentConfig& TestKitchen::stack(const std::string& area, const std::string& foodName, int limit) {
    auto& row = add<DishComponentConfig>(area, Type::DISH);
    row.supplyMaterial = id(foodName);
    row.limit = limit;
    // The stack starts empty, whatever its limit.
    row.originalCount = 0;
    return row;
}

TrayComponentConfig& TestKitchen::tray(const std::string& area, const std::string& foodNames) {
    auto& row = add<TrayComponentConfig>(area, Type::TRAY);
    row.supplyMaterials = ids(foodNames);
    return row;
}

CookComponentConfig& TestKitchen::cooker(const std::string& area, const std::string& formulaText) {
    const FormulaConfig& made = formula(formulaText);
    auto& row = add<CookComponentConfig>(area, Type::COOK);
    // The food that goes in, as an id: batter for "batter > half". With no ingredient, as in ">
    // soup", the output stands in its place.
    row.supplyMaterial = made.ingredients.empty() ? made.output : std::stoi(made.ingredients[0]);
    row.gatherCount = "1";
    // A single phase, so the finished food stays as it is; burner() adds the phases that spoil it.
    row.phases = {phase(1, kCookSeconds, std::stoi(made.id))};
    return row;
}

CookComponentConfig& TestKitchen::burner(const std::string& area, const std::string& formulaText) {
    auto& row = cooker(area, formulaText);
    food("char").type = "d";
    // Takes the output as the ingredient of a new formula: "half > pancake" also adds "pancake >
    // char". That one is then the last in the list, not the formula of the text.
    row.phases.push_back(phase(2, kBurnSeconds, std::stoi(formula(words(formulaText).back() + " > char").id)));
    // A last phase of 9999 s without a formula, so the char stays where it is.
    row.phases.push_back(phase(3, 9999, -1));
    return row;
}

void TestKitchen::cleaner(const std::string& area, int uses) {
    auto& row = add<CookComponentConfig>(area, Type::COOK);
    row.cookType = int(CookSubType::CLEAN);
    row.cookTypeParam = toText(uses);
    // One phase of the usual length whose formula is 0, as cleaning yields no food.
    row.phases = {phase(1, kCookSeconds, 0)};
}

void TestKitchen::spare(const std::string& area, const std::string& foodNames) {
    add<SpareComponentConfig>(area, Type::SPARE).supplyMaterials = ids(foodNames);
}

void TestKitchen::worker(const std::string& area, const std::string& areaNames) {
    add<AnimComponentConfig>(area, Type::ANIM).supplyAreaIds = areaIds(areaNames);
}

RegionUnlockConfig& TestKitchen::unlockRule(const std::string& area) {
    // Puts a blank rule in place of any earlier one for the area, so set all its fields through
    // one call.
    return *config_->mapDataConfig->regionUnlockConfigs.set(areaId(area), std::make_shared<RegionUnlockConfig>());
}

void TestKitchen::upgrade(const std::string& area, int upgradeLevel) {
    const auto item = std::make_shared<UpgradeConfigBundle>();
    item->id = areaId(area);
    // Offers the steps 0, 1 and 2; upgradeLevel says which of them the player has, and reaches the
    // level when open() passes upgrades_ on.
    for (int step = 0; step < 3; ++step)
        item->upgradeConfigList.push_back(std::make_shared<UpgradeConfig>(
            UpgradeConfig{.id = item->id, .level = step, .type = UpgradeType::COOK, .areaIds = areaIds(area)}));
    config_->mapDataConfig->upgradeConfigs.set(item->id, item);
    upgrades_.set(toText(item->id), toText(upgradeLevel));
}

void TestKitchen::place(const std::string& area, float x, float radius) {
    const int known = areaId(area);
    // Overwrites position and radius but keeps the index, and with it the area's id.
    places_[size_t(known - 1)] = {area, x, radius};
}

// Play

void TestKitchen::open() {
    const ObjectRef object = engine::create("Map");
    // The kitchen is set before the other open() starts the level, because the display passes it
    // to every view.
    object->add<NotingDisplay>()->kitchen = this;
    open(object);
}

void TestKitchen::open(const ObjectRef& object) {
    // The rows are handed over here, so name foods and formulas before this call.
    config_->mapDataConfig->foodConfigs = config_->menu->foods;
    config_->mapDataConfig->formulaConfigs = config_->menu->formulas;
    board_ = object->add<Map>();
    for (int i = 0; i < 2; ++i) board_->_customerOutRefList.push_back(engine::create("Exit"));
    // Four spots let four guests wait at the same time.
    for (int i = 0; i < 4; ++i) board_->_customerRefList.push_back(engine::create("Spot"));
    Timer::getInstance()->addUpdateHandler(this);
    Timer::getInstance()->start();
    fsm_ = std::make_unique<NotingLevel>(*this);
    fsm_->start(config_, upgrades_, board_);
    // Stops guests from coming by themselves, so those who wait are the ones that order() has
    // sent.
    fsm_->customerMan->pauseQueue();
    game.advance(0.1);
}

void TestKitchen::restart() {
    Timer::getInstance()->start();
    fsm_->restart();
    // Repeated after the restart, so that a restarted kitchen also waits for order().
    fsm_->customerMan->pauseQueue();
    game.advance(0.1);
}

// Touches the centre of the area. Where discs overlap, the map picks among all that are hit, and
// another area may act.
void TestKitchen::tap(const std::string& area) { map().onTouchBegan({placeOf(areaId(area)).x, 0, 0}, true); }

Customer& TestKitchen::order(const std::string& foodName) {
    CustomerMan& customers = *fsm_->customerMan;
    const auto wishes = std::make_shared<CustomerConfig>();
    wishes->_timeLineConfig.foods = {id(foodName)};
    const std::vector<float> speeds(4, 5);
    // Needs a free spot, so no more than four guests may be waiting.
    const ObjectRef spot = customers.getFreeTakoutPositionFromLeftToRight();
    Customer& guest = customers.produceCustomer(wishes, {}, {speeds, speeds, 5});
    guest.startImmediate(spot);
    // Returned so that a test can change the guest, for example take away patience.
    return guest;
}

void TestKitchen::useBoost(BoostType boost) {
    BoostsMan::getInstance()->addBoost(boost, 1);
    BoostsMan::getInstance()->setBoostInUse(boost, true);
    // Before open() there is no map to tell, and marking the boost as in use is enough; a running
    // level has to be told.
    if (fsm_) map().onInGameUseBoosts({boost});
}

void TestKitchen::play(const std::string& script) {
    for (const std::string& word : words(script)) {
        // A word that reads as a number is a time in seconds, so an area cannot have a number as
        // its name.
        if (const auto seconds = engine::tryParseDouble(word)) {
            game.advance(*seconds);
        } else if (word.starts_with('?')) {
            order(word.substr(1));
        } else {
            const std::vector<std::string> parts = engine::split(word, "*");
            // "pot*3" taps three times with no time between, which counts as quick taps. Separate
            // words are 0.5 s apart, too slow to throw food away.
            for (int taps = parts.size() > 1 ? std::stoi(parts[1]) : 1; taps > 0; --taps) tap(parts[0]);
            game.advance(0.5);
        }
    }
}

std::string TestKitchen::state() {
    std::vector<std::string> parts;
    for (const MapSupplyArea* area : map().areas)
        for (const BasicAreaComponent* component : area->areaComponents) {
            const std::string label = placeOf(area->areaId).name + ":";
            // Stacks are told by their count and left out when empty. They are tested first, so
            // they do not show up under the name of their food.
            if (const auto* stack = dynamic_cast<const DishAreaComponent*>(component)) {
                if (stack->count > 0) parts.push_back(label + toText(stack->count));
            } else if (component->currentOutput() > 0) {
                parts.push_back(label + nameOf(component->currentOutput()));
            } else if (!component->isIdle()) {
                // At work with nothing to show yet, such as a pan before its patty is done.
                parts.push_back(label + "busy");
            }
        }
    // Guests follow after the areas, with one entry for each dish still wanted; a guest with two
    // wishes gives two.
    for (const auto& guest : fsm_->customerMan->getWaitingCustomers())
        for (const int wanted : guest->_foodList) parts.push_back("guests:" + nameOf(wanted));
    return engine::joinTexts(parts, " ");
}

void TestKitchen::tell(const std::string& kind, int areaId) { told_[kind].push_back(placeOf(areaId).name); }

std::string TestKitchen::told(const std::string& kind) {
    // Hands out the notes and empties the list, so the next call tells only what came since. A
    // kind that was not noted gives an empty text.
    return engine::joinTexts(std::exchange(told_[kind], {}), " ");
}
