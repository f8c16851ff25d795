#include "game/ui/panels/game_setting_script.h"

#include "game/game.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace TAMSOR::CommonUI;

namespace {

TEST(GameSettingScript, ClosesOnce) {
    Page page({.classes = zr::registerGame});
    resources().add("panel", std::make_unique<GameSettingConfig>());
    resources().add("words", [] {
        auto words = std::make_unique<TextAsset>();
        words->text = "HOME_NAME=Home|||首頁";
        return words;
    }());
    const Ref<Object> root = Page::box("panel", page.canvas, {0, 0}, {600, 600});
    const auto panel = root->add<GameSettingScript>();
    panel->container = Page::box("content", root, {0, 0}, {600, 600});
    Page::image("closeBtn", panel->container, {200, 200}, {100, 100});
    const Ref<Object> home = Page::image("home", panel->container, {0, 0}, {200, 100})->object();
    const auto label = Page::box("label", home, {0, 0}, {200, 100})->add<Text>();
    std::string said;
    panel->onClickedBtn = [&](const std::string& name) { said += name + " "; };
    panel->OnClosed.add([&] { said += "closed "; });
    const auto config = load<GameSettingConfig>("panel");
    config->onClickHome = [&] { said += "home! "; };
    config->closePanelTime = 0.5f;
    panel->Show(config, nullptr);
    EXPECT_EQ(label->text(), "Home");
    page.advance(0.1);
    page.tap(home);
    page.advance(0.4);
    page.tap("closeBtn");  // answers the click and, a little later, the release
    page.advance(0.3);
    panel->Close(0, nullptr);
    page.advance(0.1);
    EXPECT_TRUE(panel) << "it still closes as the first tap asked";
    page.advance(1);
    EXPECT_EQ(said, "home home! closed ");
    EXPECT_FALSE(find("panel"));
}

}
