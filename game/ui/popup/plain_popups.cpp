#include "game/config/table.h"
#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

// TODO: every popup of the list gets its own class; then this file goes.
template <detail::TableName name>
class PlainPopup final : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

template <detail::TableName name>
void add(engine::Registry& r, std::string_view path) {
    if (r.find(name)) return;
    r.add<PlainPopup<name>, PopupWindow::PopupWindowBase>(std::string(std::string_view(name)));
    PopupWindow::PopupWindowFactory::addRow({name, path});
}

}

void registerPlainPopups(engine::Registry& r) {
    add<"WatchAds">(r, "UI/game_common/PopUpWatchAd.prefab");
    add<"CheatSystem">(r, "Prefabs/CheatSystem.prefab");
    add<"CheatAchievementSystem">(r, "Prefabs/CheatAchievementSystem.prefab");
    add<"DailyBonusController">(r, "Prefabs/PopupWindows/DailyBonus/PopupDailyBonus.prefab");
    add<"PopupPower">(r, "Prefabs/PopupWindows/PopupPower.prefab");
    add<"PopupGetPower">(r, "Prefabs/PopupWindows/PopupGetPower.prefab");
    add<"PopupDiamond">(r, "Prefabs/PopupWindows/PopupDiamond.prefab");
    add<"PopAchievement">(r, "Prefabs/PopupWindows/Achievement/PopupAchievement.prefab");
    add<"AchievementNotice">(r, "Prefabs/PopupWindows/Achievement/AchievementNotice.prefab");
    add<"UserGuidPopup">(r, "Prefabs/PopupWindows/UserGuid/GuidPopup.prefab");
    add<"MarketUIView">(r, "Prefabs/PopupWindows/MapMarket/MarketUIView.prefab");
    add<"MarketNotEnoughCoin">(r, "Prefabs/PopupWindows/MapMarket/NotEnoughCoin.prefab");
    add<"MarketItemUpgradeViewPopup">(r, "Prefabs/PopupWindows/MapMarket/MarketItemUpgradeView.prefab");
    add<"PopupPause">(r, "Prefabs/PopupWindows/PopupPause.prefab");
    add<"PopupLostPower">(r, "Prefabs/PopupWindows/PopupLostPower.prefab");
    add<"PopupLostPowerActivity">(r, "Prefabs/PopupWindows/PopupLostPowerActivity.prefab");
    add<"BoostStoreTipController">(r, "Prefabs/PopupWindows/PopupPropsDes.prefab");
    add<"PopupBackpack">(r, "Prefabs/PopupWindows/PopupBackpack.prefab");
    add<"BattlePassMainController">(r, "Prefabs/PopupWindows/BattlePass.prefab");
    add<"PopupLevelLost">(r, "Prefabs/PopupWindows/PopupLevelLost.prefab");
    add<"PopupLevelTaskLost">(r, "Prefabs/PopupWindows/PopupLevelTaskLost.prefab");
    add<"PopupLevelTaskLostAds">(r, "Prefabs/PopupWindows/PopupLevelTaskLost_ads.prefab");
    add<"LevelBeginController">(r, "Prefabs/LevelBegin.prefab");
    add<"PopupBillWin">(r, "Prefabs/PopupWindows/PopupBillWin.prefab");
    add<"PopupBillWinActivity">(r, "Prefabs/PopupWindows/PopupBillWinActivity.prefab");
    add<"PopupAutoLevelInput">(r, "Prefabs/PopupWindows/PopupAutoLevelInput.prefab");
    add<"StoreMainPopupView">(r, "Prefabs/PopupWindows/Store/StoreMain.prefab");
    add<"BuyBoostTip">(r, "Prefabs/PopupWindows/Store/BuyBoostTip.prefab");
    add<"PopupGotoLevelInput">(r, "Prefabs/PopupWindows/PopupGotoLevelInput.prefab");
    add<"BattlePassBenefitController">(r, "Prefabs/PopupWindows/BattlePassBenefit.prefab");
    add<"FragRoundTipController">(r, "Prefabs/FragRoundTip.prefab");
    add<"PopupUUID">(r, "Prefabs/PopupWindows/PopupUUID.prefab");
    add<"NewTaskController">(r, "Prefabs/PopupWindows/DailyMission/DailyTask.prefab");
    add<"PiggyBankMainUIController">(r, "Prefabs/PopupWindows/PiggyBankMainUI.prefab");
    add<"PiggyBankInfoController">(r, "Prefabs/PopupWindows/PiggyBankInfo.prefab");
    add<"StoreCongratulationGet">(r, "Prefabs/PopupWindows/Store/StoreCongratulationGet.prefab");
    add<"ExtraJobTip">(r, "Prefabs/MainScene/ExtraJobTip.prefab");
    add<"NewOfferController">(r, "Prefabs/PopupWindows/PopupNewOffer.prefab");
    add<"PiggyBankRewardController">(r, "Prefabs/PopupWindows/PiggyBankReward.prefab");
    add<"RewardVideoController">(r, "Prefabs/PopupWindows/PopupRewardVideo.prefab");
    add<"BoosterHelpWindow">(r, "Prefabs/PopupWindows/BoosterHelp/BoosterHelp.prefab");
    add<"MarketUnlockPop">(r, "Prefabs/PopupWindows/MapMarket/MarketlUnlock.prefab");
    add<"PurchaseFailedPop">(r, "Prefabs/PopupWindows/Store/PaymentFailed.prefab");
    add<"MarathonNoticeController">(r, "Marathon/Prefabs/Marathon.prefab");
    add<"BeginnerActivityNoticeController">(r, "CommonCollection/Prefabs/FoodRushPreview.prefab");
    add<"CommonCollectionMainController">(r, "CommonCollection/Prefabs/FoodRush02.prefab");
    add<"CommonCollectionExitConfirmController">(r, "CommonCollection/Prefabs/FoodRushLost.prefab");
    add<"NoAdsMainUIController">(r, "NoAdsAndOthers/Prefabs/NOAdsMain.prefab");
    add<"NoticeController">(r, "CommonActivity/Prefabs/NoticeController.prefab");
    add<"MarathonChoiceController">(r, "Marathon/Prefabs/MarathonChoiceController.prefab");
    add<"MarathonExitConfirmController">(r, "Marathon/Prefabs/MarathonExitConfirmController.prefab");
    add<"TurnTableUIView">(r, "NoAdsAndOthers/Prefabs/TurntablePop.prefab");
    add<"AutoJumpPop">(r, "NoAdsAndOthers/Prefabs/FreedomJumpPop.prefab");
    add<"UnlockNewMapPop">(r, "Prefabs/PopupWindows/PopupUnlockNewMap.prefab");
    add<"BoostsWinMainController">(r, "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostsWinMainController.prefab");
    add<"BoostsWinExitConfirmController">(
        r, "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostWinExitConfirmController.prefab");
    add<"NotificationPop">(r, "HotUpdateRes/Activity/Notification/Prefabs/PopupEventNotification.prefab");
    add<"BoostsWinLimitedTimeProps">(r, "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/LimitedTimeProps.prefab");
}

}
