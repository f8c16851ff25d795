/*
 * Ties a HUD icon to one open chain offer. Either `show` hands it the chain and the entry, or,
 * failing that, the first frame looks for an open offer whose tag fits. `init` then shows or hides
 * the icon and fills in the discount, `refresh` writes the countdown and destroys the icon when
 * the offer is over, and a click opens the popup for the same entry.
 */
#include "game/monetisation/offers/new_offer_entrance_controller.h"

#include "game/monetisation/offers/chain_offer_experts.h"
#include "game/monetisation/offers/new_offer_controller.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void NewOfferEntranceController::show(const std::shared_ptr<BaseOfferExpert>& chain, const BeginnerSaveConfig& entry,
                                      NewSpecialOfferType slot) {
    expert = chain;
    data = entry;
    id = slot;
    init();
}

void NewOfferEntranceController::onFirstFrame() {
    EntranceIcon::onFirstFrame();
    // `show` may have run before the first frame; its offer then stays and no search is made.
    if (!expert) init();
}

/// An icon that stands in a template finds its offer by itself.
void NewOfferEntranceController::takeOfferOfTag() {
    for (const NewOffer& open : NewSpecialOfferMan::getInstance()->getOpeningPairsInChain()) {
        if (engine::toText(open.expert->getEntranceCCBTag()) != rootNode->tag()) continue;
        expert = open.expert;
        data = *open.data;
        return;
    }
}

void NewOfferEntranceController::init() {
    if (!expert) takeOfferOfTag();
    _sleep = !expert;
    rootNode->setActive(!_sleep);
    label->setActive(!_sleep);
    if (_sleep) return;
    if (const std::string discount = expert->getOfferDiscount(data); !discount.empty()) lbDiscount->setText(discount);
    refresh();
}

void NewOfferEntranceController::refresh() {
    if (!expert || isDestroying()) return;
    // A step that was bought is closed even while its time still runs, so the open check comes
    // before the time left.
    const int64_t left = expert->IsOfferOpen(data) ? expert->getOfferLeftTime(data) : 0;
    if (left > 0) return _label_time->setText(Util::getLetterTime(left));
    engine::destroy(object());
    dispatch<PackageRefresh>();
}

void NewOfferEntranceController::onClick() {
    if (!expert) return;
    const bool isLimited = dynamic_cast<LimitLoopOfferExpert*>(expert.get());
    const auto window = PopupWindow::PopupWindowFactory::Create<NewOfferController>(
        true, isLimited ? "Prefabs/PopupWindows/PopupNewOffer02.prefab" : "");
    if (!window) return;
    window->Show("", true, "Common_PopupSpecial");
    window->init(expert, data, expert->getOfferCCB(data), false);
}

}
