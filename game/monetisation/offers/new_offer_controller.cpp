#include "game/monetisation/offers/new_offer_controller.h"

#include "game/state/events/event_dispatcher.h"

namespace zr {

// TODO: show the offer's goods, price and time, and sell it.
void NewOfferController::init(const std::shared_ptr<BaseOfferExpert>&, const BeginnerSaveConfig&, const std::string&,
                              bool) {}

void NewOfferController::OnHideComplete() {
    if (isClose) dispatch(ISLAND_CHECK_NEXT);
}

}
