/*
 * Builds the market page and decides what happens when it closes. The static open looks up the
 * market, creates the page and calls Data, which shows it and has Init sort the items, spread them
 * over three rows and make a view for each one still sold. Those views call back into the page for
 * effects and for the tip on locked items. Closing on the main page may lead to an offer of free
 * coins, which depends on the recommendation found in Init and on a flag in GameWorld.
 */
#include "game/levelentry/market/market_ui_view.h"

#include "engine/ui/layout.h"
#include "game/config/level_config.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/begin/font_moving_tips_controller.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_display.h"
#include "game/levelentry/market/market_ui_view_item.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/tasks/task_progress_controller.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/popups/frag_round_tip_controller.h"

namespace zr {

namespace {

/// The rows spread their items evenly; a negative spacing draws a short row together.
std::optional<float> rowSpacing(size_t itemsPerRow) {
    // Other row lengths give no value, and the rows then keep the spacing they already have.
    switch (itemsPerRow) {
        case 3: return -350;
        case 4: return -250;
        case 5: return -160;
        default: return std::nullopt;
    }
}

bool mayOfferFreeCoins() {
    // The flag is set at the end of a market visit and when MarketNotEnoughCoin is closed without
    // a trip to the store.
    return LevelHelper::isLevelPass(engine::toText(GlobalConfig::freeCoinsLevel)) &&
           GameWorld::getInstance()->marketUIClosePopCoin && GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold);
}

/// The player may have tapped a level since. Then the next arrival brings the offer.
void offerFreeCoins() {
    constexpr int kAfterMarket = 71;
    const auto top = PopupWindow::PopupWindowBase::getTopWindow();
    // The market page may still be on top while it hides, so it does not count as an obstacle.
    const bool isMapFree = InputManager::GetTouchEnable() && (!top || engine::as<MarketUIView>(top));
    if (!isMapFree) {
        GameWorld::getInstance()->backPopCoin = true;
        return;
    }
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupDiamond>();
    if (!popup) return;
    CurrencyUi::getInstance()->LeaveScreen(0.2f);
    popup->FreeSource = kAfterMarket;
    popup->showDiamondOrGold = ShowDiamondOrGold::Gold;
    popup->Show();
}

/// The earnings of the last level can be spent here, so the main page has nothing left to fly in.
void showEarningsAtOnce() {
    CoinMan::getInstance()->clearCoinForLastLevel();
    DiamondMan::getInstance()->clearDiamondForLastLevel();
    for (const CoinType type : {CoinType::CoinType1, CoinType::Diamond})
        GameDataManager::SetCoinNumber(GameDataManager::GetCoinNumberActual(type), type);
}

}

std::vector<const engine::TypeInfo*> MarketUIView::mutuallyExclusiveList() {
    // The page names its own type as well, so a second market is also exclusive with the first.
    return {&engine::typeInfo<LevelBeginController>(), &engine::typeInfo<FragRoundTipController>(),
            &engine::typeInfo<MarketUIView>()};
}

Ref<MarketUIView> MarketUIView::open(const std::string& mapId) {
    MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig(mapId);
    if (!market) return nullptr;
    const auto page = PopupWindow::PopupWindowFactory::Create<MarketUIView>("", engine::find("PopupUI0"));
    // A null result can therefore also mean that the page could not be created, not just that the
    // map has no market.
    if (!page) return nullptr;
    page->Data(market);
    // The callback captures nothing and looks up the currency bar and the level popup when the
    // page closes, because either may be absent by then.
    page->OnClose.add([] {
        const Ref<CurrencyUi> bar = *CurrencyUi::Instance;
        if (bar && !CurrencyUi::isMapFree()) bar->LeaveScreen(0.3f);  // a daily task may have opened it there
        if (const auto levelBegin = engine::findFirst<LevelBeginController>())
            levelBegin->InitTime2UpgradeCloseUpgrade();
    });
    return page;
}

void MarketUIView::fields(engine::Fields& f) {
    PopupWidnowWithBgParticle::fields(f);
    f("rowParent", rowParent)("row1", row1)("row2", row2)("row3", row3)("templete", templete);
    f("_buttonCloseXXXXX", _buttonCloseXXXXX)("_unlocktip", _unlocktip)("unlockOffset", unlockOffset);
}

// The shelves

void MarketUIView::Data(MapMarketConfig* market) {
    _data = market;
    Show();
    Init(market);
}

void MarketUIView::Init(MapMarketConfig* market) {
    // This stands before the null check, so on the main page even a page without a market can be
    // closed.
    if (PBase::isMainPage()) RegisterClose([this] { Hide(); });
    if (!market) return;
    // Sorting moves the items within the market itself, while addItem hands out their addresses,
    // so it must be done before the first view is made. Items of equal priority keep their order,
    // and those without a table row count as 0.
    std::ranges::stable_sort(market->items, {}, [](const MapMarketItemData& item) {
        return item.tableConfig ? item.tableConfig->showPriority : 0;
    });

    const std::array rows{row1, row2, row3};
    // Rounds up, so that i / perRow stays below 3. Ten items give (10 + 2) / 3 = 4, and the rows
    // take 4, 4 and 2. An empty market gives 0, but the loop that divides by it then never runs.
    const size_t perRow = (market->items.size() + rows.size() - 1) / rows.size();
    if (const auto spacing = rowSpacing(perRow))
        for (const auto& row : rows) row->spacing = *spacing;
    // The row follows from the index among all items, so one that is skipped or has its own place
    // still uses up a slot in its row.
    for (size_t i = 0; i < market->items.size(); ++i) addItem(market->items[i], rows[i / perRow]->object());

    // Comes after the views are made, because they subscribe to the recommendation change in their
    // Init and would otherwise miss it.
    market->CaculateReCommonendItem();
    isAnyRecommend = market->GetRecommendItem() != nullptr;
}

