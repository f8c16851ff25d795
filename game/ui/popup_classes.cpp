/*
 * Enters the popup classes and a few helper components into the engine's registry under the names
 * that templates use. registerPopups adds the base class first, then the popups with a class of
 * their own, then the plain ones through registerPlainPopups. The names matter beyond the
 * registry: PopupWindowFactory takes a popup's registry name as the key to its template path. The
 * paths themselves are not given here, they are rows of that factory.
 */
#include "game/config/table.h"
#include "game/game.h"
#include "game/ui/account_popups.h"
#include "game/ui/application_popups.h"
#include "game/ui/popup_widnow_with_bg_particle.h"
#include "game/ui/popup_window_manager.h"
#include "game/ui/rate_us_popups.h"
#include "game/ui/reward_popups.h"
#include "game/ui/settings_popups.h"
#include "game/ui/tips.h"

namespace zr {

namespace {

/// Stands in for a popup that is not built yet: its template opens and closes. Whoever builds the class registers it
/// instead and takes its name out of the list below.
template <detail::TableName name>
class PlainPopup final : public PopupWindow::PopupWindowBase {
protected:
    // The close button is all that is bound here; showing and hiding come from the base class.
    void onAwake() override { BindCloseButton("close"); }
};

// The name is a template argument, so each name makes a class of its own and a search for one
// plain popup does not find another. The fold goes from left to right: "WatchAds" registers
// PlainPopup<"WatchAds"> under "WatchAds", then "CheatSystem" follows.
template <detail::TableName... names>
void add(engine::Registry& r) {
    (r.add<PlainPopup<names>, PopupWindow::PopupWindowBase>(std::string(std::string_view(names))), ...);
}

void registerPlainPopups(engine::Registry& r) {
    // Each name has to equal the one in its template row, or the factory finds no path for it. A
    // name listed twice would register the same class twice.
    add<"WatchAds", "CheatSystem", "CheatAchievementSystem", "DailyBonusController", "PopupPower", "PopupGetPower",
        "PopupDiamond", "PopAchievement", "AchievementNotice", "UserGuidPopup", "MarketUIView", "MarketNotEnoughCoin",
        "MarketItemUpgradeViewPopup", "PopupPause", "PopupLostPower", "PopupLostPowerActivity",
        "BoostStoreTipController", "PopupBackpack", "BattlePassMainController", "PopupLevelLost", "PopupLevelTaskLost",
        "PopupLevelTaskLostAds", "LevelBeginController", "PopupBillWin", "PopupBillWinActivity", "PopupAutoLevelInput",
        "StoreMainPopupView", "BuyBoostTip", "PopupGotoLevelInput", "BattlePassBenefitController",
        "FragRoundTipController", "PopupUUID", "NewTaskController", "PiggyBankMainUIController",
        "PiggyBankInfoController", "StoreCongratulationGet", "ExtraJobTip", "NewOfferController",
        "PiggyBankRewardController", "RewardVideoController", "BoosterHelpWindow", "MarketUnlockPop",
        "PurchaseFailedPop", "MarathonNoticeController", "BeginnerActivityNoticeController",
        "CommonCollectionMainController", "CommonCollectionExitConfirmController", "NoAdsMainUIController",
        "NoticeController", "MarathonChoiceController", "MarathonExitConfirmController", "TurnTableUIView",
        "AutoJumpPop", "UnlockNewMapPop", "BoostsWinMainController", "BoostsWinExitConfirmController",
        "NotificationPop", "BoostsWinLimitedTimeProps">(r);
}

}

void registerPopups(engine::Registry& r) {
    using namespace PopupWindow;
    // Goes ahead of the classes that name it as their base.
    r.add<PopupWindowBase, engine::Component>("PopupWindowBase");
    // The string is the key with which the factory looks up the path; change it and the name in
    // the template row has to change with it.
    r.add<PopupWidnowWithBgParticle, PopupWindowBase>("PopupWidnowWithBgParticle");
    r.add<PopupGameSetting, PopupWindowBase>("PopupGameSetting");
    r.add<PopupChooseLanguage, PopupWindowBase>("PopupChooseLanguage");
    r.add<PopupDropMode, PopupWindowBase>("PopupDropMode");
    r.add<PopupFacebookConnect, PopupWindowBase>("PopupFacebookConnect");
    r.add<PopupFacebookLoad, PopupWindowBase>("PopupFacebookLoad");
    r.add<PopupFacebookNotice01, PopupWindowBase>("PopupFacebookNotice01");
    r.add<PopupFacebookNotice02, PopupWindowBase>("PopupFacebookNotice02");
    r.add<PopupFacebookYesOrNo, PopupWindowBase>("PopupFacebookYesOrNo");
    r.add<BlockAccount, PopupWindowBase>("BlockAccount");
    r.add<PopupUpdateTips, PopupWindowBase>("PopupUpdateTips");
    r.add<PopupCommonYesOrNo, PopupWindowBase>("PopupCommonYesOrNo");
    r.add<PopupAssess, PopupWindowBase>("PopupAssess");
    r.add<PopupAssessHappy, PopupWindowBase>("PopupAssessHappy");
    r.add<FiveStarRateScript, PopupWindowBase>("FiveStarRateScript");
    r.add<PopupWelcomeBack, PopupWindowBase>("PopupWelcomeBack");
    r.add<CongratulationGet, PopupWindowBase>("CongratulationGet");
    r.add<NetworkTip, PopupWindowBase>("NetworkTip");
    r.add<ThreeStarLevelTipUIView, PopupWindowBase>("ThreeStarLevelTipUIView");
    registerPlainPopups(r);

    // From here on come parts that sit on objects and are no popups: their base is Component, so
    // the factory gives them no _name.
    r.add<CopyBtn, engine::Component>("CopyBtn");
    r.add<UILocalizationText, engine::Component>("UILocalizationText");
    r.add<LocalizationText, engine::Component>("LocalizationText");
    r.add<Whales, engine::Component>("Whales");
    // PopupWindowManager takes this from the shade's object, or adds it when the object has none.
    r.add<ZROverlay, engine::Component>("ZROverlay");
}

}
