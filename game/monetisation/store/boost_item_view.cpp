/*
 * Shows one boost of the store as locked, as the tutorial's gift, or with a price. `Data` stores
 * the product and `ReFresh` rebuilds the card from it, choosing one of the three states. A
 * purchase and the gift both end in `playBoost`, which brings in the bag, lets the bundle fly and
 * sends the bag away. Touch is off during these animations, so the callback given to `playBoost`
 * must lead to its return.
 */
#include "game/monetisation/store/boost_item_view.h"

#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/once.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/store/backpack_btn.h"
#include "game/monetisation/store/boost_purchase.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/retention/backpack/boost_store_tip_controller.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {
constexpr int kGiftCount = 3;
constexpr const char* kGiftGivenKey = "boostGiveSUPER_COOK";
}

void describeBoost(BoostType type) {
    const auto boost = BoostsMan::getInstance()->getBoostConfig(type);
    const auto tip = boost ? PopupWindowFactory::Create<BoostStoreTipController>() : nullptr;
    if (!tip) return;
    tip->Show();
    tip->ItemShow(*boost);
}

void BoostItemView::Data(const StoreManager::Product& product) {
    // The new product is stored in any case, but the card is rebuilt only when it differs from the
    // old one.
    if (std::exchange(data_, product) != product) ReFresh();
}

void BoostItemView::ReFresh() {
    // Handlers and buttons are reset first because each state binds and shows just its own.
    // Without this, a card that changes from a price to a gift would keep its buy button.
    for (const ObjectRef& button : {info, buyBtn, FreeBtn}) GameUtil::ClearClick(button);
    FreeBtn->setActive(false);
    buyBtn->setActive(false);
    // Has to be set before the branches below, which read the config through this member.
    boostconfig_ = BoostsMan::getInstance()->getBoostConfig(data_->boostType);
    title->setText(Extensions::GetLocalizationStr(data_->name));

    const bool isLocked = !BoostsMan::getInstance()->isUnlockBoost(data_->boostType);
    icon->spriteName(isLocked ? boostconfig_->imageLocked : data_->image);
    count->object()->setActive(!isLocked);
    unlockDes->object()->setActive(isLocked);
    if (isLocked)
        showLocked();
    else if (view && view->boostGuid == data_->boostType)
        showGift();
    else
        showPrice();
    GameUtil::AddVestaButtonClickEvent(info, [this](auto&) { describeBoost(data_->boostType); });
}

void BoostItemView::showLocked() {
    const int levelId = Util::toId(boostconfig_->unlockLevel);
    const auto level = IslandMan::getInstance()->getLevelConfig(levelId);
    std::string text = level ? Extensions::GetLocalizationStr("UI_upgrade_unlock_desc") : "";
    // The level's place within its island is the last digit of its id: id 123 with a display id of
    // 12 fills in "12-3". When the level or the "%s" is missing, nothing is replaced.
    if (const size_t place = text.find("%s"); place != std::string::npos)
        text.replace(place, 2, engine::concat(level->displayId, "-", levelId % 10));
    unlockDes->setText(text);
}

// Selling

void BoostItemView::showPrice() {
    count->setText(engine::concat("X", data_->amount));
    priceNum->setText(GameUtil::floatToString(data_->price));
    buyBtn->setActive(true);
    GameUtil::AddVestaButtonClickEvent(buyBtn, [this](auto&) { buy(); });
}

void BoostItemView::buy() {
    // A player short of gems is sent to the gem page. A card without a store has no page to turn
    // to, so it goes on and lets `buyBoostBundle` deal with the shortage.
    if (!canAffordBundle(*boostconfig_) && view) {
        view->sendDiamond = true;
        view->PageType(StorePageType::diamond);
        return;
    }
    if (!buyBoostBundle(*boostconfig_)) return;
    // Switched off after the purchase has succeeded, so the early returns above leave touch on;
    // `touchOn` restores it when the bag is done.
    InputManager::SetTouchEnable(false);
    SoundManager::ExecuteEvent("Common_GetItem");
    playBoost(touchOn);
}

void BoostItemView::playBoost(Callback callback) {
    // The displayed count rises before the flight begins: 4 with a bundle of 3 shows 7.
    boostconfig_->SetUICount(boostconfig_->GetUICount() + boostconfig_->buyCount);
    const auto store = StoreManager::getInstance();
    // `MoveIn` drops its callback while the bag moves, and the callback may be what restores
    // touch, so it cannot depend on the animation alone.
    const Once<> done(store.get(), std::move(callback));  // also when the bag is busy or ends early
    const auto bag = store->GetBackpack();
    if (!bag) return;
    bag->raiseAbovePopups();
    // The type and the icon's position are copied now, so the later steps do not need this card to
    // exist.
    bag->MoveIn([=, type = boostconfig_->id, from = icon->object()->position()] {
        engine::delay(StoreManager::getInstance()->playBoost(type, from), bag, [=] { bag->MoveOut(done); });
    });
}

// The tutorial's gift

void BoostItemView::showGift() {
    count->setText(engine::concat("X", kGiftCount));
    FreeBtn->setActive(true);
    InputManager::SetTouchEnable(false);
    // Touch stays off until the store has finished opening; `pointAtGift` then brings it back
    // after 0.3 seconds.
    view->onShowComplete = engine::Handler<>(this, &BoostItemView::pointAtGift);
}

void BoostItemView::pointAtGift() {
    GameUtil::DelayCall(0.3f, touchOn);
    const auto guide = PopupWindowFactory::Create<UserGuidPopup>();
    if (!guide) return;
    guide->Init(FreeBtn, MASKSHAPE::circle, Extensions::GetLocalizationStr("New_Tutorial_text_201"), {44, 10});
    guide->SetFingerPos({91, -46, 0});
    guide->SetCircleVisible(true);
    guide->unmask->clickThrough = false;
    // Binds an empty handler: the gift is handed over by the guide's `filterAction` below, not by
    // the button.
    GameUtil::AddVestaButtonClickEvent(FreeBtn, [](auto&) {});
    guide->filterAction = {[card = Ref(this), guide](const ObjectRef&, const engine::Any&) {
                               if (card) card->takeGift(guide);
                           },
                           object(), guide};
}

void BoostItemView::takeGift(const Ref<UserGuidPopup>& guide) {
    // The saved flag lets the boosts be granted once: a count of 2 becomes 5, and a second pass
    // leaves it at 5. The guide still closes and the flight still plays then, so the tutorial can
    // go on.
    if (PlayerPrefsEx::GetInt(kGiftGivenKey) == 0) {
        constexpr BoostType kGift = BoostType::SUPER_COOK;
        BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::clickCooker);
        storage().setBoostData(kGift, storage().GetBoostDataCount(kGift) + kGiftCount, true);
        PlayerPrefsEx::SetInt(kGiftGivenKey, 1);
    }
    BrightmoorHelper::Track("newGuide", {1, 38});
    guide->Hide();
    ReFresh();  // switches touch off: the tutorial goes on when the store has closed
    playBoost([store = view] {
        if (store) store->Hide();
    });
}

}
