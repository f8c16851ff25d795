#include "game/monetisation/offers/base_offer_expert.h"

#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/services/native/ts_native.h"

namespace zr {

bool BaseOfferExpert::isOpen(bool) { return getOpeningOffer() != nullptr; }

BeginnerSaveConfig* BaseOfferExpert::getOpeningOffer() {
    return TSNative::Instance()->IsNetworkAvailable() ? _getOpeningOffer() : nullptr;
}

const SpecialOfferConfig* BaseOfferExpert::getOfferConfig(int offerId) const {
    return SpecialOfferMan::getInstance()->getSpecialOfferConfigWithSpecialOfferId(offerId);
}

BeginnerSaveConfig* BaseOfferExpert::getOfferData(const std::string& offerId) const {
    auto* entries = StoreManager::getInstance()->storeSavedData.offers.saves.find(storageKey);
    if (!entries) return nullptr;
    for (BeginnerSaveConfig& entry : std::views::reverse(*entries))
        if (engine::toText(entry.offer) == offerId) return &entry;
    return nullptr;
}

double BaseOfferExpert::getPopup(const std::string& offerId) const {
    const BeginnerSaveConfig* entry = getOfferData(offerId);
    return entry ? double(entry->popup) : 0;
}

void BaseOfferExpert::setPopup(const std::string& offerId) {
    BeginnerSaveConfig* entry = getOfferData(offerId);
    if (!entry) return;
    entry->popup = GameUtil::GetTimeStampL();
    StoreManager::getInstance()->SaveData();
}

}
