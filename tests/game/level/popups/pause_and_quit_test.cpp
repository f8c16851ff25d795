#include "game/level/popups/popup_lost_power.h"
#include "game/level/popups/popup_pause.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using enum BoostType;

namespace {

int owned(BoostType type) { return BoostsMan::getInstance()->getBoostCount(type); }

struct RunningLevel : TestGame {
    TestLevel level{*this};
    Ref<PopupPause> popup;

    explicit RunningLevel(int id = 5152)
        : TestGame({.level = engine::toText(id), .prepare = TestLevel::reachWithBoosts(id)}) {}
    void pause() {
        back();
        until([] { return isOpen("PopupPause"); }, 1);
        popup = engine::findFirst<PopupPause>();
        advance(0.4);
    }
    void choose(BoostType type) { engine().tap(popup->findBoostButton(type)->object()); }
    void askToQuit() {
        tap("frame/exit");
        until([] { return isOpen("PopupLostPower"); }, 1);
    }
    void expectPlay() {
        level.waitForPlay();
        advance(1);
        EXPECT_TRUE(isIdle() && TestLevel::isPlaying());
        EXPECT_FALSE(PopupWindow::PopupWindowBase::getTopWindow());
    }
};

}

TEST(PopupPause, EveryWayBackRunsTheClockAndSpendsAChosenBoostOnce) {
    using Way = void (*)(RunningLevel&);
    const std::pair<const char*, Way> ways[] = {
        {"continue", [](auto& game) { game.tap("frame/continue"); }},
        {"the cross", [](auto& game) { game.tap("frame/close"); }},
        {"back key", [](auto& game) { game.back(); }},
        {"continue, then every other button",
         [](auto& game) {
             const auto buttons = {game.popup->CloseBut, game.popup->CloseButton, game.popup->ExitButton};
             for (const ObjectRef& button : buttons) engine::click(button);
         }},
        {"focus lost and regained first",
         [](auto& game) {
             game.engine().app().setFocus(false);
             game.advance(1);
             game.engine().app().setFocus(true);
             game.advance(1);
             game.tap("frame/continue");
         }},
        {"quit, then stay twice",
         [](auto& game) {
             game.askToQuit();
             const auto question = engine::findFirst<PopupLostPower>();
             game.tap("frame/stay");
             engine::click(question->CloseBut);
             engine::click(question->YesButton);
         }},
        {"quit, then back key", [](auto& game) {
             game.askToQuit();
             game.back();
         }}};
    for (const auto& [name, goOn] : ways) {
        SCOPED_TRACE(name);
        RunningLevel game;
        test_offers::setBoosts(SUPER_COOK, 3);
        game.pause();
        ASSERT_FALSE(TestLevel::isPlaying());
        game.choose(SUPER_COOK);
        goOn(game);
        game.expectPlay();
        EXPECT_EQ(owned(SUPER_COOK), 2);
        EXPECT_EQ(game.page(), "P001_Chef");
    }
}

TEST(PopupPause, ABoostInUseCanNeitherBeDroppedNorPaidAgain) {
    RunningLevel game;
    test_offers::setBoosts(INSTANT_COOK, 3);
    for (int pauses = 0; pauses < 3; ++pauses) {
        game.pause();
        game.choose(INSTANT_COOK);
        game.back();
        game.expectPlay();
        EXPECT_TRUE(BoostsMan::getInstance()->isBoostInUse(INSTANT_COOK));
        EXPECT_EQ(owned(INSTANT_COOK), 2);
    }
}

TEST(PopupPause, HammeringTheBackKeyNeverLeavesTheClockStopped) {
    RunningLevel game;
    for (const int framesBetween : {0, 3, 7, 11, 17}) {
        SCOPED_TRACE(framesBetween);
        for (int presses = 0; presses < 9; ++presses) {
            game.back();
            game.engine().steps(framesBetween);
        }
        game.advance(1);
        if (game.isOpen("PopupPause")) game.tap("frame/continue");
        game.expectPlay();
    }
}

TEST(PopupPause, SwitchesSoundMusicAndLaterTheThrowMode) {
    {
        RunningLevel early(5021);
        early.pause();
        EXPECT_FALSE(early.popup->DropObj->isActive());
    }
    RunningLevel game;
    game.pause();
    for (const auto& [button, preference] :
         {std::pair(game.popup->SoundBut, "isMuteOtherOn"), std::pair(game.popup->BGMBut, "isMuteBGMOn")})
        for (const int on : {0, 1}) {
            game.engine().tap(button);
            EXPECT_EQ(PlayerPrefsEx::GetInt(preference, 1), on);
        }
    const auto picture = game.popup->DeleteText->get<engine::Image>();
    const auto twoTaps = picture->sprite();
    game.engine().tap(game.popup->DeleteButton);
    game.until([&] { return game.isOpen("PopupDropMode"); }, 1);
    game.tap("frame/triple");
    game.tap("frame/close");
    game.advance(1);
    EXPECT_EQ(GameDataManager::GetDropMode(), 3);
    EXPECT_NE(picture->sprite(), twoTaps);
    EXPECT_FALSE(TestLevel::isPlaying());
    game.back();
    game.expectPlay();
}

TEST(PopupLostPower, AfterYesNothingResumesTheLevelOrSpendsABoost) {
    RunningLevel game;
    test_offers::setBoosts(SUPER_COOK, 3);
    PlayerPrefsEx::SetInt("MarathonActivityForceQuit", 1);
    game.pause();
    game.choose(SUPER_COOK);
    game.askToQuit();
    const auto question = engine::findFirst<PopupLostPower>();
    game.tap("frame/leave");
    game.back();
    engine::click(question->CloseBut);
    engine::click(question->YesButton);
    EXPECT_FALSE(TestLevel::isPlaying());
    EXPECT_EQ(GameWorld::getInstance()->enterMainSceneReason, EnterMainSceneReason::pause);
    EXPECT_EQ(GameWorld::getInstance()->pauseExitCount, 1);
    EXPECT_EQ(PlayerPrefsEx::GetInt("MarathonActivityForceQuit"), 0);

    game.until([&] { return game.page() == "Main"; }, 15);
    game.expectIdle();
    EXPECT_EQ(owned(SUPER_COOK), 3);
    EXPECT_FALSE(BoostsMan::getInstance()->isBoostInUse(SUPER_COOK));
}
