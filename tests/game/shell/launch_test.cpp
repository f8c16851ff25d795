// From the cold start to the first page, for every kind of player.
#include <set>

#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "game/config/config.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/native/ts_native.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/language_manager.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/worldmap/island/dynamic_asset.h"
#include "game/worldmap/scenery/bg_item.h"
#include "tests/support/test_game.h"

using namespace zr;

namespace {

// Starts the game under varied conditions and checks which page, language and manager state it
// arrives at. The two small functions stand for an earlier run: the table of players calls one of
// them, then restarts the game so that the launch meets what was left behind. Conditions that the
// launch reads are set in prepare or attend, before it gets to them. A test that has to watch the
// launch itself passes launched = false and moves on with until.
void passFirstLevel() { storage().setLevelResultForMapUpgradeData("5", 5011, true); }
void spendAllEnergy() { EnergyMan::getInstance()->changeEnergy(0); }

TEST(Launch, EveryPlayerReachesTheRightPage) {
    struct {
        const char* who;
        std::function<void()> play;     // in an earlier run
        // Handed to restart, so it takes effect just in rows that also have a play; it changes
        // what the second run finds.
        std::function<void()> prepare;  // before this one
        bool online;
        const char* page;
    } players[] = {
        {"a new player", {}, {}, true, "P001_Chef"},
        {"a new player without a network", {}, {}, false, "P001_Chef"},
        {"one who passed the first level", passFirstLevel, {}, true, "Main"},
        {"one without energy", spendAllEnergy, {}, true, "Main"},
        {"one whose save is damaged in one place", passFirstLevel,
         [] { engine::preferences().setText("SaveBoostCount", "{\"data\":"); }, true, "Main"},
        {"one whose newest level is lost", passFirstLevel,
         [] { engine::preferences().setText("ZRMaxUnlockLevelId", ""); }, true, "Main"},
        {"one whose asset bundles are broken", passFirstLevel,
         [] { Logger::LogError(ErrorCode::ExceptionError, "a bundle is broken"); }, true, "Main"},
    };
    for (const auto& p : players) {
        TestGame game(TestGame::Options{.online = p.online});
        if (p.play) {
            p.play();
            game.restart(p.prepare);
        }
        EXPECT_EQ(game.page(), p.page) << p.who;
        EXPECT_LT(engine::clock().time, 2) << p.who << " has waited too long";
        EXPECT_FALSE(UserDataManager::getInstance()->MaxUnlockLevelId().empty()) << p.who;
        EXPECT_FALSE(GameWorld::getInstance()->lacunchCanvas) << p.who << ": the launch still covers the page";
        // 5011 is the level that passFirstLevel marks as passed, so a player who is not sent to
        // Main must be led into it.
        if (game.page() != "Main") EXPECT_EQ(GameWorld::getInstance()->LastEnterLevel()->levelId, "5011") << p.who;
    }
}

TEST(Launch, ItsPictureLeavesWhenTheIslandCanBeSeen) {
    TestGame game({.page = "Main", .launched = false});
    // Stops at the first moment when the picture is gone, since the check below is about that
    // instant: background parts near the view need their sprite by then, those farther away may
    // still lack it.
    game.until([] { return TestGame::page() == "Main" && !GameWorld::getInstance()->lacunchCanvas; }, 15);
    for (const auto& part : engine::findAll<BgItem>())
        if (isNearView(*part->object(), 0, 0)) EXPECT_TRUE(part->get<engine::Image>()->sprite()) << part->name();
}

TEST(Launch, InALevelOfAnIslandThatIsStillToComeLeavesThePlayerAtHome) {
    const TestGame game({.level = "3011"});
    // Starting in level 3011 moves the current island to 2 but leaves the last one at 1, so one id
    // cannot stand in for the other.
    EXPECT_EQ(IslandMan::getInstance()->getCurrentIslandID(), 2) << "its coins and its music";
    EXPECT_EQ(IslandMan::getInstance()->getLastIslandId(), 1) << "where the next start leads";
}

TEST(Launch, InAnUnknownShopTakesTheSettingsOfAllOthers) {
    // The lambda refers to game while game is still being constructed, so attend may run no
    // earlier than host() can be used.
    TestGame game({.attend = [&game] { game.host().channel = "CORNER_SHOP"; }});
    EXPECT_TRUE(game.engine().hasLogged("Null channelInfo"));
    EXPECT_EQ(game.page(), "P001_Chef");
}

TEST(Launch, MarksEveryItemThatThePlayerOwns) {
    TestGame game(TestGame::Options{.prepare = [] {
        engine::files::write(engine::folders().persistent + "/local-purchases.json",
                             R"({"owned":["apron","hat"],"unfinished":[]})");
    }});
    for (const char* item : {"apron", "hat"}) EXPECT_TRUE(TSNative::Instance()->IsInAppPurchased(item)) << item;
}

TEST(Launch, AsksForConsentUntilItIsAnswered) {
    // The first digit tells whether the player has answered, the second whether the answer was
    // yes. An empty answer counts like "00", and the question stays up as long as the first digit
    // is not 1.
    struct {
        const char* answer;
        bool known, agreed;
    } cases[] = {{"11", true, true}, {"10", true, false}, {"00", false, false}, {"", false, false}};
    for (const auto& c : cases) {
        TestGame game(TestGame::Options{
            .prepare = [&] { dynamic_cast<backstage::LocalHost&>(engine::host()).consent = c.answer; }});
        game.advance(1);
        EXPECT_EQ(*Config::s_isGDPRComplete, c.known) << c.answer;
        EXPECT_EQ(*Config::s_isAgreeGDPR, c.agreed) << c.answer;
        EXPECT_EQ(*Config::_GDPRPoping, !c.known) << c.answer;
        // The answer changes while the game runs; 0.6 seconds must do for it to be noticed,
        // without a restart.
        game.host().consent = "11";
        game.advance(0.6);
        EXPECT_TRUE(*Config::s_isGDPRComplete) << c.answer;
    }
}

TEST(Launch, WaitsForThePlayerWhenAnUpdateIsThere) {
    for (const char* kind : {"updateTips", "forceUpdate"}) {
        TestGame game(TestGame::Options{
            .prepare =
                [kind] {
                    auto& host = dynamic_cast<backstage::LocalHost&>(engine::host());
                    // Calls whose path contains "switch" get a body such as
                    // {"code":200,"data":{"updateTips":1}}; nullopt leaves the others unscripted.
                    // The handler is kept after prepare has returned, so it holds its own copy of
                    // kind.
                    host.services()->script([kind](const auto& call) -> std::optional<backstage::Services::Scripted> {
                        if (call.path.find("switch") == std::string::npos) return std::nullopt;
                        return {{.body = engine::concat(R"({"code":200,"data":{")", kind, R"(":1}})")}};
                    });
                },
            .launched = false});
        game.until([&] { return game.isOpen("PopupUpdateTips"); }, 5);
        const size_t asked = game.host().calls().size();
        game.tap("frame/ok");
        game.advance(0.5);
        EXPECT_GT(game.host().calls().size(), asked) << "the shop opens";
        game.advance(3);  // whoever comes back from there still has the old version
        EXPECT_EQ(game.page(), "") << kind;
        // Until the player goes back the launch stands still without a page; the key lets it go on
        // for both kinds, forceUpdate included.
        game.back();
        game.waitForPage();
    }
}

TEST(Launch, SpeaksThePlayersLanguage) {
    using enum engine::SystemLanguage;
    // Without a choice the device decides, but simplified Chinese falls back to English. A choice
    // beats the device; an unknown one, Klingon, gives English and not the German of the device,
    // while "41" is taken as the number of a language.
    struct {
        engine::SystemLanguage device;
        const char* choice;
        engine::SystemLanguage spoken;
        const char* font;
    } cases[] = {
        {French, "", French, "Fonts/POETSENONE-REGULAR SDF.asset"},
        {ChineseSimplified, "", English, "Fonts/POETSENONE-REGULAR SDF.asset"},
        {English, "Japanese", Japanese, "Fonts/NotoSansJP-Bold SDF.asset"},
        {German, "Klingon", English, "Fonts/POETSENONE-REGULAR SDF.asset"},
        {German, "41", ChineseTraditional, "Fonts/SourceHanSansSC-Bold SDF.asset"},
    };
    TestGame game(TestGame::Options{.launched = false});
    const auto languages = LanguageManager::getInstance();
    std::set<std::string> texts;
    for (const auto& c : cases) {
        engine::device().language = c.device;
        engine::preferences().setText("UserSelectedLanguage", c.choice);
        // Device and preference have to be set before this call, which works out the language from
        // them. One game serves all five cases, so the call must also replace the language of the
        // case before.
        languages->SetUserSelectedLanguage();
        EXPECT_EQ(currentLanguage(), c.spoken) << c.choice;
        EXPECT_EQ(languages->GetFontsNameByLanguage(), c.font) << c.choice;
        texts.insert(GameUtil::GetLocalText("UI_loading_tipcontent01"));
    }
    EXPECT_EQ(texts.size(), 4u) << "French, English, Japanese, Chinese";
}

}
