#pragma once
#include "game/prelude.h"

namespace zr {

/// An answer that somebody waits for: given exactly once. Copies share the one shot. When the last copy is lost without
/// an answer, the waiting one gets an empty answer in the next frame; after its owner's end it gets none.
template <class... A>
class Once {
public:
    Once(engine::Component* owner, std::function<void(A...)> answer) : shot_(new Shot{owner, std::move(answer)}) {}
    Once(const Once&) = default;  // no moves: they would leave an empty one behind
    Once& operator=(const Once&) = default;

    void operator()(A... a) const {
        if (auto answer = std::exchange(shot_->answer, nullptr)) answer(std::move(a)...);
    }
    void drop() const { shot_->answer = nullptr; }  ///< another road was taken: it will never run

private:
    struct Shot {
        Ref<engine::Component> owner;
        std::function<void(A...)> answer;
        ~Shot() {
            if (answer && owner) engine::delay(0, owner, [f = std::move(answer)] { f(A{}...); });
        }
    };
    std::shared_ptr<Shot> shot_;
};

}
