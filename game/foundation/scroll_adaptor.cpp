/*
 * Sets up a recycling list on the scroll view's object and passes its events to overridable
 * methods. On the first frame the adaptor copies its layout settings, connects the events, lets
 * the subclass fill `mDataArray` and hands the records over. Rows can queue slow content through
 * `LazyLoadingManager`, and recycling a row cancels what it still waits for.
 */
#include "game/foundation/scroll_adaptor.h"

namespace zr {

void ScrollListItem::UpdateRectSize(float w, float h) {
    width(w);
    height(h);
}
void ScrollListItem::width(float w) {
    if (w != width()) object()->rect()->setWidth(w);
}
void ScrollListItem::height(float h) {
    if (h != height()) object()->rect()->setHeight(h);
}

void ScrollListItem::Register(Callback callBack) {
    // The request is kept so that `UnRegister` can cancel it before the view serves another row.
    mLoadingRequest = LazyLoading::LazyLoadingManager::Instance()->RegisterRequest(std::move(callBack));
}
void ScrollListItem::UnRegister() {
    // The exchange leaves nothing behind, so a repeated call passes null, which the manager
    // ignores.
    LazyLoading::LazyLoadingManager::Instance()->UnRegisterRequest(std::exchange(mLoadingRequest, nullptr));
    OnRecycled();
}

void ScrollAdaptorBase::onFirstFrame() {
    mScrollView = get<engine::ScrollView>();
    if (!mScrollView) return engine::logError("a scroll adaptor must sit on the same object as the scroll view");
    // Runs for each adaptor, so every list adds an answering routine to the shared queue.
    LazyLoading::LazyLoadingManager::Instance()->Init(5);

    const bool vertical = scrollDir == ScrollDir::Vertical, grid = scrollDir == ScrollDir::Grid;
    auto list = std::make_unique<engine::RecyclingList>();  // complete before it awakes
    list->view = mScrollView;
    list->item = itemPrefab;
    list->gap = {gapSpaceX, gapSpaceY};
    if (grid) {
        list->form = engine::RecyclingList::Form::Grid;
        list->padding = {leftSpace, bottomSpace, rightSpace, topSpace};
        // With `FLEXIBLE` neither count is set and the list keeps its own defaults.
        if (constraint == EGridConstraint::FIXED_COLUMN_COUNT) list->columns = constraintCount;
        if (constraint == EGridConstraint::FIXED_ROW_COUNT) list->rows = constraintCount;
    } else {
        mScrollView->vertical = vertical;
        mScrollView->horizontal = !vertical;
        list->form = vertical ? engine::RecyclingList::Form::Vertical : engine::RecyclingList::Form::Horizontal;
        // The order is left, bottom, right, top: the default spaces give a vertical list {0, 10,
        // 0, 10}.
        list->padding =
            vertical ? engine::Border{0, bottomSpace, 0, topSpace} : engine::Border{leftSpace, 0, rightSpace, 0};
    }
    // Must come before the move, which empties `list`.
    mScrollList = list.get();
    object()->add(std::move(list));

    mScrollList->render.connect(this, [this](Ref<engine::ListItem> item, bool isRefresh) {
        OnItemRender(engine::as<ScrollListItem>(item), isRefresh);
    });
    mScrollList->recycled.connect(
        this, [this](Ref<engine::ListItem> item) { OnRecycledItem(engine::as<ScrollListItem>(item)); });
    mScrollList->rebuilt.connect(this, [this] { OnRebuildContent(); });
    mScrollList->refreshed.connect(this, [this] { OnListRefresh(); });

    InitAllListItem();
    // The list gets its own array of shared record pointers. Later additions to `mDataArray` do
    // not show until `setData` is called again, and it needs this pointer type for `row()` to find
    // the record.
    mScrollList->setData(std::vector<engine::Any>(mDataArray.begin(), mDataArray.end()));
}

void ScrollAdaptorBase::OnItemRender(const Ref<ScrollListItem>& item, bool) { item->Refresh(); }
void ScrollAdaptorBase::OnRecycledItem(const Ref<ScrollListItem>& item) {
    if (item) item->UnRegister();
}

}
