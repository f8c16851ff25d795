#pragma once
#include <functional>
#include <optional>

namespace engine {

namespace detail {
int currentGame();                            // counts the games that this process has started
void atGameEnd(std::function<void()> clean);  // run in reverse order
}

/// Static state of a game. It begins anew with each game that a process starts, as every test does:
///     static Static<int> nextNumber;   ++*nextNumber;
template <class T>
class Static {
public:
    Static() = default;
    explicit Static(std::function<T()> first) : first_(std::move(first)) {}
    Static(const Static&) = delete;

    T& operator*() {
        if (game_ != detail::currentGame() || !value_) begin();
        return *value_;
    }
    T* operator->() { return &**this; }

private:
    void begin() {
        game_ = detail::currentGame();
        if (first_)
            value_.emplace(first_());
        else
            value_.emplace();
        detail::atGameEnd([this] { value_.reset(); });
    }
    std::function<T()> first_;
    std::optional<T> value_;
    int game_ = -1;
};

}
