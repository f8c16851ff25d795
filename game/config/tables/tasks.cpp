#define COMPILES_TABLES
#include "game/config/tables/tasks.h"
