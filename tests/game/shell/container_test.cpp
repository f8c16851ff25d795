// General components that scenes may carry: one walk through each.
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/scene/template.h"
#include "engine/ui/graphic.h"
#include "game/game.h"
#include "game/shell/container/daddy.h"
#include "game/shell/container/page_view.h"
#include "game/shell/container/safe_area_ugui.h"
#include "game/shell/container/static_splash.h"
#include "game/shell/container/ts_drawingboard.h"
#include "tests/support/test_game.h"

using namespace zr;

namespace {

// Drives single shell components with simulated drags, taps, logged errors and screen sizes, then
// reads back their state. The fixture builds a camera, an event system and a page with a canvas,
// and steps the engine once before a test hangs its own objects under that page through make. The
// walk through the scrolling log stands apart: it runs a whole TestGame and starts the console
// itself.
struct ContainerComponents : testing::Test {
    TestEngine engine{{.classes = registerGame}};
    engine::Ref<engine::Object> page = engine::create("page");

    ContainerComponents() {
        engine::create("camera")->add<engine::Camera>();
        engine::create("EventSystem")->add<engine::EventSystem>();
        page->makeRect();
        page->add<engine::Canvas>();
        page->add<engine::CanvasScaler>();
        page->add<engine::Raycaster>();
        engine.step();
    }
    engine::Ref<engine::Object> make(const char* name, engine::Ref<engine::Object> parent, engine::Vec2 at,
                                     engine::Vec2 size) {
        const auto object = engine::create(name, parent);
        object->makeRect().setSizeDelta(size);
        object->rect()->setAnchoredPosition(at);
        return object;
    }
};

TEST_F(ContainerComponents, PagesFollowASwipe) {
    const auto frame = make("frame", page, {}, {600, 400});
    const auto content = make("content", frame, {}, {1800, 400});
    content->rect()->setAnchors({0, 0.5f}, {0, 0.5f});
    // Sheets are 600 wide with the pivot on their left edge, so they begin at 0, 600 and 1200, and
    // page n belongs to a content position of -600 * n.
    for (int i = 0; i < 3; ++i) {
        const auto sheet = make("sheet", content, {float(i) * 600, 0}, {600, 400});
        sheet->rect()->setAnchors({0, 0.5f}, {0, 0.5f});
        sheet->rect()->setPivot({0, 0.5f});
    }
    frame->add<engine::Image>();
    const auto view = frame->add<PageView>();
    view->content = content;
    view->vertical = false;
    int changes = 0;
    view->onPageChange.add([&] { ++changes; });
    engine.step();
    const engine::Vec2 middle(960, 540);
    engine.drag(middle, middle - engine::Vec2(80, 0), 4);  // quick and short
    EXPECT_EQ(view->currentPage(), 1);
    engine.advance(1);
    EXPECT_EQ(content->rect()->anchoredPosition().x, -600);
    // Half a page is 300. These 200 fall short of it, so the content returns to -600; the 350 of
    // the next drag pass it and lead back to page 0.
    engine.drag(middle, middle - engine::Vec2(200, 0), 30);  // slow, and less than half a page
    engine.advance(1);
    EXPECT_EQ(view->currentPage(), 1);
    EXPECT_EQ(content->rect()->anchoredPosition().x, -600);
    engine.drag(middle, middle + engine::Vec2(350, 0), 30);
    EXPECT_EQ(view->currentPage(), 0);
    // Page 0 has nothing before it, so this call must not fire onPageChange: the count stays at 2,
    // for 0 to 1 and 1 to 0.
    view->PrevPage();
    EXPECT_EQ(changes, 2);
}

TEST_F(ContainerComponents, BoardKnowsHowMuchIsPainted) {
    const auto object = make("board", page, {}, {500, 500});
    // Inactive while it is put together, so that the board already has its brush when it becomes
    // active.
    object->setActive(false);
    object->add<engine::RawImage>();
    const auto board = object->add<TSDrawingboard>();
    auto brush = engine::Texture::of(engine::Pixels(8, 8));
    board->PaintBrush = brush.get();
    object->setActive(true);
    EXPECT_FALSE(board->DrawPoint({100, 100}, {1, 0, 0, 1}, {1, 1})) << "beside it";
    // The board covers x 710 to 1210 and y 290 to 790, which makes 10 by 10 squares of 50. The
    // points hit the middles of 8 columns in 10 rows, 80 squares of 100, so 0.8 is reached with
    // the last point and not with the 79th.
    for (int row = 0; row < 10; ++row)
        for (int column = 0; column < 8; ++column) {
            EXPECT_FALSE(board->IsFinishDraw(0.8f));
            board->DrawPoint({735 + 50 * float(column), 315 + 50 * float(row)}, {1, 0, 0, 1}, {1, 1});
        }
    EXPECT_TRUE(board->IsFinishDraw(0.8f));
    board->Clear();
    EXPECT_FALSE(board->IsFinishDraw(0.01f));
}

TEST_F(ContainerComponents, ConsoleOpensForAnError) {
    int baked = 0;
    Daddy::commands->push_back({"Bake", [&] { ++baked; }});
    const auto console = Daddy::Instance();
    console->setEnabled(false);
    engine::logError("nobody hears this");
    console->setEnabled(true);
    engine::logWarning("the oven is warm");
    engine.step();
    // Closed here proves two things: the error logged while the console was disabled did not
    // count, and a warning alone does not open it.
    EXPECT_FALSE(console->isOpen());
    engine::logError("the oven burns");
    engine.step();
    EXPECT_TRUE(console->isOpen());
    EXPECT_NE(console->log(Daddy::PrintType::Warning).find("is warm"), std::string::npos);
    engine.tap("ScreenLogger/window/commands/content/Bake");
    EXPECT_EQ(baked, 1);
}

TEST(Daddy, ScrollsThroughItsLog) {
    TestGame game("Main");
    Daddy::Start();
    const auto console = Daddy::Instance();
    for (int line = 0; line < 50; ++line) engine::logError("pan ", line, " burns");
    console->OpenOrCloseWindow(true);
    game.advance(0.1);
    const float end = console->scrollPos();
    ASSERT_GT(end, 1000) << "the newest lines are shown";
    const std::pair<const char*, float> taps[] = {{"Up", end - 50}, {"Top", 0}, {"Down", 50}, {"Bottom:", end}};
    // The taps build on each other: Up goes 50 back from the end, Top to 0, Down from there to 50.
    // Another order needs other positions.
    for (const auto& [button, position] : taps) {
        game.tap(engine::concat("Daddy/window/log/bar/", button));
        EXPECT_NEAR(console->scrollPos(), position, 0.1f) << button;
    }
    game.engine().drag(engine::Vec2(900, 300), engine::Vec2(900, 700));
    game.engine().drag(engine::Vec2(900, 700), engine::Vec2(900, 300));
    EXPECT_LT(console->scrollPos(), end - 200);
    game.tap("Daddy/window/log/bar/Hide");
    EXPECT_TRUE(engine::find("Daddy/window/commands"));
}

TEST_F(ContainerComponents, PagesThatComeLaterGetDotsAndTheAuthoredCalls) {
    struct Reader : engine::Component {
        int turns = 0;
        void turned() { ++turns; }
        void fields(engine::Fields& f) override { f.message("Turned", &Reader::turned); }
    };
    engine::registry().add<Reader, engine::Component>("Reader");
    // In the template "#pages" and "#dots" name children and "#" the object itself; "Turned"
    // reaches turned() through the name given in fields. Reader has to be registered first, as the
    // template knows it by name alone.
    const auto authored = std::make_unique<engine::Template>(R"({"name": "book", "rect": {}, "components": [
        {"type": "Reader"},
        {"type": "PageView", "content": "#pages", "pageIndicator": "#dots",
         "onPageChange": [{"target": "#", "message": "Turned"}]}],
      "children": [{"name": "pages", "rect": {}},
                   {"name": "dots", "rect": {}, "components": [{"type": "zr::toolkit::PageIndicator", "space": 10}]}]})",
                                                             false);
    const auto book = engine::instantiate(engine::Ref(authored.get()), page);
    const auto texture = engine::Texture::of(engine::Pixels(40, 40));
    const auto dot = engine::Sprite::whole(texture.get());
    const auto dots = book->getInChildren<PageIndicator>();
    dots->defaultState = dots->selectedState = dot.get();
    engine.steps(2);
    // The sheets arrive after the view has run for two steps, so the dots have to follow the new
    // count. A dot is 40 wide with a space of 10, a pitch of 50, which puts three of them at -50,
    // 0 and 50.
    for (int i = 0; i < 3; ++i) make("sheet", book->find("pages"), {float(i) * 100, 0}, {100, 100});
    engine.steps(2);
    ASSERT_EQ(dots->object()->childCount(), 3);
    EXPECT_EQ(dots->object()->child(2)->rect()->anchoredPosition().x, 50);
    engine.tap(dots->object()->child(2));
    EXPECT_EQ(book->get<PageView>()->currentPage(), 2);
    EXPECT_EQ(book->get<Reader>()->turns, 1);
}

TEST_F(ContainerComponents, NotchesAndSplashes) {
    const auto panel = make("panel", page, {}, {100, 100});
    engine::screen().set(2340, 1080);
    panel->add<SafeAreaUGUI>();
    // 100 units stay free at either side: the anchors lie at 100 / 2340 and (2340 - 100) / 2340,
    // about 0.043 and 0.957.
    EXPECT_FLOAT_EQ(panel->rect()->anchorMin().x, 100.f / 2340);
    EXPECT_FLOAT_EQ(panel->rect()->anchorMax().x, 2240.f / 2340);
    engine::screen().set(1920, 1080);
    engine.step();
    EXPECT_EQ(panel->rect()->anchorMax(), engine::Vec2(1, 1));

    StaticSplash::Show("none");
    StaticSplash::Show("none");  // refused
    // One Hide has to be enough after two calls of Show; a second splash would still be found
    // below.
    StaticSplash::Hide();
    engine.advance(0.5);
    EXPECT_FALSE(engine::find("__StaticSplash__"));
}

}
