#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/monetisation/offers/base_offer_expert.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class NewOfferContentController;

/// What the popups of chain offers and table offers have in common: name, discount, goods, price and countdown.
class OfferPopup : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> _label_time, _label_title, _label_desc, _label_discount, _label_origin_price, _label_cur_price;
    Ref<NewOfferContentController> ndContent;
    ObjectRef ndRemoveAdTip, ndLeftTime, buyBtn;
    void fields(engine::Fields& f) override;

    std::shared_ptr<BaseOfferExpert> expert;
    bool hasBought = false, __nowPopup = false;
    int diamondCount = 0, energyCount = 0;  ///< energy: seconds without limit
    std::vector<Reward> rewardList;         ///< all other goods

    void OnBeginShow() override;
    void OnBeginHide() override;

protected:
    void onAwake() override { BindCloseButton("close"); }
    void showOffer(const SpecialOfferConfig& offer);
    void showPrices(const std::string& current, const std::string& original);
    void showTimeLeft(int64_t seconds);
};

}
