#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/draw/draw_list.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "tests/support/level/test_restaurant.h"

namespace {

using enum TestDiner::Area;

double threadMicroseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) / 1e3;
}

/// Rules, views and drawing up to the graphics driver: four guests wait and all cookers run, and every tenth frame a
/// tap sends food flying or into the bin. That is three times the pace of a fast player.
void frameOfTheBusiestKitchen(benchmark::State& state) {
    TestGame game(TestDiner::options(TestDiner::kWholeMenu, 2));
    TestDiner diner(game);
    diner.fillSpots();
    zr::Map& map = *diner.fsm().map;
    auto& shelf = static_cast<zr::DishAreaComponent&>(*map.findAreaById(kShelf)->areaComponents.front());
    const auto clear = [&](int areaId) {
        map.triggerAreaComponent(map.findAreaById(areaId)->areaComponents.front(), zr::AreaComponentAction::THROW_FOOD,
                                 false);
    };
    const std::unique_ptr<engine::Painter> painter = engine::makeNullPainter();
    const TestDiner::Area taps[] = {kBuns, kPatties, kBuns, kLettuce, kPatties, kLettuce};
    engine::drawWorld(*painter);  // in the game the first picture is drawn behind the loading screen
    std::vector<double> costs;
    int frame = 0;
    for (auto _ : state) {
        const double begin = threadMicroseconds();
        const int turn = frame / 10 % 6;
        if (frame % 10 == 0) {
            if (turn == 0) {
                for (const int plate : {kPlate, kSecondPlate}) clear(plate);
                for (const int pan : {kPan, kSecondPan})
                    if (map.findAreaById(pan)->cookers().front()->isFoodScorch()) clear(pan);
                if (shelf.count > 0) shelf.takeAll();
            }
            game.engine().press(zr::ZRAreaView::of(*map.findAreaById(taps[turn]))->getViewRect());
        } else if (frame % 10 == 1) {
            game.engine().release();
        } else {
            game.step();
        }
        engine::drawWorld(*painter);
        costs.push_back(threadMicroseconds() - begin);
        ++frame;
    }
    std::ranges::sort(costs);
    state.counters["99 % us"] = costs[costs.size() * 99 / 100];
    state.counters["worst us"] = costs.back();
    state.counters["draw calls"] = painter->counts.calls;
    if (!diner.isPlaying()) state.SkipWithError("the level ended");
}
BENCHMARK(frameOfTheBusiestKitchen)->Unit(benchmark::kMicrosecond)->Iterations(3600);

}
