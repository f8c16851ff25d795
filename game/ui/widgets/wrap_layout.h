#pragma once
#include "game/prelude.h"

namespace TAMSOR::CommonUI {

/// Places its active children in lines that wrap like the words of a paragraph, then takes the size that they need.
/// Runs at the start and whenever `RebuildLayout` is called.
class WrapLayout : public engine::Component {
public:
    enum class Constraint { FixedWidth, FixedHeight };  ///< rows, or columns

    /// One line of children. Rectangles are measured from the layout's upper left corner, downwards.
    struct Axis {
        explicit Axis(int place) : index(place) {}
        int index;
        bool enable = false;
        engine::Rect rect;
        std::vector<ObjectRef> children;

        void Enable();
        void Disable() { enable = false; }
        std::string ToString() const;
        using SetChild = std::function<void(engine::UiRect& child, engine::Vec2 corner)>;
        void SetChildrenAlongAxis(const SetChild& setChildAlongAxis, Constraint constraint, int childAlignment,
                                  engine::Vec2 spacing) const;
    };

    engine::Border padding;
    int childAlignment = 0;  ///< 0 to 8: upper left to lower right
    engine::Vec2 spacing;
    Constraint constraint = Constraint::FixedWidth;
    std::vector<ObjectRef> ignoreList;

    float spacing_x() const { return spacing.x; }
    void spacing_x(float value) {
        spacing.x = value;
        RebuildLayout();
    }
    float spacing_y() const { return spacing.y; }
    void spacing_y(float value) {
        spacing.y = value;
        RebuildLayout();
    }
    void RebuildLayout();
    FIELDS_OF(engine::Component, padding, childAlignment, spacing, constraint, ignoreList)

protected:
    void onFirstFrame() override { RebuildLayout(); }
    void onLateFrame() override;

private:
    std::vector<ObjectRef> items() const;
    std::vector<Axis> _axes;  // used again by the next rebuild
    size_t known_ = 0;        // what the children looked like when they were placed
};
ENGINE_ENUM(WrapLayout::Constraint, FixedWidth, FixedHeight)

}
