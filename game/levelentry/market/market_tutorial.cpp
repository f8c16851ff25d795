/*
 * Leads the player through the market in four steps: tap an item, read its figures, buy the
 * upgrade, tap another item. Each step puts up its own guide, and the callback of its tap or delay
 * removes that guide and starts what follows. When an item or popup a step needs is not there,
 * control drops to SecondGuid, which marks UPGRADE_FOOD as finished, at once or after the last
 * tap.
 */
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_item_upgrade_view_popup.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/levelentry/market/market_ui_view_item.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/map/spotlight.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

using Guide = Ref<UserGuidPopup>;

constexpr const char* kNextLesson = "next lesson";
// Places in MarketUIView::items, counted from 0: the seventh view is bought and the sixth is
// pointed at afterwards.
constexpr size_t kItemToBuy = 6, kItemToLookAt = 5;

// The values run on from 13, so kReadFigures is 14, kBuy 15 and kTapNextItem 16. Inserting or
// moving an entry would shift the reported numbers.
enum Report { kTapItem = 13, kReadFigures, kBuy, kTapNextItem };  // as analytics number them

Guide createGuide() { return PopupWindow::PopupWindowFactory::Create<UserGuidPopup>(); }

Guide pointAtItem(const ObjectRef& view, const std::string& text, engine::Vec3 hand) {
    const Guide guide = createGuide();
    guide->Init(view, MASKSHAPE::circle, text, {});
    guide->SetFingerPos(hand);
    return guide;
}

}

/// The view at this place, while its item has not been upgraded.
ObjectRef MarketUIView::findPlainItem(size_t index) const {
    // The bounds check comes first, so a market with too few items yields null just like an
    // upgraded item.
    return index < items.size() && items[index]->Data()->CurrentLevel() == 0 ? items[index]->object() : nullptr;
}

void MarketUIView::MarketGuid() {
    const ObjectRef view = findPlainItem(kItemToBuy);
    if (!view) return SecondGuid();
    const Guide guide = pointAtItem(view, GameUtil::GetLocalText("New_Tutorial_text_18"), {68, 60, 0});
    reportGuideShown(kTapItem);
    const auto tapped = [this, view, guide] {
        // Runs the item's own tap action. It has to come before explainUpgrade, which searches for
        // the popup that this action opens.
        engine::click(view);
        reportGuideDone(kTapItem);
        InputManager::SetTouchEnable(false);
        hideGuide(guide, 0);
        explainUpgrade();
    };
    awaitTap(guide, view, tapped, 0.4);
}

void MarketUIView::explainUpgrade() {
    const auto popup = engine::findFirst<MarketItemUpgradeViewPopup>();
    if (!popup) return SecondGuid();
    const Guide guide = createGuide();
    reportGuideShown(kReadFigures);
    // Both delays start now: the guide appears after 0.5 seconds and goes at 2.5, leaving about
    // two seconds to read. The second belongs to the page, not the popup, so the tutorial can go
    // on if the popup has disappeared.
    engine::delay(0.5, popup, [guide, popup] {
        guide->Init(popup->guidPos, MASKSHAPE::circle, GameUtil::GetLocalText("New_Tutorial_text_17_1"), {-385, -242});
        guide->_switchGuideTipType(GuideTipType::CirclePng);
        guide->SetArrowVisible(true, true);
    });
    engine::delay(2.5, this, [this, guide, popup] {
        reportGuideDone(kReadFigures);
        hideGuide(guide, 0);
        if (popup)
            askToBuy(popup);
        else
            SecondGuid();
    });
}

void MarketUIView::askToBuy(const Ref<MarketItemUpgradeViewPopup>& popup) {
    const Guide guide = createGuide();
    guide->Init(popup->_buttonBuy, MASKSHAPE::circle, "", {});
    guide->SetArrowVisible(true, false, {0, -4});
    guide->SetFingerPos({235, 0, 0});
    reportGuideShown(kBuy);
    popup->get<engine::CanvasGroup>()->interactable = true;  // the guide has paused it
    const auto tapped = [this, guide, popup] {
        engine::click(popup->_buttonBuy);
        reportGuideDone(kBuy);
        InputManager::SetTouchEnable(false);
        hideGuide(guide, 0);
        // The reference tests false once the popup is destroyed, so asking repeatedly shows when
        // the purchase is over. The repetition is stopped before SecondGuid, so that the last
        // lesson starts only once.
        const auto lookForShelves = [this, popup] {
            if (popup) return;  // its coins still fly
            stopRepeating(kNextLesson);
            SecondGuid();
        };
        repeat(kNextLesson, lookForShelves, 1, 0.1);
    };
    awaitTap(guide, popup->_buttonBuy, tapped, 0.2);
}

void MarketUIView::SecondGuid() {
    const ObjectRef view = findPlainItem(kItemToLookAt);
    // With nothing left to point at, touch is given back here, since the earlier steps turned it
    // off.
    InputManager::SetTouchEnable(!view);
    if (!view) return GuiderMan::getInstance()->SetFinish(GuiderStep::UPGRADE_FOOD);
    const Guide guide = pointAtItem(view, "", {94, -51, 0});
    reportGuideShown(kTapNextItem);
    const auto tapped = [this, view, guide] {
        _canvas->interactable = true;  // an upgrade popup that closed below the guide did not resume the page
        engine::click(view);
        hideGuide(guide, 0);
        const auto guider = GuiderMan::getInstance();
        // The step may already be finished by the time of this tap; it is then neither reported
        // nor finished a second time.
        if (guider->isFinished(GuiderStep::UPGRADE_FOOD)) return;
        reportGuideDone(kTapNextItem);
        guider->SetFinish(GuiderStep::UPGRADE_FOOD);
    };
    awaitTap(guide, view, tapped, 1);
}

}
