#define COMPILES_TABLES
#include "game/config/tables/shop.h"
