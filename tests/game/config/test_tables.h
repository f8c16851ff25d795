#pragma once
#include <gtest/gtest.h>

#include <map>

#include "engine/data/files.h"
#include "game/game.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"
#include "tools/content/build.h"

/// A few design tables, written as authors write them: {{"Island", R"({"key":1})"}}.
class TestTables {
public:
    explicit TestTables(const std::map<std::string, std::string>& tables) {
        for (const auto& [name, rows] : tables) engine::files::write(source_ / ("tables/" + name + ".jsonl"), rows);
        content::Report report;
        content::Build build{source_, packaged_, report, {}};
        content::buildTables(build);
        EXPECT_EQ(report.errors(), 0);
    }
    const std::string& folder() const { return packaged_; }

private:
    TestFolder source_, packaged_;
};

/// A game that has only these tables.
class TableGame : TestTables, public TestEngine {
public:
    explicit TableGame(const std::map<std::string, std::string>& tables)
        : TestTables(tables), TestEngine({.classes = zr::registerGame, .content = {folder()}}) {}
};
