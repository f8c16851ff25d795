#include "game/config/tables/shop.h"

namespace zr {

template class Table<ShopConfigTemplate, "ShopConfigTemplateByte">;
template class Table<PiggyBankConfigTemplate, "PiggyBankConfigTemplateByte">;
template class Table<TurnTableConfigTemplate, "TurnTableConfigTemplateByte">;
template class Table<DailybonusConfigTemplate, "DailybonusConfigTemplateByte">;

}
