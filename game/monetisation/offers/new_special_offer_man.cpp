/*
 * Holds the chains of offers and answers which of their offers are open. `Initialize` creates the
 * chains, initialises them and tries to open their offers; later calls of `tryOpenOffers` move
 * them on. The queries walk the chains in the order of the map and hand out pointers into the
 * saved entries.
 */
#include "game/monetisation/offers/new_special_offer_man.h"

#include "game/config/auto_config_man.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/offers/chain_offer_experts.h"
#include "game/monetisation/offers/offer_conditions.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/services/time_setting_asset.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/offer_records.h"

namespace zr {

namespace {

// Decides which offers of the table the store lists. Packages need no open check, and a
// limited-time offer drops out once `AdControlMan` reports a purchase. Other types are refused
// here, but a chain can still bring them into the list.
bool standsInStore(SpecialOfferConfig& offer) {
    const auto table = SpecialOfferMan::getInstance();
    switch (offer.offerType) {
        case SpecialOfferType::Package: return true;
        case SpecialOfferType::Activity: return table->isOpen(offer);
        case SpecialOfferType::LimitTimeOffer:
            return table->isOpen(offer) && !AdControlMan::getInstance()->hasPurchased();
        default: return false;
    }
}

}

void NewSpecialOfferMan::Initialize() {
    experts[NewSpecialOfferType::Beginner] = std::make_shared<BeginnerOfferExpert>();
    experts[NewSpecialOfferType::Unpaid] = std::make_shared<LimitLoopOfferExpert>();
    for (const auto& [type, expert] : experts) expert->Init();
    // Opens nothing while the clock may still jump; a later call then has to do it.
    tryOpenOffers();
}

bool NewSpecialOfferMan::tryOpenOffers() {
    if (TimeSettingAsset::Instance()->mayStillJump()) return false;  // a chain would pass over an offer that still runs
    bool opened = false;
    // `|=` calls `tryOpen` on every chain, even after one has opened an offer; a short-circuiting
    // `||` would skip the rest.
    for (const auto& [type, expert] : experts) opened |= expert->tryOpen();
    if (opened) dispatch<PackageRefresh>();
    return opened;
}

std::vector<NewOffer> NewSpecialOfferMan::getOpeningPairsInChain() const {
    std::vector<NewOffer> open;
    for (const auto& [type, expert] : experts)
        if (BeginnerSaveConfig* entry = expert->isInChainGroup() ? expert->getOpeningOffer() : nullptr)
            open.push_back({expert, entry});
    return open;
}

std::optional<NewOffer> NewSpecialOfferMan::findOpeningOfferByProduct(int ishopId) const {
    // The first open entry with this shop item wins, and entries whose offer has no config are
    // passed over.
    for (const auto& [type, expert] : experts)
        for (BeginnerSaveConfig* entry : expert->getAllOpeningOffers())
            if (const auto* offer = expert->getOfferConfig(entry->offer); offer && offer->shopItemId == ishopId)
                return NewOffer{expert, entry};
    return std::nullopt;
}

std::vector<std::shared_ptr<SpecialOfferConfig>> NewSpecialOfferMan::CompatibleSelectAllOpenSpecialOfferConfigForStore()
    const {
    const auto& table = AutoConfigMan::getInstance()->specialOfferConfigMap;
    std::vector<std::shared_ptr<SpecialOfferConfig>> listed;
    for (const auto& [id, offer] : table)
        if (standsInStore(*offer)) listed.push_back(offer);
    for (const auto& [type, expert] : experts)
        for (const BeginnerSaveConfig* entry : expert->getAllOpeningOffers())
            if (const auto offer = table.get(entry->offer); offer && isAllowedByServer(*offer)) listed.push_back(offer);
    return listed;
}

}