void MarketUIView::addItem(MapMarketItemData& item, const ObjectRef& row) {
    if (!item.tableConfig) return;  // a saved game may know an item that is no longer sold
    // An item with a position in the table hangs directly under rowParent at that spot; the others
    // are left to the layout of their row.
    const auto ownPlace = market_display::parsePlace(item.tableConfig->viewPosition);
    const ObjectRef copy = engine::instantiate(templete->object(), ownPlace ? rowParent : row);
    if (ownPlace) copy->setLocalPosition(*ownPlace);
    copy->setName(item.name);
    copy->setLocalScale(1);
    copy->setActive(true);
    const auto view = copy->get<MarketUIViewItem>();
    // Set before Data, which binds the tap and level handlers that use the page.
    view->UIView = this;
    view->Data(&item);
    items.push_back(view);
}

ObjectRef MarketUIView::playEffect(const std::string& path, const ObjectRef& parent, int above) {
    return GameUtil::playEffect(path, parent, std::string(_popWindowCanvas->sortingLayer()), _sortingOrder + above);
}

// The tip of a locked item

void MarketUIView::PlayUnlockTip(engine::Vec3 worldPosition, const MapMarketItemData& item) {
    // All locked items share one tip. The old animation has to end first, or its completion would
    // switch off the tip that is being shown now.
    KillUnlocjTip();
    const auto level = IslandMan::getInstance()->getLevelConfig(item.unlockLevelId);
    if (!level) return;
    const ObjectRef tip = _unlocktip->object();
    tip->setActive(true);
    // The last digit of the level id is the number within the group: id 123 with display id 12
    // reads "12-3".
    tip->getInChildren<engine::Text>()->setText(
        engine::replaceAll(GameUtil::GetLocalText("UI_upgrade_common_unlocklv_desc_text"), "{1}",
                           engine::concat(level->displayId, "-", item.unlockLevelId % 10)));
    tip->setPosition(worldPosition);
    // The offset is in the local units of the tip's parent, so it can be added only after the
    // world position is set.
    tip->setLocalPosition(tip->localPosition() + unlockOffset);
    _seq = riseAndStay(_unlocktip).owner(this).onComplete([tip] { tip->setActive(false); });
}

void MarketUIView::KillUnlocjTip() {
    _seq.kill();
    // A tween stopped halfway would otherwise leave the tip partly visible.
    _unlocktip->alpha = 0;
}

// Opening and closing

PopupWindow::CurrencyState MarketUIView::SetWindowCurrencyStates() {
    PopupWindow::CurrencyState bar = market_display::currencyBar();
    bar.isUIMove = true;
    return bar;
}

void MarketUIView::OnBeginShow() {
    PopupWidnowWithBgParticle::OnBeginShow();
    BrightmoorHelper::Track("upgrade", {"1", int(BMUtils::getInstance()->BMUpgradeEnterType())});
    // Remembers the height to which OnShowComplete eases the close button back.
    originPosY = _buttonCloseXXXXX->rect()->anchoredPosition().y;
    if (PBase::isKitchenPage()) showEarningsAtOnce();
}

void MarketUIView::OnShowComplete() {
    PopupWidnowWithBgParticle::OnShowComplete();
    engine::anchorYTo(_buttonCloseXXXXX, originPosY, 0.3).ease(engine::Ease::OutBack);
}

void MarketUIView::OnPause(const engine::TypeInfo& upperWindowType) {
    PopupWidnowWithBgParticle::OnPause(upperWindowType);
    // Follows the base call so that this value is the one that stays.
    if (&upperWindowType == &engine::typeInfo<UserGuidPopup>()) _canvas->interactable = true;  // it taps for the player
}

void MarketUIView::RegisterClose(Callback action) {
    GameUtil::AddVestaButtonClickEvent(_buttonCloseXXXXX, [action = std::move(action)](auto&) { action(); });
}

bool MarketUIView::CheckPopCoin() const { return isAnyRecommend && mayOfferFreeCoins(); }

void MarketUIView::OnBeginHide() {
    PopupWidnowWithBgParticle::OnBeginHide();
    // On other pages closing neither offers coins nor touches the flag.
    if (!PBase::isMainPage()) return;
    const auto finish = [wantsCoins = isAnyRecommend] {  // the page is gone when the task bubble is over
        // The flag is read before it is set below. If it was false, this visit brings no offer,
        // but it no longer stands in the way of the next.
        if (wantsCoins && mayOfferFreeCoins()) offerFreeCoins();
        GameWorld::getInstance()->marketUIClosePopCoin = true;
    };
    // When the task bubble shows, the rest waits for it under the parent object, which outlives
    // the page. Otherwise it runs at once.
    const auto tasks = engine::findFirst<TaskProgressController>();
    if (tasks && tasks->showAllTask())
        engine::delay(TaskProgressController::showDuration, object()->parent(), finish);
    else
        finish();
}

}
