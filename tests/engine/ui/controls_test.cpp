/*
 * Plays taps, drags and typed keys on a new page and checks what buttons, toggles, sliders, input
 * fields and dropdowns make of them. Boxes are placed from the middle of the canvas, which is at
 * (960, 540) on the screen. Typed input takes effect in a step, so the tests step before they look
 * at it.
 */
#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"
#include "tests/support/test_page.h"

using namespace engine;

namespace {

TEST(Button, AnswerOnlyWhileTheyAndTheirGroupsMay) {
    Page page;
    const auto frame = Page::box("frame", page.canvas, {0, 0}, {800, 800});
    const auto group = frame->add<CanvasGroup>();
    const auto button = Page::image("button", frame, {0, 0}, {100, 100})->object()->add<Button>();
    int behind = 0, clicks = 0;
    frame->add<Image>();
    frame->add<Button>()->onClick.add([&] { ++behind; });
    button->onClick.add([&] { ++clicks; });
    // The tap goes through the screen and click() comes from code, and both have to obey the same
    // switches.
    page.tap("canvas/frame/button");
    click(button->object());
    EXPECT_EQ(clicks, 2);
    button->interactable = false;
    page.tap("canvas/frame/button");
    click(button->object());
    button->interactable = true;
    group->interactable = false;
    page.tap("canvas/frame/button");
    click(button->object());
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(behind, 0) << "a silent button still absorbs";
    // The frame's own button is under this group too, so it could not answer while the group
    // forbids it. With the small button disabled as well, the tap on its image goes up to the
    // frame.
    group->setEnabled(false);
    button->setEnabled(false);
    page.tap("canvas/frame/button");
    EXPECT_EQ(behind, 1);
}

TEST(Button, AreAlwaysOfTheirOwnSizeAgainAfterAPress) {
    // Each act breaks into the press or the way back at another point. A button that took its
    // shrunken size for its own would end below the scale of 2 set here.
    struct {
        const char* what;
        std::function<void(Page&, const Ref<Object>&)> act;
    } cases[] = {
        {"released", [](Page& p, auto&) { p.release(); }},
        {"left", [](Page& p, auto&) { p.move(Vec2(1, 1)); }},
        {"pressed again on the way back", [](Page& p, auto& b) { p.release(), p.step(), p.tap(b); }},
        {"no longer interactable",
         [](Page& p, auto& b) { b->template get<Button>()->interactable = false, p.release(); }},
        {"switched off and on", [](Page&, auto& b) { b->setActive(false), b->setActive(true); }},
        {"touch switched off", [](Page& p, auto&) { p.events->setActive(false); }},
        {"its tweens ended by somebody",
         [](Page& p, auto& b) { killTweensOf(b), p.release(), p.step(), killTweensOf(b); }},
    };
    for (const auto& c : cases) {
        Page page;
        const auto button = Page::image("button", page.canvas, {0, 0}, {100, 100})->object();
        button->setLocalScale(2);
        button->add<Button>();
        page.press(button);
        page.advance(0.05);
        EXPECT_LT(button->localScale().x, 1.99f);
        c.act(page, button);
        page.advance(0.5);
        EXPECT_EQ(button->localScale(), Vec3(2, 2, 2)) << c.what;
    }
}

TEST(Controls, KeepAndTellTheirValue) {
    Page page;
    std::string told;
    const auto toggle = Page::image("toggle", page.canvas, {0, 300}, {100, 100})->object()->add<Toggle>();
    toggle->mark = Page::image("mark", toggle->object(), {0, 0}, {50, 50});
    toggle->onChange.add([&](bool on) { told += toText(on) + " "; });
    page.tap("canvas/toggle");
    EXPECT_TRUE(toggle->isOn() && toggle->mark->enabled());
    page.tap("canvas/toggle");
    EXPECT_FALSE(toggle->isOn() || toggle->mark->enabled());
    EXPECT_EQ(told, "True False ");

    const auto slider = Page::image("slider", page.canvas, {0, 0}, {200, 20})->object()->add<Slider>();
    slider->max = 10;
    slider->handle = Page::box("handle", slider->object(), {0, 0}, {10, 10});
    // 1010 is 50 right of the middle of a slider 200 wide, so the value is (50 + 100) / 200 * 10 =
    // 7.5. Leaving the slider's height does not end the drag.
    page.drag(Vec2(960, 540), Vec2(1010, 600));
    EXPECT_FLOAT_EQ(slider->value(), 7.5f);
    EXPECT_FLOAT_EQ(slider->handle->localPosition().x, 50);
    // The slider ends at 1060, and beyond that the value stays at max.
    page.drag(Vec2(960, 540), Vec2(1900, 540));
    EXPECT_FLOAT_EQ(slider->value(), 10);

    const auto field = Page::image("field", page.canvas, {0, -300}, {200, 50})->object()->add<InputField>();
    field->limit = 4;
    // No field is selected yet, so this text is dropped and does not turn up in the field tapped
    // next.
    input().type("lost");
    page.step();
    page.tap("canvas/field");
    // The limit counts characters, not bytes: "é" takes two bytes in UTF-8 but is one of the four,
    // and just the "x" is cut off. Erasing takes it away whole, too.
    input().type("5é11x");
    page.step();
    EXPECT_EQ(field->text(), "5é11");
    input().key(Key::Erase);
    page.step();
    input().key(Key::Erase);
    page.step();
    input().key(Key::Erase);
    page.step();
    EXPECT_EQ(field->text(), "5");
    page.tap(Vec2(10, 10));
    EXPECT_FALSE(InputField::selected());
}

TEST(Controls, ADropdownOffersItsOptions) {
    Page page;
    const auto dropdown = Page::image("dropdown", page.canvas, {0, 0}, {200, 50})->object()->add<Dropdown>();
    const auto list = Page::box("list", dropdown->object(), {0, -200}, {200, 300});
    const auto line = Page::image("line", list, {0, 0}, {200, 40})->object();
    line->add<Button>();
    dropdown->item = line;
    dropdown->add({"one", "two"});
    // The item was set after the dropdown was added, so switching off and on lets the dropdown
    // start again with it and hide it.
    dropdown->setEnabled(false);
    dropdown->setEnabled(true);
    EXPECT_FALSE(line->isActive());
    page.tap("canvas/dropdown");
    // The hidden line stays first and the two options follow it, so child(2) is "two".
    EXPECT_EQ(list->childCount(), 3);
    click(list->child(2));
    EXPECT_EQ(dropdown->selected(), "two");
    page.steps(2);
    EXPECT_EQ(list->childCount(), 1);
}

}
