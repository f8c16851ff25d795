#pragma once
#include <functional>

namespace engine {

namespace detail {
int currentGame();                            // counts the games that this process has started
void atGameEnd(std::function<void()> clean);  // run in reverse order

/// All of `Static` that does not depend on its type. Headers are full of statics, so the template is kept thin.
class StaticValue {
public:
    void* get() const { return game_ == currentGame() ? value_ : nullptr; }
    void* adopt(void* value, void (*destroy)(void*));

private:
    void reset();
    void* value_ = nullptr;
    void (*destroy_)(void*) = nullptr;
    int game_ = -1;
};
}

/// Static state of a game. It begins anew with each game that a process starts, as every test does:
///     static Static<int> nextNumber;   ++*nextNumber;
template <class T>
class Static {
public:
    constexpr Static() = default;
    constexpr explicit Static(T (*first)()) : first_(first) {}
    Static(const Static&) = delete;

    T& operator*() {
        void* value = value_.get();
        if (!value)
            value = value_.adopt(first_ ? new T(first_()) : new T(), [](void* old) { delete static_cast<T*>(old); });
        return *static_cast<T*>(value);
    }
    T* operator->() { return &**this; }

private:
    T (*first_)() = nullptr;
    detail::StaticValue value_;
};

}
