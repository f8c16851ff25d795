/*
 * Shows a long list with a few copies of a template. setData() sizes the content for the whole
 * list, then update() compares the items in use with inSight(): those outside go to `spare_`, and
 * take() draws on it for indices that have no item yet. onLateFrame() repeats this when the range
 * changes. onAwake() has to come first, as it settles `view` and `item`.
 */
#include "engine/ui/recycling_list.h"

namespace engine {

// A grid with both numbers set goes by its columns and runs downwards.
bool RecyclingList::runsAcross() const {
    return form == Form::Horizontal || (form == Form::Grid && columns <= 0 && rows > 0);
}

Vec2 RecyclingList::step() const { return item->rect()->size() + gap; }

int RecyclingList::perLine() const {
    if (form != Form::Grid) return 1;
    if (columns > 0 || rows > 0) return columns > 0 ? columns : rows;
    // n items need n - 1 gaps, hence the extra gap: 310 wide, padding 10 on both sides, items of
    // 90 and a gap of 10 give 300 / 100 = 3. The 0.001 keeps rounding from costing a column.
    const float room = view->window().width - padding.left - padding.right + gap.x;
    return std::max(1, int(std::floor((room + 0.001f) / std::max(1.f, step().x))));
}

Vec2 RecyclingList::cornerOf(int index) const {
    const int line = index / perLine(), place = index % perLine();
    const Vec2 cell = runsAcross() ? Vec2(float(line), float(place)) : Vec2(float(place), float(line));
    return Vec2(padding.left, padding.top) + cell * step();
}

void RecyclingList::fitContent() const {
    const int lines = (int(data_.size()) + perLine() - 1) / perLine();
    UiRect& content = *view->content->rect();
    if (runsAcross())
        content.setWidth(padding.left + padding.right + float(lines) * step().x - (lines > 0 ? gap.x : 0));
    else
        content.setHeight(padding.top + padding.bottom + float(lines) * step().y - (lines > 0 ? gap.y : 0));
}

RecyclingList::Range RecyclingList::inSight() const {
    const Rect window = view->window(), content = view->contentBox();
    const bool across = runsAcross();
    const float from = across ? window.x - content.x - padding.left : content.top() - window.top() - padding.top;
    const float length = across ? window.width : window.height, size = std::max(1.f, across ? step().x : step().y);
    // Without padding, scrolled by 250, step 100, window 350: first is 2 and last 6, so with one
    // per line the range is 1 to 8, end excluded.
    const int first = int(std::floor(from / size)), last = int(std::floor((from + length) / size));
    const int count = int(data_.size());
    // One line more on both sides: the view may still move after this list has looked.
    return {std::clamp((first - 1) * perLine(), 0, count), std::clamp((last + 2) * perLine(), 0, count)};
}

void RecyclingList::onAwake() {
    if (!view) view = get<ScrollView>();
    if (item) item->setActive(false);
    if (!view || !view->content || !view->content->rect() || !item || !item->rect())
        throw std::logic_error("a recycling list needs a scroll view with content, and an item with a frame");
}

void RecyclingList::setData(std::vector<Any> data) {
    data_ = std::move(data);
    // Items are given back even where their index stays in sight: update() would keep them and not
    // render the new data.
    for (const Ref<ListItem>& shown : std::exchange(active_, {})) {
        if (!shown) continue;
        recycled(shown);
        spare_.push_back(shown);
    }
    // settle() measures the content resized here, and inSight() needs the place where it settles.
    fitContent();
    view->settle();  // a shorter list may end above
    update(inSight(), false);
    rebuilt();
}

void RecyclingList::refresh() {
    update(inSight(), true);
    refreshed();
}

void RecyclingList::scrollTo(int index) {
    const Rect window = view->window(), content = view->contentBox();
    // Without the padding item 0 gives 0. Normalised y counts from the bottom: an item 300 down
    // with 600 free to scroll gives 1 - 0.5.
    const Vec2 at = cornerOf(index) - Vec2(padding.left, padding.top);
    const Vec2 free{content.width - window.width, content.height - window.height};
    const Vec2 now = view->normalizedPosition();
    if (runsAcross())
        view->setNormalizedPosition({free.x > 0 ? std::clamp(at.x / free.x, 0.f, 1.f) : 0, now.y});
    else
        view->setNormalizedPosition({now.x, free.y > 0 ? 1 - std::clamp(at.y / free.y, 0.f, 1.f) : 1});
    update(inSight(), false);
}

Ref<ListItem> RecyclingList::shown(int index) const {
    const auto found = std::ranges::find_if(active_, [&](auto& i) { return i && i->index == index; });
    return found == active_.end() ? nullptr : *found;
}

void RecyclingList::onLateFrame() {
    if (!view || !view->content || !item) return;
    if (const Range range = inSight(); range != range_) update(range, false);
}

Ref<ListItem> RecyclingList::take() {
    while (!spare_.empty()) {
        const Ref<ListItem> last = spare_.back();
        spare_.pop_back();
        if (last) return last;
    }
    return instantiate(item, view->content)->getOrAdd<ListItem>();
}

void RecyclingList::update(Range range, bool refreshAll) {
    range_ = range;
    std::vector<Ref<ListItem>> staying;
    // Leaving items are put aside before the loop below asks for any, so they can serve the
    // entering ones in the same call.
    for (const Ref<ListItem>& shown : std::exchange(active_, {})) {
        if (!shown) continue;
        if (shown->index >= range.first && shown->index < range.end) {
            staying.push_back(shown);
        } else {
            recycled(shown);
            spare_.push_back(shown);
        }
    }
    active_ = staying;
    for (int index = range.first; index < range.end; ++index) {
        Ref<ListItem> shown = this->shown(index);
        const bool isNew = !shown;
        if (!isNew && !refreshAll) continue;
        if (isNew) {
            shown = take();
            shown->index = index;
            active_.push_back(shown);
            UiRect& rect = *shown->object()->rect();
            // The size is read first, since new anchors would change that of a stretched template.
            // Anchored y points up: size 100 x 50, centred pivot and corner (0, 120) give (50,
            // -145).
            const Vec2 corner = cornerOf(index), size = rect.size();
            rect.setAnchors({0, 1}, {0, 1});
            rect.setSizeDelta(size);
            rect.setAnchoredPosition({corner.x + size.x * rect.pivot().x, -corner.y - size.y * (1 - rect.pivot().y)});
        }
        shown->data = data_[size_t(index)];
        shown->object()->setActive(true);
        render(shown, !isNew);
    }
    // Left to the end, so that an item reused in this call is not switched off and on again.
    for (const Ref<ListItem>& unused : spare_)
        if (unused) unused->object()->setActive(false);
}

}
