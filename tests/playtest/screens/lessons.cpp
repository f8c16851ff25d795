// The lessons inside the levels of the diner, step by step.
#include "game/levelentry/market.h"
#include "game/tutorials/level/fte_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"
#include "tests/support/services/test_offers.h"

namespace playtest {

namespace {

// Brings the player's progress up to this level and turns the lessons on.
TestGame::Options firstTimeIn(int level) {
    return {.level = engine::toText(level), .prepare = TestLevel::reach(level), .lessons = true};
}

void snapLesson(TestGame& game, const Snap& snap, const std::string& name) {
    // The count starts anew with each call, so two lessons in one tour need different names to
    // keep their pictures apart.
    int step = 0;
    TestGuide::followLesson(game, [&] { snap(engine::concat("lesson-", name, "-", ++step)); });
}

// Takes the name by value and keeps a copy in the returned function, which outlives this call.
Tour::Play lesson(std::string name) {
    return [name](TestGame& game, const Snap& snap) { snapLesson(game, snap, name); };
}

// Two lessons follow each other in this level. After them nobody plays, and the hand that hints at
// the next move should appear within 60 seconds.
const Tour burger("lesson-burger", firstTimeIn(5011), [](TestGame& game, const Snap& snap) {
    snapLesson(game, snap, "burger");
    snapLesson(game, snap, "goal");
    game.until([] { return TestGuide::hand().has_value(); }, 60);
    game.advance(0.5);
    snap("lesson-idle-hint");
});
const Tour patience("lesson-patience", firstTimeIn(5021), lesson("patience"));
const Tour deluxe("lesson-deluxe", firstTimeIn(5031), lesson("deluxe"));
const Tour cola("lesson-cola", firstTimeIn(5051), lesson("cola"));
const Tour combo("lesson-combo", firstTimeIn(5101), lesson("combo"));
const Tour comboCount("lesson-combo-count", firstTimeIn(5122), lesson("combo-count"));
const Tour comboLost("lesson-combo-lost", firstTimeIn(5101), [](TestGame& game, const Snap& snap) {
    // The lessons about offers are marked as finished first, or they could come up when the time
    // runs out and be taken for the one about the lost combo.
    test_offers::finishOfferLessons();
    TestGuide::followLesson(game);
    TestLevel(game).letRunOut();
    // Declines the offer made at the end of the level. The lesson has begun once the screen turns
    // dark.
    game.back();
    game.until(TestGuide::isDark, 15);
    game.advance(0.6);
    snap("lesson-combo-lost");
});
const Tour newFood("lesson-new-food", firstTimeIn(1141), [](TestGame& game, const Snap& snap) {
    // The first lesson of this level is followed without pictures, only to reach the one about new
    // food.
    TestGuide::followLesson(game);
    snapLesson(game, snap, "new-food");
});
const Tour pudding("lesson-pudding", firstTimeIn(1181), [](TestGame& game, const Snap& snap) {
    const auto runner = zr::FTEMan::getInstance();
    // The running lesson's configuration is read only after inDoing has confirmed that there is
    // one. Cooking goes on until that lesson is the one about the pudding.
    TestLevel(game).cookUntil([&] { return runner->inDoing() && runner->_doingConfig->fteId == zr::FTEId::kPudding; });
    snapLesson(game, snap, "pudding");
});

TestGame::Options withOpenMarket(int level) {
    TestGame::Options options = firstTimeIn(level);
    // Replaces the prepare function set by firstTimeIn instead of adding to it, so the progress
    // has to be made again here before the map is unlocked.
    options.prepare = [level] {
        TestLevel::reach(level)();
        zr::MapmarketController::getInstance()->UnlockMap("5");
    };
    return options;
}

const Tour mishaps("lesson-mishaps", withOpenMarket(5041), [](TestGame& game, const Snap& snap) {
    TestDiner diner(game);
    diner.play({TestDiner::kBuns});
    // Two taps on the plate throw the bun away, which sets off the lesson about waste.
    diner.tapArea(TestDiner::kPlate);
    diner.tapArea(TestDiner::kPlate);
    snapLesson(game, snap, "wasted");
    // The patty is left in the pan until it burns and its lesson begins. The level must not be
    // restarted in between, as the three mishaps follow each other in one run.
    diner.play({TestDiner::kPatties});
    snapLesson(game, snap, "burnt");
    game.until(TestGuide::isDark, 300);  // all guests lose their patience, four at a time
    snapLesson(game, snap, "lost");
});

/// The first offer of its kind explains itself, and is free.
Tour::Play offerLesson(std::string name) {
    // Lets the level run out so that the offer comes up, then pictures its lesson.
    return [name](TestGame& game, const Snap& snap) {
        TestLevel level(game);
        level.letRunOut();
        game.advance(1);
        // Ends after three pictures, or sooner if no spotlight is left.
        for (int step = 1; step <= 3 && TestGuide::find(); ++step) {
            snap(engine::concat("lesson-", name, "-", step));
            TestGuide::follow(game);
            game.advance(0.6);
        }
        // The tour is complete only when play goes on, which shows that the offer was accepted.
        level.waitForPlay();
    };
}
const Tour moreTime("lesson-more-time", {.level = "5052", .prepare = TestLevel::reach(5052)}, offerLesson("more-time"));
const Tour moreGuests("lesson-more-guests", {.level = "5061", .prepare = TestLevel::reach(5061)},
                      offerLesson("more-guests"));
const Tour secondChance("lesson-second-chance", {.level = "5053", .prepare = TestLevel::reach(5053)},
                        offerLesson("second-chance"));

}

}
