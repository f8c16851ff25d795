#pragma once
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

/// Offers energy to a player who has too little: a refill for gems, one for a video, or a package of the store. It
/// closes by itself when the energy is full or unlimited. On the cooking page it stands before a new try of the level:
/// energy brings the level's begin popup back, and leaving without any leads to the map.
class PopupPower : public PopupWindow::PopupWidnowWithBgParticle {
public:
    void EscapeEvent() override;
    void OnBeginShow() override;
    void OnBeginHide() override;
    void OnHideComplete() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;

    ObjectRef CloseBut;  ///< its parent is all but the package
    ObjectRef AdButton, NotEnoughButton, Challenge, PowerUpTip, store;
    ObjectRef pos;                          ///< where a button stands that is the only one
    ObjectRef GetPowerButton;               ///< in a group of its own
    Ref<engine::Text> countTime, FullText;  ///< each in a group of its own
    Ref<engine::Text> PowerText, NextPowerText, GetPowerButtonText, NotEnoughText, DiamondNum, DiamondNotEnough;
    FIELDS_OF(PopupWidnowWithBgParticle, CloseBut, AdButton, pos, PowerUpTip, Challenge, GetPowerButton, countTime,
              PowerText, NotEnoughButton, FullText, store, NextPowerText, GetPowerButtonText, NotEnoughText, DiamondNum,
              DiamondNotEnough)

protected:
    void onAwake() override;
    void onEnable() override;
    void onDisable() override;

private:
    static int PowerUp();  // what a refill leads to
    void bind(const ObjectRef& button, void (PopupPower::*action)());
    void showOffers();
    void showPackage();
    void showEnergy(const std::string& countdown);
    void RefreshPowerState(const std::string& countdown);

    void leave();
    void openGemStore();
    void playNewestLevel();
    void refillForGems();
    void finishRefill(int amount);
    void showVideo();
    static void WatchAD(const Ref<PopupPower>& popup);

    int DiamondCount = 0;            // the price of a refill
    bool NeedFreeDimand = true;      // no refill was tried: free gems are offered afterwards
    bool IsPopupGetPowerOn = false;  // the reward's popup gives the energy counter its taps back
    bool isPaying_ = false;          // the gems are in the air
    std::string packageSku_;
    engine::Vec3 besideVideo_, besidePackage_;  // of the gem button and of the energy panel, as authored
};

}
