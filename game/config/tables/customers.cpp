#define COMPILES_TABLES
#include "game/config/tables/customers.h"
