/*
 * Checks how analytics events are queued, joined into messages, signed, sent, tried again and kept
 * in a file while there is no network. The fixture fills in the settings, start() initializes the
 * client, and the tests then track events and move simulated time until a batch leaves. Outgoing
 * requests collect in sent, which messages() and take() turn into event names. Settings and device
 * values that matter at initialization must be in place before start().
 */
#include "game/services/analytics/brightmoor_helper.h"

#include "game/services/account/zr_auth_system.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/broken_network_log.h"
#include "tests/game/services/services_fixture.h"

using namespace zr;
using engine::Any;

namespace {

struct BrightmoorHelperTest : ServicesTest {
    engine::Ref<BrightmoorHelper> client;
    // Read through the callback given to Initialize, so a test can change it while the client
    // runs.
    bool ready = true;

    BrightmoorHelperTest() {
        const auto settings = BrightmoorSettingAsset::Instance();
        settings->appID = "app";
        settings->appKey = "secret";
        settings->brightmoorUrlPrefix = "http://events/v1/track/";
        settings->domesticActiveUrl = "http://installs/installs.do/glimmer/";
        settings->overrideSendDomesticActiveUser = true;
        // Marks the install as already reported. Without it, start() would put an extra "$install"
        // message in front of what a test expects.
        engine::preferences().setInt("_BM_INSTALL", 1);
    }
    void start() {
        client = BrightmoorHelper::Instance();
        client->Initialize([](const std::string&) { return 50110001; }, [this] { return ready; });
        engine.step();
    }
    /// The events of each message so far: their names, joined by blanks.
    std::vector<std::string> messages() const {
        std::vector<std::string> all;
        for (const auto& query : sent) {
            std::string names;
            for (const Any& event : engine::parseJson(query.body)["$events"].list())
                names += (names.empty() ? "" : " ") + event["$action"].get<std::string>();
            all.push_back(names);
        }
        return all;
    }
    // Empties the record as well, so the next expectation sees only what was sent after this call.
    std::vector<std::string> take() {
        auto all = messages();
        sent.clear();
        return all;
    }
    using Messages = std::vector<std::string>;
};

TEST_F(BrightmoorHelperTest, AMessageIsWrittenAndSignedAsTheServiceReadsIt) {
    engine::device().id = "device-1";
    start();
    // Values become texts named v1, v2 and so on: 0.1f must come out as "0.1" without float noise,
    // an empty Any as "" and true as "True".
    BrightmoorHelper::Track("shop", {1, 2.5, 0.1f, "a\"b", Any(), true});
    BrightmoorHelper::TrackPayEvent("4.99", "USD", "gems.small", "Gems");
    // A bare "$pay" still carries its four named fields, left empty, but no "$revenue_usd"; the
    // USD payment above gets one.
    BrightmoorHelper::Track("$pay");
    engine.advance(2.1);
    ASSERT_EQ(sent.size(), 1u);
    const engine::WebQuery& query = sent.front();
    EXPECT_EQ(query.url, "http://events/v1/track/app");
    EXPECT_EQ(query.method, "POST");
    EXPECT_EQ(query.timeout, 40);
    // 1767225600 is midnight UTC at the start of 1 January 2026, in seconds. The whole body is
    // compared as text, so field order and number format count too.
    const std::string head = R"("$time":1767225600,"$seq":)";
    const std::string versions = R"("$network_type":"WIFI","$app_version":"1.0.0","$conf_version":"1000",)";
    const std::string expected =
        R"({"$uid":"device-1","$client":"Android","$timezone":"GMT+01:00","$events":[)"
        R"({"$action":"shop",)" +
        head + "1," + versions +
        R"("v1":"1","v2":"2.5","v3":"0.1","v4":"a\"b","v5":"","v6":"True","level":50110001},)"
        R"({"$action":"$pay",)" +
        head + "2," + versions +
        R"("$revenue":"4.99","$currency":"USD","$product_id":"gems.small","$product_type":"Gems","$revenue_usd":"4.99",)"
        R"("level":50110001},)"
        R"({"$action":"$pay",)" +
        head + "3," + versions +
        R"("$revenue":"","$currency":"","$product_id":"","$product_type":"","level":50110001}]})";
    EXPECT_EQ(query.body, expected);
    const std::vector<std::pair<std::string, std::string>> headers{{"Content-Type", "application/json"},
                                                                   {"sign", "9f3a850c08fc7d9ca93af8ab74a3bbf8"}};
    EXPECT_EQ(query.headers, headers);
}

