#pragma once
#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

/// A callback with identity. Two handlers are equal when they call the same method of the same object (or the same free
/// function); a lambda equals nothing but its own copies. A handler on something `Tracked` is silent once that is gone.
template <class... A>
class Handler {
public:
    Handler() = default;
    Handler(std::nullptr_t) {}

    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    Handler(T* object, M method)
        : Handler(object, method, [=](A... args) { call(object, method, std::forward<A>(args)...); }) {}
    /// Of the same identity, but called by way of `call`, which may convert the arguments for the method.
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    Handler(T* object, M method, std::function<void(A...)> call)
        : object_(object), type_(&typeid(M)), call_(std::move(call)) {
        static_assert(sizeof(method) <= sizeof(method_));
        std::memcpy(method_.data(), &method, sizeof(method));
        if constexpr (std::is_base_of_v<Tracked, T>) bind(object);
    }
    template <class R>
    Handler(R (*function)(A...)) : type_(&typeid(function)), call_(function) {
        std::memcpy(method_.data(), &function, sizeof(function));
    }
    template <class F>
        requires(std::is_invocable_v<F&, A...> && !std::is_same_v<std::decay_t<F>, Handler> &&
                 !std::is_pointer_v<std::decay_t<F>>)
    Handler(F function) : call_(std::move(function)) {
        unique_ = std::make_shared<char>();
    }

    /// The same callback, silent once `owner` is gone.
    template <class T>
    Handler ownedBy(T* owner) const {
        Handler copy = *this;
        copy.bind(owner);
        return copy;
    }

    explicit operator bool() const { return bool(call_); }
    bool expired() const { return owned_ && !owner_; }
    void operator()(A... args) const {
        if (call_ && !expired()) call_(std::forward<A>(args)...);
    }
    bool operator==(const Handler& other) const {
        return object_ == other.object_ && method_ == other.method_ && unique_ == other.unique_ &&
               (type_ == other.type_ || (type_ && other.type_ && *type_ == *other.type_));
    }

private:
    template <class T, class M>
    static void call(T* object, M method, A... args) {
        if constexpr (std::is_invocable_v<M, T*, A...>)
            (object->*method)(std::forward<A>(args)...);
        else
            (object->*method)();  // a method without parameters may listen too
    }
    void bind(const Tracked* owner) {
        owner_ = Ref<const Tracked>(owner);
        owned_ = true;
    }

    const void* object_ = nullptr;
    const std::type_info* type_ = nullptr;
    std::array<char, 2 * sizeof(void*)> method_{};
    std::shared_ptr<char> unique_;
    Ref<const Tracked> owner_;
    bool owned_ = false;
    std::function<void(A...)> call_;
};

/// A list of handlers, called in the order of adding. One handler may be in it twice. Adding and removing build a new
/// list: a running call does not reach what was added meanwhile and still reaches what was removed.
template <class... A>
class Handlers {
public:
    using Item = Handler<A...>;

    Handlers() = default;
    Handlers& operator=(Item only) {  ///< replaces all
        list_ = only ? std::make_shared<const List>(List{std::move(only)}) : nullptr;
        return *this;
    }
    Handlers& operator=(std::nullptr_t) { return clear(), *this; }

    void add(Item handler) {
        if (!handler) return;
        List next = living();
        next.push_back(std::move(handler));
        list_ = std::make_shared<const List>(std::move(next));
    }
    /// Called only while `owner` lives.
    template <class T>
    void connect(T* owner, Item handler) {
        add(handler.ownedBy(owner));
    }
    template <class T>
    void connect(const Ref<T>& owner, Item handler) {
        add(handler.ownedBy(owner.get()));
    }

    /// Takes the last equal handler out.
    void remove(const Item& handler) {
        List next = living();
        auto last = std::find(next.rbegin(), next.rend(), handler);
        if (last == next.rend()) return;
        next.erase(std::next(last).base());
        list_ = std::make_shared<const List>(std::move(next));
    }
    void clear() { list_ = nullptr; }

    bool empty() const { return living().empty(); }
    size_t size() const { return living().size(); }
    explicit operator bool() const { return !empty(); }

    void operator()(A... args) const {
        const auto running = list_;  // stays as it is whatever the handlers do
        if (!running) return;
        for (const Item& handler : *running) handler(args...);
    }

private:
    using List = std::vector<Item>;
    List living() const {
        List result;
        if (list_) std::ranges::copy_if(*list_, std::back_inserter(result), [](auto& h) { return !h.expired(); });
        return result;
    }
    std::shared_ptr<const List> list_;
};

}
