#define COMPILES_TABLES
#include "game/config/tables/offer_rows.h"
