#pragma once
#include "game/retention/wheel/lucky_wheel.h"
#include "game/retention/wheel/wheel_save.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The lucky wheel: a disc of six prizes below a pointer. Slot n lies below the pointer while the disc is turned by
/// 60 n to 60 n + 54 degrees.
class TurnTableUIView : public PopupWindow::PopupWindowBase {
public:
    struct ItemStruct {
        ObjectRef parent, icon;
        Ref<engine::Text> count;
        FIELDS(parent, icon, count)
    };

    void OnBeginShow() override;
    void OnBeginHide() override;
    void OnReuse(const engine::TypeInfo&) override {}  // it takes input again by itself
    void EscapeEvent() override;
    void update() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;

    ObjectRef pointer, close, circleBack, coinBtn, coinBtn_Holder, freePlayBtn, ad2PlayBtn, timeCountBtn;
    ObjectRef tipMask;  ///< optional; stands in the place of the buttons when there is no spin
    Ref<engine::Text> ad2PlayBtnText, timeCountBtnText;
    Ref<engine::Text> freeText;          ///< the price in coins
    Ref<engine::Text> randomResultText;  ///< the draw, for developers
    std::vector<ItemStruct> items;
    std::vector<ObjectRef> hideOnTurn;
    FIELDS_OF(PopupWindowBase, pointer, close, circleBack, coinBtn, coinBtn_Holder, freePlayBtn, ad2PlayBtn,
              timeCountBtn, ad2PlayBtnText, timeCountBtnText, freeText, randomResultText, items, hideOnTurn, tipMask)

private:
    void Init(bool forcePar);
    void RefreshTime();
    void showVideoButtons();
    void showPrizes();
    void BindClick();
    bool takesInput() const { return _state == WindowState::ShowComplete && !isBusy_; }
    void setBusy(bool isBusy);
    void showTip(const std::string& text);

    void spinForCoins();
    void spinForVideo();
    void explainWait();
    void StartTurn(LuckyWheel::Payment payment);
    void Turn2(const LuckyWheel::Spin& spin);
    void showReward(Reward prize);

    TurnTableSaveData _saveData;  // of the day that is shown
    LuckyWheel::Prizes _rewardDatas;
    int coinPrice = 0;
    float timeRemain = 0;  // until the next video
    ObjectRef currentClick, movetip;
    bool useCoinFieled = false;  // coins were short
    bool isBusy_ = false;        // from paying until the prize is confirmed
};

}
