#define COMPILES_TABLES
#include "game/config/tables/upgrade_rows.h"
