#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/fields.h"

namespace zr {

/// One design table, whatever its rows: for the launch, the content build and checks that go through all of them.
struct TableInfo {
    std::string_view name;              ///< "LevelConfigTemplateByte"
    const engine::FieldType* rows;      ///< a std::vector of its row class
    const void* (*loaded)() = nullptr;  ///< the packaged rows; none when they cannot be read
    int launchPlace = 0;                ///< among those that the launch loads; 0: loaded on first use
    std::string rowName() const { return std::string(name.substr(0, name.size() - 4)); }  ///< without "Byte"
};
const std::vector<TableInfo>& allTables();  ///< by name

// For `GAME_TABLE`, before the program begins
constexpr int atLaunch(int place) { return place; }
void enterTable(const TableInfo& table);

}
