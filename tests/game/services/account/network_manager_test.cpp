#include "game/services/account/network_manager.h"

#include "engine/data/json.h"
#include "engine/net/request.h"
#include "game/services/account/user_data_manager.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/dialogs/account_popups.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_account.h"
#include "tests/support/services/test_store.h"

using namespace zr;
using Scripted = backstage::Services::Scripted;

namespace {

constexpr int64_t kYesterday = 1'767'139'200;
constexpr const char* kOtherSave =
    "||||||ZRMaxUnlockLevelId######String######5031||||||GameCoinDiamond######Int######77||||||phone######String######"
    "other";

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
std::string phone() { return engine::preferences().getText("phone"); }
bool isSignedIn() { return ZRAuthSystem::getInstance()->IsLogin(); }
bool isOf(const std::string& save, const std::string& name) {
    return save.find("||||||phone######String######" + name) != std::string::npos;
}
std::string holding(const std::string& progress) {
    return engine::concat(R"({"code":0,"data":{"update_time":5,"progress":")", progress, "\"}}");
}
std::string notice() { return engine::findFirst<PopupWindow::PopupFacebookNotice02>()->NoticeText->text(); }

struct CloudSave : testing::Test {
    TestCloud cloud;
    std::optional<TestGame> game;
    int64_t now = 1'767'225'600'000;

    /// Puts the phone in hand away, and takes another one ten minutes later.
    TestAccount pickUp(std::function<void()> prepare) {
        game.reset();
        now += 600'000;
        game.emplace(TestGame::Options{.page = "Main", .prepare = cloud.connecting(prepare), .utcMilliseconds = now});
        return TestAccount(*game);
    }
    TestAccount newPhone(const std::string& name, int slots, std::function<void()> more = {}) {
        const TestAccount player = pickUp([=] {
            TestIsland::wonUpTo(slots)();
            engine::preferences().setText("phone", name);
            if (more) more();
        });
        TestIsland arrived(*game);
        return player;
    }
    /// Signed in, and the server holds this phone's save.
    TestAccount settledPhone() {
        return newPhone("this", 2, [] { TestAccount::storeLogin(kYesterday); });
    }
};

TEST_F(CloudSave, TheFirstSignInUploadsAndPaysItsRewardOnce) {
    TestAccount player = newPhone("this", 2);
    const int before = gems();
    player.openSettings();
    game->tap("frame/account");
    player.waitFor("PopupFacebookConnect");
    game->back();
    game->advance(1);
    EXPECT_FALSE(isSignedIn());

    player.signIn();
    EXPECT_TRUE(TestGame::isOpen("StoreCongratulationGet"));
    EXPECT_FALSE(engine::find("PopupLoginLoading"));
    const engine::Any sent = TestCloud::opened(cloud.services.calls("/saveprogress").at(0).body);
    EXPECT_EQ(sent.map().keys(),
              (std::vector<std::string>{"player_id", "progress", "update_time", "platform", "game_id"}));
    EXPECT_TRUE(isOf(cloud.held(), "this"));
    player.closePopups();
    game->advance(3);
    EXPECT_EQ(gems(), before + 10);
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());

    engine::preferences().setText("phone", "later");
    player.signOut();
    EXPECT_FALSE(isSignedIn());
    EXPECT_TRUE(isOf(cloud.held(), "later")) << "uploaded under the old account";
    cloud.put("", kYesterday);
    player.signIn();
    EXPECT_TRUE(isSignedIn());
    EXPECT_EQ(gems(), before + 10);

    game->kill(cloud.connecting());
    game->advance(2);
    EXPECT_TRUE(isSignedIn());
    EXPECT_FALSE(TestGame::isOpen("PopupFacebookLoad")) << "its own upload is no other phone's";
}

