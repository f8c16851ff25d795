/*
 * Enters the classes of the market and of the level-begin popup in the engine's registry, each
 * with its base class. Popups go through `addPopup`, which also takes the path of their prefab,
 * while the other classes are added by type alone.
 */
#include "game/game.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/levelentry/begin/boost_num_controller.h"
#include "game/levelentry/begin/booster_help_window.h"
#include "game/levelentry/begin/font_moving_tips_controller.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/begin/level_begin_stars_controller.h"
#include "game/levelentry/begin/level_begin_target_controller.h"
#include "game/levelentry/market/market_item_upgrade_view_popup.h"
#include "game/levelentry/market/market_not_enough_coin.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/levelentry/market/market_ui_view_coin_ad_item.h"
#include "game/levelentry/market/market_ui_view_item.h"
#include "game/levelentry/market_icon.h"
#include "game/levelentry/market_unlock_pop.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerLevelEntry(engine::Registry& r) {
    r.add<MapMarketItemView, engine::Component>();
    addPopup<MarketUnlockPop>(r, "Prefabs/PopupWindows/MapMarket/MarketlUnlock.prefab");
    // The page has the popup base with background particles and therefore names it; the market
    // popups around it leave the base out.
    addPopup<MarketUIView, PopupWindow::PopupWidnowWithBgParticle>(
        r, "Prefabs/PopupWindows/MapMarket/MarketUIView.prefab");
    addPopup<MarketItemUpgradeViewPopup>(r, "Prefabs/PopupWindows/MapMarket/MarketItemUpgradeView.prefab");
    addPopup<MarketNotEnoughCoin>(r, "Prefabs/PopupWindows/MapMarket/NotEnoughCoin.prefab");
    r.add<MarketUIViewItem, engine::Component>();
    r.add<MarketUIViewCoinAdItem, engine::Component>();
    r.add<MarketItemUpgradeViewDecription, engine::Component>();

    // The level-begin popup
    r.add<BaseLevelBeginController, PopupWindow::PopupWidnowWithBgParticle>();
    // Names `BaseLevelBeginController` as its base, which is entered just above; the shared base
    // itself has no prefab.
    addPopup<LevelBeginController, BaseLevelBeginController>(r, "Prefabs/LevelBegin.prefab");
    addPopup<BoosterHelpWindow>(r, "Prefabs/PopupWindows/BoosterHelp/BoosterHelp.prefab");
    r.add<BoostController, engine::Component>();
    r.add<BoostNumController, engine::Component>();
    r.add<FontMovingTipsController, engine::Component>();
    // For this class and the next, the base given here is the one that the class derives from and
    // names in `FIELDS_OF`, so a change of base has to be made in all three places.
    r.add<LevelBeginStarsController, engine::Component>();
    r.add<LevelBeginTargetController, engine::Component>();
}

}
