/*
 * Exercises several foundation helpers from the outside: ciphers, the hidden tap command, the
 * queue of actions, long scroll lists and the click effect. Each test builds what it needs in its
 * own engine or page, advances it by frames or seconds and then looks at the text collected by
 * callbacks or at the objects found by name. The ciphers are plain calls and need no engine.
 */
#include "engine/draw/particles.h"
#include "engine/draw/screen.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/foundation/coroutine_manager.h"
#include "game/foundation/effects/mouse_effect.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/scroll_adaptor.h"
#include "game/foundation/util/crypt_utils.h"
#include "game/foundation/util/runtime_debug.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

// Every kind must hide the text, restore it exactly, multi-byte characters included, and refuse a
// key of the wrong length.
TEST(Ciphers, GiveBackWhatTheyHid) {
    using TAMSOR::CryptUtils;
    struct {
        CryptUtils::EncryptType type;
        const char *key, *vector;
    } kinds[] = {{CryptUtils::EncryptType::C, "123456789012345678901234", "12345678"},
                 {CryptUtils::EncryptType::C, "1234567890123456", "12345678"},
                 {CryptUtils::EncryptType::T, "1234567890123456", "1234567890123456"}};
    for (const auto& k : kinds) {
        for (const std::string text : {"", "soup", "Crème brûlée 焼きそば"}) {
            const std::string secret = CryptUtils::Encrypt(text, k.key, k.vector, k.type);
            EXPECT_NE(secret, text);
            EXPECT_EQ(CryptUtils::Decrypt(secret, k.key, k.vector, k.type), text);
        }
        EXPECT_THROW(CryptUtils::Encrypt("soup", "short", k.vector, k.type), std::invalid_argument);
        // Text that is no ciphertext must end in an exception, not in a garbled result.
        EXPECT_THROW(CryptUtils::Decrypt("no secret", k.key, k.vector, k.type), std::invalid_argument);
    }
}

TEST(HiddenCommand, FlipsWhenItsPlacesAreTappedInOrder) {
    Page page;
    std::string said;
    const float w = float(screen().width), h = float(screen().height);
    using enum CommandPosEnum;
    RuntimeDebug::CreateRuntimeCommand("Switcher", {LeftTop, RightTop, RightBottom, LeftTop},
                                       [&](bool on) { said += on ? "on " : "off "; });
    page.step();
    const Vec2 leftTop{9, h - 9}, rightTop{w - 9, h - 9}, rightBottom{w - 9, 9};
    // The third tap should have been RightBottom, index 2 of the places. It fails the first try
    // but already counts as place 0 of the second, so the two taps after it reach places 1 and 2
    // and one more LeftTop completes the command.
    for (const Vec2 at : {leftTop, rightTop, leftTop, rightTop, rightBottom}) page.tap(at);
    EXPECT_EQ(said, "");
    EXPECT_TRUE(page.hasLogged("failed: RightBottom    <----2")) << "the wrong tap was the first of the next try";
    page.tap(leftTop);
    EXPECT_EQ(said, "on ");
}

TEST(QueuedWork, RunsOnceAFrameForEachNameAndAtOnceWhenImmediate) {
    TestEngine engine;
    const auto runner = create("runner")->add<TAMSOR::CoroutineRunner>();
    std::string said;
    // The character is captured by value because the action runs after say has returned.
    auto say = [&](char c) { return [&said, c] { said += c; }; };
    // Both actions share a name, so a frame runs one of them: '1' comes in the first step and '2'
    // has to wait.
    for (char c : {'1', '2'}) runner->AddActionToQueue("a", say(c));
    runner->AddActionToQueue("b", say('x'));
    // An immediate action that adds another one must still see it run in the same frame, ahead of
    // the queues.
    runner->AddActionToImmediate([&] { runner->AddActionToImmediate(say('!')); });
    engine.step();
    EXPECT_EQ(said, "!1x");
    // This drops the waiting '2', so the next frame adds nothing.
    runner->ClearQueue("a");
    engine.step();
    EXPECT_EQ(said, "!1x");
}

struct Dish : ScrollItemDataBase {
    explicit Dish(int number) : number(number) {}
    int number;
};
class DishView : public ScrollListItem {
public:
    // The row number becomes the object's name, which lets the test find a row by searching for
    // it.
    void Refresh() override { object()->setName(concat("dish ", row<Dish>()->number)); }
};
class Menu : public ScrollAdaptorBase {
    void InitAllListItem() override {
        for (int i = 0; i < 100; ++i) mDataArray.push_back(std::make_shared<Dish>(i));
    }
};

TEST(LongLists, ShowOnlyTheRowsInSight) {
    Page page;
    const Ref<Object> list = Page::box("list", page.canvas, {0, 0}, {300, 500});
    const Ref<ScrollView> view = list->add<ScrollView>();
    view->viewport = list;
    view->content = Page::box("content", list, {0, 0}, {300, 500});
    // With the pivot at the top edge the content keeps its top in place when its height changes.
    view->content->rect()->setPivot({0.5f, 1});
    const Ref<Object> item = Page::box("item", view->content, {0, 0}, {300, 90});
    item->add<DishView>();
    // The item is the pattern for the rows and must not show up as a row itself.
    item->setActive(false);
    const auto menu = list->add<Menu>();
    menu->scrollDir = ScrollDir::Vertical;
    menu->itemPrefab = item;
    page.steps(3);
    EXPECT_TRUE(view->vertical && !view->horizontal);
    view->setNormalizedPosition({0, 1});
    page.step();
    // Five rows of 90 take 450 of the 500 units in sight, so rows 0 to 4 are there at the top.
    EXPECT_TRUE(find("dish 0") && find("dish 4"));
    // A hundred rows exist as data, but only a few may have objects.
    EXPECT_LT(view->content->childCount(), 12);
    view->setNormalizedPosition({0, 0});
    page.steps(3);
    EXPECT_TRUE(find("dish 99") && !find("dish 0"));
}

TEST(ClickEffect, SparklesWhereNothingWasTapped) {
    Page page;
    InputManager::getInstance();
    auto burst = std::make_unique<Template>();
    burst->tree = parseJson(R"({"name": "burst", "children": [
        {"name": "a", "components": [{"type": "ParticleSystem", "loop": false, "duration": 0.1, "life": [0.1, 0.1]}]}]})");
    // The reference is taken first because the next line moves the owner away.
    const Ref<Template> eff = burst.get();
    resources().add("burst.prefab", std::move(burst));
    create("effect")->add<MouseEffect>()->eff = eff;
    page.step();
    page.tap(Vec2(1060, 540));
    const Ref<Object> shown = find("burst");
    ASSERT_TRUE(shown);
    // The middle of the screen is at 960 pixels and a unit is 100 pixels, so (1060 - 960) / 100 =
    // 1.
    EXPECT_NEAR(shown->position().x, 1, 1e-4f);
    EXPECT_EQ(shown->getInChildren<ParticleSystem>()->sortingLayer(), "PopupUI2");
    page.advance(0.5);
    // The object must still exist but be inactive, which tells recycling from destruction.
    EXPECT_TRUE(shown && !shown->isActive()) << "back in its pool";
}

}