TEST_F(CloudSave, TwoPhonesShareProgressAndGetWhatThePlayerChooses) {
    TestAccount player = newPhone("first", 6, [] {
        GameDataManager::SetCoinNumberActual(300, CoinType::Diamond, false);
        GameDataManager::SetCoinNumber(300, CoinType::Diamond);
    });
    player.signIn();
    player.closePopups();
    game->advance(91);  // the periodic check uploads the reward too
    const int firstGems = gems();
    const std::string firstLevel = GameWorld::getInstance()->newestLevel->levelId;
    const auto firstPhone = TestAccount::keepPhone();

    TestAccount second = newPhone("second", 1);
    second.signIn();
    const auto choice = engine::findFirst<PopupWindow::PopupFacebookLoad>();
    ASSERT_TRUE(choice);
    EXPECT_EQ(choice->mLevelLocal->text(), "Level 2");
    EXPECT_EQ(choice->mLevelServer->text(), "Level 7");
    EXPECT_EQ(choice->mDiamondServer->text(), engine::toText(firstGems));
    game->tap("frame/here/use");
    second.waitFor("PopupFacebookNotice01");
    game->tap("frame/exit");
    game->advance(1);
    game->back();
    game->advance(1);
    second.choose("online");
    game->waitForPage(20);
    TestIsland island(*game);
    EXPECT_EQ(phone(), "first");
    EXPECT_EQ(gems(), firstGems);
    EXPECT_EQ(GameWorld::getInstance()->newestLevel->levelId, firstLevel);
    EXPECT_TRUE(isSignedIn());

    // It plays on, in a real kitchen.
    engine::preferences().setText("phone", "second");
    island.tapSlot(7);
    island.waitFor("LevelBeginController");
    game->advance(1);
    game->tap("frame/start");
    game->until([] { return TestGame::page() == "P001_Chef"; }, 15);
    TestLevel(*game).cookUntil([] { return TestLevel::score().getPassCount() > 0; });
    NetworkManager::getInstance()->UploadUserDataInSilently();
    game->advance(1);
    EXPECT_TRUE(isOf(cloud.held(), "second"));

    TestAccount first = pickUp(firstPhone);
    first.waitFor("PopupFacebookLoad");
    EXPECT_TRUE(isOf(cloud.held(), "second"));
    first.choose("here");
    game->advance(1);
    EXPECT_EQ(phone(), "first");
    EXPECT_TRUE(isOf(cloud.held(), "first"));
    first.closePopups();
}

TEST_F(CloudSave, KilledAtAnyStepOfARestoreNeitherSaveIsLost) {
    newPhone("other", 4);
    const std::string other = UserDataManager::getInstance()->GetUserData(false);
    cloud.put(other, kYesterday);
    for (const char* moment : {"at the choice", "before the download", "after the restore", "on the new page"}) {
        SCOPED_TRACE(moment);
        TestAccount player = newPhone("this", 1);
        player.signIn();
        const std::string_view at = moment;
        if (at != "at the choice") player.choose("online");
        if (at == "before the download") game->advance(4);
        if (at == "after the restore") game->until([] { return phone() == "other"; }, 10);
        if (at == "on the new page") game->waitForPage(20);
        const bool wasRestored = phone() == "other";
        EXPECT_EQ(cloud.held(), other);

        game->kill(cloud.connecting());
        game->advance(2);
        EXPECT_EQ(phone(), wasRestored ? "other" : "this");
        EXPECT_EQ(LevelHelper::isLevelPass("5041"), wasRestored);
        EXPECT_EQ(isSignedIn(), wasRestored);
        EXPECT_FALSE(TestGame::isOpen("PopupFacebookLoad"));
        EXPECT_TRUE(isOf(cloud.held(), "other"));
        cloud.put(other, kYesterday);
    }
}

TEST_F(CloudSave, KilledBeforeTheAnswerToAnUploadTheDeviceKnowsItsOwnSave) {
    settledPhone();
    engine::preferences().setText("phone", "unsaved");
    NetworkManager::getInstance()->UploadUserDataInSilently();
    game->step();  // the server has told what it holds
    while (!isOf(cloud.held(), "unsaved")) ASSERT_LT(cloud.services.calls().size(), 200u);
    game->kill(cloud.connecting());
    game->advance(2);
    EXPECT_EQ(phone(), "unsaved");
    EXPECT_FALSE(TestGame::isOpen("PopupFacebookLoad"));
    EXPECT_TRUE(isOf(cloud.held(), "unsaved"));
}

TEST_F(CloudSave, AnotherSaveFoundInALevelIsNotOverwrittenBeforeThePlayerWasAsked) {
    TestAccount player = settledPhone();
    LoadingScene::GotoScene("P001_Chef");
    game->step();
    game->waitForPage();
    cloud.put(kOtherSave, kYesterday + 1);
    const auto account = NetworkManager::getInstance();
    account->TryDownloadUserDataInSilently();
    game->advance(1);
    EXPECT_FALSE(TestGame::isOpen("PopupFacebookLoad"));
    account->UploadUserDataInSilently();

    LoadingScene::GotoScene("Main");
    game->step();
    game->waitForPage();
    TestIsland island(*game);
    TestStore store(*game);
    store.open(StorePageType::diamond);
    store.tapBuy("2");
    store.collect();
    player.waitFor("PopupFacebookLoad", 90);
    EXPECT_EQ(cloud.held(), kOtherSave);

    // The page ends under the open question: it comes again, and signing out overwrites nothing either.
    LoadingScene::GotoScene("Main");
    game->step();
    game->waitForPage();
    player.waitFor("PopupFacebookLoad", 91);
    LoadingScene::GotoScene("Main");
    game->step();
    game->waitForPage();
    island.closePopups();
    player.signOut();
    EXPECT_FALSE(isSignedIn());
    EXPECT_EQ(cloud.held(), kOtherSave);
}

