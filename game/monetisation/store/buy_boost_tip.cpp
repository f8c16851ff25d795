/*
 * Offers one bundle of a boost in a popup and sells it through `buyBoostBundle`. `Init` shows the
 * window, binds the two buttons and fills in the texts from the boost's config. A player with too
 * few gems is sent to the store's gem page and the popup stays open behind it, so the purchase can
 * be tried again.
 */
#include "game/monetisation/store/buy_boost_tip.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/boost_purchase.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/ui/hud/currency_ui.h"

namespace zr {

void BuyBoostTip::Init(BoostType type) { Init(BoostsMan::getInstance()->getBoostConfig(type)); }

void BuyBoostTip::Init(const std::shared_ptr<BoostConfig>& boost) {
    Show("", true, "common_popup");
    // The buy callback holds its own shared pointer to the config, so the config lives as long as
    // the button may need it.
    const Callback close = whenOpen([this] { leave(); }), buy = whenOpen([this, boost] { onBuy(*boost); });
    GameUtil::AddVestaButtonClickEvent(_close, [close](auto&) { close(); });
    GameUtil::AddVestaButtonClickEvent(
        _BuyBtn, [buy](auto&) { buy(); }, true, "");

    GameUtil::SetDynImage(_item, boost->imagepath, boost->image);
    _buyCount->setText(engine::concat("X", boost->buyCount));
    _itemDes->setText(Extensions::GetLocalizationStr(boost->desc));
    _title->setText(Extensions::GetLocalizationStr(boost->name));
    _costDiamond->setText(engine::toText(boost->costDiamond));
}

void BuyBoostTip::onBuy(const BoostConfig& boost) {
    if (!canAffordBundle(boost)) {
        StoreManager::getInstance()->OpenStore(EnterStoreWay::levelBeginPopClick, StorePageType::diamond);
        return;
    }
    BuyBoost(boost.id);
    SoundManager::ExecuteEvent("Common_GetItem");
    leave();
}

void BuyBoostTip::BuyBoost(BoostType type) {
    const auto boosts = BoostsMan::getInstance();
    const auto boost = boosts->getBoostConfig(type);
    // Takes the displayed count from the real one after the purchase, instead of adding the bundle
    // to what was shown before.
    if (buyBoostBundle(*boost)) boost->SetUICount(boosts->getBoostCount(type));
}

void BuyBoostTip::leave() {
    // The currency display was brought in for this popup, so each way out goes through here to
    // send it off again.
    CurrencyUi::getInstance()->LeaveScreen(0.2f);
    Hide();
}

}
