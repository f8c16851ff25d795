#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/motion/animated.h"
#include "engine/scene/component.h"

namespace engine {

class CanvasGroup;
class Drawable;

/// A piece of authored movement, a `*.anim` file: tracks of keys on an object and its children, and moments at which a
/// method of a component on the animated object is called by name.
class Clip : public Asset {
public:
    /// Position is the anchored one of UI objects, and Size theirs alone; Alpha is a canvas group's where there is one.
    /// Scale, Size and Position are [x, y], Color "#RRGGBB", Active true or false, Sprite a resource path.
    enum class Property { Position, Angle, Scale, Size, Color, Alpha, Active, Sprite };
    struct Key {
        float time = 0;
        Any value;
        bool step = false;  ///< holds until the next key
        FIELDS(time, value, step)
    };
    struct Track {
        std::string path;  ///< of the child, "" is the object itself
        Property property = Property::Position;
        std::vector<Key> keys;
        FIELDS(path, property, keys)
    };
    struct Event {
        float time = 0;
        std::string call;
        Any argument;
        FIELDS(time, call, argument)
    };
    float length = 1;
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<Event> events;
    FIELDS_OF(Asset, length, loop, tracks, events)
};
ENGINE_ENUM(Clip::Property, Position, Angle, Scale, Size, Color, Alpha, Active, Sprite)

/// States of clips and the ways between them, a `*.controller` file.
class AnimatorController : public Asset {
public:
    struct Condition {
        std::string parameter;
        bool is = true;  ///< for a trigger always true
        FIELDS(parameter, is)
    };
    struct Way {
        std::string to;
        std::vector<Condition> when;  ///< all of them; none: when the clip has ended
        bool atEnd = false;           ///< waits for the end of the clip too
        FIELDS(to, when, atEnd)
    };
    struct State {
        std::string name;
        Ref<Clip> clip;
        float speed = 1;
        std::vector<Way> ways;
        FIELDS(name, clip, speed, ways)
    };
    std::vector<State> states;  ///< the first one is where it starts
    std::vector<Way> fromAny;   ///< never into the state that is on already
    std::vector<std::string> bools, triggers;
    const State* find(std::string_view state) const;
    FIELDS_OF(Asset, states, fromAny, bools, triggers)
};

/// Plays the clips of a controller on its object. Unknown names are ignored. Stands still while inactive.
class Animator : public Component, public Animated {
public:
    float speed = 1;  ///< 0 stands still

    void play(std::string_view state);  ///< from its beginning, even when it is on already
    void setBool(std::string_view name, bool value);
    bool getBool(std::string_view name) const { return bools_.get(name, false); }
    void setTrigger(std::string_view name);         ///< holds until a way takes it
    float clipLength(std::string_view clip) const;  ///< 0 when there is none
    const std::string& state() const { return state_; }
    float stateTime() const { return time_; }

    Ref<AnimatorController> controller;
    FIELDS_OF(Component, controller, speed)

    void advance(float delta) override;

protected:
    void onEnable() override;

private:
    struct Target {  // of a track
        Ref<Object> object;
        Ref<Drawable> drawable;
        Ref<CanvasGroup> group;
    };
    const AnimatorController::Way* openWay() const;
    bool isOpen(const AnimatorController::Way& way) const;
    void enter(const AnimatorController::State& state);
    void apply();
    void callEvents(const Clip& clip, float from, float to);
    bool hasEnded() const;

    std::string state_;
    const AnimatorController::State* now_ = nullptr;  // of `shown_`
    Ref<AnimatorController> shown_;
    std::vector<Target> targets_;
    float time_ = 0, called_ = -1;  // in the state; up to where events were called
    OrderedMap<std::string, bool> bools_, triggers_;
};

}
