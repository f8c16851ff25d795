/*
 * Runs the event manager through launches of a test game and checks which events open, wait, end
 * and pay. A test typically sets a calendar through TestEvents, has the game fetch it or restarts
 * the game, moves the clock, and then reads the outcome from the manager, the saved activity data,
 * the gem count or the pending reward text. What the first launch needs goes into prepare, and a
 * table overlay is declared ahead of the game that uses it. Calendar times are seconds counted
 * from the moment the calendar is set.
 */
#include "game/activities/activity_man.h"

#include "engine/net/request.h"
#include "game/activities/streak/streak_activity.h"
#include "game/services/server_config_manager.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/entrance_icon.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/table_overlay.h"
#include "tests/support/test_features.h"

using namespace zr;

namespace {

constexpr int kCollection = ActivityId::COMMON_COLLECTION, kStreak = ActivityId::BOOSTS_WIN;
constexpr int64_t kHour = TestEvents::kHour, kDay = TestEvents::kDay;

ActivityMan& activities() { return *ActivityMan::getInstance(); }
int64_t now() { return GameUtil::GetTimeStampL(); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
std::string pendingReward() { return PlayerPrefsEx::GetString("activityEndReward"); }
int items() { return TestCollection::activity().getData().itemCount; }

TEST(ActivityBase, IsOpenWithinItsWindowAndPlaysUntilItsDisplay) {
    TestGame game(TestCollection::options());
    // Offsets are seconds from now, and a displayEnd below zero means none. Both ends of the
    // window belong to it: {0, 9} and {-9, 0} are open. In {-9, 0, 5} a display end is given, and
    // then the second of end still counts as open but no longer as play.
    const struct {
        int begin, end, displayEnd;
        bool isOpen, isProgressing;
    } cases[] = {{1, 9, -1, false, false},   {0, 9, -1, true, true},  {-9, 0, -1, true, true},
                 {-9, -1, -1, false, false}, {-9, 0, 5, true, false}, {-9, -5, -1, false, false}};
    for (const auto& c : cases) {
        ActivityBase activity;
        activity.loadServerConfig({.begin = now() + c.begin,
                                   .displayEnd = c.displayEnd < 0 ? -1 : now() + c.displayEnd,
                                   .end = now() + c.end});
        EXPECT_EQ(activity.isOpen(), c.isOpen) << c.begin << " " << c.end;
        EXPECT_EQ(activity.isProgressing(), c.isProgressing) << c.begin << " " << c.end;
    }
}

TEST(ActivityBase, APopupThatCannotOpenIsNotWaitedForAndIntervalsHold) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    ActivityBase activity;
    activity.loadServerConfig({.instanceId = "x", .displayEnd = -1, .end = now() + 9 * kDay});
    // A popup whose prefab is missing reports false and leaves no record, so the loop's first
    // check for "day" still passes.
    EXPECT_FALSE(activity.doNoticeOrMainPopup("day", TestCollection::kPopup, false, "key", "No/Such.prefab"));
    EXPECT_FALSE(activity.checkPopupInterval("key", "week"));
    // One key is tracked per interval: the record made for "day" does not block "life" or "login".
    for (const char* interval : {"day", "life", "login"}) {
        EXPECT_TRUE(activity.checkPopupInterval("key", interval)) << interval;
        activity.recordPopup("key", interval);
        EXPECT_FALSE(activity.checkPopupInterval("key", interval)) << interval;
    }
    TestEvents::pass(game, kDay);
    EXPECT_TRUE(activity.checkPopupInterval("key", "day"));
    EXPECT_FALSE(activity.checkPopupInterval("key", "life"));
}

TEST(ActivityMan, EventsFollowEachOtherOnOnePageWithOneObjectEach) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    // A row holds activity, local id, begin and end. After one hour collection 7 and the first
    // streak run, collection 8 is due but must wait for 7, and the second streak has not begun.
    // That makes two activities and one waiting, however often the calendar is worked through.
    TestEvents::setCalendar({{kCollection, 7, -1, 3 * kDay},
                             {kCollection, 8, kHour, 4 * kDay},
                             {kStreak, 1, kHour, 2 * kHour},
                             {kStreak, 1, 2 * kHour, kDay}});
    TestEvents::fetch(game);
    EXPECT_FALSE(activities().getActivity(kStreak));
    TestEvents::pass(game, kHour);
    for (int pages = 0; pages < 10; ++pages) activities().CalculateActivities(true);
    EXPECT_EQ(activities().allActivities.size(), 2u);
    EXPECT_EQ(activities().waitingActivitys.size(), 1u);

