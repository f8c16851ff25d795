#include "game/monetisation/offers/new_special_offer_man.h"

#include "game/state/events/event_dispatcher.h"

namespace zr {

void NewSpecialOfferMan::Initialize() {
    experts[NewSpecialOfferType::Beginner] = std::make_shared<BeginnerOfferExpert>();
    experts[NewSpecialOfferType::Unpaid] = std::make_shared<LimitLoopOfferExpert>();
}

bool NewSpecialOfferMan::tryOpenOffers() {
    bool opened = false;
    for (const auto& [type, expert] : experts) opened |= expert->tryOpen();
    if (opened) dispatch(PackageRefresh);
    return opened;
}

}
