/*
 * Opens the store and the popups around a purchase, and shows rewards as flights into the currency
 * bar, the HUD or the bag. When the player confirms, `ShowRewardPopup` passes its list to
 * `GiveOutRewards`, which prepares the bar, lets `startFlights` send off one reward after the
 * other and runs the callbacks after the last landing. Over the main screen `GiveOutReward` does
 * the flying; above a popup it is `GiveOutRewardOnlyAni`, which sends boosts into the bag kept in
 * `backpack_`. Delays alone hold these steps together, so a changed time in one place shifts what
 * follows.
 */
#include "game/foundation/input/input_manager.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/backpack_btn.h"
#include "game/monetisation/store/purchase_failed_pop.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/monetisation/store/store_main_popup_view.h"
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
    // `storeWindowSwitch` and `pausePopClick` fall to the default, so `OpenStore` sends no click
    // event for them. The texts are report values: editing one changes what the reports contain.
    switch (way) {
        case EnterStoreWay::mainSceneClick: return "主场景商城icon";
        case EnterStoreWay::levelBeginPopClick: return "购买道具钻石不足时";
        case EnterStoreWay::diamondClickAdd: return "主场景钻石旁边+号";
        case EnterStoreWay::diamondNotEnough: return "升级菜品金币和钻石不足时";
        case EnterStoreWay::diamondNotEnoughforPower: return "兑换体力钻石不足时";
        default: return "";
    }
}

constexpr double kBetweenFlights = 0.1;

/// Starts one flight after the other. Returns the seconds until all have landed.
double startFlights(const StoreManager::Rewards& rewards, void (*fly)(const RewardData&)) {
    // Two rewards start at 0 and 0.1 s; the loop leaves `start` at 0.2 and the result is 1.2, one
    // second being allowed for the last landing. An empty list still gives 1.
    double start = 0;
    for (const RewardData& reward : rewards) {
        // `[=]` copies the reward itself, so the caller's list may be gone when a later flight
        // starts.
        engine::delay(start, [=] { fly(reward); });
        start += kBetweenFlights;
    }
    return start + 1;
}

bool holds(const StoreManager::Rewards& rewards, RewardType type) {
    return std::ranges::any_of(rewards, [&](const RewardData& reward) { return reward.config->type == int(type); });
}

BoostType boostOf(const RewardData& reward) { return BoostType(Util::toId(reward.config->id)); }

}

// Null also comes back when the factory makes no popup, so callers have to test the result.
Ref<StoreMainPopupView> StoreManager::OpenStore(EnterStoreWay enterStoreWay, StorePageType pageType, BoostType guid) {
    if (engine::findFirst<StoreMainPopupView>()) {
        engine::logError("StoreMainPopupView is already opend");
        return nullptr;
    }
    const auto store = PopupWindowFactory::Create<StoreMainPopupView>();
    if (!store) return nullptr;
    store->Show();
    // Both fields are set before `PageType` switches the page, so the switch already finds them.
    store->boostGuid = guid;
    store->enterWay = enterStoreWay;
    store->PageType(pageType);
    BrightmoorHelper::Track("shop", {int(pageType), int(enterStoreWay)});
    if (const std::string way = trackedName(enterStoreWay); !way.empty()) DunlinTrackHelper::SendShopClickEvent(way);
    return store;
}

void StoreManager::ShowPurchaseFailed(Callback retryAction) {
    if (const auto popup = PopupWindowFactory::Create<PurchaseFailedPop>()) popup->Init(std::move(retryAction));
}

void StoreManager::ShowRewardPopup(const Rewards& rewardDatas, StorePageType pagetype, const std::string& iapKey,
                                   bool ismove2MainUI, Callback call, bool isquit, const std::string& tattleStr,
                                   const std::string& DesStr, const std::string& popSound) {
    const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>();
    // Touch goes off only on confirming, so this early return leaves it as it was; `call` does not
    // run then.
    if (!popup) return;
    // Runs long after this method has returned, hence the copies of the list, the key and `call`.
    // Touch goes off first, so that no tap gets in while the popup hides and the rewards fly.
    const auto confirmed = [=] {
        InputManager::SetTouchEnable(false);
        popup->Hide();
        getInstance()->GiveOutRewards(rewardDatas, pagetype, iapKey, call, ismove2MainUI);
    };
    popup->Init(rewardDatas, confirmed, /*delayHideTime=*/0, isquit, tattleStr, DesStr, /*startWithParticle=*/false,
                popSound);
}

// Flights

