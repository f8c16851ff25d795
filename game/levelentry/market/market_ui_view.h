#pragma once
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace engine {
class HorizontalLayout;
}

namespace zr {

class MapMarketConfig;
class MapMarketItemData;
class MarketItemUpgradeViewPopup;
class MarketUIViewItem;

/// The market page: the upgrades of one kitchen, on three shelves.
class MarketUIView : public PopupWindow::PopupWidnowWithBgParticle {
public:
    static std::vector<const engine::TypeInfo*> mutuallyExclusiveList();
    static Ref<MarketUIView> open(const std::string& mapId);  ///< null for a map without a market

    MapMarketConfig* Data() const { return _data; }
    void Data(MapMarketConfig* market);  ///< opens the page on this market
    void Init(MapMarketConfig* market);

    /// On the cooking page the close button does only what its opener registers.
    void RegisterClose(Callback action);
    bool CheckPopCoin() const;  ///< whether closing offers free coins
    void MarketGuid();          ///< the market tutorial: has one upgrade bought, then points at another

    void PlayUnlockTip(engine::Vec3 worldPosition, const MapMarketItemData& item);
    void KillUnlocjTip();
    /// Plays an effect on a part of the page, `above` orders in front of it.
    ObjectRef playEffect(const std::string& path, const ObjectRef& parent, int above);

    bool LeaveCommonui() const override { return false; }
    void EscapeEvent() override { engine::click(_buttonCloseXXXXX); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnBeginHide() override;
    void OnPause(const engine::TypeInfo& upperWindowType) override;

    std::vector<Ref<MarketUIViewItem>> items;  ///< shelf by shelf, from the left

    ObjectRef rowParent, _buttonCloseXXXXX;
    Ref<engine::HorizontalLayout> row1, row2, row3;
    Ref<MarketUIViewItem> templete;
    Ref<engine::CanvasGroup> _unlocktip;
    engine::Vec3 unlockOffset;
    void fields(engine::Fields& f) override;

private:
    void addItem(MapMarketItemData& item, const ObjectRef& row);

    // The tutorial
    ObjectRef findPlainItem(size_t index) const;
    void explainUpgrade();
    void askToBuy(const Ref<MarketItemUpgradeViewPopup>& popup);
    void SecondGuid();

    MapMarketConfig* _data = nullptr;
    bool isAnyRecommend = false;
    engine::Tween _seq;  // of the unlock tip
    float originPosY = 0;
};

}
