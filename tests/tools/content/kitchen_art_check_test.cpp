/*
 * Spoils one shipped art file at a time and expects the art check to name the fault. Each case
 * replaces a piece of text, puts the result into a folder of its own and starts an engine that is
 * given this folder ahead of the real content. What the check then writes to stderr must contain
 * the message of the case.
 */
#include "engine/data/files.h"
#include "game/game.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"
#include "tools/content/tables/tables.h"

TEST(KitchenArtCheck, RefusesArtThatTheViewsCouldNotUse) {
    // An empty replacement takes the text out. The last three cases name map 4, the others keep
    // the default 5.
    const struct {
        const char *file, *what, *with, *message;
        std::string map = "5";
    } cases[] = {
        {"prefab/pan.prefab", R"("workNode": "#content/workNode",)", "", "pan-super-lv2 needs a \"workNode\""},
        {"prefab/pan.prefab", "replacable_2_0", "replacable_3_0", "no picture \"patty_raw_3_0\""},
        {"prefab/tray.prefab", "refPos", "place", "tray needs a \"refPos\""},
        {"prefab/tray.prefab", "TrayController", "DishCountController", "tray needs a TrayController"},
        {"prefab/bun_bin.prefab", "\"item\"", "\"item_1\"", "no picture \"bun_1\""},
        {"prefab/bun_bin.prefab", R"({"type": "BoxCollider2D", "size": [2.4, 2.1]},)", "", "needs a collider"},
        {"isLandId1_mapId5.json", "50008-lv2", "50008-lv3", "no place for 50008-lv2"},
        {"isLandId1_mapId5.json", "[-2.75, -4, 0]", "[-2.75, -4]", "need three numbers"},
        {"isLandId1_mapId5.json", "bun_gold", "bun_golden", "no place for bun_gold"},
        {"map_5.prefab", "\"Cookers\"", "\"Tools\"", "the room needs a \"Cookers\""},
        {"prefab/steamer.prefab", "AnimNodePosition", "idleNode", "for its worker to stand at", "4"},
        {"m4_otter.skel", "aniLevel05", "aniLevel06", "needs \"aniLevel05\"", "4"},
        {"prefab/gong.prefab", R"({"type": "BoxCollider2D", "size": [1.8, 2.1]},)", "", "needs a collider", "4"},
    };
    for (const auto& c : cases) {
        const std::string path = "HotUpdateRes/ChefScene/island1/map" + c.map + "/" + c.file;
        // A file that cannot be read becomes an empty text, which the assertion below then
        // reports.
        std::string text = engine::files::read(CONTENT_FOLDER "/" + path).value_or("");
        const size_t at = text.find(c.what);
        ASSERT_NE(at, std::string::npos) << c.what;
        const TestFolder changed;
        // Only the first occurrence is replaced, so the text must be long enough to hit the right
        // one. The folder holds just this file; the rest comes from the real content.
        engine::files::write(changed / path, text.replace(at, std::string_view(c.what).size(), c.with));
        TestEngine game({.classes = zr::registerGame, .content = {changed, CONTENT_FOLDER}});
        // Begins after the engine has started, so that its own messages are not searched.
        testing::internal::CaptureStderr();
        content::Report report;
        content::checkKitchenArt(report, c.map);
        const std::string faults = testing::internal::GetCapturedStderr();
        EXPECT_NE(faults.find(c.message), std::string::npos) << c.with << ":\n" << faults;
    }
}
