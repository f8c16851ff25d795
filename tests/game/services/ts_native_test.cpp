#include <thread>

#include "game/services/native/qv_application.h"
#include "game/services/native/ts_native_platforms.h"
#include "tests/game/services/services_fixture.h"

using namespace zr;

namespace {

struct TSNativeTest : ServicesTest {
    engine::Ref<TSNative> native = TSNative::Instance();
    engine::Ref<QVApplication> receiver = engine::create("receiver")->add<QVApplication>();
    std::vector<std::string> heard;
    std::vector<std::string> take() { return std::exchange(heard, {}); }
    using Heard = std::vector<std::string>;

    auto text(std::string name) {
        return [this, name](const std::string& value) { heard.push_back(name + ":" + value); };
    }
    auto video(std::string name) {
        return [this, name](const std::string& key, int tag, const std::string& value) {
            heard.push_back(engine::concat(name, ":", key, ":", tag, ":", value));
        };
    }
};

TEST_F(TSNativeTest, EveryMessageFindsItsEvent) {
    native->OnInterstitialStart.add(text("start"));
    native->OnInterstitialClose.add(text("close"));
    native->OnRewardedVideoStart.add(video("video"));
    native->OnRewardedVideoReward.add(video("reward"));
    native->OnRewardedVideoClose.add(video("end"));
    native->OnAdsClick.add(
        [this](int kind, const std::string& rest) { heard.push_back(engine::concat("click", kind, ":", rest)); });
    native->OnIapFail.add(text("iapFail"));
    native->OnFeedListHide.add([this] { heard.push_back("feedHidden"); });
    native->OnBannerLoadFail.add(text("bannerFail"));
    native->onTrimMemory.add(text("trim"));
    receiver->onMoreGameEventCallback.add([this](MoreGameEvent e) { heard.push_back(engine::concat("more", int(e))); });
    native->handleMessageExtra.add(
        [this](int code, const std::string& raw) { heard.push_back(engine::concat("extra", code, ":", raw)); });
    const std::pair<const char*, Heard> cases[] = {
        {"5#$#abc#$#119", {"start:abc"}},
        {"5#$#abc#$#120", {"close:abc"}},
        {"5#$#abc", {}},
        {"5#$#abc#$#120#$#", {}},
        {"five#$#abc#$#120", {}},
        {"5#$#abc#$#", {}},
        {"0#$#local#$#54", {"video::0:local"}},
        {"1#$#local#$#53", {"reward::1:local"}},
        {"1#$##$#55", {"end::1:"}},
        {"0#$#3|tower#$#122", {"click3:tower"}},
        {"0#$#2#$#122", {"click2:"}},
        {"0#$#x|tower#$#122", {}},
        {"0#$##$#122", {}},
        {"0#$#a#$#129", {"iapFail:a"}},
        {"0#$##$#142", {"feedHidden"}},
        {"0#$#b#$#181", {"bannerFail:b"}},
        {"0#$#c#$#10010", {"trim:c"}},
        {"0#$##$#70", {"more2"}},
        {"0#$##$#109", {}},
        {"7#$#d#$#4711", {"extra4711:7#$#d#$#4711"}},
    };
    for (const auto& [message, expected] : cases) {
        native->Native_Callback(message);
        EXPECT_EQ(take(), expected) << message;
    }
}

TEST_F(TSNativeTest, AnswersGoToWhoAsked) {
    auto hear = [this](std::string who) {
        return [this, who](int tag, const std::string& value) { heard.push_back(engine::concat(who, tag, value)); };
    };
    native->CallAction_Void_Callback(4002, 0, "", hear("first"));
    native->CallAction_Void_Callback(8888, 0, "", hear("last"));
    native->Native_Callback("1#$#a#$#4002");
    native->Native_Callback("1#$#b#$#4002");
    EXPECT_EQ(take(), Heard{"first1a"}) << "each waits for one answer";
    native->Native_Callback("-1#$#c#$#-1");
    native->Native_Callback("-1#$#d#$#-1");
    EXPECT_EQ(take(), (Heard{"last-1c", "last-1d"})) << "answers without an action go to the newest";

    // A handler that asks again inside its answer waits for the next one.
    native->CallAction_Void_Callback(
        4003, 0, "", [&](int, const std::string&) { native->CallAction_Void_Callback(4003, 0, "", hear("again")); });
    native->Native_Callback("1#$#e#$#4003");
    native->Native_Callback("1#$#f#$#4003");
    EXPECT_EQ(take(), Heard{"again1f"});
}

TEST_F(TSNativeTest, MessagesArriveFromAnyThreadInOrderAndOnlyInALaterFrame) {
    native->OnInterstitialClose.add(text("close"));
    std::thread([] {
        for (const char* value : {"1", "2", "3"})
            engine::sendFromHost("_TSLibraryVesta_", "Native_Callback", engine::concat("0#$#", value, "#$#120"));
    }).join();
    EXPECT_EQ(take(), Heard{});
    engine.step();
    EXPECT_EQ(take(), (Heard{"close:1", "close:2", "close:3"}));
}

class Listener : public engine::Component {
public:
    std::vector<std::string> heard;
    void OnWeather(std::string text) { heard.push_back(std::move(text)); }
    void fields(engine::Fields& f) override { f.message("OnWeather", &Listener::OnWeather); }
};

TEST_F(TSNativeTest, ABroadcastReachesEveryObjectAndKeepsItsCommas) {
    const auto one = engine::create("one")->add<Listener>(), two = engine::create("two")->add<Listener>();
    native->Native_Callback("0#$#OnWeather,rain, later sun#$#56");
    native->Native_Callback("0#$#OnWeather#$#56");
    EXPECT_EQ(one->heard, Heard{"rain, later sun"});
    EXPECT_EQ(two->heard, one->heard);
}

TEST_F(TSNativeTest, APurchaseIsRememberedAndRemovesAdverts) {
    native->OnInAppPurchaseRetrySuccess.add(text("late"));
    native->Native_Callback("0#$#gems.small#$#11");
    EXPECT_EQ(take(), Heard{"late:gems.small"});
    EXPECT_TRUE(native->IsInAppPurchased("gems.small"));
    EXPECT_TRUE(native->IsAdsRemoved());
    EXPECT_FALSE(native->IsInterstitialReady());
    EXPECT_TRUE(native->IsRewardedVideoReady());
    EXPECT_FALSE(native->IsRewardedVideoReady(true));
    EXPECT_EQ(asked(35).size(), 1u) << "the banner goes";

    native->CallAction_Void_Callback(11, 0, "", [this](int, const std::string& value) { heard.push_back(value); });
    native->Native_Callback("0#$#gems.big#$#11");
    EXPECT_EQ(take(), Heard{"gems.big"}) << "who asked goes before the late event";
}

TEST_F(TSNativeTest, ARewardIsEarnedOnlyByWatching) {
    struct {
        const char* what;
        bool watches, earned;
    } cases[] = {{"left early", false, false}, {"watched", true, true}, {"left early, after a reward", false, false}};
    auto& stage = dynamic_cast<backstage::ScriptedStage&>(host->stage());
    for (const auto& c : cases) {
        stage.watches = c.watches;
        bool closed = false;
        native->OnRewardedVideoClose = [&](const std::string& key, int, const std::string&) {
            closed = true;
            EXPECT_EQ(key, "DailyTaskGoToAD");
        };
        native->ShowRewardedVideo("DailyTaskGoToAD", true);
        engine.until([&] { return closed; }, 1);
        EXPECT_EQ(native->IsRewardItemUnlocked("DailyTaskGoToAD"), c.earned) << c.what;
    }
    EXPECT_FALSE(native->IsRewardItemUnlocked("never shown"));
}

TEST_F(TSNativeTest, WithoutAVideoItSaysWhy) {
    std::vector<int> reasons;
    native->OnRewardedVideoNotReady.add([&](int reason) { reasons.push_back(reason); });
    host->advertsReady = false;
    native->ShowRewardedVideo("key");
    setOnline(false);
    native->ShowRewardedVideo("key");
    EXPECT_EQ(reasons, (std::vector{2, 1}));
    EXPECT_TRUE(asked(51).empty());
}

TEST_F(TSNativeTest, ConsentIsGivenOnlyInWords) {
    using enum GDPRConsentStatus;
    const std::pair<const char*, GDPRConsentStatus> cases[] = {{"10", NO_USER_CONSENT},
                                                               {"11", HAS_USER_CONSENT},
                                                               {"00", SDK_NOT_INITIALIZED},
                                                               {"01", SDK_NOT_INITIALIZED},
                                                               {"", SDK_NOT_INITIALIZED}};
    for (const auto& [answer, status] : cases) {
        host->consent = answer;
        EXPECT_EQ(native->GetGDPRAdsConsent(), status) << '"' << answer << '"';
    }
}

TEST_F(TSNativeTest, TextsForTheHostAreBuiltAsItReadsThem) {
    native->Start();
    native->ShowBanner("id", '5', -2, -1);
    native->OpenURL("http://a", true);
    native->ShowMessageBox("title", "text");
    native->PromptForRating("t", "m", "u", true);
    native->FirstTimeRating("", "m", "u");
    native->ShowAwardDialog("app", "url");
    native->UpdateMoreGameData("app");
    const std::pair<int, const char*> cases[] = {{12, "5,-2,-1,0,0,id,0,0"},
                                                 {1, "http://a|||1"},
                                                 {7, "title|text"},
                                                 {23, "t,m,u,1"},
                                                 {124, ",m,u"},
                                                 {29, "app|url"},
                                                 {21, ",0,app"}};
    for (const auto& [action, expected] : cases) EXPECT_EQ(asked(action), Heard{expected}) << action;
    EXPECT_EQ(native->GetBannerRealSize('1').x, 320);
    EXPECT_EQ(native->GetBannerRealSize('1').y, 50);
    EXPECT_FALSE(engine.app().hasQuit());
}

TEST_F(TSNativeTest, ABannerBeforeTheStartQuitsTheGame) {
    native->ShowBanner("id", '5', 0, 0);
    engine.step();
    EXPECT_TRUE(engine.app().hasQuit());
    EXPECT_TRUE(asked(12).empty());
}

TEST_F(TSNativeTest, ClicksThatFollowTooSoonDoNotCount) {
    EXPECT_TRUE(TSNative::CanClick("key", 0.5f));
    engine.step(0.3);
    EXPECT_FALSE(TSNative::CanClick("key", 0.5f));
    EXPECT_TRUE(TSNative::CanClick("other", 0.5f));
    engine.step(0.3);
    EXPECT_TRUE(TSNative::CanClick("key", 0.5f)) << "measured from the one that counted";
}

TEST_F(TSNativeTest, RemembersTheFirstRunAndMakesFolders) {
    native->Start();
    EXPECT_TRUE(native->IsFirstRunAfterInstall());
    native->Start();
    EXPECT_FALSE(native->IsFirstRunAfterInstall());

    const std::string root = engine::folders().persistent;
    EXPECT_EQ(native->GetCachesFolderPath(""), root + "/");
    EXPECT_EQ(native->GetWritableFolderPath("a/b"), root + "/a/b/");
    EXPECT_TRUE(engine::files::isFolder(root + "/a/b"));
    EXPECT_TRUE(native->IsPathExist("a//b"));
    EXPECT_FALSE(native->IsPathExist("a/c"));
}

TEST_F(TSNativeTest, ThereIsOneReceiver) {
    const auto second = engine::create("second")->add<QVApplication>();
    engine.step();
    EXPECT_FALSE(second);
    EXPECT_EQ(QVApplication::AppInstance(), receiver);
    EXPECT_EQ(receiver->name(), "_TSLibraryVesta_");
}

TEST_F(TSNativeTest, OtherSurroundingsAnswerWithFixedValues) {
    TSNative_H5 page;
    EXPECT_EQ(page.GetChannelName(), "UNKNOWN_H5");
    const std::string id = page.GetDeviceUID();
    EXPECT_EQ(id.size(), 36u);
    EXPECT_EQ(TSNative_H5().GetDeviceUID(), id);
    EXPECT_EQ(page.GetBannerRealSize('2').x, 300);
    EXPECT_EQ(page.GetBannerRealSize('5').x, 0);
    EXPECT_FALSE(page.IsRewardedVideoReady());
    EXPECT_EQ(TSNative_IOS().GetChannelName(), "APP_STORE");
}

}
