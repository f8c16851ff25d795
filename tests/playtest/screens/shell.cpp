/*
 * Pictures what surrounds play: launching, loading, settings and assorted notices. The launch tour
 * watches the start itself, whereas the others first clear away popups that open on the main page.
 * The settings tour taps its way from window to window; the notices tour uses Dialogs, which
 * creates a popup, fills it, pictures it and destroys it before the next.
 */
#include "game/config/rewards.h"
#include "game/shell/loading_scene.h"
#include "game/state/global_config.h"
#include "game/state/save/storage_man.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/dialogs/network_tip.h"
#include "game/ui/dialogs/rate_us_popups.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/ui/dialogs/three_star_tip.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"

namespace playtest {

namespace {

using namespace PopupWindow;
using namespace zr;

// Waits 3 seconds so that late popups can appear, then goes back until no window is on top. The
// limit of five tries keeps a popup that ignores back from looping forever; at worst 3 + 5 * 2 =
// 13 seconds are advanced.
void closeAllPopups(TestGame& game) {
    game.advance(3);
    for (int tries = 0; tries < 5 && PopupWindowBase::getTopWindow(); ++tries) {
        game.back();
        game.advance(2);
    }
}

// With launched set to false the tour starts before the page is up, so the first picture can be
// taken at 0.15. The page must then be ready before GotoScene shows the loading scene.
const Tour launch("launch", {.page = "Main", .launched = false}, [](TestGame& game, const Snap& snap) {
    game.advance(0.15);
    snap("launch");
    game.waitForPage();
    LoadingScene::GotoScene("Main");
    game.advance(1.2);
    snap("loading");
});

const Tour settings("settings", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
    const auto visit = [&](const char* button, const char* popup, const char* picture) {
        game.tap(button);
        game.until([&] { return game.isOpen(popup); }, 2);
        game.advance(0.5);
        snap(picture);
    };
    closeAllPopups(game);
    snap("hud");
    // Stored before the settings open, because the next visit taps the throwing switch and needs
    // that level to count as won.
    storage().setLevelResultForMapUpgradeData("5", GlobalConfig::dropModeLevel, true);
    visit("settingBtn", "PopupGameSetting", "settings");
    visit("frame/switches/dropmode", "PopupDropMode", "settings-throwing");
    game.back();
    game.advance(1);
    visit("frame/language", "PopupChooseLanguage", "settings-language");
    closeAllPopups(game);
    // With no popup left to close, back asks whether to quit.
    game.back();
    game.advance(1);
    snap("quit-question");
});

/// Popups that a server's answer or a rare day opens, filled as their callers fill them.
class Dialogs {
public:
    // Starts from an empty screen so that a picture holds just its own popup. game and snap are
    // kept by reference and must outlive this object, as they do inside a tour.
    Dialogs(TestGame& game, const Snap& snap) : game_(game), snap_(snap) { closeAllPopups(game); }

    // Creates a popup of type T, applies the optional fill and passes it on to look. T has to be
    // named by the caller, since it cannot be deduced from a lambda.
    template <class T>
    void show(const char* picture, const std::function<void(T&)>& fill = {}) {
        const Ref<T> popup = PopupWindowFactory::Create<T>();
        if (fill) fill(*popup);
        // A fill function may already have shown the popup, so Show is called only while the state
        // is still None.
        if (popup->GetState() == PopupWindowBase::WindowState::None) popup->Show();
        look(picture, popup);
    }
    void look(const char* picture, const Ref<PopupWindowBase>& popup) {
        game_.advance(2);
        snap_(picture);
        // Destroys the window's object outright instead of closing it, so that the next picture
        // does not depend on how this popup closes.
        engine::destroy(popup->object());
        game_.advance(0.5);
    }

private:
    TestGame& game_;
    const Snap& snap_;
};

const Tour notices("notices", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
    Dialogs dialogs(game, snap);
    dialogs.show<PopupUpdateTips>("update", [](auto& popup) { popup.RefreshUI(false); });
    dialogs.show<PopupAssess>("rate-question");
    dialogs.show<PopupAssessHappy>("rate-happy");
    dialogs.show<FiveStarRateScript>("rate-stars");
    dialogs.show<ThreeStarLevelTipUIView>("three-stars");
    dialogs.show<PopupWelcomeBack>("welcome-back", [](auto& popup) {
        popup.Init({{101, 20}, {201, 1500}, {301, 1800}, {1, 2}, {2, 1}}, {}, 0);
    });
    dialogs.show<CongratulationGet>("congratulation", [](auto& popup) {
        popup.Init(engine::load<engine::Sprite>("UI/uioutput/common2/ui/common/icon#diamond"), 20, {});
    });
    // NetworkTip::Show returns a popup it has made itself, so it goes straight to look and skips
    // the creation in show.
    dialogs.look("no-network", NetworkTip::Show(NetworkTip::NotworkState::NoNet));
    dialogs.look("no-video", NetworkTip::Show(NetworkTip::NotworkState::AdsNotReady));
});

}

}
