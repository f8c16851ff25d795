/*
 * Checks what is drawn, in which order and where it lands, from sorted scene objects down to the
 * vertices a painter receives. Small helpers build sprites, canvases and images, and the order
 * tests read the result back through seenThings without painting anything. The screen tests check
 * the design size and the way points pass through window bars and cameras. The material test fills
 * a DrawList by hand and paints it into a recorder that keeps the triangles.
 */
#include "engine/draw/visible.h"

#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/ui/graphic.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

// The depth z is set on the object while layer and order go to its renderer, so a test can make
// two sprites that differ in depth alone.
Ref<Object> sprite(const char* name, std::string_view layer, int order, float z = 0, Ref<Object> parent = nullptr) {
    const Ref<Object> o = create(name, parent);
    o->setPosition({0, 0, z});
    const Ref<SpriteRenderer> renderer = o->add<SpriteRenderer>();
    renderer->setSortingLayer(layer);
    renderer->setSortingOrder(order);
    return o;
}
Ref<Canvas> canvas(const char* name, std::string_view layer, int order, Ref<Object> parent = nullptr) {
    const Ref<Object> o = create(name, parent);
    const Ref<Canvas> canvas = o->add<Canvas>();
    canvas->setSortingLayer(layer);
    canvas->setSortingOrder(order);
    return canvas;
}
Ref<Object> image(const char* name, const Ref<Canvas>& on) {
    const Ref<Object> o = create(name, on->object());
    o->makeRect();
    o->add<Image>();
    return o;
}

// A seen thing is either a world renderer or a canvas graphic. The graphic is read only when there
// is no renderer, so both kinds end up in one list of names.
std::vector<std::string> order() {
    std::vector<std::string> names;
    for (const Seen& thing : seenThings())
        names.push_back(thing.renderer ? thing.renderer->name() : thing.graphic->name());
    return names;
}

TEST(DrawingOrder, WorldAndCanvasesShareOneOrder) {
    TestEngine engine;
    const Ref<Canvas> loading = canvas("loading", "Default", 0);
    loading->mode = Canvas::Mode::Overlay;
    image("above everything", loading);
    const Ref<Canvas> popup = canvas("popup", "PopupUI1", 50);
    image("frame", popup);
    const Ref<Canvas> raised = canvas("raised", "PopupUI2", 0, popup->object());
    raised->setOverrideSorting(true);
    image("raised part", raised);
    const Ref<Canvas> inner = canvas("inner", "Watermark", 9, popup->object());  // does not override: draws inside
    image("inner part", inner);
    // Made after the inner canvas, so it is the later sibling and is expected after "inner part".
    // The inner canvas keeps its place among the children of popup although its own layer and
    // order are set differently.
    image("button", popup);
    // A sprite below a canvas still sorts by its own values: 51 in the same layer puts it after
    // the whole popup at 50.
    sprite("sparkle", "PopupUI1", 51, 0, popup->object());
    // Layer and order are equal for these two, so depth decides: the sprite at -10 is expected
    // after the one at -5, although it was made first.
    sprite("waiting", "Default", 0, -10);
    sprite("walking", "Default", 0, -5);
    sprite("counter", "Default", 50);
    sprite("twin 1", "Game", 0);
    sprite("twin 2", "Game", 0);
    const std::vector<std::string> expected{"walking", "waiting",     "counter",         "twin 1",
                                            "twin 2",  "frame",       "inner part",      "button",
                                            "sparkle", "raised part", "above everything"};
    EXPECT_EQ(order(), expected);

    EXPECT_FALSE(popup->setSortingLayer("Popup"));
    EXPECT_EQ(popup->sortingLayer(), "PopupUI1") << "an unknown layer changes nothing";
}

TEST(DrawingOrder, GroupsFadeAndViewportsCutWhatIsBelow) {
    TestEngine engine;
    create("camera")->add<Camera>()->object()->setPosition({0, 0, -100});
    const Ref<Canvas> page = canvas("page", "GameUI", 0);
    const Ref<Object> view = image("view", page);
    view->rect()->setSizeDelta({400, 200});
    view->add<ClipRect>();
    view->add<CanvasGroup>()->alpha = 0.5f;
    const Ref<Object> item = create("item", view);
    item->makeRect();
    item->add<Image>();
    item->add<CanvasGroup>()->alpha = 0.5f;
    const std::vector<Seen> seen = seenThings();
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_FALSE(seen[0].clip) << "a viewport does not cut itself";
    // The view is 400 by 200 around the middle of a 1920 by 1080 screen, so its corner is at 960 -
    // 200 = 760 and 540 - 100 = 440. Alpha multiplies down the tree: 0.5 * 0.5 = 0.25.
    EXPECT_EQ(seen[1].clip, Rect(760, 440, 400, 200));
    EXPECT_FLOAT_EQ(seen[1].alpha, 0.25f);
}

