#pragma once
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

/// The name of a type as written in code, "zr::EnergyMan"; works for types that are only declared.
template <class T>
constexpr std::string_view typeName() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr size_t from = text.find("T = ") + 4;
    return text.substr(from, text.rfind(']') - from);
}

/// A call on an empty reference, or on one whose target is gone.
struct DeadObject : std::logic_error {
    using std::logic_error::logic_error;
};

class Tracked;

namespace detail {
extern uint32_t* generations;  // the living generation of each slot; slot 0 matches nobody
[[noreturn]] void throwDead(std::string_view type);
Tracked* targetOf(uint32_t slot, uint32_t generation);
}

/// Base of everything that a Ref may point to. A copy is a new target: references stay with the original.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked();

protected:
    /// All references read none from now on; the memory may live on until the frame ends.
    void endReferences();
    bool referable() const { return detail::generations[slot_] == generation_; }

private:
    template <class>
    friend class Ref;
    uint32_t slot_ = 0;
    uint32_t generation_ = 0;
};

/// A reference that never dangles: it reads none as soon as its target is destroyed or unloaded.
/// Copying costs nothing. `T` need only be declared. References belong to the main thread.
template <class T>
class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : p_(object) {
        if (object) {
            const Tracked& tracked = *object;
            slot_ = tracked.slot_;
            generation_ = tracked.generation_;
        }
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& derived) : p_(derived.p_), slot_(derived.slot_), generation_(derived.generation_) {}

    explicit operator bool() const { return alive(); }
    T* get() const { return alive() ? p_ : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!alive()) detail::throwDead(typeName<T>());
        return *p_;
    }

    /// Two references are equal when they lead to the same living target, or both to none.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return static_cast<const void*>(get()) == static_cast<const void*>(other.get());
    }
    bool operator==(std::nullptr_t) const { return !alive(); }
    bool operator==(const T* other) const { return get() == other; }

private:
    template <class>
    friend class Ref;
    friend struct std::hash<Ref<T>>;
    bool alive() const { return detail::generations[slot_] == generation_; }

    T* p_ = nullptr;
    uint32_t slot_ = 0;
    uint32_t generation_ = 0;
};

template <class T>
Ref(T*) -> Ref<T>;

/// What a look-up answers with a plain pointer that may be null, for this call only. To follow it then is an exception
/// and not a crash: content may lack what the code expects.
template <class T>
class Found {
public:
    Found(T* p) : p_(p) {}
    operator T*() const { return p_; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!p_) detail::throwDead(typeName<T>());
        return *p_;
    }

private:
    T* p_;
};

/// The same target as another class, or none when it is not of that class.
template <class T, class U>
Ref<T> as(const Ref<U>& from) {
    return Ref<T>(dynamic_cast<T*>(from.get()));
}

}

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& r) const {
        return std::hash<uint64_t>()((uint64_t(r.slot_) << 32) | r.generation_);
    }
};
