/*
 * Measures what a full page costs the processor: drawing it whole, gathering the things seen, and
 * laying out one text. Page builds the scene with its App and steps it 60 times before a loop
 * begins, so no measured pass pays for the first frames. The null painter keeps counts of
 * triangles and calls, so a changed scene shows beside the time.
 */
#include <benchmark/benchmark.h>

#include "engine/app/app.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/particles.h"
#include "engine/draw/visible.h"
#include "engine/engine.h"
#include "engine/ui/graphic.h"

using namespace engine;

namespace {

/// A full page: 1,500 pictures in groups of ten, 60 texts with outlines, 200 particles.
struct Page {
    // Texture, sprite and outline stand before app, so they are destroyed after it; the pictures
    // and texts in it are given bare pointers to them.
    std::unique_ptr<Texture> texture = Texture::of(Pixels(256, 256));
    std::unique_ptr<Sprite> sprite = Sprite::whole(texture.get());
    Material outline;
    App app;
    std::vector<Ref<Text>> texts;

    Page() : app({}) {
        setLogOutput(false);
        outline.kind = Material::Kind::Font;
        outline.setFloat("outline", 0.08f);
        create("camera")->add<Camera>()->object()->setPosition({0, 0, -100});
        const Ref<Object> canvas = create("canvas");
        canvas->add<Canvas>();
        for (int i = 0; i < 150; ++i) {
            const Ref<Object> group = uiObject("group", canvas, i);
            for (int k = 0; k < 10; ++k) uiObject("picture", group, k)->add<Image>()->setSprite(sprite.get());
        }
        for (int i = 0; i < 60; ++i) {
            texts.push_back(uiObject("text", canvas, i)->add<Text>());
            texts.back()->setText(concat("Reward no. ", i, " of 60"));
            texts.back()->setMaterial(&outline);
        }
        const Ref<ParticleSystem> fountain = create("particles")->add<ParticleSystem>();
        // At 400 a second the limit of 200 is reached after half a second at the earliest.
        fountain->rate = 400;
        fountain->maxParticles = 200;
        for (int i = 0; i < 60; ++i) app.step();
    }
    static Ref<Object> uiObject(const char* name, const Ref<Object>& parent, int i) {
        const Ref<Object> o = create(name, parent);
        // Fifteen in a row, 50 apart, with whole division for the row: number 16 stands at column
        // 1, row 1, which is (-300, -200).
        o->makeRect().setAnchoredPosition({float(i % 15) * 50 - 350, float(i / 15) * 50 - 250});
        return o;
    }
};

/// What a frame costs before the graphics driver gets it: at most 2 ms.
void drawPage(benchmark::State& state) {
    Page page;
    const std::unique_ptr<Painter> painter = makeNullPainter();
    for (auto _ : state) drawWorld(*painter);
    state.counters["triangles"] = painter->counts.triangles;
    state.counters["calls"] = painter->counts.calls;
}
BENCHMARK(drawPage)->Unit(benchmark::kMicrosecond);

void listSeenThings(benchmark::State& state) {
    Page page;
    for (auto _ : state) benchmark::DoNotOptimize(seenThings());
}
BENCHMARK(listSeenThings)->Unit(benchmark::kMicrosecond);

/// A text that changes in every frame, such as a clock.
void layOutText(benchmark::State& state) {
    Page page;
    TextLayout layout;
    int number = 0;
    // The growing number makes a new text in each pass, so no earlier layout fits.
    for (auto _ : state) layout.update(concat("Time left: ", ++number), TextStyle(), {400, 100});
}
BENCHMARK(layOutText)->Unit(benchmark::kMicrosecond);

}
