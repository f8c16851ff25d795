#define COMPILES_TABLES
#include "game/config/tables/general.h"
