/*
 * Sends taps and drags through a test page and checks who hears them: listeners on canvas objects,
 * listeners on colliders, and a list whose items take the drag themselves. The first two tests let
 * each handler append to one string, so that the order of calls is compared along with the
 * receivers.
 */
#include "game/foundation/input/event_trigger_listener.h"

#include "engine/ui/collider.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/input/collider_event_trigger_listener.h"
#include "game/ui/input/drag_scroll_rect.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(EventTriggerListener, CallInOrderWithTheirOwnObjectAndLetEventsThroughWhileSwitchedOff) {
    Page page;
    const Ref<Object> row = Page::box("row", page.canvas, {0, 0}, {400, 200});
    const Ref<Object> item = Page::box("item", row, {0, 0}, {200, 200});
    // The picture has no listener, so the tap climbs to the nearest parent with one. The row hears
    // it only while the listener of the item is switched off.
    Page::image("picture", item, {0, 0}, {100, 100});
    std::string said;
    for (const auto& object : {row, item}) {
        const auto listener = EventTriggerListener::Get(object);
        for (const char* order : {"1 ", "2 "})
            listener->OnClick.add(
                [&said, order](const Ref<Object>& self, PointerEvent&) { said += self->name() + order; });
        listener->OnVestaClick.add([&said] { said += "v "; });
    }
    page.tap("picture");
    EXPECT_EQ(std::exchange(said, ""), "item1 item2 v ");
    EventTriggerListener::Get(item)->setEnabled(false);
    page.tap("picture");
    EXPECT_EQ(std::exchange(said, ""), "row1 row2 v ");
    EventTriggerListener::Get(item)->setEnabled(true);
    page.tap("picture");
    EXPECT_EQ(said, "item1 item2 v ");
}

TEST(ColliderEventTriggerListener, HearThePressThroughSilentThingsAndTheReleaseAnywhere) {
    Page page;
    std::string said;
    for (const char* name : {"far", "near", "silent"}) {
        const Ref<Object> thing = create(name);
        thing->add<BoxCollider2D>();
        if (thing->name() == "silent") continue;
        const auto listener = ColliderEventTriggerListener::Get(thing);
        listener->OnClick.add([&said](auto& self) { said += self->name() + " click "; });
        listener->OnDown.add([&said](auto& self) { said += self->name() + " down "; });
        listener->OnUp.add([&said](auto& self) { said += self->name() + " up "; });
    }
    page.step();
    // The colliders lie at the same place, so the test asks the engine for their order instead of
    // assuming it, and expects the first one that has a listener.
    const auto order = collidersAlong({0, 0});
    const std::string top = order[0]->name() == "silent" ? order[1]->name() : order[0]->name();
    page.press(Vec2(960, 540));
    EXPECT_EQ(std::exchange(said, ""), top + " click " + top + " down ");
    // The pointer leaves the object before the release, yet the object that was pressed still gets
    // its up event.
    page.move(Vec2(100, 100));
    page.release();
    EXPECT_EQ(said, top + " up ");
}

TEST(DraggedItems, ScrollTheirListUntilItIsSwitchedOff) {
    Page page;
    const Ref<Object> viewport = Page::image("viewport", page.canvas, {0, 0}, {400, 400})->object();
    const Ref<Object> content = Page::box("content", viewport, {0, 0}, {400, 1000});
    const auto list = viewport->add<ScrollView>();
    list->content = content;
    // Without inertia the content moves only with the pointer, so the positions can be compared
    // exactly.
    list->horizontal = list->inertia = false;
    const Ref<Object> item = Page::image("item", content, {0, 0}, {200, 100})->object();
    EventTriggerListener::Get(item);  // takes the drag, as every tappable thing does
    item->add<DragScrollRect>();
    page.step();

    const auto at = [&] { return content->rect()->anchoredPosition().y; };
    page.press(item);
    page.move(Vec2(960, 560));
    page.move(Vec2(960, 600));
    const float moved = at();
    EXPECT_GT(moved, 20);
    // Switching the list off ends its part in the drag for good. Later moves are ignored even
    // after it is on again, until a new press starts another drag.
    list->setEnabled(false);
    page.move(Vec2(960, 620));
    list->setEnabled(true);
    page.move(Vec2(960, 660));
    EXPECT_FLOAT_EQ(at(), moved) << "the rest of this drag is not for the list";
    page.release();
    page.press(item);
    page.move(Vec2(960, 640));
    page.move(Vec2(960, 680));
    EXPECT_GT(at(), moved + 20);
}

}
