/*
 * Adopting a value destroys the one held before and registers a reset that frees the new one
 * later.
 */
#include "engine/core/static.h"

#include <utility>

namespace engine::detail {

void* StaticValue::adopt(void* value, void (*destroy)(void*)) {
    reset();
    value_ = value;
    destroy_ = destroy;
    game_ = currentGame();
    atGameEnd([this] { reset(); });
    return value;
}

void StaticValue::reset() {
    if (value_) destroy_(std::exchange(value_, nullptr));
}

}
