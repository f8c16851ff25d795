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
    dispatch(REFRESH_BOOST, "1");
    dispatch(BOOST_ADDED, "2");
    EXPECT_EQ(take(), "b1 a1 ");

    bus->removeEventListener(REFRESH_BOOST, {b.get(), &Listener::hear});
    dispatch(REFRESH_BOOST, "3");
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
    dispatch(ICON_REFRESH);
    EXPECT_EQ(take(), "once other ");
    dispatch(ICON_REFRESH, "2");
    EXPECT_EQ(take(), "late2 ");
}

TEST_F(EventDispatcherTest, ADeadListenerIsPassedOver) {
    const auto popup = listener("popup"), page = listener("page");
    bus->addEventListener(DIALOG_CLOSE, [&](const Any&) { engine::destroyNow(popup->object()); });
    bus->addEventListener(DIALOG_CLOSE, {popup.get(), &Listener::hear});  // dies within the dispatch
    bus->addEventListener(DIALOG_CLOSE, {page.get(), &Listener::hear});
    dispatch(DIALOG_CLOSE, "1");
    EXPECT_EQ(take(), "page1 ");
    engine::destroy(page->object());
    game.step();
    bus->addEventListener(DIALOG_POPUP, {page.get(), &Listener::hear});
    dispatch(DIALOG_POPUP, "2");
    EXPECT_EQ(take(), "");
}

TEST(CommonEvent, NumbersAreFixed) {
    const std::pair<CommonEvent, int> known[] = {
        {EVENT_HIDE, 0},           {ENERGY_CHANGED, 97},          {ISLAND_CHECK_NEXT, 171},
        {DIALOG_POPUP, 366},       {COIN_OR_POWERCHANGE, 389},    {AFTER_TRIGGER_BACK_EVENT, 383},
        {trigger_back_event, 397}, {WholeDiamondFoodClicked, 409}};
    for (auto [event, number] : known) EXPECT_EQ(event, number);
}

}
