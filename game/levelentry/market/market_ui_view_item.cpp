/*
 * Draws one item on a shelf and answers taps and level changes. Init ties the view to its item and
 * shows it unlocked, or tries to unlock it after a short wait. A tap opens the upgrade popup, or
 * the page's tip while the item is locked. A level change comes back through OnLevelChange, which
 * plays the effects and runs Init again to redraw the view.
 */
#include "game/levelentry/market/market_ui_view_item.h"

#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_display.h"
#include "game/levelentry/market/market_item_upgrade_view_popup.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/sound/sound_manager.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
const std::string kEffects = "Particles/Partical_Prefab/Up/";
}

void MarketUIViewItem::Data(MapMarketItemData* item) { Init(item); }

void MarketUIViewItem::Init(MapMarketItemData* item) {
    // Init runs again after each upgrade. Without removing the old handlers, every run would add
    // another pair, and one level change would be handled several times.
    if (_data) {
        _data->OnLevelChanged.remove({this, &MarketUIViewItem::OnLevelChange});
        _data->OnRecmoonedChanged.remove({this, &MarketUIViewItem::showRecommendation});
    }
    _data = item;
    _config = MapmarketController::GetConfigByData(*item);
    for (const ObjectRef& part : {_item, _finishedObj, _notFinishedObj}) part->setActive(false);
    // Taps are ignored from here until setAction is called, which covers the wait and the
    // animation of an unlocking item.
    GameUtil::ClearClick(object());
    market_display::showIslandCoin(_coinObj);

    _lock->setActive(!item->IsUnlock());
    if (item->IsUnlock())
        showUnlocked();
    else
        engine::delay(0.3, this, [this] { tryToUnlock(); });
    item->OnLevelChanged.add({this, &MarketUIViewItem::OnLevelChange});
    item->OnRecmoonedChanged.add({this, &MarketUIViewItem::showRecommendation});
}

void MarketUIViewItem::tryToUnlock() {
    // A locked item still gets a tap action, since onTapped answers it with the tip that names the
    // required level.
    if (!_data->Trynlock()) return market_display::setAction(object(), [this] { onTapped(); });
    // The lock is squashed to 0.85 and stretched to 1.2, so the item is revealed after 0.35
    // seconds.
    engine::Sequence()
        .append(engine::scaleYTo(_lock, 0.85f, 0.15))
        .append(engine::scaleYTo(_lock, 1.2f, 0.2))
        .call([this] {
            GameUtil::playEffect(kEffects + "up_getnew", object(), MarketUIView::sortingName,
                                 *MarketUIView::curMaxSortingOrder + 10);
            SoundManager::ExecuteEvent("Common_KichenBox");
            _lock->setActive(false);
            showUnlocked();
        })
        .owner(this);
}

void MarketUIViewItem::showUnlocked() {
    market_display::setAction(object(), [this] { onTapped(); });
    showRecommendation(_data->Recommend());
    market_display::showPicture(_item, *_config, _config->Scale, _config->Station);
    // No next price means the item is fully upgraded, and the finished mark replaces the price.
    const auto price = nextLevelPrice(*_data);
    _finishedObj->setActive(!price);
    _notFinishedObj->setActive(price.has_value());
    if (price) _priceNum->setText(engine::toText(price->cash));
}

void MarketUIViewItem::onTapped() {
    if (!_data->IsUnlock()) return UIView->PlayUnlockTip(object()->position(), *_data);
    BrightmoorHelper::Track("upgrade", {2, "", _data->id, "", int(_data->Recommend()), _data->mapID});
    UIView->KillUnlocjTip();
    const auto popup = PopupWindow::PopupWindowFactory::Create<MarketItemUpgradeViewPopup>();
    if (!popup) return;
    // Takes the mark as it was visible at the tap. It is set before Data opens the popup, which
    // passes it on with the purchase.
    popup->recommend = _recommend->activeSelf();
    popup->Data(_data);
}

void MarketUIViewItem::OnLevelChange(int) {
    // During a tutorial the touch lock is left alone, because the lessons switch it themselves.
    if (!market_display::isGuiding()) {
        InputManager::SetTouchEnable(false);
        // Owned by the scene: the market may be closed before touch is due again.
        engine::delay(0.3, UIView->object()->parent(), touchOn);
    }
    // The effect is switched off as soon as the page begins to hide, so it doesn't linger over the
    // closing animation.
    if (const ObjectRef party = UIView->playEffect(kEffects + "up_show", object(), 12))
        UIView->onBeginHide.connect(party, [party] { party->setActive(false); });
    // Redraws the view for the new level and subscribes it again, so it also hears the
    // recommendation that is recalculated below.
    Init(_data);
    engine::punchScale(_item->parent(), {0.25f, 0.25f, 0}, 0.6, 5).delay(0.25);  // when the popup has uncovered it
    SoundManager::ExecuteEvent("Common_KitchenUpgrade");
    UIView->Data()->CaculateReCommonendItem();
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::UPGRADE, 1);
}

}
