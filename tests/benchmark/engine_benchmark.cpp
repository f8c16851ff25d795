/*
 * Measures what a frame costs per object for four kinds of load, and what it costs to build and
 * destroy a tree of objects from a template. Four benchmarks hand frames a lambda that equips one
 * object; frames applies it to kMany new objects and times App::step. The last one times
 * instantiate with destroyNow and steps the app while the timer is paused. Objects need a running
 * App, so each benchmark makes its own first.
 */
#include <benchmark/benchmark.h>

#include "engine/app/app.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/scene/template.h"

using namespace engine;

namespace {

constexpr int kMany = 10000;

struct Idle : Component {
    void onFrame() override {}
};
struct Mover : Component {
    void onFrame() override { object()->setLocalPosition(object()->localPosition() + Vec3(engine::clock().delta, 0)); }
};
struct Waiter : Component {
    Routine wait() {
        for (;;) co_await nextFrame();
    }
    void onAwake() override { startRoutine(wait()); }
};

/// One frame with many of a thing; the figure of interest is the time per item.
template <class Make>
void frames(benchmark::State& state, Make make) {
    setLogOutput(false);
    App app({});
    for (int i = 0; i < kMany; ++i) make(create("item"));
    // Work that new objects cause only once, such as starting the routines, falls into this step
    // and is not timed.
    app.step();
    for (auto _ : state) app.step();
    // A frame of 1 ms thus reads as 100 ns per item.
    state.SetItemsProcessed(state.iterations() * kMany);
}

void emptyUpdate(benchmark::State& state) {
    frames(state, [](Ref<Object> o) { o->add<Idle>(); });
}
void movesItsObject(benchmark::State& state) {
    frames(state, [](Ref<Object> o) { o->add<Mover>(); });
}
void tween(benchmark::State& state) {
    // With a duration of 1e6 the tween is still running when the last frame is timed.
    frames(state, [](Ref<Object> o) { moveLocalTo(o, {9, 9}, 1e6).ease(Ease::InSine); });
}
void routine(benchmark::State& state) {
    frames(state, [](Ref<Object> o) { o->add<Waiter>(); });
}
BENCHMARK(emptyUpdate);
BENCHMARK(movesItsObject);
BENCHMARK(tween);
BENCHMARK(routine);

void instantiateTemplateOf60Objects(benchmark::State& state) {
    setLogOutput(false);
    App app({});
    Any::List children;
    // 59 children and their root make the 60 objects.
    for (int i = 0; i < 59; ++i)
        children.push_back(parseJson(R"({"name": "child", "rect": {"pos": [1, 2]}, "components": []})"));
    Template file;
    file.tree = Any::Map{{"name", "root"}, {"children", children}};
    for (auto _ : state) {
        destroyNow(instantiate(Ref<Template>(&file)));
        state.PauseTiming();
        app.step();
        state.ResumeTiming();
    }
}
BENCHMARK(instantiateTemplateOf60Objects)->Iterations(1000);

}

BENCHMARK_MAIN();
