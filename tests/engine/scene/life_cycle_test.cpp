/*
 * Checks when components wake, run and end, and that a frame holds up when its callbacks create,
 * destroy or throw. Witness components write their callbacks into a shared trace, which take()
 * returns and empties, so the tests compare exact sequences between steps. Other components act
 * from inside a callback: they destroy their own object, create new ones or cross one ending with
 * another. The last test starts several engines one after another to check that nothing passes
 * from one to the next.
 */
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

std::vector<std::string> trace;

/// Writes down every callback as "name:callback".
class Witness : public Component {
public:
    int number = 0;
    Ref<Witness> friendly;
    // The copying test relies on this list: number must arrive in the copy, and friendly must be
    // turned to the matching component inside it.
    FIELDS_OF(Component, number, friendly)
    void note(const std::string& what) { trace.push_back(name() + ":" + what); }

protected:
    void onAwake() override { note("awake"); }
    void onEnable() override { note("enable"); }
    void onFirstFrame() override { note("first"); }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDisable() override { note("disable"); }
    // A reference to the component must still hold during its last callback. If it did not, the
    // trace would read "dead" where the tests expect "destroy".
    void onDestroy() override { note(Ref(this) ? "destroy" : "dead"); }
};

std::vector<std::string> take() { return std::exchange(trace, {}); }
using Trace = std::vector<std::string>;

struct LifeCycle : testing::Test {
    TestEngine engine;
    void SetUp() override { trace.clear(); }
};

TEST_F(LifeCycle, OneLifeInOrder) {
    const Ref<Object> parent = create("a");
    const Ref<Object> child = create("b", parent);
    // Components added below an inactive object do not wake yet. Awake and enable come later,
    // inside the setActive(true) call, the parent's pair before the child's.
    parent->setActive(false);
    parent->add<Witness>();
    child->add<Witness>();
    EXPECT_EQ(take(), Trace());
    parent->setActive(true);
    EXPECT_EQ(take(), (Trace{"a:awake", "a:enable", "b:awake", "b:enable"})) << "inside the call, parents first";
    engine.step();
    EXPECT_EQ(take(), (Trace{"a:first", "b:first", "a:frame", "b:frame", "a:late", "b:late"}));
    child->get<Witness>()->setEnabled(false);
    engine.step();
    EXPECT_EQ(take(), (Trace{"b:disable", "a:frame", "a:late"}));
    child->get<Witness>()->setEnabled(true);
    destroy(parent);
    // Asking twice must give one ending. The objects live on until the step below, which still
    // runs their frame and late callbacks before it takes them away.
    destroy(parent);
    EXPECT_TRUE(parent && parent->isDestroying() && find("b"));
    engine.step();
    // The whole tree is disabled before any part of it is destroyed, with parents first in both
    // rounds.
    EXPECT_EQ(take(), (Trace{"b:enable", "a:frame", "b:frame", "a:late", "b:late", "a:disable", "b:disable",
                             "a:destroy", "b:destroy"}));
    EXPECT_FALSE(parent || child || find("a"));
}

TEST_F(LifeCycle, ACopyIsActiveLikeItsSourceAndRefersToItself) {
    const Ref<Object> source = create("source");
    const Ref<Object> inner = create("inner", source);
    const Ref<Witness> a = source->add<Witness>(), b = inner->add<Witness>();
    a->friendly = b;
    a->number = 7;
    const Ref<Object> copy = instantiate(source);
    const Ref<Witness> twin = copy->get<Witness>();
    EXPECT_EQ(twin->number, 7);
    EXPECT_TRUE(twin->friendly && twin->friendly != b && twin->friendly->object()->parent() == copy);
    source->setActive(false);
    // Throws away the callbacks of the two active copies so that the next comparison sees just the
    // inactive one, which must not wake.
    take();
    EXPECT_FALSE(instantiate(source)->isActive());
    EXPECT_EQ(take(), Trace());
}

class SelfEnder : public Component {
public:
    static inline int calls = 0;

protected:
    void onFrame() override {
        ++calls;
        // The object goes away while its own callback is running. The callback still finishes: it
        // can no longer find the object, creates another one and throws, and the frame goes on
        // with the next component.
        destroyNow(Ref<Object>(object()));
        EXPECT_FALSE(find("ender"));
        create("late")->add<Witness>();  // starts before it is drawn, and joins the next frame
        throw std::runtime_error("slip");
    }
};

TEST_F(LifeCycle, AFrameSurvivesWhatItsCallbacksDo) {
    engine.expectException("slip");
    create("ender")->add<SelfEnder>();
    create("other")->add<Witness>();
    SelfEnder::calls = 0;
    engine.step();
    // "late" wakes at once inside the frame callback, ahead of "other:frame". It gets its first
    // callback after the late round of this step and its first frame in the next one.
    EXPECT_EQ(take(), (Trace{"other:awake", "other:enable", "other:first", "late:awake", "late:enable", "other:frame",
                             "other:late", "late:first"}));
    engine.step();
    EXPECT_EQ(take(), (Trace{"other:frame", "late:frame", "other:late", "late:late"}));
    EXPECT_EQ(SelfEnder::calls, 1);
}

