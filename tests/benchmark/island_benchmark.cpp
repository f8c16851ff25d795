#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/ui/scroll_view.h"
#include "game/shell/loading_scene.h"
#include "tests/support/island/test_island.h"

namespace {

/// Of this thread's own work: other programs on the machine do not count.
double millisecondsOfAFrame(TestGame& game) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    const double start = now();
    game.step();
    return now() - start;
}

/// The frames that make the page, build the island and load the pictures around the view.
void mainPageWith121SlotsStands(benchmark::State& state) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(119)});
    TestIsland island(game);
    for (auto _ : state) {
        const Ref<zr::MainScene> old = zr::MainScene::current();
        zr::LoadingScene::GotoScene("Main");
        double work = 0;
        while (old || !zr::MainScene::current()) work = millisecondsOfAFrame(game);
        for (int frame = 0; frame < 4; ++frame) work += millisecondsOfAFrame(game);
        state.SetIterationTime(work / 1000);
        game.waitForPage();
    }
}

/// From end to end at three screens a second; reports the longest frame.
void draggingOver121Slots(benchmark::State& state) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(119)});
    TestIsland island(game);
    const ObjectRef content = island.page().view->content;
    double longest = 0;
    for (auto _ : state) {
        island.lookAt(1);
        const float start = content->localPosition().x;
        double work = 0;
        int frames = 0;
        for (float x = start; x > -start; x -= 96, ++frames) {
            content->setLocalPosition({x, 0});
            const double frame = millisecondsOfAFrame(game);
            longest = std::max(longest, frame);
            work += frame;
        }
        state.SetIterationTime(work / frames / 1000);
    }
    state.counters["longest frame ms"] = longest;
}

BENCHMARK(mainPageWith121SlotsStands)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(draggingOver121Slots)->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

}
