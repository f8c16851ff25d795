/*
 * Quotes an upgrade in coins and gems, and offers either the purchase or a way to the store. Init
 * reads the price anew each time; Refresh repeats it when a reward has been given out or the
 * window comes back into use, so a visit to the store can turn the offer into a purchase. Once a
 * payment succeeds, isPaying_ blocks both refreshing and closing until the popup hides itself.
 */
#include "game/levelentry/market/market_not_enough_coin.h"

#include "game/levelentry/market.h"
#include "game/levelentry/market/market_display.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"

namespace zr {

using market_display::setAction;

namespace {
constexpr auto kAffordable = engine::Color::bytes(0x9F, 0x4C, 0x00), kTooDear = engine::Color::bytes(0xFF, 0x0C, 0x04);
}

void MarketNotEnoughCoin::onEnable() { subscribe({on<GiveOutRewardFinish>(this, &MarketNotEnoughCoin::Refresh)}); }

void MarketNotEnoughCoin::onDisable() { unsubscribe({on<GiveOutRewardFinish>(this, &MarketNotEnoughCoin::Refresh)}); }

void MarketNotEnoughCoin::Data(MapMarketItemData* item) {
    Show();
    Init(item);
}

void MarketNotEnoughCoin::Init(MapMarketItemData* item) {
    _data = item;
    // Without a next level a default price stands in, so the fields below can be read all the
    // same.
    const MarketPrice price = nextLevelPrice(*item).value_or(MarketPrice());
    _coin = price.coins;
    _diamond = price.diamonds;
    market_display::showIslandCoin(_coinObj);
    _coinCount->setText(engine::toText(_coin));
    _diaCount->setText(engine::toText(_diamond));
    for (const auto& count : {_coinCount, _diaCount}) count->setColor(price.affordable ? kAffordable : kTooDear);

    _levelupObj->setActive(price.affordable);
    _upgradeTipText->setActive(price.affordable);
    _canNotlevelupObj->setActive(!price.affordable);
    setAction(_levelupObj, whenOpen([this] { buy(); }), "");
    setAction(_canNotlevelupObj->find("btn"), whenOpen([this] { openStore(); }));
    setAction(_closeXXXXX, [this] { close(); });
}

void MarketNotEnoughCoin::Refresh() {
    // The reward event can arrive before the first Init, while _data is still null.
    if (_data && !isPaying_) Init(_data);  // during a purchase it would offer the level after this one
}

void MarketNotEnoughCoin::OnReuse(const engine::TypeInfo& upperWindowType) {
    PopupWindowBase::OnReuse(upperWindowType);
    Refresh();
}

void MarketNotEnoughCoin::buy() {
    const auto flight = buyNextLevel(*_data, _levelupObj->position(), recommend);
    if (!flight) {  // the balances fell since they were shown
        // Refresh sets a new action on the button whose action is running now, and the delay keeps
        // the two apart. isPaying_ must still be false here, or Refresh would do nothing.
        engine::delay(0, this, [this] { Refresh(); });
        return;
    }
    isPaying_ = true;
    _levelupObj->get<engine::Button>()->setEnabled(false);
    engine::delay(*flight, this, [this] { Hide(kHideDelay, /*isHideMask=*/true, /*isPlaySound=*/false); });
}

void MarketNotEnoughCoin::openStore() {
    enterStore = true;
    StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondNotEnough, StorePageType::diamond);
}

/// While the payment flies the popup stays: back on the shelves, the item could be bought again at its old price.
void MarketNotEnoughCoin::close() {
    if (isPaying_) return;
    // mayOfferFreeCoins requires this flag when the market closes. A player who went to the store
    // from here doesn't set it by closing this popup.
    if (!enterStore) GameWorld::getInstance()->marketUIClosePopCoin = true;
    Hide();
}

PopupWindow::CurrencyState MarketNotEnoughCoin::SetWindowCurrencyStates() { return market_display::currencyBar(); }

}
