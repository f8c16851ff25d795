#pragma once
#include "engine/core/handler.h"
#include "engine/ui/scroll_view.h"

namespace engine {

/// Put on the item template: told what it shows.
class ListItem : public Component {
public:
    int index = -1;
    Any data;
};

/// A long list with few objects: items that leave the viewport are used again for those that enter it. All have the
/// size of the template.
class RecyclingList : public Component {
public:
    enum class Form { Vertical, Horizontal, Grid };
    Form form = Form::Vertical;
    int columns = 0, rows = 0;  ///< of a grid: one of them fixed, or 0 and 0 for as many columns as fit
    Ref<ScrollView> view;       ///< none: the one on this object
    Ref<Object> item;           ///< the template; it is hidden itself
    Border padding;
    Vec2 gap;

    void setData(std::vector<Any> data);  ///< shows it from now on; the place in the list stays
    const std::vector<Any>& data() const { return data_; }
    void refresh();  ///< shows the same items again
    void scrollTo(int index);
    Ref<ListItem> shown(int index) const;  ///< none while it is out of sight

    Handlers<Ref<ListItem>, bool> render;  ///< item, whether it is only refreshed
    Handlers<Ref<ListItem>> recycled;
    Handlers<> rebuilt, refreshed;
    FIELDS_OF(Component, form, columns, rows, view, item, padding, gap)

protected:
    void onAwake() override;
    void onLateFrame() override;

private:
    struct Range {
        int first = 0, end = 0;
        bool operator==(const Range&) const = default;
    };
    bool runsAcross() const;  // it grows to the right, else downwards
    int perLine() const;
    Vec2 step() const;               // from one item to the next
    Vec2 cornerOf(int index) const;  // from the upper left corner of the content, y downwards
    Range inSight() const;
    void fitContent() const;
    void update(Range range, bool refreshAll);
    Ref<ListItem> take();

    std::vector<Any> data_;
    std::vector<Ref<ListItem>> active_, spare_;
    Range range_;
};
ENGINE_ENUM(RecyclingList::Form, Vertical, Horizontal, Grid)

}
