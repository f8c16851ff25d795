// Popups as players meet them: on the main page, by taps and by the back key.
#include "engine/app/app.h"
#include "engine/data/preferences.h"
#include "engine/draw/particles.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/input_manager.h"
#include "game/shell/loading_scene.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/storage_man.h"
#include "game/ui/dialogs/account_popups.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/dialogs/network_tip.h"
#include "game/ui/dialogs/rate_us_popups.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/ui/dialogs/settings_popups.h"
#include "game/ui/dialogs/three_star_tip.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/test_game.h"

using namespace zr;
using namespace PopupWindow;
using engine::Ref;
using State = PopupWindowBase::WindowState;

namespace {

Ref<PopupWindowBase> create(const char* popup) {
    return engine::as<PopupWindowBase>(PopupWindowFactory::Create(*engine::registry().find(popup)->info));
}
bool hears(const Ref<PopupWindowBase>& popup) { return popup->get<engine::CanvasGroup>()->interactable; }
int order(const Ref<PopupWindowBase>& popup) { return popup->get<engine::Canvas>()->sortingOrder(); }

TEST(PopupWindowBase, LieAboveEachOtherAndWakeTheOneBelow) {
    TestGame game("Main");
    EXPECT_FALSE(PopupWindowFactory::Create<engine::Canvas>()) << "no popup class";
    const auto below = create("PopupBackpack"), above = create("PopupDiamond");
    int closed = 0;
    below->Show();
    game.advance(0.1);
    below->Hide(0);  // ignored: it still opens
    game.until([&] { return hears(below); }, 1);
    EXPECT_EQ(order(below), 50);

    above->OnClose.add([&] { ++closed; });
    above->Show();
    EXPECT_EQ(order(above), 100);
    EXPECT_EQ(PopupWindowBase::getTopWindow(), above);
    game.advance(0.5);
    EXPECT_FALSE(hears(below));
    EXPECT_EQ(PopupWindowBase::windowCurrencyStates->size(), 2u);
    game.back();
    game.back();
    game.until([&] { return !above; }, 0.5);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(hears(below));
    EXPECT_EQ(PopupWindowBase::windowCurrencyStates->size(), 1u);

    const auto next = create("PopupPower");
    next->OnClose.add([&] { ++closed; });
    next->Show("", false);
    EXPECT_EQ(order(next), 100) << "the place is free again";
    game.advance(0.25);
    EXPECT_EQ(next->GetState(), State::ShowComplete);

    LoadingScene::GotoScene("P001_Chef");
    game.step();
    game.waitForPage();
    EXPECT_FALSE(below || next);
    EXPECT_EQ(closed, 1) << "nobody waits on the page that is gone";
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
    EXPECT_EQ(*PopupWindowBase::openedWindowNums, 0);
    EXPECT_TRUE(PopupWindowBase::windowCurrencyStates->empty());
}

float hudHeight() { return (*CommonUI::Instance)->Screen_TopLeft->rect()->anchoredPosition().y; }

TEST(PopupWindowBase, IgnoreTheBackKeyWhileTheyClose) {
    TestGame game("Main");
    create("PopupBackpack")->Show();
    game.advance(0.5);
    game.back();
    game.advance(0.05);
    game.back();
    game.advance(1);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);

    engine::input().key(engine::Key::Menu);
    game.advance(0.5);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0) << "the menu key counts when it comes up";
    engine::input().releaseKey(engine::Key::Menu);
    game.until([&] { return game.isOpen("PopupCommonYesOrNo"); }, 1);
}

TEST(PopupWindowBase, DestroyedWithoutAHideDoNotHoldTheBackKeyOrTheHud) {
    TestGame game("Main");
    const auto popup = create("PopupBackpack");
    popup->Show();
    game.advance(0.5);
    engine::destroy(popup->object());
    game.advance(0.5);
    EXPECT_NEAR(hudHeight(), 0, 0.01f);
    game.back();
    game.until([&] { return game.isOpen("PopupCommonYesOrNo"); }, 1);
}

