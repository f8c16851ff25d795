#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/fields.h"

/// Design tables are MS-NRBF streams: one object with an array `data` of rows, members matched by name.
namespace engine {

/// Reads the rows of a table stream into `rows`, a std::vector of records (`type` is its item). Every length and id is
/// checked: a cut or hostile stream throws DataError before anything large is allocated.
void readTable(std::string_view stream, void* rows, const FieldType& listType);
template <class Row>
std::vector<Row> readTable(std::string_view stream) {
    std::vector<Row> rows;
    readTable(stream, &rows, fieldType<std::vector<Row>>());
    return rows;
}

/// The stream of a table, for the content build. `className` and `rowName` are the names that the stream carries.
std::string writeTable(const void* rows, const FieldType& listType, std::string_view className,
                       std::string_view rowName);

}