    // Both streak runs share the key winning_streak; the 7 stored here must not leak into the
    // second run, which starts an hour later at 0.
    ActivityDataJson streak = *storage().getActivityData("winning_streak")->data;
    streak.passed = 7;
    storage().setActivityData("winning_streak", streak);
    TestEvents::pass(game, kHour);
    EXPECT_TRUE(activities().isActivityOpen(kStreak));
    EXPECT_EQ(storage().getActivityData("winning_streak")->data->passed, 0);

    TestEvents::end(game, kCollection);
    EXPECT_EQ(TestCollection::activity().getActivityLocalId(), 8);
    EXPECT_TRUE(TestCollection::activity().isOpen());
}

TEST(ActivityMan, AStreakThatHadToWaitForAnotherGoesOnWhereItStood) {
    TableOverlay tables;
    std::vector<EventConfigTemlate> events;
    std::vector<BoostsWinConfigTemplate> streaks;
    for (const int localId : {1, 2}) {
        const std::string name = engine::toText(localId);
        events.push_back(
            {.key = name, .activityId = kStreak, .localId = localId, .activityName = name, .openLevel = -1});
        streaks.push_back(
            {.key = name, .activityId = kStreak, .localId = localId, .openLevel = -1, .milestone1Num = 9});
    }
    tables.write<EventConfigTemlateByte>(events);
    tables.write<BoostsWinConfigTemplateByte>(streaks);
    ActivityDataJson run;
    run.unlock = 1;
    run.passed = 7;
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestCollection::options().prepare();
                       // Streak 2 began a day ago and has a saved run of 7, yet streak 1 goes
                       // first; when that ends, streak 2 takes over with the 7 instead of starting
                       // from 0.
                       TestEvents::setCalendar({{kStreak, 1, -1, kHour}, {kStreak, 2, -kDay, kDay}});
                       storage().setActivityData("2", run);
                   }});
    TestIsland island(game);
    EXPECT_EQ(activities().getActivity(kStreak)->getStorageKey(), "1");
    TestEvents::end(game, kStreak);
    EXPECT_EQ(activities().getActivity<StreakActivity>(kStreak)->passed, 7);
    EXPECT_EQ(storage().getActivityData("2")->data->passed, 7);
}

TEST(ActivityMan, AnEventWithoutItsDesignRowMakesNoActivity) {
    TableOverlay tables;
    // The table has a row for collection 8 alone, while the default calendar brings 7. No activity
    // is made, and the chain must still come to its end.
    tables.write<CollectionactivityConfigTemlateByte>({{.key = "1", .activityId = kCollection, .localId = 8}});
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestCollection::options().prepare();
                   }});
    TestIsland island(game);
    EXPECT_FALSE(activities().getActivity(kCollection));
    EXPECT_TRUE(TestCollection::hasChainEnded(game));
}

TEST(ActivityMan, EndsWhileTheGameIsClosedPayAllThatWasReachedOnce) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    TestEvents::setCalendar({{kCollection, 7, -1, kHour / 2}, {ActivityId::MARATHON, 1, -1, kHour}});
    TestEvents::fetch(game);
    TestCollection::activity().addCollectionItemCount(150);
    // The first reward is claimed before the gems are counted, so the 35 are what both events
    // still owed.
    TestCollection::activity().getData().claimReward(0);
    ActivityDataJson run = *storage().getActivityData("marathon")->data;
    run.passed = 3;
    run.choice = -1;
    storage().setActivityData("marathon", run);
    const int before = gems();

    // Two hours take both events past their ends while the game is closed; with the calendar
    // empty, the saved data has to tell what is owed.
    game.restart([] {
        engine::clock().advance(2 * kHour);
        TestEvents::setCalendar({});  // which has forgotten both
    });
    TestIsland(game).closePopups();
    EXPECT_EQ(gems(), before + 10 + 20 + 5);
    EXPECT_FALSE(storage().getActivityData("food_rush"));
    game.restart();
    TestIsland(game).closePopups();
    EXPECT_EQ(gems(), before + 35);
}

