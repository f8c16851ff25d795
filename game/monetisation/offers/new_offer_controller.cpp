/*
 * Runs the popup that sells one open chain offer. `init` copies the entry and its config and fills
 * the display; a repeated `refresh` and the `PackageRefresh` event hide the popup when the entry
 * is sold or its time is over. A purchase goes through the static `buy`, whose answer marks the
 * saved entry, grants the goods and shows them. `isClose` is taken once, so `ISLAND_CHECK_NEXT` is
 * sent either from `OnHideComplete` or by the callback of `leaveAfterPurchase`.
 */
#include "game/monetisation/offers/new_offer_controller.h"

#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr const char* kRewardSound = "Common_PopupSpecial";
}

void NewOfferController::onEnable() { *Config::enableInterstitial = false; }
void NewOfferController::onDisable() { *Config::enableInterstitial = true; }

void NewOfferController::OnBeginShow() {
    OfferPopup::OnBeginShow();
    ParticleUtil::playEffectInSequence("Particles/Partical_Prefab/Main/store_dim_flash", particlePos, sortingName,
                                       _sortingOrder + 10);
    // `init` comes after `Show`, so this may run before there is an expert; `refresh` then returns
    // at once.
    repeat(
        "refresh", [this] { refresh(); }, 0, 1);
    subscribe({on<PackageRefresh>(this, &NewOfferController::closeIfSold)});
}

void NewOfferController::OnHideComplete() {
    OfferPopup::OnHideComplete();
    // The flag is still set when the popup closes without a purchase. Otherwise
    // `leaveAfterPurchase` has taken it, and the event waits for the goods.
    if (std::exchange(isClose, false)) dispatch<ISLAND_CHECK_NEXT>();
}

void NewOfferController::init(const std::shared_ptr<BaseOfferExpert>& chain, const BeginnerSaveConfig& entry,
                              const std::string& cb, bool ignoreIfBought) {
    expert = chain;
    data = entry;
    _cb = cb;
    ignoreCBIfBought = ignoreIfBought;
    const SpecialOfferConfig* offer = expert->getOfferConfig(data.offer);
    if (!offer) return;  // it has no time left then, and closes
    // `onProductUpdate` and `onBuy` read this copy, so it has to be filled before either of them
    // runs.
    config = *offer;
    showOffer(config);
    onProductUpdate();
    refresh();
    ani->setBool("aniBool", true);
    GameUtil::AddClickButtonEvent(
        buyBtn, [this](auto&...) { onBuy(); }, true, "Common_GetItem", [this](auto&...) { ani->setEnabled(false); });
}

/// Also when a payment of an earlier run has brought the pack, which moves the chain's entry.
bool NewOfferController::isSold() const {
    const BeginnerSaveConfig* entry = expert ? expert->findSaved(data) : nullptr;
    return expert && (!entry || entry->buy != 0);
}

void NewOfferController::closeIfSold() {
    if (isSold()) Hide();
}

void NewOfferController::refresh() {
    if (!expert) return;
    // A sold entry counts as having no time left, so it closes by the same path as an expired one.
    const int64_t left = isSold() ? 0 : expert->getOfferLeftTime(data);
    showTimeLeft(left);
    if (left > 0) return;
    // An entry that ran out unsold does not make `closeIfSold` react to this event, so `Hide` is
    // still needed below.
    dispatch<PackageRefresh>();
    Hide();
}

void NewOfferController::onBuy() {
    ani->setEnabled(true);
    if (_state == WindowState::ShowComplete) buy(this, expert, data, config);
}

void NewOfferController::buy(const Ref<NewOfferController>& self, const std::shared_ptr<BaseOfferExpert>& chain,
                             const BeginnerSaveConfig& entry, const SpecialOfferConfig& offer) {
    // Captures copies, so the answer does not rely on the popup's members.
    const auto answered = [=](bool isPaid) {
        if (!isPaid) return;
        // `entry` is a copy, so the mark has to go into the chain's saved entry, where `isSold`
        // looks for it.
        if (BeginnerSaveConfig* saved = chain->findSaved(entry)) saved->buy = GameUtil::GetTimeStampL();
        chain->setDataDirty();
        const auto store = StoreManager::getInstance();
        store->grantOffer(offer);
        NetworkManager::getInstance()->UploadUserDataInSilently();
        // `leaveAfterPurchase` runs right here, while the callback is being built, so the popup
        // begins to hide before the rewards are shown. Just the returned `moveOn` waits for them.
        const auto landed = [moveOn = self ? self->leaveAfterPurchase() : nullptr] {
            InputManager::SetTouchEnable(true);
            if (moveOn) moveOn();
        };
        store->ShowRewardPopup(offer.rewards, StorePageType::package, offer.iapid, /*ismove2MainUI=*/true, landed,
                               /*isquit=*/false, /*tattleStr=*/"", /*DesStr=*/"", kRewardSound);
    };
    StoreManager::getInstance()->Buy(StorePageType::package, offer, BMPurchaseEntry::packageWinowPop, answered,
                                     [=] { buy(self, chain, entry, offer); });
}

Callback NewOfferController::leaveAfterPurchase() {
    hasBought = true;
    Hide();
    // Null when the flag is already spent, as when the popup had closed before the answer came; a
    // second event would move the arrival chain on twice.
    if (!std::exchange(isClose, false)) return nullptr;
    return [] { dispatch<ISLAND_CHECK_NEXT>(); };
}

void NewOfferController::onBuySuccess() {
    // `hasBought` is set by this popup's own purchase, whose goods are granted in `buy`; without
    // this check they could be added again here.
    if (!expert || hasBought || expert->IsOfferOpen(data)) return;
    RewardsMan::getInstance()->AddRewardsData(config.rewards, "", ResourcesFromType::none);
    const Callback moveOn = leaveAfterPurchase();
    if (const auto popup = PopupWindow::PopupWindowFactory::Create<StoreCongratulationGet>())
        popup->showGoods(config.rewards, moveOn, kRewardSound);
}

}
