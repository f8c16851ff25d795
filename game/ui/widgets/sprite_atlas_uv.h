#pragma once
#include "game/prelude.h"

namespace zr {

/// Tells the material where in its texture the picture lies: left, bottom, width and height as shares.
class SpriteAtlasUV2SpriteUV : public engine::Component {
public:
    static constexpr const char* UvRect = "_UVRect";

protected:
    void onAwake() override;
};

}
