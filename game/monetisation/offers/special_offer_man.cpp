#include "game/monetisation/offers/special_offer_man.h"

#include "game/config/auto_config_man.h"
#include "game/monetisation/billing/shop_product.h"

namespace zr {

const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithSpecialOfferId(int id) const {
    const auto* offer = AutoConfigMan::getInstance()->specialOfferConfigMap.find(id);
    return offer ? offer->get() : nullptr;
}

const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithIapid(const std::string& iapID) const {
    for (const auto& [id, offer] : AutoConfigMan::getInstance()->specialOfferConfigMap)
        if (offer->iapid == iapID) return offer.get();
    return nullptr;
}

}
