#include "game/ui/popup_window_factory.h"

#include "game/foundation/game_util.h"
#include "game/foundation/singletons.h"

namespace PopupWindow {

namespace {

constexpr PopupWindowFactory::Row kTemplates[] = {
    {"WatchAds", "UI/game_common/PopUpWatchAd.prefab"},
    {"CheatSystem", "Prefabs/CheatSystem.prefab"},
    {"CheatAchievementSystem", "Prefabs/CheatAchievementSystem.prefab"},
    {"DailyBonusController", "Prefabs/PopupWindows/DailyBonus/PopupDailyBonus.prefab"},
    {"PopupPower", "Prefabs/PopupWindows/PopupPower.prefab"},
    {"PopupGetPower", "Prefabs/PopupWindows/PopupGetPower.prefab"},
    {"PopupDiamond", "Prefabs/PopupWindows/PopupDiamond.prefab"},
    {"PopAchievement", "Prefabs/PopupWindows/Achievement/PopupAchievement.prefab"},
    {"AchievementNotice", "Prefabs/PopupWindows/Achievement/AchievementNotice.prefab"},
    {"UserGuidPopup", "Prefabs/PopupWindows/UserGuid/GuidPopup.prefab"},
    {"MarketUIView", "Prefabs/PopupWindows/MapMarket/MarketUIView.prefab"},
    {"MarketNotEnoughCoin", "Prefabs/PopupWindows/MapMarket/NotEnoughCoin.prefab"},
    {"MarketItemUpgradeViewPopup", "Prefabs/PopupWindows/MapMarket/MarketItemUpgradeView.prefab"},
    {"PopupDropMode", "Prefabs/PopupWindows/PopupDropMode.prefab"},
    {"PopupPause", "Prefabs/PopupWindows/PopupPause.prefab"},
    {"PopupLostPower", "Prefabs/PopupWindows/PopupLostPower.prefab"},
    {"PopupLostPowerActivity", "Prefabs/PopupWindows/PopupLostPowerActivity.prefab"},
    {"BoostStoreTipController", "Prefabs/PopupWindows/PopupPropsDes.prefab"},
    {"PopupBackpack", "Prefabs/PopupWindows/PopupBackpack.prefab"},
    {"BattlePassMainController", "Prefabs/PopupWindows/BattlePass.prefab"},
    {"PopupLevelLost", "Prefabs/PopupWindows/PopupLevelLost.prefab"},
    {"PopupLevelTaskLost", "Prefabs/PopupWindows/PopupLevelTaskLost.prefab"},
    {"PopupLevelTaskLostAds", "Prefabs/PopupWindows/PopupLevelTaskLost_ads.prefab"},
    {"LevelBeginController", "Prefabs/LevelBegin.prefab"},
    {"ThreeStarLevelTipUIView", "Prefabs/ThreeStar_Tip.prefab"},
    {"PopupBillWin", "Prefabs/PopupWindows/PopupBillWin.prefab"},
    {"PopupBillWinActivity", "Prefabs/PopupWindows/PopupBillWinActivity.prefab"},
    {"PopupAutoLevelInput", "Prefabs/PopupWindows/PopupAutoLevelInput.prefab"},
    {"CongratulationGet", "Prefabs/PopupWindows/CongratulationGet.prefab"},
    {"StoreMainPopupView", "Prefabs/PopupWindows/Store/StoreMain.prefab"},
    {"BuyBoostTip", "Prefabs/PopupWindows/Store/BuyBoostTip.prefab"},
    {"PopupGotoLevelInput", "Prefabs/PopupWindows/PopupGotoLevelInput.prefab"},
    {"BattlePassBenefitController", "Prefabs/PopupWindows/BattlePassBenefit.prefab"},
    {"FragRoundTipController", "Prefabs/FragRoundTip.prefab"},
    {"PopupUUID", "Prefabs/PopupWindows/PopupUUID.prefab"},
    {"NewTaskController", "Prefabs/PopupWindows/DailyMission/DailyTask.prefab"},
    {"PiggyBankMainUIController", "Prefabs/PopupWindows/PiggyBankMainUI.prefab"},
    {"PiggyBankInfoController", "Prefabs/PopupWindows/PiggyBankInfo.prefab"},
    {"StoreCongratulationGet", "Prefabs/PopupWindows/Store/StoreCongratulationGet.prefab"},
    {"ExtraJobTip", "Prefabs/MainScene/ExtraJobTip.prefab"},
    {"NewOfferController", "Prefabs/PopupWindows/PopupNewOffer.prefab"},
    {"PiggyBankRewardController", "Prefabs/PopupWindows/PiggyBankReward.prefab"},
    {"RewardVideoController", "Prefabs/PopupWindows/PopupRewardVideo.prefab"},
    {"FiveStarRateScript", "Prefabs/PopupWindows/FiveStar.prefab"},
    {"BoosterHelpWindow", "Prefabs/PopupWindows/BoosterHelp/BoosterHelp.prefab"},
    {"MarketUnlockPop", "Prefabs/PopupWindows/MapMarket/MarketlUnlock.prefab"},
    {"PurchaseFailedPop", "Prefabs/PopupWindows/Store/PaymentFailed.prefab"},
    {"PopupAssess", "Prefabs/PopupWindows/PopupAssess.prefab"},
    {"PopupAssessHappy", "Prefabs/PopupWindows/PopupAssessHappy.prefab"},
    {"MarathonNoticeController", "Marathon/Prefabs/Marathon.prefab"},
    {"BeginnerActivityNoticeController", "CommonCollection/Prefabs/FoodRushPreview.prefab"},
    {"CommonCollectionMainController", "CommonCollection/Prefabs/FoodRush02.prefab"},
    {"CommonCollectionExitConfirmController", "CommonCollection/Prefabs/FoodRushLost.prefab"},
    {"PopupFacebookLoad", "Prefabs/PopupWindows/FaceBook/PopupFacebookLoad.prefab"},
    {"NoAdsMainUIController", "NoAdsAndOthers/Prefabs/NOAdsMain.prefab"},
    {"PopupFacebookConnect", "Prefabs/PopupWindows/FaceBook/PopupFacebookConnect.prefab"},
    {"PopupFacebookNotice01", "Prefabs/PopupWindows/FaceBook/PopupFacebookNotice01.prefab"},
    {"PopupFacebookNotice02", "Prefabs/PopupWindows/FaceBook/PopupFacebookNotice02.prefab"},
    {"NoticeController", "CommonActivity/Prefabs/NoticeController.prefab"},
    {"MarathonChoiceController", "Marathon/Prefabs/MarathonChoiceController.prefab"},
    {"MarathonExitConfirmController", "Marathon/Prefabs/MarathonExitConfirmController.prefab"},
    {"PopupChooseLanguage", "Prefabs/PopupWindows/PopupChooseLanguage.prefab"},
    {"PopupGameSetting", "Prefabs/PopupWindows/PopupGameSetting.prefab"},
    {"TurnTableUIView", "NoAdsAndOthers/Prefabs/TurntablePop.prefab"},
    {"PopupFacebookYesOrNo", "Prefabs/PopupWindows/FaceBook/PopupFacebookYesOrNo.prefab"},
    {"AutoJumpPop", "NoAdsAndOthers/Prefabs/FreedomJumpPop.prefab"},
    {"PopupUpdateTips", "Prefabs/PopupWindows/PopupUpdateTips.prefab"},
    {"PopupWelcomeBack", "Prefabs/CommonUI/Welcomeback.prefab"},
    {"UnlockNewMapPop", "Prefabs/PopupWindows/PopupUnlockNewMap.prefab"},
    {"BoostsWinMainController", "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostsWinMainController.prefab"},
    {"BoostsWinExitConfirmController",
     "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostWinExitConfirmController.prefab"},
    {"NotificationPop", "HotUpdateRes/Activity/Notification/Prefabs/PopupEventNotification.prefab"},
    {"BlockAccount", "Prefabs/BlockAccount.prefab"},
    {"BoostsWinLimitedTimeProps", "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/LimitedTimeProps.prefab"},
    {"PopupCommonYesOrNo", "Prefabs/PopupWindows/Common/PopupCommonYesOrNo.prefab"},
};

/// As templates and other code write it, without a namespace.
std::string shortName(const engine::TypeInfo& type) {
    const auto* known = engine::registry().find(*type.type);
    return known ? known->name : zr::detail::simpleName(type.cppName);
}

std::string pathOf(std::string_view popup) {
    const auto* row = std::ranges::find(kTemplates, popup, &PopupWindowFactory::Row::popup);
    return row == std::end(kTemplates) ? "" : std::string(row->path);
}

}

std::span<const PopupWindowFactory::Row> PopupWindowFactory::Register() { return kTemplates; }

bool PopupWindowFactory::isAnyShown(const TypeList& classes) {
    bool found = false;
    engine::world().eachComponent(false, [&](engine::Component& component) {
        found = std::ranges::any_of(classes, [&](const auto* type) { return type->cast(&component); });
        return !found;
    });
    return found;
}

engine::Ref<engine::Component> PopupWindowFactory::Create(const engine::TypeInfo& type, const std::string& path,
                                                          const ObjectRef& parent) {
    zr::InputTool::isOnUI(true);
    const std::string name = shortName(type);
    const std::string from = path.empty() ? pathOf(name) : path;
    if (from.empty()) return nullptr;
    const ObjectRef popup = zr::GameUtil::InstantiateDump(from, parent ? parent : engine::find("PopupUI"));
    if (!popup) return nullptr;
    popup->setLocalPosition({});
    popup->setLocalScale(0);
    if (popup->rect()) popup->rect()->setSizeDelta({});
    popup->setActive(false);
    if (const auto base = popup->get<PopupWindowBase>()) base->_name = name;
    for (engine::Component* component : popup->components())
        if (type.cast(component)) return component;
    return nullptr;
}

}
