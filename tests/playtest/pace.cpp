#include <fstream>

#include "engine/data/json.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/end_states.h"
#include "tests/playtest/command.h"
#include "tests/playtest/jobs.h"
#include "tests/playtest/levels.h"
#include "tests/support/level/test_level.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;

/// Seconds since the first order.
struct Guests {
    double all = 0, nobody = 0, pause = 0, longestPause = 0, waiting = 0;

    void pass(double seconds, size_t count) {
        if (count == 0 && all == 0) return;
        all += seconds;
        waiting += seconds * double(count);
        nobody += count == 0 ? seconds : 0;
        pause = count == 0 ? pause + seconds : 0;
        longestPause = std::max(longestPause, pause);
    }
};

Any play(int id, engine::Seconds pace, Upgrades upgrades, uint64_t seed) {
    const auto prepare = [=] {
        TestLevel::reach(id)();
        buyRecommended(id, upgrades);
    };
    TestGame game({.level = engine::toText(id), .prepare = prepare, .seed = seed});
    TestLevel level(game);
    Guests guests;
    double last = engine::clock().realSeconds;
    const auto look = [&] {
        const double now = engine::clock().realSeconds;
        guests.pass(now - last, TestLevel::customers().getWaitingCustomers().size());
        last = now;
        return false;
    };
    level.cookUntil(look, pace);
    const double length = level.fsm().inGameTime;
    level.letRunOut();
    const zr::LevelDataMan& score = level.score();
    return Any::Map{
        {"id", id},
        {"pace", pace},
        {"won", int(level.fsm().isInState(zr::WinState::kName))},
        {"goal",
         std::string(engine::enumNames<zr::ELevelPassType>().nameOf(level.fsm().getLevelConfig()->levelPassType))},
        {"count", score.getPassCount()},
        {"target", score.getPassTargetCount()},
        {"coins", score._coinCount},
        {"length", length},
        {"somebody", guests.all > 0 ? 1 - guests.nobody / guests.all : 0.0},
        {"pause", guests.longestPause},
        {"waiting", guests.all > 0 ? guests.waiting / guests.all : 0.0}};
}

void printMeans(const std::string& name, const std::vector<const Any*>& plays) {
    const auto mean = [&](const char* column) {
        double sum = 0;
        for (const Any* play : plays) sum += (*play)[column].get<double>();
        return sum / double(plays.size());
    };
    std::printf(
        "%s: %3.0f %% of %3zu won, somebody waits %3.0f %% of the time, longest pause %4.1f s, %.1f guests wait, "
        "%3.0f s, %4.0f coins\n",
        name.c_str(), 100 * mean("won"), plays.size(), 100 * mean("somebody"), mean("pause"), mean("waiting"),
        mean("length"), mean("coins"));
}

}

int pace(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--map", "--level", "--star", "--paces", "--upgraded", "--out"});
    if (!arguments.plain().empty()) throw std::runtime_error("pace takes only switches");
    const int onlyMap = int(arguments.number("--map", 0)), onlyLevel = int(arguments.number("--level", 0));
    const int onlyStar = int(arguments.number("--star", 0)), upgraded = int(arguments.number("--upgraded", 2));
    const std::string paces = arguments.text("--paces").empty() ? "1,1.4,1.8" : arguments.text("--paces");
    const uint64_t seed = arguments.seed();

    std::vector<Job> jobs;
    for (const int id : allLevels())
        for (const std::string& pace : engine::split(paces, ","))
            if ((!onlyMap || id / 1000 == onlyMap) && (!onlyLevel || id == onlyLevel) &&
                (!onlyStar || id % 10 == onlyStar))
                jobs.push_back(
                    {concat("pace --level ", id, " --paces ", pace, " --upgraded ", upgraded, " --seed ", seed),
                     [=] { return play(id, std::stod(pace), Upgrades(upgraded), seed); }});
    if (jobs.empty()) throw std::runtime_error("there is no such map or level");

    const std::vector<Outcome> outcomes = runJobs(jobs);
    std::ofstream out(arguments.text("--out"));
    std::map<std::string, std::vector<const Any*>> groups;
    for (const Outcome& outcome : outcomes) {
        if (outcome.result.isNone()) continue;
        if (out) out << engine::writeJson(outcome.result) << "\n";
        const int id = outcome.result["id"].get<int>();
        char name[60];
        std::snprintf(name, sizeof name, "star %d at %.1f s, map ", id % 10, outcome.result["pace"].get<double>());
        groups[concat(name, id / 1000)].push_back(&outcome.result);
        groups[concat(name, "*")].push_back(&outcome.result);
    }
    for (const auto& [name, plays] : groups) printMeans(name, plays);
    return conclude("plays", outcomes);
}

}
