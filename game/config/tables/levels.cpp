#define COMPILES_TABLES
#include "game/config/tables/levels.h"
