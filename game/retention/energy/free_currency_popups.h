#pragma once
#include "game/foundation/util/ad_checks.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

/// Offers gems or coins for a video.
// TODO: show the goods, start the video and pay through `PopupGetPower`.
class PopupDiamond : public PopupWindow::PopupWindowBase {
public:
    ShowDiamondOrGold showDiamondOrGold = ShowDiamondOrGold::Diamond;
    int FreeSource = 0;                    ///< where it was offered, for analytics
    engine::Handlers<bool> CloseCallBack;  ///< hears whether the video was watched

    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;
};

/// Shows gems, coins or energy that the player has earned, and grants them.
// TODO: show the amount with its icon, grant it and let it fly to its counter.
class PopupGetPower : public PopupWindow::PopupWidnowWithBgParticle {
public:
    enum class AwardType { Diamond, Coin, Power, DailyTaskDiamond, MainSceneDiamond, MainSceneCoin, upgradeCoin };
    using CloseCall = std::function<void(Callback)>;

    void Init(int index, AwardType type, CloseCall closeCall = {});  ///< `index`: the amount
    void EscapeEvent() override { engine::click(CloseButton); }

    AwardType _Type = AwardType::Power;
    int Num = 0;
    CloseCall closeCallback;

protected:
    void onAwake() override;
};

}
