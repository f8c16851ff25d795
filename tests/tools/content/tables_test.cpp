#include "tools/content/tables/tables.h"

#include "engine/data/files.h"
#include "game/game.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

namespace {

/// The game's own tables with one row written differently.
struct Change {
    const char *table, *what, *with;
    const char* message;  ///< part of what the author reads
};

/// A copy of the sources that can be changed, and what the content tool says to it.
class Sources {
public:
    Sources() {
        const std::string folder = SOURCE_FOLDER "/content/tables/";
        for (const std::string& file : engine::files::list(folder, true))
            put(file.substr(folder.size()), engine::files::read(file).value_or(""));
    }
    void put(const std::string& file, const std::string& text) {
        engine::files::write(source_ / ("tables/" + file), files_[file] = text);
    }
    std::string faults() {
        testing::internal::CaptureStderr();
        content::Report report;
        content::Build build{source_, packaged_, report, {}};
        content::buildTables(build);
        if (!report.errors()) {
            TestEngine game({.classes = zr::registerGame, .content = {packaged_, CONTENT_FOLDER}});
            content::checkTables(report);
        }
        return testing::internal::GetCapturedStderr();
    }
    std::string faultsWith(const Change& change) {
        const std::string file = std::string(change.table) + ".jsonl", text = files_[file];
        const size_t at = text.find(change.what);
        if (at == std::string::npos) return engine::concat("nothing to change: ", change.what);
        put(file, std::string(text).replace(at, std::string_view(change.what).size(), change.with));
        const std::string faults = this->faults();
        put(file, text);
        return faults;
    }

private:
    TestFolder source_, packaged_;
    std::map<std::string, std::string> files_;
};

}

TEST(TableCheck, RefusesWhatWouldBreakTheGame) {
    Sources tables;
    EXPECT_EQ(tables.faults(), "") << "the tables as they are";
    const Change cases[] = {
        // syntax
        {"maps/5/Food", "\"scaleInTray\"", "\"scaleOnTray\"", "Food.jsonl:3: \"scaleOnTray\": there is no such column"},
        {"Combo", "\"time\":5", "\"time\":5.5", "expected a whole number"},
        {"Combo", "\"key\":2", "\"key\":1", "stands at tables/Combo.jsonl:1 already"},
        {"Locale/level_popups", "\"fr\":\"Continuer\"", "\"fr\":\"\"", "eight languages"},
        {"Locale/level", "{1} Sekunden", "{0} Sekunden", "exactly as in English"},
        {"maps/5/Food", "[10,12,14]", "\"[10, 12]\"", "without blanks"},
        {"FTE", "\"ClickArea\"", "\"ClickAria\"", "FTE.jsonl:5: \"stepList\": \"ClickAria\" is none of"},
        {"Combo", "{\"key\":2", "\"key\":2", "Combo.jsonl:2: a row is written as"},
        // references
        {"maps/5/TrayArea", "5201", "5999", "there is no Food 5999"},
        {"Boosts", "Boost_name_1\"", "Boost_name_x\"", "there is no Text Boost_name_x"},
        {"Global", "50401", "50499", "needs the row \"50499\""},
        {"Boosts", "prop_supercook\"", "prop_soup\"", "has no picture \"prop_soup\""},
        {"Collectionactivity", "101,10#1,1", "101,10;1,1", "another mark"},
        // exact counts and lists
        {"Combo", "{\"key\":5", "//{\"key\":5", "exactly 5 rows"},
        {"PiggyBank", "[300,500,800]", "[300,500]", "equally long"},
        {"Achievement", "[5,20,60]", "[5,20]", "three stars"},
        {"Shop", "\"key\":6,", "\"key\":6,\"productType\":11,", "in pairs"},
        {"maps/5/Upgrade", "\"level\":2", "\"level\":3", "exactly the levels 0, 1 and 2"},
        {"Task2", "\"condition\":2", "\"condition\":0,\"type\":7", "nothing counts this type"},
        {"SpecialOffer", "\"curPrice\":1.99", "\"curPrice\":2.99", "differs from the price"},
        {"Marathon", "[3,6,9]", "[3,6,10]", "equal strides"},
        {"FTE", "\"StartLevel\"", "\"StartLevel\",\"param2\":null", "both parameters"},
        // the world
        {"Round", "5073", "5063", "must begin with slot"},
        {"Round", "\"totalLevelCount\":7", "\"totalLevelCount\":8", "runs on: 7"},
        {"maps/5/Level", "\"unlockFragment\":1,", "", "holds 0 keys"},
        {"Map", "\"levelEnd\":16", "\"levelEnd\":15", "numbered 1 to 15"},
        // the kitchen
        {"maps/5/Formula", "[2,1,1]", "[2,1]", "one number for each ingredient"},
        {"maps/5/Formula", "[5101,5103]", "[5101,5201]", "made of itself"},
        {"maps/5/TrayArea", "5203", "5105", "is only added later"},
        {"maps/5/CookArea", "\"phaseFormulaId2\":52", "\"phaseFormulaId2\":51", "burnt food"},
        {"maps/5/Upgrade", "\"cash\":100", "\"cash\":1000", "too few for the first lesson"},
        {"maps/5/CookArea", "\"phaseTime1\"", "\"gatherCount\":[1,1,2],\"phaseTime1\"", "at both steps or at neither"},
        {"Achievement", "burger_deluxe", "cheeseburger", "no food is named cheeseburger"},
        {"maps/5/MapSupply", "bun_bin", "bread_bin", "no template prefab/bread_bin"},
        {"maps/5/TimeLines", "5201", "5202", "comes later"},
        {"maps/5/Level", "\"levelPassValue\":90", "\"levelPassValue\":900", "of 900"},
    };
    for (const Change& change : cases) {
        const std::string faults = tables.faultsWith(change);
        EXPECT_NE(faults.find(change.message), std::string::npos) << change.table << ", " << change.with << ":\n"
                                                                  << faults;
    }
}

/// A map that a script makes needs only its kitchen and a few numbers.
TEST(LevelGenerator, MakesFairLevelsFromAShortDescription) {
    Sources tables;
    tables.put("maps/5/TimeLines.jsonl", "");
    tables.put("maps/5/Level.jsonl", "");
    tables.put("maps/5/levels.json", R"({"map": 5, "customers": [6, 13], "gap": [7.5, 5], "dishesEach": [1, 1.7],
        "patience": [42, 30], "target": [0.55, 0.7],
        "dishes": [{"food": 5201, "weight": 3}, {"food": 5202, "from": 3, "weight": 2},
                   {"food": 5106, "from": 5, "weight": 2}]})");
    EXPECT_EQ(tables.faults(), "");
}
