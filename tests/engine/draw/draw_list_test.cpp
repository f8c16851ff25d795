#include "engine/draw/draw_list.h"

#include <set>

#include "tests/support/test_engine.h"

using namespace engine;

namespace {

struct EdgeReader : Painter {
    std::set<float> columns, rows;
    void begin(Color) override {}
    void draw(const Texture*, std::span<const Vertex> vertices, std::span<const int>,
              const std::optional<Rect>&) override {
        for (const Vertex& vertex : vertices) {
            columns.insert(vertex.position.x);
            rows.insert(vertex.position.y);
        }
    }
    Pixels readBack() override { return {}; }
    void end() override {}
};

TEST(DrawList, TheNinePartsOfAFrameMeetWithoutASeam) {
    TestEngine engine;
    Sprite sprite;
    sprite.rect = {0, 0, 100, 100};
    sprite.border = {31, 32, 33, 34};
    for (int i = 0; i < 50; ++i) {
        DrawList list;
        Matrix space;
        space.right = {0.6158f, 0, 0};
        space.up = {0, 0.6158f, 0};
        space.origin = {400 + 0.37f * float(i), 300 - 0.23f * float(i), 0};
        list.setSpace(space);
        list.nineSlice(sprite, {-147.3f, -90.1f, 300 + 1.7f * float(i), 200 + 2.3f * float(i)}, Color());
        EdgeReader reader;
        list.paint(reader);
        EXPECT_EQ(reader.columns.size(), 4) << i;
        EXPECT_EQ(reader.rows.size(), 4) << i;
    }
}

}
