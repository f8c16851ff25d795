#include "game/monetisation/offers/new_offer_entrance_controller.h"

namespace zr {

// TODO: show the offer's picture, discount and time, and end with it.
void NewOfferEntranceController::show(const std::shared_ptr<BaseOfferExpert>&, const BeginnerSaveConfig&,
                                      NewSpecialOfferType) {}

}
