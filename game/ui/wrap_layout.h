#pragma once
#include "engine/engine.h"

namespace TAMSOR::CommonUI {

/// Places its active children in lines that wrap like the words of a paragraph, then takes the size that they need.
/// Runs at the start and whenever `RebuildLayout` is called.
class WrapLayout : public engine::Component {
public:
    enum class Constraint { FixedWidth, FixedHeight };  ///< rows, or columns

    engine::Border padding;
    int childAlignment = 0;  ///< 0 to 8: upper left to lower right
    engine::Vec2 spacing;
    Constraint constraint = Constraint::FixedWidth;
    std::vector<engine::Ref<engine::Object>> ignoreList;

    float spacing_x() const { return spacing.x; }
    void spacing_x(float value) { spacing.x = value, RebuildLayout(); }
    float spacing_y() const { return spacing.y; }
    void spacing_y(float value) { spacing.y = value, RebuildLayout(); }
    void RebuildLayout();
    FIELDS_OF(engine::Component, padding, childAlignment, spacing, constraint, ignoreList)

protected:
    void onFirstFrame() override { RebuildLayout(); }
    void onLateFrame() override;

private:
    std::vector<engine::UiRect*> items() const;
    size_t known_ = 0;  // what the children looked like when they were placed
};
ENGINE_ENUM(WrapLayout::Constraint, FixedWidth, FixedHeight)

}
