#include "tests/support/test_engine.h"

using namespace engine;

namespace {

std::vector<std::string> trace;

/// Writes down every callback as "name:callback".
class Witness : public Component {
public:
    int number = 0;
    Ref<Witness> friendly;
    FIELDS_OF(Component, number, friendly)
    void note(const std::string& what) { trace.push_back(name() + ":" + what); }

protected:
    void onAwake() override { note("awake"); }
    void onEnable() override { note("enable"); }
    void onFirstFrame() override { note("first"); }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDisable() override { note("disable"); }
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
    destroy(parent);
    EXPECT_TRUE(parent && parent->isDestroying() && find("b"));
    engine.step();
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
        destroyNow(Ref<Object>(object()));
        EXPECT_FALSE(find("ender"));
        create("late")->add<Witness>();  // joins the next frame
        throw std::runtime_error("slip");
    }
};

TEST_F(LifeCycle, AFrameSurvivesWhatItsCallbacksDo) {
    engine.expectException("slip");
    create("ender")->add<SelfEnder>();
    create("other")->add<Witness>();
    SelfEnder::calls = 0;
    engine.step();
    EXPECT_EQ(take(), (Trace{"other:awake", "other:enable", "other:first", "late:awake", "late:enable", "other:frame",
                             "other:late"}));
    engine.step();
    EXPECT_EQ(take(), (Trace{"late:first", "other:frame", "late:frame", "other:late", "late:late"}));
    EXPECT_EQ(SelfEnder::calls, 1);
}

TEST(Games, MayFollowEachOtherInOneProcess) {
    static Static<int> starts;
    Ref<Object> old;
    for (int i = 0; i < 3; ++i) {
        TestEngine engine;
        EXPECT_EQ(++*starts, 1);
        EXPECT_FALSE(old);
        old = create("kept");
        engine.steps(2);
        EXPECT_TRUE(old);
    }
}

}
