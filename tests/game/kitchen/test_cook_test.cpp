// The player of all level tests must cope with every mechanic, or a lost level would prove nothing.
#include "tests/support/level/test_cook.h"

#include "game/config/level_config.h"
#include "game/level/customers/customer_man.h"
#include "tests/game/kitchen/test_kitchen.h"

namespace {

void porch(TestKitchen& k) {
    k.dishes("pancake sweet tower coffee egg omelette");
    for (const char* bin : {"batter", "syrup", "cream", "cheese"}) k.bin(bin);
    // Two rows on one area form a chain: batter cooks to half, and half cooks on to the pancake.
    // Only the second can burn.
    k.cooker("griddle", "batter > half").recook = 1;
    k.burner("griddle", "half > pancake");
    for (const char* text :
         {"pancake + syrup = sweet", "pancake + cream = creamed", "creamed + pancake = tower", "egg + cheese = cheesy"})
        k.formula(text);
    for (const char* plate : {"plate", "plate2"}) k.tray(plate, "pancake sweet creamed tower");
    // After two cups the urn has to be cleaned, so orders for coffee make the cook meet that as
    // well.
    k.cleaner("urn", 2);
    k.cooker("urn", "> coffee");
    // The reference stays good while more rows are added, as each row has its own shared_ptr.
    auto& skillet = k.cooker("skillet", "> egg");
    skillet.recook = 1;
    skillet.throwable = true;
    k.burner("skillet", "cheesy > omelette").autoStart = true;
}

void wharf(TestKitchen& k) {
    k.dishes("dumpling soup fried egg_soup hen_soup");
    k.bin("wrap");
    k.food("wrap").maxCookCount = 2;
    for (const char* steamer : {"steamer", "steamer2"}) k.cooker(steamer, "wrap > dumpling").autoStart = true;
    k.stack("tureen", "soup", 0).duration = 15;
    k.stack("chicken_dish", "chicken", 4);
    auto& pot = k.cooker("pot", "> soup");
    // Changes the "> soup" formula that the cooker() call just above has added, so no other
    // formula may come between.
    k.lastFormula().output2 = k.id("chicken");
    pot.foodToDishOnly = true;
    // The pot's two outputs leave for these two stacks, which start empty. Soup and chicken reach
    // the bowl from there.
    pot.bindDishAreas = k.areaIds("tureen chicken_dish");
    k.tray("bowl", "soup egg_soup hen_soup");
    k.formula("soup + poached = egg_soup");
    k.formula("soup + chicken = hen_soup");
    auto& poacher = k.cooker("poacher", "> poached");
    poacher.autoGatherCount = "1";
    poacher.autoGatherCanCombine = true;
    k.cooker("boiler", "> noodles").autoStart = true;
    k.burner("wok", "noodles > fried").autoStart = true;
    k.spare("drawer", "fried");
}

void bakehouse(TestKitchen& k) {
    k.dishes("bread calzone boxed");
    for (const char* bin : {"dough", "oil", "ham"}) k.bin(bin);
    // Formulas with "~" get neither autoApply nor isCookFormula, unlike those with "=" and ">".
    for (const char* text :
         {"dough ~ base", "base + oil = oiled", "base + ham = filled", "filled ~ folded", "bread ~ boxed"})
        k.formula(text);
    k.tray("board", "dough base oiled filled folded").noThrow = 1;
    // Three rows share the oven: oiled dough becomes bread, while folded dough puffs up first and
    // then becomes a calzone.
    k.burner("oven", "oiled > bread").autoStart = true;
    auto& rising = k.cooker("oven", "folded > puffed");
    rising.recook = 1;
    rising.autoStart = true;
    k.burner("oven", "puffed > calzone").autoStart = true;
    for (const char* plate : {"plate", "plate2"}) k.tray(plate, "bread calzone boxed");
}

void lagoon(TestKitchen& k) {
    k.dishes("orange jade snow cone");
    for (const char* bin : {"mango", "cherry", "blueberry"}) k.bin(bin).combineFirst = 1;
    // Clears the priorities that formula() fills in. The cone below keeps them: 2 for the ice and
    // 1 for the jade juice.
    for (const char* text : {"mango + cherry = mix_orange", "mango + blueberry = mix_jade", "ice = snow"})
        k.formula(text).priority.clear();
    k.formula("ice + jade = cone");
    for (const char* text : {"mix_orange > orange", "mix_jade > jade"}) {
        auto& blender = k.cooker("blender", text);
        blender.autoStart = blender.throwable = true;
    }
    auto& jug = k.tray("jug", "mango cherry blueberry mix_orange mix_jade");
    jug.autoToCook = jug.noThrow = 1;
    // Ties the jug to the blender, where the two mixes are cooked to juice; the single fruits have
    // no cooking formula.
    jug.bindCookAreas = k.areaIds("blender");
    k.cooker("shaver", "> ice").autoGatherCount = "1";
    k.tray("cup", "ice snow cone").combineOneMaterial = k.food("ice").id;
}

/// Taps every 0.6 s until nobody waits, for 40 s at most. Returns the number of guests who got all they wanted.
int serve(TestKitchen& k, const std::string& dishes) {
    const TestCook cook(k.fsm(), 0.6);
    zr::CustomerMan& guests = *k.fsm().customerMan;
    // With patience stopped no guest leaves, so a missing success means that the cook did not
    // manage.
    guests.pauseCustomerPatience();
    // A kitchen is served twice in the first test, so only the guests of this call may count.
    const int before = guests.getCustomerSuccessCount();
    // All orders are placed at once, and the kitchen has four spots for guests; give at most four
    // dishes.
    for (const std::string& dish : engine::split(dishes, " ")) k.order(dish);
    for (double time = 0; time < 40 && guests.getUncalculatedCount() > 0; time += 0.6) {
        // No tap is a valid answer, for instance when there is nothing to do but wait; time goes
        // on all the same.
        if (const auto tap = cook.nextTap())
            for (int i = 0; i < tap->times; ++i) k.tap(k.placeOf(tap->areaId).name);
        k.game.advance(0.6);
    }
    return guests.getCustomerSuccessCount() - before;
}

TEST(TestCook, LearnsEveryKindOfKitchenFromItsFormulas) {
    const struct {
        void (*build)(TestKitchen&);
        const char* orders[2];
    } kitchens[] = {{porch, {"tower omelette sweet coffee", "coffee egg coffee pancake"}},
                    {wharf, {"egg_soup fried dumpling hen_soup", "soup fried dumpling egg_soup"}},
                    {bakehouse, {"calzone bread boxed bread", "boxed calzone calzone bread"}},
                    {lagoon, {"cone orange snow jade", "jade snow cone orange"}}};
    for (const auto& kitchen : kitchens) {
        TestKitchen k;
        kitchen.build(k);
        k.open();
        // The second list starts with whatever the first has left behind in the kitchen, so the
        // cook must cope with leftovers too.
        for (const char* orders : kitchen.orders) EXPECT_EQ(serve(k, orders), 4) << orders << "; left: " << k.state();
        EXPECT_EQ(k.fsm().customerMan->getCustomerBurntFoodCount(), 0) << kitchen.orders[0];
    }
}

TEST(TestCook, ClearsAwayWhatIsBurntOrInTheWay) {
    TestKitchen k;
    porch(k);
    k.open();
    // Fills both plates with a food that neither order needs. The sweet pancake has no place until
    // one of them is cleared.
    for (const char* plate : {"plate", "plate2"}) k.area(plate).acceptFood(k.id("creamed"));
    // The egg is done when the cheese comes, and 8 s more turn the omelette to char.
    k.play("skillet 2 cheese 8");
    // Makes sure of the mess first, since a clean kitchen would make the next check too easy.
    ASSERT_EQ(k.state(), "plate:creamed plate2:creamed skillet:char");
    EXPECT_EQ(serve(k, "sweet egg"), 2) << k.state();
}

}
