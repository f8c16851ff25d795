// What every page does, whatever it shows.
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/scene/template.h"
#include "game/foundation/input/input_manager.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"
#include "game/shell/page_failure.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/island/test_island.h"
#include "tests/support/test_game.h"

using namespace zr;

namespace {

// Checks what holds for pages in general: switching, the back key, focus, daily counters, failing
// saves and the full reload. A test asks for a switch with GotoScene, steps the game so that the
// switch is under way, and then waits for the new page. An engine::Ref that is held across a
// switch turns false when its object is gone, which is how old pages and managers are shown to
// have left. Events sent with dispatch change what the running page reacts to, so their order
// around a key press matters.
int pages() { return int(engine::findAll<PBase>(true).size()); }

TEST(Pages, TheOldOneIsGoneBeforeTheNewOneWakes) {
    TestGame game("Main");
    const engine::Ref<PBase> map = engine::findFirst<PBase>();
    LoadingScene::GotoScene("P001_Chef");
    LoadingScene::GotoScene("Main");  // dropped: one switch at a time
    EXPECT_FALSE(TestGame::isIdle()) << "a tap must not reach the page that is left";
    double time = 0;
    // Time is counted in steps of 1/60 second, so the bounds below mean about 120 to 150 steps;
    // the 10 ends the loop if the switch does not. No page at all is allowed on the way, two at
    // once are not.
    for (; *LoadingScene::IsLoading && time < 10; time += 1.0 / 60) {
        EXPECT_LE(pages(), 1);
        game.step();
    }
    EXPECT_FALSE(map);
    EXPECT_EQ(game.page(), "P001_Chef");
    EXPECT_GE(time, 2) << "the tip can be read";
    EXPECT_LT(time, 2.5);
    game.expectIdle();
    EXPECT_FALSE(engine::find("Loading"));
}

/// Damaged content, as a player has it whose disk is full or failing.
TEST(Pages, EndTheGameWithAMessageWhenTheyCannotBeBuilt) {
    struct Damage {
        const char *page, *path, *text, *message;
    };
    // An IslandItem without a rect is reported by the UiRect it lacks; an empty template by its
    // own name or by the component that was expected in it.
    const Damage damages[] = {
        {"Main", "Prefabs/MainScene/1_Island_UI", R"({"components":[{"type":"IslandItem"}]})", "UiRect"},
        {"Main", "Prefabs/MainScene/1_Island_UI", "{}", "1_Island_UI is missing or damaged"},
        {"P001_Chef", "Prefabs/CookingTopbar.prefab", "{}", "CookingTaskController"}};
    for (const Damage& damage : damages) {
        TestGame game(
            {.page = damage.page,
             .prepare =
                 [&] { engine::resources().add(damage.path, std::make_unique<engine::Template>(damage.text, false)); },
             .launched = false});
        // No page will come, so the wait is for the quit; the failure text is read after it.
        game.until([&] { return game.engine().app().hasQuit(); }, 20);
        EXPECT_NE(pageFailure().find(damage.message), std::string::npos) << damage.path << ": " << pageFailure();
    }
}

TEST(Pages, BackKeyDoesWhatThePageSays) {
    TestGame game("Main");
    const char* question = "PopupCommonYesOrNo";
    // While guide 3 is current the back key does nothing; -1 ends that state. The half second
    // gives a question time to appear, so that its absence means something.
    GuiderMan::getInstance()->CurrentGuid(3);
    game.back();
    game.advance(0.5);
    EXPECT_FALSE(game.isOpen(question));
    GuiderMan::getInstance()->CurrentGuid(-1);
    InputManager::SetTouchEnable(false);  // the map still shows what a level has brought
    game.back();
    game.advance(0.5);
    EXPECT_FALSE(game.isOpen(question));
    InputManager::SetTouchEnable(true);
    game.back();
    // The second press falls while the question is opening and must not close it.
    game.back();  // it still opens
    game.until([&] { return game.isOpen(question); }, 1);
    game.back();
    game.advance(1);
    EXPECT_FALSE(game.isOpen(question));
    game.expectIdle();

    LoadingScene::GotoScene("P001_Chef");
    game.step();
    game.waitForPage();
    int asked = 0;
    subscribe({on<AFTER_TRIGGER_BACK_EVENT>([&] { ++asked; })});
    // On this page the key raises AFTER_TRIGGER_BACK_EVENT in place of the question, and even that
    // is held back after a false until a true follows.
    dispatch<BACKGAME_ENBALE_EVENT>(false);  // as a level does until it runs
    game.back();
    EXPECT_EQ(asked, 0);
    dispatch<BACKGAME_ENBALE_EVENT>(true);
    game.back();
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(game.isOpen(question));
}

TEST(Pages, FreeRewardsComeBackAtMidnightUtc) {
    TestGame game("Main");
    const char* counters[] = {"PopupFreeDiamond", "PopupFreeCoin", "PopupPowerWatchAdTimes",
                              "PopupBillWinDoubleCoinTimes"};
    for (const char* counter : counters) engine::preferences().setInt(counter, 3);
    const auto sum = [&] {
        int all = 0;
        for (const char* counter : counters) all += engine::preferences().getInt(counter);
        return all;
    };
    // Midnight is 1'767'312'000'000, a multiple of 86'400'000. This start lies 62 seconds before
    // it and keeps 4 * 3 = 12; the next one lies a second after it and finds the counters at 0.
    engine::clock().utcMilliseconds = 1'767'311'998'000 - 60'000;  // a minute before midnight
    game.restart();
    EXPECT_EQ(sum(), 12);
    engine::clock().utcMilliseconds = 1'767'312'001'000;
    game.restart();
    EXPECT_EQ(sum(), 0);
    engine::preferences().setInt(counters[0], 1);
    game.restart([] { engine::preferences().setText("FreeCoinAndDiamondCreatTime", "yesterday"); });
    EXPECT_EQ(game.page(), "Main") << "a damaged stamp is no reason to stop";
}

TEST(Pages, TellOnceThatFocusWasLost) {
    TestGame game("Main");
    std::vector<bool> heard;
    const auto lookAway = [&] {
        for (const bool focus : {false, true}) {
            game.engine().app().setFocus(focus);
            game.step();
        }
    };
    subscribe({on<EVENT_HIDE>([&](bool shown) { heard.push_back(shown); })});
    lookAway();
    EXPECT_EQ(heard, (std::vector{false, true}));
    // The event that blocks the back key also silences EVENT_HIDE: the count stays at the 2 from
    // before.
    dispatch<BACKGAME_ENBALE_EVENT>(false);  // as a level does until it runs
    lookAway();
    EXPECT_EQ(heard.size(), 2u);
}

TEST(Pages, TellOnceThatTheGameCannotBeSaved) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(2)});
    TestIsland island(game);
    const auto isTold = [&] {
        island.enterAgain();
        game.advance(2);
        return TestGame::isOpen("PopupFacebookNotice02");
    };
    EXPECT_FALSE(isTold());
    const std::string file = engine::folders().persistent + "/preferences.new";  // where each save is written first
    // A folder now sits where the file would be written, so it cannot be opened for writing; the
    // folder inside keeps it from being removed as an empty one.
    engine::files::makeFolders(file + "/full");
    EXPECT_TRUE(isTold());
    game.back();
    game.advance(1);
    // Saving is still blocked, but the notice has been shown once and must not come again.
    EXPECT_FALSE(isTold());
    engine::files::removeFolder(file);
    engine::preferences().setInt("later", 1);
    island.enterAgain();
    // The value is read after the kill, so it must have been written by then: the failures before
    // have not ended the saving.
    game.kill();
    EXPECT_EQ(engine::preferences().getInt("later"), 1) << "it has gone on trying";
}

