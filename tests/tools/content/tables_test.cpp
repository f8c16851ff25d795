/*
 * Runs the content tool on a copy of the shipped tables and reads what it complains about. Most
 * tests make one small change, expect a certain message and put the table back; others add rows or
 * let levels be generated and expect no complaint. Sources holds the copy and does the work: it
 * builds the tables, and if that succeeds it starts an engine on the result and checks them there.
 * An empty answer means that nothing was refused.
 */
#include "tools/content/tables/tables.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/config/tables/world_rows.h"
#include "game/game.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

namespace {

/// The game's own tables with one row written differently.
struct Change {
    // The table is a path below the tables folder without its ending, and only the first
    // occurrence of `what` is replaced.
    const char *table, *what, *with;
    const char* message;  ///< part of what the author reads
};

/// A copy of the sources that can be changed, and what the content tool says to it.
class Sources {
public:
    Sources() {
        // The slash at the end matters: cutting off this length leaves a path relative to the
        // tables, such as maps/5/Food.jsonl.
        const std::string folder = SOURCE_FOLDER "/content/tables/";
        for (const std::string& file : engine::files::list(folder, true))
            put(file.substr(folder.size()), engine::files::read(file).value_or(""));
    }
    // Keeps text and file in step, since faultsWith() takes the text from memory while the build
    // reads the disk. A file that does not exist yet is added.
    void put(const std::string& file, const std::string& text) {
        engine::files::write(source_ / ("tables/" + file), files_[file] = text);
    }
    /// `look` sees the tables as the game reads them.
    std::string faults(const std::function<void()>& look = [] {}) {
        // The report writes to stderr, so everything from here to the end of the method is caught,
        // including what the engine says when it starts.
        testing::internal::CaptureStderr();
        content::Report report;
        content::Build build{source_, packaged_, report, {}};
        content::buildTables(build);
        // Tables that could not be built are not loaded, so a fault of the build hides those that
        // only checkTables() would find. A case must therefore break nothing else before the check
        // it is meant for.
        if (!report.errors()) {
            // The fresh tables come first, so they are found before the shipped ones; art and the
            // rest come from the real content.
            TestEngine game({.classes = zr::registerGame, .content = {packaged_, CONTENT_FOLDER}});
            content::checkTables(report);
            // Has to run here, as the engine with its tables ends with this block.
            look();
        }
        return testing::internal::GetCapturedStderr();
    }
    std::string faultsWith(const Change& change) {
        // A copy, because put() overwrites the stored text and the old one is needed to restore
        // it.
        const std::string file = std::string(change.table) + ".jsonl", text = files_[file];
        const size_t at = text.find(change.what);
        // Returned as if it were a complaint: it lacks the expected message, so the case fails and
        // tells that the table no longer contains its text.
        if (at == std::string::npos) return engine::concat("nothing to change: ", change.what);
        put(file, std::string(text).replace(at, std::string_view(change.what).size(), change.with));
        // The local string hides the method of the same name, hence this->.
        const std::string faults = this->faults();
        // Restores the table, so that the next case starts from the shipped state again.
        put(file, text);
        return faults;
    }

private:
    TestFolder source_, packaged_;
    std::map<std::string, std::string> files_;
};

void expectRefused(std::initializer_list<Change> cases) {
    // One copy serves all cases, which saves reading the tables anew for each. A case that fails
    // does not stop the others.
    Sources tables;
    for (const Change& change : cases) {
        const std::string faults = tables.faultsWith(change);
        EXPECT_NE(faults.find(change.message), std::string::npos) << change.table << ", " << change.with << ":\n"
                                                                  << faults;
    }
}

}

