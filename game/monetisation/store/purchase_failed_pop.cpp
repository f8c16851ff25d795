#include "game/monetisation/store/purchase_failed_pop.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/native/ts_native.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {
/// Also the product that only removes the adverts, which the save does not count.
int countPurchases() {
    return int(StoreManager::getInstance()->storeSavedData.purchaseCount) + TSNative::Instance()->IsAdsRemoved();
}
}

void PurchaseFailedPop::Init(Callback retryCall) {
    GameUtil::AddClickEvent(_close, [this](auto&, auto&) { Hide(); });
    GameUtil::AddClickButtonEvent(_retry, [this, retryCall = std::move(retryCall)](auto&, auto&) { retry(retryCall); });
    purchases_ = countPurchases();
    subscribe({on<PackageRefresh>(this, &PurchaseFailedPop::closeIfDelivered)});
    Show();
}

void PurchaseFailedPop::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    closeIfDelivered();
}

void PurchaseFailedPop::closeIfDelivered() {
    if (countPurchases() != purchases_) Hide();
}

void PurchaseFailedPop::retry(const Callback& retryCall) {
    if (_state != WindowState::ShowComplete) return;
    _canvas->alpha = 0;
    _canvas->interactable = false;
    Hide(0);
    if (retryCall) GameUtil::DelayCall(0.15f, retryCall);
}

}
