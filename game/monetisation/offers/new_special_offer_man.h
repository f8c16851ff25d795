#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/offers/base_offer_expert.h"

namespace zr {

/// An open entry and its chain. `data` points into the saved record: copy it to keep it.
struct NewOffer {
    std::shared_ptr<BaseOfferExpert> expert;
    BeginnerSaveConfig* data = nullptr;
};

/// The chains of offers.
class NewSpecialOfferMan : public ZRMonoSingleton<NewSpecialOfferMan, endsWithSave(11)> {
public:
    std::string group;
    engine::OrderedMap<NewSpecialOfferType, std::shared_ptr<BaseOfferExpert>> experts;

    bool tryOpenOffers();  ///< true when a chain has a new offer
    std::vector<NewOffer> getOpeningPairsInChain() const;
    std::optional<NewOffer> findOpeningOfferByProduct(int ishopId) const;
    /// All packages, the open offers of the table, then those of the chains.
    std::vector<std::shared_ptr<SpecialOfferConfig>> CompatibleSelectAllOpenSpecialOfferConfigForStore() const;
    bool IsValid() const { return true; }
    bool hasFoundOpeningOffer() const { return false; }

protected:
    void Initialize() override;
};

}