TEST(ActivityMan, TheFourthAndFifthMilestonePayTheirOwnRewards) {
    TableOverlay tables;
    CollectionactivityConfigTemlate row{.key = "1", .activityId = kCollection, .localId = 7};
    // Milestones 1 and 2 carry no reward and add nothing to the text. 39 items reach milestone 3,
    // 49 also milestone 4, and 50 meets milestone 5 exactly, which is enough.
    std::tie(row.milestone1, row.milestone2, row.milestone3, row.milestone4, row.milestone5) =
        std::tuple(10, 20, 30, 40, 50);
    row.milestone3Reward = "101,3";
    row.milestone4Reward = "101,4";
    row.milestone5Reward = "101,5";
    tables.write<CollectionactivityConfigTemlateByte>({row});
    for (const auto& [count, reward] : {std::pair(39, "[101,3]"), {49, "[101,3#101,4]"}, {50, "[101,3#101,4#101,5]"}}) {
        TestGame game({.page = "Main", .prepare = [&] {
                           tables.use();
                           TestCollection::options().prepare();
                       }});
        TestIsland island(game);
        TestCollection::activity().addCollectionItemCount(count);
        TestEvents::end(game, kCollection);
        EXPECT_EQ(pendingReward(), reward);
    }
}

TEST(ActivityMan, TheSameEventRunsTwiceOnOnePageAndPaysEachRun) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    // The first run ends at day 3; an hour and a day later it is an hour into day 4, inside the
    // second run, which begins without items though its local id is the same.
    TestEvents::setCalendar({{kCollection, 7, -1, 3 * kDay}, {kCollection, 7, 4 * kDay, 5 * kDay}});
    TestEvents::fetch(game);
    TestCollection::activity().addCollectionItemCount(30);
    TestEvents::end(game, kCollection);
    TestEvents::pass(game, kHour);
    TestEvents::pass(game, kDay);
    EXPECT_TRUE(TestCollection::activity().isOpen());
    EXPECT_EQ(items(), 0);
    EXPECT_TRUE((*CommonUI::Instance)->activityControl->object()->activeSelf());
    TestCollection::activity().addCollectionItemCount(80);
    TestEvents::end(game, kCollection);
    // The first 5 is from the earlier run with its 30 items. The second run's 80 items add 5, 10
    // and the 1,1 behind what was still pending.
    EXPECT_EQ(pendingReward(), "[101,5#101,5#101,10#1,1]");
}

TEST(ActivityMan, AWrongDateEndsNoEventBeforeTheServersTimeIsKnown) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    // A scripted reply that never comes leaves the request for the server's time open; the script
    // is taken away at once so that it does not catch later requests.
    engine::web().script = [](auto&) { return engine::Web::Scripted{.never = true}; };
    TimeSettingAsset::InitLoader();
    engine::web().script = nullptr;
    // By the local date the event is now over. After 5 seconds it may not end, as that date is
    // unconfirmed; after 15 the wait is given up and the local date counts.
    engine::clock().utcMilliseconds += 9 * kDay * 1000;
    game.advance(5);
    EXPECT_TRUE(storage().getActivityData("food_rush"));
    game.advance(10);  // the server does not answer at all
    EXPECT_FALSE(storage().getActivityData("food_rush"));
}

TEST(ActivityMan, AnotherVariantsEndCostsNoReward) {
    TestGame game(TestCollection::options(8));
    TestIsland island(game);
    TestCollection::activity().addCollectionItemCount(30);
    // Variant 8 is the one played, and the calendar ends 7 beside it. Both are over at the first
    // launch, which pays 5 for the 30 items; the second launch adds nothing.
    TestEvents::setCalendar({{kCollection, 7, -1, kHour}, {kCollection, 8, -1, kHour}});
    const int before = gems();
    for (int launches = 0; launches < 2; ++launches) {
        game.restart([] { engine::clock().advance(2 * kHour); });
        island.closePopups();
        EXPECT_EQ(gems(), before + 5);
    }
}

