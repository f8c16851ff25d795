#define COMPILES_TABLES
#include "game/config/tables/world_rows.h"
