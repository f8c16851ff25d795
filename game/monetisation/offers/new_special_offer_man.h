#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/offers/base_offer_expert.h"

namespace zr {

/// The chains of offers.
class NewSpecialOfferMan : public ZRMonoSingleton<NewSpecialOfferMan> {
public:
    engine::OrderedMap<NewSpecialOfferType, std::shared_ptr<BaseOfferExpert>> experts;

    bool tryOpenOffers();  ///< true when a chain has a new offer
    // TODO: list the open offers of the table and of the chains.
    std::vector<const SpecialOfferConfig*> CompatibleSelectAllOpenSpecialOfferConfigForStore() { return {}; }

protected:
    void Initialize() override;
};

}
