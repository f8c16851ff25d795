/*
 * Checks on small made-up kitchens what a tap on the map does and when AutoServeMan serves by
 * itself. Each test names its areas, foods and formulas on a TestKitchen, calls open(), taps areas
 * by name and compares the text of state() or told(). The areas are discs on a line, so tests
 * about overlap or distance move them with place(). Rows must stand before open(), which hands
 * them to the level; place(), orders and boosts work afterwards too.
 */
#include "game/config/level_config.h"
#include "game/kitchen/board/auto_serve_man.h"
#include "game/level/customers/customer.h"
#include "game/level/states/level_data_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/level/fte_man.h"
#include "tests/game/kitchen/test_kitchen.h"

using namespace zr;
using Action = AreaComponentAction;

namespace {
// A bun goes from its bin to the plate, and the pan starts without an ingredient, as "> patty"
// names none. Call it before open().
void addPlate(TestKitchen& k) {
    k.bin("bun");
    k.tray("plate", "bun burger");
    k.cooker("pan", "> patty");
    k.formula("bun + patty = burger");
    k.dishes("burger");
}
}

TEST(Map, ThrowsAwayOnlyOnQuickTapsOnOneArea) {
    TestKitchen k;
    addPlate(k);
    k.open();
    // Puts a bun on the plate of a restarted level and tells whether the taps, each after a pause
    // of gap seconds, have left the kitchen empty. play() itself waits 0.5 s after the bun.
    const auto isThrownBy = [&](std::initializer_list<const char*> taps, double gap) {
        k.restart();
        k.play("bun");
        for (const char* area : taps) {
            k.game.step(gap);
            k.tap(area);
        }
        return k.state().empty();
    };
    EXPECT_FALSE(isThrownBy({"plate"}, 0.1));
    // The limit between two taps is 0.4 s: 0.399 still counts as quick, while three taps 0.4001
    // apart do not add up.
    EXPECT_TRUE(isThrownBy({"plate", "plate"}, 0.399));
    EXPECT_FALSE(isThrownBy({"plate", "plate", "plate"}, 0.4001));
    EXPECT_FALSE(isThrownBy({"plate", "bun", "plate"}, 0.1));
    // A name without a row gets a place of its own on the axis, clear of the other discs, so this
    // tap hits no area and still breaks the pair.
    EXPECT_FALSE(isThrownBy({"plate", "the floor", "plate"}, 0.1));

    PlayerPrefsEx::SetString("TribleClickMode", "1");
    EXPECT_FALSE(isThrownBy({"plate", "plate"}, 0.1));
    EXPECT_TRUE(isThrownBy({"plate", "plate", "plate"}, 0.1));

    k.play("bun");
    // tap() passes true here. With false a single touch throws the bun away, even while the
    // setting above asks for three.
    k.map().onTouchBegan(k.area("plate").view().getCenterPosition(), false);
    EXPECT_EQ(k.state(), "") << "a lesson's tap is enough";
}

TEST(Map, PrefersTheBetterActionThenTheNearerArea) {
    TestKitchen k;
    addPlate(k);
    // The discs overlap: a tap on the bun lands at 50, only 4 from the centre of the pan, whose
    // radius is 5. Both areas are therefore candidates for it.
    k.place("bun", 50, 5);
    k.place("pan", 54, 5);
    // With a radius of 4 all three pots cover the origin, the point that getWinner() is asked
    // about below.
    for (const auto& [pot, x] : {std::pair{"far", 3.f}, {"middle", 2.4f}, {"near", 1.8f}}) {
        k.cooker(pot, "> soup");
        k.place(pot, x, 4);
    }
    k.open();
    k.play("bun");
    EXPECT_EQ(k.state(), "pan:busy") << "starting goes before a move to a tray";
    k.play("bun");
    EXPECT_EQ(k.state(), "plate:bun pan:busy") << "any action goes before none";

    const auto winner = [&] { return k.map().getWinner(engine::Vec3())->component->area; };
    // The near pot is 3 - 1.8 = 1.2 closer than the far one, which is enough to win.
    EXPECT_EQ(winner(), &k.area("near"));
    // Now the lead is 3 - 2.1 = 0.9, so the far pot, which was added first, stays ahead.
    k.place("near", 2.1f, 4);
    EXPECT_EQ(winner(), &k.area("far")) << "nearer by less than 1 is as near";
}

TEST(Map, LetsTutorialsAndRobotsNarrowTheChoice) {
    TestKitchen k;
    addPlate(k);
    k.open();
    k.map().setSpecifiedAreas(nullptr, AreaList{&k.area("bun")});
    k.play("pan pan");
    EXPECT_EQ(k.state(), "");
    k.play("bun pan");
    EXPECT_EQ(k.state(), "plate:bun pan:busy") << "the first hit lifts the restriction";

    const ComponentList& plate = k.area("plate").areaComponents;
    // The list holds actions that are not to be taken. Without throwing there is nothing to do
    // with the plate; without the list the bun is thrown at once, with no double tap.
    EXPECT_FALSE(k.map().triggerAreaComponents(plate, {Action::THROW_FOOD}));
    EXPECT_EQ(k.map().triggerAreaComponents(plate)->action, Action::THROW_FOOD);
    EXPECT_EQ(k.state(), "pan:busy");

    // An argument of {} sets no limit, whereas an empty AreaList lets no area through.
    EXPECT_TRUE(k.map().findComponentByType(AreaComponentType::TRAY, {}, {}));
    EXPECT_TRUE(k.map().findAllComponentsByType(AreaComponentType::TRAY, AreaList()).empty());
    // NONE stands for any type here: the bin that gives buns and the plate that takes them are
    // both found.
    EXPECT_EQ(k.map().findAllAreasByFoodId(k.id("bun"), AreaComponentType::NONE).size(), 2u);

    k.fsm().levelDataMan->calculate();
    k.tap("bun");
    EXPECT_EQ(k.state(), "pan:busy") << "the level is over";
}

