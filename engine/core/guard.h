#pragma once
#include <exception>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

class Component;

namespace detail {
void reportFailure(std::string_view place, std::string_view subject);  // inside a catch block only
inline std::string subjectText(std::string_view text) { return std::string(text); }
std::string subjectText(const Component& component);  // its class and its object's path
}

/// Every call from the engine into game code goes through here: a failure is logged with its place and ends only this
/// one call; the frame goes on. `subject` is who was called: a component, or a text. Answers whether the call came
/// back.
template <class Subject, class F>
bool guarded(std::string_view place, const Subject& subject, F&& call) noexcept {
    try {
        std::forward<F>(call)();
        return true;
    } catch (...) {
        detail::reportFailure(place, detail::subjectText(subject));
        return false;
    }
}

}
