/*
 * Plays short scripts of taps and waits in a small kitchen and compares the text of its state with
 * what the rules of cooking, cleaning, stacking and trays should leave. A test first declares
 * bins, cookers, stacks, trays and formulas, and opens the kitchen only then. In a script a number
 * lets time pass, a name taps that area or food, name*2 taps it twice, and ?food brings a guest
 * who wants it. Many tests pass a table to one shared runner; the others open the kitchen
 * themselves to look in between at a component, the map or the guest counters.
 */
#include "game/config/level_config.h"
#include "game/kitchen/areas/cook_stir_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/level/customers/customer_man.h"
#include "tests/game/kitchen/test_kitchen.h"

using namespace zr;

namespace {

/// Each script begins in the freshly restarted kitchen, which so shows that a restart leaves nothing behind.
struct Script {
    // The state is compared as a whole, so an area missing from it is expected to hold nothing.
    const char *what, *taps, *state;
};
// Opens the kitchen itself, so everything must be declared before the call. A mismatch does not
// stop the table: the next script still runs, and the message names the one that failed.
void expectScripts(TestKitchen& k, std::initializer_list<Script> scripts) {
    k.open();
    for (const Script& script : scripts) {
        k.play(script.taps);
        EXPECT_EQ(k.state(), script.state) << script.what << ": " << script.taps;
        k.restart();
    }
}

void addGrill(TestKitchen& k) {
    k.bin("raw");
    k.burner("pan", "raw > steak");
    k.dishes("steak");
}

}

TEST(CookAreaComponent, CooksBurnsAndIsEmptied) {
    TestKitchen k;
    addGrill(k);
    // The pot has no input, so a tap on it starts the cooking. It is no burner: soup is still soup
    // after 30.
    k.cooker("pot", "> soup").throwable = true;
    // The times bracket each change: the steak is done between 1.4 and 1.6 and chars between 6.4
    // and 6.6, five seconds later. A different cooking or burning time breaks these rows first.
    expectScripts(k, {{"cooking", "raw 1.4", "pan:busy"},
                      {"done", "raw 1.6", "pan:steak"},
                      {"not burnt yet", "raw 6.4", "pan:steak"},
                      {"burnt", "raw 6.6", "pan:char"},
                      {"served from the pan", "raw 2 ?steak pan", ""},
                      {"not while it cooks", "?steak raw pan", "pan:busy guests:steak"},
                      {"good food is kept", "raw 2 pan*2", "pan:steak"},
                      {"burnt food is thrown away", "raw 7 ?steak pan*2", "guests:steak"},
                      {"without input a tap starts it, and one phase never burns", "pot 30", "pot:soup"},
                      {"throwable", "pot 2 pot*2", ""}});
    // The notes are gathered across the restarts. The pot cannot burn, so they belong to throwing
    // away: once the char from the pan, once the soup.
    EXPECT_EQ(k.told("smoke"), "pan pot");
}

TEST(CookAreaComponent, GoesOnWithTheFoodOfAnotherCookerOfItsArea) {
    TestKitchen k;
    k.bin("batter");
    k.bin("dough");
    k.bin("cheese");
    // Two cookers declared under one name share an area, and recook leaves the first one's output
    // there as the input of the second: batter, half, pancake.
    k.cooker("griddle", "batter > half").recook = 1;
    k.burner("griddle", "half > pancake");
    k.cooker("oven", "dough > puffed").recook = 1;
    // With autoStart the second cooker goes on without a tap. The griddle lacks it and holds its
    // half until it is flipped.
    k.burner("oven", "puffed > calzone").autoStart = true;
    k.cooker("skillet", "> egg").recook = 1;
    // The second cooker of the skillet takes only cheesy, so an egg waits until cheese is added.
    // Cheese tapped before the egg is done is not remembered, which leaves a plain egg in the last
    // row.
    k.formula("egg + cheese = cheesy");
    k.burner("skillet", "cheesy > omelette").autoStart = true;
    expectScripts(k, {{"waits for the flip", "batter 20", "griddle:half"},
                      {"takes nothing meanwhile", "batter 2 batter", "griddle:half"},
                      {"flipped by a tap", "batter 2 griddle 2", "griddle:pancake"},
                      {"goes on by itself", "dough 4", "oven:calzone"},
                      {"goes on with an ingredient", "skillet 2 cheese 2", "skillet:omelette"},
                      {"which cannot come earlier", "cheese skillet cheese 4", "skillet:egg"}});
}

