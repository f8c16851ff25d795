#include "tests/playtest/journey.h"

#include "engine/data/files.h"
#include "game/state/economy/game_data_manager.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/playtest/command.h"
#include "tests/playtest/watch.h"
#include "tests/support/events/test_events.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/test_player.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;

constexpr int kMostTries = 3;
constexpr int kSlotAfterTheDiner = 16, kWholeWorld = 1000;
/// What the diary of a whole journey must hold.
constexpr const char* kFeatures[] = {"login bonus",
                                     "achievements",
                                     "wheel",
                                     "tasks",
                                     "task chests",
                                     "videos",
                                     "announcements",
                                     "event previews",
                                     "beginner gift 3",
                                     "collection gift 3",
                                     "marathon boxes",
                                     "levels with the boosts of streak stage 3",
                                     "ends of event kind 10",
                                     "ends of event kind 17",
                                     "ends of event kind 45"};

/// Tells the steps of all lessons apart.
std::string stepNow() {
    const auto top = PopupWindow::PopupWindowBase::getTopWindow();
    const engine::Vec2 hand = TestGuide::hand().value_or(engine::Vec2{});
    const std::string lesson = TestGame::page() == "Main"
                                   ? concat(zr::GuiderMan::getInstance()->CurrentGuid())
                                   : concat(TestPlayer::nextSlot(), " ", int(hand.x / 100), " ", int(hand.y / 100));
    return concat(lesson, " ", top ? top->Name() : "", " ", TestGuide::tip());
}

/// Returns the lines of the report. With `kills`, the process dies once in every step of every lesson. Keeps a save of
/// each slot in `saves`, unless that is "".
Any travel(int until, bool kills, uint64_t seed, const std::string& saves) {
    TestGame game({.prepare = TestEvents::useWeeklyCalendar, .lessons = true, .launched = false, .seed = seed});
    TestPlayer player(game);
    Watch watch;
    std::set<std::string> killedIn;
    const auto save = [&](int slot) {
        const std::string folder = concat(saves, "/", slot);
        if (!saves.empty() && !engine::files::exists(folder)) game.keepSave(folder);
    };
    save(0);
    player.onMap = [&] {
        watch.comeToRest(game);
        save(TestPlayer::nextSlot());
    };
    player.beforeHand = [&] {
        if (!kills || !killedIn.insert(stepNow()).second) return true;
        game.kill();
        watch = {};
        return false;
    };
    game.waitForPage();

    Any::List lines;
    const TestPlayer::Diary& diary = player.diary;
    const auto hasArrived = [&] { return TestPlayer::isAtTheEnd() || TestPlayer::nextSlot() > until; };
    while (!hasArrived() && !testing::Test::HasFailure()) {
        const int round = TestPlayer::round();
        player.playUntil([&] { return TestGame::isIdle() && (TestPlayer::round() != round || hasArrived()); });
        char line[200];
        std::snprintf(line, sizeof line, "round %2d: day %2d, %3d wins, %2d losses, %5d coins, %3d gems, %2d upgrades",
                      round, diary.days, diary.wins, diary.losses,
                      zr::GameDataManager::GetCoinNumberActual(zr::CoinType::CoinType1),
                      zr::GameDataManager::GetCoinNumberActual(zr::CoinType::Diamond), diary.upgrades);
        lines.emplace_back(std::string(line));
    }
    for (const auto& [level, losses] : diary.lossesOf) {
        lines.emplace_back(concat("lost ", level, " ", losses, " times"));
        if (losses >= kMostTries) ADD_FAILURE() << level << " needs more than " << kMostTries << " tries";
    }
    if (kills && until >= kSlotAfterTheDiner && player.diary.claims["energy"] == 0)  // the kills have used it up
        ADD_FAILURE() << "no energy was ever claimed";
    if (TestPlayer::isAtTheEnd())
        for (const char* feature : kFeatures)
            if (player.diary.claims[feature] == 0) ADD_FAILURE() << "nothing was ever claimed of: " << feature;
    std::string last = concat("followed the hand ", diary.handsFollowed, " times, killed ", killedIn.size(), " times");
    for (const auto& [feature, count] : diary.claims) last += concat(", ", feature, " ", count);
    lines.emplace_back(last);
    return lines;
}

}

Job wholeJourney(const std::string& saves, uint64_t seed) {
    return {concat("journey --kills 0 --seed ", seed), [=] { return travel(kWholeWorld, false, seed, saves); }};
}

int journey(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--until", "--kills", "--saves"});
    if (!arguments.plain().empty()) throw std::runtime_error("journey takes only switches");
    const int until = int(arguments.number("--until", kWholeWorld));
    const uint64_t seed = arguments.seed();
    const std::string saves = arguments.text("--saves");

    std::vector<Job> jobs;
    const auto add = [&](int last, bool kills) {
        jobs.push_back({concat("journey --until ", last, " --kills ", int(kills), " --seed ", seed),
                        [=] { return travel(last, kills, seed, kills ? "" : saves); }});
    };
    add(until, arguments.number("--kills", 0) != 0);
    if (arguments.text("--kills").empty()) add(std::min(until, kSlotAfterTheDiner), true);

    const std::vector<Outcome> outcomes = runJobs(jobs);
    for (size_t i = 0; i < jobs.size(); ++i) {
        std::puts(jobs[i].repeat.c_str());
        for (const Any& line : outcomes[i].result.list()) std::printf("  %s\n", line.get<std::string>().c_str());
    }
    return conclude("journeys", outcomes);
}

}
