#pragma once
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/store_panel_view.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The store, with its pages of packages, gems and boosts. `StoreManager::OpenStore` opens it.
class StoreMainPopupView : public PopupWindow::PopupWindowBase {
public:
    BoostType boostGuid = BoostType::None;  ///< the boost that a tutorial gives away
    EnterStoreWay enterWay = EnterStoreWay::mainSceneClick;
    bool sendDiamond = false;  ///< the next page change is made for lack of gems

    StorePageType PageType() const { return page_; }
    void PageType(StorePageType page);

    std::vector<PackageProduct> GetDiamondProductList();
    static std::vector<PackageProduct> GetAllBoostProductList();
    void CaculateReCommend();  ///< marks the gem packs to recommend, and tells their cards
    /// Lets a card grow and fade in. Returns the seconds it takes.
    static float ItemShow(const Ref<engine::CanvasGroup>& can, const Ref<engine::Curve>& aniCurve);
    /// Plays a card's effect just above the popup that holds the card, which need not be the top one.
    static ObjectRef playSparkle(const std::string& effect, const ObjectRef& parent, float scale);
    /// Shows what a card has sold. Without an open `store` the goods fly into the HUD where it is in sight; where it is
    /// not, `landedAbovePopup` runs afterwards.
    static void showPurchase(const Ref<StoreMainPopupView>& store, const std::vector<RewardData>& rewards,
                             StorePageType page, const std::string& sku, Callback landedAbovePopup = {});

    void OnBeginShow() override;
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void ResetWindowCurrencyState() override;

    ObjectRef adTip, switchPackage, switchDiamond, switchBoosts, closeBtn;
    Ref<StorePanelView> packagePanel, diamondPanel, boostsPanel;
    FIELDS_OF(PopupWindowBase, adTip, switchPackage, switchDiamond, switchBoosts, closeBtn, packagePanel, diamondPanel,
              boostsPanel)

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void Init();
    void Setpage(StorePageType page);
    void SetWictch(StorePageType page);
    void PackageBuySuccess();
    Subscriptions listeners();
    void OnAdRemoved() { adTip->setActive(false); }
    void offerFreeGems();

    StorePageType page_ = StorePageType::none;
    bool inited_ = false;
    bool opendia_ = false;  // the offer of free gems follows, and takes the currency bar over
    std::vector<StoreManager::Product> gemProductList_;
};

}
