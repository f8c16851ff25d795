#pragma once
#include "game/foundation/util/ad_checks.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

/// Offers gems or coins for a video; `PopupGetPower` pays them.
class PopupDiamond : public PopupWindow::PopupWindowBase {
public:
    ShowDiamondOrGold showDiamondOrGold = ShowDiamondOrGold::Diamond;
    int FreeSource = 0;  ///< where it was offered, for analytics
    /// Hears once whether the video was watched: at the close button, or after the reward's popup has closed.
    engine::Handlers<bool> CloseCallBack;

    void OnBeginShow() override;
    void OnShowComplete() override;
    void EscapeEvent() override { engine::click(Close); }

    ObjectRef Close, AdButton, Coin, Diamond;
    ObjectRef CoinBig, Coin1, Coin2, Coin3, Coin4, Coin5, Coin6, Coin7, Coin8;
    FIELDS_OF(PopupWindowBase, Close, AdButton, Coin, Diamond, CoinBig, Coin1, Coin2, Coin3, Coin4, Coin5, Coin6, Coin7,
              Coin8)

private:
    void showIslandCoins();
    void refuse();
    void showVideo();
    static void WatchAd(ShowDiamondOrGold goods, const Ref<PopupDiamond>& offer);
};

/// Shows gems, coins or energy that the player has earned and, just after it has opened, lets them fly to their counter.
/// `Init` grants them, but for the two `MainScene` kinds, which their caller has granted.
class PopupGetPower : public PopupWindow::PopupWidnowWithBgParticle {
public:
    enum class AwardType { Diamond, Coin, Power, DailyTaskDiamond, MainSceneDiamond, MainSceneCoin, upgradeCoin };
    using CloseCall = std::function<void(Callback)>;

    void Init(int index, AwardType type, CloseCall closeCall = {});  ///< `index`: the amount
    void OnShowComplete() override;
    void EscapeEvent() override { engine::click(close); }
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;

    AwardType _Type = AwardType::Power;
    int Num = 0;
    CloseCall closeCallback;  ///< at the tap that closes it

    ObjectRef close, Icon;
    Ref<engine::Text> text, Click, Award;
    FIELDS_OF(PopupWidnowWithBgParticle, close, text, Click, Award, Icon)

protected:
    void onFirstFrame() override;

private:
    bool isGems() const;
    bool isCoins() const;
    void grant() const;
    void addReward();
    void reportReward() const;
    void leave();
};

}
