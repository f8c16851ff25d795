// A game on a machine without internet: the local host and the local services answer everything it asks at its start.
#include <unistd.h>

#include "app/launcher.h"
#include "backstage/local_host.h"
#include "backstage/services.h"
#include "engine/data/files.h"
#include "engine/net/request.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/date_time.h"
#include "game/services/server_config_manager.h"
#include "game/services/service_setting_asset.h"
#include "game/services/time_setting_asset.h"
#include "tests/support/test_engine.h"

using namespace zr;

namespace {

TEST(OfflineStart, EverythingIsAnsweredWithinTwoSeconds) {
    // The process id gives each run its own folder, so tests running side by side do not share
    // saved data.
    const std::string profile = "/tmp/offline-start-" + engine::toText(getpid());
    LaunchOptions options;
    options.headless = true;
    options.seconds = 2;
    options.profile = profile;
    options.content = SOURCE_FOLDER "/content";
    options.utcMilliseconds = 1'767'225'600'000;
    engine::setLogOutput(false);
    engine::App game(gameSetup(options));
    std::string log;
    engine::listenToLog([&](const engine::LogLine& line) { log += line.text + "\n"; });

    const auto server = ServerConfigManager::getInstance();
    const auto analytics = BrightmoorHelper::Instance();
    analytics->Initialize([](const std::string&) { return 50110001; }, [] { return true; });
    analytics->TriggerAppStartEvent();
    BrightmoorHelper::Track("newGuide", {0, 1});
    // Joins the four answers the start waits for: switches, calendar, analytics and server time.
    // IsGetSwitchConfig reads backwards: it is true while the switches are still awaited.
    auto isComplete = [&] {
        return !server->IsGetSwitchConfig && server->GetCalendarList() && analytics->IsInitialized() &&
               TimeSettingAsset::Instance()->IsFetchedServerTime();
    };
    // 120 frames are two seconds at 60 a second. The loop ends as soon as all has arrived, and the
    // check after it tells success from running out of frames.
    for (int frame = 0; frame < 120 && !isComplete(); ++frame) game.step();
    EXPECT_TRUE(isComplete());
    EXPECT_TRUE(server->IsOpenNotice()) << "answered switches differ from missing ones in this";
    EXPECT_FALSE(server->CheckAppVersion());
    const double now = TAMSOR::Time::DateTime::NowTotalSeconds();
    EXPECT_NEAR(now, double(engine::clock().utcSeconds()), 2);
    // The start counts and the end does not, so where one event ends at the very second the next
    // begins, only the later one is counted.
    const auto isRunning = [&](const auto& entry) {
        return double(entry.startTime) <= now && now < double(entry.endTime);
    };
    EXPECT_EQ(std::ranges::count_if(*server->GetCalendarList(), isRunning), 1) << "one event at a time";

    // A little over two more seconds, so that the analytics batch goes out before the calls are
    // counted.
    for (int frame = 0; frame < 130; ++frame) game.step();
    // The cast to a reference throws if the game runs on another host, which fails the test at
    // once. The reference points into the running game, so it is used before quit().
    const auto& services = *dynamic_cast<backstage::LocalHost&>(engine::host()).services();
    EXPECT_EQ(services.calls("/v1/track/").size(), 3u) << "the install, the start, and the batch";
    EXPECT_EQ(log.find("发送BM失败"), std::string::npos) << "a refused signature, say";
    EXPECT_EQ(log.find("TIME_SYNC_FAILED"), std::string::npos);
    game.quit();
    engine::files::removeFolder(profile);
}

/// Whatever the other end does, the game starts with everything open and no calendar.
TEST(OfflineStart, SurvivesServicesThatFail) {
    using Scripted = backstage::Services::Scripted;
    // Covers refusals, text that is no JSON, 100,000 nested brackets that would exhaust a careless
    // recursive parser, a body that breaks off halfway, and 6 MiB of blanks.
    const std::pair<const char*, Scripted> faults[] = {{"missing", {.status = 404}},
                                                       {"busy", {.status = 503}},
                                                       {"no JSON", {.body = "<html>"}},
                                                       {"too deep", {.body = std::string(100'000, '[')}},
                                                       {"cut off", {.body = R"({"code":200,"data":)", .cut = true}},
                                                       {"a flood", {.body = std::string(6 << 20, ' ')}}};
    // One server serves all rounds and only its script changes, while each round gets a new engine
    // and so new singletons.
    backstage::Services services({});
    for (const auto& [what, fault] : faults) {
        services.script([&](const auto&) { return std::optional(fault); });
        TestEngine engine({.classes = registerGame,
                           .content = {SOURCE_FOLDER "/content"},
                           .host = std::make_unique<backstage::LocalHost>()});
        // Must come before the loader and the managers start, because their first requests already
        // have to reach the local port.
        engine::web().localHosts[ServiceSettingAsset::Instance()->localServicesHost] = services.port();
        engine::web().isSteady = true;
        TimeSettingAsset::InitLoader();
        const auto server = ServerConfigManager::getInstance();
        BrightmoorHelper::Instance()->Initialize([](const std::string&) { return 0; });
        engine.steps(5);
        // A failed request ends the waiting too; otherwise the game would hang at its start.
        EXPECT_FALSE(server->IsGetSwitchConfig) << what;
        // These are the defaults: activities open, no update asked for, no calendar.
        EXPECT_TRUE(server->IsOpenActivity() && !server->CheckAppVersion() && !server->GetCalendarList()) << what;
        // The time service failed as well, so the game's time is the device's, compared in whole
        // seconds.
        EXPECT_EQ(engine::clock().utcSeconds(), int64_t(TAMSOR::Time::DateTime::NowTotalSeconds())) << what;
    }
}

}
