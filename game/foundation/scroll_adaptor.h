#pragma once
#include "engine/ui/recycling_list.h"
#include "game/foundation/lazy_loading.h"
#include "game/prelude.h"

namespace zr {

enum class ScrollDir { Horizontal, Vertical, Grid };
ENGINE_ENUM(ScrollDir, Horizontal, Vertical, Grid)
enum class EGridConstraint { FLEXIBLE, FIXED_COLUMN_COUNT, FIXED_ROW_COUNT };
ENGINE_ENUM(EGridConstraint, FLEXIBLE, FIXED_COLUMN_COUNT, FIXED_ROW_COUNT)

/// What one row of a long list shows. Lists derive their own records from it.
class ScrollItemDataBase {
public:
    virtual ~ScrollItemDataBase() = default;
};
using ScrollItemDataPtr = std::shared_ptr<ScrollItemDataBase>;

/// A row and the room that it takes.
struct ScrollListItemModel {
    ScrollItemDataPtr data;
    float height, width;
    ScrollListItemModel(ScrollItemDataPtr data, engine::Vec2 defaultSize)
        : data(std::move(data)), height(defaultSize.y), width(defaultSize.x) {}
};

// The room around and between the rows, for each direction of a list.
struct HorizontalLayoutSettings {
    float paddingLeft = 0, paddingRight = 0, gap = 0;
};
struct VerticalLayoutSettings {
    float paddingTop = 0, paddingBottom = 0, gap = 0;
};
struct GridLayoutSettings {
    float paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0, gapX = 0, gapY = 0;
    EGridConstraint constraint = EGridConstraint::FLEXIBLE;
    int constraintCount = 2;
};

/// The view of one row, used again for other rows as the list moves.
class ScrollListItem : public engine::ListItem {
public:
    virtual void Refresh() {}  ///< shows `row()`
    virtual void UpdateRectSize(float w, float h);
    virtual void OnRecycled() {}
    void UnRegister();

    /// The record of this row as its own class; none when it is another.
    template <class T>
    std::shared_ptr<T> row() const {
        return std::dynamic_pointer_cast<T>(data.get<ScrollItemDataPtr>());
    }
    float width() const { return object()->rect()->size().x; }
    float height() const { return object()->rect()->size().y; }
    void width(float w);
    void height(float h);

protected:
    void Register(Callback callBack);  ///< loads its content when it is this row's turn

private:
    LazyLoading::LoadingRequestPtr mLoadingRequest;
};

/// Turns a scroll view into a long list. A subclass fills `mDataArray` in `InitAllListItem`.
class ScrollAdaptorBase : public engine::Component {
public:
    ScrollDir scrollDir = ScrollDir::Horizontal;
    float topSpace = 10, bottomSpace = 10, leftSpace = 10, rightSpace = 10;
    float gapSpaceX = 10, gapSpaceY = 10;
    EGridConstraint constraint = EGridConstraint::FLEXIBLE;
    int constraintCount = 2;
    ObjectRef itemPrefab;
    engine::Handlers<> onUpdate;  ///< in each frame
    FIELDS_OF(engine::Component, scrollDir, topSpace, bottomSpace, leftSpace, rightSpace, gapSpaceX, gapSpaceY,
              constraint, constraintCount, itemPrefab)

protected:
    virtual void InitAllListItem() {}
    virtual void OnItemRender(const Ref<ScrollListItem>& item, bool isRefresh);
    virtual void OnRecycledItem(const Ref<ScrollListItem>& item);
    virtual void OnListRefresh() {}
    virtual void OnRebuildContent() {}

    void onFirstFrame() override;
    void onLateFrame() override { onUpdate(); }

    Ref<engine::ScrollView> mScrollView;
    Ref<engine::RecyclingList> mScrollList;
    std::vector<ScrollItemDataPtr> mDataArray;
};

}