TEST_F(CloudSave, NothingIsUploadedUntilTheServerHasSaidWhatItHolds) {
    cloud.answer("/getprogress", {.status = 503});
    TestAccount player = settledPhone();
    const auto account = NetworkManager::getInstance();
    account->UploadUserDataInSilently();
    player.signOut();

    cloud.answer("/getprogress", {.body = TestCloud::sealed(R"({"code":1,"msg":"busy","data":""})")});
    game->host().script = [&](const auto& call) {
        if (call.method == "login") account->UploadUserDataInSilently();  // in the middle of the sign-in
        return std::nullopt;
    };
    player.signIn();
    EXPECT_TRUE(isSignedIn());
    EXPECT_EQ(engine::preferences().getText("ZRUserId"), "") << "for this run only";
    account->UploadUserDataInSilently();
    game->advance(1);
    EXPECT_EQ(cloud.uploads(), 0);
}

TEST_F(CloudSave, NoUploadOverwritesWhatAnotherPhoneHasJustUploaded) {
    TestAccount player = settledPhone();
    const auto account = NetworkManager::getInstance();
    engine::preferences().setText("phone", "back");
    account->UploadUserDataInSilently();
    game->advance(1);
    EXPECT_TRUE(isOf(cloud.held(), "back"));

    cloud.put(kOtherSave, kYesterday + 1);
    account->UploadUserDataInSilently();
    game->advance(1);
    ASSERT_EQ(cloud.held(), kOtherSave);

    // The answer gives up the save that was shown, not one that arrived while the question stood.
    cloud.put(kOtherSave, kYesterday + 2);
    player.choose("here");
    game->advance(2);
    ASSERT_EQ(cloud.held(), kOtherSave);
    player.choose("here");
    game->advance(2);
    EXPECT_TRUE(isOf(cloud.held(), "back"));
    EXPECT_FALSE(account->IsShowChooseProfileWindows);

    cloud.put(kOtherSave, kYesterday + 3);
    player.signOut();
    EXPECT_FALSE(isSignedIn());
    EXPECT_EQ(cloud.held(), kOtherSave);
}

TEST_F(CloudSave, ASaveOfANewerVersionStaysAndThePlayerIsToldOnce) {
    const std::string newer = "||||||ZRMaxUnlockLevelId######String######99991";
    TestAccount player = settledPhone();
    cloud.put(newer, kYesterday + 1);
    NetworkManager::getInstance()->TryDownloadUserDataInSilently();
    player.waitFor("PopupFacebookNotice02");
    EXPECT_EQ(notice(), GameUtil::GetLocalText("UI_account_newer_save"));
    player.closePopups();
    game->advance(100);
    EXPECT_FALSE(TestGame::isOpen("PopupFacebookNotice02"));
    EXPECT_EQ(cloud.held(), newer);
}

TEST_F(CloudSave, WhatThisPhoneLostComesBackFromTheServer) {
    settledPhone();
    NetworkManager::getInstance()->UploadUserDataInSilently();
    game->advance(1);
    const std::string whole = cloud.held();
    ASSERT_TRUE(isOf(whole, "this"));
    for (const char* damaged : {"", R"({"mapUpgradeData":[{"ma)"}) {
        game->kill(cloud.connecting([=] { engine::preferences().setText("mapUpgradeData", damaged); }));
        EXPECT_FALSE(LevelHelper::isLevelPass("5011"));
        TestAccount player(*game);
        player.waitFor("PopupFacebookLoad");
        EXPECT_EQ(cloud.held(), whole);
        player.choose("online");
        game->waitForPage(20);
        game->advance(2);
        EXPECT_TRUE(LevelHelper::isLevelPass("5011"));
        EXPECT_FALSE(TestGame::isOpen("PopupFacebookLoad"));
        cloud.put(whole, engine::parseInt64(UserDataManager::getInstance()->LastSaveTime()));
    }
}

