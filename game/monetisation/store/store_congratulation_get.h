#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Lists what the player has received, before it flies to the counters.
class StoreCongratulationGet : public PopupWindow::PopupWindowBase {
public:
    /// Also shows it. `confirmCallback` runs once, at the player's tap; the popup closes `delayHideTime` seconds later.
    /// `isquit`: the goods have waited for the player. `tattleStr` is the key of another title, `DesStr` a line below it.
    void Init(const std::vector<RewardData>& datas, Callback confirmCallback, float delayHideTime = 0,
              bool isquit = false, const std::string& tattleStr = "", const std::string& DesStr = "",
              bool startWithParticle = false, const std::string& popSound = "");
    void showGoods(const std::vector<RewardData>& datas, Callback confirmCallback, const std::string& popSound);
    void OnShowComplete() override;
    void EscapeEvent() override { engine::click(_confirm); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;

    ObjectRef _confirm, _templete, _upContent, _downContent, add_get, new_show;
    Ref<engine::Text> _title, ActivityText;
    FIELDS_OF(PopupWindowBase, _confirm, _templete, _upContent, _downContent, add_get, new_show, _title, ActivityText)

    std::vector<RewardData> _datas;

private:
    void playParticles();
    void confirm(float delayHideTime);
    Callback confirmCallback_;
};

}
