#include "game/ui/widgets/circle_text.h"

#include "engine/draw/draw_list.h"

namespace zr {

namespace {

/// Takes the straight letters, four corners each, and puts them down along the circle.
class Bending final : public engine::Painter {
public:
    Bending(engine::DrawList& to, float radius, float spaceCoff)
        : to_(to), inverse_(to.space().inverse()), radius_(radius), spaceCoff_(spaceCoff) {}

    void draw(const engine::Texture* texture, std::span<const engine::Vertex> vertices, std::span<const int>,
              const std::optional<engine::Rect>&) override {
        for (; vertices.size() >= 4; vertices = vertices.subspan(4)) {
            engine::Vec3 corners[4];
            engine::Vec2 uv[4];
            for (int i = 0; i < 4; ++i) {
                corners[i] = inverse_.point(vertices[i].position);
                uv[i] = vertices[i].uv;
            }
            const engine::Vec3 centre = (corners[0] + corners[2]) / 2;
            const float turn = centre.x * spaceCoff_ / radius_;  // clockwise from the top
            const engine::Vec3 place(radius_ * std::sin(turn), centre.y + radius_ * (std::cos(turn) - 1));
            const engine::Quat rotation = engine::Quat::about({0, 0, 1}, -turn * engine::kDegrees);
            for (engine::Vec3& corner : corners) corner = place + rotation * (corner - centre);
            const uint8_t* c = vertices[0].color;  // multiplied by its alpha
            const float alpha = std::max<float>(c[3], 1);
            const engine::Color color(c[0] / alpha, c[1] / alpha, c[2] / alpha, c[3] / 255.f);
            constexpr int kTriangles[] = {0, 1, 2, 0, 2, 3};
            to_.triangles(texture, corners, uv, {&color, 1}, kTriangles);
        }
    }
    void begin(engine::Color) override {}
    engine::Pixels readBack() override { return {}; }
    void end() override {}

private:
    engine::DrawList& to_;
    engine::Matrix inverse_;
    float radius_, spaceCoff_;
};

}

void CircleTextMeshProUI::onEnable() {
    if (text_) text_->setEnabled(false);
}
void CircleTextMeshProUI::onDisable() {
    if (text_) text_->setEnabled(true);
}

void CircleTextMeshProUI::draw(engine::DrawList& list) {
    if (!text_) return;
    if (radius == 0) return text_->draw(list);
    engine::DrawList straight;
    straight.setSpace(list.space());
    straight.setClip(engine::Rect(-1e5f, -1e5f, 2e5f, 2e5f));  // what is beside the screen may bend into it
    text_->draw(straight);
    Bending bending(list, float(radius), spaceCoff);
    straight.paint(bending);
}

}