TEST(TableCheck, RefusesWrongSyntaxAndReferences) {
    // Comes first, because a fault in the shipped tables would turn up in the cases below as well.
    EXPECT_EQ(Sources().faults(), "") << "the tables as they are";
    // Some messages include the line of the row, as in Food.jsonl:3, so rows added above it in the
    // shipped table change what is expected. In the third case key 2 becomes a second key 1, and
    // the message must point to the row that had it first.
    expectRefused({
        {"maps/5/Food", "\"scaleInTray\"", "\"scaleOnTray\"", "Food.jsonl:3: \"scaleOnTray\": there is no such column"},
        {"Combo", "\"time\":5", "\"time\":5.5", "expected a whole number"},
        {"Combo", "\"key\":2", "\"key\":1", "stands at tables/Combo.jsonl:1 already"},
        {"Locale/level_popups", "\"fr\":\"Continuer\"", "\"fr\":\"\"", "eight languages"},
        {"Locale/level", "{1} Sekunden", "{0} Sekunden", "exactly as in English"},
        {"maps/5/Food", "[10,12,14]", "\"[10, 12]\"", "without blanks"},
        {"FTE", "\"ClickButton\"", "\"ClickBottom\"", "\"stepList\": \"ClickBottom\" is none of"},
        {"Combo", "{\"key\":2", "\"key\":2", "Combo.jsonl:2: a row is written as"},
        {"maps/5/TrayArea", "5201", "5999", "there is no Food 5999"},
        {"Boosts", "Boost_name_1\"", "Boost_name_x\"", "there is no Text Boost_name_x"},
        {"Global", "50401", "50499", "needs the row \"50499\""},
        {"Boosts", "prop_supercook\"", "prop_soup\"", "has no picture \"prop_soup\""},
        {"Collectionactivity", "101,10#1,1", "101,10;1,1", "another mark"},
    });
}

TEST(TableCheck, RefusesWrongCountsAndAnUnplayableWorld) {
    // The replacement often leaves a list or a count one off: commenting out a row of Combo leaves
    // four of five, and [3,6,10] has strides of 3, 3 and 4. The lesson with tip 9100 loses the
    // step that pauses the customers.
    expectRefused({
        {"Combo", "{\"key\":5", "//{\"key\":5", "exactly 5 rows"},
        {"PiggyBank", "[300,500,800]", "[300,500]", "equally long"},
        {"Achievement", "[3,10,25]", "[3,10]", "three stars"},
        {"Shop", "\"key\":6,", "\"key\":6,\"productType\":11,", "in pairs"},
        {"maps/5/Upgrade", "\"level\":2", "\"level\":3", "exactly the levels 0, 1 and 2"},
        {"maps/5/Food", "\"scaleInTray\"", "\"price\":[3,4],\"scaleInTray\"", "its price never rises"},
        {"Task2", "\"condition\":2", "\"condition\":0,\"type\":7", "nothing counts this type"},
        {"SpecialOffer", "\"curPrice\":1.99", "\"curPrice\":2.99", "differs from the price"},
        {"SpecialOffer", "101,400;4,2", "101,400;3,2", "sells boost 3 to players who cannot use it yet"},
        {"Shop", "101,400;4,2", "101,400;3,2", "\"reward\" differs from that of its product"},
        {"Marathon", "[3,6,9]", "[3,6,10]", "equal strides"},
        {"FTE", "\"StartLevel\"", "\"StartLevel\",\"param2\":null", "both parameters"},
        {"FTE", "\"tip\":9100,\"changeType\":\"PauseCustomerQueue\"", "\"tip\":9101", "nobody can read tip 9100"},
        {"Round", "5073", "5063", "must begin with slot"},
        {"Round", "\"totalLevelCount\":7", "\"totalLevelCount\":8", "runs on: 7"},
        {"maps/5/Level", "\"unlockFragment\":1,", "", "holds 0 keys"},
        {"Map", "\"levelEnd\":16", "\"levelEnd\":15", "numbered 1 to 15"},
    });
}

TEST(TableCheck, RefusesKitchensThatCannotCook) {
    // These rows are well formed, but the kitchen would not work with them. [2,1] gives two
    // numbers to three ingredients, and making 5201 an ingredient of its own formula leaves no way
    // to begin.
    expectRefused({
        {"maps/5/Formula", "[2,1,1]", "[2,1]", "one number for each ingredient"},
        {"maps/5/Formula", "[5101,5103]", "[5101,5201]", "made of itself"},
        {"maps/5/TrayArea", "5203", "5105", "is only added later"},
        {"maps/5/CookArea", "\"phaseFormulaId2\":52", "\"phaseFormulaId2\":51", "burnt food"},
        {"maps/5/CookArea", "[5,4,3]", "\"[5,soon,3]\"", "CookArea.jsonl:3: \"phaseTime1\" is a list of seconds"},
        {"maps/5/Food", "[10,12,14]", "[10,12.5,14]", "\"price\" holds whole numbers"},
        {"maps/5/Food", "[5101,5105]", "[5105,5101]", "in the same order"},
        {"maps/5/CookArea", "\"supplyMaterial\":5102", "\"supplyMaterial\":5105", "the one ingredient"},
        {"maps/5/CookArea", "\"phaseTime1\"", "\"recook\":1,\"phaseTime1\"", "must go on with its food"},
        {"maps/5/CookArea", "\"phaseTime1\"", "\"cookType\":1,\"phaseTime1\"", "cleaning has"},
    });
}

