#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/draw/visible.h"
#include "tests/support/level/test_level.h"

namespace {

using Clock = std::chrono::steady_clock;

TestGame::Options busyLevel() { return {.level = "5143", .prepare = TestLevel::reach(5143), .online = false}; }
double secondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

/// A whole level with all its views: at least 200 times faster than real time.
void levelWithViews(benchmark::State& state) {
    for (auto _ : state) {
        TestGame game(busyLevel());
        TestLevel level(game);
        const auto start = Clock::now();
        level.cookUntil([] { return false; });
        const double seconds = secondsSince(start);
        state.SetIterationTime(seconds);
        state.counters["timesRealTime"] = TestLevel::fsm().inGameTime / seconds;
    }
}
BENCHMARK(levelWithViews)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

/// Its frames, drawing included, up to the graphics driver: none may take more than 8 ms.
void framesOfALevel(benchmark::State& state) {
    auto threadMilliseconds = [] {  // what other programs do meanwhile does not count
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    for (auto _ : state) {
        TestGame game(busyLevel());
        TestLevel level(game);
        const auto painter = engine::makeNullPainter();
        engine::drawWorld(*painter);
        std::vector<double> frames;
        double last = threadMilliseconds();
        level.cookUntil([&] {
            engine::drawWorld(*painter);
            const double now = threadMilliseconds();
            frames.push_back(now - std::exchange(last, now));
            return false;
        });
        std::ranges::sort(frames);
        state.counters["medianMs"] = frames[frames.size() / 2];
        state.counters["worstMs"] = frames.back();
    }
}
BENCHMARK(framesOfALevel)->Iterations(1)->Unit(benchmark::kMillisecond);

}
