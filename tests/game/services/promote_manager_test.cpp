/*
 * Drives the promotion manager against a scripted web: it asks for the list of games and for
 * adverts, keeps pictures and videos in local files, and sends signed reports from a stored queue.
 * The fixture answers from a map of bodies that the tests change between steps of the engine, and
 * recorded requests show what was asked and how often. The manager is created on first use, so
 * stored preferences that it reads at its start have to be written before. The last test runs a
 * whole game with its local services instead.
 */
#include "game/services/promotion/promote_manager.h"

#include "engine/data/digest.h"
#include "game/services/promotion/more_game_util.h"
#include "game/services/promotion/promote_requests.h"
#include "game/services/service_setting_asset.h"
#include "tests/game/services/services_fixture.h"
#include "tests/support/test_game.h"

using namespace TAMSOR::MoreGame;
using zr::MoreGameUtil;

namespace {

// The width is what tells one test picture from another after it has been stored and loaded.
std::string picture(int width) { return engine::encodePng(engine::Pixels(width, 8)); }

// materialType names the key under materials that holds the address, so "vid" leads to the given
// video.
std::string advert(const std::string& video) {
    return R"({"act":1,"data":{"appLink":"l","appName":"n","appId":"i","materialType":"vid","linkType":"web",)"
           R"("appLaunchUrl":"u","videoJumpDelay":3,"isVideoSkip":true,"materials":{"vid":")" +
           video + R"(","name":"v","pic":"p","desc":"d"}}})";
}

struct PromoteManagerTest : ServicesTest {
    std::map<std::string, std::string> bodies;  // by the end of the address; 404 for all others

    PromoteManagerTest() {
        zr::ServiceSettingAsset::Instance()->promotionUrl = "http://promo.test";
        zr::ServiceSettingAsset::Instance()->trackingUrl = "http://track.test";
        engine::device().applicationId = "our.game";
        answer = [this](const engine::WebQuery& query) {
            // The first match in the map's sorted order wins, so no key should be the end of
            // another one with a different body. An empty key would match every address.
            for (const auto& [end, body] : bodies)
                if (query.url.ends_with(end)) return reply(body);
            return reply("", 404);
        };
    }
    static PromoteManager& manager() { return *PromoteManager::Instance(); }
    auto requests(std::string_view end) const {
        return std::ranges::count_if(sent, [&](const auto& query) { return query.url.ends_with(end); });
    }
    static void report(int number) {
        // The number becomes the id of the promoted app, by which a stored report can be
        // recognised later.
        manager().ReportAd(engine::toText(number), "show", "", "", "", "", "", "", "", "");
    }
};

TEST_F(PromoteManagerTest, AsksForTheListUntilTheServerDecides) {
    std::vector<bool> heard;
    manager().OnMoreGameEntryDataFinished = [&](bool isOn) { heard.push_back(isOn); };
    // The first four bodies decide nothing, not even the one whose data has the wrong shape, so
    // the manager keeps asking. Only a clear refusal, act 0, is passed on to the listener.
    for (const char* body : {"", "<html>", R"({"act":2})", R"({"act":1,"data":{"appInfo":7}})", R"({"act":0})"}) {
        EXPECT_TRUE(heard.empty());
        bodies["icon_info/v1"] = body;
        engine.advance(10.2);
    }
    engine.advance(30);
    EXPECT_EQ(heard, std::vector{false});
    EXPECT_FALSE(manager().isMoreGameEnabled());
    // Five rounds of 10.2 seconds make 51, with requests at about 0, 10, 20, 30, 40 and 50. The 30
    // seconds after the refusal add none.
    EXPECT_EQ(requests("icon_info/v1"), 6);
    EXPECT_EQ(sent[0].body, R"({"channel":"GOOGLE_PLAY","appId":"our.game","language":"EN"})");

    bodies["ad_info/v1"] = R"({"act":0,"msg":"no"})";
    engine.advance(21);
    sent.clear();
    engine.advance(30);
    EXPECT_TRUE(sent.empty()) << "a refusal ends the loop";
}