TEST(CookAreaComponent, HandsItsFoodToASecondCookerAndItsPortionsToSpareSlots) {
    TestKitchen k;
    // It starts when the kitchen opens and again whenever its noodles leave, so the scripts begin
    // with a wait and most end with new noodles in it.
    k.cooker("boiler", "> noodles").autoStart = true;
    // One batch is three portions. With two free slots the third is given up and the wok is free
    // again; with none the batch stays in the wok. If a guest takes from it, no slot is filled
    // from the rest.
    k.burner("wok", "noodles > fried").gatherCount = "3";
    // Two slots of one area. The state lists the area once for each filled slot, so the rows can
    // tell one emptied slot from two.
    k.spare("drawer", "fried");
    k.spare("drawer", "fried");
    k.dishes("fried");
    expectScripts(k, {{"a machine starts by itself", "2.1", "boiler:noodles"},
                      {"one tap moves it, and it starts again", "2.1 boiler", "boiler:busy wok:busy"},
                      {"as many as fit", "2.1 boiler 2 wok", "boiler:noodles drawer:fried drawer:fried"},
                      {"a guest goes first", "2.1 boiler 2 ?fried wok", "boiler:noodles"},
                      {"one slot serves", "2.1 boiler 2 wok ?fried drawer", "boiler:noodles drawer:fried"},
                      {"one slot is emptied", "2.1 boiler 2 wok drawer*2", "boiler:noodles drawer:fried"},
                      {"without a free slot it stays", "2.1 boiler 2 wok boiler 2 wok",
                       "boiler:noodles wok:fried drawer:fried drawer:fried"}});
}

TEST(CookAreaComponent, FillsSeveralAtOnceWhileAWorkerAttends) {
    TestKitchen k;
    k.bin("wrap");
    // One tap on the wrap fills up to two free cookers in the order of their declaration, so the
    // right one stays empty at first.
    k.food("wrap").maxCookCount = 2;
    for (const char* steamer : {"left", "middle", "right"}) k.cooker(steamer, "wrap > dumpling");
    k.worker("cook", "middle right");
    k.open();
    k.play("wrap");
    EXPECT_EQ(k.state(), "left:busy middle:busy");
    EXPECT_EQ(k.told("flight"), "left middle");
    EXPECT_EQ(k.told("worker"), "middle");

    // The boost finishes the two that are running, and the next wrap is done in the right one at
    // once: the script that follows contains no wait.
    k.useBoost(BoostType::INSTANT_COOK);
    k.play("wrap");
    EXPECT_EQ(k.state(), "left:dumpling middle:dumpling right:dumpling");
    EXPECT_EQ(k.told("worker stops"), "middle");
    // Reading the notes empties them, so the earlier walk to the middle one does not show up here
    // again.
    EXPECT_EQ(k.told("worker"), "") << "there is no time to walk there";
}

TEST(CookAreaComponent, GathersIntoStacksThenOntoTrays) {
    TestKitchen k;
    // The toast leaves by itself when it is done. Of three portions one fills the stack, which
    // holds one, and two go to the trays a and b. Of the next three only one finds an empty tray,
    // and the rest are lost.
    k.cooker("toaster", "> toast").autoGatherCount = "3";
    k.stack("rack", "toast", 1);
    for (const char* plate : {"a", "b", "c"}) k.tray(plate, "toast egg_toast");
    k.formula("toast + egg = egg_toast");
    auto& poacher = k.cooker("poacher", "> egg");
    poacher.autoGatherCount = "1";
    // This lets the egg go onto a tray that already holds toast. The toaster lacks it and looks
    // for empty trays only. No tray accepts an egg alone, so without toast it is lost.
    poacher.autoGatherCanCombine = true;
    expectScripts(k, {{"one place on the stack", "toaster 2.1", "rack:1 a:toast b:toast"},
                      {"only onto empty trays", "toaster 2.1 toaster 2.1", "rack:1 a:toast b:toast c:toast"},
                      {"joins what lies there", "toaster 2.1 poacher 2", "rack:1 a:egg_toast b:toast"},
                      {"is lost without a place", "poacher 2", ""}});
}