TEST(Map, HintsAtTheOrderOfIngredientsAtMostEveryFiveSeconds) {
    TestKitchen k;
    addPlate(k);
    k.cooker("pot", "> soup");
    k.open();
    k.play("pan pot pan 2 pot");
    EXPECT_EQ(k.told("hint"), "") << "not done yet; of no use on a tray";
    // The second tap comes 0.5 + 4 = 4.5 s after the first and gives no new hint. The tap after
    // the next 0.5 + 0.1 s comes at 5.1 s and does.
    k.play("pan 4 pan");
    EXPECT_EQ(k.told("hint"), "pan");
    k.play("0.1 pan");
    EXPECT_EQ(k.told("hint"), "pan");
}

TEST(Map, CelebratesANewAreaOnce) {
    const auto celebrated = [](const std::string& levelId) {
        TestKitchen k;
        k.level().levelId = levelId;
        addPlate(k);
        k.bin("lettuce");
        // Each area is new for its own reason: the lettuce by its food, the pan by an upgrade, the
        // oven by a rule that starts at this level.
        k.food("lettuce").level = {levelId};
        k.unlockRule("pan").level = {"1"};
        k.upgrade("pan", 1);
        k.cooker("oven", "> bread");
        k.unlockRule("oven").levelRange = {levelId, "999999"};
        k.open();
        k.map().checkUnlockAnim();
        // The second call must add nothing to the list.
        k.map().checkUnlockAnim();
        return k.told("unlock");
    };
    EXPECT_EQ(celebrated("5021"), "pan lettuce oven");
    EXPECT_EQ(celebrated("5011"), "pan") << "in a map's first level all foods are new";
}

TEST(Map, CelebratesASecondPanInTheLevelThatOpensIt) {
    TestKitchen k;
    addPlate(k);
    k.food("patty").level = {"5011"};
    k.cooker("second pan", "> patty");
    k.unlockRule("second pan").levelRange = {"5021", "999999"};
    for (const auto& [levelId, celebrated] : {std::pair{"5011", ""}, {"5021", "second pan"}}) {
        k.level().levelId = levelId;
        k.open();
        k.map().checkUnlockAnim();
        EXPECT_EQ(k.told("unlock"), celebrated) << levelId;
    }
}

TEST(AutoServeMan, ServesTheLeastPatientFirstWithPausesBetween) {
    TestKitchen k;
    k.bin("tea");
    k.bin("cake");
    k.dishes("tea cake");
    k.open();
    k.order("tea");
    // The cake is ordered last but has 5 less patience left, so it has to go first.
    k.order("cake")._curPatience -= 5;
    k.play("1");
    EXPECT_EQ(k.state(), "guests:tea guests:cake") << "without the boost";
    k.useBoost(BoostType::AUTO_SERVE);
    k.game.step();
    EXPECT_EQ(k.state(), "guests:tea");
    k.game.step(0.399);
    EXPECT_EQ(k.state(), "guests:tea");
    // Together 0.401 s after the first dish, just past the pause of 0.4 s.
    k.game.step(0.002);
    EXPECT_EQ(k.state(), "");
}

TEST(AutoServeMan, WaitsForATutorialEvenWhenThatAllowsServing) {
    TestKitchen k;
    k.bin("tea");
    k.dishes("tea");
    k.useBoost(BoostType::AUTO_SERVE);
    k.open();
    // A reference to the manager's own field: setting a config puts a lesson in progress, and
    // nullptr below ends it.
    auto& tutorial = FTEMan::getInstance()->_doingConfig;
    tutorial = std::make_shared<FTEConfig>();
    tutorial->canAutoServe = 1;
    k.play("?tea 1");
    EXPECT_EQ(k.state(), "guests:tea");
    tutorial = nullptr;
    k.game.step();
    EXPECT_EQ(k.state(), "");
}

TEST(AutoServeMan, LeavesFreshFoodAndBetterMovesToThePlayer) {
    TestKitchen k;
    k.cooker("pot", "> soup");
    k.tray("bowl", "soup");
    k.dishes("soup");
    k.useBoost(BoostType::AUTO_SERVE);
    k.open();
    k.play("?soup pot 4");
    EXPECT_EQ(k.state(), "pot:soup guests:soup") << "a tap would put it into the bowl";
    k.tap("pot");
    // The pause runs from the moment the soup lands in the bowl: at 0.399 s it is still there, at
    // 0.401 s it is served.
    k.game.step(0.399);
    EXPECT_EQ(k.state(), "bowl:soup guests:soup");
    k.game.step(0.002);
    EXPECT_EQ(k.state(), "");
}
