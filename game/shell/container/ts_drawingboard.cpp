/*
 * Paints brush stamps into a texture and records which tiles of a coarse grid were touched. A
 * screen point becomes a ray, the ray a place on the board from 0 to 1, and that place both a
 * pixel for the stamp and a tile for the progress test. Waking creates the brush, the board and
 * the grid in that order; Clear needs the board to exist. Colours are multiplied by their alpha
 * throughout, in clearing as in blending.
 */
#include "game/shell/container/ts_drawingboard.h"

#include "engine/draw/camera.h"
#include "engine/draw/texture.h"
#include "engine/ui/graphic.h"

namespace zr {

void TSDrawingboard::onAwake() {
    CreateNoneTexture();
    CreateBoard();
    Clear();
}
void TSDrawingboard::CreateNoneTexture() {
    if (!PaintBrush) PaintBrush = engine::load<engine::Texture>("Textures/none_texture");
}
void TSDrawingboard::CreateBoard() {
    // The board keeps this size while DrawPoint scales by the two fields, so they must not change
    // afterwards.
    board = engine::Texture::of(engine::Pixels(TextureWith, TextureHeigth));
    if (const auto image = get<engine::RawImage>()) image->texture = board.get();
}
// DrawPoint computes tile indices from FillTileNum, so a new value needs a Clear before the next
// stroke.
void TSDrawingboard::CreateFilledSign() { filled.assign(size_t(FillTileNum) * size_t(FillTileNum), 0); }

void TSDrawingboard::Clear() {
    ClearTexture(*board, ClearColor);
    CreateFilledSign();
}
void TSDrawingboard::ClearTexture(engine::Texture& texture, engine::Color color) {
    engine::Pixels pixels(texture.width(), texture.height());
    const float parts[] = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
    // Four bytes make a pixel, with alpha last. The default colour {1, 1, 1, 0} becomes four
    // zeros, since its alpha wipes out the white.
    for (size_t i = 0; i < pixels.bytes.size(); ++i) pixels.bytes[i] = uint8_t(std::lround(parts[i % 4] * 255));
    texture.setPixels(std::move(pixels));
}

// Compares the share of touched tiles: 60 of 100 give 0.6.
bool TSDrawingboard::IsFinishDraw(float passingRate) const {
    return float(std::ranges::count(filled, 1)) / float(filled.size()) >= passingRate;
}

bool TSDrawingboard::DrawPoint(engine::Vec2 screenPos, engine::Color color, engine::Vec2 scale) {
    const auto camera = engine::Camera::main();
    return camera && DrawPoint(Ray{camera->screenToWorld(screenPos), {0, 0, 1}}, color, scale);
}
bool TSDrawingboard::DrawPoint(const Ray& ray, engine::Color color, engine::Vec2 scale) {
    if (!object()->rect()) return false;
    const engine::Rect frame = object()->rect()->rect();
    // The direction is the difference of two converted points, so the board's turn and scale are
    // included.
    const engine::Vec3 from = object()->toLocal(ray.origin), way = object()->toLocal(ray.origin + ray.direction) - from;
    if (way.z == 0) return false;  // along the board
    // Follows the ray to local z = 0, the plane of the board: from z = -10 with a step of 1, it
    // goes ten steps.
    const engine::Vec2 at = (from - way * (from.z / way.z)).xy();
    float u = (at.x - frame.x) / frame.width, v = (at.y - frame.y) / frame.height;
    if (u < 0 || u > 1 || v < 0 || v > 1) return false;
    if (IsCircleLimit) {
        const float x = u - 0.5f, y = v - 0.5f, distance = std::hypot(x, y);
        // Places beyond the circle are pulled back to its rim, not refused. With a radius of 0.4,
        // u = 1 and v = 0.5 give a distance of 0.5 and a factor of 0.8, so u becomes 0.9. The
        // default radius of 1 never pulls, because a corner is only 0.707 away.
        const float back = distance > CircleLimitRadius ? CircleLimitRadius / distance : 1;
        u = 0.5f + x * back;
        v = 0.5f + y * back;
    } else {
        // A range of 0.9 leaves a rim of 0.05, so places are held between 0.06 and 0.94. The range
        // must stay above 0.02, or the lower bound of the clamp would pass the upper.
        const engine::Vec2 rim = (engine::Vec2(1, 1) - LimitRange) * 0.5f;
        u = std::clamp(u, rim.x + 0.01f, 0.99f - rim.x);
        v = std::clamp(v, rim.y + 0.01f, 0.99f - rim.y);
    }
    const engine::Vec2 size{float(TextureWith), float(TextureHeigth)};
    // v grows upwards while pixel rows count from the top, hence the flip.
    const engine::Vec2 pixel{u * size.x, (1 - v) * size.y};
    // A seamless board gets nine stamps, each one board apart, so a brush that crosses one edge
    // comes back in at the opposite one.
    const int around = IsSeamless ? 1 : 0;
    for (int x = -around; x <= around; ++x)
        for (int y = -around; y <= around; ++y)
            if (PaintBrush)
                RenderToTexture(*board, *PaintBrush, {pixel.x + float(x) * size.x, pixel.y + float(y) * size.y}, color,
                                scale);
    // The minimum catches a part of exactly 1, which would otherwise land one tile past the end.
    const auto tile = [this](float part) { return size_t(std::min(int(part * float(FillTileNum)), FillTileNum - 1)); };
    // Only the tile under the middle of the brush counts, however large the brush is.
    filled[tile(u) + size_t(FillTileNum) * tile(v)] = 1;
    return true;
}

// Linegap is the number of intervals here: 8 gives nine evenly spaced points, both ends included,
// and 0 or less draws nothing. Points beside the board are skipped one by one.
void TSDrawingboard::DrawLine(engine::Vec2 start, engine::Vec2 end, engine::Color color, engine::Vec2 scale) {
    for (int k = 0; Linegap > 0 && k <= Linegap; ++k)
        DrawPoint(start + (end - start) * (float(k) / float(Linegap)), color, scale);
}

void TSDrawingboard::RenderToTexture(engine::Texture& dest, const engine::Texture& src, engine::Vec2 start,
                                     engine::Vec2 end, engine::Color color, engine::Vec2 scale) const {
    const engine::Vec2 way = end - start;
    const float length = std::hypot(way.x, way.y);
    const engine::Vec2 direction = length > 1e-5f ? way * (1 / length) : engine::Vec2();
    // Here Linegap is a step in pixels: a length of 20 with a gap of 8 stamps at 0, 8 and 16. The
    // minimum step of 1 keeps the loop moving.
    for (int s = 0; float(s) <= length; s += std::max(Linegap, 1))
        RenderToTexture(dest, src, start + direction * float(s), color, scale);
}

void TSDrawingboard::RenderToTexture(engine::Texture& dest, const engine::Texture& src, engine::Vec2 pixel,
                                     engine::Color color, engine::Vec2 scale) {
    const engine::Pixels brush = src.pixels().scaledTo(std::max(1, int(scale.x * float(src.width()))),
                                                       std::max(1, int(scale.y * float(src.height()))));
    const int left = int(pixel.x) - brush.width / 2, top = int(pixel.y) - brush.height / 2;
    // Cuts the stamp to the board: a brush 32 wide at pixel 10 starts at -6, so columns 0 to 25
    // are written, from brush column 6 onwards.
    const int x0 = std::max(left, 0), y0 = std::max(top, 0);
    const int x1 = std::min(left + brush.width, dest.width()), y1 = std::min(top + brush.height, dest.height());
    if (x0 >= x1 || y0 >= y1) return;
    const float tint[] = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
    engine::Pixels part(x1 - x0, y1 - y0);
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x) {
            const uint8_t *below = dest.pixels().at(x, y), *above = brush.at(x - left, y - top);
            const float cover = float(above[3]) / 255 * color.a;
            // The tint already contains the alpha. A white, opaque brush at alpha 0.5 over a value
            // of 100 gives 127.5 + 50, stored as 177.
            for (int i = 0; i < 4; ++i)
                part.at(x - x0, y - y0)[i] = uint8_t(float(above[i]) * tint[i] + float(below[i]) * (1 - cover));
        }
    dest.write(x0, y0, part);
}

}