TEST_F(CloudSave, AHostThatDoesNotAnswerEndsTheWaitAndMayStillAnswerLater) {
    for (const bool saysYes : {true, false}) {
        TestAccount player = newPhone("this", 2, [] { UserDataManager::getInstance()->IsGetFirstLoginReward(false); });
        cloud.put("", kYesterday);
        auto& stage = static_cast<backstage::ScriptedStage&>(game->host().stage());
        stage.saysYes = saysYes;
        stage.delay = NetworkManager::kSignInTimeOut + 10;
        player.openSettings();
        game->tap("frame/account");
        player.waitFor("PopupFacebookNotice02", NetworkManager::kSignInTimeOut + 2);
        EXPECT_EQ(notice(), GameUtil::GetLocalText("UI_facebook_bindfaild"));
        EXPECT_FALSE(engine::find("PopupLoginLoading"));
        player.closePopups();
        game->advance(10);
        EXPECT_EQ(isSignedIn(), saysYes);
        EXPECT_FALSE(TestGame::isOpen("PopupFacebookNotice02"));
    }
}

TEST_F(CloudSave, ADamagedServerSaveCountsAsEmptyAndTheSignInSaysSo) {
    for (const bool isDamaged : {true, false}) {
        TestAccount player = newPhone("this", 2);
        cloud.put("", kYesterday);
        const std::string progress = isDamaged ? "AAAA" : UserDataManager::GetNullUserData();
        cloud.answer("/getprogress", {.body = TestCloud::sealed(holding(progress))});
        player.signIn();
        cloud.services.script({});
        ASSERT_EQ(TestGame::isOpen("PopupFacebookNotice02"), isDamaged);
        if (isDamaged) EXPECT_EQ(notice(), GameUtil::GetLocalText("UI_account_damaged_save"));
        EXPECT_TRUE(isSignedIn());
        EXPECT_TRUE(isOf(cloud.held(), "this"));
        player.closePopups();
    }
}

TEST_F(CloudSave, AnEmptySaveIsUploadedOnlyOnPurpose) {
    settledPhone();
    const auto account = NetworkManager::getInstance();
    game->host().script = [](const auto& call) { return call.action() == 147 ? std::optional("") : std::nullopt; };
    account->UploadUserDataInSilently();
    game->step();
    EXPECT_TRUE(isOf(cloud.held(), "this"));

    std::optional<std::string> heldWhenDone;
    account->UploadNullUserDataInSilently([&] { heldWhenDone = cloud.held(); });
    EXPECT_FALSE(heldWhenDone);
    game->step();
    EXPECT_EQ(heldWhenDone, "");
}

TEST_F(CloudSave, ACheckDoesNotMistakeAnOwnUploadForAnotherPhones) {
    settledPhone();
    const auto account = NetworkManager::getInstance();
    int64_t held = engine::parseInt64(UserDataManager::getInstance()->LastSaveTime());
    bool isAnswerLost = false, isUploadLost = false;
    game->advance(2);
    engine::web().script = [&](const engine::WebQuery& query) -> engine::Web::Scripted {
        if (!query.url.ends_with("progress")) return {.never = true};
        const bool isUpload = query.url.ends_with("/saveprogress");
        if (isUpload && !isUploadLost) held = TestCloud::opened(query.body)["update_time"].get<int64_t>();
        if (isUpload && isAnswerLost) return {.answer = {.networkError = true, .error = "lost"}};
        const engine::Any::Map save{{"update_time", held}, {"progress", UserDataManager::EncryptData(kOtherSave)}};
        const std::string body = engine::writeJson(engine::Any::Map{{"code", 0}, {"data", save}});
        return {.answer = {.status = 200, .body = TestCloud::sealed(body)}, .delay = isUpload ? 2.0 : 0.0};
    };
    account->UploadUserDataInSilently();
    game->advance(0.5);
    for (const bool isLost : {false, true}) {
        isAnswerLost = isLost;
        account->TryDownloadUserDataInSilently();
        game->advance(5);
        EXPECT_FALSE(account->IsShowChooseProfileWindows) << isLost;
    }
    isUploadLost = true;  // so the server keeps the save whose answer was lost
    for (int checks = 0; checks < 2; ++checks) {
        account->TryDownloadUserDataInSilently();
        game->advance(2);
        EXPECT_FALSE(account->IsShowChooseProfileWindows);
    }
    game.reset();  // before `held`
}