TEST_F(PromoteManagerTest, KeepsEveryPictureInAFileOfItsOwnWhateverItsAddress) {
    // Names that cannot simply be taken from the address: two alike, one empty, the two special
    // folder names, one without an extension, and one of 300 characters, longer than common file
    // systems allow.
    const std::string urls[] = {"http://a.test/icon.png",
                                "http://b.test/icon.png",
                                "http://c.test/",
                                "http://d.test/.",
                                "http://e.test/..",
                                "http://f.test/video",
                                "http://g.test/" + std::string(300, 'x')};
    int width = 65;
    for (const std::string& url : urls) bodies[url] = picture(width++);
    // A width of 64 is still too small to be kept, while 65 is enough. Neither this picture nor
    // the broken one may leave a file behind.
    bodies["tiny.png"] = picture(64);
    bodies["broken.png"] = "no picture";
    // The second round asks again before any answer has come, and must join the running download
    // and not start another.
    for (int twice = 0; twice < 2; ++twice)
        for (const std::string& url : urls) EXPECT_FALSE(manager().GetTexture(url));
    for (const char* url : {"http://a.test/tiny.png", "http://a.test/broken.png"}) manager().GetTexture(url);
    engine.steps(3);
    EXPECT_EQ(requests(urls[0]), 1);
    width = 65;
    for (const std::string& url : urls) {
        const auto texture = manager().GetTexture(url);
        EXPECT_EQ(texture ? texture->width() : 0, width++) << url;
    }
    EXPECT_EQ(engine::files::list(engine::folders().persistent + "/more_game").size(), std::size(urls));

    const std::string file = engine::folders().persistent + "/more_game/icon.png";
    // File times are in seconds and the clock in milliseconds. At exactly 24 hours a picture is
    // still fresh; one second later it is stale.
    engine::clock().utcMilliseconds = (*engine::files::lastWriteTime(file) + 24 * 3600) * 1000;
    EXPECT_TRUE(manager().GetTexture(urls[0]));
    engine::clock().utcMilliseconds += 1000;
    EXPECT_FALSE(manager().GetTexture(urls[0]));
    EXPECT_EQ(requests(urls[0]), 2) << "a stale one is fetched again";
}

TEST_F(PromoteManagerTest, PrunesItsIndexOfPictures) {
    const std::string file = engine::folders().persistent + "/kept.png";
    engine::files::write(file, picture(70));
    // Each line is a key and a path. The first has three parts and the second names a missing
    // file, so only the third survives.
    engine::preferences().setText("more_game_texs", "a|b|" + file + "\ngone|/no/file\nkept|" + file + "\n");
    manager();
    EXPECT_EQ(engine::preferences().getText("more_game_texs"), "kept|" + file + "\n");
}

TEST_F(PromoteManagerTest, AVideoIsReadyWithItsFileAndGivenUpAfterItsTries) {
    bodies["ad_info/v1"] = advert("http://v.test/a.mp4");
    manager();
    engine.advance(1);
    bodies["ad_info/v1"] = advert("http://v.test/b.mp4?from=../..");
    engine.advance(10);
    bodies.clear();
    // A file that merely lies in the right place does not make a video ready; the manager must
    // have finished the download itself.
    engine::files::write(PromoteManager::GetVideoFullLocalPath("http://v.test/a.mp4"), "truncated");
    EXPECT_FALSE(manager().isInterstitialReady());
    EXPECT_EQ(requests("a.mp4"), 2);
    EXPECT_EQ(requests("../.."), 2);

    bodies["../.."] = "a whole video";
    EXPECT_FALSE(manager().GetInterstitialDisplayModel());
    engine.steps(3);
    const auto shown = manager().GetInterstitialDisplayModel();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->videoUrl, "http://v.test/b.mp4?from=../..");
    // The extension comes from the path of the address, and the query with its "../.." stays out
    // of the local name.
    EXPECT_TRUE(PromoteManager::GetVideoShortLocalPath(shown->videoUrl).ends_with(".mp4"));

    manager().currentInterstitial(nullptr);
    for (int check = 0; check < 9; ++check) EXPECT_FALSE(manager().isInterstitialReady());
    // Nine checks bring a.mp4 only from two requests to five, where the manager gives up. Without
    // this limit each check would ask again.
    EXPECT_EQ(requests("a.mp4"), 5);
    EXPECT_FALSE(manager().currentInterstitial());
}

