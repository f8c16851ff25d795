#pragma once
#include "engine/core/clock.h"
#include "engine/motion/routine.h"
#include "engine/scene/object.h"

namespace engine {

/// A piece of behaviour on an object. The life of a component:
///
///   onAwake       once, inside the call that first makes its object active. The whole new graph exists with its fields
///                 set; parents come before children, components in their order.
///   onEnable      directly after it, and each time object or component are switched on again
///   onFirstFrame  once, in the start step of a frame: never inside the activating call, before the first onFrame
///   onFrame, onLateFrame, onFixedStep   while enabled, active and started
///   onDisable     each time it is switched off, and before the end
///   onDestroy     last, only if it ever awoke; references to it still work inside
///
/// Constructors only set defaults. The order of a whole frame stands in "engine/app/app.h".
class Component : public Tracked {
public:
    Component() = default;
    Component(const Component&) = delete;

    Object* object() const { return object_; }
    int id() const { return id_; }
    const std::string& name() const { return object_->name(); }
    bool enabled() const { return enabled_; }
    void setEnabled(bool enabled);
    bool hasFailed() const { return failed_; }  ///< `onAwake` or `onFirstFrame` threw: it is only half set up
    bool isActiveAndEnabled() const { return enabled_ && object_ && object_->isActive(); }
    bool isDestroying() const { return destroying_ || (object_ && object_->isDestroying()); }

    template <class T>
    Ref<T> get() const {
        return object_->get<T>();
    }
    template <class T>
    Ref<T> getInChildren(bool inactiveToo = false) const {
        return object_->getInChildren<T>(inactiveToo);
    }
    template <class T>
    Ref<T> getInParents(bool inactiveToo = false) const {
        return object_->getInParents<T>(inactiveToo);
    }

    // Routines: run at once to their first wait; end with this component or when its object is switched off.
    RoutineHandle startRoutine(Routine routine);
    void stopRoutine(RoutineHandle routine);
    void stopRoutines();

    /// Calls `action` after `first` seconds and then every `interval` (0: once), also while the object is inactive,
    /// until the component ends. A call of the same name is replaced. Never runs inside this call.
    void repeat(std::string name, std::function<void()> action, Seconds first, Seconds interval = 0);
    void stopRepeating(std::string_view name);
    void stopRepeating();
    bool isRepeating(std::string_view name) const;

    virtual void fields(Fields&) {}

protected:
    virtual void onAwake() {}
    virtual void onEnable() {}
    virtual void onFirstFrame() {}
    virtual void onDisable() {}
    virtual void onDestroy() {}
    // These four switch themselves off where a class does not override them: never call them on the base.
    virtual void onFrame() { uses_ &= ~Frame; }
    virtual void onLateFrame() { uses_ &= ~Late; }
    virtual void onFixedStep() { uses_ &= ~Fixed; }
    virtual void onFocus(bool) {}
    virtual void onPause(bool) {}
    virtual void onQuit() {}

private:
    friend class Object;
    friend class World;
    enum Uses : uint8_t { Frame = 1, Late = 2, Fixed = 4 };
    Object* object_ = nullptr;
    int id_ = 0;
    int64_t awakeOrder_ = 0;  // 0: not awake yet
    int64_t readyPass_ = 0;   // runs in passes after this one
    uint8_t uses_ = Frame | Late | Fixed;
    bool enabled_ = true, on_ = false, started_ = false, destroying_ = false, gone_ = false, waitingToStart_ = false;
    bool failed_ = false;
};

/// The component as `T`, or null: a cast that remembers its answer for each class that it met.
template <class T>
T* componentCast(Component* component) {
    struct Met {
        const std::type_info* type;
        ptrdiff_t offset;
    };
    constexpr ptrdiff_t kOther = PTRDIFF_MIN;
    static Met cache[64] = {};
    const std::type_info* type = &typeid(*component);
    Met& met = cache[(reinterpret_cast<uintptr_t>(type) >> 4) % 64];
    if (met.type != type) {
        T* found = dynamic_cast<T*>(component);
        met = {type, found ? reinterpret_cast<char*>(found) - reinterpret_cast<char*>(component) : kOther};
    }
    return met.offset == kOther ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(component) + met.offset);
}

template <class T>
Ref<T> Object::get() const {
    for (Component* c : components_)
        if (T* found = componentCast<T>(c)) return Ref<T>(found);
    return nullptr;
}

template <class T>
std::vector<Ref<T>> Object::getAll() const {
    std::vector<Ref<T>> all;
    for (Component* c : components_)
        if (T* found = componentCast<T>(c)) all.push_back(found);
    return all;
}

template <class T>
Ref<T> Object::getInChildren(bool inactiveToo) const {
    if (!inactiveToo && !active_) return nullptr;
    if (auto found = get<T>()) return found;
    for (Object* child : children_)
        if (inactiveToo || child->activeSelf_)
            if (auto found = child->getInChildren<T>(inactiveToo)) return found;
    return nullptr;
}

template <class T>
std::vector<Ref<T>> Object::getAllInChildren(bool inactiveToo) const {
    std::vector<Ref<T>> all;
    if (!inactiveToo && !active_) return all;
    auto walk = [&](auto& self, const Object& object) -> void {
        for (Component* c : object.components_)
            if (T* found = componentCast<T>(c)) all.push_back(found);
        for (Object* child : object.children_)
            if (inactiveToo || child->activeSelf_) self(self, *child);
    };
    walk(walk, *this);
    return all;
}

template <class T>
Ref<T> Object::getInParents(bool inactiveToo) const {
    for (const Object* o = this; o; o = o->parent_)
        if (inactiveToo || o->active_)
            if (auto found = o->get<T>()) return found;
    return nullptr;
}

}