TEST_F(CloudSave, ASignInThatFailsSaysSoAndLeavesTheGameAsItWas) {
    TestAccount player = newPhone("this", 2);
    const auto expectNotice = [&](const char* key) {
        player.signIn();
        ASSERT_TRUE(TestGame::isOpen("PopupFacebookNotice02"));
        EXPECT_EQ(notice(), GameUtil::GetLocalText(key));
        EXPECT_FALSE(isSignedIn() || engine::find("PopupLoginLoading"));
        EXPECT_EQ(phone(), "this");
        EXPECT_EQ(cloud.uploads(), 0);
        player.closePopups();
    };
    auto& stage = static_cast<backstage::ScriptedStage&>(game->host().stage());
    stage.saysYes = false;
    expectNotice("UI_facebook_bindfaild");
    stage.saysYes = true;

    const std::pair<const char*, Scripted> answers[] = {
        {"404", {.status = 404}},
        {"503", {.status = 503}},
        {"empty", {}},
        {"cut", {.body = TestCloud::sealed(R"({"code":0,"data":""})"), .cut = true}},
        {"not enciphered", {.body = R"({"code":0,"data":""})"}},
        {"no JSON", {.body = TestCloud::sealed("<html>")}},
        {"other JSON", {.body = TestCloud::sealed("[0]")}},
        {"odd data", {.body = TestCloud::sealed(R"({"code":0,"data":{"progress":7}})")}},
        {"endless depth", {.body = TestCloud::sealed(std::string(100'000, '['))}}};
    for (const auto& [name, answer] : answers) {
        SCOPED_TRACE(name);
        cloud.answer("/getprogress", answer);
        expectNotice("UI_facebook_failedlink");
    }
    engine::web().script = [](auto&) { return engine::Web::Scripted{.never = true}; };
    expectNotice("UI_facebook_failedlink");
    engine::device().reachability = engine::Reachability::NotReachable;
    expectNotice("UI_facebook_failedlink");
    EXPECT_FALSE(game->engine().hasLogged("-key-24-"));
}

TEST_F(CloudSave, AReloadWhoseDownloadIsOfNoUseRestoresWhatWasChosen) {
    TestAccount player = settledPhone();
    const std::string save = UserDataManager::getInstance()->GetUserData(false);
    int round = 0;
    for (const std::string& reply :
         {std::string(R"({"code":1})"), std::string(R"({"code":0,"data":""})"), holding("AAAA"),
          holding(UserDataManager::EncryptData("garbage")), std::string("?")}) {
        SCOPED_TRACE(reply);
        cloud.services.script({});
        ++round;
        cloud.put(engine::concat(save, "||||||round######Int######", round), kYesterday + round);
        NetworkManager::getInstance()->TryDownloadUserDataInSilently();
        player.choose("online");
        cloud.answer("/getprogress", {.body = TestCloud::sealed(reply)});
        game->waitForPage(20);
        TestIsland island(*game);
        EXPECT_EQ(engine::preferences().getInt("round"), round);
        EXPECT_EQ(UserDataManager::getInstance()->LastSaveTime(), engine::toText(kYesterday + round));
    }
}

TEST_F(CloudSave, AReloadAsksAgainWhileTheServerIsDownAndSaysWhenThereIsNothingToRestore) {
    TestAccount player = settledPhone();
    cloud.answer("/getprogress", {.status = 503});
    const size_t before = cloud.services.calls("/getprogress").size();
    MiddleLoadingScene::GotoScene(2, true);
    game->advance(12);
    EXPECT_EQ(cloud.services.calls("/getprogress").size(), before + 3);
    cloud.answer("/getprogress", {.body = TestCloud::sealed(R"({"code":1})")});
    player.waitFor("PopupFacebookNotice02", 20);
    EXPECT_EQ(notice(), GameUtil::GetLocalText("UI_facebook_failedlink"));
    EXPECT_EQ(phone(), "this");
    game->advance(3);
    game->tap("PopupFacebookNotice02/frame/continue");
    game->advance(1);
    EXPECT_FALSE(TestGame::isOpen("PopupFacebookNotice02"));
}

TEST_F(CloudSave, TheInvitationOnArrivalMovesTheChainOnOnceWhateverThePlayerDoes) {
    TestAccount player = newPhone("this", 2);
    int steps = 0;
    subscribe({on<ISLAND_CHECK_NEXT>([&] { ++steps; })});
    for (const char* button : {"frame/close", "frame/login"}) {
        steps = 0;
        NetworkManager::getInstance()->ShowAutoLoginRewardDialog(ZRAuthLoginPlatform::FaceBook);
        player.waitFor("PopupFacebookConnect");
        game->tap(button);
        game->advance(2);
        EXPECT_EQ(steps, TestGame::isOpen("StoreCongratulationGet") ? 0 : 1) << button;
        player.closePopups();
        EXPECT_EQ(steps, 1) << button;
    }
    EXPECT_TRUE(isSignedIn());
}

}
