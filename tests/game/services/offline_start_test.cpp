// A game on a machine without internet: the local host and the local services answer everything it asks at its start.
#include "backstage/local_host.h"
#include "backstage/services.h"
#include "engine/data/json.h"
#include "engine/net/request.h"
#include "game/game.h"
#include "game/services/brightmoor_helper.h"
#include "game/services/brightmoor_setting_asset.h"
#include "game/services/date_time.h"
#include "game/services/server_config_manager.h"
#include "game/services/service_setting_asset.h"
#include "game/services/time_setting_asset.h"
#include "tests/support/test_engine.h"

using namespace zr;

namespace {

TEST(OfflineStart, EverythingIsAnsweredWithinTwoSeconds) {
    auto* host = new backstage::LocalHost();
    TestEngine engine(
        {.classes = registerGame, .content = {SOURCE_FOLDER "/content"}, .host = std::unique_ptr<engine::Host>(host)});
    const auto settings = ServiceSettingAsset::Instance();
    ASSERT_TRUE(settings->runLocalServices);
    host->serve(settings->localServicesHost, {.analyticsKey = BrightmoorSettingAsset::Instance()->appKey});
    engine::web().isSteady = true;

    TimeSettingAsset::InitLoader();
    const auto server = ServerConfigManager::Instance();
    const auto analytics = BrightmoorHelper::Instance();
    analytics->Initialize([](const std::string&) { return 50110001; }, [] { return true; });
    analytics->TriggerAppStartEvent();
    BrightmoorHelper::Track("newGuide", {0, 1});

    auto isComplete = [&] {
        return !server->IsGetSwitchConfig && server->GetCalendarList() && analytics->IsInitialized() &&
               TimeSettingAsset::Instance()->IsFetchedServerTime();
    };
    double time = 0;
    for (; time < 2 && !isComplete(); time += 1.0 / 60) { engine.step(); }
    EXPECT_TRUE(isComplete());
    EXPECT_TRUE(server->IsOpenNotice()) << "answered switches differ from missing ones in this";
    EXPECT_FALSE(server->CheckAppVersion());
    EXPECT_NEAR(TAMSOR::Time::DateTime::NowTotalSeconds(), double(engine::clock().utcSeconds()), 2);
    for (const auto& [kind, variant] : {std::pair(10, 7), {17, 1}, {45, 1}}) {
        const auto entries = server->GetServerActivityConfig(kind, variant);
        ASSERT_TRUE(entries && entries->size() == 2) << kind;
        const int64_t now = int64_t(TAMSOR::Time::DateTime::NowTotalSeconds());
        EXPECT_TRUE(entries->front().startTime <= now && now < entries->front().endTime) << "one always runs";
        EXPECT_EQ(entries->back().startTime, entries->front().endTime) << "and the next follows it";
    }
    engine.advance(2.2);
    EXPECT_EQ(host->services()->calls("/v1/track/").size(), 3u) << "the install, the start, and the batch";
    EXPECT_FALSE(engine.hasLogged("发送BM失败")) << "a refused signature, say";
    EXPECT_FALSE(engine.hasLogged("TIME_SYNC_FAILED"));
}

/// Whatever the other end does, the game starts with everything open and no calendar.
TEST(OfflineStart, SurvivesServicesThatFail) {
    using Scripted = backstage::Services::Scripted;
    const std::pair<const char*, Scripted> faults[] = {{"missing", {.status = 404}},
                                                       {"busy", {.status = 503}},
                                                       {"no JSON", {.body = "<html>"}},
                                                       {"too deep", {.body = std::string(100'000, '[')}},
                                                       {"cut off", {.body = R"({"code":200,"data":)", .cut = true}},
                                                       {"a flood", {.body = std::string(6 << 20, ' ')}}};
    backstage::Services services({});
    for (const auto& [what, fault] : faults) {
        services.script([&](const auto&) { return std::optional(fault); });
        TestEngine engine({.classes = registerGame,
                           .content = {SOURCE_FOLDER "/content"},
                           .host = std::make_unique<backstage::LocalHost>()});
        engine::web().localHosts[ServiceSettingAsset::Instance()->localServicesHost] = services.port();
        engine::web().isSteady = true;
        TimeSettingAsset::InitLoader();
        const auto server = ServerConfigManager::Instance();
        BrightmoorHelper::Instance()->Initialize([](const std::string&) { return 0; });
        engine.steps(5);
        EXPECT_FALSE(server->IsGetSwitchConfig) << what;
        EXPECT_TRUE(server->IsOpenActivity() && !server->CheckAppVersion() && !server->GetCalendarList()) << what;
        EXPECT_EQ(engine::clock().utcSeconds(), int64_t(TAMSOR::Time::DateTime::NowTotalSeconds())) << what;
    }
}

}
