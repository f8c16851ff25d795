/*
 * Checks the play time, page time and chosen items that BMUtils records. The tests move a
 * simulated clock with engine.step, send pause and advert events, and then read the totals, so no
 * real waiting is involved. A game is started before levels or pages are timed.
 */
#include "game/services/analytics/bm_utils.h"

#include "tests/game/services/services_fixture.h"

using namespace zr;

namespace {

struct BMUtilsTest : ServicesTest {
    engine::Ref<BMUtils> context = BMUtils::getInstance();
};

TEST_F(BMUtilsTest, LeavesOutBackgroundAndAdverts) {
    context->StartGame("MainApp");
    context->StartMiniGame("5011");
    engine.step(10);
    engine.app().setPaused(true);
    engine.step(60);
    engine.app().setPaused(false);
    engine.step(5);
    TSNative::Instance()->OnRewardedVideoStart("key", 0, "");
    engine.step(30);
    TSNative::Instance()->OnRewardedVideoClose("key", 0, "");
    TSNative::Instance()->OnInterstitialStart("");
    engine.step(7);
    TSNative::Instance()->OnInterstitialClose("");
    engine.step(2);
    context->EndMiniGame("5011");
    // 10 + 5 + 2 seconds count; the 60 paused and the 30 and 7 spent in adverts do not.
    EXPECT_EQ(context->m_PlayMiniGametime, 17);
    EXPECT_EQ(context->playtime(), 17);

    context->StartMiniGame("5012");
    engine::clock().utcMilliseconds -= 3'600'000;
    context->EndMiniGame("5012");
    EXPECT_EQ(context->m_PlayMiniGametime, 0) << "a clock that goes back takes nothing away";
}

TEST_F(BMUtilsTest, IsBookedOnPages) {
    context->StartGame("game");
    context->EnterPage("main", "");
    engine.step(12);
    context->EnterPage("level", "main");
    engine.step(3);
    context->EnterPage("main", "level");
    engine.step(1);
    // Leaving for an empty page books the last second, so main gets 12 + 1 = 13.
    context->EnterPage("", "main");
    EXPECT_EQ(context->GetPagePlayTimeDictString(), "{main:13,level:3,}");
}

TEST_F(BMUtilsTest, ChosenItemsAreKeptInOrder) {
    // The empty key and the second "shoe" are dropped; a repeated key keeps its first place.
    for (const char* key : {"hat.red", "shoe", "hat.blue", "", "shoe"}) context->AddSelectedItemsToList(key);
    context->removeItemsFromList("nothing");
    EXPECT_EQ(context->GetAllRecordSelectedItemsKey(), (std::vector<std::string>{"hat.red", "shoe", "hat.blue"}));
    context->ClearItemKeyByCategory("hat");
    EXPECT_EQ(context->GetAllRecordSelectedItemsKey(), std::vector<std::string>{"shoe"});
}

}
