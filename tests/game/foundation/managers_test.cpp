/*
 * Checks the lifetimes of the singleton bases and the lookup of setting assets. The sample
 * singletons append a word to the shared trace when one of their hooks runs, and a test takes the
 * trace and compares it, which pins both the number and the order of the calls. Destruction
 * through DestroySelf takes effect when the frame ends, so the tests step the engine before they
 * look again. The setting tests register assets by path, or load the packaged content, and read
 * them through the same accessors as the game.
 */
#include "app/launcher.h"
#include "game/foundation/actions/cc_action_manager.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/setting_asset.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/state/game_man.h"
#include "game/ui/popup/popup_window_manager.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;

namespace {

// It outlives the single test, so the fixture clears it before each one.
std::vector<std::string> trace;

class Pantry : public ZRMonoSingleton<Pantry, endsWithSave()> {
public:
    int jars = 0;

protected:
    // Tells an instance made on demand, which has no parent yet at this point, from one placed
    // below another object in a scene.
    void Init() override { trace.push_back(object()->parent() ? "init below a parent" : "init"); }
    void Initialize() override {
        trace.push_back("initialize");
        // Instance() must already return the object while it is still being set up, or a call from
        // here would fail or start over.
        EXPECT_TRUE(Instance()) << "may ask for itself";
    }
};

class Cellar : public ZRMonoSingleton<Cellar, endsWithSave()> {
protected:
    void Initialize() override {}
};

class Library : public MonoSingleton<Library> {
public:
    void Dispose() override { trace.push_back("dispose"); }
};

class Oven : public Singleton<Oven> {
public:
    void Init() override { trace.push_back("oven"); }
};

struct SingletonTest : testing::Test {
    TestEngine engine;
    // Hands out the trace and leaves it empty, so each check sees just what happened since the
    // last one.
    std::vector<std::string> take() { return std::exchange(trace, {}); }
    void SetUp() override { trace.clear(); }
};
using Trace = std::vector<std::string>;

// Startup on an instance that is already set up must not run the hooks again: one pair of entries
// is expected although Pantry is asked for twice.
TEST_F(SingletonTest, AreMadeOnceStayAwayAfterTheirEndAndComeBackFreshWhenCleared) {
    Pantry::Instance()->jars = 5;
    Pantry::getInstance()->Startup();
    Cellar::Instance();
    EXPECT_EQ(take(), (Trace{"init", "initialize"}));
    EXPECT_EQ(find("ZRBoot")->childCount(), 2);
    EXPECT_EQ(find("ZRBoot/Pantry")->get<Pantry>()->jars, 5);

    Pantry::Instance()->DestroySelf();
    EXPECT_TRUE(Pantry::Instance()) << "until the frame ends";
    engine.step();
    // An ended singleton stays null instead of being made again, and the others are not touched.
    EXPECT_FALSE(Pantry::Instance());
    EXPECT_TRUE(Cellar::Instance());
    Initializer::ClearSingletonStatus();
    // The cleared status allows a new object, which starts with 0 jars and not with the 5 of the
    // old one.
    EXPECT_EQ(Pantry::Instance()->jars, 0);
    EXPECT_EQ(take(), (Trace{"init", "initialize"}));
}

template <int place>
class Shelf : public ZRMonoSingleton<Shelf<place>, place> {
protected:
    void Initialize() override {}
    // Each instantiation writes its own place, so the trace shows the order of destruction.
    void onDestroy() override { trace.push_back(toText(place)); }
};

// They are made in a mixed order to show that the place decides and not the age. The default place
// shows up as 43, between 2 and 44, and the shelf that outlives the save leaves no entry.
TEST_F(SingletonTest, EndWithTheSaveInTheOrderOfTheirPlacesUnlessTheyOutliveIt) {
    Shelf<endsWithSave(44)>::Instance();
    Shelf<endsWithSave()>::Instance();
    Shelf<kOutlivesSave>::Instance();
    Shelf<endsWithSave(2)>::Instance();
    Shelf<endsWithSave(1)>::Instance();
    Initializer::DestroyWithSave();
    engine.step();
    EXPECT_EQ(take(), (Trace{"1", "2", "43", "44"}));
}

// Unlike Pantry, these are available again after the frame without a call to ClearSingletonStatus.
TEST_F(SingletonTest, WithAnEndOfTheirOwnComeBackAtOnce) {
    CCActionManager::Instance()->DestroySelf();
    GameMan::Instance()->DestroySelf();
    PopupWindowManager::Instance()->DestroySelf();
    StoreManager::Instance()->DestroySelf();
    AdUtil::Instance()->DestroySelf();
    engine.step();
    EXPECT_TRUE(CCActionManager::Instance() && GameMan::Instance());
    EXPECT_TRUE(PopupWindowManager::Instance() && StoreManager::Instance() && AdUtil::Instance());
}

TEST_F(SingletonTest, PlacedInASceneAreTakenBeforeTheyWake) {
    struct Asker : Component {
        void onAwake() override { Pantry::Instance()->Startup(); }
    };
    const Ref<Object> page = create("page");
    // An inactive page keeps its components asleep until everything is in place.
    page->setActive(false);
    page->add<Asker>();
    create("pantry", page)->add<Pantry>()->jars = 7;
    page->setActive(true);
    engine.step();
    EXPECT_TRUE(page);
    EXPECT_EQ(Pantry::Instance()->jars, 7);
    // Asker wakes first and its Startup sets up the placed Pantry, which wakes only afterwards.
    // That is why "initialize" comes before "init" here, the reverse of an instance made on
    // demand.
    EXPECT_EQ(take(), (Trace{"initialize", "init below a parent"}));
}

TEST_F(SingletonTest, ActionsEndWithAnObjectThatNeverWoke) {
    const Ref<Object> hidden = create("hidden");
    hidden->setActive(false);
    bool called = false;
    CCNode::create(hidden)->runAction(
        CCSequence::create({CCDelayTime::create(0.1f), CCCallFunc::create([&] { called = true; })}));
    // The object goes before the delay of 0.1 seconds is over, and the 0.5 seconds that follow
    // would be enough for the callback if the action were still alive.
    destroyNow(hidden);
    engine.advance(0.5);
    EXPECT_FALSE(called);
}

TEST_F(SingletonTest, ThatEndedBeforeTheFirstPageStoodCanBeMadeAgain) {
    // Marks Pantry as ended without ever making one. The hooks that run after the first scene have
    // to lift that mark.
    Initializer::SetToIsDestroying<Pantry>();
    LaunchOptions options;
    options.content = CONTENT_FOLDER;
    for (const auto& hook : gameSetup(options).afterFirstScene) hook();
    EXPECT_TRUE(Pantry::Instance());
}

TEST_F(SingletonTest, ADuplicateInASceneIsDestroyedWithItsHolder) {
    const Ref<Object> first = create("first", create("holder")), second = create("second", create("other holder"));
    first->add<Pantry>()->jars = 1;
    second->add<Pantry>()->jars = 2;
    engine.step();
    // The first to wake is kept, and the later one takes its parent along.
    EXPECT_TRUE(first && !second && !find("other holder"));
    EXPECT_EQ(Pantry::Instance()->jars, 1);
    // Both copies run Init, the duplicate included. Initialize is missing even though Instance()
    // was called just before.
    EXPECT_EQ(take(), (Trace{"init below a parent", "init below a parent"}))
        << "one that awoke by itself is not set up";
    EXPECT_TRUE(engine.hasLogged("Destroy unused instances of Pantry   Boot has/have 1 child(ren)"));
}

TEST_F(SingletonTest, ADestroyedMonoSingletonIsNotMadeAgain) {
    EXPECT_EQ(Library::Instance()->object()->parent()->name(), "Boot");
    destroy(Ref<Object>(Library::Instance()->object()));
    engine.step();
    // Clearing the status brings back a ZRMonoSingleton but not a MonoSingleton whose object was
    // destroyed.
    Initializer::ClearSingletonStatus();
    EXPECT_FALSE(Library::Instance());
    const Ref<Oven> oven = Oven::Instance();
    EXPECT_EQ(oven, Oven::Instance());
    EXPECT_EQ(take(), (Trace{"dispose", "oven"}));
}

TEST_F(SingletonTest, AreNotMadeAgainWhileTheGameEnds) {
    struct Asker : Component {
        void onDestroy() override { Pantry::Instance(); }
    };
    // One asker is older than Pantry and one is younger, so the question is put at different
    // moments of the shutdown. A Pantry made by either would add a second pair to the trace.
    create("before")->add<Asker>();
    Pantry::Instance();
    create("after")->add<Asker>();
    keep(find("after"));
    engine.app().quit();
    EXPECT_EQ(take(), (Trace{"init", "initialize"}));
}

class Menu : public BaseSettingAsset<Menu> {
public:
    int dishes = 3;
    // Counts the calls of OnCreatedRuntime. It is left out of the listed fields.
    int asked = 0;
    void OnCreatedRuntime() override { ++asked; }
    FIELDS_OF(Asset, dishes)
};

TEST(SettingAsset, ASubGameGoesFirstAndAMissingAssetIsBlank) {
    TestEngine engine;
    // Nothing is registered yet, and this miss must not be remembered, since the same call finds
    // an asset further down.
    EXPECT_FALSE(SettingReader::ScriptableObject());
    EXPECT_TRUE(engine.hasLogged("-> SettingAsset"));
    auto add = [](const char* path, const char* game) {
        auto asset = std::make_unique<SettingAsset>();
        asset->GameName = game;
        resources().add(path, std::move(asset));
    };
    add("SettingAsset", "main");
    add("SubGameSettingAsset", "sub");
    // Both assets are present, and the one of the sub game wins although it was added last.
    EXPECT_EQ(SettingReader::ScriptableObject()->GameName, "sub");

    EXPECT_EQ(Menu::Instance()->dishes, 3);
    Menu::Instance()->dishes = 4;
    EXPECT_EQ(Menu::Instance()->dishes, 4);
    // OnCreatedRuntime runs at every Instance(), and the call in this check is the fourth. The
    // changed dishes show that it is the same object each time.
    EXPECT_EQ(Menu::Instance()->asked, 4);
}

TEST(SettingAsset, ThePackagedOnesStayOnThisMachine) {
    TestEngine engine({.classes = registerGame, .content = {SOURCE_FOLDER "/content"}});
    const auto settings = SettingReader::ScriptableObject();
    ASSERT_TRUE(settings);
    EXPECT_EQ(settings->PingUrl(), "127.0.0.1");
    EXPECT_TRUE(settings->GetCurrent() && !settings->isLoadFromAssetBundle);
}

// The base address depends on the source and, for the CDN, on the deploy target too. The ping
// target is the bare host, without scheme, port or path.
TEST(SettingAsset, WebResourcesHaveAnAddressForEverySource) {
    TestEngine engine;
    SettingAsset s;
    s.LocalBaseUrl = "http://10.0.0.7:80";
    s.CDNBaseUrl = "https://cdn.example/x";
    s.InstantGameCDN = "https://instant";
    s.RootFolder = "root";
    using From = SettingAsset::WebResLoadFrom;
    struct {
        From from;
        DeployTargetEnum target;
        const char *base, *ping;
    } cases[] = {{From::LocalServer, DeployTargetEnum::Oppo, "http://10.0.0.7:80/root//", "10.0.0.7"},
                 {From::CDNServer, DeployTargetEnum::Oppo, "https://cdn.example/x/root//", "cdn.example"},
                 {From::CDNServer, DeployTargetEnum::InstantGame, "https://instant/CUS%252F", "cdn.example"}};
    for (const auto& c : cases) {
        s.ResLoadFrom = c.from;
        s.DeployTarget = c.target;
        EXPECT_EQ(s.GetBaseUrl(), c.base);
        EXPECT_EQ(s.PingUrl(), c.ping);
    }
}

}
