/*
 * Measures four steps of the configuration: loading the tables, finding a text, building a level
 * and building a map. Each benchmark starts a Game on the content folder; three do so ahead of the
 * measured loop, while loadAllTables takes a fresh one in each pass, so that no pass profits from
 * the tables of the one before.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/app/app.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/all.h"
#include "game/config/tables/general.h"
#include "game/game.h"

namespace {

struct Game {
    // The lambda runs before the App starts, so its start is already without log output.
    engine::App app{[] {
        engine::Setup setup = zr::baseSetup();
        setup.content = {CONTENT_FOLDER};
        engine::setLogOutput(false);
        return setup;
    }()};
};

/// All tables of a launch take less than 100 ms; here even all that there are.
void loadAllTables(benchmark::State& state) {
    for (auto _ : state) {
        Game game;  // whose start does not count
        const auto start = std::chrono::steady_clock::now();
        for (const zr::TableInfo& table : zr::allTables()) benchmark::DoNotOptimize(table.loaded());
        // Counts because of UseManualTime() below; the start of the Game stays out of it.
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(loadAllTables)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

void findText(benchmark::State& state) {
    Game game;
    for (auto _ : state) benchmark::DoNotOptimize(zr::LocaleTemplateByte::Tem({"UI_button_continue"}));
}
BENCHMARK(findText);

/// Less than 5 ms.
void buildLevel(benchmark::State& state) {
    Game game;
    const auto man = zr::ConfigMan::getInstance();
    // Done ahead, so the loop measures the level alone.
    man->loadMapDataConfig("5");
    for (auto _ : state) benchmark::DoNotOptimize(man->getLevelGameConfig("5153"));
}
BENCHMARK(buildLevel)->Unit(benchmark::kMicrosecond);

/// Once for each map and run.
void buildMap(benchmark::State& state) {
    Game game;
    const auto man = zr::ConfigMan::getInstance();
    for (auto _ : state) benchmark::DoNotOptimize(man->loadMapDataConfigJSON("5"));
}
BENCHMARK(buildMap)->Unit(benchmark::kMicrosecond);

}
