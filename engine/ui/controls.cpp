/*
 * Turns pointer events and typed keys into presses, clicks and values. Control tracks whether it
 * is held and calls the pressed, released and clicked hooks, which the derived controls fill in;
 * Slider also takes drags. The setters store the value and update the visible parts first, and
 * call onChange only if the value changed and `tell` is on. A single shared reference names the
 * selected InputField.
 */
#include "engine/ui/controls.h"

#include "engine/draw/camera.h"
#include "engine/ui/input.h"

namespace engine {

// --- Control

bool Control::canInteract() const { return interactable && CanvasGroup::isInteractable(*object()); }

// Drag is left out; Slider adds it for itself.
bool Control::receives(PointerKind kind) const {
    using enum PointerKind;
    return kind == Enter || kind == Exit || kind == Down || kind == Up || kind == Click;
}

void Control::onPointer(PointerKind kind, PointerEvent& event) {
    const bool back = kind == PointerKind::Enter && event.press == object();  // the finger left and returned
    // Comes before the canInteract test, so a control that is made silent while held is still
    // released.
    if (isDown_ && (kind == PointerKind::Up || kind == PointerKind::Exit)) {
        isDown_ = false;
        released();
    } else if (!canInteract()) {
        return;
    } else if (!isDown_ && (kind == PointerKind::Down || back)) {
        isDown_ = true;
        pressed();
    } else if (kind == PointerKind::Click) {
        clicked();
    }
}

void Control::onDisable() {
    if (std::exchange(isDown_, false)) released();
}

// --- Button

void Button::pressed() {
    if (transition == Transition::None) return;
    // Must come before the scale is read: ending a running release animation puts the button back
    // to full size. Otherwise a quick second press at 0.96 would take 0.96 for the rest size.
    animation_.kill();
    restScale_ = object()->localScale();
    animation_ = scaleTo(object(), *restScale_ * 0.92f, 0.08);
}
void Button::released() {
    if (!restScale_) return;
    // The press animation has no onKill, so restScale_ survives this and can serve as the goal.
    animation_.kill();
    // Whoever ends this animation finds the button at its own size, not somewhere on the way.
    animation_ = scaleTo(object(), *restScale_, 0.1).owner(this).onKill([this] {
        if (restScale_) object()->setLocalScale(*restScale_);
        restScale_.reset();
    });
}

// --- Toggle

void Toggle::onEnable() { set(on_, false); }
// onEnable passes the present value, which changes nothing but brings the mark in line without
// telling anyone.
void Toggle::set(bool on, bool tell) {
    const bool changed = std::exchange(on_, on) != on;
    if (mark) mark->setEnabled(on);
    if (changed && tell) onChange(on);
}
void Toggle::fields(Fields& f) {
    Control::fields(f);
    f("mark", mark)("on", on_);
}

// --- Slider

void Slider::set(float value, bool tell) {
    // clamp needs its bounds in order, while min may be above max for a reversed slider: with min
    // 10 and max 0, a value of 7.5 is placed at share 0.25.
    value = std::clamp(value, std::min(min, max), std::max(min, max));
    const bool changed = std::exchange(value_, value) != value;
    place();
    if (changed && tell) onChange(value_);
}
void Slider::place() {
    const float share = max == min ? 0 : (value_ - min) / (max - min);
    if (fillArea && fillArea->rect())
        fillArea->rect()->setAnchors(fillArea->rect()->anchorMin(), {share, fillArea->rect()->anchorMax().y});
    if (handle && handle->rect()) {
        const UiRect& rect = *handle->rect();
        handle->rect()->setAnchors({share, rect.anchorMin().y}, {share, rect.anchorMax().y});
    }
}
bool Slider::receives(PointerKind kind) const { return kind == PointerKind::Drag || Control::receives(kind); }
void Slider::onPointer(PointerKind kind, PointerEvent& event) {
    Control::onPointer(kind, event);
    // The base has already handled the press; the value follows only Down and Drag.
    if ((kind != PointerKind::Down && kind != PointerKind::Drag) || !canInteract() || !object()->rect()) return;
    const Rect room = object()->rect()->rect();
    const auto at = screenToRect(*object(), event.position);
    // With the room starting at -50 and 200 wide, a pointer at 0 is a quarter of the way: 2.5 for
    // a range of 0 to 10.
    if (at && room.width > 0) set(lerp(min, max, std::clamp((at->x - room.x) / room.width, 0.f, 1.f)));
}
void Slider::fields(Fields& f) {
    Control::fields(f);
    f("fillArea", fillArea)("handle", handle)("min", min)("max", max)("value", value_);
}

// --- InputField

namespace {
Static<Ref<InputField>> selectedField;
}
Ref<InputField> InputField::selected() { return *selectedField; }

void InputField::setText(std::string text, bool tell) {
    if (limit > 0) {
        // The limit counts decoded letters, not bytes: "é" takes two bytes but is one letter.
        std::u32string letters = decodeUtf8(text);
        if (int(letters.size()) > limit) text = encodeUtf8(letters.substr(0, size_t(limit)));
    }
    const bool changed = text != text_;
    text_ = std::move(text);
    if (label) label->setText(text_);
    if (placeholder) placeholder->setEnabled(text_.empty());
    if (changed && tell) onChange(text_);
}
void InputField::select() {
    if (isSelected()) return;
    *selectedField = this;
    onSelected();
}
void InputField::leave() {
    // Only the selected field may clear the shared reference, so disabling another one does not
    // end the typing.
    if (isSelected()) *selectedField = nullptr;
}
void InputField::onFrame() {
    if (!isSelected()) return;
    if (!input().typed().empty()) setText(text_ + input().typed());
    if (input().keyDown(Key::Erase) && !text_.empty()) {
        std::u32string letters = decodeUtf8(text_);
        // Removes a whole letter; cutting the last byte could leave broken UTF-8.
        letters.pop_back();
        setText(encodeUtf8(letters));
    }
    if (input().keyDown(Key::Enter)) {
        // Leaves before telling, so a listener that selects a field again is not undone.
        leave();
        onSubmit(text_);
    } else if (input().pressed() && !isScreenPointInside(*object(), input().position())) {
        leave();
    }
}
void InputField::onDisable() {
    Control::onDisable();
    leave();
}

// --- Dropdown

void Dropdown::clear() {
    close();
    options_.clear();
    set(0, false);
}
// Setting the present value again refreshes the label: after clear(), the first option added shows
// as selected.
void Dropdown::add(const std::vector<std::string>& options) {
    options_.insert(options_.end(), options.begin(), options.end());
    set(value_, false);
}
std::string Dropdown::selected() const {
    return value_ < int(options_.size()) ? options_[size_t(value_)] : std::string();
}
void Dropdown::set(int index, bool tell) {
    // The inner max keeps the range valid without options; the index is then 0 and selected()
    // answers an empty text.
    index = std::clamp(index, 0, std::max(0, int(options_.size()) - 1));
    const bool changed = std::exchange(value_, index) != index;
    if (label) label->setText(selected());
    if (changed && tell) onChange(value_);
}

void Dropdown::clicked() {
    // Lines on show mean that the list is open, so a second tap closes it.
    if (!shown_.empty()) return close();
    if (!item) return;
    const Ref<Object> list = item->parent();
    for (int i = 0; i < int(options_.size()); ++i) {
        const Ref<Object> line = instantiate(item, list);
        if (const auto text = line->getInChildren<Text>(true)) text->setText(options_[size_t(i)]);
        if (const auto button = line->getInChildren<Button>(true))
            button->onClick.connect(this, [this, i] {
                // Closing first means that listeners of onChange find the list already shut.
                close();
                set(i);
            });
        line->setActive(true);
        shown_.push_back(line);
    }
    if (list != object()) list->setActive(true);
}
void Dropdown::close() {
    for (const Ref<Object>& line : std::exchange(shown_, {})) destroy(line);
    if (!item) return;
    item->setActive(false);
    // If the dropdown itself holds the lines, switching the holder off would hide the whole
    // control.
    if (item->parent() != object()) item->parent()->setActive(false);
}
void Dropdown::onDisable() {
    Control::onDisable();
    close();
}

}
