#pragma once
#include "game/level/states/level_result.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace engine {
class Animator;
class Skeleton;
}

namespace zr {

class ActivityTagFinishController;
class BoostsWinTagController;
class LevelConfig;

/// Closes a won level: counts up the coins, shows the key or the gems, and offers to double the coins for a video. All
/// that it shows is granted already, but for that second half. It never hides: it ends with the page.
class PopupBillWin : public PopupWindow::PopupWidnowWithBgParticle {
public:
    void InitWith(const std::shared_ptr<LevelConfig>& levelConfig, const LevelResult& result);  ///< before `Show`
    Callback CloseAction;  ///< the player leaves; called once

    void EscapeEvent() override;
    void OnShowComplete() override;

    Ref<engine::Text> LevelText, GoldText, ComboText, DiamondText, KeyText, BGText, CloseText, doubleCoinText, AdCoin,
        flyCoinText;
    ObjectRef CloseBut, doubleCoin, Diamond, Key, flyCoin, CoinIcon, ComboCoinIcon, doubleCoinIcon, flyCoinIcon;
    ObjectRef goldPos, ClosePos, activityTarFinishPos, Light;
    Ref<engine::Skeleton> NPC;
    Ref<engine::Animator> anim;  ///< the length of its clip "frame" times the second act
    Ref<BoostsWinTagController> boostsWinTagController;
    void fields(engine::Fields& f) override;

protected:
    void onFirstFrame() override;

private:
    void Init();
    void showRewardRows();
    void celebrate();
    void playEffect(const std::string& path, const ObjectRef& parent, engine::Vec3 place, int above);
    void setUpOffer();
    void leave();

    engine::Sequence newAct();  // a video's reward cuts all of them short
    void showDoubleAnim();      // the combo coins join the others
    void showHalfCoins();       // the second half of the double-profit boost joins them
    engine::Sequence popFlyCoin(int coins);
    engine::Seconds flyCoins(int count, std::function<void(int)> onArrival);
    engine::Sequence countUp(int steps, engine::Seconds interval, int total);  // by ones, then a jump to the total

    void ShowVideo();
    static void OnAdShowAd(const std::string& param);
    static void OnAdClick(const std::string&) {}
    void WatchAD(bool rewarded, const std::string& param);
    void flyDoubledCoins();

    std::shared_ptr<LevelConfig> _levelConfig;
    LevelResult _result;
    Ref<ActivityTagFinishController> activityTarFinish;
    bool doubleProfit_ = false;
    bool leaving_ = false;  // by the button, or by itself after the video
};

/// The same for a level of a live activity, with a template of its own.
class PopupBillWinActivity : public PopupBillWin {};

}
