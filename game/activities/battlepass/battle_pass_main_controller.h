#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class BattlePassActivity;
class BattlePassMainController;

/// The points within the stage, and the time left of double points.
class BattlePassMainProgressController : public engine::Component {
public:
    std::shared_ptr<BattlePassActivity> activity;
    Ref<BattlePassMainController> battlePassMain;
    int curStage = 0;
    ObjectRef ndDoublePoint, spIcon;
    Ref<engine::Text> lblCountdown, lbPercent, lbStage;
    Ref<engine::Image> progressTimer;
    FIELDS_OF(engine::Component, ndDoublePoint, lblCountdown, spIcon, lbPercent, lbStage, progressTimer)

    void initBattlePassMain(const Ref<BattlePassMainController>& main);  ///< also takes its activity
    void initProgress();
    void setProgress(int stage, int score);
    void showUpgradeAni(int stage, int score);
    void showUnlockAni() {}
    void updateTick();

protected:
    void onFirstFrame() override;
};

/// The pass at a glance: its time, the progress and the list of rewards.
class BattlePassMainController : public PopupWindow::PopupWindowBase {
public:
    std::shared_ptr<BattlePassActivity> activity;
    Callback closeCallback;  ///< runs when the popup has closed, unless the player went to play
    bool isOpen = false;
    Ref<engine::Text> lbTime, lbDesCollect;
    ObjectRef ndBuy, lbBought, btnPlay, btnSwallow, spIconPass;
    Ref<BattlePassMainProgressController> ndProgress;
    FIELDS_OF(PopupWindowBase, lbTime, ndBuy, lbBought, btnPlay, btnSwallow, lbDesCollect, spIconPass, ndProgress)

    using PopupWindowBase::createAndPopup;
    void createAndPopup(Callback onClosed, std::shared_ptr<BattlePassActivity> pass);
    void refreshView();
    void showBenefitView();
    void onClickPlay();
    void showBtnSwallow();  ///< no taps until as many calls of `hideBtnSwallow`
    void hideBtnSwallow();
    void scrollTableToIndex(int /*stage*/) {}
    void showBigRewardView() {}
    void refreshBigRewardView() {}
    void startGuider() {}

    void OnBeginShow() override;
    void OnBeginHide() override;
    void OnHideComplete() override;
    void CleanOnDestroy() override;
    void update() override;

protected:
    void onAwake() override;

private:
    void showTime();

    int refreshTimes = 0, refMaskBtn = 0;
};

}
