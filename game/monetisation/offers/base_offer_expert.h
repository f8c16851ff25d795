#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace zr {

class SpecialOfferConfig;
struct BeginnerSaveConfig;

enum class NewSpecialOfferType { Beginner, Unpaid, PaidActive, PaidAwake, BattlePass, MAX_COUNT };

/// Runs one chain of offers. Its entries lie in the store's saved record and move when the chain grows: keep a copy,
/// never a pointer. Every operation takes such a copy for the entry that it was made of.
class BaseOfferExpert {
public:
    virtual ~BaseOfferExpert() = default;

    std::string storageKey;          ///< of its entries
    std::string offerType = "base";  ///< of its rows

    virtual bool IsValid() const { return true; }
    virtual void Init() {}
    virtual bool tryOpen() { return false; }  ///< true when the chain has moved on to its next step
    virtual bool isInChainGroup() const { return true; }
    virtual int getEntranceCCBTag() const { return -1; }  ///< the tag of an icon that a template holds for it

    // What it sells now; nothing while the player is offline
    virtual bool isOpen(bool cacheIsOK);
    BeginnerSaveConfig* getOpeningOffer();
    std::vector<BeginnerSaveConfig*> getAllOpeningOffers();

    // One entry
    bool IsOfferOpen(const BeginnerSaveConfig& offerData) const;
    int64_t getOfferLeftTime(const BeginnerSaveConfig& offerData) const;  ///< seconds
    std::string getOfferDiscount(const BeginnerSaveConfig& data) const;   ///< "60%"
    virtual const SpecialOfferConfig* getOfferConfig(int offerId) const;
    virtual std::string getOfferCCB(const BeginnerSaveConfig& /*data*/) const { return ""; }  ///< its template
    BeginnerSaveConfig* findSaved(const BeginnerSaveConfig& copy) const;

    BeginnerSaveConfig* getOfferData(const std::string& offerId) const;  ///< the newest entry that sells it
    double getPopup(const std::string& offerId) const;                   ///< UTC seconds of its last popup; 0 for none
    void setPopup(const std::string& offerId);
    void setDataDirty() const;  ///< saves the entries

protected:
    virtual bool _isOfferOpen(const BeginnerSaveConfig& /*entry*/) const { return false; }
    virtual bool _hasFoundAny() const { return false; }
    virtual bool _isOpen() { return false; }
    virtual BeginnerSaveConfig* _getOpeningOffer() { return nullptr; }
    virtual std::vector<BeginnerSaveConfig*> _getAllOpeningOffers();
    virtual int64_t _serverTime() const;
    /// The present by the clock that the entry began with, which may have been ahead.
    int64_t timeOf(const BeginnerSaveConfig& entry) const;
    static bool _isOffline();
    std::vector<BeginnerSaveConfig>* findEntries() const;  ///< null before its first step

private:
    bool isSelling() const { return IsValid() && !_isOffline(); }
    bool _isOpening = false;
};

// Chains without steps

class UnpaidOfferExpert : public BaseOfferExpert {
public:
    UnpaidOfferExpert();
};
class PaidActiveOfferExpert : public BaseOfferExpert {};
class PaidAwakeOfferExpert : public BaseOfferExpert {};
class BattlePassOfferExpert : public BaseOfferExpert {};

}
