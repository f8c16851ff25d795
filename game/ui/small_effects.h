#pragma once
#include "engine/ui/graphic.h"

namespace zr {

/// Bends the text beside it along a circle whose middle lies `radius` below. Draws in place of the text.
class CircleTextMeshProUI : public engine::Graphic {
public:
    int radius = 100;     ///< 0 leaves the text straight
    float spaceCoff = 1;  ///< length on the circle for each unit of the text's width
    CircleTextMeshProUI() { raycast = false; }
    void draw(engine::DrawList& list) override;
    FIELDS_OF(engine::Graphic, radius, spaceCoff)

protected:
    void onAwake() override { text_ = get<engine::Text>(); }
    void onEnable() override;
    void onDisable() override;

private:
    engine::Ref<engine::Text> text_;
};

/// Tells the material where in its texture the picture lies: left, bottom, width and height as shares.
class SpriteAtlasUV2SpriteUV : public engine::Component {
public:
    static constexpr const char* UvRect = "_UVRect";

protected:
    void onAwake() override;
};

/// Pops its object in.
class QAction : public engine::Component {
protected:
    void onFirstFrame() override;
};

struct GameConfigPath {
    static constexpr int UICAMERADEPTH = 1;
};

struct UGUITools {};  ///< a name for tools to come

}
