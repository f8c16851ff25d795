#include "engine/motion/animator.h"

#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

using Key = Clip::Key;

std::array<float, 4> numbersOf(const Any& value, Clip::Property property) {
    std::array<float, 4> numbers{};
    if (property == Clip::Property::Color) {
        Color color;
        assign(value, &color, fieldType<Color>(), "a colour key");
        return {color.r, color.g, color.b, color.a};
    }
    if (!value.isList()) {
        numbers.fill(value.get<float>());
        return numbers;
    }
    const Any::List& list = value.list();
    for (size_t i = 0; i < std::min(list.size(), numbers.size()); ++i) numbers[i] = list[i].get<float>();
    return numbers;
}

/// Eased between its keys: movement starts and stops softly.
std::array<float, 4> valueAt(const Clip::Track& track, float time) {
    const auto next = std::ranges::upper_bound(track.keys, time, {}, &Key::time);
    if (next == track.keys.begin()) return numbersOf(next->value, track.property);
    const Key& a = next[-1];
    std::array<float, 4> from = numbersOf(a.value, track.property);
    if (next == track.keys.end() || a.step) return from;
    const std::array<float, 4> to = numbersOf(next->value, track.property);
    const float t = (time - a.time) / (next->time - a.time), soft = t * t * (3 - 2 * t);
    for (size_t i = 0; i < from.size(); ++i) from[i] = lerp(from[i], to[i], soft);
    return from;
}

const Any& stepAt(const Clip::Track& track, float time) {
    const auto next = std::ranges::upper_bound(track.keys, time, {}, &Key::time);
    return next == track.keys.begin() ? next->value : next[-1].value;
}

}

const AnimatorController::State* AnimatorController::find(std::string_view state) const {
    const auto found = std::ranges::find(states, state, &State::name);
    return found == states.end() ? nullptr : &*found;
}

void Animator::onEnable() {
    if (shown_ == controller && now_) return;
    now_ = nullptr;
    shown_ = controller;
    if (controller && !controller->states.empty()) enter(controller->states.front());
}

void Animator::play(std::string_view name) {
    shown_ = controller;
    if (const AnimatorController::State* state = controller ? controller->find(name) : nullptr) enter(*state);
}

void Animator::setBool(std::string_view name, bool value) {
    if (controller && std::ranges::find(controller->bools, name) != controller->bools.end())
        bools_[std::string(name)] = value;
}
void Animator::setTrigger(std::string_view name) {
    if (controller && std::ranges::find(controller->triggers, name) != controller->triggers.end())
        triggers_[std::string(name)] = true;
}

float Animator::clipLength(std::string_view name) const {
    if (controller)
        for (const auto& state : controller->states)
            if (state.clip && state.clip->name() == name) return state.clip->length;
    return 0;
}

bool Animator::hasEnded() const { return !now_->clip || time_ >= now_->clip->length; }

bool Animator::isOpen(const AnimatorController::Way& way) const {
    if ((way.atEnd || way.when.empty()) && !hasEnded()) return false;
    return std::ranges::all_of(way.when, [&](const AnimatorController::Condition& c) {
        return triggers_.contains(c.parameter) || getBool(c.parameter) == c.is;
    });
}

const AnimatorController::Way* Animator::openWay() const {
    for (const auto& way : shown_->fromAny)
        if (way.to != state_ && !way.when.empty() && isOpen(way)) return &way;
    for (const auto& way : now_->ways)
        if (isOpen(way)) return &way;
    return nullptr;
}

void Animator::enter(const AnimatorController::State& state) {
    state_ = state.name;
    now_ = &state;
    time_ = 0;
    called_ = -1;
    targets_.clear();
    if (!state.clip) return;
    for (const Clip::Track& track : state.clip->tracks) {
        Target target;
        target.object = track.path.empty() ? Ref<Object>(object()) : object()->find(track.path);
        if (target.object) {
            target.drawable = target.object->get<Drawable>();
            target.group = target.object->get<CanvasGroup>();
        }
        targets_.push_back(target);
    }
}

void Animator::advance(float delta) {
    if (!controller) return;
    if (!now_ || shown_ != controller) onEnable();
    if (!now_) return;
    for (int i = 0; i < 8; ++i) {  // a circle of ways that are all open ends here
        const AnimatorController::Way* way = openWay();
        const AnimatorController::State* next = way ? shown_->find(way->to) : nullptr;
        if (!next) break;
        for (const auto& condition : way->when) triggers_.erase(condition.parameter);
        enter(*next);
    }
    const Ref<Clip> clip = now_->clip;
    time_ += delta * speed * now_->speed;
    if (!clip) return;
    apply();
    callEvents(*clip, std::exchange(called_, time_), time_);
}

void Animator::apply() {
    const Clip& clip = *now_->clip;
    const float time = clip.loop && clip.length > 0 ? std::fmod(time_, clip.length) : std::min(time_, clip.length);
    for (size_t i = 0; i < clip.tracks.size(); ++i) {
        const Clip::Track& track = clip.tracks[i];
        const Target& target = targets_[i];
        if (!target.object || track.keys.empty()) continue;
        Object& o = *target.object;
        using Property = Clip::Property;
        if (track.property == Property::Active) {
            o.setActive(stepAt(track, time).get<bool>());
            if (now_->clip.get() != &clip) return;  // whoever heard of it started another state
            continue;
        }
        if (track.property == Property::Sprite) {
            const Ref<Sprite> sprite = load<Sprite>(stepAt(track, time).get<std::string>());
            if (const auto image = as<Image>(target.drawable)) image->setSprite(sprite);
            if (const auto renderer = as<SpriteRenderer>(target.drawable)) renderer->setSprite(sprite);
            continue;
        }
        const std::array<float, 4> v = valueAt(track, time);
        switch (track.property) {
            case Property::Position:
                if (o.rect())
                    o.rect()->setAnchoredPosition({v[0], v[1]});
                else
                    o.setLocalPosition({v[0], v[1], o.localPosition().z});
                break;
            case Property::Angle: o.setLocalAngles({0, 0, v[0]}); break;
            case Property::Scale: o.setLocalScale({v[0], v[1], o.localScale().z}); break;
            case Property::Size:
                if (o.rect()) o.rect()->setSizeDelta({v[0], v[1]});
                break;
            case Property::Color:
                if (target.drawable) target.drawable->setColor({v[0], v[1], v[2], v[3]});
                break;
            case Property::Alpha:
                if (target.group)
                    target.group->alpha = v[0];
                else if (target.drawable)
                    target.drawable->setAlpha(v[0]);
                break;
            default: break;
        }
    }
}

/// Events after one moment up to another; a repeating clip calls them in every round.
void Animator::callEvents(const Clip& clip, float from, float to) {
    const bool repeats = clip.loop && clip.length > 0;
    const Ref<Object> target(object());
    const std::vector<Clip::Event> events = clip.events;  // who hears one may do anything
    const float round = clip.length;
    for (int i = repeats ? int(std::max(from, 0.f) / round) : 0; i <= (repeats ? int(to / round) : 0); ++i)
        for (const Clip::Event& event : events) {
            const float at = event.time + float(i) * round;
            if (at > from && at <= to && target) target->send(event.call, event.argument);
        }
}

}
