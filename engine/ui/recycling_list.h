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

/// A long list with few objects: items that leave the viewport are used again for those that enter it.
class RecyclingList : public Component {
public:
    enum class Form { Vertical, Horizontal, Grid };
    Form form = Form::Vertical;
    int columns = 0, rows = 0;  ///< of a grid: fixed ones, or 0 and 0 for as many as fit
    Ref<ScrollView> view;
    Ref<Object> item;  ///< the template: an inactive child
    Border padding;
    Vec2 gap;

    void setData(std::vector<Any> data);
    const std::vector<Any>& data() const { return data_; }
    void refresh();  ///< shows the same items again
    void scrollTo(int index);
    Ref<ListItem> shown(int index) const;  ///< none while it is out of sight

    Handlers<Ref<ListItem>, bool> render;  ///< item, whether it is only refreshed
    Handlers<Ref<ListItem>> recycled;
    Handlers<> rebuilt, refreshed;
    FIELDS_OF(Component, form, columns, rows, view, item, padding, gap)

protected:
    void onLateFrame() override;

private:
    Vec2 cell() const;
    int perLine() const;
    Vec2 placeOf(int index) const;
    void update(bool refreshAll);
    std::vector<Any> data_;
    std::vector<Ref<ListItem>> active_, spare_;
    bool dirty_ = false;
};
ENGINE_ENUM(RecyclingList::Form, Vertical, Horizontal, Grid)

}
