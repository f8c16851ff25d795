#pragma once
#include "game/levelentry/market/market_item_upgrade_view_decription.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class MapMarketItemData;
struct UpgradeConfigTemplate;

/// Shows what the next level of an item changes, and sells it. One popup buys at most once.
class MarketItemUpgradeViewPopup : public PopupWindow::PopupWindowBase {
public:
    static constexpr const char *star1 = "star_01", *star2 = "star_02";  ///< filled, empty

    bool recommend = false;  ///< the item wore the recommendation mark when it was tapped

    MapMarketItemData* Data() const { return _data; }
    void Data(MapMarketItemData* item);  ///< opens the popup on this item
    void Init(MapMarketItemData* item);

    bool LeaveCommonui() const override { return false; }
    void EscapeEvent() override { close(); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void OnBeginShow() override;
    void OnShowComplete() override;

    Ref<engine::Text> _priceNum, _itemName;
    std::vector<Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder>> _stars;
    ObjectRef _itemImage, _buttonBuy, _buttonClose, _buttonCloseXXXXX, _desParnet, _coinObj;
    ObjectRef plyPos;   ///< where the coins fly
    ObjectRef guidPos;  ///< where the tutorial points
    void fields(engine::Fields& f) override;

private:
    void addFigure(MarketItemUpgradeViewDecriptioType kind, const std::vector<std::string>& byLevel);
    void buy();
    void offerGems();
    void close();

    MapMarketItemData* _data = nullptr;
    const UpgradeConfigTemplate* _config = nullptr;  // of the current level
    bool isPaying_ = false, holdsTouch_ = false;
};

}
