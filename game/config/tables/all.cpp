#include "game/config/tables/all.h"

#include <algorithm>

namespace zr {

namespace {
std::vector<TableInfo>& entered() {
    static std::vector<TableInfo> tables;
    return tables;
}
}

const std::vector<TableInfo>& allTables() { return entered(); }

void enterTable(const TableInfo& table) {
    entered().insert(std::ranges::upper_bound(entered(), table.name, {}, &TableInfo::name), table);
}

}