TEST(TableCheck, RefusesKitchensWhosePartsDoNotFitTogether) {
    // Here each row is fine by itself and contradicts another table, a template or the room. Map 3
    // supplies the cases for trays that wait for a cooker, for food groups and for the chart in
    // the room.
    expectRefused({
        {"maps/5/CookArea", "[50009]", "[50007]", "a stack for each of its outputs"},
        {"maps/5/TrayArea", "\"areaId\":50003", "\"areaId\":50003,\"bindCookAreas\":[50001]", "has no cooker"},
        {"maps/5/Upgrade", "\"cash\":100", "\"cash\":1000", "too few for the first lesson"},
        {"maps/5/CookArea", "\"phaseTime1\"", "\"gatherCount\":[1,1,2],\"phaseTime1\"", "at both steps or at neither"},
        {"Achievement", "burger_deluxe", "cheeseburger", "no food is named cheeseburger"},
        {"maps/5/MapSupply", "bun_bin", "bread_bin", "no template prefab/bread_bin"},
        {"maps/5/TimeLines", "5201", "5202", "comes later"},
        {"maps/3/TrayArea", ",\"bindCookAreas\":[30002]", "", "to wait for"},
        {"maps/3/TrayArea", "[30002]", "[30005]", "takes food 3151"},
        {"maps/3/TrayArea", "[3104,3204,", "[3204,", "is one of its \"supplyMaterials\""},
        {"maps/3/FTE", R"("param1":"chart")", R"("param1":"chat")", "the room needs a \"chat\""},
        {"maps/3/FoodGroup", "\"snow\"", "\"sleet\"", "needs a FoodGroup row"},
        {"maps/3/Food", "[3041],\"price\"", "[3051],\"price\"", "food 3204 cannot be made"},
    });
}

