#include "tests/playtest/levels.h"

#include <chrono>

#include "game/config/config_man.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/end_states.h"
#include "game/level/states/level_statistics_data.h"
#include "game/levelentry/market.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "tests/playtest/command.h"
#include "tests/playtest/jobs.h"
#include "tests/playtest/watch.h"
#include "tests/support/level/test_level.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;

constexpr engine::Seconds kGoodPace = 0.6, kSlowPace = 1.6, kBeginnersPace = 2.4;
constexpr float kLatestFirstOrder = 2;  // seconds of play: nobody likes to wait for work
constexpr int kKitchenItem = 1;
constexpr size_t kLevelsForEverybody = 12;  // the first of the game: a slow player wins them too
constexpr size_t kLevelsForBeginners = 21;  // a beginner wins their first stars: there is little to buy yet

/// Returns the level's line of the report, whether it was won, and the seconds of game time that all of it took.
Any play(int id, engine::Seconds pace, bool upgraded, uint64_t seed) {
    const auto prepare = [=] {
        TestLevel::reach(id)();
        buyRecommended(id, upgraded ? Upgrades::KitchenItems : Upgrades::None);
    };
    TestGame game({.level = engine::toText(id), .prepare = prepare, .seed = seed});
    std::optional<float> firstOrder;
    zr::subscribe({zr::on<zr::CUSTOMER_ORDER>([&] {
        if (!firstOrder) firstOrder = TestLevel::customers().getRealTotalElapseTime();
    })});
    TestLevel level(game);
    Watch watch;
    watch.look();
    level.cookUntil([] { return false; }, pace);
    const float length = level.fsm().inGameTime;
    level.letRunOut();

    const zr::LevelDataMan& score = level.score();
    const auto& statistics = score.getLevelStatisticData().data;
    const bool won = level.fsm().isInState(zr::WinState::kName);
    char line[200];
    std::snprintf(
        line, sizeof line, "%d at %.1f s: %-4s %4d of %4d %-10s %4.0f s %4d coins %3d taps, %d burnt, %d left", id,
        pace, won ? "won" : "LOST", score.getPassCount(), score.getPassTargetCount(),
        std::string(engine::enumNames<zr::ELevelPassType>().nameOf(level.fsm().getLevelConfig()->levelPassType))
            .c_str(),
        length, score._coinCount, statistics.valid_action, statistics.burned_food_count,
        statistics.customer_leaving_count);
    if (!won) ADD_FAILURE() << line;
    if (firstOrder > kLatestFirstOrder) ADD_FAILURE() << id << ": the first order comes after " << *firstOrder << " s";
    watch.comeToRest(game);
    return Any::Map{{"line", std::string(line)}, {"won", won}, {"seconds", double(engine::clock().frame) / 60}};
}

}

std::vector<int> allLevels() {
    TestGame game("Main");
    std::vector<int> ids;
    for (const std::string& map : zr::ConfigMan::getInstance()->mapIdOrders)
        for (const auto* row : zr::LevelConfigTemplateByte::Lis())
            if (const int id = engine::parseInt(row->key); engine::toText(id / 1000) == map) ids.push_back(id);
    return ids;
}

void buyRecommended(int levelId, Upgrades upgrades) {
    if (upgrades == Upgrades::None) return;
    const int map = levelId / 1000;
    zr::MapmarketController::getInstance()->UnlockMap(engine::toText(map));
    for (zr::MapMarketItemData& item :
         zr::MapmarketController::getInstance()->IslandMarket.find(engine::toText(map))->items)
        for (int level = 1; level <= zr::MapMarketItemData::kHighestLevel; ++level) {
            const auto* row = zr::MapmarketController::GetConfigByData(map, item.name, level - 1);
            const bool isWanted = upgrades == Upgrades::All || row->type == kKitchenItem;
            if (!isWanted || row->recommendLevel / 10 >= levelId / 10) break;
            item.ForceUnlock();
            item.CurrentLevel(level);
        }
}

int levels(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--map", "--level", "--pace", "--star", "--upgraded"});
    if (!arguments.plain().empty()) throw std::runtime_error("levels takes only switches");
    const int onlyMap = int(arguments.number("--map", 0)), onlyLevel = int(arguments.number("--level", 0));
    const int onlyStar = int(arguments.number("--star", 0));
    const bool upgraded = arguments.number("--upgraded", 0) != 0;
    const uint64_t seed = arguments.seed();

    std::vector<Job> jobs;
    const auto add = [&](std::span<const int> ids, engine::Seconds pace) {
        for (const int id : ids)
            if ((!onlyMap || id / 1000 == onlyMap) && (!onlyLevel || id == onlyLevel) &&
                (!onlyStar || id % 10 == onlyStar))
                jobs.push_back(
                    {concat("levels --level ", id, " --pace ", pace, " --upgraded ", int(upgraded), " --seed ", seed),
                     [=] { return play(id, pace, upgraded, seed); }});
    };
    const std::vector<int> ids = allLevels();
    add(ids, arguments.number("--pace", kGoodPace));
    if (arguments.text("--pace").empty()) {
        add(std::span(ids).first(kLevelsForEverybody), kSlowPace);
        std::vector<int> firstStars(ids.begin(), ids.begin() + kLevelsForBeginners);
        std::erase_if(firstStars, [](int id) { return id % 10 != 1; });
        add(firstStars, kBeginnersPace);
    }
    if (jobs.empty()) throw std::runtime_error("there is no such map or level");

    const auto begin = std::chrono::steady_clock::now();
    const std::vector<Outcome> outcomes = runJobs(jobs);
    const std::chrono::duration<double> realTime = std::chrono::steady_clock::now() - begin;
    int won = 0;
    double gameTime = 0;
    for (const Outcome& outcome : outcomes) {
        if (outcome.result.isNone()) continue;
        std::puts(outcome.result["line"].get<std::string>().c_str());
        won += outcome.result["won"].get<bool>();
        gameTime += outcome.result["seconds"].get<double>();
    }
    return conclude(concat(won, " of ", jobs.size(), " won, at ", int(gameTime / realTime.count()), " times real time"),
                    outcomes);
}

}
