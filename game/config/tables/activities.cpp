#define COMPILES_TABLES
#include "game/config/tables/activities.h"
