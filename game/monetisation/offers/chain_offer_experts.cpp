/*
 * Moves chains of offers from step to step. Init collects the table rows of the chain's own
 * offerType, which the constructor must have set by then. tryOpen looks at the latest entry, waits
 * until its cooldown is over and adds an entry for the step that follows. Whether that entry was
 * bought decides which step this is.
 */
#include "game/monetisation/offers/chain_offer_experts.h"

#include "game/config/auto_config_man.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/offer_conditions.h"

namespace zr {

namespace {
Offers& savedOffers() { return StoreManager::getInstance()->storeSavedData.offers; }
}

void ChainOfferExpert::addStep(const Step& row) {
    // Keeps a pointer to the row, not a copy, so the table must outlive the chain.
    if (row.offerType == offerType) localConfig[row.key] = &row;
}

const ChainOfferExpert::Step* ChainOfferExpert::stepOf(const BeginnerSaveConfig& entry) const {
    return getLocalConfig(engine::toText(entry.id));
}

std::string ChainOfferExpert::getOfferCCB(const BeginnerSaveConfig& data) const {
    const Step* step = stepOf(data);
    return step ? "Prefabs/CommonUI/" + step->resources : "";
}

bool ChainOfferExpert::_isOfferOpen(const BeginnerSaveConfig& entry) const {
    const SpecialOfferConfig* offer = getOfferConfig(entry.offer);
    const int64_t now = timeOf(entry);
    // Both ends count as open: with a start of 100 and a duration of 50, that is from 100 to 150.
    // A purchase closes the offer at once.
    return offer && entry.buy == 0 && entry.startTime <= now && now <= entry.startTime + offer->duration;
}

BeginnerSaveConfig* ChainOfferExpert::_getOpeningOffer() {
    BeginnerSaveConfig* latest = getLatestOpenedData();
    return latest && _isOfferOpen(*latest) ? latest : nullptr;
}

int64_t ChainOfferExpert::getCoolDownEnd(const BeginnerSaveConfig& entry) const {
    const SpecialOfferConfig* offer = getOfferConfig(entry.offer);
    const Step* step = stepOf(entry);
    if (!offer || !step) return 0;
    const int64_t end = entry.startTime + offer->duration;
    // The cooldown runs from a purchase made in time, otherwise from the end of the offer. With
    // start 1000, duration 600 and nextCdTime 300, buying at 1200 gives 1500, and not buying gives
    // 1900.
    const bool isBoughtInTime = entry.buy != 0 && entry.startTime <= entry.buy && entry.buy <= end;
    return (isBoughtInTime ? entry.buy : end) + step->nextCdTime;
}

bool ChainOfferExpert::_canOpen(const SpecialOfferConfig& config) const {
    // openType holds its conditions as text, so the number is turned into text to compare. An
    // offer with the battle pass condition is not opened here, whatever else it asks for.
    const bool needsBattlePass = std::ranges::count(config.openType, engine::toText(int(OfferCondition::BattlePass)));
    return !needsBattlePass && meetsOpenConditions(config, _serverTime(), "wrong param");
}

bool ChainOfferExpert::tryOpen() {
    if (_hasFoundAny()) return false;
    int nextId = FIRST_CONFIG_ID;
    if (const BeginnerSaveConfig* latest = getLatestOpenedData()) {
        const Step* step = stepOf(*latest);
        // A latest entry whose row has left the table gives no next step, so the chain stays where
        // it is.
        if (!step || isCoolingDown(*latest)) return false;
        nextId = latest->buy != 0 ? step->payNext : step->noPayNext;
    }
    const Step* next = getLocalConfig(engine::toText(nextId));
    // An id without a row marks the end of the chain.
    if (!next) {
        onLastStepOver();
        return false;
    }
    const SpecialOfferConfig* offer = getOfferConfig(next->specialOfferId);
    // Nothing has been written yet, so a later call tries the same step again.
    if (!offer || !_canOpen(*offer)) return false;
    addEntry({.id = nextId, .offer = offer->id, .startTime = _serverTime()});
    setDataDirty();
    return true;
}

void ChainOfferExpert::addEntry(const BeginnerSaveConfig& entry) { savedOffers().AddSave(storageKey, entry); }

// The beginner's chain

BeginnerOfferExpert::BeginnerOfferExpert() {
    storageKey = "beginner";
    offerType = "BeginnerGift";
}

void BeginnerOfferExpert::Init() {
    for (const auto* row : AutoConfigMan::getInstance()->beginnerOfferConfig) addStep(*row);
}

bool BeginnerOfferExpert::hasFinished() const { return savedOffers().beginnerFinish; }

BeginnerSaveConfig* BeginnerOfferExpert::getLatestOpenedData() const {
    auto* entries = findEntries();
    if (!entries || entries->empty()) return nullptr;
    // The highest id is the latest step, so ids must rise along this chain. Negative ids count as
    // 0.
    return &*std::ranges::max_element(*entries, {}, [](auto& entry) { return std::max(entry.id, 0); });
}

void BeginnerOfferExpert::addEntry(const BeginnerSaveConfig& entry) {
    const auto* entries = findEntries();
    const auto isSame = [&](auto& other) { return other.id == entry.id && other.offer == entry.offer; };
    // A step already recorded with the same offer is not added twice.
    if (!entries || std::ranges::none_of(*entries, isSame)) ChainOfferExpert::addEntry(entry);
}

void BeginnerOfferExpert::onLastStepOver() {
    savedOffers().beginnerFinish = true;
    setDataDirty();
}

// The looping chain

LimitLoopOfferExpert::LimitLoopOfferExpert() {
    storageKey = "unpaid";
    offerType = "UnpaidGift";
}

void LimitLoopOfferExpert::Init() {
    for (const auto* row : AutoConfigMan::getInstance()->limitGiftOfferConfig) addStep(*row);
}

BeginnerSaveConfig* LimitLoopOfferExpert::getLatestOpenedData() const {
    auto* entries = findEntries();
    // Steps can recur in a loop, so the position in the list decides here and not the id.
    return entries && !entries->empty() ? &entries->back() : nullptr;
}

}
