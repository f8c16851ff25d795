#include "game/tutorials/level/smart_man.h"

#include "tests/game/kitchen/test_kitchen.h"

TEST(SmartMan, PointsAtTheNextTapForTheMostImpatientGuest) {
    const struct {
        const char *script, *hint;
    } cases[] = {{"", ""},
                 {"?burger", "bun"},
                 {"?burger bun", "meat"},
                 {"?burger bun meat", ""},  // it fries: waiting is best
                 {"?burger bun meat 2", "pan"},
                 {"?burger bun meat 2 pan", "plate"},
                 {"?burger leaf", ""},  // the only plate holds something else
                 {"?tea", "kettle"},
                 {"?tea 5 ?burger", "kettle"},
                 {"?burger 5 ?tea", "bun"}};
    for (const auto& c : cases) {
        TestKitchen k;
        k.bin("bun");
        k.bin("meat");
        k.bin("leaf");
        k.cooker("pan", "meat > patty");
        k.cooker("kettle", "> tea");
        k.formula("bun + patty = burger");
        k.tray("plate", "bun leaf burger");
        k.dishes("burger tea");
        k.open();
        k.play(c.script);
        const int area = k.fsm().smartMan->_getNextActionArea();
        EXPECT_EQ(area > 0 ? k.placeOf(area).name : "", c.hint) << c.script;
    }
}
