/*
 * Supplies the display that offer popups share. `showOffer` splits the goods into gems, energy and
 * the rest, passes them to `ndContent` and writes the texts, while `showPrices` and `showTimeLeft`
 * can be called again as their values change. When hiding begins, state outside the popup changes
 * too: the first-popup flag is cleared and `CLOSE_GEMSTORE` is sent.
 */
#include "game/monetisation/offers/offer_popup.h"

#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/offers/new_offer_content_controller.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"

namespace zr {

void OfferPopup::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f("_label_time", _label_time)("_label_title", _label_title)("_label_desc", _label_desc);
    f("_label_discount", _label_discount)("_label_origin_price", _label_origin_price);
    f("_label_cur_price", _label_cur_price)("ndContent", ndContent)("ndRemoveAdTip", ndRemoveAdTip);
    f("ndLeftTime", ndLeftTime)("buyBtn", buyBtn);
}

void OfferPopup::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    Extensions::setVisible(ndRemoveAdTip, AdControlMan::getInstance()->needShowProductAdRemoveTip());
}

void OfferPopup::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    __nowPopup = false;
    SpecialOfferMan::getInstance()->firstOfferFirstPopup = false;
    dispatch<CLOSE_GEMSTORE>();
}

void OfferPopup::showOffer(const SpecialOfferConfig& offer) {
    // 100 gems, 3600 of energy and 2 of another good give `diamondCount` 100, `energyCount` 3600
    // and one entry in `rewardList`. The list is appended to and not cleared here, so this is
    // meant to run once per popup.
    for (const RewardData& good : offer.rewards) {
        const int id = Util::toId(good.config->id);
        if (id == reward_id::kGems)
            diamondCount = good.count;
        else if (id == reward_id::kUnlimitedEnergy)
            energyCount = good.count;
        else
            rewardList.emplace_back(id, good.count);
    }
    _label_title->setText(GameUtil::GetLocalText(offer.title));
    _label_desc->setText(GameUtil::GetLocalText(offer.desc));
    _label_discount->setText(SpecialOfferMan::discountText(offer));
    ndContent->init(diamondCount, energyCount, rewardList);
}

void OfferPopup::showPrices(const std::string& current, const std::string& original) {
    _label_cur_price->setText(current);
    _label_origin_price->setText(original);
    _label_origin_price->object()->setActive(!original.empty());  // with the line that strikes it out
}

void OfferPopup::showTimeLeft(int64_t seconds) {
    // The node is hidden at zero and not shown again here, so a later positive time would change
    // just the text.
    if (seconds > 0)
        _label_time->setText(Util::getLetterTime(seconds));
    else
        ndLeftTime->setActive(false);
}

}
