/*
 * Passes a component's calls on: switching on or off goes to the world of its object, routines and
 * repeated calls go to the shared `routines()`, which gets the component as their owner. None of
 * their state is kept here.
 */
#include "engine/scene/component.h"

#include "engine/core/guard.h"
#include "engine/scene/world.h"

namespace engine {

void Component::setEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    // The flag has to change first, so that the world finds the new value. Without an object it is
    // just stored.
    if (object_) object_->world()->switchComponent(*this);
}
RoutineHandle Component::startRoutine(Routine routine) { return routines().start(*this, std::move(routine)); }
void Component::stopRoutine(RoutineHandle routine) { routines().stop(std::move(routine)); }
void Component::stopRoutines() { routines().stopAll(*this); }
void Component::repeat(std::string name, std::function<void()> action, Seconds first, Seconds interval) {
    routines().repeat(*this, std::move(name), std::move(action), first, interval);
}
void Component::stopRepeating(std::string_view name) { routines().stopRepeating(*this, name); }
void Component::stopRepeating() { routines().stopRepeating(*this, ""); }
bool Component::isRepeating(std::string_view name) const { return routines().isRepeating(*this, name); }

std::string detail::subjectText(const Component& component) {
    const TypeInfo* type = classOf(component);
    return concat(type ? type->cppName : "a component", " on ",
                  component.object() ? component.object()->path() : "no object");
}

}
