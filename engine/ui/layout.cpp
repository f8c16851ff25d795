#include "engine/ui/layout.h"
namespace engine {
void layoutAll() {}
}
