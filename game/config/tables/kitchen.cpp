#define COMPILES_TABLES
#include "game/config/tables/kitchen.h"