TEST_F(BrightmoorHelperTest, TheFirstInstallReportsTheDeviceAndWhereItCameFrom) {
    engine::preferences().remove("_BM_INSTALL");
    BrightmoorSettingAsset::Instance()->overrideSendDomesticActiveUser = false;
    engine::device().id = "id_1";
    engine::device().model = "Model A/1";
    engine::device().system = "Android 13";
    start();
    // Two requests are expected in total, the install message and one domestic request, so this
    // call and start() together must not send the domestic one twice.
    client->TrackDomesticActiveUser("once for each run");
    ASSERT_EQ(sent.size(), 2u);
    // The system text "Android 13" is split here into a lower-case name and a version, and the
    // model is escaped for the URL: "Model A/1" becomes Model%20A%2F1. The install event below
    // keeps both texts as they are.
    EXPECT_EQ(sent[1].url,
              "http://installs/installs.do/glimmer/app?id=id_1&network=GOOGLE_PLAY&country=CN&deviceName=Model%20A%2F1"
              "&osName=android&osVersion=13");
    EXPECT_EQ(sent[1].headers,
              (std::vector<std::pair<std::string, std::string>>{{"sign", "ae2e09a76e618480ff7381ca8f5d5774"}}));
    const Any event = engine::parseJson(sent[0].body)["$events"].list().at(0);
    EXPECT_EQ(event["$action"], Any("$install"));
    EXPECT_EQ(event["v2"], Any("Android 13"));
    EXPECT_EQ(event["v4"], Any("UTC+1"));
    EXPECT_EQ(event["$props"]["$device_model"], Any("Model A/1"));
    EXPECT_EQ(event["$props"]["$screen_width"], Any(1280));
}

TEST_F(BrightmoorHelperTest, EventsLeaveTogetherOnceItIsReady) {
    ready = false;
    start();
    // Ten more than the queue holds. The newest are lost, e50 to e59, unlike in the offline file,
    // which gives up its oldest.
    for (int i = 0; i < 60; ++i) BrightmoorHelper::Track("e" + engine::toText(i));
    engine.advance(5);
    EXPECT_EQ(take(), Messages{});
    ready = true;
    engine.advance(4);
    const Messages all = take();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_TRUE(all[0].starts_with("e0 e1 e2 ") && all[0].ends_with(" e49")) << "the queue holds fifty: " << all[0];
    // TrackJust does not wait for the batch: the message is there without any time passing.
    BrightmoorHelper::TrackJust("now");
    EXPECT_EQ(take(), Messages{"now"});
}

TEST_F(BrightmoorHelperTest, WhatIsTrackedBeforeItBeginsWaitsForIt) {
    BrightmoorHelper::Track("levelStart", {1});
    BrightmoorHelper::Instance();
    // Before Initialize even TrackJust has to queue. The event keeps its place between the other
    // two and leaves with their batch.
    BrightmoorHelper::TrackJust("enter", {2});
    start();
    BrightmoorHelper::Track("later");
    engine.advance(2.1);
    EXPECT_EQ(take(), Messages{"levelStart enter later"});
}