TEST(ActivityMan, TheServerHoldsAnEventBackWithoutTakingItsProgress) {
    TableOverlay tables;
    std::vector<EventConfigTemlate> rows;
    for (const int localId : {7, 8}) {
        EventConfigTemlate& row = rows.emplace_back();
        row.key = row.activityName = engine::toText(localId);
        row.activityId = kCollection;
        row.localId = localId;
        row.openLevel = -1;
        row.hide = localId == 7;
    }
    tables.write<EventConfigTemlateByte>(rows);
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestCollection::options().prepare();
                   }});
    TestIsland island(game);
    TestCollection::activity().addCollectionItemCount(30);
    TestEvents::setCalendar({{kCollection, 7, -1, kHour}});
    const int before = gems();
    // Restarts the game after the given seconds with a server whose switch reply has activity 1,
    // which makes IsOpenActivity false. An empty answer leaves a call unscripted. The tables are
    // put in place again for each launch.
    const auto launchHeldBack = [&](int64_t later) {
        game.restart([&] {
            tables.use();
            engine::clock().advance(double(later));
            dynamic_cast<backstage::LocalHost&>(engine::host()).services()->script([](const auto& call) {
                std::optional<backstage::Services::Scripted> answer;
                if (call.path == "/manager517/config/switch")
                    answer.emplace().body = R"({"code":200,"data":{"activity":1}})";
                return answer;
            });
        });
        island.closePopups();
    };
    launchHeldBack(0);
    ASSERT_FALSE(ServerConfigManager::getInstance()->IsOpenActivity());
    EXPECT_FALSE(activities().getActivity(kCollection));
    TestEvents::start(game, kCollection, 8);
    EXPECT_TRUE(activities().isActivityOpen(kCollection)) << "its row is not one to hide";
    // Collection 7 has now passed its end at one hour; its 30 items, kept while it was held back,
    // still pay 5.
    launchHeldBack(2 * kHour);
    EXPECT_EQ(gems(), before + 5);
}

TEST(ActivityMan, AChangedCalendarLosesNoProgress) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    // 29 items are one short of the first milestone at 30, so no reward is due until the last step
    // adds one.
    TestCollection::activity().addCollectionItemCount(29);
    // An empty calendar, an object without one and a text that is not JSON: none may stop the
    // chain or drop the progress.
    for (const char* document : {R"({"calendar":[]})", "{}", "<html>"}) {
        game.restart([=] { TestEvents::setDocument(document); });
        TestIsland(game).closePopups();
        EXPECT_TRUE(TestCollection::hasChainEnded(game)) << document;
    }
    // The earlier run has the same local id; its end eight days ago must not be taken for the end
    // of the present run.
    TestEvents::setCalendar({{kCollection, 7, -9 * kDay, -8 * kDay}, {kCollection, 7, -kHour, 3 * kDay}});
    TestEvents::fetch(game);
    ASSERT_EQ(items(), 29) << "an earlier run that turns up late";

    TestEvents::setCalendar({{kCollection, 7, -kHour, 5 * kDay}});
    game.advance(61);
    // Day 4 lies past the old end at day 3 and before the new one at day 5.
    TestEvents::pass(game, 4 * kDay);
    EXPECT_TRUE(TestCollection::activity().isOpen()) << "its end was put off";
    EXPECT_EQ(items(), 29);

    TestCollection::activity().addCollectionItemCount(1);
    TestEvents::setCalendar({{kCollection, 7, -5 * kDay, -1}});
    TestEvents::fetch(game);
    EXPECT_FALSE(activities().getActivity(kCollection)) << "it was cut short";
    EXPECT_EQ(pendingReward(), "[101,5]");
}

