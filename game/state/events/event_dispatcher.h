#pragma once
#include "game/foundation/singletons.h"
#include "game/state/events/event_values.h"

namespace zr {

using EventListener = engine::Handler<const engine::Any&>;

/// The game's event bus. Whoever changes shared state announces it here, and all who care are called at once, the
/// oldest subscription first, before the announcement returns. A listener that throws ends the dispatch. The game
/// itself uses the checked functions below.
class EventDispatcher : public ZRMonoSingleton<EventDispatcher, endsWithSave(44)> {
public:
    /// A listener is subscribed to an event at most once; subscribing again moves it to the end. One that is added
    /// during a dispatch hears the next one, one that is removed still hears the running one.
    void addEventListener(CommonEvent event, EventListener listener);
    void removeEventListener(CommonEvent event, const EventListener& listener);
    void dispatchEvent(CommonEvent event, const engine::Any& argument = {});

protected:
    void Initialize() override {}

private:
    std::unordered_map<int, engine::Handlers<const engine::Any&>> OnEventDispatcherDelegate;
};

/// Whether an event that carries a `T` may be sent with `V`: a value that becomes a `T` without loss, or nothing.
template <class T, class... V>
constexpr bool isValueOf = std::is_void_v<T> && sizeof...(V) == 0;
template <class T, class V>
constexpr bool isValueOf<T, V> = std::is_convertible_v<V, T> && requires(const V& value) { T{value}; };
template <class T, class V>
constexpr bool isValueOf<std::optional<T>, V> = isValueOf<T, V>;
template <class T>
constexpr bool isValueOf<std::optional<T>> = true;
template <>
inline constexpr bool isValueOf<engine::Any> = true;
template <>
inline constexpr bool isValueOf<int, bool> = false;  // an `Any` keeps a bool, which would be read as 0

/// Announces an event with the value that it carries: `dispatch<ROUND_REFRESHED>(mapId)`. Nobody hears it while the game
/// ends.
template <CommonEvent event, class... V>
void dispatch(const V&... value) {
    static_assert(isValueOf<EventValue<event>, V...>, "event_values.h says what this event carries");
    if (const auto bus = EventDispatcher::getInstance()) bus->dispatchEvent(event, engine::Any(value...));
}

template <class T>
struct ReadValue {
    static T from(const engine::Any& argument) { return argument.get<T>(); }
};
template <>
struct ReadValue<int> {
    static int from(const engine::Any& argument);  ///< also of an id that comes as text
};
template <>
struct ReadValue<engine::Any> {
    static const engine::Any& from(const engine::Any& argument) { return argument; }
};
template <class T>
struct ReadValue<std::optional<T>> {
    static std::optional<T> from(const engine::Any& argument) {
        return argument.isNone() ? std::nullopt : std::optional(ReadValue<T>::from(argument));
    }
};

/// Who hears of an event; made by `on`.
struct Subscription {
    explicit Subscription(CommonEvent to, EventListener by) : event(to), listener(std::move(by)) {}
    CommonEvent event;
    EventListener listener;
};
using Subscriptions = std::vector<Subscription>;

/// Whether `F` can be called with a `T`, after the object of a method. One that takes an `Any` would have to guess.
template <class T, class F, class... O>
constexpr bool isListenerTo = std::is_invocable_v<F&, O..., std::add_lvalue_reference_t<const T>> &&
                              (std::is_same_v<T, engine::Any> || !std::is_invocable_v<F&, O..., const engine::Any&>);

/// `subscribe({on<ROUND_REFRESHED>(this, &IslandItem::OnRoundChanged)})`: the method takes the event's value or nothing.
/// It ends by itself with a component or another tracked object.
template <CommonEvent event, class T, class M>
Subscription on(T* object, M method) {
    using Value = EventValue<event>;
    if constexpr (std::is_invocable_v<M, T*>) {
        return Subscription(event, {object, method});
    } else {
        static_assert(isListenerTo<Value, M, T*>, "event_values.h says what this event carries");
        return Subscription(event, {object, method, [=](const engine::Any& argument) {
                                        (object->*method)(ReadValue<Value>::from(argument));
                                    }});
    }
}
/// The same with a lambda, which ends with the bus.
template <CommonEvent event, class F>
Subscription on(F listener) {
    using Value = EventValue<event>;
    if constexpr (std::is_invocable_v<F&>) {
        return Subscription(event, [=](const engine::Any&) mutable { listener(); });
    } else {
        static_assert(isListenerTo<Value, F>, "event_values.h says what this event carries");
        return Subscription(event,
                            [=](const engine::Any& argument) mutable { listener(ReadValue<Value>::from(argument)); });
    }
}

void subscribe(const Subscriptions& all);
void unsubscribe(const Subscriptions& all);  ///< finds methods again, and lambdas by the list that subscribed them

}