/// Creates the next of its line in its first frame.
class Ancestor : public Component {
public:
    static inline int left = 0;

protected:
    void onFirstFrame() override {
        trace.push_back("first");
        // The value is tested before it is lowered, so left = 3 makes three heirs, and with the
        // founder four marks in a single step.
        if (left-- > 0) create("heir")->add<Ancestor>();
    }
};

TEST_F(LifeCycle, WhatAFirstFrameCreatesStartsBeforeItIsDrawn) {
    Ancestor::left = 3;
    create("founder")->add<Ancestor>();
    engine.step();
    EXPECT_EQ(take().size(), 4);
    // Too many to start in one step. The engine must stop after a limited number and leave the
    // rest for later, or this step would run through the whole line.
    Ancestor::left = 1'000'000;
    create("founder")->add<Ancestor>();
    engine.step();
    EXPECT_LT(take().size(), 100) << "a line without end goes on in later frames";
}

/// Does something in its last callback.
class LastWord : public Component {
public:
    std::function<void(LastWord&)> say;
    // A routine's body runs when it is started, so the failure is reported only if the engine
    // starts it for a component that is already destroyed.
    Routine never() {
        ADD_FAILURE() << "started by a component that is gone";
        co_return;
    }

protected:
    void onDestroy() override { say(*this); }
};

TEST_F(LifeCycle, EndingsMayCrossEachOther) {
    struct {
        const char* what;
        // True destroys just the component, so that its last callback can end an object which was
        // not being destroyed yet.
        bool componentOnly;
        std::function<void(LastWord&)> say;
    } cases[] = {{"ends its parent", false, [](LastWord& w) { destroyNow(w.object()->parent()); }},
                 {"ends its own object", true, [](LastWord& w) { destroyNow(Ref<Object>(w.object())); }},
                 {"moves a child away", false, [](LastWord& w) { w.object()->child(0)->setParent(find("other")); }},
                 {"ends its child", false, [](LastWord& w) { destroyNow(w.object()->child(0)); }},
                 {"ends another root", false, [](LastWord&) { destroyNow(find("other")); }},
                 {"retires what retires more", false, [](LastWord&) {
                      // The pointer is null, but a shared_ptr made with a deleter still calls it.
                      // The deleter retires nine more things while the retired ones are being
                      // released, so that list grows during its own clearing.
                      retire(std::shared_ptr<void>(nullptr, [](void*) {
                          for (int i = 0; i < 9; ++i) retire(std::make_shared<int>(i));
                      }));
                  }}};
    for (auto& c : cases)
        for (const bool atOnce : {true, false}) {
            const Ref<Object> other = create("other"), parent = create("parent"), object = create("object", parent);
            const Ref<Object> child = create("child", object);
            const Ref<LastWord> word = object->add<LastWord>();
            word->say = c.say;
            if (c.componentOnly)
                atOnce ? destroyNow(word) : destroy(word);
            else
                atOnce ? destroyNow(object) : destroy(object);
            engine.step();
            EXPECT_FALSE(word || object || child) << c.what;
            // Some cases end "other" or "parent" themselves, so their children are counted only if
            // they are still there. A child left over would mean that an ended object was not
            // taken out of its parent.
            if (other) EXPECT_EQ(other->childCount(), 0) << c.what;
            if (parent) EXPECT_EQ(parent->childCount(), 0) << c.what;
            // Clears the scene between rounds, because the cases look up "other" by name and must
            // find the one of their own round. Either reference may already be empty here.
            destroyNow(parent);
            destroyNow(other);
            engine.step();
        }
}

class Quitter : public LastWord {
public:
    static inline Ref<Witness> late;

private:
    void onFrame() override {
        destroyNow(Ref<Object>(object()));
        // Starting the routine gives a handle that is already done and must not run the body. The
        // component added next must not come to life either, which the test sees from the empty
        // reference and the empty trace.
        EXPECT_TRUE(startRoutine(never()).done());
        late = object()->add<Witness>();
    }
};
TEST_F(LifeCycle, ADestroyedComponentCannotStartARoutine) {
    // LastWord calls say in its last callback, and calling an empty std::function throws, so it is
    // given something that does nothing.
    create("quitter")->add<Quitter>()->say = [](LastWord&) {};
    engine.steps(2);
    EXPECT_FALSE(Quitter::late);
    EXPECT_EQ(take(), Trace());
}

TEST(Games, MayFollowEachOtherInOneProcess) {
    // The variable outlives the three engines, but its value starts anew with each, so the count
    // is 1 every time.
    static Static<int> starts;
    Ref<Object> old;
    for (int i = 0; i < 3; ++i) {
        TestEngine engine;
        EXPECT_EQ(++*starts, 1);
        // Declared outside the loop, this reference still names an object of the engine before. It
        // must read as empty in the new one until it is given a new object.
        EXPECT_FALSE(old);
        old = create("kept");
        engine.steps(2);
        EXPECT_TRUE(old);
    }
}

}
