/*
 * Times how long the mixer takes to render one buffer from many looping voices that share a second
 * of generated noise, either all at the same pitch or each at its own.
 */
#include <benchmark/benchmark.h>

#include "engine/audio/mixer.h"

/// 64 voices cost below 1 % of one core: a 1,024-frame buffer lasts 23.2 ms, so it may take 232 µs.
static void mixVoices(benchmark::State& state) {
    constexpr int kFrames = 1024;
    std::vector<int16_t> noise(engine::Mixer::kRate);
    // The cast wraps around, which scatters the values: i = 5 gives 39,595, stored as -25,941.
    for (size_t i = 0; i < noise.size(); ++i) noise[i] = int16_t(i * 7919);
    const auto samples = std::make_shared<engine::Samples>(engine::Mixer::kRate, 1, noise);
    engine::Mixer mixer;
    for (int i = 0; i < state.range(0); ++i)
        mixer.play(samples, {.volume = 0.1f, .pitch = state.range(1) ? 1 + 0.01f * float(i) : 1, .loop = true});
    std::vector<float> out(2 * kFrames);
    for (auto _ : state) mixer.render(out.data(), kFrames);
    // Inverting the rate gives computing time per second of sound: 116 µs for a buffer of 23.2 ms
    // reads as 0.005.
    state.counters["of one core"] = benchmark::Counter(double(state.iterations()) * kFrames / engine::Mixer::kRate,
                                                       benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(mixVoices)->ArgNames({"voices", "pitched"})->Args({64, 0})->Args({64, 1})->Unit(benchmark::kMicrosecond);
