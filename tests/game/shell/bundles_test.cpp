// Asset bundles: the whole game from a bundled package, then the loader's own promises with small bundles.
#include <chrono>
#include <filesystem>

#include "backstage/services.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/draw/texture.h"
#include "engine/net/request.h"
#include "game/foundation/setting_asset.h"
#include "game/game.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/base_downloader.h"
#include "game/shell/bundles/web_request_download.h"
#include "game/shell/container/image_downloader.h"
#include "game/shell/resources_manager.h"
#include "tests/support/test_game.h"
#include "tools/content/build.h"
#include "tools/content/bundles.h"

using namespace zr;

namespace {

TEST(BundledGame, ReachesAPageThatLiesInABundle) {
    TestFolder folder;
    const std::string package = folder / "package";
    content::Report report;
    ASSERT_EQ(content::bundle(CONTENT_FOLDER, package, report), 0);
    ASSERT_FALSE(std::filesystem::exists(package + "/Main.scene"));
    TestGame game(TestGame::Options{.page = "Main", .content = package});
    EXPECT_EQ(game.page(), "Main");
    ASSERT_FALSE(std::filesystem::exists(package + "/Prefabs/PopupWindows"));
    game.back();
    game.until([&] { return game.isOpen("PopupCommonYesOrNo"); }, 1);  // from another bundle
}

TEST(BundledGame, TakesThePackagedPageWhenItsBundleIsMissing) {
    TestGame game(TestGame::Options{.page = "Main", .prepare = [] {
                                        ResourcesManifest& manifest = ResourcesManifest::Instance();
                                        manifest.assetBundleInfos = {{.assetBundleName = "main",
                                                                      .fileName = "main.bundle",
                                                                      .scenes = {"assets/main.scene"}}};
                                        manifest.sceneInfos = {{"Main", "assets/main.scene", {}}};
                                    }});
    EXPECT_EQ(game.page(), "Main");
}

/// A package with two bundles, of which the second needs the first and one of a variant that is not in force.
struct SmallBundles : testing::Test {
    TestFolder package, profile;
    std::unique_ptr<TestEngine> engine;
    ResourcesManifest manifest;

