#pragma once
#include "engine/ui/graphic.h"
#include "game/prelude.h"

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
    Ref<engine::Text> text_;
};

}
