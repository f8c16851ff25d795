/*
 * Runs an animator against clips and a controller written as JSON into a temporary folder. The
 * fixture loads them into an engine and puts a listening component beside the animator, so clip
 * events arrive as letters in one string. The tests set parameters or play states, advance time,
 * and compare the state name, the letters heard and what the clips did to the objects.
 */
#include "engine/motion/animator.h"

#include "engine/data/files.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

using namespace engine;

namespace {

class Bell : public Component {
public:
    std::string heard;
    void ring(const std::string& tone) { heard += tone; }
    void fields(Fields& f) override {
        Component::fields(f);
        // Clip events find the method by this name, so it must match the "call" entries in the
        // clips below.
        f.message("Ring", &Bell::ring);
    }
};

struct AnimatorTest : testing::Test {
    const TestFolder temporary;
    const std::string folder = temporary;
    std::unique_ptr<TestEngine> engine;
    Ref<Object> box;
    Ref<Animator> animator;

    void SetUp() override {
        files::write(folder + "/Jump.anim", R"({"type": "Clip", "length": 0.5,
            "tracks": [{"property": "Position", "keys": [{"time": 0, "value": [0, 0]}, {"time": 0.5, "value": [0, 2]}]},
                       {"path": "lid", "property": "Active", "keys": [{"time": 0, "value": true}, {"time": 0.3, "value": false}]}],
            "events": [{"time": 0, "call": "Ring", "argument": "a"}, {"time": 0.25, "call": "Ring", "argument": "b"}]})");
        files::write(folder + "/Pulse.anim", R"({"type": "Clip", "length": 1, "loop": true,
            "events": [{"time": 0.5, "call": "Ring", "argument": "p"}]})");
        // The way out of "jump" has no condition and is taken when the clip ends. "rest" and
        // "pulse" watch the same bool with opposite values, and "go" leads to "jump" from any
        // state.
        files::write(folder + "/Box.controller",
                     R"({"type": "AnimatorController", "bools": ["ready"], "triggers": ["go"],
            "states": [{"name": "rest", "ways": [{"to": "pulse", "when": [{"parameter": "ready"}]}]},
                       {"name": "pulse", "clip": "Pulse", "ways": [{"to": "rest", "when": [{"parameter": "ready", "is": false}]}]},
                       {"name": "jump", "clip": "Jump", "ways": [{"to": "rest"}]}],
            "fromAny": [{"to": "jump", "when": [{"parameter": "go"}]}]})");
        TestEngine::Options options;
        options.content = {folder};
        options.classes = [](Registry& r) { r.add<Bell, Component>("Bell"); };
        engine = std::make_unique<TestEngine>(std::move(options));
        box = create("box");
        create("lid", box);
        box->add<Bell>();
        animator = box->add<Animator>();
        animator->controller = load<AnimatorController>("Box");
    }
    const std::string& heard() const { return box->get<Bell>()->heard; }
};

TEST_F(AnimatorTest, FollowBoolsAndTriggers) {
    animator->setBool("ready", true);
    // Pulse rings at 0.5 of its one second round, so 1.7 seconds hold two rings, near 0.5 and 1.5.
    engine->advance(1.7);
    EXPECT_EQ(animator->state(), "pulse");
    EXPECT_EQ(heard(), "pp") << "in every round";
    animator->setTrigger("go");
    // 0.4 seconds pass the event at 0.25 and the lid's key at 0.3 but not the clip's end at 0.5.
    engine->advance(0.4);
    EXPECT_EQ(animator->state(), "jump");
    EXPECT_EQ(heard(), "ppab");
    EXPECT_FALSE(box->find("lid")->activeSelf());
    // Cleared before the jump ends, since otherwise "rest" would lead straight on to "pulse".
    animator->setBool("ready", false);
    engine->advance(0.2);
    EXPECT_EQ(animator->state(), "rest") << "when its clip has ended";
    EXPECT_FLOAT_EQ(box->localPosition().y, 2) << "what a clip left stays";
}

TEST_F(AnimatorTest, PlayStatesAndIgnoreUnknownNames) {
    EXPECT_FLOAT_EQ(animator->clipLength("Jump"), 0.5f);
    EXPECT_FLOAT_EQ(animator->clipLength("Fly"), 0);
    animator->play("jump");
    animator->play("fly");
    animator->setTrigger("fly");
    // The event at time 0 is still told at speed 0, while the one at 0.25 is never reached, so "a"
    // is heard alone.
    animator->speed = 0;
    engine->advance(1);
    EXPECT_EQ(animator->state(), "jump") << "speed 0 stands still";
    EXPECT_EQ(heard(), "a");
}

}