    void add(const std::string& name, const std::string& file, const std::string& text,
             std::vector<std::string> needs = {}, bool isShipped = true) {
        AssetBundleInfo info;
        info.assetBundleName = name;
        info.fileName = file;
        info.assets = {"assets/" + text + ".txt"};
        info.dependencies = std::move(needs);
        const std::string bytes = AssetBundle::pack({{text + ".txt", "the text " + text}});
        info.size = int64_t(bytes.size());
        info.crc = engine::crc32(bytes);
        manifest.assetBundleInfos.push_back(info);
        engine::files::write(isShipped ? package / ("AssetBundle/copperladle/" + file) : package / ("server/" + file),
                             bytes);
    }
    void start(const std::string& settings = "") {
        manifest.assetBundleLocateBasePath = "assets";
        manifest.isGreedyMode = true;
        manifest.SaveJson(package / "ResourcesManifest.cfg");
        engine::files::write(
            package / "SettingAsset.asset",
            R"({"type":"SettingAsset","GameName":"CopperLadle","isLoadFromAssetBundle":true)" + settings + "}");
        engine = std::make_unique<TestEngine>(
            TestEngine::Options{.classes = registerGame, .content = {package}, .profile = profile});
        const auto bundles = AssetBundleManager::Instance();
        engine->until([&] { return bundles->WaitForLaunch(); }, 2);
    }
    static std::string load(const std::string& path) {
        const auto asset = ResourcesManager::Load<engine::TextAsset>(path);
        return asset ? asset->text : "";
    }
};

TEST_F(SmallBundles, OpenWithWhatTheyNeed) {
    add("soup", "soup.bundle", "soup");
    add("plate.gold", "plate.gold", "plate", {}, false);
    add("menu", "pages/menu.bundle", "menu", {"soup", "plate.gold"});
    manifest.assetBundlesWithVariant = {"plate.gold"};
    manifest.variantGroups.data = {{"plates", {{"gold", false, {}, {"plate.gold"}}}, {}}};
    start();
    EXPECT_TRUE(AssetBundleManager::Instance()->isReady);
    EXPECT_EQ(load("menu"), "the text menu");
    EXPECT_EQ(load("Soup.txt"), "the text soup");
    EXPECT_FALSE(ResourcesManager::Load<engine::Sprite>("menu"));
    EXPECT_TRUE(engine->hasLogged("缓存的menu")) << "one path stands for one class";
    EXPECT_EQ(load("plate"), "");
    EXPECT_EQ(load("unknown"), "");
}

TEST_F(SmallBundles, PromiseThePathThatWasAskedForOrAReason) {
    add("soup", "soup.bundle", "soup");
    add("plate", "plate.bundle", "plate", {}, false);
    const std::string both = AssetBundle::pack({{"soup.txt", "plain"}, {"gold/soup.txt", "golden"}});
    engine::files::write(package / "AssetBundle/copperladle/soup.bundle", both);
    manifest.assetBundleInfos[0].size = int64_t(both.size());
    manifest.assetBundleInfos[0].assets = {"assets/soup.txt", "assets/gold/soup.txt"};
    manifest.variantGroups.data = {{"soups", {{"gold", true, {"assets/gold/soup.txt"}, {}}}, {"assets/soup.txt"}}};
    start();
    engine::web().script = [](const auto&) { return engine::Web::Scripted{.answer = {.networkError = true}}; };
    const auto bundles = AssetBundleManager::Instance();
    const auto& text = engine::typeInfo<engine::TextAsset>();
    const auto soup = bundles->LoadAssetPromise("assets/soup.txt", text).value();
    ASSERT_TRUE(soup && *soup);
    EXPECT_EQ(engine::as<engine::TextAsset>(*soup)->text, "plain") << "not the variant in force";

    engine::setLogEnabled(false);
    const auto plate = bundles->LoadAssetPromise("assets/plate.txt", text,
                                                 [](const auto&) { throw std::runtime_error("nobody to ask"); });
    engine->until([&] { return plate.answered(); }, 10);
    EXPECT_EQ(plate.reason(), "nobody to ask");
    EXPECT_TRUE(Logger::ErrorInfos->empty()) << "they rest with the log";
}

TEST_F(SmallBundles, ASeriousErrorLeavesThePackagedResources) {
    add("soup", "soup.bundle", "soup");
    engine::files::write(package / "menu.txt", "packaged");
    manifest.version = "1";
    start();
    EXPECT_EQ(load("menu"), "packaged");
    engine.reset();

    engine::files::write(package / "ResourcesManifest.cfg", "{damaged");
    engine = std::make_unique<TestEngine>(
        TestEngine::Options{.classes = registerGame, .content = {package}, .profile = profile});
    const auto bundles = AssetBundleManager::Instance();
    engine->until([&] { return bundles->WaitForLaunch(); }, 2);  // the launch would wait for ever
    EXPECT_TRUE(bundles->isFailed);
    EXPECT_EQ(load("menu"), "packaged");
}

TEST_F(SmallBundles, NeverReachOutOfTheirFolder) {
    engine::files::write(profile / "notes", "mine");
    engine::files::makeFolders(profile / "AssetBundle/copperladle");
    manifest.assetBundleInfos = {{.assetBundleName = "soup", .fileName = "../../x"}};
    start();
    EXPECT_TRUE(AssetBundleManager::Instance()->isFailed);
    EXPECT_EQ(engine::files::read(profile / "notes"), "mine");
}

TEST_F(SmallBundles, BeginAgainWhenTheServerGivesAnotherRange) {
    start(R"(,"ResLoadFrom":"LocalServer")");
    for (const int status : {416, 206}) {
        AssetBundleInfo info;
        const std::string file = profile / "soup.bundle";
        engine::files::write(file, "left over from a longer one");
        engine::web().script = [&](const engine::WebQuery& query) {
            engine::WebAnswer head{.status = 200};
            if (!query.headers.empty())
                head = {.httpError = status == 416, .status = status, .headers = {{"Content-Range", "bytes 2-3/4"}}};
            head.networkError = !query.onPiece(head, head.status == 200 ? "soup" : "up");
            return engine::Web::Scripted{.answer = head};
        };
        const auto download = BaseDownloader::DownloadAsync({&info, file, engine::concat("http://k.test/", status)});
        engine->until([&] { return download->isDone(); }, 1);
        EXPECT_EQ(download->status, RequestStatus::Success) << status;
        EXPECT_EQ(engine::files::read(file), "soup") << status;
    }
}

TEST_F(SmallBundles, TellTheirProgressOnTheWayToMemory) {
    start(R"(,"ResLoadFrom":"LocalStreamingAssets")");
    AssetBundleInfo info{.size = 8};
    engine::web().script = [](const engine::WebQuery& query) {
        query.onPiece({.status = 200}, "half");
        return engine::Web::Scripted{.never = true};
    };
    const auto download = BaseDownloader::DownloadAsync({&info, "", "http://kitchen.test/soup"});
    engine->steps(2);
    EXPECT_EQ(download->progress(), 0.5f);
}

/// A fetched bundle whose name and file differ, continued from a part of it on a server without ranges.
TEST_F(SmallBundles, AreFetchedWhole) {
    add("soup", "soups/tomato.bundle", "soup", {}, false);
    start(R"(,"ResLoadFrom":"LocalServer")");
    AssetBundleInfo& info = *ResourcesManifest::Instance().GetAssetBundleInfo("soup");
    const std::string whole = engine::files::read(package / "server/soups/tomato.bundle").value();
    engine::files::write(Utils::GetFileFullName(info.fileName), "half of it");
    std::vector<std::string> ranges;
    engine::web().script = [&](const engine::WebQuery& query) {
        ranges.push_back(query.headers.empty() ? "" : query.headers.back().second);
        query.onPiece({.status = 200}, whole);  // it knows no ranges
        return engine::Web::Scripted{.answer = {.status = 200}};
    };

    engine::Ref<AssetBundle> bundle;
    std::string error;
    AssetBundleManager::Instance()->startRoutine(AssetBundleDownloadHelper::PreloadAssetBundleCoroutine(
        &info, "http://kitchen.test/tomato", [&](const auto& opened) { bundle = opened; }, {},
        [&](const auto& reason) { error = reason; }, 0));
    engine->until([&] { return bundle || !error.empty(); }, 5);
    EXPECT_EQ(error, "");
    EXPECT_EQ(load("soup"), "the text soup");
    EXPECT_EQ(ranges, std::vector<std::string>{"bytes=9-"}) << "at the first try";
}

struct Downloads : testing::Test {
    TestFolder folder;
    TestEngine engine{{.classes = registerGame, .profile = folder / "profile"}};
    backstage::Services server{{}};
    Downloads() {
        engine::web().isSteady = true;
        engine::web().localHosts["kitchen.test"] = server.port();
    }
    WebRequestDownload::ErrorCodeEnum fetch() {
        WebRequestDownload download("http://kitchen.test/");
        download.Start(folder, "menu");
        engine.until([&] { return download.isDone(); }, 5);
        return download.errorCode();
    }
    std::string file() const { return engine::files::read(folder / "menu").value_or("none"); }
};

TEST_F(Downloads, NeverReplaceAGoodFileByAPart) {
    engine::files::write(folder / "menu", "the old menu");
    using Scripted = backstage::Services::Scripted;
    using enum WebRequestDownload::ErrorCodeEnum;
    const std::pair<Scripted, WebRequestDownload::ErrorCodeEnum> faults[] = {
        {{.body = "the new menu", .cut = true}, DownloadError},
        {{.status = 404}, NotFound},
        {{.status = 403}, Forbidden},
        {{.body = ""}, UnmatchedLength}};
    const std::string date = std::string(14, '0') + "635810020800000000";
    for (const auto& [answer, error] : faults) {
        engine::files::write(folder / "menu.download", "the ne" + date);  // from an earlier try
        server.script([&](const auto&) { return std::optional(answer); });
        EXPECT_EQ(fetch(), error);
        EXPECT_EQ(file(), "the old menu");
    }
    server.script([&](const auto&) { return Scripted{.body = "the new menu"}; });
    EXPECT_EQ(fetch(), None);
    EXPECT_EQ(file(), "the new menu");
    EXPECT_FALSE(engine::files::exists(folder / "menu.download"));
}

TEST_F(Downloads, GoOnWhereTheyStopped) {
    engine::web().script = [](const engine::WebQuery& query) {
        query.onPiece({.status = 200, .headers = {{"Last-Modified", "Wed, 21 Oct 2015 07:28:00 GMT"}}}, "the new ");
        return engine::Web::Scripted{.never = true};
    };
    WebRequestDownload("http://kitchen.test/").Start(folder, "menu");  // and ends in the middle
    std::vector<std::string> ranges;
    engine::web().script = [&](const engine::WebQuery& query) {
        const bool ranged = query.headers.back().first == "Range";
        ranges.push_back(query.headers.back().first + " " + (ranged ? query.headers.back().second : ""));
        engine::WebAnswer head{.status = ranged ? 206 : 304, .headers = {{"Content-Length", "4"}}};
        if (ranged) query.onPiece(head, "menu");
        return engine::Web::Scripted{.answer = head};
    };
    EXPECT_EQ(fetch(), WebRequestDownload::ErrorCodeEnum::None);
    EXPECT_EQ(file(), "the new menu");
    EXPECT_EQ(ranges, (std::vector<std::string>{"If-Modified-Since ", "Range bytes=8-"}));
}

TEST_F(Downloads, BeginAgainWhenThereIsNoRestToAskFor) {
    engine::files::write(folder / "menu.download", "the new menu" + std::string(14, '0') + "635810020800000000");
    engine::web().script = [](const engine::WebQuery& query) {
        const std::string& asked = query.headers.back().first;
        const engine::WebAnswer head{.status = asked == "Range" ? 416 : asked == "If-Modified-Since" ? 304 : 200};
        query.onPiece(head, "the new menu");
        return engine::Web::Scripted{.answer = head};
    };
    EXPECT_EQ(fetch(), WebRequestDownload::ErrorCodeEnum::None);
    EXPECT_EQ(file(), "the new menu");
}

TEST_F(Downloads, KeepToTheirSpeedAndTellHowTheyGo) {
    const std::string recipes(200'000, 'x');
    server.script([&](const auto&) { return backstage::Services::Scripted{.body = recipes}; });
    WebRequestDownload download("http://kitchen.test/");
    int64_t bytes = 0;
    float progress = 0;
    const auto begin = std::chrono::steady_clock::now();
    download.Start(
        folder, "menu",
        [&](auto&, int64_t more, float, float now) {
            bytes += more;
            progress = now;
        },
        {}, 400);
    engine.until([&] { return download.isDone(); }, 5);
    EXPECT_EQ(download.errorCode(), WebRequestDownload::ErrorCodeEnum::None);
    EXPECT_GT(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(100));
    EXPECT_EQ(bytes, int64_t(recipes.size()));
    EXPECT_EQ(progress, 1);
}

TEST_F(Downloads, ReadAndCopyFromAddressesAndFiles) {
    server.script([](const auto&) { return backstage::Services::Scripted{.body = "cr\xE8me"}; });
    EXPECT_EQ(FileHelper::ReadFileAllText("http://kitchen.test/menu", "ISO-8859-1"), "crème");
    const auto worker = AssetBundleManager::Instance();
    worker->startRoutine(FileHelper::CopyStreamingAssetsToFile("http://kitchen.test/menu", folder / "menu"));
    engine.until([&] { return file() == "cr\xE8me"; }, 1);

    const std::string large(9 << 20, 'x');
    engine::files::write(folder / "large", large);
    worker->startRoutine(FileHelper::CopyStreamingAssetsToFile("file://" + folder / "large", folder / "menu"));
    EXPECT_EQ(file().size(), 5u) << "the frame is not held up";
    engine.until([&] { return file() == large; }, 1);
}

TEST(ImageDownloader, OutlivesCallbacksThatFail) {
    TestEngine engine({.classes = registerGame});
    const std::string picture = engine::encodePng(engine::Pixels(2, 2));
    engine::web().script = [&](const auto&) {
        return engine::Web::Scripted{.answer = {.status = 200, .body = picture}};
    };
    engine.expectException("burnt");
    std::vector<ImageDownloader::Picture> arrived;
    for (int i = 0; i < 12; ++i)
        ImageDownloader::Instance()->GetOne("http://kitchen.test/" + engine::toText(i),
                                            [](const auto&) { throw std::runtime_error("burnt"); });
    for (int i = 0; i < 2; ++i)
        ImageDownloader::Instance()->GetOne("http://kitchen.test/good",
                                            [&](const auto& got) { arrived.push_back(got); });
    engine.advance(1);
    ASSERT_EQ(arrived.size(), 2u);
    EXPECT_TRUE(arrived[0] && arrived[1]) << "the second does not take the first one's place";
}

}