TEST(CookCleanComponent, IsOfferedAtTheLimitAndFreesItsAreaAgain) {
    TestKitchen k;
    k.cleaner("urn", 2);
    k.cooker("urn", "> coffee").throwable = true;
    k.cleaner("tap", 1);
    auto& machine = k.cooker("tap", "> soda");
    machine.autoStart = machine.throwable = true;
    k.open();
    const auto& cleaner = k.cookerOf("urn");
    // The second round shows that a rinse sets the count back: again two cups are brewed before
    // the cleaner takes the tap.
    for (int round = 0; round < 2; ++round) {
        k.play("urn 2 urn*2 urn 2");
        EXPECT_EQ(k.state(), "urn:coffee tap:soda");
        // Two cups are brewed, but the second still stands in the urn, and cleaning is not due
        // before it is gone.
        EXPECT_FALSE(cleaner.needClean());
        k.play("urn*2 urn");
        EXPECT_FALSE(cleaner.isIdle()) << "the tap after the second cup rinses";
        k.play("urn 1.1");
        EXPECT_EQ(k.state(), "tap:soda") << "nothing was brewed meanwhile, and the run is over";
    }

    k.play("tap*2 1 tap 0.1");  // the rinsing begins while the next soda runs
    // The cleaner was declared first, so index 1 is the soda machine. It is emptied while the
    // rinse holds the area. The wait of 4 covers the rest of the rinse and a whole new soda.
    k.area("tap").cookers()[1]->takeOutput(true);
    k.play("4");
    EXPECT_EQ(k.state(), "tap:soda") << "a machine that was emptied during the run starts after it";
}

TEST(CookStirComponent, OffersOnlyStirringAfterTheDonePhase) {
    TestKitchen k;
    k.burner("pot", "> porridge").cookType = int(CookSubType::STIR);
    k.open();
    // After 7 a plain burner has charred its food. This one is past its done phase too, yet it
    // counts as not scorched, and the double tap does not throw the porridge away.
    k.play("pot 7 pot*2");
    EXPECT_EQ(k.cookerOf("pot").getValidActions(), ActionList{AreaComponentAction::STIR});
    EXPECT_FALSE(k.cookerOf("pot").isFoodScorch());
    // Phase 0 is the cooking. Phase 1 follows it and takes what phase 0 made.
    EXPECT_EQ(k.cookerOf("pot").cookContent->getPhaseInputs(1), k.ids("porridge"));
}

TEST(DishAreaComponent, IsRefilledByItsMachineOnceItIsEmpty) {
    TestKitchen k;
    auto& machine = k.cooker("machine", "> cola");
    machine.autoStart = true;
    machine.autoGatherCount = "3";
    // The bound shelf decides when the machine runs: it starts only while the shelf is empty, so
    // taking one of two colas starts nothing and taking the second starts it at once.
    machine.bindDishAreas = k.areaIds("shelf");
    // The shelf holds two of the three portions, and the only tray takes lemon, so one cola has no
    // place.
    k.stack("shelf", "cola", 2);
    k.tray("plate", "lemon");
    k.dishes("cola");
    // The second row depends on the first: the restart cuts off colas in flight, and they must not
    // land in the next run.
    expectScripts(k, {{"in flight", "2.2", ""},
                      {"nothing arrives from the run before", "1", "machine:busy"},
                      {"arrived", "2.6", "shelf:2"},
                      {"nobody wants it", "3 shelf*2", "shelf:2"},
                      {"not empty yet", "3 ?cola shelf 3", "shelf:1"},
                      {"empty", "3 ?cola ?cola shelf shelf", "machine:busy"},
                      {"full again", "3 ?cola ?cola shelf shelf 2.2", "shelf:2"}});
}

