#include "game/config/tables/customers.h"

namespace zr {

template class Table<CustomerAvatarTemplate, "CustomerAvatarTemplateByte">;
template class Table<CustomerCommonConfigTemplate, "CustomerCommonConfigTemplateByte">;
template class Table<ComboConfigTemplate, "ComboConfigTemplateByte">;
template class Table<DDACoefficientConfigTemplate, "DDACoefficientConfigTemplateByte">;
template class Table<DDACommonConfigTemplate, "DDACommonConfigTemplateByte">;
template class Table<DDAMapConfigTemplate, "DDAMapConfigTemplateByte">;

}
