/*
 * Checks the order of the steps within a frame, the clock and the saving in a real game, and what
 * happens when the game quits. Components and callbacks report to one global trace, which a test
 * compares with the order it expects. Since the tests share that trace, each test that reads it
 * clears it after its set-up and just before the part it observes.
 */
#include "engine/app/parts.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/motion/animator.h"
#include "engine/ui/input.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_page.h"

using namespace engine;

namespace {

std::vector<std::string> trace;
void note(std::string what) { trace.push_back(std::move(what)); }
using Trace = std::vector<std::string>;

/// Comes with the scene that the frame loads.
class Newcomer : public Component {
    // The object is made by loading the scene, so its waking marks the moment of the scene change.
    void onAwake() override { note("scene change"); }
    void onFirstFrame() override { note("first frame"); }
};

/// Has been there before and is told of everything else.
class Resident : public CustomGraphic, public PointerReceiver {
public:
    // Holds back the hooks that come with ordinary frames until the test is set up. The other
    // reports go straight to note, as the test sets those off itself.
    bool isWatching = false;
    void tell(const char* what) const {
        if (isWatching) note(what);
    }
    // Started before the observed step, the routine passes both waits within it: the first after
    // the onFrame calls, the second after the drawing.
    Routine waits() {
        co_await nextFrame();
        note("routine");
        co_await endOfFrame();
        note("end of frame");
    }
    void fields(Fields& f) override {
        CustomGraphic::fields(f);
        // The name has to match the "call" of the event in Nod.anim, which reaches the method
        // through it.
        f.message("OnClip", &Resident::onClip);
    }
    bool receives(PointerKind kind) const override { return kind == PointerKind::Down; }
    void onPointer(PointerKind, PointerEvent&) override { note("pointer"); }

protected:
    void onClip(const std::string&) { note("animator event"); }
    void onFixedStep() override { tell("fixed step"); }
    void onFrame() override { tell("frame"); }
    void onLateFrame() override { tell("late frame"); }
    void onDestroy() override { note("destruction"); }
    void fill(Shape&) override { tell("drawing"); }
};

TEST(AppFrame, GoThroughAllTheirStepsInOrder) {
    const TestFolder folder;
    files::write(folder / "Next.scene", R"({"roots": [{"name": "new", "components": [{"type": "Newcomer"}]}]})");
    files::write(folder / "Nod.anim", R"({"type": "Clip", "events": [{"time": 0, "call": "OnClip"}]})");
    files::write(folder / "Nod.controller",
                 R"({"type": "AnimatorController", "states": [{"name": "rest"}, {"name": "nod", "clip": "Nod"}]})");
    TestEngine::Options options;
    options.content = {folder};
    options.classes = [](Registry& r) { r.add<Newcomer, Component>("Newcomer"); };
    Page page(std::move(options));
    page.app().parts().painter = makeNullPainter();
    const auto resident = Page::box("resident", page.canvas, {}, {100, 100})->add<Resident>();
    const auto animator = resident->object()->add<Animator>();
    animator->controller = load<AnimatorController>("Nod");
    page.step();

    trace.clear();
    resident->isWatching = true;
    // Asks for a new shape, so that fill is called in the coming step.
    resident->markShape();
    // Asked for in another order than they come.
    destroy(resident->object());
    animator->play("nod");
    // Shorter than the step of 0.02 seconds, so the tween completes within it.
    moveXTo(resident->object(), 0, 0.01).onComplete([] { note("tween"); });
    // An interval of 0 makes the call due in the very next step.
    resident->repeat(
        "call", [] { note("repeating call"); }, 0);
    resident->startRoutine(resident->waits());
    input().press(0, {960, 540});
    loadScene("Next", SceneMode::Additive);
    post([] { note("posted call"); });
    page.step(0.02);
    EXPECT_EQ(trace, (Trace{"posted call", "scene change", "fixed step", "pointer", "first frame", "frame", "routine",
                            "repeating call", "tween", "animator event", "late frame", "drawing", "end of frame",
                            "destruction"}));
}

TEST(AppFrame, KeepTheWallClockOfTheMachineInARealGame) {
    constexpr int64_t kStart = 1'767'225'600'000;
    engine::Setup setup;
    setup.utcMilliseconds = kStart;
    setup.realTime = true;
    App app(std::move(setup));
    app.step(3600);  // frames may count what they like
    // Had the step of 3,600 seconds counted, the clock would stand at kStart + 3,600,000. The
    // limit of 600,000 ms rules that out and still leaves a slow machine ten minutes.
    EXPECT_GE(engine::clock().utcMilliseconds, kStart);
    EXPECT_LT(engine::clock().utcMilliseconds, kStart + 600'000);
}

TEST(AppFrame, SaveNowAndThenInARealGame) {
    engine::Setup setup;
    setup.realTime = true;
    App app(std::move(setup));
    preferences().setInt("coins", 7);
    app.step(5);
    // The two checks enclose the moment of saving: not yet after 5 seconds, but done after 35.
    EXPECT_FALSE(preferences().saved().contains("coins"));
    app.step(30);
    EXPECT_TRUE(preferences().saved().contains("coins"));
}

// Leaves a preference behind while being destroyed, which lasts only if saving comes later. The
// one named "a" also creates another object at that point; the successor has a different name, so
// the chain ends with it.
class Leaver : public Component {
    void onFirstFrame() override { note("first " + name()); }
    void onQuit() override { note(isQuitting() ? "quit " + name() : "too early"); }
    void onDestroy() override {
        note("destroy " + name());
        preferences().setInt("end of " + name(), 1);
        if (name() == "a") create("successor")->add<Leaver>();
    }
};

TEST(AppQuit, TellsAllThenEndsAllThenSaves) {
    const TestFolder folder;
    {
        TestEngine engine({.profile = folder});
        create("a")->add<Leaver>();
        create("b")->add<Leaver>();
        keep(find("b"));
        create("asleep")->setActive(false);
        // This second component on b is disabled, yet it must hear of the end too, hence the two
        // entries "quit b" below.
        find("b")->add<Leaver>()->setEnabled(false);
        engine.step();
        trace.clear();
        quitGame();
        EXPECT_FALSE(isQuitting()) << "the frame ends first";
        engine.step();
        EXPECT_TRUE(engine.app().hasQuit());
        // A step after the end must not run the end again, or the successor's destruction could be
        // counted twice.
        engine.step();
    }
    EXPECT_EQ(Trace(trace.begin(), trace.begin() + 3), (Trace{"quit a", "quit b", "quit b"}));
    EXPECT_EQ(std::ranges::count(trace, "destroy successor"), 1);
    EXPECT_EQ(std::ranges::count(trace, "first successor"), 0) << "what is made now never starts";
    // Read from the profile folder once the engine is gone. Only the successor's onDestroy sets
    // this value, so the preferences were written after the last object had ended.
    EXPECT_EQ(Preferences(folder / "preferences").getInt("end of successor"), 1);
}

}