TEST(DishAreaComponent, KeepsABatchForItsTimeAndTakesASecondOutput) {
    TestKitchen k;
    auto& pot = k.cooker("pot", "> soup");
    // Means the formula declared last, so this must come before another one is declared.
    k.lastFormula().output2 = k.id("chicken");
    pot.foodToDishOnly = true;
    // The list is indexed by the upgrade level. Level 1, set below, picks 3, hence dish:3 after
    // pouring.
    pot.gatherCount = "[2,3,4]";
    pot.bindDishAreas = k.areaIds("tureen dish");
    k.upgrade("pot", 1);
    // With -1 the stack never runs down: two ladles leave it at 1, while one chicken takes the
    // dish from 3 to 2. A new batch waits in the pot as long as the old one is there.
    auto& tureen = k.stack("tureen", "soup", -1);
    tureen.duration = 10;
    tureen.status = "disable_fly_anim";
    k.stack("dish", "chicken", 4);
    k.tray("bowl", "soup hen_soup");
    k.formula("soup + chicken = hen_soup");
    expectScripts(k, {{"waits to be poured", "pot 9", "pot:soup"},
                      {"poured", "pot 2 pot 0.1", "tureen:1 dish:3"},
                      {"any number of ladles", "pot 2 pot tureen bowl*2 tureen dish", "tureen:1 dish:2 bowl:hen_soup"},
                      {"one batch at a time", "pot 2 pot pot 2 pot", "pot:soup tureen:1 dish:3"},
                      {"gone", "pot 2 pot 9.6 tureen", "dish:3"}});

    k.play("pot 2 pot");
    // 20 is twice the time the tureen keeps its soup, so the soup is only still there because a
    // paused map does not count it.
    k.map().pause();
    k.play("20");
    EXPECT_EQ(k.state(), "tureen:1 dish:3");
}

TEST(TrayAreaComponent, CombinesChangesByHandAndFeedsACooker) {
    TestKitchen k;
    for (const char* food : {"dough", "oil"}) k.bin(food);
    k.tray("board", "dough base oiled").noThrow = 1;
    // The ~ marks a change made by a tap on the tray, the + one made by adding a food. Oil joins
    // only the rolled base, so oil tapped earlier is refused.
    k.formula("dough ~ base");
    k.formula("base + oil = oiled");
    k.burner("oven", "oiled > bread").gatherCount = "2";
    k.tray("a", "bread");
    k.tray("b", "bread");
    // The only spare slot. Nobody wants the bread of a, so a tap moves it here; b then finds the
    // slot taken, and its two taps throw the bread away.
    k.spare("basket", "bread");
    k.dishes("bread");
    expectScripts(k, {{"oil needs the rolled dough", "oil dough oil", "board:dough"},
                      {"one tap rolls it", "dough board", "board:base"},
                      {"never thrown away", "dough board board*2", "board:base"},
                      {"into the oven", "dough board oil board", "oven:busy"},
                      {"two portions", "dough board oil board 2 oven", "a:bread b:bread"},
                      {"a tray goes before a guest", "dough board oil board 2 ?bread oven b", "a:bread"},
                      {"put aside, thrown away", "dough board oil board 2 oven a b*2", "basket:bread"}});
}

