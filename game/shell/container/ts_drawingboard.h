#pragma once
#include "engine/engine.h"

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
    engine::Ref<engine::Texture> PaintBrush;
    int FillTileNum = 10;  ///< tiles on each side
    bool IsSeamless = false;
    engine::Color ClearColor{1, 1, 1, 0};
    FIELDS_OF(engine::Component, IsCircleLimit, CircleLimitRadius, LimitRange, Linegap, TextureWith, TextureHeigth,
              PaintBrush, FillTileNum, IsSeamless, ClearColor)

    bool DrawPoint(engine::Vec2 screenPos, engine::Color color, engine::Vec2 scale);  ///< false: beside the board
    void DrawLine(engine::Vec2 screenStartPos, engine::Vec2 screenEndPos, engine::Color color, engine::Vec2 scale);
    bool IsFinishDraw(float passingRate) const;
    void Clear();

protected:
    void onAwake() override;

private:
    void stamp(engine::Vec2 pixel, engine::Color color, engine::Vec2 scale);
    std::shared_ptr<engine::Texture> board;
    std::vector<int> filled;
};

}