TEST_F(PromoteManagerTest, SendsFiveSignedReportsInAPassAndKeepsTheNewestOnes) {
    // Reports are joined by "+++". Of these pieces only "{}" has content and the empty ones are
    // skipped, so with the six below seven are waiting: five go in the first pass and two in the
    // second.
    engine::preferences().setText("MORE_GAME_REPORT_EVENT", "+++{}++++++");
    engine::clock().zoneOffset = [](int64_t) { return -(3 * 3600 + 1800); };
    for (int number = 0; number < 6; ++number) report(number);
    engine.advance(11);
    ASSERT_EQ(requests("/v2/promo"), 5);
    const auto first = std::ranges::find(sent, "http://track.test/v2/promo", &engine::WebQuery::url);
    // The signature is the MD5 of the body followed by the application id, in lower case.
    EXPECT_EQ(first->headers.back(), std::pair(std::string("sign"), engine::lower(engine::md5("{}our.game"))));
    // The local time is taken when the event is reported, not when it is sent: midnight UTC less
    // three and a half hours, without the seconds spent in the queue.
    EXPECT_TRUE(first[1].body.ends_with(R"("localTime":"2025-12-31 20:30:00","localTimeZone":"-03:00"})"));
    engine.advance(11);
    EXPECT_EQ(requests("/v2/promo"), 7);

    // Offline first, so that no report leaves the queue while it fills up.
    setOnline(false);
    for (int number = 0; number <= 2000; ++number) report(number);
    engine.advance(11);
    const auto stored = engine::split(engine::preferences().getText("MORE_GAME_REPORT_EVENT"), "+++");
    // 2001 reports went in and 2000 are kept, each followed by a separator, which leaves one empty
    // piece at the end. The oldest, number 0, was dropped.
    ASSERT_EQ(stored.size(), 2001u);
    EXPECT_EQ(engine::fromRecordJson<ReportRequestModel>(stored[0]).promoteAppId, "1");
}

TEST(MoreGameUtil, ShowsOneButtonOnceTheLocalServiceHasNamedItsGames) {
    TestGame game("Main");
    const auto util = MoreGameUtil::getInstance();
    util->ShowMiniGameMoreGame();
    EXPECT_FALSE(engine::find("KPMoreGameBtn"));
    const auto manager = PromoteManager::Instance();
    // Until the service has answered, an icon packed with the game fills in, complete with a link.
    const DisplayModel packaged = manager->GetRandomIcon(false);
    EXPECT_TRUE(packaged.icon && !packaged.link.empty());

    game.advance(12);
    const DisplayModel served = manager->GetRandomIcon(false);
    EXPECT_TRUE(served.icon && served.textureId.ends_with("-small.png"));
    // The picture comes first and the video second; setting the current advert to null moves on to
    // the next.
    for (const bool isVideo : {false, true}) {
        EXPECT_TRUE((*zr::TSNative::IsPromoteInterstitialReadyDelegate)());
        EXPECT_EQ(manager->isIntertitialVideo(), isVideo);
        manager->currentInterstitial(nullptr);
    }
    util->ShowMiniGameMoreGame();
    // The second call must not add another button.
    util->ShowMiniGameMoreGame();
    EXPECT_TRUE(engine::find("KPMoreGameBtn/BigMoreGame") && !engine::find("KPMoreGameBtn/SmallMoreGame"));
    util->HideMiniGameMoreGame();
    EXPECT_FALSE(engine::find("KPMoreGameBtn"));

    game.host().channel = "AUDIT";
    EXPECT_FALSE(util->IsShowMoreGame());
    // On this channel no game is offered, though the default icon itself can still be loaded.
    EXPECT_FALSE(PromoteManager::GetRandomDefault());
    EXPECT_TRUE(PromoteManager::defaultIcon());
}

}