TEST(TrayAreaComponent, SendsAMixToItsCookerAndServesOneFoodAsAnother) {
    TestKitchen k;
    k.bin("mango").combineFirst = 1;
    k.bin("cherry").combineFirst = 1;
    // Without a priority the mix accepts its fruits in either order.
    k.formula("mango + cherry = mix").priority.clear();
    auto& jug = k.tray("jug", "mango cherry mix");
    // The finished mix leaves for the bound blender without a tap. While the blender works the jug
    // takes nothing, so the next mango lands in jug2.
    jug.autoToCook = 1;
    jug.bindCookAreas = k.areaIds("blender");
    k.cooker("blender", "mix > orange").throwable = true;
    k.tray("jug2", "mango cherry mix");
    k.bin("ice");
    // Ice alone turns into snow and is served as snow, but it still counts as ice when orange
    // arrives, which makes a cone.
    k.tray("cup", "ice snow cone").combineOneMaterial = k.food("ice").id;
    k.formula("ice = snow");
    k.formula("ice + orange = cone");
    k.dishes("snow cone");
    expectScripts(k, {{"in either order, straight on", "cherry mango", "blender:busy"},
                      {"shut while its cooker works", "mango cherry mango", "blender:busy jug2:mango"},
                      {"combining goes first", "mango cherry mango 2 blender*2 cherry", "jug2:mix"},
                      {"ice alone is snow", "ice", "cup:snow"},
                      {"and is served as that", "ice ?snow cup", ""},
                      {"but still takes a drink", "ice mango cherry 2 blender", "cup:cone"}});
}

TEST(TrayAreaComponent, ShowsAKeepTimeButNeverDropsItsFood) {
    TestKitchen k;
    k.bin("ice");
    auto& cup = k.tray("cup", "ice");
    cup.destroyFoodId = k.ids("ice");
    cup.destroyTime = {"3"};
    k.open();
    // The cast is unchecked and relies on the cup being declared with a tray and nothing else.
    const auto& tray = static_cast<TrayAreaComponent&>(*k.area("cup").areaComponents[0]);
    k.play("ice 5");
    // The time is only reported: at 5 the ice still lies there, and throwing it away sets the
    // value to 0.
    EXPECT_EQ(tray.keepTime, 3);
    EXPECT_EQ(k.state(), "cup:ice");
    k.play("cup*2");
    EXPECT_EQ(tray.keepTime, 0);
    EXPECT_EQ(k.told("keep"), "cup cup");
}

TEST(MapCookContent, FollowsBoostsThatAreUsedInTheMiddleOfCooking) {
    TestKitchen k;
    addGrill(k);
    k.burner("pan2", "raw > steak");
    k.open();
    // At this point the first steak is done and on its way to burning, while the second pan has
    // just started. One boost has to finish the second, the other to keep both from charring for
    // the 30 below.
    k.play("raw 5 raw");
    k.useBoost(BoostType::INSTANT_COOK);
    k.useBoost(BoostType::SUPER_COOK);
    k.play("0.1");
    EXPECT_EQ(k.state(), "pan:steak pan2:steak");
    EXPECT_EQ(k.map().latelyWorkedSuperCookArea, &k.area("pan2"));
    k.play("30");
    EXPECT_EQ(k.state(), "pan:steak pan2:steak");
}

TEST(MapCookContent, StandsStillInAPauseAndObeysTutorialsAndSecondChances) {
    TestKitchen k;
    addGrill(k);
    k.open();
    k.play("raw");
    Timer::getInstance()->pause();
    // The map is driven directly as well, so neither way of passing time may count in a pause. If
    // any of the 100 or the 10 did, the 1.3 below would end in more than a busy pan.
    k.map().update(100);
    k.play("10");
    Timer::getInstance()->resume();
    k.play("1.3");
    EXPECT_EQ(k.state(), "pan:busy");

    k.map().setLimitScorchedForCook();
    k.play("10");
    EXPECT_EQ(k.state(), "pan:steak");
    // The burning starts only now, after 10 at a standstill: 5.1 is just over its full five
    // seconds.
    k.map().resetLimitScorchedForCook();
    k.play("5.1");
    EXPECT_EQ(k.state(), "pan:char");
    EXPECT_EQ(k.fsm().customerMan->getCustomerBurntFoodCount(), 1);
    EXPECT_EQ(k.map().latelyFoodScorchedArea, &k.area("pan"));

    // Turns the char back into a steak that has its whole burning time again, so 4.9 must not char
    // it.
    k.map().switchToStartScorch();
    k.play("4.9");
    EXPECT_EQ(k.state(), "pan:steak") << "with its full time";

    k.restart();
    EXPECT_TRUE(k.map().forceAddFoodInCook(k.id("steak")));
    EXPECT_EQ(k.state(), "pan:steak");
    // The steak was put in without any raw; this sends the pan back into its cooking phase at
    // three quarters.
    k.cookerOf("pan").cookContent->switchToPhaseProgress(0, 0.75f);
    // Five times the speed makes one second of the five for burning. With the half second before
    // it that is 1.5, just under the 1.6 played.
    k.area("pan").setAccelerateMultiple(5);
    k.play("1.6");
    EXPECT_EQ(k.state(), "pan:char") << "half a second left to cook, then a fifth of the time to burn";
}