TEST_F(BrightmoorHelperTest, OnlyATimeOutAndAServerErrorAreTriedAgainAndOnlyOnce) {
    start();
    struct {
        engine::Web::Scripted reply;
        // How many requests one event causes: 1 means no second try, 2 the first request and a
        // single repeat. An error code inside a successful reply is not tried again.
        size_t posts;
    } cases[] = {{reply(""), 1},
                 {reply("{}"), 1},
                 {reply(R"({"errorCode":0})"), 1},
                 {reply(R"({"errorCode":1})"), 1},
                 {reply("<html>"), 1},
                 {reply("", 503), 2},
                 {reply("", 404), 1},
                 {fail("Request timeout"), 2},
                 {fail("connection lost"), 1}};
    for (const auto& c : cases) {
        answer = [&](auto&) { return c.reply; };
        BrightmoorHelper::Track("event");
        // Long enough for the batch to leave and for a repeat to follow, so a third request would
        // also show up in the count.
        engine.advance(6);
        EXPECT_EQ(sent.size(), c.posts) << c.reply.answer.status << c.reply.answer.body << c.reply.answer.error;
        for (const auto& query : sent) EXPECT_EQ(query.body, sent[0].body) << "the very same text, signed the same";
        sent.clear();
    }
}

TEST_F(BrightmoorHelperTest, EventNumbersStartAgainAfterAMillion) {
    start();
    // The preference holds the number the next event will take, not the last one used. The first
    // event therefore gets 1,000,000 itself, and the second wraps to 1, not 0.
    engine::preferences().setInt("BrightmoorSeq", 1'000'000);
    BrightmoorHelper::Track("last");
    BrightmoorHelper::Track("first");
    engine.advance(2.1);
    ASSERT_EQ(sent.size(), 1u);
    const Any events = engine::parseJson(sent[0].body)["$events"];
    EXPECT_EQ(events.list().at(0)["$seq"], Any(1'000'000));
    EXPECT_EQ(events.list().at(1)["$seq"], Any(1));
}

TEST_F(BrightmoorHelperTest, WithoutAKeyOrADeviceIdNothingLeaves) {
    BrightmoorSettingAsset::Instance()->appKey = "";
    start();
    EXPECT_FALSE(client->IsInitialized());
    BrightmoorHelper::Track("early");

    BrightmoorSettingAsset::Instance()->appKey = "secret";
    engine::device().id = "";
    // Initialize may be called again after it was refused for want of a key. The event tracked in
    // between is kept and leaves first, as "early waits" shows.
    start();
    EXPECT_TRUE(client->IsInitialized());
    BrightmoorHelper::Track("waits");
    // A missing device ID does not stop initialization, it only holds messages back. 20 seconds is
    // still within the waiting time; the next test passes 70 and finds that the client has given
    // up for good, even for new events.
    engine.advance(20);
    EXPECT_EQ(take(), Messages{});
    engine::device().id = "late";
    engine.advance(7);
    EXPECT_EQ(take(), Messages{"early waits"});
    EXPECT_EQ(client->GetConfVersion(), "1000");
}

TEST_F(BrightmoorHelperTest, GivesUpAfterHalfAMinuteWithoutADeviceId) {
    engine::device().id = "";
    start();
    BrightmoorHelper::Track("event");
    engine.advance(70);
    engine::device().id = "too late";
    engine.advance(10);
    BrightmoorHelper::Track("event");
    engine.advance(10);
    EXPECT_EQ(take(), Messages{});
}

