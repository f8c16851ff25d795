#pragma once
#include "game/prelude.h"

namespace engine {
class Texture;
}

namespace zr {

/// A surface to colour in with the finger. Sits beside a raw image, which shows what was painted; a grid of tiles tells
/// how much of it that is.
class TSDrawingboard : public engine::Component {
public:
    bool IsCircleLimit = false;
    float CircleLimitRadius = 1;          ///< share of the picture, from its middle
    engine::Vec2 LimitRange{0.9f, 0.9f};  ///< the part that can be painted, without a circle
    int Linegap = 8;                      ///< points of a line
    int TextureWith = 256, TextureHeigth = 256;
    Ref<engine::Texture> PaintBrush;
    int FillTileNum = 10;  ///< tiles on each side
    bool IsSeamless = false;
    std::string PaintShader = "TSShader/Draw Texture";  ///< a name only: the brush is always tinted
    engine::Color ClearColor{1, 1, 1, 0};
    FIELDS_OF(engine::Component, IsCircleLimit, CircleLimitRadius, LimitRange, Linegap, TextureWith, TextureHeigth,
              PaintBrush, FillTileNum, IsSeamless, PaintShader, ClearColor)

    bool DrawPoint(engine::Vec2 screenPos, engine::Color color, engine::Vec2 scale);  ///< false: beside the board
    struct Ray {
        engine::Vec3 origin, direction;  ///< in the world
    };
    bool DrawPoint(const Ray& ray, engine::Color color, engine::Vec2 scale);
    void DrawLine(engine::Vec2 screenStartPos, engine::Vec2 screenEndPos, engine::Color color, engine::Vec2 scale);
    bool IsFinishDraw(float passingRate) const;
    void Clear();
    void SetPaintBrushShader(const std::string& name) { PaintShader = name; }

protected:
    void onAwake() override;
    void CreateNoneTexture();  ///< the brush, when none is set
    void CreateBoard();
    void CreateFilledSign();
    static void ClearTexture(engine::Texture& texture, engine::Color color);
    /// Lays the brush `src`, tinted, over `dest` with its middle at this pixel.
    static void RenderToTexture(engine::Texture& dest, const engine::Texture& src, engine::Vec2 posInPixel,
                                engine::Color color, engine::Vec2 scale);
    /// The same all along a line.
    void RenderToTexture(engine::Texture& dest, const engine::Texture& src, engine::Vec2 posInPixelStart,
                         engine::Vec2 posInPixelEnd, engine::Color color, engine::Vec2 scale) const;

private:
    std::shared_ptr<engine::Texture> board;
    std::vector<int> filled;
};

}
