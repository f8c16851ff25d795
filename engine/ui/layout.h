#pragma once
#include "engine/draw/font.h"
#include "engine/scene/component.h"

namespace engine {

/// Places the active children of its object. Runs in the layout step when children, sizes or settings changed, or at
/// once on demand.
class LayoutGroup : public Component {
public:
    Border padding;
    Align align = Align::TopLeft;
    virtual void place() = 0;
    virtual Vec2 contentSize() const = 0;  ///< that all children need
    void markDirty();
    FIELDS_OF(Component, padding, align)

protected:
    void onEnable() override;
    std::vector<Object*> items() const;  ///< active children with a rectangle that no LayoutItem excludes
};

class LineLayout : public LayoutGroup {  ///< shared by the two directions
public:
    float spacing = 0;                                 ///< may be negative
    bool expand = false;                               ///< free room is spread between the children
    bool controlWidth = false, controlHeight = false;  ///< children take the room's size across
    void place() override;
    Vec2 contentSize() const override;
    FIELDS_OF(LayoutGroup, spacing, expand, controlWidth, controlHeight)

protected:
    explicit LineLayout(bool vertical = false) : vertical_(vertical) {}

private:
    bool vertical_;
};
class HorizontalLayout : public LineLayout {};
class VerticalLayout : public LineLayout {
public:
    VerticalLayout() : LineLayout(true) {}
};

class GridLayout : public LayoutGroup {
public:
    Vec2 cell{100, 100}, spacing;
    int columns = 0, rows = 0;  ///< 0 and 0: as many columns as fit
    void place() override;
    Vec2 contentSize() const override;
    FIELDS_OF(LayoutGroup, cell, spacing, columns, rows)
};

/// Gives its object the size that its layout or text needs.
class SizeFitter : public Component {
public:
    bool width = false, height = true;
    void fit();
    FIELDS_OF(Component, width, height)
};

/// Says otherwise than its size what a child needs, or that layouts pass it over.
class LayoutItem : public Component {
public:
    bool ignore = false;
    Vec2 preferred{-1, -1};  ///< −1: the object's own size
    FIELDS_OF(Component, ignore, preferred)
};

void layoutNow(const Ref<Object>& object);  ///< it and everything below, and the groups above that depend on it
void layoutAll();                           ///< done by the frame

}
