/*
 * Plays fingers on a page and checks who hears of them. The input takes presses, moves and
 * releases, a step turns them into events, and an event goes from the graphic that was hit up to
 * the nearest enabled receiver of its kind. Ear adds what it hears to the shared string heard,
 * which has to be emptied before each case. The last tests look at the touches themselves and at
 * colliders in the world.
 */
#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "tests/support/test_page.h"

using namespace engine;

namespace {

std::string heard;

/// Notes what it hears: "name:kind ", with a "*" while the pointer is dragging.
class Ear : public Component, public PointerReceiver {
public:
    // When false, the four drag kinds pass this ear by and go to the next receiver above, while
    // enter, down, up and click still stop here.
    bool drags = true;
    std::function<void(PointerKind)> then;
    bool receives(PointerKind kind) const override {
        using enum PointerKind;
        return drags || (kind != PotentialDrag && kind != BeginDrag && kind != Drag && kind != EndDrag);
    }
    void onPointer(PointerKind kind, PointerEvent& event) override {
        // Indexed by the value of the kind, so the names must stay in the order of PointerKind.
        // "hold" is PotentialDrag, which comes with the press, before the pointer has moved.
        constexpr const char* kNames[] = {"enter", "exit", "down", "hold", "begin", "drag", "end", "up", "click"};
        heard += name() + ":" + kNames[int(kind)] + (event.dragging ? "* " : " ");
        // Comes after the note, so a kind is on record even if the callback destroys this ear.
        if (then) then(kind);
    }
};

/// A field that hears everything, on it a key that hears no drags, and a label without ears on the key.
struct Desk : Page {
    Ref<Image> field = image("field", canvas, {0, 0}, {600, 600});
    Ref<Image> key = image("key", field->object(), {0, 0}, {200, 200});
    Ref<Image> label = image("label", key->object(), {0, 0}, {100, 50});
    Ref<Ear> fieldEar = field->object()->add<Ear>(), keyEar = key->object()->add<Ear>();
    // onKey is the middle of all three images and so hits the label. besideKey is 150 further
    // right, past the key's edge at 100 but within the field's at 300.
    const Vec2 onKey{960, 540}, besideKey{960 + 150, 540}, outside{10, 10};
    Desk() {
        keyEar->drags = false;
        // The string outlives the page, so without this a case would begin with the notes of the
        // one before.
        heard.clear();
    }
};

TEST(Pointer, EventsGoToTheNearestReceiverOfTheirKind) {
    struct {
        const char* what;
        std::function<void(Desk&)> act;
        std::string expected;
    } cases[] = {
        {"a tap on the label reaches the key", [](Desk& d) { d.tap("canvas/field/key/label"); },
         "key:enter key:down field:hold key:up key:click "},
        {"a shaky tap is a tap",
         [](Desk& d) {
             d.press(d.onKey);
             // A move of 9 still counts as a tap; the 10 of the next case starts a drag.
             d.move(d.onKey + Vec2(9, 0));
             d.release();
         },
         "key:enter key:down field:hold key:up key:click "},
        {"the field takes the drag, so the key is not clicked",
         [](Desk& d) {
             d.press(d.onKey);
             // The drag goes to the field, which is not the receiver that was pressed. The key
             // therefore gets its up as the drag begins, before the finger is lifted, and no
             // click.
             d.move(d.onKey + Vec2(10, 0));
             d.release();
         },
         "key:enter key:down field:hold field:begin* key:up* field:drag* field:end* "},
        {"a drag that nobody else takes still ends with a click",
         [](Desk& d) {
             d.press(d.besideKey);
             // Pressed and dragged receiver are the same here, so the press is not taken away, and
             // the release brings up and click before the end of the drag.
             d.move(d.besideKey + Vec2(50, 0));
             d.release();
         },
         "field:enter field:down field:hold field:begin* field:drag* field:up* field:click* field:end* "},
        {"released elsewhere",
         [](Desk& d) {
             // With no receiver for drags, none begins however far the finger goes. The key hears
             // its up even though the finger is lifted elsewhere, but a click needs the release to
             // be over the key.
             d.fieldEar->drags = false;
             d.press(d.onKey);
             d.move(d.besideKey);
             d.release();
         },
         "key:enter key:down key:exit field:enter key:up "},
        {"off the key and back",
         [](Desk& d) {
             d.fieldEar->setEnabled(false);
             d.press(d.onKey);
             d.move(d.outside);
             // What counts for the click is where the finger is lifted, not where it has been on
             // the way.
             d.move(d.onKey);
             d.release();
         },
         "key:enter key:down key:exit key:enter key:up key:click "},
        {"a disabled receiver neither hears nor absorbs",
         [](Desk& d) {
             d.keyEar->setEnabled(false);
             d.tap(d.onKey);
         },
         "field:enter field:down field:hold field:up field:click "},
        {"two fingers are two pointers",
         [](Desk& d) {
             d.press(d.onKey, 1);
             d.press(d.besideKey, 2);
             // The key is clicked while the second finger is still down on the field, as each
             // finger keeps its own press and its own enter.
             d.release(1);
             d.release(2);
         },
         "key:enter key:down field:hold field:enter field:down field:hold key:up key:click field:up field:click "},
        {"with multi-touch off the second finger does nothing",
         [](Desk& d) {
             input().multiTouch = false;
             d.press(d.onKey, 1);
             d.tap(d.besideKey, 2);
             d.release(1);
         },
         "key:enter key:down field:hold key:up key:click "},
        {"touch switched off during a press",
         [](Desk& d) {
             d.press(d.onKey);
             // A press that is cut off closes with an exit, without up or click, and the later
             // release adds nothing.
             d.events->setActive(false);
             d.release();
         },
         "key:enter key:down field:hold key:exit "},
        {"touch switched off by the click itself",
         [](Desk& d) {
             d.keyEar->then = [&d](PointerKind k) {
                 if (k == PointerKind::Click) d.events->setActive(false);
             };
             d.tap(d.onKey);
             // The second tap finds touch switched off and leaves no trace.
             d.tap(d.onKey);
         },
         "key:enter key:down field:hold key:up key:click "},
        {"touch switched off by the press itself",
         [](Desk& d) {
             d.keyEar->then = [&d](PointerKind k) {
                 // Switching off inside the down stops the rest of that press: the field gets no
                 // hold, and the key gets the exit that belongs to its enter.
                 if (k == PointerKind::Down) d.events->setActive(false);
             };
             d.tap(d.onKey);
         },
         "key:enter key:down key:exit "},
        {"the system takes the fingers away",
         [](Desk& d) {
             d.press(d.besideKey);
             d.move(d.besideKey + Vec2(50, 0));
             // A cancelled drag gets its end and exit but neither up nor click. The second step
             // shows that nothing is told twice.
             input().cancel();
             d.step();
             d.step();
         },
         "field:enter field:down field:hold field:begin* field:drag* field:end* field:exit* "},
        {"a receiver that destroys itself",
         [](Desk& d) {
             // The key is gone after its first event, so the enter goes on to the field, and this
             // press brings no down.
             d.keyEar->then = [&d](PointerKind) { destroyNow(d.key->object()); };
             d.tap(d.onKey);
         },
         "key:enter field:enter "},
        {"a click by code needs no event system and no way up",
         [](Desk& d) { d.events->setActive(false), click(d.key->object()), click(d.label->object()); }, "key:click "},
    };
    for (const auto& c : cases) {
        Desk desk;
        c.act(desk);
        EXPECT_EQ(heard, c.expected) << c.what;
    }
}

/// Lets pointers through on its right half.
class HalfOpen : public Component, public RaycastFilter {
public:
    // The test presses at x = 970, which is on the open side.
    bool isHit(Vec2 screen, const Ref<Camera>&) const override { return screen.x < 960; }
};

TEST(Pointer, HitIsWhatLiesOnTopAndLetsItselfBeHit) {
    struct {
        const char* what;
        std::function<void(Page&, Ref<Image> cover)> change;
        const char* hit;
    } cases[] = {
        {"the later one", [](Page&, Ref<Image>) {}, "cover"},
        {"also without any colour", [](Page&, Ref<Image> cover) { cover->setAlpha(0); }, "cover"},
        {"not what wants no raycasts", [](Page&, Ref<Image> cover) { cover->raycast = false; }, "below"},
        {"not what a group opens",
         [](Page&, Ref<Image> cover) { cover->object()->add<CanvasGroup>()->blocksRaycasts = false; }, "below"},
        {"a group's alpha stops nothing",
         [](Page&, Ref<Image> cover) { cover->object()->add<CanvasGroup>()->alpha = 0; }, "cover"},
        {"not what a filter lets through", [](Page&, Ref<Image> cover) { cover->object()->add<HalfOpen>(); }, "below"},
        {"not what a viewport hides",
         [](Page& page, Ref<Image> cover) {
             // This viewport reaches from 1410 to 1510 across, so at 970 the cover is clipped
             // away.
             const auto viewport = Page::box("viewport", page.canvas, {500, 0}, {100, 100});
             viewport->add<ClipRect>();
             cover->object()->setParent(viewport);
         },
         "below"},
        {"a canvas of its own without a raycaster is only seen",
         [](Page&, Ref<Image> cover) { cover->object()->add<Canvas>()->setOverrideSorting(true); }, "below"},
        {"a canvas of its own on a lower layer lies below",
         [](Page& page, Ref<Image> cover) {
             page.canvas->get<Canvas>()->setSortingLayer("Game");
             cover->object()->add<Canvas>()->setOverrideSorting(true);
             cover->object()->add<Raycaster>();
         },
         "below"},
        {"an overlay lies above all layers",
         [](Page& page, Ref<Image> cover) {
             // Even with the page's canvas moved to this layer, the overlay has to win, as its
             // mode counts before any layer.
             page.canvas->get<Canvas>()->setSortingLayer("Watermark");
             const auto overlay = create("overlay");
             overlay->add<Canvas>()->mode = Canvas::Mode::Overlay;
             overlay->add<Raycaster>();
             cover->object()->setParent(overlay);
         },
         "cover"},
        {"a mirrored and turned one",
         [](Page&, Ref<Image> cover) {
             // The negative scale turns the graphic's winding round, which must not make it miss.
             // The press is 10 from its middle and so inside it at any angle.
             cover->object()->setLocalScale({-1, 1, 1});
             cover->object()->setLocalAngles({0, 0, 45});
         },
         "cover"},
        {"the world only where no graphic is",
         [](Page& page, Ref<Image>) {
             create("sprite")->add<BoxCollider2D>()->size = {30, 30};
             page.canvas->find("below")->setActive(false);
             page.canvas->find("cover")->setActive(false);
         },
         "sprite"},
    };
    for (const auto& c : cases) {
        Page page;
        heard.clear();
        Page::image("below", page.canvas, {0, 0}, {300, 300})->object()->add<Ear>();
        const Ref<Image> cover = Page::image("cover", page.canvas, {20, 0}, {200, 200});
        cover->object()->add<Ear>();
        c.change(page, cover);
        // Just the last case creates a sprite, so its ear can be added only after the change has
        // run.
        if (const auto sprite = find("sprite")) sprite->add<Ear>();
        // The point lies in both images, in "below" from 810 to 1110 and in "cover" from 880 to
        // 1080, so the order decides.
        page.press(Vec2(970, 540));
        // The first note is the enter of whatever was hit, and its name ends at the first colon.
        EXPECT_EQ(heard.substr(0, heard.find(':')), c.hit) << c.what;
        EXPECT_EQ(isPointerOverUi(), std::string(c.hit) != "sprite") << c.what;
    }
}

TEST(Pointer, ATapThatClosesAPopupDoesNotReachTheWorldBehindIt) {
    Page page;
    const Ref<Image> popup = Page::image("popup", page.canvas, {0, 0}, {500, 500});
    popup->object()->add<Button>()->onClick.add([&] { popup->object()->setActive(false); });
    page.tap("canvas/popup");
    EXPECT_FALSE(popup->object()->isActive());
    // The popup is already gone, but in the frame of the release the pointer still counts as over
    // the UI. World code that asks now can tell that the tap was not meant for it; the next press
    // is judged anew.
    EXPECT_TRUE(input().released() && isPointerOverUi());
    page.press(Vec2(960, 540));
    EXPECT_FALSE(isPointerOverUi());
}

TEST(Touches, LastAtLeastOneFrameAndAreListedInTheirLast) {
    TestEngine engine;
    auto phases = [&] {
        engine.step();
        std::string all;
        // The letter is picked by the value of the phase, so the string must keep the order of
        // that enum.
        for (const Touch& t : input().touches()) all += toText(t.finger) + "BMSEC"[int(t.phase)] + " ";
        return all + (input().pressed() ? "down" : input().released() ? "up" : "");
    };
    // All four come before the first step, yet the first touch is seen to begin in one frame and
    // end in the next, and the second press of the same finger waits for a third.
    input().press(3, {1, 1});
    input().move(3, {5, 1});
    input().release(3);
    input().press(3, {9, 9});
    EXPECT_EQ(phases(), "3B down");
    EXPECT_EQ(phases(), "3E up");
    // The move got no frame of its own, so its 4 pixels show up in the delta of the last one.
    EXPECT_EQ(input().touches()[0].delta, Vec2(4, 0));
    EXPECT_EQ(phases(), "3B down");
    input().press(4, {0, 0});
    // There is no "down" here, as a second finger does not set pressed() while the first is held.
    EXPECT_EQ(phases(), "3S 4B ");
    input().cancel();
    EXPECT_EQ(phases(), "3C 4C up");
    EXPECT_EQ(phases(), "");
}

TEST(Colliders, AnswerTheTopmostDrawnFirst) {
    Page page;
    auto sprite = [](const char* name, Vec3 at, int order) {
        const auto object = create(name);
        object->setPosition(at);
        object->add<SpriteRenderer>()->setSortingOrder(order);
        object->add<CircleCollider2D>()->radius = 1;
        return object;
    };
    const auto far = sprite("far", {0, 0, 0}, 0), high = sprite("high", {0, 0.5f, 9}, 1);
    sprite("near", {0.5f, 0, -5}, 0);
    auto names = [](const std::vector<Ref<Collider2D>>& all) {
        std::string text;
        for (const auto& c : all) text += c->name() + " ";
        return text;
    };
    // The sorting order counts first, so "high" leads in spite of its depth of 9. The other two
    // share an order, and there the smaller z is on top: -5 before 0.
    EXPECT_EQ(names(collidersAlong({0, 0})), "high near far ");
    high->get<Collider2D>()->setEnabled(false);
    EXPECT_EQ(names(collidersAlong({0, 0})), "near far ");
    // The point is 0.7 from the centre of "near" but 1.2 from that of "far", and both have a
    // radius of 1.
    EXPECT_EQ(names(collidersAlong({1.2f, 0})), "near ");
    // The ray enters "far" at -1 and "near" at -0.5, yet the answer keeps the order of drawing and
    // not that of meeting them.
    EXPECT_EQ(names(collidersAlong({-3, 0}, {1, 0})), "near far ");
    EXPECT_EQ(names(collidersAlong({-3, 0}, {-1, 0})), "");
    // This circle begins at 1.4, which "near" reaches with its edge at 1.5 and "far" does not with
    // its edge at 1.
    EXPECT_EQ(names(collidersInCircle({2, 0}, 0.6f)), "near ");
    EXPECT_EQ(names(collidersInRect({-3, -3, 6, 6})), "near far ");
    // The rect lies wholly inside both circles and touches neither edge, which still counts as
    // meeting them.
    EXPECT_EQ(names(collidersInRect({-0.1f, -0.1f, 0.2f, 0.2f})), "near far ");
    // A depth scale of 0 cannot be undone by inverting the whole matrix, and the collider must
    // still answer. Its radius is now 3, so 2.9 is inside.
    far->setLocalScale({3, 3, 0});
    EXPECT_TRUE(far->get<Collider2D>()->contains({2.9f, 0}));
    const auto corner = create("corner")->add<PolygonCollider2D>();
    // The shape is an L. The second point lies in its notch, within the bounds of the points but
    // outside the polygon.
    corner->points = {{10, 0}, {12, 0}, {12, 2}, {11, 2}, {11, 1}, {10, 1}};
    EXPECT_TRUE(corner->contains({11.5f, 1.5f}) && !corner->contains({10.5f, 1.5f}));
}

}
