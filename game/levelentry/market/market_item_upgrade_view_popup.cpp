/*
 * Presents the next upgrade of one market item and carries out its purchase. Data shows the window
 * and lets Init fill in the stars, the figures and the price. The buy action then either pays at
 * once and hides the popup after the coin flight, or hands over to MarketNotEnoughCoin when the
 * price includes gems. A payment under way is held in isPaying_, which close() obeys.
 */
#include "game/levelentry/market/market_item_upgrade_view_popup.h"

#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_display.h"
#include "game/levelentry/market/market_not_enough_coin.h"
#include "game/sound/sound_manager.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using market_display::setAction;
using Figure = MarketItemUpgradeViewDecription;

namespace {

/// "2.4" as the player's language writes it.
std::string localFigure(std::string figure) {
    // Only the first point is replaced, and a figure without one passes through unchanged. Where
    // the local text is a comma, "2.4" becomes "2,4".
    const size_t point = figure.find('.');
    if (point != std::string::npos) figure.replace(point, 1, GameUtil::GetLocalText("UI_decimal_point"));
    return figure;
}

}

void MarketItemUpgradeViewPopup::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f("_priceNum", _priceNum)("_itemName", _itemName)("_stars", _stars)("_itemImage", _itemImage);
    f("_buttonBuy", _buttonBuy)("_buttonClose", _buttonClose)("_buttonCloseXXXXX", _buttonCloseXXXXX);
    f("_desParnet", _desParnet)("_coinObj", _coinObj)("plyPos", plyPos)("guidPos", guidPos);
}

void MarketItemUpgradeViewPopup::Data(MapMarketItemData* item) {
    Show();
    Init(item);
}

void MarketItemUpgradeViewPopup::Init(MapMarketItemData* item) {
    _data = item;
    _config = MapmarketController::GetConfigByData(*item);
    market_display::showIslandCoin(_coinObj);
    _itemName->setText(GameUtil::GetLocalText(_config->namekey));
    market_display::showPicture(_itemImage, *_config, _config->InsideScale, _config->InsideStation);
    // Levels count from 0, so an item at level 0 already has one filled star and one at level 1
    // has two.
    for (size_t i = 0; i < _stars.size(); ++i) _stars[i]->spriteName(int(i) <= item->CurrentLevel() ? star1 : star2);

    // The loop runs over a copy of the child list, so destroying rows cannot disturb it. Clearing
    // first also lets Init run again without doubling the figures.
    for (const ObjectRef& row : std::vector(_desParnet->children())) engine::destroy(row);
    addFigure(Figure::Kind::coin, MapmarketController::TryGetSellPrice(*item));
    addFigure(Figure::Kind::count, MapmarketController::TryGetCookCount(*item));
    addFigure(Figure::Kind::time, MapmarketController::TryGetCookTime(*item));

    // No price means there is no next level to sell; the close button then takes the place of the
    // buy button.
    const auto price = nextLevelPrice(*item);
    _buttonBuy->setActive(price.has_value());
    _buttonClose->setActive(!price);
    if (price) _priceNum->setText(engine::toText(price->cash));
    setAction(_buttonBuy, whenOpen([this] { buy(); }), "");
    setAction(_buttonClose, [this] { close(); });
    setAction(_buttonCloseXXXXX, [this] { close(); });
}

void MarketItemUpgradeViewPopup::addFigure(Figure::Kind kind, const std::vector<std::string>& byLevel) {
    // Besides leaving out the row, this keeps size() - 1 below from wrapping around on an empty
    // list.
    if (byLevel.empty()) return;
    // A level past the end of the list takes the last entry. With two entries and an item at level
    // 1, before reads entry 1 and after, asking for 2, reads entry 1 again.
    const auto at = [&](int level) { return localFigure(byLevel[std::min(size_t(level), byLevel.size() - 1)]); };
    const int level = _data->CurrentLevel();
    const auto row = GameUtil::InstantiateDump(Figure::path, _desParnet)->get<Figure>();
    if (level == MapMarketItemData::kHighestLevel)
        row->Init(0, kind, at(level));
    else
        row->Init(0, kind, at(level), at(level + 1));
}

void MarketItemUpgradeViewPopup::buy() {
    // The price is asked for again at the tap, so the choice between paying and offering gems
    // doesn't rest on what Init saw.
    const auto price = nextLevelPrice(*_data);
    if (!price) return;
    // Nothing in this class enables the button again, which keeps the popup to one purchase.
    _buttonBuy->get<engine::Button>()->setEnabled(false);
    if (price->diamonds > 0) return offerGems();
    isPaying_ = true;
    const engine::Seconds flight = buyNextLevel(*_data, plyPos->position(), recommend).value_or(0);
    engine::delay(flight, this, [this] { Hide(kHideDelay, /*isHideMask=*/true, /*isPlaySound=*/false); });
}

void MarketItemUpgradeViewPopup::offerGems() {
    SoundManager::ExecuteEvent("Common_Button");
    // If the popup can't be created, this one simply hides and callDownOnReuse keeps its value.
    if (const auto shortfall = PopupWindow::PopupWindowFactory::Create<MarketNotEnoughCoin>()) {
        shortfall->recommend = recommend;
        shortfall->Data(_data);
        callDownOnReuse = false;  // the market waits for that popup now
    }
    Hide();
}

/// While the coins fly the popup stays: back on the shelves, the item could be bought again at its old price.
void MarketItemUpgradeViewPopup::close() {
    if (!isPaying_) Hide();
}

PopupWindow::CurrencyState MarketItemUpgradeViewPopup::SetWindowCurrencyStates() {
    return market_display::currencyBar();
}

void MarketItemUpgradeViewPopup::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    // The decision is stored, so OnShowComplete gives back touch only if this popup took it, even
    // when a tutorial starts or ends during the opening.
    holdsTouch_ = !market_display::isGuiding();
    if (holdsTouch_) InputManager::SetTouchEnable(false);
}

void MarketItemUpgradeViewPopup::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    if (holdsTouch_) InputManager::SetTouchEnable(true);
}

}
