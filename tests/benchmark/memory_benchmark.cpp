/*
 * Reports how much memory the process holds after one level in each of five restaurants. For each
 * slot it goes from the island into the level, wins, returns to the main page and lets 15 seconds
 * pass before it reads the figure. One TestGame serves all five, so whatever an earlier kitchen
 * leaves behind counts in the later figures.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "engine/app/parts.h"
#include "engine/app/window.h"
#include "engine/draw/camera.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"

namespace {

// The constant exists for its initialiser, which sets the flag before main starts a benchmark.
const bool decodesAsPlayed = TestGame::decodesAsPlayed = true;  // in all benchmarks

double residentMegabytes() {
    double pages = 0, resident = 0;
    // The first two numbers are the total and the resident size in pages: 25,600 resident pages of
    // 4,096 bytes give 100 MB.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

/// Plays the last slot of every restaurant, and reports the memory after each. With the argument 1 a picture is painted
/// now and then, so that the painter's copies count, and those of a driver without a graphics card.
void memoryAfterEachKitchen(benchmark::State& state) {
    std::optional<engine::Window> window;
    if (state.range(0)) window.emplace(engine::Window::Options{.width = 1280, .height = 720, .offscreen = true});
    // Declared after the window, so the painter is destroyed before it.
    auto painter = window ? window->painter() : nullptr;
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(130)});
    const auto paint = [&] {
        if (!window) return;
        // The window's painter serves for this one picture only; the second swap gives the game
        // its own back.
        engine::App::current()->parts().painter.swap(painter);
        engine::renderToPixels(1280, 720);
        engine::App::current()->parts().painter.swap(painter);
    };
    for (auto _ : state)
        for (const int slot : {130, 120, 80, 40, 15}) {
            TestIsland island(game);
            // The order of the slots matters, as the change of island happens only here, between
            // 130 and 120.
            if (slot == 120) {
                island.island().Move2PreviouIsland();
                game.advance(3);
                game.waitForPage();
                island.closePopups();
            }
            island.tapSlot(slot);
            island.waitFor("LevelBeginController");
            game.advance(1.5);
            paint();
            game.tap("frame/start");
            game.until([] { return TestGame::page() == "P001_Chef"; }, 15);
            TestLevel level(game);
            level.cookUntil([&] { return level.fsm().inGameTime > 30; });
            paint();
            level.win();
            game.advance(3);
            game.tap("frame/buttons/leave/continue");
            game.until([] { return TestGame::page() == "Main"; }, 15);
            game.advance(15);
            paint();
            state.counters[engine::concat("MB after ", slot)] = residentMegabytes();
        }
}
BENCHMARK(memoryAfterEachKitchen)->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

}
