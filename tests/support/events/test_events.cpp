#include "tests/support/events/test_events.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/services/server_config_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"

using namespace zr;

namespace {

constexpr const char* kWeekly = "weekly";

std::string file() { return engine::folders().persistent + "/test-calendar.json"; }
std::string document() { return engine::files::read(file()).value_or("{}"); }

void publish(ServerConfigManager::Calendar calendar, const std::vector<TestEvents::Entry>& more) {
    const int64_t now = engine::clock().utcSeconds();
    for (const TestEvents::Entry& entry : more)
        calendar.push_back({.activityId = entry.activityId,
                            .localId = entry.localId,
                            .version = engine::device().applicationVersion,
                            .platform = "all",
                            .startTime = now + entry.from,
                            .endTime = now + entry.to});
    TestEvents::setDocument(engine::toJson(ServerCalendarConfigList{std::move(calendar)}));
}

}

void TestEvents::serve() {
    backstage::Services* services = dynamic_cast<backstage::LocalHost&>(engine::host()).services();
    if (!services) return;
    const bool isWeekly = document() == kWeekly;
    services->setCalendar(isWeekly ? std::nullopt : std::optional(document()));
    services->sendNotices(isWeekly);
}

void TestEvents::setDocument(const std::string& json) {
    engine::files::replace(file(), json);
    serve();
}

void TestEvents::useWeeklyCalendar() { setDocument(kWeekly); }
void TestEvents::setCalendar(const std::vector<Entry>& entries) { publish({}, entries); }

void TestEvents::skipBeginnerPhase() {
    PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 1);
    storage().finishBeginnerActivities();
}

void TestEvents::fetch(TestGame& game) {
    const auto server = ServerConfigManager::getInstance();
    server->startRoutine(server->fetchCalendar());
    game.advance(0.2);
    ActivityMan::getInstance()->CalculateActivities(true);
    ActivityMan::getInstance()->onStorageDataReady(true);
    game.advance(1.1);
}

void TestEvents::start(TestGame& game, int activityId, int localId, int64_t seconds) {
    skipBeginnerPhase();
    const auto known = ServerConfigManager::getInstance()->GetCalendarList();
    publish(known ? *known : ServerConfigManager::Calendar(), {{activityId, localId, -1, seconds}});
    fetch(game);
}

void TestEvents::end(TestGame& game, int activityId) {
    pass(game, ActivityMan::getInstance()->getActivity(activityId)->getLeftTime() + 1);
}

void TestEvents::pass(TestGame& game, int64_t seconds) {
    engine::clock().advance(double(seconds));
    game.advance(1.1);
}