TEST_F(BrightmoorHelperTest, SessionsEndInTheBackgroundAndAtMidnight) {
    start();
    client->TriggerAppStartEvent();
    engine.step(1);
    client->TriggerAppStartEvent();  // some devices report the start twice
    EXPECT_EQ(take(), Messages{"$login"});
    engine.step(5.483);
    engine.app().setPaused(true);
    // The session has lasted 1 + 5.483 seconds. The repeated start report must not set the count
    // back, or this would read "5.483".
    EXPECT_EQ(engine::parseJson(sent.at(0).body)["$events"].list().at(0)["v1"], Any("6.483"));
    engine.app().setPaused(false);
    take();
    auto index = [] { return engine::preferences().getInt("SessionIndex"); };
    const int first = index();

    // Seconds away, and how much the session index should grow. Exactly 60 keeps the index and 61
    // raises it by one, yet both absences produce the same three messages.
    for (const auto& [away, next] : {std::pair(60, 0), {61, 1}}) {
        engine.step(10);
        take();
        const int before = index();
        engine.app().setPaused(true);
        engine.step(away);
        engine.app().setPaused(false);
        EXPECT_EQ(take(), (Messages{"background", "$session", "$login"}));
        EXPECT_EQ(index(), before + next) << away << " s away";
    }
    EXPECT_EQ(index(), first + 1);

    // 1,767,222,000,000 ms is 23:00 UTC on 31 December 2025, which is local midnight at GMT+01:00.
    // A day later less 5 seconds is 23:59:55 local time. After the 3 seconds below, midnight is 2
    // seconds off, and the next advance crosses it.
    engine::clock().utcMilliseconds = 1'767'222'000'000 + 86'400'000 - 5'000;  // five seconds to local midnight
    engine.advance(3);
    take();
    // Several ticks now fall close to midnight, and the session must still be closed and opened a
    // single time.
    engine::clock().scale = 5;  // ticks come five times as often
    engine.advance(5);
    EXPECT_EQ(take(), (Messages{"background", "$session", "$login"})) << "once each";
    EXPECT_EQ(index(), first + 2);
}

TEST_F(BrightmoorHelperTest, MessagesNameTheSocialAccountOnlyWhenAsked) {
    const auto settings = BrightmoorSettingAsset::Instance();
    const auto login = ZRAuthSystem::getInstance();
    login->LoginState = ZRAuthLoginPlatform::FaceBook;
    login->UserId = "17";
    login->SaveAuthInfo();
    start();
    // Sends one event at once and returns the account named in the message around it; "not named"
    // stands for a missing field, as opposed to an empty one.
    auto account = [&] {
        sent.clear();
        BrightmoorHelper::TrackJust("event");
        const Any message = engine::parseJson(sent.at(0).body);
        return message.has("$fb_id") ? message["$fb_id"].get<std::string>() : "not named";
    };
    EXPECT_EQ(account(), "not named");
    settings->useSdk = true;
    EXPECT_EQ(account(), "fb,17");
    login->LoginState = ZRAuthLoginPlatform::None;
    login->SaveAuthInfo();
    EXPECT_EQ(account(), "not named");
}

TEST_F(BrightmoorHelperTest, PurchaseStepsCarryNumbersAndTheirSource) {
    start();
    const auto context = BMUtils::getInstance();
    context->TrackIap(BMUtils::IapAction::Failed, "gems", std::nullopt, BMUtils::IapSource::ClickFirstBuy);
    context->TrackIap(BMUtils::IapAction::Success, "gems", BMUtils::IapFailedReason::Restore,
                      BMUtils::IapSource::NewHand);
    engine.advance(2.1);
    // The "$pay" event stands between the two steps, which is why the second "iap" is read at
    // index 2 below.
    ASSERT_EQ(messages(), Messages{"iap $pay iap"});
    const Any events = engine::parseJson(sent[0].body)["$events"];
    auto values = [&](size_t event) {
        std::string all;
        for (const char* name : {"v1", "v2", "v3", "v4"}) all += events.list()[event][name].get<std::string>() + ",";
        return all;
    };
    // Action and reason travel as numbers and the source by name. Failed is 3 and Success 2; a
    // missing reason leaves an empty text, while Restore is written as 3.
    EXPECT_EQ(values(0), "3,gems,,ClickFirstBuy,");
    EXPECT_EQ(values(2), "2,gems,3,NewHand,");
}

TEST_F(BrightmoorHelperTest, TheDeviceReportWritesTextureFormatsAsRuns) {
    engine::device().textureFormats = {1, 2, 3, 5, 14};
    start();
    client->TrackDeviceInfo();
    ASSERT_EQ(sent.size(), 1u);
    // Neighbouring numbers are joined into a run and each number is written in hexadecimal: 1, 2,
    // 3 become "1-3", 5 stands alone and 14 becomes "E".
    EXPECT_EQ(engine::parseJson(sent[0].body)["$events"].list().at(0)["v7"], Any("1-3|5|E"));
}

