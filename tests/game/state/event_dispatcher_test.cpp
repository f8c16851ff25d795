#include "game/state/events/event_dispatcher.h"

#include "tests/support/test_engine.h"

namespace {
using engine::Any;
using namespace zr;

struct Listener : engine::Component {
    std::string* heard = nullptr;
    void hear(const Any& argument) { *heard += name() + argument.get<std::string>() + " "; }
};

class EventDispatcherTest : public testing::Test {
protected:
    engine::Ref<Listener> listener(const char* name) {
        auto made = engine::create(name)->add<Listener>();
        made->heard = &heard;
        return made;
    }
    std::string take() { return std::exchange(heard, ""); }

    TestEngine game;
    engine::Ref<EventDispatcher> bus = EventDispatcher::getInstance();
    std::string heard;
};

TEST_F(EventDispatcherTest, CallsEachListenerOnceInTheOrderOfSubscription) {
    const auto a = listener("a"), b = listener("b");
    const auto subscribe = [&](auto& who) { bus->addEventListener(REFRESH_BOOST, {who.get(), &Listener::hear}); };
    subscribe(a);
    subscribe(b);
    subscribe(a);  // again: it moves to the end
    bus->dispatchEvent(REFRESH_BOOST, "1");
    bus->dispatchEvent(BOOST_ADDED, "2");
    EXPECT_EQ(take(), "b1 a1 ");

    bus->removeEventListener(REFRESH_BOOST, {b.get(), &Listener::hear});
    bus->dispatchEvent(REFRESH_BOOST, "3");
    EXPECT_EQ(take(), "a3 ");
}

TEST_F(EventDispatcherTest, ChangesDuringADispatchCountForTheNextOne) {
    const auto late = listener("late");
    EventListener once, other;
    other = [&](const Any&) { heard += "other "; };
    once = [&](const Any&) {
        heard += "once ";
        bus->removeEventListener(ICON_REFRESH, once);
        bus->removeEventListener(ICON_REFRESH, other);
        bus->addEventListener(ICON_REFRESH, {late.get(), &Listener::hear});
    };
    bus->addEventListener(ICON_REFRESH, once);
    bus->addEventListener(ICON_REFRESH, other);
    bus->dispatchEvent(ICON_REFRESH);
    EXPECT_EQ(take(), "once other ");
    bus->dispatchEvent(ICON_REFRESH, "2");
    EXPECT_EQ(take(), "late2 ");
}

TEST_F(EventDispatcherTest, ADeadListenerIsPassedOver) {
    const auto popup = listener("popup"), page = listener("page");
    bus->addEventListener(DIALOG_CLOSE, [&](const Any&) { engine::destroyNow(popup->object()); });
    bus->addEventListener(DIALOG_CLOSE, {popup.get(), &Listener::hear});  // dies within the dispatch
    bus->addEventListener(DIALOG_CLOSE, {page.get(), &Listener::hear});
    bus->dispatchEvent(DIALOG_CLOSE, "1");
    EXPECT_EQ(take(), "page1 ");
    engine::destroy(page->object());
    game.step();
    bus->addEventListener(DIALOG_POPUP, {page.get(), &Listener::hear});
    bus->dispatchEvent(DIALOG_POPUP, "2");
    EXPECT_EQ(take(), "");
}

TEST_F(EventDispatcherTest, ListenersGetTheValueThatTheEventCarries) {
    struct Hearer : engine::Component {
        std::string* heard = nullptr;
        void round(int mapId) { *heard += engine::concat("map", mapId, " "); }
        void anyRound() { *heard += "round "; }
        void search(std::optional<bool> isAuto) { *heard += isAuto ? *isAuto ? "auto " : "asked " : "none "; }
    };
    const auto hearer = engine::create("hearer")->add<Hearer>();
    hearer->heard = &heard;
    const Subscriptions all{on<ROUND_REFRESHED>(hearer.get(), &Hearer::round),
                            on<ROUND_REFRESHED>(hearer.get(), &Hearer::anyRound),
                            on<FIND_LATEST_FRAGMENT>(hearer.get(), &Hearer::search)};
    subscribe(all);
    dispatch<ROUND_REFRESHED>(5);
    dispatch<FIND_LATEST_FRAGMENT>();
    dispatch<FIND_LATEST_FRAGMENT>(true);
    EXPECT_EQ(take(), "map5 round none auto ");
    bus->dispatchEvent(ROUND_REFRESHED, "7");  // ids come as text too, or not at all
    bus->dispatchEvent(ROUND_REFRESHED);
    EXPECT_EQ(take(), "map7 round map0 round ");

    unsubscribe({on<ROUND_REFRESHED>(hearer.get(), &Hearer::anyRound)});  // made anew, and found
    dispatch<ROUND_REFRESHED>(8);
    EXPECT_EQ(take(), "map8 ");
    engine::destroyNow(hearer->object());
    dispatch<ROUND_REFRESHED>(9);
    EXPECT_EQ(take(), "");
}

// What must not compile, for those who change the checks.
static_assert(isValueOf<int, int> && isValueOf<std::string, char[3]> && isValueOf<std::optional<bool>>);
static_assert(!isValueOf<int, std::string> && !isValueOf<int, bool*> && !isValueOf<bool, int> &&
              !isValueOf<int, bool> && !isValueOf<int>);
static_assert(!isValueOf<std::string, int> && !isValueOf<void, int> && !isValueOf<int, int, int>);

TEST(CommonEvent, NumbersAreFixed) {
    const std::pair<CommonEvent, int> known[] = {
        {EVENT_HIDE, 0},           {ENERGY_CHANGED, 97},          {ISLAND_CHECK_NEXT, 171},
        {DIALOG_POPUP, 366},       {COIN_OR_POWERCHANGE, 389},    {AFTER_TRIGGER_BACK_EVENT, 383},
        {trigger_back_event, 397}, {WholeDiamondFoodClicked, 409}};
    for (auto [event, number] : known) EXPECT_EQ(event, number);
}

}