TEST(FullReload, TakesTheNewLanguageAndKeepsTheSave) {
    TestGame game("Main");
    GameDataManager::addDiamondActual(7);
    const int gems = GameDataManager::GetCoinNumberActual(CoinType::Diamond);
    const engine::Ref<StorageMan> saved = StorageMan::getInstance();
    engine::preferences().setText("UserSelectedLanguage", "German");
    MiddleLoadingScene::GotoScene(2, false);
    game.step();
    game.waitForPage();
    EXPECT_EQ(game.page(), "Main");
    EXPECT_EQ(GameUtil::GetLocalText("UI_loading_tip"), "Tipp: ");
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Diamond), gems);
    // With false as the second argument the managers live on: the same StorageMan and the same
    // diamonds, while the texts are now German.
    EXPECT_EQ(StorageMan::getInstance(), saved);
    EXPECT_FALSE(engine::find("MiddleLaunch"));
}

TEST(FullReload, WithClearingEndsOnAPageWithFreshManagers) {
    TestGame game("Main");
    const engine::Ref<StorageMan> saved = StorageMan::getInstance();
    const engine::Ref<EventDispatcher> bus = EventDispatcher::getInstance();
    AdCountSave adverts = saved->GetAdCountData();
    adverts.interstitialVideoRealPlayCount = 5;
    // This goes to the storage alone, so adSave can show 5 at the end just because the fresh
    // AdUtil takes it from the save.
    saved->SaveAdCountData(adverts);  // as if it were downloaded: the advert front does not know it yet
    // Marks the place in the log, so that the tips counted below belong to this reload.
    const size_t before = game.engine().log().size();
    MiddleLoadingScene::GotoScene(2, true);
    game.step();
    game.waitForPage(20);
    const auto later = game.engine().log() | std::views::drop(before);
    EXPECT_GE(std::ranges::count_if(later, [](auto& line) { return line.text.find("tipcontent") != line.text.npos; }),
              2)
        << "the tips take turns";
    EXPECT_EQ(game.page(), "P001_Chef") << "the first level was never passed";
    EXPECT_FALSE(saved || bus);
    EXPECT_TRUE(StorageMan::getInstance() && EventDispatcher::getInstance());
    EXPECT_EQ(AdUtil::getInstance()->adSave.interstitialVideoRealPlayCount, 5);
    LoadingScene::GotoScene("Main");
    game.step();
    game.waitForPage();
    EXPECT_EQ(game.page(), "Main") << "and the game goes on";
}

}
