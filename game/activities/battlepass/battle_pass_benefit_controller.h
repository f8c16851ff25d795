/*
 * Declares the popup that presents the benefits of the pass, with the activity it reads and the
 * callback it runs on closing.
 */
#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class BattlePassActivity;

/// What the pass adds: its rewards, a bonus and room for more energy.
class BattlePassBenefitController : public PopupWindow::PopupWindowBase {
public:
    std::shared_ptr<BattlePassActivity> activity;
    // Run by `close` before the popup hides; it may be empty.
    Callback closeCallback;
    ObjectRef ndBuy, lbBought, ndBonusExtra;
    Ref<engine::Text> lbBonusExtra, lbPrice, lbEnergyStart, lbEnergyEnd, lbUpperEnergy, lbDes;
    FIELDS_OF(PopupWindowBase, ndBuy, lbBought, lbBonusExtra, ndBonusExtra, lbPrice, lbEnergyStart, lbEnergyEnd,
              lbUpperEnergy, lbDes)

    static void open(const std::shared_ptr<BattlePassActivity>& pass);  ///< without a close callback
    using PopupWindowBase::createAndPopup;
    // Call it before `Show`, since the popup reads the activity as it begins to show.
    void createAndPopup(Callback onClosed, std::shared_ptr<BattlePassActivity> pass);
    void close();

    void OnBeginShow() override;
    void OnBeginHide() override;
    void CleanOnDestroy() override;
    // Goes through the close button, so leaving this way takes the same path as a tap.
    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;

private:
    void showBenefits();
    void onClickBuy() const;
};

}
