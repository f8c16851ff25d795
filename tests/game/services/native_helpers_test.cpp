/*
 * Runs the static helpers that serve the game's native side: they read numbers, texts and file
 * lists, take and cut screenshots, and cast rays at colliders. Each test builds its own TestEngine
 * and fills in the parts it needs, such as a web script, a painter or a main camera. The
 * screenshot helpers share one kept picture, so their order matters: the screen is captured first,
 * then clipped, then saved, then released.
 */
#include <thread>

#include "engine/app/parts.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/draw/camera.h"
#include "engine/draw/painter.h"
#include "engine/draw/screen.h"
#include "engine/net/request.h"
#include "engine/ui/collider.h"
#include "game/services/native/qv_application.h"
#include "game/services/native/ts_capture_helper.h"
#include "game/services/native/ts_vesta_helper.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "tests/support/test_engine.h"

using namespace zr;

namespace {

TEST(NativeHelpers, ReadNumbersBetweenBrackets) {
    TestEngine engine;
    // Bad text gives zeros, not an error. Without an opening bracket both numbers stay 0; after
    // one, each number stands for itself, so "(a,5)" gives 0 and 5, and "(3," gives 3 and 0.
    const std::pair<const char*, engine::Vec2> sizes[] = {
        {"(320,50)", {320, 50}}, {"[7.5,-2]", {7.5f, -2}}, {"320", {}}, {",50)", {}},
        {"(a,5)", {0, 5}},       {"(3,", {3, 0}},          {"", {}}};
    for (const auto& [text, size] : sizes) {
        EXPECT_EQ(TSVestaHelper::ParsePositionString(text).x, size.x) << text;
        EXPECT_EQ(TSVestaHelper::ParsePositionString(text).y, size.y) << text;
    }
    const engine::Vec3 vector = TSVestaHelper::ParseVector3String("(1.0, 2.0, 3.0)");
    EXPECT_TRUE(vector.x == 1 && vector.y == 2 && vector.z == 3);

    EXPECT_EQ(TSVestaHelper::Dp2Pixel(10), 10) << "the screen does not tell its density";
    engine::screen().dpi = 320;
    // Density counts against 160 dots per inch: 10 * 320 / 160 = 20. With no density known, the
    // value passes through unchanged.
    EXPECT_EQ(TSVestaHelper::Dp2Pixel(10), 20);
}

TEST(NativeHelpers, ReadTextsFromTheNetAndValuesFromMaps) {
    TestEngine engine;
    engine::web().script = [](const engine::WebQuery& query) -> engine::Web::Scripted {
        const bool there = query.url == "http://server/there";
        return {.answer = {.httpError = !there, .status = there ? 200 : 404, .body = there ? "hello" : "not found"}};
    };
    EXPECT_EQ(TSVestaHelper::ReadFileAllText("http://server/there"), "hello");
    EXPECT_EQ(TSVestaHelper::ReadFileAllText("http://server/gone"), "") << "an error page is not the text";

    const engine::Any map = engine::parseJson(R"({"a":{"text":"b","number":2.5}})");
    EXPECT_EQ(TSVestaHelper::ReadDictStringByKeys(map, {"a", "text"}), "b");
    EXPECT_EQ(TSVestaHelper::ReadDictFloatByKeys(map, {"a", "number"}), 2.5f);
    // The walk stops at the missing key "nothing" and gives 0; it does not skip on to "number",
    // which does exist one level up.
    EXPECT_EQ(TSVestaHelper::ReadDictIntByKeys(map, {"a", "nothing", "number"}), 0);
}

TEST(NativeHelpers, ListFilesButNotTheExcludedFolders) {
    TestEngine engine;
    const std::string root = engine::folders().persistent + "/tree";
    // "/sub.meta" lies beside a folder, "/a.meta" beside a file; only the second kind is ever
    // listed.
    for (const char* file : {"/a", "/a.meta", "/sub/b", "/sub.meta", "/skip/c"})
        engine::files::replace(root + file, "x");
    auto list = [&](bool needMeta) {
        std::vector<std::string> found = TSVestaHelper::QueryAllFilePaths(root, needMeta, {"/skip"});
        // The root is cut off and the rest sorted, so neither the temporary folder nor the order
        // of the listing affects the comparison.
        for (std::string& path : found) path = path.substr(root.size());
        std::ranges::sort(found);
        return found;
    };
    EXPECT_EQ(list(false), (std::vector<std::string>{"/a", "/sub/b"}));
    EXPECT_EQ(list(true), (std::vector<std::string>{"/a", "/a.meta", "/sub/b"})) << "a folder's own is left out";
}

/// Four pixels, of which the lower left one is red.
struct FourPixels : engine::Painter {
    void begin(engine::Color) override {}
    void draw(const engine::Texture*, std::span<const engine::Vertex>, std::span<const int>,
              const std::optional<engine::Rect>&) override {}
    engine::Pixels readBack() override {
        engine::Pixels picture(2, 2);
        // Rows of the picture count from the top, so row 1 of 2 is the bottom one. Red and alpha
        // are both set.
        picture.at(0, 1)[0] = picture.at(0, 1)[3] = 255;
        return picture;
    }
    void end() override {}
};

TEST(NativeHelpers, KeepOneScreenshot) {
    TestEngine engine;
    const std::string file = TSCaptureHelper::SaveTextureToTemporaryFolderPath(*engine::Texture::of({3, 1}));
    // A picture must be captured before it can be saved; until then the path is empty.
    EXPECT_EQ(TSCaptureHelper::SaveLastScreenshot(), "");
    ASSERT_TRUE(TSCaptureHelper::CaptureScreenFromFile(file));
    EXPECT_FALSE(TSCaptureHelper::ClipCaptureScreenTexture(0, 0, 1, 1)) << "this picture is not of the screen";
    EXPECT_TRUE(engine.hasLogged("Please use CaptureScreen before call me!"));

    engine::create("Main Camera")->add<engine::Camera>();
    engine.app().parts().painter = std::make_unique<FourPixels>();
    TSCaptureHelper::SetCaptureScreenParm(false, {2, 2});
    ASSERT_TRUE(TSCaptureHelper::CaptureScreen());
    TSCaptureHelper::ClipCaptureScreenTexture(1, 1, 1, 1);  // the next one is cut from the whole again
    const auto clipped = TSCaptureHelper::ClipCaptureScreenTexture(0, 0, 1, 1);
    ASSERT_TRUE(clipped);
    // Clipping counts from the lower left, the picture from the top: corner (0, 0) of the screen
    // is the pixel that FourPixels stores at (0, 1).
    EXPECT_EQ(clipped->pixels().at(0, 0)[0], 255);
    const std::string saved = TSCaptureHelper::SaveLastScreenshot();
    TSCaptureHelper::ReleaseLastScreenshot();
    // Releasing destroys the texture, and this reference turns empty with it. The saved file
    // stays, and the loop below still reads it.
    EXPECT_FALSE(clipped);

    engine::web().script = [&](const auto&) {
        return engine::Web::Scripted{.answer = {.status = 200, .body = engine::files::read(saved).value()}};
    };
    // A plain path, a file address and a web address must all load. A width of 1 shows that the
    // clipped piece was saved and not the whole screen, which is 2 wide.
    for (const std::string& place : {saved, "file://" + saved, std::string("http://kitchen.test/picture")}) {
        const auto picture = TSCaptureHelper::CaptureScreenFromFile(place);
        EXPECT_TRUE(picture && picture->width() == 1) << place;
    }
}

TEST(NativeHelpers, ShowAWatermarkUntilItIsCaptured) {
    TestEngine engine;
    const auto mark = engine::create("mark");
    mark->setActive(false);
    int captures = 0;
    // Counts only calls that bring a picture, so a call with an empty one would not show up here.
    const auto count = [&](auto& picture) { captures += bool(picture); };
    TSCaptureHelper::AppendWatermarkTemplate(mark, count, 0.5f);
    EXPECT_FALSE(mark->isActive()) << "nothing was captured before";

    engine::create("Main Camera")->add<engine::Camera>();
    ASSERT_TRUE(TSCaptureHelper::CaptureScreen());
    // Without transparency the alpha is filled up to 255, whatever the screen held there.
    EXPECT_EQ(TSCaptureHelper::ClipCaptureScreenTexture(0, 0, 1, 1, /*isTransparent=*/false)->pixels().at(0, 0)[3],
              255);
    engine::create("receiver")->add<QVApplication>();
    TSCaptureHelper::AppendWatermarkTemplate(mark, count, 0.5f);
    // The delay is half a second: after 0.3 the mark is visible but not yet captured, and after
    // 1.3 the capture is done and the mark hidden again.
    engine.advance(0.3);
    EXPECT_TRUE(mark->isActive());
    EXPECT_EQ(captures, 0);
    engine.advance(1);
    EXPECT_FALSE(mark->isActive());
    EXPECT_EQ(captures, 1);
}

TEST(NativeHelpers, HitTheNearestColliderOrLookBehindIt) {
    TestEngine engine;
    const auto camera = engine::create("Main Camera")->add<engine::Camera>();
    camera->object()->setPosition({0, 0, -10});
    const auto place = [](engine::Vec3 at) {
        const ObjectRef object = engine::create("thing");
        object->setPosition(at);
        object->add<engine::BoxCollider2D>();
        return object;
    };
    // The lid lies straight in front of the pot, 5 from the camera against 10. The spoon is
    // halfway along the line from the camera at (0, 0, -10) to the pot at (2, 0, 0), which is (1,
    // 0, -5).
    const ObjectRef lid = place({2, 0, -5}), pot = place({2, 0, 0}), spoon = place({1, 0, -5});
    const engine::Vec2 finger = camera->worldToScreen(pot->position());
    RaycastHit hit;
    EXPECT_TRUE(TSVestaHelper::ScreenPointRaycastClosestPoint(finger, hit));
    EXPECT_EQ(hit.distance, 5);
    // A reach of 4 ends before the lid at 5, so nothing is hit.
    EXPECT_FALSE(TSVestaHelper::ScreenPointRaycastClosestPoint(finger, hit, -1, 4));
    EXPECT_TRUE(TSVestaHelper::IsScreenPointHitObject(finger, lid, camera));
    // The lid covers the pot, so the pot is found only when the last argument allows looking
    // behind the nearest hit.
    EXPECT_FALSE(TSVestaHelper::IsScreenPointHitObject(finger, pot, false));
    EXPECT_TRUE(TSVestaHelper::IsScreenPointHitObject(finger, pot, true));
    EXPECT_TRUE(TSVestaHelper::IsWorldPointHitObject(pot->position(), spoon, false)) << "this ray is slanted";
    // A ray to a world point starts at the camera itself. At the lid's depth it passes x = 1 while
    // the lid is at 2, so looking behind other things does not help.
    EXPECT_FALSE(TSVestaHelper::IsWorldPointHitObject(pot->position(), lid, true));

    TSVestaHelper::DebugDrawBounds({1, 2, 3, 4});
    const auto edges = engine::findAll<engine::SpriteRenderer>();
    ASSERT_EQ(edges.size(), 4u);
    // The first edge is as long as the width, 3; the tolerance leaves room for the thickness of
    // the line.
    EXPECT_NEAR(edges[0]->bounds().size().x, 3, 0.05f);
    engine.step();
    // The lines last for one frame, so a caller has to draw them again in each frame that should
    // show them.
    EXPECT_FALSE(edges[0]);
}

TEST(NativeHelpers, SeeTheTimeThatAFrameHasUsedButNotWhenOnlyStepsMoveTheClock) {
    TestEngine engine;
    const auto receiver = engine::create("receiver")->add<QVApplication>();
    for (const bool followsMachine : {true, false}) {
        engine.app().parts().realTime = followsMachine;
        engine.step();
        Updater::Update();
        // Sleeping takes machine time without a step. The 20 milliseconds use up the frame only
        // when the clock follows the machine; otherwise the clock stands still between steps and
        // nobody is busy.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        EXPECT_EQ(receiver->Busy(), followsMachine);
        EXPECT_EQ(Updater::Busy(), followsMachine);
    }
}

}
