/*
 * Drives the game to the popups around playing a level and takes named pictures of them. Tours are
 * constants at namespace scope, built from a name, start options and a function that steers the
 * game and calls snap. The begin tours open their popup through openBegin, while the others start
 * inside a level and reach popups by pausing, winning or letting the level run out. Within a tour
 * the steps share one running game, so boosts, gems and open popups carry over from one picture to
 * the next. State that a popup displays is therefore set before it opens.
 */
#include "game/activities/collection/collection2_activity.h"
#include "game/level/popups/popup_bill_win.h"
#include "game/level/popups/popup_lost_power.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/timer.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/test_features.h"

namespace playtest {

namespace {

using namespace PopupWindow;
using namespace test_offers;
using namespace zr;

// Claims the single level 5141 as its own, so in the begin tour it is the popup opened for 5141
// that shows the activity. The id is compared as text, and a tour that opens another level will
// not match.
struct LevelActivity : ActivityBase {
    bool isActivityLevelEx(const std::string& levelId) const override { return levelId == "5141"; }
};

// Supplies just the icon path and leaves the rest to Collection2Activity. firstPause fills in its
// progress fields by hand.
struct DishCollection : Collection2Activity {
    std::string getIconPath() const override { return "CommonCollection/UI/Foodrush"; }
};

auto levelConfig(int id) { return IslandMan::getInstance()->getLevelConfig(id); }

// Derives the level to start and the preparation that makes it reachable from one id, so the two
// cannot disagree: inLevel(5021) starts level "5021" after TestLevel::reach(5021).
TestGame::Options inLevel(int id) { return {.level = engine::toText(id), .prepare = TestLevel::reach(id)}; }

// Polls for the popup by class name with a limit of 15, then lets thenMore pass so that the
// picture is not taken on the popup's first frame. Since the name is all that is checked, a popup
// of the same class left open from before would end the wait at once.
void waitFor(TestGame& game, const char* popup, engine::Seconds thenMore = 1.2) {
    game.until([&] { return game.isOpen(popup); }, 15);
    game.advance(thenMore);
}

// Puts up the begin popup for a level without tapping the map. Open popups are closed first,
// because the begin tour calls this four times and the wait would otherwise be satisfied by the
// LevelBeginController of the previous call.
Ref<LevelBeginController> openBegin(TestGame& game, int id) {
    TestIsland(game).closePopups();
    // The popup is put up first and filled by the next statement. No game time is advanced in
    // between, so the two calls belong together.
    const auto popup = LevelBeginController::createAndPop(nullptr, false);
    popup->initWithLevelConfig(levelConfig(id), 0, levelConfig(id)->getMapDataConfig());
    waitFor(game, "LevelBeginController");
    return popup;
}

const Tour firstBegin("level-begin-first", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
    openBegin(game, 5011);
    snap("begin-first-level");
    game.tap("frame/boosts/instantCook");
    game.advance(1);
    snap("begin-locked-boost");
    game.advance(1);
    game.tap("frame/help");
    waitFor(game, "BoosterHelpWindow");
    snap("begin-boost-help");
});

const Tour begin("level-begin", {.page = "Main", .prepare = TestIsland::wonUpTo(15)},
                 [](TestGame& game, const Snap& snap) {
                     // Boosts are unlocked and stocked before the popup is opened. The picture
                     // then has counted boosts (3, 12 and 2) beside an unlimited one.
                     TestIsland::unlockBoosts();
                     setBoosts(BoostType::SUPER_COOK, 3);
                     setBoosts(BoostType::DOUBLE_PROFIT, 12);
                     setBoosts(BoostType::INSTANT_COOK, 2);
                     makeUnlimited(BoostType::AUTO_SERVE, 1800);
                     openBegin(game, 5152);
                     game.tap("frame/boosts/autoServe");
                     game.tap("frame/boosts/superCook");
                     game.advance(1.5);
                     snap("begin-boosts");

                     // The result of 5152 is stored before the popup for 5153, the next id, is
                     // opened.
                     storage().setLevelResultForMapUpgradeData("5", 5152, true);
                     openBegin(game, 5153);
                     snap("begin-hard");
                     game.tap("frame/target/LevelBeginTarget/frame/cards/rule");
                     game.advance(1);
                     snap("begin-rule-tip");
                     // Must come before openBegin for 5141, the one id LevelActivity answers for.
                     TestActivity<LevelActivity>::add(45);
                     openBegin(game, 5141);
                     snap("begin-activity");

                     // The assignment replaces the whole list, so 5033 is its only entry when the
                     // popup opens.
                     storage().reunlockLevelIds = {"5033"};
                     openBegin(game, 5033);
                     snap("begin-extra-job");
                     // Clears the begin popup away so that the tip floats over the island instead
                     // of over a window.
                     TestIsland(game).closePopups();
                     Util::addMoveTips(engine::format(GameUtil::GetLocalText("UI_unlocked_boosters_tips"), "", "8-1"),
                                       1, {});
                     game.advance(1);
                     snap("floating-tip");
                 });

// Shows both questions asked on leaving a level. The first is reached as a player would, by back
// and then exit; staying returns to the level, and the second is then built by hand on top of it.
const Tour firstPause("level-pause-first", inLevel(5021), [](TestGame& game, const Snap& snap) {
    TestLevel(game).waitForOrders();
    game.back();
    waitFor(game, "PopupPause");
    snap("pause-first-levels");
    game.tap("frame/exit");
    waitFor(game, "PopupLostPower");
    snap("quit-level");
    game.tap("frame/stay");
    game.advance(1);

    const auto collection = TestActivity<DishCollection>::add(ActivityId::COMMON_COLLECTION);
    // The progress fields are filled before the question is created and shown, so the collection
    // already counts as under way in this level, with 7 items collected.
    collection->_isProgressingInLevel = true;
    collection->collectionTargetBgIcon = "Collection-icon02";
    collection->itemCollectedOfThisLevel = 7;
    const auto question = PopupWindowFactory::Create<PopupLostPowerActivity>();
    // Set before Show, with the same level the tour is running, since this popup does not come
    // from the pause window that would normally lead to it.
    question->levelConfig = levelConfig(5021);
    question->Show();
    waitFor(game, "PopupLostPowerActivity");
    snap("quit-level-activity");
});

const Tour pause("level-pause", {.level = "5152", .prepare = TestLevel::reachWithBoosts(5152)},
                 [](TestGame& game, const Snap& snap) {
                     TestLevel(game).waitForOrders();
                     // Stock is set once the level is running but before back opens PopupPause,
                     // which holds the boost buttons tapped below.
                     setBoosts(BoostType::SUPER_COOK, 3);
                     setBoosts(BoostType::INSTANT_COOK, 1);
                     makeUnlimited(BoostType::COMBO_DELAY, 3600);
                     game.back();
                     waitFor(game, "PopupPause");
                     game.tap("frame/settings/music/button");
                     game.tap("frame/boosts/instantCook");
                     game.advance(1.5);
                     snap("pause");
                 });

// Takes two moments of one win sequence: 0.8 after win() returns, and 4.8 after it (0.8 + 4).
const Tour win("level-win", inLevel(5011), [](TestGame& game, const Snap& snap) {
    TestLevel(game).win();
    game.advance(0.8);
    snap("win-opening");
    game.advance(4);
    snap("win-key");
});

const Tour winVideo("level-win-video", inLevel(5012), [](TestGame& game, const Snap& snap) {
    TestLevel(game).waitForOrders();
    // The win popup is made by hand while the level is still unfinished, so the timer is paused
    // first to keep it from running on behind the popup.
    Timer::getInstance()->pause();
    // Has to precede the popup, whose first picture includes the video offer.
    makeVideosReady();
    const auto popup = PopupWindowFactory::Create<PopupBillWinActivity>();
    popup->InitWith(levelConfig(5012), {.comboScore = 35, .rewardCoins = 1240, .rewardDiamond = 2});
    // Set before Show. Closing the popup then leads back to the island, which the hand-made popup
    // has to be told to do.
    popup->CloseAction = [] { GameMan::getInstance()->switchToIslandScene(); };
    popup->Show();
    // Waits 1.9 instead of the usual 1.2 before the picture.
    waitFor(game, "PopupBillWinActivity", 1.9);
    snap("win-activity-combo-and-video");
    game.advance(2);
    TestAdverts adverts(game);
    game.tap("frame/buttons/double");
    adverts.watch();
    game.advance(1.6);
    snap("win-doubling");
});

// Lets the same level run out three times to get the free, video and gem offers in turn.
// waitForPlay separates the rounds, because the level must be in play again before letRunOut can
// end it once more.
const Tour moreTime("level-more-time", inLevel(5062), [](TestGame& game, const Snap& snap) {
    TestLevel level(game);
    level.letRunOut();
    game.advance(1);
    snap("offer-time-free");
    // The first offer comes with a lesson, which is followed for three steps to accept it.
    // moreCustomers and secondChance call finishOfferLessons instead and skip this.
    for (int step = 0; step < 3; ++step) {
        TestGuide::follow(game);
        game.advance(0.7);
    }
    level.waitForPlay();
    // Videos and gems are supplied only after the free offer is used, so the second round offers a
    // video; once that is taken, the third asks for gems, with 40 in hand.
    makeVideosReady();
    setGems(40);
    level.letRunOut();
    game.advance(1);
    snap("offer-time-video");
    game.tap("frame/accept");
    level.waitForPlay();
    level.letRunOut();
    game.advance(1);
    snap("offer-time-gems");
    game.tap("frame/close");
    // Recorded before waiting for PopupLevelLost, so that the upgrade step is already stored when
    // the lost popup is pictured. secondChance records it at the start.
    GuiderMan::getInstance()->saveStep(GuiderStep::UPGRADE_FOOD);
    waitFor(game, "PopupLevelLost");
    snap("lost-time");
    // Here the begin popup is reached through the retry button and not through openBegin, so the
    // game itself fills it.
    game.tap("frame/retry");
    waitFor(game, "LevelBeginController");
    snap("begin-retry");
});

// Gets two offers from one level. The first is accepted with a video ready and one ADD_CUSTOMER
// boost in stock; the second finds just 3 gems, against 40 in moreTime, and is declined to reach
// the lost popup.
const Tour moreCustomers("level-more-customers", inLevel(5061), [](TestGame& game, const Snap& snap) {
    TestLevel level(game);
    finishOfferLessons();
    makeVideosReady();
    setBoosts(BoostType::ADD_CUSTOMER, 1);
    setGems(3);
    level.letRunOut();
    game.advance(1);
    snap("offer-customers-video-and-boost");
    game.tap("frame/accept");
    level.waitForPlay();
    level.letRunOut();
    game.advance(1);
    snap("offer-customers-too-few-gems");
    game.tap("frame/close");
    waitFor(game, "PopupLevelLost");
    snap("lost-customers");
});

// Declines its single offer straight away, so the level is lost without a second round of play.
// Lessons are marked finished beforehand to keep the guide out of both pictures.
const Tour secondChance("level-second-chance", inLevel(5053), [](TestGame& game, const Snap& snap) {
    TestLevel level(game);
    finishOfferLessons();
    GuiderMan::getInstance()->saveStep(GuiderStep::UPGRADE_FOOD);
    setGems(40);
    level.letRunOut();
    game.advance(1);
    snap("offer-second-chance");
    game.tap("frame/close");
    waitFor(game, "PopupLevelLost");
    snap("lost-rule");
});

}

}
