#pragma once
#include "engine/draw/skeleton.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The piggy bank with what it holds: sells it, or leads to a level that fills it.
class PiggyBankMainUIController : public PopupWindow::PopupWindowBase {
public:
    bool isClose = true;      ///< closing moves the arrival chain on; after a purchase the reward popup does
    std::string stateChange;  ///< the bank's state when the popup was made
    Callback callback;        ///< when it is destroyed

    void OnBeginShow() override;
    void OnHideComplete() override;
    void CleanOnDestroy() override;
    void onProductUpdate();
    static float fillOf(int stored, int base, int ceiling);  ///< of the bar, on which the base stands at 60 %

    ObjectRef infoBtn, _buy_button, goButton;
    ObjectRef ndRemoveAdTip;  ///< optional
    Ref<engine::Text> title, goText, buy_label, _label_count_down, _label_tip, _label_tip2;
    Ref<engine::Text> _label_current_diamond, _label_base_diamond, _label_limit_diamond;
    Ref<engine::Image> taskProgressTimer;
    Ref<engine::Skeleton> ani;
    FIELDS_OF(PopupWindowBase, infoBtn, _buy_button, goButton, ndRemoveAdTip, title, goText, buy_label,
              _label_count_down, _label_tip, _label_tip2, _label_current_diamond, _label_base_diamond,
              _label_limit_diamond, taskProgressTimer, ani)

protected:
    void onAwake() override;
    void onEnable() override;
    void onDisable() override;

private:
    void SetState();
    void init();
    void updateTimeLael();
    void buy();
    void go();
    void onClaiming() { taskProgressTimer->object()->setActive(false); }
    void onClaimed();
};

}
