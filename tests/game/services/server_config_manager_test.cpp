/*
 * Checks how the game reads its remote settings: switches that open or close features, a calendar
 * of events and offers, and the ban of a signed-in account. The fixture keeps one body for each
 * kind of answer, start() creates the manager and waits for its first requests, and the tests then
 * change a body and let time pass until it is read again. The calendar takes two requests, the
 * first of which only tells where the document is.
 */
#include "game/services/server_config_manager.h"

#include "game/services/account/zr_auth_system.h"
#include "game/services/service_setting_asset.h"
#include "tests/game/services/services_fixture.h"

using namespace zr;

namespace {

constexpr int64_t kNow = 1'767'225'600;  // the moment at which every test game starts

struct ServerConfigManagerTest : ServicesTest {
    // The code comes as a number or as text, and both forms have to be accepted.
    std::string switches = R"({"code":200,"data":{}})", calendar = R"({"calendar":[]})",
                ban = R"({"code":"200","data":0})";
    engine::Ref<ServerConfigManager> manager;

    ServerConfigManagerTest() {
        ServiceSettingAsset::Instance()->managementUrl = "http://server/manager517";
        answer = [this](const engine::WebQuery& query) {
            const std::string& url = query.url;
            if (url.find("/config/switch") != url.npos) return reply(switches);
            if (url.find("/config/calendar") != url.npos)
                return reply(R"({"code":"200","message":"","data":{"cdnUrl":"http://cdn/calendar"}})");
            // Whatever is neither switch, calendar address nor ban gets the calendar document,
            // which is how the request to the CDN address is answered.
            return reply(url.find("/config/ban") != url.npos ? ban : calendar);
        };
    }
    void start() {
        manager = ServerConfigManager::getInstance();
        // Six seconds outlast the request's timeout of five, so this returns even when no answer
        // ever comes. The steps after it let the calendar's requests finish.
        engine.until([&] { return !manager->IsGetSwitchConfig; }, 6);
        engine.steps(3);
    }
    int count(std::string_view part) const {
        return int(std::ranges::count_if(sent, [&](auto& query) { return query.url.find(part) != std::string::npos; }));
    }
    std::vector<std::string> found(int activity, int variant) const {
        std::vector<std::string> ids;
        // The result is empty as long as no calendar is loaded, so a calendar has to be there
        // before this is called.
        const auto entries = manager->GetServerActivityConfig(activity, variant);
        for (const auto& entry : *entries) ids.push_back(entry.calendarId);
        return ids;
    }
};

TEST_F(ServerConfigManagerTest, SwitchesDecideWhatIsOpen) {
    // activity, gift bags, videos, interstitials, rating, notice, update, forced
    const std::string allOpen = "11111000";
    // In a good answer the first four features close only on a value other than 0, rating needs
    // praisePopup 1, and notice and updates need 1. So the third case, which lacks praisePopup,
    // closes rating: 11110110. An unusable answer gives the defaults, where rating is open.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"code":200,"data":{"activity":0,"praisePopup":1}})", allOpen},
        {R"({"code":"200","data":{"activity":2,"giftBag":1,"inspireVideo":1,"screenAds":1,"praisePopup":2}})",
         "00000000"},
        {R"({"code":200,"data":{"sendNotice":1,"updateTips":1}})", "11110110"},
        {R"({"code":200,"data":{"forceUpdate":1,"updateTips":1}})", "11110011"},
        {R"({"code":500,"data":{"activity":1}})", allOpen},
        {R"({"code":200,"data":null})", allOpen},
        {R"({"code":200,"data":[1]})", allOpen},
        {R"({"code":200,"data":{"activity":"x"}})", allOpen},
        {R"([])", allOpen},
        {"{\"code\":200,", allOpen},
        {std::string(100'000, '['), allOpen},
    };
    for (const auto& [body, expected] : cases) {
        switches = body;
        // The old manager and the singleton's record of it both have to go, or start() would get
        // the same object with the answers of the case before.
        if (manager) engine::destroyNow(manager->object());
        Initializer::ClearSingletonStatus();
        start();
        const bool update = manager->CheckAppVersion();
        std::string open;
        for (const bool answer : {manager->IsOpenActivity(), manager->IsOpenGiftBag(), manager->IsOpenRewardVideo(),
                                  manager->IsOpenInterstitial(), manager->IsRecommendRate(), manager->IsOpenNotice(),
                                  update, manager->IsForceUpdate()})
            open += answer ? '1' : '0';
        // The body is shortened so that 100,000 brackets do not flood the message.
        EXPECT_EQ(open, expected) << body.substr(0, 100);
    }
}

TEST_F(ServerConfigManagerTest, WithoutAnAnswerTheLaunchGoesOn) {
    answer = [](auto&) { return engine::Web::Scripted{.never = true}; };
    start();
    EXPECT_TRUE(manager->IsOpenActivity());
    EXPECT_FALSE(manager->GetCalendarList());
    EXPECT_FALSE(manager->GetServerActivityConfig(10, 7));
    setOnline(false);
    const size_t before = sent.size();
    // Long enough for two of the refreshes that would otherwise come about once a minute.
    engine.advance(130);
    EXPECT_EQ(sent.size(), before) << "offline nothing is sent";
}

TEST_F(ServerConfigManagerTest, TheCalendarIsForOneVersionAndPlatform) {
    auto entry = [](std::string id, std::string version, std::string platform, int offer = 0, int64_t start = kNow,
                    int64_t end = kNow + 10) {
        return engine::format(
            R"({"calendarId":"{0}","activityId":10,"localId":7,"version":"{1}","platform":"{2}","specialOfferId":{3},"startTime":{4},"endTime":{5}})",
            id, version, platform, offer, start, end);
    };
    calendar = R"({"calendar":[)" + entry("a", "1.0.0", "all") + "," + entry("b", "1.0.1", "all") + "," +
               entry("c", "1.0.0", "google") + "," + entry("d", "1.0.0", "ios") + "," + entry("e", "1.0.0", "") + "," +
               entry("over", "1.0.0", "all", 5, kNow - 10, kNow - 1) + "," + entry("offer", "1.0.0", "all", 5) + "]}";
    start();
    // "b" is for another version, "d" for another platform and "e" names none. "over" stays
    // although its time has passed, since this query does not look at the clock.
    EXPECT_EQ(found(10, 7), (std::vector<std::string>{"a", "c", "over", "offer"}));
    EXPECT_EQ(found(10, 8), std::vector<std::string>{});

    auto offer = [&](int64_t time) {
        // Unlike the activities, offers depend on the clock. With both ends included, "over"
        // covers kNow - 10 to kNow - 1 and "offer" takes over at kNow, so no second is without
        // one.
        engine::clock().utcMilliseconds = time * 1000;
        return manager->GetServerGiftBagConfig(5).value_or(ServerCalendarConfig()).calendarId;
    };
    EXPECT_EQ(offer(kNow - 11), "");
    EXPECT_EQ(offer(kNow - 1), "over");
    EXPECT_EQ(offer(kNow), "offer");
    EXPECT_EQ(offer(kNow + 10), "offer") << "the last second counts";
    EXPECT_EQ(offer(kNow + 11), "");

    const auto kept = manager->GetCalendarList();
    calendar = "not json";
    engine.advance(61);
    EXPECT_EQ(manager->GetCalendarList(), kept) << "a bad document changes nothing";
    // This is valid JSON without a calendar, so unlike the broken text before it, it clears the
    // list.
    calendar = "{}";
    engine.advance(61);
    EXPECT_FALSE(manager->GetCalendarList());
    // All seven entries are kept, also those for other versions and platforms; they are sorted out
    // only when someone asks.
    EXPECT_EQ(kept->size(), 7u) << "who holds the old one keeps it";
}

TEST_F(ServerConfigManagerTest, BanIsAskedForWhoIsSignedIn) {
    start();
    engine.advance(10);
    // As long as nobody is signed in, there is no account to ask about.
    EXPECT_EQ(count("/config/ban"), 0);
    ZRAuthSystem::getInstance()->LoginState = ZRAuthLoginPlatform::FaceBook;
    ZRAuthSystem::getInstance()->UserId = "a&b #1";
    ban = R"({"code":200,"data":"1"})";
    engine.advance(3);
    // The id is escaped; a bare "&" would begin a new parameter and "#" would cut off the rest.
    EXPECT_EQ(count("/config/ban?accountUid=a%26b%20%231"), 1);
    EXPECT_TRUE(manager->IsBanAccount);
    ban = R"({"code":200,"data":0})";
    engine.advance(61);
    EXPECT_FALSE(manager->IsBanAccount);
}

TEST_F(ServerConfigManagerTest, RequestsNameVersionAndPlatform) {
    engine::device().applicationVersion = "1.2 b&c";
    start();
    EXPECT_EQ(count("http://server/manager517/config/switch?version=1.2%20b%26c&releaseType=prod&platform=google"), 1);
    // The calendar is requested without a version, and so the manager itself has to compare the
    // version of each entry.
    EXPECT_EQ(count("http://server/manager517/config/calendar?releaseType=prod"), 1);
    EXPECT_EQ(sent.front().timeout, 5);
}

}
