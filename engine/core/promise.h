#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

/// A result that comes later, once: a value or a reason why not. It may stay open for ever. Copies share one result; a
/// handler added after the answer runs at once.
template <class T>
class Promise {
public:
    void resolve(T value) {
        if (answered()) return;
        state_->value = std::move(value);
        settle();
    }
    void reject(std::string reason) {
        if (answered()) return;
        state_->reason = std::move(reason);
        settle();
    }
    bool answered() const { return state_->value || state_->reason; }
    const std::optional<T>& value() const { return state_->value; }
    const std::optional<std::string>& reason() const { return state_->reason; }

    const Promise& then(std::function<void(const T&)> done) const {
        return finally([state = state_.get(), done] {
            if (state->value) done(*state->value);
        });
    }
    const Promise& fail(std::function<void(const std::string&)> failed) const {
        return finally([state = state_.get(), failed] {
            if (state->reason) failed(*state->reason);
        });
    }
    const Promise& finally(std::function<void()> handler) const {
        if (answered())
            handler();
        else
            state_->handlers.push_back(std::move(handler));
        return *this;
    }
    /// The next promise of a chain: made from this one's value, refused with this one's reason.
    template <class F>
    auto chain(F next) const {
        using Next = std::invoke_result_t<F, const T&>;
        Next result;
        then([next, result](const T& value) mutable {
            next(value)
                .then([result](const auto& v) mutable { result.resolve(v); })
                .fail([result](const std::string& r) mutable { result.reject(r); });
        });
        fail([result](const std::string& reason) mutable { result.reject(reason); });
        return result;
    }

private:
    struct State {
        std::optional<T> value;
        std::optional<std::string> reason;
        std::vector<std::function<void()>> handlers;
    };
    void settle() {
        const auto keep = state_;
        for (auto& handler : std::exchange(keep->handlers, {})) handler();
    }
    std::shared_ptr<State> state_ = std::make_shared<State>();
};

}
