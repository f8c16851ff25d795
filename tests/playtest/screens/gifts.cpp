/*
 * Pictures the popups that give something to the player: achievements, login bonus, energy, free
 * coins and the bag. The tours start on the island with a number of slots won, set the relevant
 * state through TestGifts, the offers and the videos, and only then open the popup. Between two
 * states the popup is closed and a second passes, so that the next opening shows the new values.
 * The videos on offer are set by place, which decides whether a popup has one to show.
 */
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/backpack/popup_backpack.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/state/game_world.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/test_features.h"

namespace playtest {

namespace {

using namespace zr;

TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }

const Tour achievements("achievements", after(13), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestGifts gifts(game);
    gifts.openAchievements();
    snap("achievements-empty");
    const auto list = engine::findFirst<engine::RecyclingList>();
    // Scrolls on four rows at a time, starting at index 3, while the names count from one. A list
    // of ten rows gives "from-row-4" and "from-row-8", and one of three rows or fewer gives no
    // picture.
    for (int row = 3; row < int(list->data().size()); row += 4) {
        list->scrollTo(row);
        game.advance(0.6);
        snap(engine::concat("achievements-from-row-", row + 1));
    }
    game.back();
    game.advance(1);

    gifts.setStar(1, 0, 2);
    gifts.setStar(2, 2, 14);
    gifts.setStar(5, 1, 240);
    // Real progress is added on top of the stars set above, so that an achievement is reached and
    // its notice is due.
    AchievementMan::getInstance()->addAchievementProgress(EAchievementType::SERVE_CUSTOMER, {}, {}, 12);
    island.enterAgain();
    // Looks once a second, for at most 20 seconds, and closes whatever popup is on top, since
    // other popups may come up on entering the island before the notice does.
    for (int seconds = 0; seconds < 20 && !game.isOpen("AchievementNotice"); ++seconds) {
        game.advance(1);
        if (PopupWindow::PopupWindowBase::getTopWindow()) game.back();
    }
    game.advance(1.2);
    snap("achievement-toast");
    island.closePopups();

    gifts.openAchievements();
    game.advance(1);
    snap("achievements-guide");
    game.engine().tap(gifts.rows().front()->getBtn);
    // Short enough to catch the reward while it is being claimed.
    game.advance(0.45);
    snap("achievements-claiming");
    game.advance(2);
    game.back();
    game.advance(1);

    for (const auto& [id, achievement] : AchievementMan::getInstance()->cfg.achievements)
        gifts.setStar(achievement.id, 3, 0);
    // Must follow the loop, which has just set this achievement to three stars as well. It leaves
    // one that is unfinished among the finished ones.
    gifts.setStar(3, 2, 100);
    gifts.openAchievements();
    game.advance(1);
    snap("achievements-finished");
});

const Tour calendar("login-bonus", after(13), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestGifts gifts(game);
    gifts.setLoginDay(1);
    gifts.openCalendar();
    snap("login-bonus-first-day");
    game.back();
    game.advance(1);

    gifts.setLoginDay(5);
    // The video is put on offer before the calendar opens, so that the choice to double the bonus
    // is in the picture.
    offerVideos({RewardAdPlace::DAILY_BONUS});
    gifts.openCalendar();
    game.advance(0.5);
    snap("login-bonus-double");
    game.back();
    game.advance(1);

    gifts.setLoginDay(7);
    gifts.openCalendar();
    game.tap("frame/claim");
    game.advance(0.6);
    snap("login-bonus-claiming");
    game.advance(4);
    snap("login-bonus-finished");
});

const Tour energy("energy", after(13), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestGifts gifts(game);
    // The bare case: no energy, four gems and no videos. The second half then fills in gems,
    // videos and offer chains.
    gifts.setEnergy(0);
    test_offers::setGems(4);
    offerVideos({});
    gifts.openEnergy();
    snap("energy-empty");
    game.back();
    game.advance(1);

    gifts.setEnergy(2);
    test_offers::setGems(48);
    // Two places are needed, one for the energy popup and one for the free gems that come up when
    // it is closed.
    offerVideos({RewardAdPlace::ADS_POWER, RewardAdPlace::LEAVE_SHOP});
    test_offers::restartOfferChains();
    gifts.openEnergy();
    game.advance(0.5);
    snap("energy-offers");
    game.back();
    island.waitFor("PopupDiamond");
    snap("free-gems");
    game.back();
    game.advance(1);

    gifts.openEnergy();
    game.tap("frame/energy/gems/refill");
    island.waitFor("PopupGetPower");
    game.advance(2);
    snap("energy-refilled");
});

const Tour freeCoins("free-coins", after(7), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestAdverts adverts(game);
    offerVideos({RewardAdPlace::LEAVE_UPGRADE_REWARD});
    // The flag and the video have to be in place before CheckAddCoinPop is called, which then
    // brings up the popup.
    GameWorld::getInstance()->backPopCoin = true;
    island.island().CheckAddCoinPop({});
    island.waitFor("PopupDiamond");
    snap("free-coins");
    game.tap("frame/watch");
    adverts.watch();
    island.waitFor("PopupGetPower");
    game.advance(0.6);
    snap("free-coins-paid");
});

const Tour bag("bag", after(7), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestGifts gifts(game);
    gifts.openBag();
    snap("bag-empty");
    game.back();
    game.advance(1);

    // Gives mixed counts from 1 to 12 that are the same in each run. Type 1 gets 7 % 12 + 1 = 8,
    // and type 5 gets 35 % 12 + 1 = 12.
    gifts.fillBag([](BoostType type) { return int(type) * 7 % 12 + 1; });
    gifts.openBag();
    snap("bag-full");
    game.engine().tap(engine::findFirst<PropsItem>()->object());
    island.waitFor("BoostStoreTipController");
    snap("bag-boost-tip");
});

}

}
