#include "tools/content/build.h"

namespace content {

void buildArt(Build&) {}
void checkArt(Report&) {}

}
