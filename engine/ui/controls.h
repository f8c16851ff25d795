#pragma once
#include "engine/core/handler.h"
#include "engine/motion/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

/// Base of what the player operates. A control that is not interactable absorbs pointers and stays silent.
class Control : public Component, public PointerReceiver {
public:
    bool interactable = true;  ///< its own switch; groups above have theirs
    bool canInteract() const;
    bool receives(PointerKind kind) const override;
    void onPointer(PointerKind kind, PointerEvent& event) override;
    FIELDS_OF(Component, interactable)

protected:
    virtual void pressed() {}
    virtual void released() {}  ///< also when the pointer leaves, and when the control is switched off
    virtual void clicked() {}
    void onDisable() override;

private:
    bool isDown_ = false;
};

class Button : public Control {
public:
    enum class Transition { None, Animation };  ///< the animation: a little smaller while pressed
    Transition transition = Transition::Animation;
    Handlers<> onClick;
    FIELDS_OF(Control, transition)

protected:
    void pressed() override;
    void released() override;
    void clicked() override { onClick(); }

private:
    std::optional<Vec3> restScale_;  // while it is smaller
    Tween animation_;
};
ENGINE_ENUM(Button::Transition, None, Animation)

class Toggle : public Control {
public:
    Ref<Graphic> mark;  ///< seen while it is on
    Handlers<bool> onChange;
    bool isOn() const { return on_; }
    void set(bool on, bool tell = true);
    void fields(Fields& f) override;  ///< also `on`

protected:
    void onEnable() override;
    void clicked() override { set(!on_); }

private:
    bool on_ = false;
};

class Slider : public Control {
public:
    Ref<Object> fillArea, handle;  ///< both move by their anchors
    float min = 0, max = 1;
    Handlers<float> onChange;
    float value() const { return value_; }
    void set(float value, bool tell = true);
    bool receives(PointerKind kind) const override;
    void onPointer(PointerKind kind, PointerEvent& event) override;
    void fields(Fields& f) override;  ///< also `value`

protected:
    void onEnable() override { place(); }

private:
    void place();
    float value_ = 0;
};

/// A line of text that the player types. A tap selects it, a tap elsewhere or the enter key ends that.
class InputField : public Control {
public:
    Ref<Text> label, placeholder;
    int limit = 0;  ///< letters; 0 has none
    Handlers<const std::string&> onChange, onSubmit;
    Handlers<> onSelected;
    const std::string& text() const { return text_; }
    void setText(std::string text, bool tell = true);
    void select();
    bool isSelected() const { return selected() == this; }
    static Ref<InputField> selected();  ///< the one that the keyboard writes into; none most of the time
    FIELDS_OF(Control, label, placeholder, limit)

protected:
    void clicked() override { select(); }
    void onFrame() override;
    void onDisable() override;

private:
    void leave();
    std::string text_;
};

/// Shows one of several texts; a tap opens the list of all. The template of a line and what holds the lines stay hidden
/// until then.
class Dropdown : public Control {
public:
    Ref<Text> label;
    Ref<Object> item;  ///< copied for each option; it has a text and a button
    Handlers<int> onChange;
    void clear();
    void add(const std::vector<std::string>& options);
    int value() const { return value_; }
    void set(int index, bool tell = true);
    std::string selected() const;
    FIELDS_OF(Control, label, item)

protected:
    void onAwake() override { close(); }
    void clicked() override;
    void onDisable() override;

private:
    void close();
    std::vector<std::string> options_;
    std::vector<Ref<Object>> shown_;
    int value_ = 0;
};

}