TEST(PopupWindowBase, TheBackKeyAsksBeforeTheGameEnds) {
    TestGame game("Main");
    const char* question = "PopupCommonYesOrNo";
    for (const bool leaves : {false, true}) {
        game.back();
        game.until([&] { return game.isOpen(question); }, 1);
        EXPECT_FALSE(PopupCommonYesOrNo::create()) << "there is one already";
        if (!leaves) game.tap("frame/continue");
        game.tap("frame/exit");  // too late after the other answer
        EXPECT_EQ(engine::isQuitting(), leaves);
        if (!engine::isQuitting()) game.until([&] { return !engine::find(question); }, 1);
    }
}

struct Exclusive : PopupWindowBase {
    static PopupWindowFactory::TypeList mutuallyExclusiveList() { return {&engine::typeInfo<PopupGameSetting>()}; }
};

TEST(PopupWindowBase, StayAwayFromThoseTheyExclude) {
    TestGame game("Main");
    const std::string rule = "mutuallyExclusiveList", path = "Prefabs/PopupWindows/PopupDropMode";
    Ref<Exclusive> made;
    const auto settings = PopupWindowFactory::Create<PopupGameSetting>();
    EXPECT_FALSE(PopupWindowFactory::Create<PopupGameSetting>(false)) << "one at a time";
    settings->Show();
    EXPECT_FALSE(PopupWindowFactory::Create<PopupGameSetting>(false));
    EXPECT_FALSE(PopupWindowFactory::TryCreate(rule, made, path));
    game.advance(0.5);
    settings->Hide(0);
    game.advance(0.5);
    EXPECT_TRUE(PopupWindowFactory::TryCreate(rule, made, path));
}

TEST(PopupWindowBase, LayAnEffectBetweenBackgroundAndContent) {
    TestGame game("Main");
    const auto object = engine::create("popup", engine::find("PopupUI"));
    const auto parts = [&](const char* name) { return engine::create(name, object); };
    const auto frame = parts("frame"), back = parts("back");
    parts("mask");
    const auto popup = object->add<PopupWidnowWithBgParticle>();
    popup->bg = back;
    popup->Show();
    popup->SetBgParticle("Particles/Partical_Prefab/Common/new_show");
    EXPECT_EQ(back->get<engine::Canvas>()->sortingOrder(), 55);
    EXPECT_EQ(object->getInChildren<engine::ParticleSystem>()->sortingOrder(), 58);
    EXPECT_EQ(frame->get<engine::Canvas>()->sortingOrder(), 60);
}

TEST(PopupWindowBase, WelcomeThePlayerWithRewardsInRows) {
    TestGame game("Main");
    constexpr int kGems = 101, kUnlimited = 802;
    struct {
        std::vector<Reward> rewards;
        std::vector<std::string> above, below;
    } rows[] = {{{{kUnlimited, 7200}, {kGems, 0}, {kGems, 3}, {kGems, 4}}, {"2h", "", "X3", "X4"}, {}},
                {{{kGems, 1}, {kGems, 2}, {kGems, 3}, {kGems, 4}, {kGems, 5}}, {"X1", "X2", "X3"}, {"X4", "X5"}}};
    for (const auto& row : rows) {
        const auto popup = PopupWindowFactory::Create<PopupWelcomeBack>();
        popup->Init(row.rewards, {}, 0);
        const auto numbers = [](const Ref<engine::Object>& cells) {
            std::vector<std::string> shown;
            for (const auto& cell : cells->children()) {
                const auto number = cell->findDeep("num");
                shown.push_back(number->isActive() ? number->get<engine::Text>()->text() : "");
                EXPECT_EQ(cell->findDeep("infinite")->isActive(), shown.back() == "2h");
            }
            return shown;
        };
        EXPECT_EQ(numbers(popup->_upContent), row.above);
        EXPECT_EQ(numbers(popup->_downContent), row.below);
        engine::destroyNow(popup->object());
    }
}

