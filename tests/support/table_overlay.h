#pragma once
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/data/resources.h"
#include "tests/support/test_folder.h"

/// Tables of a test's own, in the place of the packaged ones.
class TableOverlay {
public:
    template <class Table>
    void write(const std::vector<typename Table::Row>& rows) const {
        using Row = typename Table::Row;
        engine::files::write(engine::concat(folder(), "/Config/", Table::kName),
                             engine::writeTable(&rows, engine::fieldType<std::vector<Row>>(), Table::kName,
                                                engine::simpleName(engine::typeName<Row>())));
    }
    const std::string& folder() const { return folder_; }
    void use() const { engine::resources().addRoot(folder(), true); }  ///< before the game reads them: in `prepare`

private:
    TestFolder folder_;
};
