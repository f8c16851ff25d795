#include "tests/playtest/journey.h"

#include "engine/data/files.h"
#include "game/activities/activity_id.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"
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
constexpr engine::Seconds kGoodPace = 1, kAveragePace = 1.4;  // between two taps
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

/// A collection runs all the time, whose gifts can be made to wait.
void useLongCalendar() {
    constexpr int64_t kAlways = 60 * TestEvents::kDay;
    TestEvents::setCalendar({{zr::ActivityId::COMMON_COLLECTION, 7, -1, kAlways},
                             {zr::ActivityId::MARATHON, 1, -1, kAlways},
                             {zr::ActivityId::BOOSTS_WIN, 1, -1, kAlways}});
}

/// The next launch greets the player with a gift, and has other steps than an ordinary one. False while there is no event.
bool letGiftWait() {
    const auto event = zr::CommonCollectionActivity::find();
    if (!event) return false;
    auto& progress = event->getData();
    progress.claimedRewards.assign(progress.milestones.size(), zr::Flag(false));
    progress.itemCount = 0;
    progress.addCollectionItemCount(progress.milestones.front().goals);
    zr::PlayerPrefsEx::Save();
    return true;
}

/// Returns the lines of the report. With `kills`, the process dies once in every step of the diner's lessons, and twice
/// in every step of all lessons on the map: the second time while an event's gift is waiting. Keeps a save of each slot
/// in `saves`, unless that is "".
Any travel(int until, bool kills, uint64_t seed, const std::string& saves) {
    TestGame game({.prepare = kills ? useLongCalendar : TestEvents::useWeeklyCalendar,
                   .lessons = true,
                   .launched = false,
                   .seed = seed});
    TestPlayer player(game, kills ? kAveragePace : kGoodPace);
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
    const auto isTimeToDie = [&] {
        const bool isOnMap = TestGame::page() == "Main";
        if (!isOnMap && TestPlayer::nextSlot() > kSlotAfterTheDiner) return false;
        const std::string step = stepNow(), withGift = step + ", a gift waits";
        return killedIn.insert(step).second ||
               (isOnMap && !killedIn.contains(withGift) && letGiftWait() && killedIn.insert(withGift).second);
    };
    player.beforeHand = [&] {
        if (!kills || !isTimeToDie()) return true;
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
    if (TestPlayer::isAtTheEnd() && !kills)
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
    if (arguments.text("--kills").empty()) add(until, true);

    const std::vector<Outcome> outcomes = runJobs(jobs);
    for (size_t i = 0; i < jobs.size(); ++i) {
        std::puts(jobs[i].repeat.c_str());
        for (const Any& line : outcomes[i].result.list()) std::printf("  %s\n", line.get<std::string>().c_str());
    }
    return conclude("journeys", outcomes);
}

}