TEST(PopupWindowBase, HaveATemplateEach) {
    TestGame game("Main");
    for (const auto& row : PopupWindowFactory::Register()) {
        const std::string name(row.popup);
        const auto popup = create(name.c_str());
        ASSERT_TRUE(popup) << name;
        EXPECT_EQ(popup->Name(), name);
        EXPECT_FALSE(popup->object()->isActive()) << name;
        popup->Show();
        game.advance(0.1);
        engine::destroyNow(popup->object());
    }
}

TEST(PopupWindowBase, CoverThoseThatLieInFrontOfTheUsualLayer) {
    TestGame game("Main");
    const auto lower = create("PopupFacebookConnect"), upper = create("StoreCongratulationGet");
    lower->Show("PopupUI5");
    upper->Show();
    game.advance(1);
    EXPECT_GT(upper->get<engine::Canvas>()->sorting(), lower->get<engine::Canvas>()->sorting());
    upper->Hide();
    game.until([&] { return !upper; }, 1);
    EXPECT_EQ(lower->get<engine::Canvas>()->sortingLayer(), "PopupUI5");
}

TEST(PopupWindowBase, KeepTheirPartsBelowWhatOpensAboveThem) {
    for (const char* name : {"StoreCongratulationGet", "CongratulationGet", "PopupWelcomeBack"}) {
        TestGame game("Main");
        const auto lower = create(name), upper = create("LevelBeginController");
        lower->Show();
        upper->Show();
        game.advance(2);
        for (const auto& canvas : lower->object()->getAllInChildren<engine::Canvas>(true))
            EXPECT_LT(canvas->sortingOrder(), upper->getLocalZOrder()) << name << " " << canvas->name();
    }
}

struct HalfBuilt : PopupWindowBase {
    void OnBeginShow() override { throw std::runtime_error("half built"); }
    void update() override { ADD_FAILURE() << "what it needs may be missing"; }
};

