/*
 * Checks that player preferences survive being written as one text, enciphered, read back and
 * loaded, and that damaged texts are refused. GetUserData writes the store, ParseServerData
 * deciphers a save into UpdateData, and LoadUserData then replaces the store with such a text, so
 * reading takes both steps in that order. The last test gives the decompressor hand-built input.
 */
#include "game/services/account/user_data_manager.h"

#include "engine/data/digest.h"
#include "game/services/account/cloud_save_text.h"
#include "game/services/service_setting_asset.h"
#include "tests/game/services/services_fixture.h"

using namespace zr;

namespace {

struct UserDataManagerTest : ServicesTest {
    engine::Preferences& store = engine::preferences();
    Ref<UserDataManager> user = UserDataManager::getInstance();
    UserDataManagerTest() {
        ServiceSettingAsset::Instance()->SelfAesKey = "local-progress-key-24-ab";
        ServiceSettingAsset::Instance()->SelfAesIv = "progress-vec-016";
    }
};

TEST_F(UserDataManagerTest, WritesEveryPreferenceButTheDevicesOwnAndReadsThemBack) {
    store.clear();
    store.setInt("a", 3);
    store.setText("b", "x");
    store.setFloat("c", 1.5f);
    store.setInt("untellable", -999999);
    for (const char* own : {"ZRUserId", "ZRAuthLoginPlatform", "ZRUpdateTime"}) store.setText(own, "1");
    EXPECT_EQ(user->GetUserData(false), "||||||a######Int######3||||||b######String######x||||||c######Float######1.5");

    // Two values touch the separators. "a|" before "||||||" makes seven bars, of which the last
    // six must separate; "#a#b" after "######" makes seven hashes, of which the first six must.
    const std::pair<const char*, const char*> texts[] = {
        {"empty", ""}, {"name", "寿司 é"}, {"bar", "a|"}, {"tokens", "#a#b"}};
    for (const auto& [key, text] : texts) store.setText(key, text);
    const std::string sent = user->GetUserData(true);
    store.setInt("later", 1);
    ASSERT_TRUE(user->ParseServerData(sent));
    // The added pieces hold a value that is no number, a type that is not read and no value; each
    // is skipped without failing the load. "later" must vanish, as loading replaces the store
    // instead of merging.
    ASSERT_TRUE(user->LoadUserData(user->UpdateData + "||||||d######Int######x||||||e######Long######1||||||f######1"));
    EXPECT_EQ(store.keys(), (std::vector<std::string>{"a", "b", "bar", "c", "empty", "name", "tokens"}));
    EXPECT_EQ(store.getInt("a"), 3);
    EXPECT_EQ(store.getFloat("c"), 1.5f);
    for (const auto& [key, text] : texts) EXPECT_EQ(store.getText(key, "?"), text);
}

// A fixed text catches a change made alike to enciphering and deciphering, which a round trip
// would miss.
TEST_F(UserDataManagerTest, ReadsASaveThatAnotherProgramEnciphered) {
    EXPECT_EQ(user->GetServerDiamond(), 0);
    EXPECT_EQ(user->GetServerMaxUnlockLevelId(), 5011);
    ASSERT_TRUE(user->ParseServerData(
        "3JZYeniviUunIaCGgKoaPeR/MrD/f7ANpmM9IlfNCgTQIe2HUVs5xa3cDbAY0r5HvCpqah9GjRGLEHdRWDqdFoWk6w"
        "pYUXYVXXqD74T9upX77Txu7ucug2uQAFtweKASBNLnkcvyZPgXXheSiAbOVqs5bKLgVTkg/XNXphMuxkw="));
    EXPECT_EQ(user->GetServerDiamond(), 77);
    EXPECT_EQ(user->GetServerMaxUnlockLevelId(), 1051);
}

TEST_F(UserDataManagerTest, ATextWithoutASaveChangesNothing) {
    store.setInt("mine", 1);
    // The last text has the right shape but no readable entry, so it counts as no save.
    for (const char* text : {"", "garbage", "||||||", "||||||a######Int######x"}) {
        EXPECT_FALSE(user->LoadUserData(text)) << text;
        EXPECT_TRUE(store.has("mine")) << text;
    }
    EXPECT_TRUE(engine.hasLogged("data is error"));
    for (const std::string& secret : {std::string("?"), std::string("AAAA"), UserDataManager::GetNullUserData()})
        EXPECT_FALSE(user->ParseServerData(secret)) << secret;
}

TEST(StringCompressor, TrustsNoStatedLength) {
    // Builds the packed form: the length in four bytes, lowest first (5 gives 05 00 00 00), then
    // the gzip data.
    const auto stating = [](int64_t length, const std::string& text) {
        std::string bytes;
        for (int i = 0; i < 4; ++i) bytes += char(length >> (8 * i));
        return StringCompressor::DecompressString(engine::base64(bytes + engine::gzip(text)));
    };
    EXPECT_EQ(stating(5, "hello"), "hello");
    for (const int64_t length : {int64_t(-1), int64_t(INT32_MAX), int64_t(6), int64_t(4), int64_t(0)})
        EXPECT_EQ(stating(length, "hello"), "") << length;
    // The stated length is true here, yet one character over the limit is still refused.
    const std::string huge(StringCompressor::kLongestText + 1, 'a');
    EXPECT_TRUE(stating(int64_t(huge.size()), huge).empty());
}

}
