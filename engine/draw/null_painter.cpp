#include "engine/draw/painter.h"
#include "engine/draw/screen.h"

namespace engine {

namespace {
class NullPainter : public Painter {
public:
    void begin(Color) override {
        counts = {};
        last_ = nullptr;
    }
    void draw(const Texture* texture, std::span<const Vertex>, std::span<const int> indices,
              const std::optional<Rect>&) override {
        ++counts.calls;
        counts.triangles += int(indices.size()) / 3;
        counts.textures += texture != last_;
        last_ = texture;
    }
    Pixels readBack() override { return {screen().width, screen().height}; }
    void end() override {}

private:
    const Texture* last_ = nullptr;
};
}

std::unique_ptr<Painter> makeNullPainter() { return std::make_unique<NullPainter>(); }

}