/// Damaged content, as a player has it whose disk is full or failing.
TEST(PopupWindowBase, CloseAgainWhenTheyCannotOpen) {
    TestGame game("Main");
    game.engine().expectException("is empty or whose target is gone");
    game.engine().expectException("vector::_M_range_check");
    const std::pair<const char*, const char*> damages[] = {
        {"TurnTableUIView", R"("components": [{"type": "TurnTableUIView"}])"},
        {"StoreMainPopupView", R"("components": [{"type": "StoreMainPopupView"}])"},
        {"MarathonExitConfirmController", R"("components": [{"type": "MarathonExitConfirmController"}])"},
        {"DailyBonusController", R"("use": "Prefabs/PopupWindows/DailyBonus/PopupDailyBonus",
                                    "set": {"": {"DailyBonusController.dayItemsPos": []}})"}};
    for (const auto& [name, text] : damages) {
        const std::string whole = engine::concat(R"({"name": "damaged", )", text, "}");
        engine::resources().add("Damaged", std::make_unique<engine::Template>(whole, false));
        int closed = 0;
        const auto popup =
            engine::as<PopupWindowBase>(PopupWindowFactory::Create(*engine::registry().find(name)->info, "Damaged"));
        popup->OnClose.add([&] { ++closed; });
        popup->Show();
        game.until([&] { return !popup; }, 3);
        EXPECT_EQ(closed, 1) << name;
        EXPECT_EQ(*PopupWindowBase::openedWindowNums, 0) << name;
    }

    game.engine().expectException("half built");
    const auto halfBuilt = engine::create("popup", engine::find("PopupUI"))->add<HalfBuilt>();
    InputManager::SetTouchEnable(false);  // as whoever opens one may do until it stands
    halfBuilt->Show();
    game.until([&] { return !halfBuilt; }, 1);
    game.expectIdle();

    const auto tasks = create("NewTaskController");
    tasks->Show();
    game.until([&] { return tasks->GetState() == State::ShowComplete; }, 1);
    engine::destroy(tasks->object()->find("frame/time"));  // it is written in every frame
    tasks->Hide();
    game.until([&] { return !tasks; }, 1);
}

/// What the player's choices cause, as words in their order.
class PopupChoices : public testing::Test {
protected:
    PopupChoices() {
        subscribe({on<ISLAND_CHECK_NEXT>([this] { tell("next"); }), on<FIND_SIBLING_REOPEN>([this] { tell("find"); })});
        calls_ = game.host().calls().size();
    }
    std::function<void()> says(const char* word) {
        return [this, word] { tell(word); };
    }
    void tell(const std::string& word) { heard_ += (heard_.empty() ? "" : " ") + word; }
    std::string takeHeard() {
        const auto& calls = game.host().calls();
        for (; calls_ < calls.size(); ++calls_) switch (calls[calls_].action()) {
                case 1: tell("page"); break;
                case 2: tell("mail"); break;
                case 7: tell("message"); break;
                case 124: tell("rate"); break;
                default: break;
            }
        return std::exchange(heard_, {});
    }

    TestGame game{"Main"};

private:
    std::string heard_;
    size_t calls_ = 0;
};

TEST_F(PopupChoices, CauseWhatTheySayOnce) {
    auto show = [](auto popup) {
        popup->Show();
        return Ref<PopupWindowBase>(popup);
    };
    using Open = std::function<Ref<PopupWindowBase>()>;
    const Open connect = [&] {
        const auto popup = PopupWindowFactory::Create<PopupFacebookConnect>();
        popup->LoginCallback = says("login");
        popup->CloseAction = says("closed");
        return show(popup);
    };
    const Open load = [&] {
        const auto popup = PopupWindowFactory::Create<PopupFacebookLoad>();
        popup->SureAction = [this, popup](bool local, bool) {
            tell(local ? "local" : "online");
            popup->Hide(0, /*isHideMask=*/false, /*isPlaySound=*/false);
        };
        return show(popup);
    };
    const Open replace = [&] {
        const auto popup = PopupWindowFactory::Create<PopupFacebookNotice01>();
        popup->YesAction = says("replace");
        return show(popup);
    };
    const Open logout = [&] {
        const auto popup = PopupWindowFactory::Create<PopupFacebookYesOrNo>();
        popup->YesAction = says("logout");
        return show(popup);
    };
    const Open notice = [&] { return show(PopupWindowFactory::Create<PopupFacebookNotice02>()); };
    const Open ban = [&] { return show(PopupWindowFactory::Create<BlockAccount>()); };
    const Open quit = [&] { return show(PopupCommonYesOrNo::create()); };
    const Open assess = [&] { return show(PopupWindowFactory::Create<PopupAssess>()); };
    const Open happy = [&] { return show(PopupWindowFactory::Create<PopupAssessHappy>()); };
    const Open stars = [&] { return show(PopupWindowFactory::Create<FiveStarRateScript>()); };
    const Open three = [&] { return show(PopupWindowFactory::Create<ThreeStarLevelTipUIView>()); };
    const Open modes = [&] { return show(PopupWindowFactory::Create<PopupDropMode>()); };
    const Open languages = [&] { return show(PopupWindowFactory::Create<PopupChooseLanguage>()); };
    const Open offline = [&] {
        const auto tip = NetworkTip::Show(NetworkTip::NotworkState::NoNet);
        tip->mCloseCallBack = says("closed");
        return tip;
    };
    const Open welcome = [&] {
        const auto popup = PopupWindowFactory::Create<PopupWelcomeBack>();
        popup->Init({{101, 5}, {802, 7200}}, says("collect"), 0.5f);
        return popup;
    };
    const Open received = [&] {
        const auto popup = PopupWindowFactory::Create<CongratulationGet>();
        popup->Init(nullptr, 3, [this] { return tell("collect"), 0.2f; });
        return popup;
    };

    constexpr const char* kBack = "";
    struct {
        const char* popup;
        const Open& open;
        const char* tap;
        const char* heard;
        bool stays = false;
    } rows[] = {
        {"sign-in", connect, "frame/close", "closed"},
        {"sign-in", connect, kBack, "closed"},
        {"sign-in", connect, "frame/login", "login login", true},
        {"saved games", load, "frame/here/use", "local"},
        {"saved games", load, "frame/online/use", "online"},
        {"saved games", load, kBack, "", true},
        {"replace", replace, "frame/yes", "replace"},
        {"replace", replace, "frame/exit", ""},
        {"replace", replace, "frame/close", ""},
        {"replace", replace, kBack, ""},
        {"log out", logout, "frame/exit", "logout"},
        {"log out", logout, "frame/yes", ""},
        {"log out", logout, kBack, ""},
        {"notice", notice, "frame/continue", ""},
        {"notice", notice, "frame/close", ""},
        {"ban", ban, kBack, "", true},
        {"ban", ban, "frame/support", "", true},
        {"quit", quit, "frame/continue", ""},
        {"quit", quit, "frame/close", ""},
        {"quit", quit, kBack, ""},
        {"like it?", assess, "frame/close", "next"},
        {"like it?", assess, "frame/dislike", "next"},
        {"like it?", assess, kBack, "next"},
        {"opinion", happy, "frame/close", ""},
        {"opinion", happy, "frame/feedback", "mail"},
        {"opinion", happy, "frame/score", "rate"},
        {"five stars", stars, "frame/later", ""},
        {"five stars", stars, "frame/ok", "rate"},
        {"three stars", three, "frame/btn", "find"},
        {"three stars", three, "frame/close", ""},
        {"drop mode", modes, "frame/close", ""},
        {"drop mode", modes, "frame/triple", "", true},
        {"languages", languages, "frame/close", ""},
        {"languages", languages, "frame/BG/English", "", true},  // the present one
        {"no network", offline, "frame/close", "closed"},
        {"no network", offline, kBack, "closed"},
        {"welcome", welcome, "frame/content/confirm", "collect"},
        {"welcome", welcome, kBack, "collect"},
        {"received", received, "frame/confirm", "collect"},
        {"received", received, kBack, "collect"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(engine::concat(row.popup, ": ", *row.tap ? row.tap : "back"));
        const auto popup = row.open();
        ASSERT_TRUE(popup);
        const auto act = [&] { *row.tap ? game.tap(row.tap) : game.back(); };
        if (popup->object()->find("frame")->isActive()) act();  // nothing is hit while it opens
        game.until([&] { return popup->GetState() == State::ShowComplete; }, 2);
        act();
        if (*row.tap) act();  // the back key would ask whether to quit
        game.advance(1.2);
        EXPECT_EQ(bool(popup), row.stays);
        EXPECT_EQ(takeHeard(), row.heard);
        if (popup) popup->Hide(0);
        game.advance(0.3);
        takeHeard();
        game.expectIdle();
        ASSERT_EQ(PopupWindowBase::GetOpenedWindCount(), 0) << PopupWindowBase::getTopWindow()->Name();
        EXPECT_EQ(*PopupWindowBase::openedWindowNums, 0);
        EXPECT_TRUE(PopupWindowBase::windowCurrencyStates->empty());
    }
    EXPECT_EQ(engine::preferences().getText("RateUsOptime"), "-1");
    EXPECT_EQ(GameDataManager::GetDropMode(), 3);
}

TEST_F(PopupChoices, LikeLeadsToFiveStarsAndThenOn) {
    PopupWindowFactory::Create<PopupAssess>()->Show();
    game.until([&] { return game.isOpen("PopupAssess"); }, 1);
    game.tap("frame/like");
    game.until([&] { return game.isOpen("FiveStarRateScript"); }, 1);
    EXPECT_EQ(takeHeard(), "");
    game.tap("frame/later");
    game.advance(1);
    EXPECT_EQ(takeHeard(), "next");
}

TEST_F(PopupChoices, TheCardsAfterARatingHaveTheirWordsInEveryLanguage) {
    for (const auto network :
         {engine::Reachability::ReachableViaLocalAreaNetwork, engine::Reachability::NotReachable}) {
        engine::device().reachability = network;
        PopupWindowFactory::Create<FiveStarRateScript>()->Show();
        game.until([&] { return game.isOpen("FiveStarRateScript"); }, 1);
        game.tap("frame/ok");
        game.advance(1);
    }
    const auto& cards = static_cast<backstage::ScriptedStage&>(game.host().stage()).asked;
    ASSERT_EQ(cards.size(), 2u);
    for (const backstage::Question& card : cards)
        EXPECT_TRUE(LocaleTemplateByte::Tem({"Card: " + card.text})) << card.text;
}

TEST_F(PopupChoices, TheUpdatePromptLetsTheLaunchGoOn) {
    struct {
        bool forced;
        const char* tap;
        bool passes;
    } rows[] = {{false, "frame/ok", false},
                {false, "frame/later", true},
                {false, "frame/close", true},
                {true, "frame/ok", false},
                {true, "", true}};
    for (const auto& row : rows) {
        const auto prompt = PopupWindowFactory::Create<PopupUpdateTips>();
        prompt->Show();
        prompt->RefreshUI(row.forced);
        game.until([&] { return prompt->GetState() == State::ShowComplete; }, 1);
        EXPECT_EQ(prompt->btnLater->isActive(), !row.forced);
        *row.tap ? game.tap(row.tap) : prompt->EscapeEvent();
        game.until([&] { return prompt->IsPass == row.passes; }, 0.5);
        game.advance(0.22);
        EXPECT_EQ(takeHeard(), row.passes ? "" : "page") << row.tap;
        if (prompt) prompt->EscapeEvent();
        game.advance(0.5);
        EXPECT_FALSE(prompt);
    }
}

TEST_F(PopupChoices, SettingsAreKeptAndShown) {
    storage().setLevelResultForMapUpgradeData("5", 5091, true);
    const auto hud = *CommonUI::Instance;
    if (!hud->isBoxOpen) game.engine().tap(hud->boxBtn);
    game.advance(1);
    game.engine().tap(hud->settingBtn);
    game.until([&] { return game.isOpen("PopupGameSetting"); }, 1);
    const auto settings = PopupWindowBase::getTopWindow();
    const auto picture = [&](const char* icon) {
        return settings->object()->find(icon)->get<TSLibraryVestaDynamicTexture::DynamicTextureHolder>()->spriteName();
    };
    const auto tap = [&](const char* button) {
        game.tap(button);
        game.advance(0.4);
    };
    EXPECT_EQ(picture("frame/switches/music/icon"), "music_on");
    tap("frame/switches/music");
    EXPECT_EQ(picture("frame/switches/music/icon"), "music_off");
    EXPECT_EQ(engine::preferences().getInt("isMuteBGMOn", 1), 0);
    EXPECT_EQ(engine::preferences().getInt("isMuteOtherOn", 1), 1);
    tap("frame/switches/music");
    EXPECT_EQ(engine::preferences().getInt("isMuteBGMOn", 1), 1);

    tap("frame/privacy");
    tap("frame/terms");
    EXPECT_EQ(takeHeard(), "page page");

    const auto account = settings->object()->find("frame/account/name")->get<engine::Text>();
    const std::string signedOut = account->text();
    dispatch<FACEBOOK_IS_LOGIN_IN>(true);
    EXPECT_NE(account->text(), signedOut);

    EXPECT_EQ(picture("frame/switches/dropmode/icon"), "icon_discard_01");
    tap("frame/switches/dropmode");
    game.until([&] { return game.isOpen("PopupDropMode"); }, 1);
    tap("frame/triple");
    tap("frame/close");
    game.until([&] { return PopupWindowBase::GetOpenedWindCount() == 1; }, 1);
    EXPECT_EQ(picture("frame/switches/dropmode/icon"), "icon_discard_02");

    game.tap("frame/language");
    game.until([&] { return game.isOpen("PopupChooseLanguage"); }, 1);
    EXPECT_FALSE(settings);
    tap("frame/BG/German");
    tap("frame/BG/French");  // too late
    game.until([] { return !TestGame::isIdle(); }, 1);
    game.waitForPage();
    EXPECT_EQ(engine::preferences().getText("UserSelectedLanguage"), "German");
    EXPECT_EQ(GameUtil::GetLocalText("Lbl_PopupGameSetting_title"), "Einstellungen");
}

}
