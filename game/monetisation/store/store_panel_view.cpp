/*
 * Builds one page of the store from product entries and plays its entrance. `Init` replaces the
 * columns and chooses card and size by `curType`; `Show` then hides each column through
 * `IScaleShow` and lets them grow in one by one, with input off until all have started. `Init` has
 * to come before `Show`, which otherwise only logs an error.
 */
#include "game/monetisation/store/store_panel_view.h"

#include "engine/ui/scroll_view.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/store/boost_item_view.h"
#include "game/monetisation/store/gem_iten_view.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/monetisation/store/store_main_popup_view.h"

namespace zr {

namespace {

constexpr float kColumnWidth = 440, kMargins = 50, kBetweenColumns = 0.1f;

ObjectRef make(const std::string& name, const ObjectRef& parent) {
    return GameUtil::InstantiateDump("Prefabs/PopupWindows/Store/" + name, parent);
}

// `IScaleShow` is no `Component`, so it is found by a cast across to it. Null for a column that is
// gone or about to go, which matters to calls that were delayed.
IScaleShow* entranceOf(const ObjectRef& column) {
    if (!column || column->isDestroying()) return nullptr;
    for (engine::Component* component : column->components())
        if (auto* entrance = dynamic_cast<IScaleShow*>(component)) return entrance;
    return nullptr;
}

}

// Both cards start together on the same curve, so the time of one stands for the column.
float BigItemTwoSub::ScaleShow() {
    StoreMainPopupView::ItemShow(item2, curve);
    return StoreMainPopupView::ItemShow(item1, curve);
}

void StorePanelView::onAwake() {
    if (!_canvasGroup) _canvasGroup = get<engine::CanvasGroup>();
}

void StorePanelView::Init(const std::vector<PackageProduct>& configs, const Ref<StoreMainPopupView>& view) {
    store_ = view;
    for (const ObjectRef& column : _content->children()) {
        column->setActive(false);  // out of the layout at once
        engine::destroy(column);
    }
    engine::UiRect &panel = *object()->rect(), &content = *_content->rect();
    // The diamond page keeps its own width. On the others a notch offset of 40 gives a size delta
    // of -80, room for both sides.
    if (curType != StorePageType::diamond)
        panel.setSizeDelta({-2 * GameUtil::GetNotchScreenOffset(), panel.sizeDelta().y});
    // Three packages give 440 * 3 + 50 = 1370.
    if (curType == StorePageType::package)
        content.setSizeDelta({kColumnWidth * float(configs.size()) + kMargins, content.sizeDelta().y});

    // Boosts and gems come in pairs whatever the entry's size. On other pages two products make a
    // pair and one makes a big card; any other number adds no column. `i` counts all entries, so a
    // big card's index includes the pairs before it.
    for (int i = 0; i < std::ssize(configs); ++i) {
        const PackageProduct& entry = configs[i];
        if (curType == StorePageType::boosts)
            addPair<BoostItemView>(entry, "SmallBoost");
        else if (curType == StorePageType::diamond || entry.product.size() == 2)
            addPair<GemItenView>(entry, "SmallGem");
        else if (entry.product.size() == 1)
            addPackage(entry, i);
    }
    scrollToStart();
    isInit_ = true;
}

void StorePanelView::addPackage(const PackageProduct& entry, int index) {
    const auto card = make("BigStoreItem", _content)->get<PackageItemView>();
    card->view = store_;
    card->ReFresh(entry, "", STORE_TYPE_PACKAGE, index);
}

template <class Card>
void StorePanelView::addPair(const PackageProduct& entry, const char* cardTemplate) {
    const ObjectRef column = make("BigStoreItemTwoSubItem", _content);
    // The slots are named `item1` and `item2`. An entry with one product gets "SmallComingSoon" in
    // the second; products after the second are not shown.
    for (size_t i = 0; i < 2; ++i) {
        const ObjectRef slot = column->find(engine::concat("item", i + 1));
        if (i >= entry.product.size()) {
            make("SmallComingSoon", slot);
            continue;
        }
        const Ref<Card> card = make(cardTemplate, slot)->template get<Card>();
        card->view = store_;
        card->Data(entry.product[i]);
    }
}

void StorePanelView::scrollToStart() {
    if (!_scrollRect) return;
    // Motion left over from a swipe would carry the content away from the start again.
    _scrollRect->stop();
    _content->rect()->setAnchoredPosition({0, 0});
}

void StorePanelView::Show() {
    if (!isInit_) return engine::logError("not init ");
    object()->setActive(true);
    _canvasGroup->interactable = false;
    float wait = 0;
    for (const ObjectRef& column : _content->children()) {
        if (IScaleShow* entrance = entranceOf(column)) entrance->Reset();
        // Looks the entrance up again, since `Init` may have replaced the column during the wait.
        // With five columns the last starts at 0.4 s, and input comes back at 0.5 s.
        GameUtil::DelayCall(wait, [column] {
            if (IScaleShow* entrance = entranceOf(column)) entrance->ScaleShow();
        });
        wait += kBetweenColumns;
    }
    // The lambda uses `this`, so the call is tied to the panel as its owner.
    GameUtil::DelayCall(wait, [this] { _canvasGroup->interactable = true; }).owner(this);
    scrollToStart();
}

void StorePanelView::Hide() {
    // Works before `Init` too, when the group may not be set yet.
    if (_canvasGroup) _canvasGroup->interactable = false;
    object()->setActive(false);
}

}
