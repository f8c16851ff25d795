#include "engine/ui/input.h"
namespace engine {
void Input::beginFrame() {}
}
