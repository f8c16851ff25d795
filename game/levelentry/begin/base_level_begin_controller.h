#pragma once
#include "game/config/item_types.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

class BoostController;
class GameFSM;
class LevelBeginTargetController;
class LevelConfig;
class MapDataConfig;

/// A popup about one level, with the row of boost buttons and the target panel. Both are built at the anchors that its
/// template has. The choice of boosts is kept by `BoostsMan`; nothing is spent before the level starts or goes on.
class BaseLevelBeginController : public PopupWindow::PopupWidnowWithBgParticle {
public:
    static constexpr std::array kBoostRow{BoostType::SUPER_COOK, BoostType::DOUBLE_PROFIT, BoostType::INSTANT_COOK,
                                          BoostType::AUTO_SERVE, BoostType::COMBO_DELAY};
    /// The order in which chosen boosts are spent.
    static constexpr std::array kBoostUseOrder{BoostType::SUPER_COOK, BoostType::AUTO_SERVE, BoostType::INSTANT_COOK,
                                               BoostType::DOUBLE_PROFIT, BoostType::COMBO_DELAY};

    /// To be called after `Show`. With `bRestart` the popup lies over a running level, and `callback` hears whether
    /// the player started it again.
    virtual void initWithLevelConfig(const std::shared_ptr<LevelConfig>& levelConfig, int levelIndex,
                                     const std::shared_ptr<MapDataConfig>& mapDataConfig, bool bRestart = false,
                                     std::function<void(bool)> callback = {}, const std::shared_ptr<GameFSM>& fsm = {});
    bool onStart();            ///< false: a restart was refused for lack of energy
    virtual void onUpgrade();  ///< opens the market
    /// On the main page the chosen boosts are dropped.
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;
    virtual void hides(float delay, bool isHideMask = true, bool isPlaySound = true);  ///< keeps the chosen boosts

    // The boost row
    Ref<BoostController> findBoostButton(BoostType type) const;
    void selectBoost(BoostType type);   ///< a tap on its button
    void boostClicked(BoostType type);  ///< toggles the choice
    void onBuyBoost(BoostType type);
    void onBoostAdded();

    // Tips that explain the icons of the target panel
    void onPassTypeClicked(const ObjectRef& sender);
    void onFailTypeClicked(const ObjectRef& sender);
    void onLimitClicked(const ObjectRef& sender);
    void onPassTypeCustomerClicked(const ObjectRef& sender, const std::string& text);
    void onPassTypeTimeClicked(const ObjectRef& sender, const std::string& text);

    std::shared_ptr<LevelConfig> levelConfig;
    std::shared_ptr<MapDataConfig> mapDataConfig;
    std::string levelId = "-1";
    int levelIndex = 0;
    bool bRestart = false;
    Ref<BoostController> ndSuperCook, ndDoubleProfit, ndInstantCook, ndAutoServe, ndCombo;
    Ref<LevelBeginTargetController> levelBeginTargetController;

    std::vector<ObjectRef> mBoostRefPos;  ///< in the order of `kBoostRow`
    Ref<engine::CanvasGroup> _unlocktip, conditionTip;
    ObjectRef LevelBeginTarget_pos, activityTarget_pos;
    void fields(engine::Fields& f) override;

protected:
    /// How the popup was opened, for analytics.
    enum EnterReason { kOpenedByItself = 11, kOpenedByPlayer = 12, kOpenedForRestart = 13 };

    static constexpr const char* qPath = "Animation/AnimationCurve/QCurve";  ///< the bounce of a tapped boost
    static constexpr const char* kMarketLevel = "5041";  ///< the way to the market shows once it is passed

    /// Over the kitchen. Closing the market ends the visit there: `toMainPage` switches the page. False: the map has
    /// no market.
    static bool openMarketAfterLoss(const std::string& mapId, Callback toMainPage);

    bool isUndecided() const { return _state == WindowState::ShowComplete && !leaving_; }
    void bind(const ObjectRef& button, Callback action);  ///< a tap counts while the popup `isUndecided`

    void onAwake() override;
    void onDestroy() override;
    virtual void AllBoostsAniFinish() {}
    virtual void refreshUpgradeIcon() {}
    virtual bool choosesUnlimitedBoosts() const { return false; }  ///< without a tap, once their buttons stand
    virtual void reportBoostTap() const { reportTap(13); }
    void reportTap(int button) const;

    std::function<void(bool)> callback;
    std::weak_ptr<GameFSM> fsm;
    int enterReasonForBM = kOpenedByPlayer;
    engine::Vec3 _tipOrifinalPos{0, -125, 0};
    bool leaving_ = false;  ///< a page switch is on its way: nothing more may be chosen, closed or spent

private:
    void buildBoostRow();
    void playBoostEntrances();
    void explainLockedBoost(BoostType type);
    void PlayMoveTip(const std::string& text);
    void showTargetTips(const ObjectRef& go, const std::string& text);

    engine::Tween _seq, _boostSeq;  // of the unlock tip and of the target tip
    BoostType boostToBuy = BoostType::None;
    ObjectRef lasclick;  // the icon whose tip is showing
};

}
