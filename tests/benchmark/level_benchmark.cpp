#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/app/parts.h"
#include "engine/app/window.h"
#include "engine/draw/visible.h"
#include "game/kitchen/board/map.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"

namespace {

using Clock = std::chrono::steady_clock;

TestGame::Options busyLevel() { return {.level = "5143", .prepare = TestLevel::reach(5143), .online = false}; }
double secondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }
double threadMilliseconds() {  // what other programs do meanwhile does not count
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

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

/// A real painter, which notes what the graphics driver takes to show a frame.
class WatchedPainter final : public engine::Painter {
public:
    WatchedPainter(std::unique_ptr<Painter> real, double& driver) : real_(std::move(real)), driver_(driver) {}
    void begin(engine::Color clear) override { real_->begin(clear); }
    void prepare(const engine::Texture& texture) override { real_->prepare(texture); }
    void draw(const engine::Texture* texture, std::span<const engine::Vertex> vertices, std::span<const int> indices,
              const std::optional<engine::Rect>& clip) override {
        real_->draw(texture, vertices, indices, clip);
    }
    engine::Pixels readBack() override { return real_->readBack(); }
    void end() override {
        const double start = threadMilliseconds();
        real_->end();
        driver_ = threadMilliseconds() - start;
    }

private:
    std::unique_ptr<Painter> real_;
    double& driver_;
};

/// The longest frames that a player sees, without the graphics driver's part: none may take more than 16 ms. By the slot
/// of a restaurant's level: its first ten seconds after the launch and once more, its end, and the first second back on
/// the island.
void firstFrames(benchmark::State& state) {
    const int slot = int(state.range(0));
    engine::Window window({.width = 320, .height = 180, .offscreen = true});
    double driver = 0, start = 0, worst = 0;
    for (auto _ : state) {
        TestGame game({.page = "Main", .prepare = [&] {
                           TestIsland::wonUpTo(slot)();
                           engine::App::current()->parts().painter =
                               std::make_unique<WatchedPainter>(window.painter(), driver);
                       }});
        game.engine().onStep = [&] {
            worst = std::max(worst, threadMilliseconds() - start - driver);
            engine::post([&] { start = threadMilliseconds(); });  // as the next frame begins
        };
        const auto note = [&](const std::string& moment, const std::function<void()>& play) {
            worst = 0;
            play();
            state.counters[moment] = worst;
        };
        for (const std::string visit : {"first", "again"}) {
            TestIsland island(game);
            island.tapSlot(slot);
            island.waitFor("LevelBeginController");
            game.advance(1);
            game.tap("frame/start");
            game.until([] { return TestGame::page() == "P001_Chef"; }, 15);
            game.waitForPage();
            note(visit, [&] {
                TestLevel level(game);
                level.cookUntil([&] { return level.fsm().inGameTime > 10; });
            });
            note(visit + " end", [&] {
                TestLevel::fsm().map->TestPass();
                game.until([] { return TestGame::isOpen("PopupBillWin"); }, 15);
            });
            game.advance(3);
            game.tap("frame/buttons/leave/continue");
            game.until([] { return TestGame::page() == "Main"; }, 15);
            game.waitForPage();
            note(visit + " back", [&] { game.advance(1); });
        }
    }
}
BENCHMARK(firstFrames)->Arg(15)->Arg(40)->Arg(80)->Arg(120)->Arg(130)->Iterations(1)->Unit(benchmark::kSecond);

}
