#pragma once
#include "game/monetisation/billing/store_manager.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The store. `StoreManager::OpenStore` opens it.
// TODO: the pages of packs, gems and boosts with their cards.
class StoreMainPopupView : public PopupWindow::PopupWindowBase {
public:
    BoostType boostGuid = BoostType::None;  ///< the boost that a tutorial points at
    EnterStoreWay enterWay = EnterStoreWay::mainSceneClick;
    StorePageType PageType() const { return page_; }
    void PageType(StorePageType page) { page_ = page; }

protected:
    void onAwake() override { BindCloseButton("close"); }

private:
    StorePageType page_ = StorePageType::none;
};

}
