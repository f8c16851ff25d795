/*
 * Pictures the special offers and the popups that lead to reward videos. Both tours start from the
 * same options, and the helpers snapWhenOpen and close form their rhythm: trigger a popup, picture
 * it, go back. Some popups are opened by tapping island icons or running the island's own actions,
 * others are created directly. TestAdverts stands in both tours before anything is opened.
 */
#include "game/monetisation/ads/reward_video_controller.h"
#include "game/monetisation/ads/watch_ads.h"
#include "game/monetisation/offers/special_offer_controller.h"
#include "game/state/game_world.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

namespace playtest {

namespace {

using namespace zr;
using PopupWindow::PopupWindowFactory;

// Both tours read this while they are being constructed. Constants in one file are initialised
// from top to bottom, so it must stay above them.
const TestGame::Options kRegular{.page = "Main", .prepare = TestIsland::wonUpTo(15)};

// Waits with a limit of 5 for a popup of this class, then 1 second more. The class name does not
// tell two offers apart: the beginner and limited packs both open NewOfferController, so the
// earlier one must be closed before the later is awaited.
void snapWhenOpen(TestGame& game, const Snap& snap, const std::string& popup, const std::string& picture) {
    game.until([&] { return game.isOpen(popup); }, 5);
    game.advance(1);
    snap(picture);
}

// Goes back once and allows 1.5 seconds, so the old popup is gone before the next tap or wait.
void close(TestGame& game) {
    game.back();
    game.advance(1.5);
}

const Tour offers("offers", kRegular, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestAdverts adverts(game);
    // Comes before the first picture, and is given 2 seconds, so that the icons tapped below are
    // on the island.
    test_offers::restartOfferChains();
    game.advance(2);
    snap("offers-icons");
    game.engine().tap("BeginnerPack");
    snapWhenOpen(game, snap, "NewOfferController", "offers-beginner");
    close(game);
    game.engine().tap("NoAdsIcon");
    snapWhenOpen(game, snap, "NoAdsMainUIController", "offers-no-ads");
    close(game);
    game.engine().tap("LimitedPack");
    snapWhenOpen(game, snap, "NewOfferController", "offers-limited");
    game.tap("frame/buy");
    snapWhenOpen(game, snap, "StoreCongratulationGet", "offers-bought");
    close(game);
    game.expectIdle();

    const auto special = PopupWindowFactory::Create<SpecialOfferController>();
    special->Show();
    // The result is dereferenced without a check, so special offer 6 must be open at this point.
    special->initWith(*SpecialOfferMan::getInstance()->getOpenSpecialOfferById(6), false);
    snapWhenOpen(game, snap, "SpecialOfferController", "offers-special");
});

const Tour videos("videos", kRegular, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestAdverts adverts(game);
    // The page is already up, so its action list is run by hand. The reason is changed to fail
    // first, which makes the actions behave as on a return from a lost level and brings up the
    // chest video.
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::fail;
    TestIsland::page().runChain(TestIsland::island().GetActionList());
    snapWhenOpen(game, snap, "RewardVideoController", "videos-chest");
    game.tap("frame/watch");
    adverts.watch();
    snapWhenOpen(game, snap, "StoreCongratulationGet", "videos-chest-opened");
    close(game);
    // The island's actions may have more popups in line, so they are cleared before WatchAds is
    // shown by itself.
    island.closePopups();

    PopupWindowFactory::Create<WatchAds>()->Show();
    snapWhenOpen(game, snap, "WatchAds", "videos-play-on");
});

}

}
