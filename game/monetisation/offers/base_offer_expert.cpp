/*
 * Holds what the offer chains share: finding their saved entries, telling what is open and for how
 * long, and noting popups. Questions about open offers check that the chain is valid and the
 * player online, then leave the answer to virtual methods that a chain overrides. The entries lie
 * in StoreManager's record under storageKey, and setDataDirty saves them.
 */
#include "game/monetisation/offers/base_offer_expert.h"

#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/offer_conditions.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/services/native/ts_native.h"
#include "game/state/save/believed_time.h"

namespace zr {

bool BaseOfferExpert::_isOffline() { return !TSNative::Instance()->IsNetworkAvailable(); }
int64_t BaseOfferExpert::_serverTime() const { return GameUtil::GetTimeStampL(); }

// Shifts the present by as much as the stored start differs from the believed one. With now 1000,
// a start of 5000 and a believed start of 1000 the result is 5000, so the entry has just begun.
// With equal starts it is simply now.
int64_t BaseOfferExpert::timeOf(const BeginnerSaveConfig& entry) const {
    const int64_t now = _serverTime();
    return now + entry.startTime - believedTime("offer_" + storageKey, entry.startTime, now);
}

void BaseOfferExpert::setDataDirty() const { StoreManager::getInstance()->SaveData(); }

std::vector<BeginnerSaveConfig>* BaseOfferExpert::findEntries() const {
    return StoreManager::getInstance()->storeSavedData.offers.saves.find(storageKey);
}

// What it sells now

bool BaseOfferExpert::isOpen(bool cacheIsOK) {
    // The cached answer is that of the last full check, and false before the first one.
    if (cacheIsOK) return _isOpening;
    const BeginnerSaveConfig* entry = getOpeningOffer();
    const SpecialOfferConfig* offer = entry ? getOfferConfig(entry->offer) : nullptr;
    // Without an opening entry, or without a row for its offer, the server check is skipped and
    // the other two conditions decide.
    _isOpening = isSelling() && _isOpen() && (!offer || isAllowedByServer(*offer));
    return _isOpening;
}

BeginnerSaveConfig* BaseOfferExpert::getOpeningOffer() { return isSelling() ? _getOpeningOffer() : nullptr; }

std::vector<BeginnerSaveConfig*> BaseOfferExpert::getAllOpeningOffers() {
    if (!isSelling()) return {};
    return _getAllOpeningOffers();
}

std::vector<BeginnerSaveConfig*> BaseOfferExpert::_getAllOpeningOffers() {
    if (BeginnerSaveConfig* entry = _getOpeningOffer()) return {entry};
    return {};
}

// One entry

BeginnerSaveConfig* BaseOfferExpert::findSaved(const BeginnerSaveConfig& copy) const {
    if (auto* entries = findEntries())
        for (BeginnerSaveConfig& entry : std::views::reverse(*entries))
            if (entry.id == copy.id && entry.offer == copy.offer && entry.startTime == copy.startTime) return &entry;
    return nullptr;
}

bool BaseOfferExpert::IsOfferOpen(const BeginnerSaveConfig& offerData) const {
    const BeginnerSaveConfig* entry = findSaved(offerData);
    return entry && isSelling() && _isOfferOpen(*entry);
}

int64_t BaseOfferExpert::getOfferLeftTime(const BeginnerSaveConfig& offerData) const {
    const SpecialOfferConfig* offer = getOfferConfig(offerData.offer);
    // With a start of 1000 and a duration of 600, 100 seconds are left at 1500 and 0 from 1600 on.
    return offer ? std::max<int64_t>(0, offerData.startTime + offer->duration - timeOf(offerData)) : 0;
}

std::string BaseOfferExpert::getOfferDiscount(const BeginnerSaveConfig& data) const {
    const SpecialOfferConfig* offer = getOfferConfig(data.offer);
    return offer ? SpecialOfferMan::discountText(*offer) : "";
}

const SpecialOfferConfig* BaseOfferExpert::getOfferConfig(int offerId) const {
    return SpecialOfferMan::getInstance()->getSpecialOfferConfigWithSpecialOfferId(offerId);
}

// Searches from the back, where the newest entries stand, and compares ids as text.
BeginnerSaveConfig* BaseOfferExpert::getOfferData(const std::string& offerId) const {
    if (auto* entries = findEntries())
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
    // An offer without an entry has no place for the time, so nothing is changed or saved.
    if (!entry) return;
    entry->popup = _serverTime();
    setDataDirty();
}

UnpaidOfferExpert::UnpaidOfferExpert() {
    // LimitLoopOfferExpert uses the same key, so both work on the same entries.
    storageKey = "unpaid";
    offerType = "UnpaidGift";
}

}
