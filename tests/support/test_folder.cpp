#include "tests/support/test_folder.h"

#include <stdlib.h>

#include "engine/data/files.h"

TestFolder::TestFolder() : path_(testing::TempDir() + "copper-ladle-test-XXXXXX") {
    if (!mkdtemp(path_.data())) throw std::runtime_error("no temporary folder can be made");
}
TestFolder::~TestFolder() { engine::files::removeFolder(path_); }