TEST(Screen, DesignSizeFollowsTheWindowsShape) {
    struct {
        float width, height;
        // The shape is held between two limits. 3000x1000 is wider than 2400x1080 and gets that
        // size, while the upright 500x900 gets the same size as the 4:3 window.
        Vec2 design;
    } cases[] = {{1280, 720, {1920, 1080}}, {2400, 1080, {2400, 1080}}, {3000, 1000, {2400, 1080}},
                 {1024, 768, {1663, 1247}}, {1280, 800, {1821, 1138}},  {500, 900, {1663, 1247}}};
    for (const auto& c : cases)
        EXPECT_EQ(Screen::designSize(c.width / c.height), c.design) << c.width << "x" << c.height;
    // Walks the aspect in small steps across 1.6777778. Rounding the design size must not push its
    // ratio to the other side of that limit, so the ratio is computed in double and compared with
    // the side the aspect itself is on.
    for (float aspect = 1.6f; aspect < 1.75f; aspect += 0.0001f) {  // tablets and phones have other layouts
        const Vec2 size = Screen::designSize(aspect);
        ASSERT_EQ(double(size.x) / double(size.y) >= 1.6777778, aspect >= 1.6777778f) << aspect;
    }
}

TEST(Screen, PointsLeadThroughBarsAndCameras) {
    TestEngine engine;
    screen().windowWidth = 1000;
    screen().windowHeight = 1000;
    screen().latch();
    // A square window is narrower than the narrowest design shape, 1663 by 1247. The image fills
    // the width of 1000 and about 750 of the height, which leaves bars of about 125 above and
    // below.
    EXPECT_NEAR(screen().fromWindow({0, 125}).x, 0, 0.01f);
    EXPECT_NEAR(screen().fromWindow({500, 500}).y, float(screen().height) / 2, 0.01f);

    screen().set(1920, 1080);
    const Ref<Object> o = create("camera");
    o->setPosition({1, 0, -100});
    const Ref<Camera> camera = o->add<Camera>();
    EXPECT_EQ(camera->worldToScreen({1, 0, 0}), Vec2(960, 540));
    // Half the screen is 960 pixels, which is 9.6 units at 100 pixels a unit, and the camera
    // stands at x = 1. Halving the visible height to 2.7 below doubles the scale, so one unit to
    // the right becomes 200 pixels: 960 + 200 = 1160.
    EXPECT_NEAR(camera->screenToWorld({1920, 1080}).x, 10.6f, 0.0001f);
    camera->setHalfHeight(2.7f);
    EXPECT_EQ(camera->worldToScreen({2, 0, 0}), Vec2(1160, 540));
    EXPECT_TRUE(camera->shows(-15) && camera->shows(0) && !camera->shows(500));
}

/// Keeps what it is given to draw.
struct Recorder : Painter {
    std::vector<std::pair<const Texture*, std::vector<Vertex>>> drawn;
    void begin(Color) override {}
    void draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
              const std::optional<Rect>&) override {
        drawn.emplace_back(texture, std::vector<Vertex>());
        // Indices are resolved here, so entry n of the list is corner n of the triangles in
        // drawing order. The vertices are copied because a span does not own what it points to.
        for (const int i : indices) drawn.back().second.push_back(vertices[size_t(i)]);
    }
    Pixels readBack() override { return {}; }
    void end() override {}
};

TEST(Materials, FillCutsAndMaskOpens) {
    TestEngine engine;
    const auto picture = Texture::of(Pixels(10, 10));
    DrawList list;
    list.setSpace({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {100, 100, 0}});
    Material fill;
    fill.kind = Material::Kind::Fill;
    // A quarter of the 100 wide quad remains. Its right edge is at 25, moved to 125 by the space
    // set above, and uv.x is cut to 0.25 along with it.
    fill.setFloat("_FillAmount", 0.25f);
    list.setMaterial(&fill);
    list.quad(picture.get(), {0, 0, 100, 100}, {0, 0, 1, 1}, Color());

    Material mask;
    mask.kind = Material::Kind::Mask;
    mask.setTexture("_BaseMap", picture.get());
    mask.setVector("_VisibleMin", {10, 20, 0, 0});
    mask.setVector("_VisibleMax", {20, 10, 0, 0});
    list.setMaterial(&mask);
    // With the opening at 10 to 20 on both axes, the triangle 0, 1, 2 lies outside it and 1, 2, 3
    // inside. They are recorded as separate draws, the inner one starting at corner (10, 10),
    // which the space moves to (110, 110).
    const std::vector<Vec3> corners{{0, 0}, {10, 10}, {20, 10}, {20, 20}};
    list.triangles(/*texture=*/nullptr, corners, /*uv=*/{}, /*colors=*/{}, std::vector<int>{0, 1, 2, 1, 2, 3});

    Recorder recorder;
    list.paint(recorder);
    ASSERT_EQ(recorder.drawn.size(), 3u);
    EXPECT_EQ(recorder.drawn[0].second[1].position, Vec2(125, 100));
    EXPECT_FLOAT_EQ(recorder.drawn[0].second[1].uv.x, 0.25f);
    EXPECT_EQ(recorder.drawn[1].first, nullptr) << "around the opening only colour";
    EXPECT_EQ(recorder.drawn[2].first, picture.get());
    EXPECT_EQ(recorder.drawn[2].second[0].position, Vec2(110, 110));
}

}
