#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class MapMarketItemData;

/// Sells an upgrade for all the player's coins and some gems, or leads to the store when the gems are too few.
class MarketNotEnoughCoin : public PopupWindow::PopupWindowBase {
public:
    bool recommend = false;  ///< the item wore the recommendation mark when it was tapped

    MapMarketItemData* Data() const { return _data; }
    void Data(MapMarketItemData* item);  ///< opens the popup on this item
    void Init(MapMarketItemData* item);
    void Refresh();  ///< the balances may have changed

    void EscapeEvent() override { close(); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void OnReuse(const engine::TypeInfo& upperWindowType) override;

    Ref<engine::Text> _coinCount, _diaCount;
    ObjectRef _levelupObj, _canNotlevelupObj, _closeXXXXX, _upgradeTipText, _coinObj;
    FIELDS_OF(PopupWindowBase, _coinCount, _diaCount, _levelupObj, _canNotlevelupObj, _closeXXXXX, _upgradeTipText,
              _coinObj)

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void buy();
    void openStore();
    void close();

    MapMarketItemData* _data = nullptr;
    int _coin = 0, _diamond = 0;  // what is asked for
    bool enterStore = false;      // the store was opened from here
    bool isPaying_ = false;
};

}
