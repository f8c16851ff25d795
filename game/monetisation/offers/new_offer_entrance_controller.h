#pragma once
#include "game/monetisation/offers/base_offer_expert.h"
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// An offer's icon in the HUD.
class NewOfferEntranceController : public EntranceIcon {
public:
    void show(const std::shared_ptr<BaseOfferExpert>& expert, const BeginnerSaveConfig& data, NewSpecialOfferType id);
};

}
