#define COMPILES_TABLES
#include "game/config/tables/reward_rows.h"
