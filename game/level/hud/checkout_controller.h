#pragma once
#include "game/prelude.h"

namespace zr {

/// The bill of a combo: its stage and its coins, which rise from an order bubble and fade.
class CheckoutController : public engine::Component {
public:
    void showBill(int combo_stage, int bill_amount, const std::string& combo_anim_name);
    void onAnimEnd();  ///< removes the bill at once

    std::string showAnimName;  ///< "show", or "show_in_guide" while a tutorial holds the combo
    double createTime = 0;     ///< milliseconds since 1970

    Ref<engine::Text> label_number, label_stage, label_amount;
    ObjectRef spCoinIcon;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
};

}
