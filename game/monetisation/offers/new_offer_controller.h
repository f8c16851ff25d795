#pragma once
#include "game/monetisation/offers/base_offer_expert.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Sells the offer that a chain has open.
class NewOfferController : public PopupWindow::PopupWindowBase {
public:
    bool isClose = true;  ///< closing moves the arrival chain on; after a purchase the reward popup does

    void init(const std::shared_ptr<BaseOfferExpert>& expert, const BeginnerSaveConfig& data, const std::string& cb,
              bool ignoreCBIfBought);
    void OnHideComplete() override;

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