TEST(MapSupplyArea, TakesAWastedFoodBackOnce) {
    TestKitchen k;
    addGrill(k);
    k.stack("station", "fries", 3);
    k.burner("station", "potato > fries");
    k.cooker("pot", "> soup");
    k.open();
    // The station has both a stack and a burner; the fries return to the stack, as the count in
    // station:1 shows.
    k.area("station").recoverFood(k.id("fries"));
    k.area("pan").recoverFood(k.id("char"));
    k.area("pot").recoverFood(k.id("soup"));
    EXPECT_EQ(k.state(), "pan:char station:1") << "a pot in which nothing burns stays free";

    k.area("pan").wasteFood();
    EXPECT_EQ(k.state(), "station:1");
    EXPECT_EQ(k.map().latelyFoodWastedId, k.id("char"));
    EXPECT_EQ(k.fsm().customerMan->getCustomerDropBurntFoodCount(), 1);
    k.area("pan").wasteFood();
    EXPECT_EQ(k.map().latelyFoodWastedId, 0) << "a lesson also hears of an empty pan";
}

TEST(MapSupplyArea, MayHoldACookerAndTheStackThatItFills) {
    TestKitchen k;
    k.stack("fryer", "fries", 2);
    auto& fryer = k.cooker("fryer", "> fries");
    fryer.autoGatherCount = "2";
    // The cooker is bound to the stack of its own area, so its two portions end where they were
    // cooked.
    fryer.bindDishAreas = k.areaIds("fryer");
    expectScripts(k, {{"fills it", "fryer 2.2", "fryer:2"}});
}

TEST(MapSupplyArea, IsLeftOutWhenClosedOrBadlyWritten) {
    TestKitchen k;
    k.bin("raw");
    for (const char* pan : {"later", "past", "unbought", "bought", "now"}) k.cooker(pan, "raw > steak");
    k.unlockRule("later").levelRange = {engine::toText(TestKitchen::kLevel + 1)};
    // Two numbers are the first and last level of a rule, one number is the first level with no
    // end.
    k.unlockRule("past").levelRange = {"0", engine::toText(TestKitchen::kLevel - 1)};
    // This rule asks for an upgrade to level 1, which only the pan called bought receives.
    k.unlockRule("unbought").level = {"1"};
    k.unlockRule("bought").level = {"1"};
    k.upgrade("bought", 1);
    k.unlockRule("now").levelRange = {engine::toText(TestKitchen::kLevel)};
    k.bin("truffle");
    k.food("truffle").level = {"9999"};
    k.bin("caviar");
    k.level().lockedFoods = k.food("caviar").id;
    k.cleaner("sink", 1);
    // A time that is no number and, below, a formula id that does not exist each cost the area its
    // place, without stopping the others.
    k.cooker("typo", "raw > steak").phases[0].time = {"soon"};
    k.cooker("orphan", "raw > steak").phases[0].formulaId = 999;
    k.open();

    // The raw bin and the pans bought and now. The sink is gone too: it has a cleaner but nothing
    // to clean.
    EXPECT_EQ(k.map().areas.size(), 3u);
    EXPECT_TRUE(k.game.hasLogged("is left out"));
    // The third raw finds no free pan, and taps on areas that were left out do nothing.
    k.play("raw raw raw later typo 2");
    EXPECT_EQ(k.state(), "bought:steak now:steak");
}
