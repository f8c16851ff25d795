#include "game/config/tables/offer_rows.h"

namespace zr {

template class Table<SpecialOfferConfigTemlate, "SpecialOfferConfigTemlateByte">;
template class Table<BeginnerGiftPackConfigTemplate, "BeginnerGiftPackConfigTemplateByte">;
template class Table<LimitGiftPackConfigTemplate, "LimitGiftPackConfigTemplateByte">;

}
