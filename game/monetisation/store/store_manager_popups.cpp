#include "game/foundation/input/input_manager.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/monetisation/store_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

/// As the behaviour tracker's reports name the way; empty for one that is not reported.
std::string trackedName(EnterStoreWay way) {
    switch (way) {
        case EnterStoreWay::mainSceneClick: return "主场景商城icon";
        case EnterStoreWay::levelBeginPopClick: return "购买道具钻石不足时";
        case EnterStoreWay::diamondClickAdd: return "主场景钻石旁边+号";
        case EnterStoreWay::diamondNotEnough: return "升级菜品金币和钻石不足时";
        case EnterStoreWay::diamondNotEnoughforPower: return "兑换体力钻石不足时";
        default: return "";
    }
}

}

Ref<StoreMainPopupView> StoreManager::OpenStore(EnterStoreWay enterStoreWay, StorePageType pageType, BoostType guid) {
    if (engine::findFirst<StoreMainPopupView>()) {
        engine::logError("StoreMainPopupView is already opend");
        return nullptr;
    }
    const auto store = PopupWindowFactory::Create<StoreMainPopupView>();
    if (!store) return nullptr;
    store->Show();
    store->boostGuid = guid;
    store->enterWay = enterStoreWay;
    store->PageType(pageType);
    BrightmoorHelper::Track("shop", {int(pageType), int(enterStoreWay)});
    if (const std::string way = trackedName(enterStoreWay); !way.empty()) DunlinTrackHelper::SendShopClickEvent(way);
    return store;
}

void StoreManager::ShowRewardPopup(const std::vector<RewardData>& rewardDatas, StorePageType pagetype,
                                   const std::string& iapKey, bool ismove2MainUI, Callback call, bool isquit,
                                   const std::string& tattleStr, const std::string& DesStr,
                                   const std::string& popSound) {
    const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>();
    if (!popup) return;
    const auto confirmed = [=] {
        InputManager::SetTouchEnable(false);
        popup->Hide(0.125f);
        getInstance()->GiveOutRewards(rewardDatas, pagetype, iapKey, call, ismove2MainUI);
    };
    popup->Init(rewardDatas, confirmed, 0, isquit, tattleStr, DesStr, false, popSound);
}

// TODO: without `ismove2MainUI`, leave the HUD where it is and fly into the store's own counters and backpack.
void StoreManager::GiveOutRewards(const std::vector<RewardData>& rewardDatas, StorePageType, const std::string&,
                                  Callback call, bool) {
    constexpr double kHudIsBack = 0.3, kBetween = 0.1, kFlight = 1;
    CurrencyUi::getInstance()->ResetPosX();
    CommonUI::EnterScreen(0.1f);
    double start = kHudIsBack;
    for (const RewardData& data : rewardDatas) {
        engine::delay(start, [data] { GiveOutReward(data); });
        start += kBetween;
    }
    engine::delay(start + kFlight, [call = std::move(call)] {
        if (call) call();
        dispatch(GiveOutRewardFinish);
    });
}

void StoreManager::GiveOutReward(const RewardData& data) {
    const auto bar = CurrencyUi::getInstance();
    switch (RewardType(data.config->type)) {
        case RewardType::DIAMOND: bar->AddDiamond(data.count); break;
        case RewardType::COIN: bar->AddCoin(data.count); break;
        case RewardType::ENERGY: bar->AddPower(data.count); break;
        case RewardType::UNLIMITED_ENERGY: bar->AddUnlimitedPower(data.count); break;
        case RewardType::UNLIMITED_BOOST: BoostsMan::getInstance()->AddRealUnlimitedBoost(); break;
        case RewardType::BOOST:
            if (const auto hud = *CommonUI::Instance)
                hud->AddBoostCount(BoostType(Util::toId(data.config->id)), data.count, {}, {}, true);
            break;
        default: break;
    }
}

}
