#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/any.h"
#include "tools/content/build.h"

/// Design tables are written as rows of JSON, as "content/tables/README.md" tells.
namespace content {

struct SourceRow {
    engine::Any columns;
    std::string place;  ///< "tables/Food.jsonl:12"
};
using Sources = std::map<std::string, std::vector<SourceRow>>;  ///< by the short name of the table: "Food"

std::string sourceName(std::string_view table);  ///< "FoodConfigTemplateByte" → "Food"
Sources readTables(Build& build);

/// Adds the levels of the maps that have a "tables/maps/<map>/levels.json": their rules and their customers.
void generateLevels(Build& build, Sources& tables);

/// Where a packaged row was written, for the messages of checks; its table and key when this run did not build it.
std::string placeOf(std::string_view table, std::string_view key);

/// What is wrong with a picture's name, or "". The pictures themselves are not decoded.
std::string pictureFault(const std::string& atlas, const std::string& name);

/// Whether a kitchen can be played: its data fit together, and a simple player wins its levels.
void checkKitchens(Report& report);
void checkKitchenArt(Report& report, const std::string& mapId);

}