// ---- without a network

struct BrightmoorHelperOfflineTest : BrightmoorHelperTest {
    // "none" tells a file that was never written from one that was emptied, which reads as "".
    static std::string file() { return engine::files::read(BrokenNetworkLog::SaveFilePath()).value_or("none"); }
    static void store(std::string text) { engine::files::write(BrokenNetworkLog::SaveFilePath(), text); }
};

TEST_F(BrightmoorHelperOfflineTest, WaitsInAFileAndIsSentOnce) {
    start();
    setOnline(false);
    BrightmoorHelper::Track("a");
    engine.advance(2.1);
    BrightmoorHelper::Track("b");
    engine.advance(3.1);
    EXPECT_EQ(take(), Messages{});
    // The events were tracked in separate batches, so they are stored as two messages and later
    // sent as two, not joined.
    EXPECT_EQ(engine::split(file(), "#BMJsonSplit#").size(), 2u);
    setOnline(true);
    engine.advance(5);
    EXPECT_EQ(take(), (Messages{"a", "b"}));
    EXPECT_EQ(file(), "");
}

TEST_F(BrightmoorHelperOfflineTest, ComesBackFiveAFrameWithTheVersionsOfToday) {
    std::string texts = R"({"$uid":"old","$events":[{"$conf_version":"0900"},{"$conf_version":"09001"}]})";
    // Eleven more texts make twelve. The empty piece after the last separator must not be sent, so
    // the count ends at 12 and not 13.
    for (int i = 2; i <= 12; ++i) texts += "#BMJsonSplit#{}";
    store(texts + "#BMJsonSplit#");  // an empty piece at the end
    ready = false;
    start();
    engine.advance(2);
    EXPECT_EQ(file(), texts + "#BMJsonSplit#") << "not ready: nothing is taken out";
    ready = true;
    // Stops at the first frame that sends anything, so the counts can be followed frame by frame:
    // 5, 10, then the remaining 2.
    engine.until([&] { return !sent.empty(); }, 2);
    EXPECT_EQ(sent.size(), 5u);
    engine.step();
    EXPECT_EQ(sent.size(), 10u);
    engine.steps(3);
    EXPECT_EQ(sent.size(), 12u);
    EXPECT_EQ(file(), "");
    // The old device ID and the version "0900" are replaced by current ones, but "09001" stays.
    // Exchanging the bare digits would have turned it into "10001".
    EXPECT_EQ(sent[0].body,
              R"({"$uid":"local-device","$events":[{"$conf_version":"1000"},{"$conf_version":"09001"}]})");
}

TEST_F(BrightmoorHelperOfflineTest, AFullStoreLosesItsOldest) {
    std::string texts = "0";
    // Together with "0" this makes 3000 stored texts, so the one added below is one too many and
    // the oldest has to go.
    for (int i = 1; i < 3000; ++i) texts += "#BMJsonSplit#" + engine::toText(i);
    store(texts);
    setOnline(false);
    start();
    BrokenNetworkLog::AddNewLog("new");
    engine.app().setPaused(true);
    // The file is read after the pause, by which time the waiting texts must have been written.
    // The two size checks together demand exactly 3000.
    const auto kept = engine::split(file(), "#BMJsonSplit#");
    EXPECT_GE(kept.size(), 3000u);
    EXPECT_LE(kept.size(), 3000u);
    EXPECT_NE(kept.front(), "0");
}

TEST_F(BrightmoorHelperOfflineTest, WhatWaitsForItsBatchOutlivesTheGame) {
    start();
    BrightmoorHelper::Track("late");
    // The path is fetched while the game is still running, because the file is read after quit().
    // No time passes after Track, so the event is still waiting for its batch and must go to the
    // file instead of the network.
    const std::string path = BrokenNetworkLog::SaveFilePath();
    engine.app().quit();
    EXPECT_NE(engine::files::read(path).value_or("").find("\"late\""), std::string::npos);
    EXPECT_EQ(take(), Messages{});
}

}
