#include "tools/content/build.h"

namespace content {

void buildSounds(Build&) {}
void checkSounds(Report&) {}

}
