/*
 * Runs two layout tools on objects built in memory and reads back the places and faces they leave.
 * The slot editor works through direct calls once its fields are set. The marker tool does its
 * work in the frames of advance(), or at once through test(). Road assets are locals handed over
 * by address, so they have to outlive the calls that use them.
 */
#include <gtest/gtest.h>

#include "game/devtools/layout/island_editor.h"
#include "game/devtools/layout/test_sorting.h"
#include "tests/support/island/test_island.h"

namespace zr {
namespace {

TEST(IsLandEditor, PutsOneNumberedFaceOnEachSlotAndMovesOnlyTheSlotsOfItsAsset) {
    TestGame game("Main");
    IslandItem& island = TestIsland::island();
    const auto editor = island.object()->add<IsLandEditor>();
    editor->levelTemplate = island.levelPrefab;
    TestIsland::slot(100).object()->setName("spare");
    editor->GenerateLevels();
    // A second run must not add a second face: the check on slot 90 finds exactly one.
    editor->GenerateLevels();
    editor->starCount = 2;
    editor->Setstart();
    // The slot renamed to "spare" gets no view, hence one less than there are levels.
    EXPECT_EQ(editor->views.size(), island.levels.size() - 1);
    const auto faces = TestIsland::slot(90).object()->getAllInChildren<LevelView>(true);
    ASSERT_EQ(faces.size(), 1u);
    EXPECT_EQ(faces[0]->m_num->text(), "90");
    EXPECT_TRUE(faces[0]->m_star->find("2")->activeSelf());

    RoadMeshData road;
    road.ItemLocalPos = {{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
    editor->asset = &road;
    editor->levels = engine::create("slots");
    for (const char* name : {"120", "121", "123", "124"}) engine::create(name, editor->levels);
    editor->SetPositioin();
    std::vector<float> places;
    for (const ObjectRef& slot : editor->levels->children()) places.push_back(slot->localPosition().x);
    // Slot 121 takes place 0 of the road and 123 takes place 2, where x is 3. 120 and 124 lie just
    // outside its three places and stay at 0.
    EXPECT_EQ(places, (std::vector<float>{0, 1, 3, 0}));
}

TEST(testSorting, Spreads121MarkersOverAllPiecesFromTheirEndsToTheirStarts) {
    for (const size_t pieces : {1, 2}) {
        TestGame game("Main");
        MeshDataAsset straight;
        straight.bezierPath.points = {{0, 0, 0}, {4, 0, 0}, {8, 0, 0}, {12, 0, 0}};
        const auto tool = engine::create("road")->add<testSorting>();
        tool->obj = engine::create("marker");
        tool->Levels = engine::create("markers");
        for (size_t piece = 0; piece < pieces; ++piece) {
            tool->assets.emplace_back(&straight);
            tool->bg.push_back(engine::create("piece"));
            tool->bg.back()->setLocalPosition({-12.f * float(piece), 0, 0});
        }
        game.advance(0.1);

        ASSERT_EQ(tool->ItemLocalPos.size(), 121u);
        // The 120 gaps share the whole road. One piece of length 12 gives steps of 0.1, from 12
        // down to 0; two pieces give steps of 0.2, from 12 down to -12.
        for (size_t marker = 0; marker <= 120; ++marker)
            EXPECT_NEAR(tool->ItemLocalPos[marker].x, 12 - 0.1 * double(pieces * marker), 0.02) << marker;
        EXPECT_EQ(tool->RoadsItemIndex.back(), int(pieces) - 1);
        EXPECT_TRUE(tool->Levels->find("121"));
    }
}

TEST(testSorting, ShowsTheStoredPlacesAndRecordsNothing) {
    TestGame game("Main");
    MeshDataAsset piece;
    RoadMeshData road;
    road.ItemLocalPos = {{1, 2, 0}, {3, 4, 0}};
    const auto tool = engine::create("road")->add<testSorting>();
    tool->road = &road;
    tool->assets.emplace_back(&piece);
    tool->bg = {engine::create("piece")};
    tool->obj = engine::create("marker");
    tool->Levels = engine::create("markers");
    tool->Levels->setLocalPosition({10, 0, 0});
    tool->test();

    EXPECT_TRUE(tool->bg[0]->find("Mesh_"));
    ASSERT_EQ(tool->Levels->children().size(), 2u);
    const ObjectRef last = tool->Levels->find("1");
    ASSERT_TRUE(last);
    // The stored x of 3 is local to Levels, which stands at 10.
    EXPECT_FLOAT_EQ(last->position().x, 13);
    EXPECT_TRUE(tool->RoadsObj.empty() && tool->ItemLocalPos.empty());
}

}
}
