/*
 * Leads a player through signing in and out, through the saves that the cloud may answer with, and
 * through the cases where entering ends in a notice, and takes a picture at each stop. Every tour
 * is a constant with a name, the common starting options and a list of steps. The steps depend on
 * their order: the cloud's answer, the blocked folder or the ban is set up first, and only then
 * does the player sign in or enter again.
 */
#include "engine/data/files.h"
#include "game/services/promotion/more_game_util.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_account.h"

namespace playtest {

namespace {

// Has to stand above the tours: constants of one file are built from top to bottom, and each tour
// reads this one while it is built.
const TestGame::Options kPlayer{.page = "Main", .prepare = TestIsland::wonUpTo(6)};

// The cast is unchecked, so the host must have been given a scripted stage.
backstage::ScriptedStage& stageOf(TestGame& game) {
    return static_cast<backstage::ScriptedStage&>(game.host().stage());
}

const Tour signIn("account", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestAccount player(game);
    const auto look = [&](const char* popup, const char* picture) {
        player.waitFor(popup);
        game.advance(1);
        snap(picture);
    };
    player.openSettings();
    game.tap("frame/account");
    look("PopupFacebookConnect", "account-sign-in");
    stageOf(game).saysYes = false;
    // The answer takes 1 second, so the picture after 0.5 still shows the sign-in under way. The
    // refusal then brings up the notice.
    stageOf(game).delay = 1;
    game.tap("frame/login");
    game.advance(0.5);
    snap("account-signing-in");
    look("PopupFacebookNotice02", "account-notice");
    game.tap("frame/continue");
    game.advance(1);
    stageOf(game).saysYes = true;
    game.tap("frame/login");
    look("StoreCongratulationGet", "account-reward");
    game.tap("frame/confirm");
    game.advance(3);
    // The same button as at the start, but the player is signed in by now, so it asks about
    // signing out.
    game.tap("frame/account");
    look("PopupFacebookYesOrNo", "account-sign-out");
});

const Tour twoSaves("account-two-saves", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestAccount player(game);
    TestCloud cloud;
    cloud.connecting()();
    // Each entry holds a name, a type and a value. This progress differs from that of the prepared
    // player, so signing in has to ask which save to keep.
    cloud.put("||||||ZRMaxUnlockLevelId######String######1051||||||GameCoinDiamond######Int######1340", 1'766'620'800);
    player.signIn();
    snap("account-choose-save");
    game.tap("frame/online/use");
    game.advance(1);
    snap("account-confirm-save");
});

const Tour damaged("account-damaged-save", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestCloud cloud;
    cloud.connecting()();
    // The reply is sealed properly and reports code 0; only the progress inside it is no list of
    // entries like those in the other tours.
    cloud.answer("/getprogress", {.body = TestCloud::sealed(R"({"code":0,"data":{"progress":"AAAA"}})")});
    TestAccount(game).signIn();
    snap("account-damaged-save");
});

const Tour newer("account-newer-save", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestCloud cloud;
    cloud.connecting()();
    cloud.put("||||||ZRMaxUnlockLevelId######String######99991", 1'766'620'800);
    TestAccount(game).signIn();
    snap("account-newer-save");
});

const Tour fullDisk("account-full-disk", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    // A folder that is not empty now has this name, so no file can be written or moved to it.
    engine::files::makeFolders(engine::folders().persistent + "/preferences.new/full");
    island.enterAgain();
    island.waitFor("PopupFacebookNotice02");
    game.advance(1);
    snap("account-full-disk");
});

const Tour banned("account-banned", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    game.host().services()->ban(game.host().playerId);
    TestAccount::storeLogin(0);
    game.advance(3);
    island.enterAgain();
    island.waitFor("BlockAccount");
    // The picture comes after a press on back, so it shows what that leaves on the screen.
    game.back();
    game.advance(1);
    snap("account-blocked");
});

const Tour moreGames("more-games", kPlayer, [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    const auto button = zr::MoreGameUtil::getInstance();
    game.until([&] { return button->IsShowMoreGame(); }, 2);
    button->ShowMiniGameMoreGame();
    game.advance(6.2);  // it rests between two shakes
    snap("more-games");
});

}

}
