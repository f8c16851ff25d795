/*
 * Runs the card stage on a test engine and checks what adverts and questions answer. The callbacks
 * made by hear() note a name with + for yes or - for no in answers; take() hands that list over
 * and empties it, so a check sees just what came since the last one. The engine steps before the
 * stage.
 */
#include "backstage/card_stage.h"

#include "engine/engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

struct CardStageTest : testing::Test {
    TestEngine engine;
    backstage::CardStage stage;
    std::vector<std::string> answers;

    void step(double seconds = 1.0 / 60) {
        engine.step(seconds);
        stage.step(seconds);
    }
    std::function<void(bool)> hear(std::string who) {
        return [this, who](bool yes) { answers.push_back(who + (yes ? "+" : "-")); };
    }
    void tap(std::string_view shownText) {
        for (const Ref<Text>& text : findAll<Text>()) {
            if (text->text() != shownText) continue;
            // The text lies inside its button, so the parent is pressed. Press and release need a
            // frame each.
            input().press(0, worldToScreen(*text->object()->parent()));
            step();
            input().release(0);
            step();
            return;
        }
        // Shows up in the next take(), so a missing button is not overlooked.
        answers.push_back("nothing to tap");
    }
    std::vector<std::string> take() { return std::exchange(answers, {}); }
    using Answers = std::vector<std::string>;
};

TEST_F(CardStageTest, AnAdvertCountsDownAndMayBeSkippedAfterAWhile) {
    stage.showAdvert({"film", 5, 2}, hear("watched"));
    stage.showAdvert({"film", 5, 2}, hear("skipped"));
    step();
    step(1);
    tap("Skip");
    EXPECT_EQ(take(), Answers{"nothing to tap"});
    // About 4.5 of the 5 seconds are over after this; the next second ends the film.
    step(3.5);
    EXPECT_EQ(take(), Answers{});
    step(1);
    EXPECT_EQ(take(), Answers{"watched+"});
    step();
    step(2.5);
    tap("Skip");
    EXPECT_EQ(take(), Answers{"skipped-"});
    step();
    EXPECT_FALSE(find("LocalHostCard"));
}

TEST_F(CardStageTest, TheBackKeyDoesNotReachTheGameBelowACard) {
    stage.showAdvert({"film", 5, 2}, hear("watched"));
    for (const bool isCovered : {true, false}) {
        input().key(Key::Escape);
        step();
        EXPECT_NE(input().backKey(), isCovered);
        // Outlasts the film of 5 seconds, so the second pass finds no card and the key reaches the
        // game.
        step(6);
    }
}

TEST_F(CardStageTest, TheBackKeyRefusesAQuestionAndClosesANote) {
    stage.ask({"Buy?", "No money is taken.", "Get it", "Cancel"}, hear("question"));
    stage.ask({"Note", "text"}, hear("note"));
    step();
    // The note has no second button, so the back key counts as a yes there.
    for (const char* answer : {"question-", "note+"}) {
        input().key(Key::Escape);
        step();
        EXPECT_EQ(take(), Answers{answer});
        step();
    }
}

TEST_F(CardStageTest, QuestionsAreAnsweredOneByOneAlsoWithoutTheGamesPointerEvents) {
    stage.ask({"Buy?", "No money is taken.", "Get it", "Cancel"}, hear("first"));
    stage.ask({"Buy?", "No money is taken.", "Get it", "Cancel"}, hear("second"));
    stage.ask({"Note", "text"}, {});
    step();
    tap("Get it");
    EXPECT_EQ(take(), Answers{"first+"});
    tap("Cancel");
    EXPECT_EQ(take(), Answers{"second-"});
    tap("OK");
    step();
    EXPECT_FALSE(find("LocalHostCard"));
}

}