TEST(TableCheck, AcceptsTheMechanicsThatTheDinerDoesWithout) {
    Sources tables;
    // The extra rows go into files of their own in a subfolder, named like the table that they
    // extend. Their first line gives each row the map, so the rows leave it out.
    const auto add = [&](const std::string& table, const std::string& rows) {
        tables.put("maps/5/annex/" + table + ".jsonl", "{\"defaults\":{\"mapId\":5}}\n" + rows);
    };
    // Ten foods and eight areas, all beyond the ids used elsewhere in these tests. Each area also
    // needs a place in the room and a level that unlocks it, which the loop writes along with it.
    std::string foods, areas, locks;
    for (int id = 5301; id <= 5310; ++id)
        foods += engine::concat(R"({"key":)", id, R"(,"image":["#bun"],"scaleInTray":1,"price":[5]})", "\n");
    for (int id = 50101; id <= 50108; ++id) {
        areas += engine::concat(R"({"key":)", id, "}\n");
        locks += engine::concat(R"({"key":)", id, R"(,"level":[1]})", "\n");
    }
    add("Food", foods);
    add("MapSupply", areas);
    add("RegionUnlock", locks);
    // Read together with the cookers below: egg 5301 takes 5302 and becomes 5303 by itself, which
    // is cooked on to the omelette 5304. Formula 64 yields two foods at once.
    add("Formula", R"({"key":61,"id":61,"output":5301}                                          // egg
        {"key":62,"id":62,"output":5303,"ingredients":[5301,5302],"autoApply":1}                // cheese on it
        {"key":63,"id":63,"output":5304,"ingredients":[5303]}                                   // omelette
        {"key":64,"id":64,"output":5305,"output2":5306}                                         // soup and chicken
        {"key":65,"id":65,"output":5308,"ingredients":[5307]}                                   // rolled by hand
        {"key":66,"id":66,"output":5310,"ingredients":[5309],"autoApply":1}                     // ice as snow)");
    // The rows after a group share its area and time. The first cooker takes its own results back,
    // 5301 by recook and 5303 by autoStart; the second hands 5305 and 5306 to the two dish areas
    // bound to it.
    add("CookArea", R"({"group":{"areaId":50101,"phaseTime1":[3]}}
        {"key":61,"cookType":1,"cookTypeParam":[3,4,5]}
        {"key":62,"supplyMaterial":5301,"phaseFormulaId1":61,"recook":1}
        {"key":63,"supplyMaterial":5303,"phaseFormulaId1":63,"autoStart":1}
        {"group":{"areaId":50102,"phaseTime1":[6]}}
        {"key":64,"supplyMaterial":5305,"phaseFormulaId1":64,"foodToDishOnly":1,"bindDishAreas":[50103,50104]})");
    add("DishArea", R"({"key":61,"areaId":50103,"supplyMaterial":5305,"duration":15}
        {"key":62,"areaId":50104,"supplyMaterial":5306,"limit":4})");
    // Formula 65 turns 5307 into 5308 on the first tray, which is bound to cooker 50101. The
    // second tray takes 5309 and combines it with nothing but itself.
    add("TrayArea", R"({"key":61,"areaId":50105,"supplyMaterials":[5307,5308],"bindCookAreas":[50101]}
        {"key":62,"areaId":50106,"supplyMaterials":[5309],"combineOneMaterial":5309})");
    // The omelette can be put aside here, and the last area is supplied by the cooker that makes
    // it.
    add("SpareArea", R"({"key":61,"areaId":50107,"supplyMaterials":[5304]})");
    add("AnimArea", R"({"key":61,"areaId":50108,"supplyAreaIds":[50101],"animTimes":[0.4,1,0.4]})");
    EXPECT_EQ(tables.faults(), "");
}

/// A map that a script makes needs only its kitchen and a few numbers.
TEST(LevelGenerator, MakesFairLevelsFromAShortDescription) {
    Sources tables;
    // Emptied, so that timelines and levels have to come from the description in levels.json.
    tables.put("maps/5/TimeLines.jsonl", "");
    tables.put("maps/5/Level.jsonl", "");
    tables.put("maps/5/levels.json", R"({"map": 5, "customers": [6, 13], "gap": [1, 0.9], "dishesEach": [1, 1.7],
        "patience": [42, 30], "target": [0.55, 0.7],  // gentle
        "dishes": [{"food": 5201, "taps": 4, "weight": 3}, {"food": 5202, "from": 3, "taps": 5, "weight": 2},
                   {"food": 5106, "from": 5, "taps": 1, "weight": 2}]})");
    // The generated levels go through the same checks as written ones, so silence here covers both
    // the generator and the tables it makes.
    EXPECT_EQ(tables.faults(), "");
}

/// The kitchen is never idle for long: a guest who wants a quick dish is soon followed by the next.
TEST(LevelGenerator, LetsTheNextGuestComeWhenTheLastOneCanBeServed) {
    Sources tables;
    tables.put("maps/5/TimeLines.jsonl", "");
    tables.put("maps/5/Level.jsonl", "");
    // The two dishes differ widely in work, nine taps against one, while gap and dishes for each
    // guest stay constant. TAPS is filled in twice, first with the number of taps and then without
    // it.
    const std::string plan = R"({"map": 5, "customers": [12, 12], "gap": [1, 1], "dishesEach": [1, 1],
        "dishes": [{"food": 5201, "taps": 9}, {"food": 5106, "from": 5, TAPS}]})";
    tables.put("maps/5/levels.json", engine::replaceAll(plan, "TAPS", R"("taps": 1)"));
    // The shortest gaps start at 99, above what is expected, so that the first real gap replaces
    // them; the longest start at 0 by themselves.
    std::map<int, double> longest, shortest{{5201, 99}, {5106, 99}};  // seconds to the next guest, by dish
    EXPECT_EQ(tables.faults([&] {
        const engine::Any guests = engine::parseJson(zr::TimeLinesConfigTemplateByte::Tem({"5151"})->timeline);
        // Stops at 11, since each turn looks at the following guest and the plan asks for 12.
        for (int n = 1; n < 12; ++n) {
            // With one dish for each guest the first is the only one.
            const int dish = guests[engine::toText(n)]["foods"].list().front().get<int>();
            // The gap stands with the guest who comes after it, but is counted for the dish of the
            // guest before.
            const double gap = guests[engine::toText(n + 1)]["time"].get<double>();
            longest[dish] = std::max(longest[dish], gap);
            shortest[dish] = std::min(shortest[dish], gap);
        }
    }),
              "");
    // Compares the extremes: even the longest wait after the quick dish must be shorter than the
    // shortest after the slow one.
    EXPECT_LT(longest[5106], shortest[5201]);

    // The same plan with a weight in place of the taps has to be refused, as the work for the dish
    // is then unknown.
    tables.put("maps/5/levels.json", engine::replaceAll(plan, "TAPS", R"("weight": 1)"));
    EXPECT_NE(tables.faults().find("food 5106 needs its taps"), std::string::npos);
}
