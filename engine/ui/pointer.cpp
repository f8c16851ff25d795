#include "engine/ui/pointer.h"
namespace engine {
void EventSystem::step() {}
}
