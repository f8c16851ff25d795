#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"

namespace engine {

/// A piece of authored movement, a `*.anim` file: tracks of keys on an object and its children, and moments at which a
/// method of a component on the animated object is called by name.
class Clip : public Asset {
public:
    enum class Property { Position, Angle, Scale, Size, Color, Alpha, Active, Sprite };
    struct Key {
        float time = 0;
        Any value;          ///< number, list or text, as the property wants it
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
        bool atEnd = false;           ///< waits for the end of the clip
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
    std::vector<Way> fromAny;
    std::vector<std::string> bools, triggers;
    FIELDS_OF(Asset, states, fromAny, bools, triggers)
};

/// Plays the clips of a controller on its object. Unknown names are ignored. Stands still while inactive.
class Animator : public Component {
public:
    float speed = 1;  ///< 0 stands still

    void play(std::string_view state);
    void setBool(std::string_view name, bool value);
    bool getBool(std::string_view name) const;
    void setTrigger(std::string_view name);
    void resetTrigger(std::string_view name);
    float clipLength(std::string_view clip) const;  ///< 0 when there is none
    const std::string& state() const { return state_; }
    float stateTime() const { return time_; }

    Ref<AnimatorController> controller;
    FIELDS_OF(Component, controller, speed)

    void advance(float delta);  ///< done by the frame

protected:
    void onEnable() override;

private:
    const AnimatorController::State* current() const;
    void enter(const std::string& state);
    void apply(const Clip& clip, float time);
    std::string state_;
    float time_ = 0;
    OrderedMap<std::string, bool> bools_, triggers_;
};

}
