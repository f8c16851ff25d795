#pragma once
#include "engine/draw/text_layout.h"
#include "engine/scene/component.h"

namespace engine {

/// Places the active children of its object. Runs in the layout step when children, their sizes, its own size or
/// settings changed, or at once on demand. A child that only moved stays where it was moved.
class LayoutGroup : public Component {
public:
    Border padding;
    Align align = Align::TopLeft;
    virtual void place() = 0;
    virtual Vec2 contentSize() const = 0;  ///< what all children and the padding need
    void markDirty() { placedFor_ = 0; }
    bool update();  ///< places if anything changed; done by the layout step, which asks whether it did
    FIELDS_OF(Component, padding, align)

protected:
    struct Item {
        Object* object;
        Vec2 size;  ///< what it needs
    };
    std::vector<Item> items() const;  ///< active children with a frame that no LayoutItem excludes
    /// Whether the size along an axis (0 is x) comes from this layout: then what is inside a child says its need.
    virtual bool sets(int /*axis*/) const { return false; }
    virtual uint64_t settings() const = 0;  ///< any number that changes with them
    /// Puts a child's lower left corner somewhere, measured from that of the group.
    void put(Object& child, Vec2 corner, Vec2 size) const;
    Vec2 alignment() const;  ///< 0 left or bottom, 1 right or top
    void onEnable() override;
    void onDisable() override;

private:
    uint64_t placedFor_ = 0;
};

class LineLayout : public LayoutGroup {  ///< shared by the two directions
public:
    float spacing = 0;    ///< may be negative
    bool expand = false;  ///< free room is spread evenly between the children
    /// Children take the size that is left for them: the whole room across, and along the line what they need, with
    /// their part of the free room.
    bool controlWidth = false, controlHeight = false;
    void place() override;
    Vec2 contentSize() const override;
    FIELDS_OF(LayoutGroup, spacing, expand, controlWidth, controlHeight)

protected:
    explicit LineLayout(bool vertical = false) : vertical_(vertical) {}
    bool sets(int axis) const override { return axis == 0 ? controlWidth : controlHeight; }
    uint64_t settings() const override;

private:
    bool vertical_;
};
class HorizontalLayout : public LineLayout {};
class VerticalLayout : public LineLayout {
public:
    VerticalLayout() : LineLayout(true) {}
};

class GridLayout : public LayoutGroup {  ///< fills row after row, from the top left
public:
    Vec2 cell{100, 100}, spacing;
    int columns = 0, rows = 0;  ///< 0 and 0: as many columns as fit; with fixed rows it fills column after column
    void place() override;
    Vec2 contentSize() const override;
    FIELDS_OF(LayoutGroup, cell, spacing, columns, rows)

protected:
    uint64_t settings() const override;

private:
    Vec2 cells(int count) const;  // columns and rows
};

/// Gives its object the size that its layout, text or picture needs.
class SizeFitter : public Component {
public:
    bool width = false, height = true;
    bool fit();  ///< whether the size changed
    FIELDS_OF(Component, width, height)

protected:
    void onEnable() override;
    void onDisable() override;
};

/// Says otherwise than its size what a child needs, or that layouts pass it over.
class LayoutItem : public Component {
public:
    bool ignore = false;
    Vec2 preferred{-1, -1};  ///< −1: the object's own size
    FIELDS_OF(Component, ignore, preferred)
};

/// At once: an object and everything below it, also while it is inactive, and the groups above that depend on it.
void layoutNow(const Ref<Object>& object);
void layoutAll();  ///< done by the frame

}
