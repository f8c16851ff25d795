#pragma once
#include "game/config/rewards.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Sells a bundle of one boost for gems, where the player wants to use it and has none.
class BuyBoostTip : public PopupWindow::PopupWindowBase {
public:
    // Both also show it
    void Init(BoostType type);
    void Init(const std::shared_ptr<BoostConfig>& boost);
    void BuyBoost(BoostType type);
    void EscapeEvent() override { engine::click(_close); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override { return {.isLeft = true, .isDiamondActive = true}; }

    ObjectRef _close, _item, _BuyBtn;
    Ref<engine::Text> _title, _itemDes, _buyCount, _costDiamond;
    FIELDS_OF(PopupWindowBase, _close, _item, _BuyBtn, _title, _itemDes, _buyCount, _costDiamond)

private:
    void onBuy(const BoostConfig& boost);
    void leave();
};

}
