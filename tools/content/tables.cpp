#include "tools/content/build.h"

namespace content {

void buildTables(Build&) {}
void checkTables(Report&) {}

}
