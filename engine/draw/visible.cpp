#include "engine/draw/visible.h"

namespace engine {

std::vector<Seen> seenThings() { return {}; }

}