TEST(ActivityMan, NewPlayersGetTheirOwnCollectionBeforeThoseOfTheCalendar) {
    TableOverlay tables;
    tables.write<BeginnerActivity2ConfigTemlateByte>({{.key = "1",
                                                       .activityId = kCollection,
                                                       .openLevel = 5061,
                                                       .duration = 60,  // the event row's two days count
                                                       .milestone1 = 5,
                                                       .reward1 = "101,50#302,1"}});
    TestGame game({.page = "Main", .prepare = [&] {
                       tables.use();
                       TestIsland::wonUpTo(12)();
                       PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 1);
                       // Both calendar events have to stand back: the streak's window is already
                       // running, yet it stays closed during the beginner's collection.
                       TestEvents::setCalendar({{kCollection, 7, kHour, 9 * kDay}, {kStreak, 1, -1, 9 * kDay}});
                   }});
    TestIsland island(game);
    const int64_t end = TestCollection::activity().getEndUTCSeconds();
    EXPECT_NEAR(double(end - now()), 2 * kDay, 60);
    EXPECT_FALSE(activities().isActivityOpen(kStreak));
    // The end is kept across a launch; worked out anew, it would move with the clock.
    game.restart([&] { tables.use(); });
    island.closePopups();
    EXPECT_EQ(TestCollection::activity().getEndUTCSeconds(), end);

    TestCollection::activity().addCollectionItemCount(5);
    TestEvents::pass(game, kHour);
    // Five items reach milestone1, so reward1 is pending. Collection 7 has been due since the
    // first hour and follows at the next entry, together with the streak.
    TestEvents::end(game, kCollection);
    EXPECT_EQ(pendingReward(), "[101,50#302,1]");
    island.enterAgain();
    EXPECT_EQ(TestCollection::activity().getActivityLocalId(), 7);
    EXPECT_TRUE(activities().isActivityOpen(kCollection) && activities().isActivityOpen(kStreak));
}

TEST(ActivityMan, ABeginnersCollectionThatBeganWithAWrongDateRunsFromTheRightOneOn) {
    TestGame::Options options{.page = "Main", .prepare = [] {
                                  TestIsland::wonUpTo(12)();
                                  PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 1);
                                  TestEvents::setCalendar({});
                              }};
    options.utcMilliseconds += 40 * kDay * 1000;
    TestGame game(std::move(options));
    TestIsland island(game);
    const auto comeAfter = [&](int64_t seconds) {
        engine::clock().utcMilliseconds += seconds * 1000;
        game.restart();
        island.closePopups();
    };
    // The first launch was 40 days ahead, so the collection's begin now lies in the future. It
    // must be open with two days left, not 42.
    comeAfter(-40 * kDay);
    ASSERT_TRUE(activities().isActivityOpen(kCollection));
    EXPECT_NEAR(double(TestCollection::activity().getLeftTime()), 2 * kDay, 60);
    TestCollection::activity().addCollectionItemCount(15);
    const int before = gems();
    comeAfter(2 * kDay);
    EXPECT_EQ(gems(), before + 5);
}

TEST(ActivityMan, TheActivityThatEndsFirstAsksBeforeALevelIsLeft) {
    struct Asking : ActivityBase {
        bool needExitConfirm(const std::string&, bool) override { return true; }
        std::string getExitConfirmController(bool) const override { return "Question"; }
    };
    TestGame game("Main");
    // The ids run against the end times: 2 ends after 120 seconds and 1 after 300, so the choice
    // follows the time, not the order of adding.
    TestActivity<Asking>::add(1)->_endTimeInUTCSeconds = now() + 300;
    TestActivity<Asking>::add(2)->_endTimeInUTCSeconds = now() + 120;
    EXPECT_EQ(activities().getMaxPriorityExitConfirm("5011", true)->getActivityId(), 2);
}

TEST(ActivityMan, TheWeeklyCalendarBringsEveryEventWithinTwoWeeks) {
    TestGame game(TestCollection::options());
    TestIsland island(game);
    TestEvents::useWeeklyCalendar();
    std::set<std::string> met;
    for (int day = 0; day < 14; day += 2) {
        // The first pass jumps 400 days and the others 2, so seven looks cover days 400 to 412.
        // Each must find one open event, and together they must meet four.
        TestEvents::pass(game, (day == 0 ? 400 : 2) * kDay);
        TestEvents::fetch(game);
        const auto open = activities().getOpenActivitys();
        ASSERT_EQ(open.size(), 1u) << day;
        met.insert(open.front()->getStorageKey());
    }
    EXPECT_EQ(met.size(), 4u);
}

}
