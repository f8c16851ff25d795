/*
 * Times three costs of the user interface: a frame in which nothing on the page changes, the
 * search for what lies under a point, and the layout of a long list. The first two share FullPage,
 * which is built and stepped once before the timing starts; the third needs only an App and a bare
 * list.
 */
#include <benchmark/benchmark.h>

#include "engine/app/app.h"
#include "engine/draw/camera.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"

using namespace engine;

namespace {

Ref<Object> box(const Ref<Object>& parent, Vec2 size) {
    const Ref<Object> object = create("box", parent);
    object->makeRect().setSizeDelta(size);
    return object;
}

/// A page of 2,000 objects: 100 laid-out rows of 18 pictures and one button with its label.
struct FullPage {
    // Comes first, because the constructor's body creates objects in it, and it has to outlast the
    // reference to the canvas.
    App app{{}};
    Ref<Object> canvas;
    FullPage() {
        setLogOutput(false);
        create("camera")->add<Camera>();
        create("EventSystem")->add<EventSystem>();
        canvas = create("canvas");
        canvas->add<Canvas>();
        canvas->add<Raycaster>();
        const Ref<Object> list = box(canvas, {1900, 1000});
        list->add<VerticalLayout>();
        // Each round adds a row, 18 pictures and a button, so 100 rounds make 2,000 objects.
        for (int i = 0; i < 100; ++i) {
            const Ref<Object> row = box(list, {1900, 10});
            row->add<HorizontalLayout>();
            for (int k = 0; k < 18; ++k) box(row, {90, 10})->add<Image>();
            const Ref<Object> button = box(row, {90, 10});
            button->add<Image>();
            button->add<Button>();
        }
        app.step();
    }
};

void frameOfAPageThatRests(benchmark::State& state) {
    FullPage page;
    for (auto _ : state) page.app.step();
}
void hitTestOnAFullPage(benchmark::State& state) {
    FullPage page;
    // Without DoNotOptimize the compiler could drop a call whose result is not used.
    for (auto _ : state) benchmark::DoNotOptimize(uiAt({960, 540}));
}
void layoutOf500Items(benchmark::State& state) {
    App app({});
    // High enough for all: 500 items of 90 and 499 gaps of 10 take 49,990.
    const Ref<Object> list = box(create("canvas"), {1000, 50000});
    const auto layout = list->add<VerticalLayout>();
    for (int i = 0; i < 500; ++i) box(list, {100, 90});
    for (auto _ : state) {
        // A spacing of 0 becomes 10 and then 0 again, so that each round has positions to change.
        layout->spacing = 10 - layout->spacing;
        layoutNow(list);
    }
}
BENCHMARK(frameOfAPageThatRests)->Unit(benchmark::kMicrosecond);
BENCHMARK(hitTestOnAFullPage)->Unit(benchmark::kMicrosecond);
BENCHMARK(layoutOf500Items)->Unit(benchmark::kMicrosecond);

}
