#pragma once
#include <string>

namespace zr {

class SpecialOfferConfig;
struct BeginnerSaveConfig;

enum class NewSpecialOfferType { Beginner, Unpaid, PaidActive, PaidAwake, BattlePass, MAX_COUNT };

/// Runs one chain of offers. Its entries lie in the store's saved record: do not keep one.
class BaseOfferExpert {
public:
    virtual ~BaseOfferExpert() = default;

    std::string storageKey;

    virtual bool isOpen(bool cacheIsOK);
    virtual bool tryOpen() { return false; }  ///< true when the chain has moved on to its next step
    BeginnerSaveConfig* getOpeningOffer();    ///< what it sells now; nothing while the player is offline
    virtual const SpecialOfferConfig* getOfferConfig(int offerId) const;
    virtual std::string getOfferCCB(const BeginnerSaveConfig& /*data*/) const { return ""; }  ///< its popup's look

    BeginnerSaveConfig* getOfferData(const std::string& offerId) const;  ///< the newest entry that sells it
    double getPopup(const std::string& offerId) const;                   ///< UTC seconds of its last popup; 0 for none
    void setPopup(const std::string& offerId);

protected:
    virtual BeginnerSaveConfig* _getOpeningOffer() { return nullptr; }
};

// TODO: the two chains open their steps one after the other, as their tables say.

/// The gift packs of a new player; the chain ends.
class BeginnerOfferExpert : public BaseOfferExpert {
public:
    BeginnerOfferExpert() { storageKey = "beginner"; }
};

/// The packs that last a while; the chain loops.
class LimitLoopOfferExpert : public BaseOfferExpert {
public:
    LimitLoopOfferExpert() { storageKey = "unpaid"; }
};

}