void StoreManager::GiveOutRewards(const Rewards& rewardDatas, StorePageType, const std::string&, Callback call,
                                  bool ismove2MainUI) {
    // An empty `std::function` throws when called, hence the test. `call` comes before the event,
    // so listeners find its work done.
    const auto finish = [call = std::move(call)] {
        if (call) call();
        dispatch<GiveOutRewardFinish>();
    };
    const auto bar = CurrencyUi::getInstance();
    if (ismove2MainUI) {
        bar->ResetPosX();
        CommonUI::EnterScreen(0.1f);
        // The outer delay gives the HUD time to come in, and `startFlights` must run inside it, as
        // its times count from its own call. With two rewards the flights start at 0.3 and 0.4 s,
        // and `finish` runs at 1.5 s.
        engine::delay(0.3, [=] { engine::delay(startFlights(rewardDatas, GiveOutReward), finish); });
        return;
    }
    // Only unlimited energy needs the energy display here: plain `ENERGY` does not fly above a
    // popup. For it the bar shrinks to 0.8 and shifts, which `restoreBar` undoes after the
    // landing.
    const bool withEnergy = holds(rewardDatas, RewardType::UNLIMITED_ENERGY);
    if (withEnergy) bar->SmallUI(0.8f, -110);
    bar->SetActiveCurrency({.isDiamondActive = true, .isPowerActive = withEnergy, .isCanClick = false});
    const auto restoreBar = [bar, withEnergy] {
        if (!bar || !withEnergy) return;
        bar->SmallUI(1, 0);
        bar->SetActiveCurrency({.isDiamondActive = true});
    };
    flyAbovePopup(rewardDatas, restoreBar, finish);
}

// Shows all three currencies whatever the list holds, and dispatches no `GiveOutRewardFinish`:
// `call` alone tells the caller that the flights are over.
void StoreManager::GiveOutRewards(const Rewards& rewardDatas, Callback call) {
    CurrencyUi::getInstance()->SetActiveCurrency(
        {.isCoinActive = true, .isDiamondActive = true, .isPowerActive = true, .isCanClick = false});
    flyAbovePopup(rewardDatas, {}, std::move(call));
}

/// The bag comes for boosts and leaves when all has `landed`; `done` follows when it is gone.
void StoreManager::flyAbovePopup(const Rewards& rewards, Callback landed, Callback done) {
    // Null without boosts in the list, and also when `GetBackpack` has none to give, so each use
    // below tests it.
    const Ref<BackpackBtn> bag = holds(rewards, RewardType::BOOST) ? GetBackpack() : nullptr;
    if (bag) {
        bag->raiseAbovePopups();
        bag->MoveIn();
    }
    // The flights are scheduled while this argument is worked out, after the bag has been told to
    // move in. For one boost `landed` runs at 1.1 s and `done` at 1.3 s.
    engine::delay(startFlights(rewards, GiveOutRewardOnlyAni), [=] {
        if (landed) landed();
        if (bag) {
            // The highest order is read only now, as popups may have opened or closed during the
            // flights.
            bag->Setlayer(PopupWindow::PopupWindowBase::sortingName, *PopupWindow::PopupWindowBase::curMaxSortingOrder);
            bag->MoveOut();
        }
        if (done) engine::delay(0.2, done);
    });
}

// Picks the display by type; a type without a case shows nothing. `UNLIMITED_BOOST` passes no
// count on, and a boost needs the HUD, without which it is skipped.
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
                hud->AddBoostCount(boostOf(data), data.count, /*startPos=*/{}, /*callback=*/{}, /*onlyAni=*/true);
            break;
        default: break;
    }
}

/// Without the HUD: boosts go into the bag, and energy does not fly.
void StoreManager::GiveOutRewardOnlyAni(const RewardData& data) {
    const auto type = RewardType(data.config->type);
    if (type == RewardType::ENERGY) return;
    if (type != RewardType::BOOST) return GiveOutReward(data);
    const auto boost = BoostsMan::getInstance()->getBoostConfig(boostOf(data));
    if (!boost) return;
    // Raises the shown count at once, not at the landing: a shown 3 and a reward of 2 give 5 while
    // the icon still flies.
    boost->SetUICount(boost->GetUICount() + data.count);
    getInstance()->playBoost(boost->id, {});
}

// The result is 1.8 even when bag or boost is missing and nothing flies, so a caller can wait for
// it in either case.
float StoreManager::playBoost(BoostType type, engine::Vec3 startPos) {
    constexpr float kSeconds = 1.8f;
    const auto bag = GetBackpack();
    const auto boost = BoostsMan::getInstance()->getBoostConfig(type);
    if (!bag || !boost) return kSeconds;
    const ObjectRef icon = engine::create("BoostIcon");  // out of sight: its copies fly
    icon->setPosition({500, 500, 500});
    icon->setLocalScale(0.5f);
    icon->add<engine::SpriteRenderer>()->setSortingLayer("PopupUI3");
    GameUtil::SetDynImage(icon, boost->imagepath, boost->image);
    // The hidden icon is the model for the copies, so it has to last until the callback destroys
    // it.
    CurrencyUi::getInstance()->HeartMoveBezierAni(
        startPos, bag->restingPlace(), 3, icon, [icon](int) { engine::destroy(icon); },
        engine::concat("BoostMoveAnimation", engine::enumNames<BoostType>().nameOf(int(type))), 1, 1, 0.6f,
        "Particles/Partical_Prefab/Common/tail02", "", "Common_PropFly");
    return kSeconds;
}

// Makes the bag at first use and keeps it. In `LaunchScene` none is made, and a failed load leaves
// `backpack_` null, so the next call tries again.
Ref<BackpackBtn> StoreManager::GetBackpack() {
    engine::logError("LaunchScene", engine::activeScene());
    if (backpack_ || engine::activeScene() == "LaunchScene") return backpack_;
    // It belongs to the page: a page switch ends the calls that would take it away again.
    if (const ObjectRef bag = GameUtil::InstantiateDump("Prefabs/PopupWindows/Store/backpack"))
        backpack_ = bag->get<BackpackBtn>();
    return backpack_;
}

}
