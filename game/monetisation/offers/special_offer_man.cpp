#include "game/monetisation/offers/special_offer_man.h"

#include "game/config/auto_config_man.h"

namespace zr {

const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithSpecialOfferId(int id) const {
    const auto* offer = AutoConfigMan::getInstance()->specialOfferConfigMap.find(id);
    return offer ? offer->get() : nullptr;
}

}
