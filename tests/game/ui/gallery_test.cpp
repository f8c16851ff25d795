/*
 * Opens the built Gallery scene on three screen shapes and works its popup by touch: three
 * buttons, a toggle and a list. Touch points are computed from where each part stands on the
 * screen, so a layout that moves a part out of reach fails here.
 */
#include <filesystem>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"
#include "engine/ui/controls.h"
#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"
#include "game/game.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

/// The widget kit as players meet it: the packaged page, touched where its parts are seen.
TEST(Widgets, AnswerFingersOnEveryScreen) {
    ASSERT_TRUE(std::filesystem::exists(CONTENT_FOLDER "/Gallery.scene")) << "the content is not built";
    struct {
        const char* what;
        int width, height;
    } screens[] = {{"16:9", 1920, 1080}, {"20:9", 2400, 1080}, {"4:3", 1663, 1247}};
    for (const auto& s : screens) {
        TestEngine game{{.classes = zr::registerGame, .content = {CONTENT_FOLDER}, .firstScene = "Gallery"}};
        // The size changes after the scene was opened, so a few frames pass before positions are
        // read.
        screen().set(s.width, s.height);
        game.steps(3);
        const Ref<Object> popup = find("PopupUI");
        ASSERT_TRUE(popup) << s.what;
        const auto at = [&](const char* path) { return worldToScreen(*popup->find(path)); };
        const auto tap = [&](const char* path) {
            input().press(0, at(path));
            // Press and release are handled in separate frames, as with a real finger.
            game.steps(2);
            input().release(0);
            game.steps(2);
        };
        int taps = 0;
        for (const char* button : {"frame/close", "frame/ok", "frame/buy"}) {
            popup->find(button)->get<Button>()->onClick.add([&] { ++taps; });
            tap(button);
        }
        EXPECT_EQ(taps, 3) << s.what;
        tap("frame/music");
        EXPECT_TRUE(popup->find("frame/music")->get<Toggle>()->isOn()) << s.what;

        const auto list = popup->find("frame/list")->get<ScrollView>();
        const float top = list->normalizedPosition().y;
        const Vec2 start = at("frame/list") + Vec2(200, 0);
        input().press(0, start);
        game.step();
        // The finger moves 200 pixels up in ten frames, a drag rather than a jump. Pulling the
        // content up lowers the normalized position, which is why it has to end below top.
        for (int i = 1; i <= 10; ++i) {
            input().move(0, start + Vec2(0, 20.f * float(i)));
            game.step();
        }
        input().release(0);
        game.steps(2);
        EXPECT_LT(list->normalizedPosition().y, top - 0.1f) << s.what;
    }
}

}
