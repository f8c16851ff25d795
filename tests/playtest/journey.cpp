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
constexpr engine::Seconds kGoodPace = 1, kAveragePace = 1.4, kSlowPace = 2.2;  // between two taps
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
                                     "offers to sign in",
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

/// How often the game interrupts somebody who does not pay.
struct Peace {
    int returns = 0, adverts = 0;
    std::map<int, int> offers;  ///< by visit
    size_t mostPopups = 0;      ///< that opened by themselves at one arrival

    explicit Peace(const std::vector<TestPlayer::Arrival>& arrivals) {
        for (const auto& arrival : arrivals) {
            returns += !arrival.level.empty();
            adverts += arrival.adverts;
            offers[arrival.visit] += arrival.offers();
            mostPopups = std::max(mostPopups, arrival.popups.size());
        }
    }
    int visitsWith(int atLeast) const {
        return int(std::ranges::count_if(offers, [=](const auto& visit) { return visit.second >= atLeast; }));
    }
    void check() const {
        if (adverts * 5 > returns) ADD_FAILURE() << "adverts come more often than at every fifth return to the map";
        if (visitsWith(2) * 2 > int(offers.size())) ADD_FAILURE() << "most visits bring more than one offer";
    }
    std::string text() const {
        return concat(returns, " returns to the map in ", offers.size(), " visits: ", adverts, " adverts, ",
                      visitsWith(1), " visits with an offer, ", visitsWith(2), " with several, at most ", mostPopups,
                      " popups in a row");
    }
};

struct Trip {
    int until = kWholeWorld;
    bool kills = false;
    uint64_t seed = 1;
    std::string saves = "";
    engine::Seconds pace = kGoodPace;
    int levelsAVisit = TestPlayer::kLevelsADay;
};

/// Returns the lines of the report. With `kills`, the process dies once in every step of the diner's lessons, and twice
/// in every step of all lessons on the map: the second time while an event's gift is waiting. Keeps a save of each slot
/// in `saves`, unless that is "".
Any travel(const Trip& trip) {
    const auto& [until, kills, seed, saves, pace, levelsAVisit] = trip;
    TestGame game({.prepare = kills ? useLongCalendar : TestEvents::useWeeklyCalendar,
                   .lessons = true,
                   .launched = false,
                   .seed = seed});
    TestPlayer player(game, pace, levelsAVisit);
    Watch watch;
    std::set<std::string> killedIn;
    const auto save = [&](int slot) {
        const std::string folder = concat(saves, "/", slot);
        if (!saves.empty() && !engine::files::exists(folder)) game.keepSave(folder);
    };
    save(0);
    int coinsLeft = 0;  // before a box brings the next restaurant's gift, or the next island's purse
    player.onMap = [&] {
        watch.comeToRest(game);
        save(TestPlayer::nextSlot());
        coinsLeft = zr::GameDataManager::GetCoinNumberActual(zr::CoinType::CoinType1);
        for (const auto& [level, losses] : player.diary.lossesOf)
            if (losses >= kMostTries) ADD_FAILURE() << level << " needs more than " << kMostTries << " tries";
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
                      round, diary.days, diary.wins, diary.losses, coinsLeft,
                      zr::GameDataManager::GetCoinNumberActual(zr::CoinType::Diamond), diary.upgrades);
        lines.emplace_back(std::string(line));
    }
    for (const auto& [level, losses] : diary.lossesOf)
        lines.emplace_back(concat("lost ", level, " ", losses, " times"));
    if (kills && until >= kSlotAfterTheDiner && player.diary.claims["energy"] == 0)  // the kills have used it up
        ADD_FAILURE() << "no energy was ever claimed";
    const Peace peace(diary.arrivals);
    lines.emplace_back(peace.text());
    if (TestPlayer::isAtTheEnd() && !kills) {
        peace.check();
        for (const char* feature : kFeatures)
            if (player.diary.claims[feature] == 0) ADD_FAILURE() << "nothing was ever claimed of: " << feature;
    }
    std::string last = concat("followed the hand ", diary.handsFollowed, " times, killed ", killedIn.size(), " times");
    for (const auto& [feature, count] : diary.claims) last += concat(", ", feature, " ", count);
    lines.emplace_back(last);
    return lines;
}

}

Job wholeJourney(const std::string& saves, uint64_t seed) {
    return {concat("journey --kills 0 --seed ", seed), [=] { return travel({.seed = seed, .saves = saves}); }};
}

int journey(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--until", "--kills", "--saves", "--pace", "--visit"});
    if (!arguments.plain().empty()) throw std::runtime_error("journey takes only switches");
    const int until = int(arguments.number("--until", kWholeWorld));
    const uint64_t seed = arguments.seed();
    const std::string saves = arguments.text("--saves");
    const int levelsAVisit = int(arguments.number("--visit", TestPlayer::kLevelsADay));
    if (levelsAVisit < 1) throw std::runtime_error("a visit has a level at least");

    std::vector<Job> jobs;
    const auto add = [&](bool kills, engine::Seconds usualPace, const std::string& folder = "") {
        const Trip trip{until, kills, seed, folder, arguments.number("--pace", usualPace), levelsAVisit};
        jobs.push_back({concat("journey --until ", until, " --kills ", int(kills), " --pace ", trip.pace, " --visit ",
                               levelsAVisit, " --seed ", seed),
                        [=] { return travel(trip); }});
    };
    if (arguments.number("--kills", 0) == 0) add(false, kGoodPace, saves);
    if (arguments.number("--kills", 1) != 0) add(true, kAveragePace);
    if (arguments.text("--kills").empty() && arguments.text("--pace").empty()) add(false, kSlowPace);

    const std::vector<Outcome> outcomes = runJobs(jobs);
    for (size_t i = 0; i < jobs.size(); ++i) {
        std::puts(jobs[i].repeat.c_str());
        for (const Any& line : outcomes[i].result.list()) std::printf("  %s\n", line.get<std::string>().c_str());
    }
    return conclude("journeys", outcomes);
}

}
