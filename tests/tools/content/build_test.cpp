/*
 * Checks on temporary folders that a source is copied whenever its text differs from the packaged
 * one, and that a failed write ends a spread of work early.
 */
#include "tools/content/build.h"

#include <gtest/gtest.h>

#include <atomic>

#include "engine/data/files.h"
#include "tests/support/test_folder.h"

namespace files = engine::files;

TEST(ContentBuild, TakesEverySourceThatDiffersWhateverItsDate) {
    const TestFolder source, packaged;
    content::Report report;
    content::Build build{source, packaged, report, {}};
    for (const char* text : {"as it was", "from an old backup"}) {
        files::write(source / "Main.scene", text);
        // Dates the source back, so that in the second round a comparison of dates would take the
        // copy from the first round for the newer one and skip it.
        files::touch(source / "Main.scene", -1000);
        content::copyFiles(build);
        EXPECT_EQ(files::read(packaged / "Main.scene"), text);
    }
}

TEST(ContentBuild, EndsWithTheFirstFileThatCannotBeWritten) {
    const TestFolder folder;
    files::write(folder / "taken", "a file where a folder should be");
    content::Report report;
    const content::Build build{folder, folder / "taken", report, {}};
    std::atomic<int> tries = 0;
    const auto write = [&](size_t) {
        ++tries;
        build.write("Main.scene", "");
    };
    // Every write fails here; the exception must come out of spread() and keep the remaining
    // pieces from starting.
    EXPECT_THROW(content::spread(1000, write), std::runtime_error);
    EXPECT_LE(tries, 16) << "each core tries once";
}
