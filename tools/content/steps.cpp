#include "tools/content/build.h"

namespace content {

void buildTables(Build&) {}
void buildArt(Build&) {}
void buildSounds(Build&) {}
void checkTables(Report&) {}
void checkArt(Report&) {}
void checkSounds(Report&) {}

}
