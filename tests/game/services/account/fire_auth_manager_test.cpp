#include "game/services/account/fire_auth_manager.h"

#include "tests/support/test_game.h"

using namespace zr;

namespace {

TEST(FireAuthManager, ReportsEveryOutcomeOfTheThreePathsAndLogsNoToken) {
    TestGame game("Main");
    const auto auth = FireAuthManager::getInstance();
    std::string heard;
    auth->loginCallback = [&](ZRAuthLoginPlatform platform, const AuthInfo* info, bool success,
                              LoginFailReason reason) {
        heard += engine::concat(int(platform), " ", success ? info->userid + "/" + info->name : "-", " ", int(reason));
    };
    const auto outcome = [&] {
        game.advance(0.1);
        return std::exchange(heard, "");
    };
    const auto hostAnswers = [&](const std::string& tagAndValue) {
        game.host().script = [](const auto& call) { return call.action() == 21203 ? std::optional("") : std::nullopt; };
        auth->FaceBookSignIn();
        engine::sendFromHost("_TSLibraryVesta_", "Native_Callback", tagAndValue + "#$#21203");
        return outcome();
    };
    const auto hostSays = [&](const std::string& text) {
        engine::sendFromHost("FireAuthManager", "iOSLoginNativeCallback", text);
        return outcome();
    };
    const std::pair<const char*, const char*> answers[] = {{"21203#$#7,Ann,url,more", "1 7/Ann -1"},
                                                           {"21203#$#7,Ann", "1 - 0"},
                                                           {"21203#$#0", "1 - 0"},
                                                           {"21203#$#1", "1 - 1"},
                                                           {"5#$#7,Ann,url", ""}};
    for (const auto& [answer, expected] : answers) EXPECT_EQ(hostAnswers(answer), expected) << answer;

    auth->GoogleSignIn();
    EXPECT_EQ(outcome(), "2 local-player/Local Player -1");
    const std::string token = game.host().idToken();
    const std::pair<std::string, const char*> messages[] = {
        {"2|||" + token, "2 local-player/Local Player -1"},
        {"1|||" + token + "|||nonce", "3 local-player/Local Player -1"},
        {"1|||forged|||nonce", "3 - 0"},
        {"2|||", "0 - 0"},
        {"1|||" + token, ""},
        {"3|||" + token, ""},
        {"x", ""}};
    for (const auto& [message, expected] : messages) EXPECT_EQ(hostSays(message), expected) << message;
    EXPECT_TRUE(game.engine().hasLogged(engine::concat("---Ios_Native_LoginCallback= ", token.size())));
    EXPECT_FALSE(game.engine().hasLogged(token.substr(0, 8)));

    engine::device().reachability = engine::Reachability::NotReachable;
    EXPECT_EQ(hostAnswers("21203#$#0"), "1 - 2");
}

}
