#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/fields.h"

/// Design tables are MS-NRBF streams: one object of the table's class with an array `data` of rows, whose members are
/// matched by name. Rows hold texts, ints, floats and bools.
namespace engine {

/// Reads the rows of the table `className` into `rows`, a std::vector of records. Every length and id is checked: a
/// cut, foreign or hostile stream throws DataError before anything large is allocated.
void readTable(std::string_view stream, std::string_view className, void* rows, const FieldType& listType);
template <class Row>
std::vector<Row> readTable(std::string_view stream, std::string_view className) {
    std::vector<Row> rows;
    readTable(stream, className, &rows, fieldType<std::vector<Row>>());
    return rows;
}

/// The stream of a table, for the content build. `rowName` is the name of the row class inside the table's.
std::string writeTable(const void* rows, const FieldType& listType, std::string_view className,
                       std::string_view rowName);

}
