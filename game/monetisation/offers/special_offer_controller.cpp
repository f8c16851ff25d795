/*
 * Shows one offer of the table in a popup, sells it, and drives the icon that leads there. The
 * icon copies the open offer from `SpecialOfferMan`, and a click hands that copy to a new popup
 * through `initWith`. Buying runs through `StoreManager` with two callbacks, which own what they
 * need because the answer may come after the popup has closed. The icon looks its offer up again
 * on each `refresh`, so it vanishes when the manager no longer lists it or the player has paid.
 */
#include "game/monetisation/offers/special_offer_controller.h"

#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

// `_config` has to be set before the calls below, since `onProductUpdate` and the buy button read
// it. `_reward_list` is appended to, not cleared, so this expects a fresh popup.
void SpecialOfferController::initWith(const SpecialOfferData& data, bool ignoreCBIfBought) {
    _data = data;
    _config = data.config;
    ignoreIfBought = ignoreCBIfBought;
    showOffer(*_config);
    for (const RewardData& good : _config->rewards) {
        _reward_list.push_back({good.config, engine::toText(good.count)});
        // There is one gem label: with two gem rewards the later count replaces the earlier one.
        if (RewardType(good.config->type) == RewardType::DIAMOND)
            Extensions::setString(_label_count_1, _reward_list.back().count);
    }
    Extensions::setString(label_infinite_time, "1 " + GameUtil::GetLocalText("&key.UI_time_hour_desc2"));
    onProductUpdate();
    showTimeLeft(_data.leastTime);
    BindButton(buyBtn, whenOpen([this] { onBuy(); }));
}

void SpecialOfferController::onProductUpdate() {
    // While the store does not know the product, the prices stay as they are.
    if (const auto product = StoreManager::getInstance()->GetProductById(engine::toText(_config->shopItemId)))
        showPrices(engine::toText(product->price), "");
}

void SpecialOfferController::refresh() {
    if (SpecialOfferMan::getInstance()->isOpen(*_config))
        showTimeLeft(_data.leastTime);
    else
        Hide();
}

void SpecialOfferController::onBuy() { buy(this, _config); }

void SpecialOfferController::buy(const Ref<SpecialOfferController>& self,
                                 const std::shared_ptr<SpecialOfferConfig>& offer) {
    // Captures copies of `self` and `offer`, not references to the parameters. The goods are
    // counted and granted before the popup is touched, so the player gets them even if `self` is
    // gone.
    const auto paid = [=] {
        const auto store = StoreManager::getInstance();
        store->countOffer(StorePageType::package, *offer);
        store->grantOffer(*offer);
        if (self) self->Hide();
        store->ShowRewardPopup(offer->rewards, StorePageType::package, offer->iapid, true, touchOn);
    };
    const auto failed = [=](IapManager::IapResult) {
        // Trying again starts the whole purchase anew with the same offer and fresh callbacks.
        StoreManager::getInstance()->ShowPurchaseFailed([=] { buy(self, offer); });
    };
    StoreManager::getInstance()->BuyProductById(engine::toText(offer->shopItemId), paid, failed);
}

// Its icon

void SpecialOfferEntranceController::findOffer() {
    const SpecialOfferData* open = SpecialOfferMan::getInstance()->getOpenSpecialOfferById(int(_specialOfferId));
    // Stores a copy, and empties it when the offer is not open, so old data cannot keep the icon
    // visible.
    _specialOfferData = open ? std::optional(*open) : std::nullopt;
}

void SpecialOfferEntranceController::onAwake() {
    findOffer();
    if (_specialOfferData) lbDiscount->setText(SpecialOfferMan::discountText(*_specialOfferData->config));
}

void SpecialOfferEntranceController::refresh() {
    findOffer();
    const bool isShown = _specialOfferData && !AdControlMan::getInstance()->hasPurchased();
    rootNode->setActive(isShown);
    if (isShown) _label_time->setText(Util::getLetterTime(_specialOfferData->leastTime));
}

void SpecialOfferEntranceController::onClickSpecialOffer() {
    const auto window =
        _specialOfferData ? PopupWindow::PopupWindowFactory::Create<SpecialOfferController>(true) : nullptr;
    if (!window) return;
    window->Show();
    window->initWith(*_specialOfferData, false);
    SpecialOfferMan::getInstance()->setUIPopType("click");
}

bool SpecialOfferEntranceController::isOpen() {
    // Being static, this cannot see `_specialOfferId` and tests one fixed offer, whichever offer
    // an icon stands for.
    return SpecialOfferMan::getInstance()->getOpenSpecialOfferById(int(SpecialOfferId::SpecialOffer)) &&
           !AdControlMan::getInstance()->hasPurchased();
}

}
