#include "engine/core/ref.h"

#include <cxxabi.h>

#include <memory>
#include <vector>

#include "engine/core/text.h"

namespace engine {

namespace {
// Kept for the life of the process: references of a finished game must still read none in the next one.
struct Slots {
    std::vector<uint32_t> generations{1};  // no reference has slot 0 with generation 1
    std::vector<Tracked*> targets{nullptr};
    std::vector<uint32_t> free;
};
Slots& slots() {
    static Slots& all = *new Slots();  // never freed: static objects may still hold references at the very end
    return all;
}
}

uint32_t* detail::generations = slots().generations.data();

Tracked::Tracked() {
    Slots& all = slots();
    if (all.free.empty()) {
        slot_ = uint32_t(all.generations.size());
        all.generations.push_back(1);
        all.targets.push_back(nullptr);
        detail::generations = all.generations.data();
    } else {
        slot_ = all.free.back();
        all.free.pop_back();
    }
    generation_ = all.generations[slot_];
    all.targets[slot_] = this;
}

Tracked::~Tracked() { endReferences(); }

void Tracked::endReferences() {
    if (!referable()) return;
    Slots& all = slots();
    all.targets[slot_] = nullptr;
    if (++all.generations[slot_] == 0) all.generations[slot_] = 1;
    all.free.push_back(slot_);
}

void detail::throwDead(std::string_view type) {
    throw DeadObject(concat("a call on a reference to ", type, " that is empty or whose target is gone"));
}

Tracked* detail::targetOf(uint32_t slot, uint32_t generation) {
    return generations[slot] == generation ? slots().targets[slot] : nullptr;
}

}
